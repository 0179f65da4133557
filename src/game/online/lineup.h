#pragma once
#include <optional>
#include <string>
#include <vector>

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
    std::string GetURL() const;
    std::string GetFileName() const;  // of its banner
};

// Recommends one of them at a time. The list lies in "lineup.dat", which comes with the first game
// that there is to recommend.
class LineupManager {
  public:
    static LineupManager& GetInstance();

    void Start();  // picks the next one
    const std::optional<LineupData>& GetShowableLineup() const { return showLineup_; }
    // A line for each game: its id, then a cell for each language. Without games in a language,
    // those of the one before it count.
    static std::vector<LineupData> ReadList(std::string_view text);

    Bytes Write() const;  // how often each was picked
    void Load(const Bytes& record);

  private:
    std::optional<LineupData> showLineup_;
    std::vector<int8_t> showCount_;  // by the id of the game
};

}  // namespace game
