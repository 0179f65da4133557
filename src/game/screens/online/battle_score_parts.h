#pragma once
#include <cstdint>
#include <string_view>

#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {

// The tower of the ranking with a score on it, and the rulers in front of it.
struct ScoreTower {
    int x, y;
    std::string_view label;
    int64_t score;
    bool cheers = false;
    int frame = 0;
};
void DrawScoreTower(morvo::Graphics& g, const ScoreTower& tower);

}  // namespace game
