#pragma once
#include <string>

#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {
struct TreasureInfo;

// A prize from a chest. It can come from different tables.
std::string GetTresureName(const TreasureInfo& prize);
void DrawPrize(morvo::Graphics& g, int x, int y, const TreasureInfo& prize);

}  // namespace game
