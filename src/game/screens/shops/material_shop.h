#pragma once
#include "game/game.h"

namespace game {
class Entity;
class World;

// The shop, if the player has found it and can buy this item there now; else null.
Entity* MaterialShopWith(World& world, int itemId);

}  // namespace game
