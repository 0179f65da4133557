#pragma once
#include <cstdint>
#include <optional>

#include "base/coordinate.h"
#include "base/rect.h"
#include "game/combat/battle_helper.h"
#include "game/ecs/entity.h"

// Fights on the map of the realm. A resident who sees a monster walks up to it and strikes whenever
// his agility allows; the monster answers its opponents one after the other. A blow is an event
// whose handlers may strike back or kill: ask after each whether both are still alive.
namespace game {
struct SetSkillEventArgs;

namespace Ai {

// Whatever is in somebody's hands, a swing takes so many updates and hits in one of them.
constexpr int kSwing = 19, kBlow = 11;
constexpr bool Hits(int frame) { return frame % kSwing == kBlow; }  // swing after swing

// Of somebody in a fight, as far as his opponent sees it.
namespace FightPhase {
enum : int32_t { kSetsOut, kRuns, kArrives };
}
// Of a watch: he stays up there when he is drawn into a fight.
namespace WatchPhase {
enum : int32_t { kClimbs, kOnTop, kFightsThere };
}
bool IsOnWatch(const Entity& e);  // on top of his tower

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

void OnChipDown(Entity* chip, Entity* attacker);                  // lookout.cpp
std::optional<morvo::Rect> GetTownRectInRadius(const Entity& e);  // of his town, what lies near him
bool SearchAndDestroy(Entity& e, morvo::Location around);         // a cave that he can break down
void OnSetSkill(const SetSkillEventArgs& args);                   // raiding.cpp
void OnRemovedSkill(const SetSkillEventArgs& args);

}  // namespace Ai
}  // namespace game
