#pragma once
#include <cstdint>
#include <optional>

#include "base/coordinate.h"
#include "base/rect.h"
#include "game/combat/battle_helper.h"
#include "game/ecs/entity.h"

// Fights on the map of the realm. A resident who sees a monster goes to it and strikes as often as
// agility allows; the monster strikes its opponents in turn. A blow is an event whose handlers may
// strike back or kill: check after each blow that both are still alive.
namespace game {
struct SetSkillEventArgs;

namespace Ai {

// With any weapon a swing takes kSwing updates, and the blow falls in number kBlow.
constexpr int kSwing = 19, kBlow = 11;
constexpr bool Hits(int frame) { return frame % kSwing == kBlow; }  // one swing follows another

// Phases of a resident in a fight that the opponent's code asks for.
namespace FightPhase {
enum : int32_t { kSetsOut, kRuns, kArrives };
}
// Phases of a watchman, who stays on the tower when a fight begins.
namespace WatchPhase {
enum : int32_t { kClimbs, kOnTop, kFightsThere };
}
bool IsOnWatch(const Entity& e);  // on top of his tower

bool CanBattle(Entity& e);
int CalcSearchingRange(const Entity& e, const SkillData* skill);

// Steps that residents and monsters share.
void FaceOpponent(Entity& e, const Entity& opponent);
bool IsReadyToStrike(Entity& e);             // waits for one more update
bool UseSkill(Entity& e, Entity& opponent);  // true: a skill has begun
bool IsUsingSkill(const Entity& e);

// What blows and cures change, whatever caused them (blows.cpp).
void OnAttack(const List<AttackResult<Entity>>& blows);
void OnCure(const List<CureResult<Entity>>& cures);

bool Stands(const Entity* e);  // is alive and has not been beaten (monster_fight.cpp)

// Which buildings the monsters of a raid may break down, and how a raid ends (monster_fight.cpp).
bool IsAttackTarget(Entity* facility, const Entity* town);
void AbortAttack(Entity& monster);
void FightWhatIsInTheWay(Entity& monster);  // as it enters a cell
void OnArrivedAtNextCell(Entity* fighter, Entity* monster);
bool LongsForItsHut(Entity& monster);  // the monster is hurt, and its hut can heal it

void OnChipDown(Entity* chip, Entity* attacker);                  // lookout.cpp
std::optional<morvo::Rect> GetTownRectInRadius(const Entity& e);  // parts of their town nearby
bool SearchAndDestroy(Entity& e, morvo::Location around);         // a cave that can be broken down
void OnSetSkill(const SetSkillEventArgs& args);                   // raiding.cpp
void OnRemovedSkill(const SetSkillEventArgs& args);

}  // namespace Ai
}  // namespace game
