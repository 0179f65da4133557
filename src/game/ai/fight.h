#pragma once
#include "base/coordinate.h"
#include "game/combat/battle_helper.h"
#include "game/ecs/entity.h"

// Fights on the map of the realm. Who sees a monster walks up to it and strikes whenever his
// agility allows; the monster answers its opponents one after the other. A blow is an event, and
// what it does to somebody may begin others: ask again after each.
namespace game {
struct SetSkillEventArgs;

namespace Ai {

bool CanBattle(Entity& e);
int CalcSearchingRange(const Entity& e, const SkillData* skill);

// Both sides fight in these words.
void FaceOpponent(Entity& e, const Entity& opponent);
bool IsReadyToStrike(Entity& e);             // waits for one more update
bool UseSkill(Entity& e, Entity& opponent);  // true: it has begun with one
bool IsUsingSkill(const Entity& e);

// What blows and cures do, however they were dealt (blows.cpp).
void OnAttack(const List<AttackResult<Entity>>& blows);
void OnCure(const List<CureResult<Entity>>& cures);

// What the monsters of a raid may break down, and how they give up (monster_fight.cpp).
bool IsAttackTarget(Entity* facility, const Entity* town);
void AbortAttack(Entity& monster);
void FightWhatIsInTheWay(Entity& monster);  // as it enters a cell
void OnArrivedAtNextCell(Entity* fighter, Entity* monster);
bool LongsForItsHut(Entity& monster);  // it is hurt, and has one that heals

void OnChipDown(Entity* chip, Entity* attacker);                 // lookout.cpp
bool SearchAndDestroy(Entity& e, morvo::Location around);        // a cave that he can break down
void OnSkillChanged(const SetSkillEventArgs& args, bool isSet);  // raiding.cpp

}  // namespace Ai
}  // namespace game
