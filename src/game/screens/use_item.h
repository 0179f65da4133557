#pragma once
#include "game/game.h"

namespace game {
class Entity;
class World;

// Uses something that helps the whole realm or `whom`, and tells what it did or why it was no use.
void UseItem(World& world, int itemId, int amount, Entity* whom = nullptr);

// A resident or a monster learns a skill, or gives it back, and the player hears how it went.
void LearnSkill(Entity& who, int slot, int skillId);
void ForgetSkill(Entity& who, int slot);

}  // namespace game
