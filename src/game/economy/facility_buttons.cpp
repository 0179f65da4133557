// Which button a facility offers, and the selection of a facility by a tap. Actions of the buttons
// are in facility_actions.cpp.
#include "game/economy/facility_buttons.h"

#include "base/config.h"
#include "base/list_util.h"
#include "game/combat/dungeon_conquest_system.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/data/area_data.h"
#include "game/data/event_data.h"
#include "game/data/facility_data.h"
#include "game/data/house_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/research.h"
#include "game/economy/facility_system.h"
#include "game/economy/research_system.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/egg_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/world.h"
#include "game/map/area_system.h"
#include "game/screens/sub_form.h"
#include "game/screens/town/open.h"
#include "game/town/land_system.h"
#include "game/town/town_system.h"
#include "game/view/button_ids.h"
#include "game/view/sprites.h"
#include "game/view/touched_building.h"

namespace game {
namespace {

constexpr int HIDE_SELECTED_FACILITY_BUTTON_TIME_FRAMES = 60;

const MapChipData& ChipOf(const Entity& e) { return e.mapChip().GetData(); }

// A running conquest of the endless dungeon. ButtonOf hides the dungeon's menu button during it.
bool IsSomebodyBelow(World& world) {
    return world.system<DungeonConquestSystem>().SearchConquest(DungeonConquest::kEndlessId) !=
           nullptr;
}

// Guests who come by ship only sleep in inns.
bool IsInInn(const Entity& bed) {
    const Entity* land = LandSystem::GetLandHits(bed.world(), bed.cell());
    // A bed on no land counts as outside an inn.
    return land && land->land().houseData().category == HouseData::CATEGORY_INN;
}

// A lodger's bed in a full house is of no use.
bool HasRoomAtHome(const Entity& bed) {
    const Entity* land = LandSystem::GetLandHits(bed.world(), bed.cell());
    return land && !land->land().isFull();
}

}  // namespace

// Looks at the area under the entity's own cell only, so the entity must have a cell.
bool IsExplored(const Entity& e) {
    const CellComponent& cell = e.cell();
    return e.world().system<AreaSystem>().GetAreaState(cell.xi, cell.yi) ==
           AreaData::STATE_EXPLORED;
}

Entity* EggIn(const Entity& room) {
    const Entities& children = room.cell().children;
    // The test for life comes first, so a destroyed child is never asked for its egg.
    return Search(children, [](auto* e) { return IsAlive(e) && e->hasEgg(); });
}

// Gives the study only while its state is Running. That includes one whose time is over but whose
// results are not told yet, so callers ask isOver() themselves.
Research* StudyIn(const Entity& e) {
    if (!e.facility().GetData().Check(FacilityData::FLAG_RESEARCHABLE)) return nullptr;
    Research* study = e.world().system<ResearchSystem>().SearchFacilityResearch(e);
    return study && study->state == Research::Running ? study : nullptr;
}

// The first rule that fits wins, so the order of the tests is the priority of the buttons. Moving
// one changes what players see on facilities that fit several.
std::optional<FacilityButton> ButtonOf(const Entity& e) {
    using namespace ButtonIds;
    const FacilityComponent& facility = e.facility();
    const FacilityData& data = facility.GetData();
    const MapChipData& chip = ChipOf(e);
    bool bed = chip.category == MapChipData::CATEGORY_BED, vacant = facility.NotAnyStaff();

    if (IsExplored(e)) {
        const EventData* hint = facility.hintEvent();
        // A facility locked by its number of uses skips its hint, so that the button for unlocking
        // below can appear.
        if (hint && !hint->isExecuted() && !facility.isUseCountLocked())
            return FacilityButton{FacilityHint, RESGAME_SEB_HINT_BALLOON};
        // Only a facility without a parent asks for a town; the other parts of a large one stay
        // without this button.
        if (!IsAlive(facility.belongTown) && !facility.parent &&
            (data.Check(FacilityData::FLAG_BELONG) ||
             chip.category == MapChipData::CATEGORY_WAREHOUSE))
            return FacilityButton{BelongTown, RESGAME_SEB_BELONG_BUTTON};
        if (facility.Check(FacilityComponent::FLAG_LOCK) && !facility.isUpgrading())
            return FacilityButton{Unlock, RESGAME_SEB_UNLOCK_BUTTON};
    }
    // Outside the block above, so this lock offers its button in unexplored areas too.
    if (data.useCountLimitUnlockItemId != -1 && facility.isUseCountLocked())
        return FacilityButton{UseCountUnlock, RESGAME_SEB_UNLOCK_BUTTON_2};
    // Stands before the general test for an empty place, which would otherwise catch a friend's
    // bed that is also assignable. Without internet the bed falls through to the later rules.
    if (bed && data.forFriend() && vacant && Config::INTERNET)
        return FacilityButton{FriendCall, RESCOM_SEB_FRIEND_BED_CALL, -16, 0, AppData::RSRES_COM};
    if (data.Check(FacilityData::FLAG_ASSIGNABLE) && vacant)
        return FacilityButton{Unassigned, RESGAME_SEB_UNASSIGNED_BALLOON};
    // Labs stop here and get none of the buttons below; a tap on them is handled in Touch.
    if (chip.category == MapChipData::CATEGORY_LAB) return {};
    if (bed && data.Check(FacilityData::FLAG_LODGER_ASSIGNABLE) && vacant && HasRoomAtHome(e))
        return FacilityButton{AssignLodger, RESGAME_SEB_ASSIGN_LODGER_BUTTON};
    // Both outcomes return, so a chip with this flag never reaches the rules for eggs and guests.
    if (chip.Check(MapChipData::FLAG_AVAILABLE))
        return IsExplored(e) && !(chip.IsDungeonEndless() && IsSomebodyBelow(e.world()))
                   ? std::optional(
                         FacilityButton{SpFacility, RESGAME_SEB_FACILITY_MENU_BUTTON, -56})
                   : std::nullopt;
    if (data.Check(FacilityData::FLAG_MONSTER_EGG_SETTABLE)) {
        constexpr int kMoment = 1000;
        // An assigned place shows no egg button.
        if (!vacant) return {};
        const Entity* egg = EggIn(e);
        if (!egg) return FacilityButton{SetMonsterEgg, RESGAME_SEB_MONSTER_EGG_BUTTON, -40, 0};
        // An egg due within a second counts as ready: 800 ms left gives the button for the birth,
        // 5000 ms the one for growing. An overdue egg has a negative rest and is ready as well.
        return egg->egg().hatchTimeMillis - AppData::GetTimeMillis() < kMoment
                   ? FacilityButton{HatchingMonsterEgg, RESGAME_SEB_MONSTER_EGG_BUTTON, -40, 2}
                   : FacilityButton{GrowMonsterEgg, RESGAME_SEB_MONSTER_EGG_BUTTON, -40, 1};
    }
    if (data.forAdventurer() && bed && vacant && IsInInn(e))
        return FacilityButton{AdventurerBed, RESGAME_SEB_ADVENTURER_BED_BUTTON, -30};
    return {};
}

void FacilitySystem::OnCameraTouchClick(const Vector2D<int>& point) {
    if (world_.systemManager().isPause) return;
    Entity* e = TouchedBuilding(world_, point);
    if (IsAlive(e) && e->hasMapChip() && e->hasFacility()) Touch(e);
}

void FacilitySystem::Touch(Entity* e) {
    // A tap on a part of a gate counts for the whole gate, so everything below works with its
    // parent.
    if (ChipOf(*e).category == MapChipData::CATEGORY_GATE && IsAlive(e->facility().parent))
        e = e->facility().parent;
    // Finished research comes first: the tap tells the results and leaves the selection alone.
    if (const Research* study = StudyIn(*e); study && study->isOver())
        return world_.system<ResearchSystem>().TellResults();
    const MapChipData& chip = ChipOf(*e);
    bool selectable;
    if (CanLevelUp(e)) {
        // The first tap selects a facility that can level up, and a second tap on the same one
        // opens the confirmation.
        if (e == selectFacility_) {
            world_.system<TownSystem>().TurnTo(e->facility().belongTown);  // this town pays
            AppData::Push(CreateFacilityLvupConfirm(e));
            return;
        }
        selectable = chip.Check(MapChipData::FLAG_SELECTABLE);
    } else {
        // These kinds can be selected even when they cannot level up.
        selectable = chip.category == MapChipData::CATEGORY_LAB ||
                     chip.category == MapChipData::CATEGORY_GATE ||
                     chip.category == MapChipData::CATEGORY_EXHIBITION_SHELF ||
                     chip.Check(MapChipData::FLAG_AVAILABLE);
    }
    // A tap on any other facility clears the selection.
    if (!selectable) return void(selectFacility_ = nullptr);
    selectFacility_ = e;
    // Each selecting tap starts the full count of 60 frames again.
    selectButtonCounter_ = HIDE_SELECTED_FACILITY_BUTTON_TIME_FRAMES;
}

}  // namespace game
