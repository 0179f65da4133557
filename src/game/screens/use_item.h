#pragma once
#include "game/game.h"

namespace game {
class Entity;
class World;

// Uses an item that helps the whole realm or `whom`. Tells the player the effect, or why there was
// none.
void UseItem(World& world, int itemId, int amount, Entity* whom = nullptr);

// Teaches a skill to a resident or a monster, or removes it, and tells the player the result.
void LearnSkill(Entity& who, int slot, int skillId);
void ForgetSkill(Entity& who, int slot);

}  // namespace game
