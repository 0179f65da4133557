/*
 * Lists the events of a world as constants, each with an id and the types of its data. The id
 * selects the list of handlers in EventManager, and the types let the compiler check what is sent.
 * Larger sets of data have their own structs.
 */
#pragma once
#include <span>

#include "base/list.h"
#include "game/ecs/entity.h"
#include "game/ecs/event_manager.h"

namespace morvo {
// Declarations are enough here, since an event only names its types. Code that sends or handles
// such an event needs the full definitions.
template <class T>
struct Vector2D;
struct TouchEvent;
}  // namespace morvo

namespace game {
class BossConquest;
struct ItemData;
struct SkillData;
struct TownArea;
template <class T>
struct AttackResult;
template <class T>
struct CureResult;

struct BelongToTownEventArgs {
    Entity* Facility;
    Entity* Town;
};
struct CollideEventArgs {
    Entity* Entity1;
    Entity* Entity2;
};
struct EntityDestroyedEventArgs {
    // Written with its namespace because the member has the same name as the class.
    game::Entity* Entity;
};
struct SetSkillEventArgs {
    game::Entity* Entity;
    const game::SkillData* SkillData;
};
using RemovedSkillEventArgs = SetSkillEventArgs;
struct TakeDamageEventArgs {
    Entity* Attacker;
    Entity* Receiver;
    int Damage;
};
struct LeveledFacilityUpEventArgs {
    game::Entity* Entity;
};
struct ChangeMapChipEventArgs {
    Entity* chip;
    int oldDataId;
    int newDataId;
};

// The events of a world and their data.
namespace EventType {
using Cell = Vector2D<int>;
using Cells = morvo::List<Vector2D<int>>;

// Ids must be unique and smaller than Counts, as they are used as an index without a check. Their
// order has no meaning.
inline constexpr Event<Cell> CameraTouchDown{0};  // a point of the map
inline constexpr Event<Cell> CameraTouchDrag{1};
inline constexpr Event<Cell> CameraTouchClick{2};
inline constexpr Event<int> CameraTouchPinch{3};  // the new zoom
inline constexpr Event<Entity*> CursorEnterLand{4};
inline constexpr Event<Entity*> CursorLeaveLand{5};
inline constexpr Event<Cell, Cell> CursorCellChange{6};  // old, new
inline constexpr Event<morvo::TouchEvent> TouchEvent{7};
inline constexpr Event<morvo::TouchEvent, Entity*> ButtonTouch{8};
inline constexpr Event<Entity*> TownhallTouch{9};  // the town
inline constexpr Event<Entity*> PlaceMapChip{10};
// An event of its own: handlers of PlaceMapChip do not run for it. The same holds for
// ChangeMapChip and ChangeMapChips.
inline constexpr Event<Entities> PlaceMapChips{11};
inline constexpr Event<ChangeMapChipEventArgs> ChangeMapChip{12};
inline constexpr Event<morvo::List<ChangeMapChipEventArgs>> ChangeMapChips{13};
inline constexpr Event<Entities, bool /*byAttack*/> DestructMapChips{14};  // will be removed
// Carries cells, while DestructMapChips, sent when the chips still exist, carries the entities.
inline constexpr Event<Cells> DestructedMapChips{15};                      // were removed
inline constexpr Event<Entities> ReplaceMapChips{16};
inline constexpr Event<Entity*, Entity* /*attacker*/> ChipDown{17};
inline constexpr Event<Entity*> TownCreate{18};
inline constexpr Event<Entity*> TownAttack{19};
inline constexpr Event<TownArea> AddTownArea{20};
inline constexpr Event<Entity*, Entity*> BillingCall{21};  // guest, staff
// Has no data, so Send() takes nothing but the event.
inline constexpr Event<> RegiCall{22};
inline constexpr Event<Entity*> ArrivedAtQueue{23};
inline constexpr Event<Entity*> ArrivedAtConquestPlace{24};
inline constexpr Event<Entity*> ConquestStartAdvance{25};
// Handlers get the list by constant reference, so all of them see the same results.
inline constexpr Event<morvo::List<AttackResult<Entity>>> Attack{26};
inline constexpr Event<morvo::List<CureResult<Entity>>> Cure{27};
inline constexpr Event<Entity*> Wound{28};
inline constexpr Event<Entity*, Entity*> ArrivedAtNextCell{29};
inline constexpr Event<Entity*, Entity* /*attacker*/> HumanDown{30};
inline constexpr Event<Entity*> HumanDied{31};
// Send() converts its arguments to the types given here, so a plain nullptr is accepted as the
// attacker. Handlers must test for it.
inline constexpr Event<Entity*, Entity* /*attacker or null*/> MonsterDown{32};
inline constexpr Event<Entity*, int /*paramId*/> GetExp{33};
inline constexpr Event<int, int> ChangeHour{34};      // old, new
// The step from the last month to the first is sent as 11, 0, so the new number can be the smaller
// one.
inline constexpr Event<int, int> ChangeMonth{35};     // old, new: 0 to 11
inline constexpr Event<int, int> Every30Minutes{36};  // old, new minute
inline constexpr Event<int> ScreenOrientate{37};
inline constexpr Event<Entity*> GrowNature{38};
inline constexpr Event<Entity*> ResearchCompleted{39};  // the researcher
// Entity::ChangeCell() does not send this. Its caller must, and needs to keep the key of the old
// cell for it.
inline constexpr Event<Entity*, int /*oldCellKey*/> CellChange{40};
inline constexpr Event<Entity*> ProjectileImpact{41};
inline constexpr Event<Entity*> Dropoff{42};
inline constexpr Event<Entity*, const ItemData*> AddedItemToWarehouse{43};
inline constexpr Event<Entity*> BossFound{44};
inline constexpr Event<BossConquest*> BossConquestVictory{45};
inline constexpr Event<BossConquest*> BossConquestDefeat{46};
inline constexpr Event<Entities> OpenArea{47};
inline constexpr Event<Entity*> ToTerritory{48};
inline constexpr Event<Entity*> DropEgg{49};
inline constexpr Event<Entity*, Entity*> KingCall{50};  // as BillingCall, for houses
inline constexpr Event<BelongToTownEventArgs> BelongToTown{51};
inline constexpr Event<SetSkillEventArgs> SetSkill{52};
// The data has the same type as that of SetSkill, so the compiler does not notice if the two
// events are confused.
inline constexpr Event<RemovedSkillEventArgs> RemovedSkill{53};
inline constexpr Event<TakeDamageEventArgs> TakeDamage{54};
inline constexpr Event<CollideEventArgs> Collide{55};
// The counterpart of AddTownArea, with the same data.
inline constexpr Event<TownArea> RemoveTownArea{56};
// Handlers can still read the components of the entity, for instance to clean up what they stored
// about it.
inline constexpr Event<EntityDestroyedEventArgs> EntityDestroyed{57};  // before its components go
inline constexpr Event<LeveledFacilityUpEventArgs> LeveledFacilityUp{58};
// One more than the highest id, here 58 + 1. EventManager creates this many lists, so a new event
// must raise it, or its id would point behind the last list.
inline constexpr int Counts = 59;
}  // namespace EventType

}  // namespace game
