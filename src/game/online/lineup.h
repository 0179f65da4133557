#pragma once
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "game/common/connect_form.h"
#include "game/game.h"
#include "graphics/image.h"
#include "io/stream.h"

namespace game {

// Another game of this developer, with a text for the player.
struct LineupData {
    int gameId_ = 0;
    std::string explain_, url_, file_;
    int priority_ = 0;                          // 1: shown first until somebody has seen it
    std::vector<std::pair<int, int>> ratio_{};  // weights: first for all games, then for one
    Ref<Image> image_ = nullptr;

    static LineupData Load(int gameId, std::string_view cell);  // "text@url@file@priority@weights"
    int GetRatio() const;  // weight in this game; 0: never shown
    int GetGameId() const { return gameId_; }
    const std::string& GetExplain() const { return explain_; }
    int GetPriority() const { return priority_; }
    std::string GetURL() const;
    std::string GetFileName() const;  // file name of its banner
    const Ref<Image>& GetImage() const { return image_; }
    bool LoadImage();  // loads its banner; false: it has none
    void UnloadImage() { image_ = nullptr; }
};

// Recommends other games. The list and the banners are included in "lineup.dat". Newer ones from
// the service are stored.
class LineupManager {
  public:
    static LineupManager& GetInstance();

    void Start(size_t num = 1);  // chooses the next ones; keeps the old ones if there are too few
    const std::vector<LineupData>& GetShowableLineups() const { return showLineups_; }
    bool CheckShowableLineup() const { return !showLineups_.empty(); }
    void UnloadImage();  // frees the banners of the chosen games
    // One line for each game: its id, then a cell for each language. If a language has no games,
    // those of the language before it are used.
    static std::vector<LineupData> ReadList(std::string_view text);
    static std::vector<LineupData> GetLineups();  // those that can be shown here

    // Loads a newer list and the missing banners, as pairs of file name and data.
    using Files = std::vector<std::pair<std::string, Bytes>>;
    static Fetch<Files> CgiRefresh();
    static void Take(const Files& files);
    // Files that were loaded, by name.
    static bool ExistPreferences(const std::string& key);
    static std::optional<Bytes> GetPreferences(const std::string& key);
    static void PutPreferences(const std::string& key, const Bytes& data);

    Bytes Write() const;  // how often each game was chosen
    void Load(const Bytes& record);

  private:
    std::vector<LineupData> showLineups_;
    std::vector<int8_t> showCount_;  // index: id of the game
};
using MyLineup = LineupManager;

}  // namespace game
