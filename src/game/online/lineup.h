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

// Another game of the house, with what the player reads about it.
struct LineupData {
    int gameId_ = 0;
    std::string explain_, url_, file_;
    int priority_ = 0;                          // 1: goes first until somebody has seen it
    std::vector<std::pair<int, int>> ratio_{};  // its weight: first for everybody, then in a game
    Ref<Image> image_ = nullptr;

    static LineupData Load(int gameId, std::string_view cell);  // "text@url@file@priority@weights"
    int GetRatio() const;                                       // its weight here; 0: never shown
    int GetGameId() const { return gameId_; }
    const std::string& GetExplain() const { return explain_; }
    int GetPriority() const { return priority_; }
    std::string GetURL() const;
    std::string GetFileName() const;  // of its banner
    const Ref<Image>& GetImage() const { return image_; }
    bool LoadImage();  // its banner, if it is here; false: it has none
    void UnloadImage() { image_ = nullptr; }
};

// Recommends some of them. The list and its banners come with the game, in "lineup.dat", and newer
// ones from the service; those stay.
class LineupManager {
  public:
    static LineupManager& GetInstance();

    void Start(size_t num = 1);  // picks the next ones; if there are too few, the last ones stay
    const std::vector<LineupData>& GetShowableLineups() const { return showLineups_; }
    bool CheckShowableLineup() const { return !showLineups_.empty(); }
    void UnloadImage();  // the banners of all that were picked
    // A line for each game: its id, then a cell for each language. Without games in a language,
    // those of the one before it count.
    static std::vector<LineupData> ReadList(std::string_view text);
    static std::vector<LineupData> GetLineups();  // that can be shown here

    // A newer list with the banners that are missing, by the names of their files.
    using Files = std::vector<std::pair<std::string, Bytes>>;
    static Fetch<Files> CgiRefresh();
    static void Take(const Files& files);
    // Those that have come, by their names.
    static bool ExistPreferences(const std::string& key);
    static std::optional<Bytes> GetPreferences(const std::string& key);
    static void PutPreferences(const std::string& key, const Bytes& data);

    Bytes Write() const;  // how often each was picked
    void Load(const Bytes& record);

  private:
    std::vector<LineupData> showLineups_;
    std::vector<int8_t> showCount_;  // by the id of the game
};
using MyLineup = LineupManager;

}  // namespace game
