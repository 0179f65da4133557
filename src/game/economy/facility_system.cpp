/*
 * Keeps the levels of buildings, the limits of HP and deposit that follow from them, and the place
 * where a user stands. The level sits in the FacilityData record that buildings of one kind share,
 * but the limits are worked out for each building from its own limit level. So a level-up goes
 * through the buildings of one kind, and a new town rank through those of one town. Payment is a
 * separate step: UseLvupItems takes the items, and Raise lifts the level without a check. The
 * selected building is a plain pointer with a countdown, so drawing tests it with IsAlive first.
 */
#include "game/economy/facility_system.h"

#include <algorithm>
#include <climits>

#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/valuable_data.h"
#include "game/economy/facility_buttons.h"
#include "game/economy/holdings.h"
#include "game/economy/valuable_system.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/town/town_area.h"
#include "game/view/facility_boards.h"

namespace game {
namespace {

bool IsTownHall(const Entity& e) { return e.hasMapChip() && e.mapChip().GetData().IsTownHall(); }

// Sets only the maximums; the current HP is left to the callers, because one refills it and the
// other keeps the damage. A building may lack either parameter, so each is looked up before it is
// set.
void UpdateMaximums(Entity& e) {
    const FacilityData& data = e.facility().GetData();
    int limit = e.facility().limitLevel();
    int bonus = data.Check(FacilityData::FLAG_NO_VALUABLE_EFFECT)
                    ? 0
                    : ValuableSystem::GetSpEffect(ValuableData::VALUABLE_TYPE_ALL_FACILITIES_HP_UP);
    if (Parameter* hp = Param::Get(&e, Param::HP)) hp->SetMaxValue(data.GetMaxHp(limit) + bonus);
    if (Parameter* deposit = Param::Get(&e, Param::Deposit))
        deposit->SetMaxValue(data.GetProductCapacity(limit));
}

// Calls `f` for each item that a level-up needs, coins included. Stops when `f` returns false.
template <class F>
bool AllOfItems(const Entity& e, F f) {
    // The rows depend on the limit level of this building, not directly on the shared level. `f`
    // also gets the town of the building, since that is where the items are counted and taken.
    const FacilityComponent& facility = e.facility();
    return std::ranges::all_of(
        facility.GetData().EnumerateLevelupItems(facility.limitLevel()), [&](const auto& row) {
            return f(facility.belongTown, Data::itemData.Get(row.first), row.second);
        });
}

}  // namespace

void FacilitySystem::Init(World& world) {
    facilitiesSet_ = &world.GetSubSet(ComponentType::Facility);
    selectFacility_ = nullptr;
    selectButtonCounter_ = loopCounter_ = 0;
}

void FacilitySystem::OnEnabled() {
    world_.AddEventHandler<&FacilitySystem::OnPlaceMapChips>(EventType::PlaceMapChips, this);
    world_.AddEventHandler<&FacilitySystem::OnButtonTouch>(EventType::ButtonTouch, this);
    world_.AddEventHandler<&FacilitySystem::OnCameraTouchClick>(EventType::CameraTouchClick, this);
}

void FacilitySystem::Update(int) {
    // The selection is dropped at the step from 1 to 0. A counter that is already 0 leaves the
    // selection as it is.
    if (selectButtonCounter_ > 0 && --selectButtonCounter_ == 0) selectFacility_ = nullptr;
    // The modulo brings the counter back to 0 before it can overflow.
    loopCounter_ = (loopCounter_ + 1) % INT_MAX;
}

bool FacilitySystem::NeedsDrawDynamic() { return enabled() && !world_.systemManager().isPause; }

void FacilitySystem::DrawDynamic(Graphics& g) {
    DrawFacilityBoards(g, world_, selectFacility_, loopCounter_);
    DrawSelectedFacilityButton(g);
}

void FacilitySystem::DrawSelectedFacilityButton(Graphics& g) {
    // Emptied on each draw, so that the area of an earlier selection does not remain when the
    // building is gone or its land is not explored.
    selectedArea_ = {};
    if (IsAlive(selectFacility_) && IsExplored(*selectFacility_))
        selectedArea_ = DrawTouchedFacility(g, *selectFacility_, loopCounter_);
}

// A part of a combined building gets its town together with the whole building.
void FacilitySystem::OnPlaceMapChips(const Entities& chips) {
    for (Entity* e : chips) {
        // A chip may have been destroyed or may be no facility at all; both end up as null here
        // and are skipped. A facility that already has a town keeps it.
        FacilityComponent* facility = IsAlive(e) ? e->findFacility() : nullptr;
        if (!facility || facility->belongTown ||
            (facility->GetData().combinatoin != FacilityData::COMBINATION_NONE &&
             !facility->parent))
            continue;
        facility->belongTown = TownUnder(*e);
    }
}

// ---- Levels

bool FacilitySystem::CanLevelUp(const Entity* e) {
    // These tests come first because the lines below read the facility component and its data. A
    // building under construction and a town hall are refused here.
    if (!IsAlive(e) || !e->hasFacility() || e->hasConstruction() || IsTownHall(*e)) return false;
    const FacilityComponent& facility = e->facility();
    const FacilityData& data = facility.GetData();
    return IsAlive(facility.belongTown) && !facility.isUpgrading() &&
           !data.Check(FacilityData::FLAG_NO_LVUP) && data.level < FacilityData::MAX_LEVEL &&
           !facility.isReachedLimitLevel();
}

// Checks the rules but neither checks nor takes the items; that is up to the caller. False means
// that nothing was changed.
bool FacilitySystem::LevelUp(Entity& facility) {
    if (!CanLevelUp(&facility)) return false;
    Raise(facility);
    return true;
}

void FacilitySystem::Raise(Entity& facility) {
    // The record is raised first, since the new maximums are computed from it. The event goes out
    // last, so its handlers already find the new level and HP.
    facility.facility().GetData().Levelup();
    UpdateAndRecoveryFacilityMaxHp(facility);
    facility.world().Send(EventType::LeveledFacilityUp, {&facility});
}

// Coins are compared with the deposit of the town, other items with its stock. Nothing is taken.
bool FacilitySystem::CheckLvupItems(const Entity& facility) {
    return AllOfItems(facility, [](Entity* town, const ItemData& item, int num) {
        return item.IsCoinItem() ? AppData::CheckCoinDeposit(town, item, num)
                                 : AppData::CheckItem(town, item, num);
    });
}

// The full check runs before the first item is taken, because the second pass takes row by row and
// gives nothing back if a later row fails.
bool FacilitySystem::UseLvupItems(Entity& facility) {
    return CheckLvupItems(facility) &&
           AllOfItems(facility, [](Entity* town, ItemData& item, int num) {
               return item.IsCoinItem() ? AppData::SubCoinDeposit(town, item, num)
                                        : AppData::SubItem(town, item, num);
           });
}

void FacilitySystem::UpdateAndRecoveryFacilityMaxHp(Entity& facility) {
    if (!Param::Get(&facility, Param::HP)) return;
    const FacilityData& data = facility.facility().GetData();
    for (Entity& e : facility.world().GetSubSet(ComponentType::Facility)) {
        // Buildings of the same kind share the raised record, so all of them are refreshed. A town
        // hall is the exception: only the one that was passed in changes, not those of other
        // towns.
        if (e.facility().dataId != data.id || (IsTownHall(facility) && &e != &facility)) continue;
        UpdateMaximums(e);
        // Only buildings whose HP type is HP_TYPE_HP are filled up; for other types just the
        // maximum moves.
        if (data.hpType() == FacilityData::HP_TYPE_HP) Param::Full(&e, Param::HP);
    }
}

// Damaged buildings stay damaged.
void FacilitySystem::FollowTownRank(const Entity& town) {
    for (Entity& e : town.world().GetSubSet(ComponentType::Facility)) {
        const Parameter* hp = Param::Get(&e, Param::HP);
        if (e.facility().belongTown != &town || IsTownHall(e) || !hp) continue;
        // The old maximum must be read before UpdateMaximums overwrites it. The building then
        // gains just the difference: 70 of 100 HP becomes 90 of 120 when the maximum grows by 20.
        int before = hp->storedMaxValue();
        UpdateMaximums(e);
        if (e.facility().GetData().hpType() == FacilityData::HP_TYPE_HP)
            Param::AddValue(&e, Param::HP, hp->storedMaxValue() - before);
    }
}

// ---- Users

int FacilitySystem::GetUserDirection(const MapChipData& chip, int dir) {
    // With two-way rotation, 0 is replaced by 2 and 3 by 1, so only 1 and 2 are left of the four
    // directions. The flips work on the result: 0 becomes 2, a horizontal flip makes it 1, and a
    // flip of front and back makes that 3.
    if (chip.rotation == MapChipData::ROTATION_2_WAY) dir = dir == 0 ? 2 : dir == 3 ? 1 : dir;
    // Values outside 0 to 3, such as -1, pass through unchanged; the flips below would turn them
    // into something else.
    if (dir < 0 || dir > 3) return dir;
    if (chip.facilityData().Check(FacilityData::FLAG_USER_FLIP_HORIZONTAL)) dir = 3 - dir;
    if (chip.facilityData().Check(FacilityData::FLAG_USER_FLIP_FRONT_AND_BACK)) dir = (dir + 2) % 4;
    return dir;
}

int FacilitySystem::GetUserDirection(const Entity* facility) {
    // A facility that is gone or lacks a chip or a direction gives 0.
    bool turns = IsAlive(facility) && facility->hasMapChip() && facility->hasDirection();
    return turns ? GetUserDirection(facility->mapChip().GetData(), facility->direction().dir) : 0;
}

// Works from the position of the facility: half of the span between its first and last cell is
// subtracted on each axis, then the offset for the direction is added. A width of 3 gives stepX *
// 2 / 2, which is one stepX; a width of 1 gives no shift. Height is set to 0.
Vector3 FacilitySystem::GetUserPosition(const Entity& e, int dir) {
    const MapChipData& chip = e.mapChip().GetData();
    const MapComponent& map = e.world().map();
    const PositionComponent& at = e.position();
    const FacilityData& data = e.facility().GetData();
    // -1 stands for the facility's own direction, which needs a direction component. The turns of
    // GetUserDirection are not applied here.
    if (dir == -1) dir = e.direction().dir;
    return {
        at.x - float(map.stepX * (chip.sizeWidth - 1) / 2 - data.GetOffsetX(dir, chip.rotation)), 0,
        at.z - float(map.stepZ * (chip.sizeHeight - 1) / 2 - data.GetOffsetZ(dir, chip.rotation))};
}

}  // namespace game
