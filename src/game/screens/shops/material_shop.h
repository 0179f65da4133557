#pragma once
#include "game/game.h"

namespace game {
class World;

// Whether the player has found the shop and can buy this item there now.
bool IsInMaterialShop(World& world, int itemId);

}  // namespace game
