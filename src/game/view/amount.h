#pragma once
#include <cstdint>
#include <span>
#include <string_view>

#include "game/data/traits.h"
#include "game/game.h"
#include "graphics/anchor.h"

namespace morvo {
class Graphics;
}
namespace game {
class Entity;
struct MapChipData;

// Numbers whose colour shows whether there is enough. All functions return the drawn width.
enum class Digits { Normal, Light, Small };
struct AmountLook {
    int anchor = kTopLeft;
    Digits digits = Digits::Normal;
};
int DrawAmount(morvo::Graphics& g, std::string_view number, bool enough, int x, int y,
               const AmountLook& look = {});
int DrawAmount(morvo::Graphics& g, int64_t number, bool enough, int x, int y,
               const AmountLook& look = {});
// "x12" above "/30"
int DrawItemStockAndNum(morvo::Graphics& g, int stock, int num, int x, int y,
                        int anchor = kTopLeft);

// A price in points: the icon, then the amount. Without `town` the current one is used.
int DrawPointCost(morvo::Graphics& g, int x, int y, int type, int cost, int anchor = kTopLeft,
                  int padding = 0, Entity* town = nullptr);
void DrawPointCost(morvo::Graphics& g, int x, int y, std::span<const Cost> costs,
                   int anchor = kTopLeft);
// The costs of `num` cells of a chip.
void DrawChipCost(morvo::Graphics& g, int x, int y, int num, const MapChipData& chip,
                  int anchor = kTopLeft);

}  // namespace game
