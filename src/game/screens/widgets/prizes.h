#pragma once
#include <string>

#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {
struct TreasureInfo;

// What a chest holds, of whatever table it is.
std::string GetTresureName(const TreasureInfo& prize);
void DrawPrize(morvo::Graphics& g, int x, int y, const TreasureInfo& prize);

}  // namespace game
