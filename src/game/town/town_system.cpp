/*
 * Keeps the list of towns and the player's current town, and finds towns by id, hall, map cell or
 * nearest hall. OnEnabled connects the world's events to the handlers, Init brings the derived
 * state up to date, and Update drives the button timer and the regular repairs. Code that needs
 * the list should go through towns(), which rebuilds it when a town has been added. SetCurrentTown
 * forgets the town to turn back to, so TurnTo has to save and restore it around that call.
 */
#include "game/town/town_system.h"

#include <algorithm>
#include <climits>
#include <cmath>

#include "base/coordinate.h"
#include "base/list_util.h"
#include "game/data/map_chip_data.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/view/touched_building.h"

namespace game {

void TownSystem::OnEnabled() {
    world_.AddEventHandler<&TownSystem::OnPlaceMapChips>(EventType::PlaceMapChips, this);
    world_.AddEventHandler<&TownSystem::OnDestructMapChips>(EventType::DestructMapChips, this);
    // CameraTouchDown would be too early: a finger that presses a button does not select the land
    // under it.
    world_.AddEventHandler<&TownSystem::OnTouchCamera>(EventType::CameraTouchClick, this);
    world_.AddEventHandler<&TownSystem::OnTouchCamera>(EventType::CameraTouchDrag, this);
    world_.AddEventHandler<&TownSystem::OnDropoff>(EventType::Dropoff, this);
    world_.AddEventHandler<&TownSystem::OnTownChosen>(EventType::TownCreate, this);
    // OnButtonTouch sends this event after it has asked for a resident, so that path ends in
    // OnTownChosen too.
    world_.AddEventHandler<&TownSystem::OnTownChosen>(EventType::TownhallTouch, this);
    world_.AddEventHandler<&TownSystem::AddWounded>(EventType::Wound, this);
    world_.AddEventHandler<&TownSystem::OnButtonTouch>(EventType::ButtonTouch, this);
    world_.AddEventHandler<&TownSystem::OnTownAttack>(EventType::TownAttack, this);
    world_.AddEventHandler<&TownSystem::OnGetExp>(EventType::GetExp, this);
    world_.AddEventHandler<&TownSystem::OnProjectileImpact>(EventType::ProjectileImpact, this);
    world_.AddEventHandler<&TownSystem::OnAddTownArea>(EventType::AddTownArea, this);
    world_.AddEventHandler<&TownSystem::OnBelongToTown>(EventType::BelongToTown, this);
    world_.AddEventHandler<&TownSystem::OnReplaceMapChips>(EventType::ReplaceMapChips, this);
}

void TownSystem::Init(World&) {
    hasNewStores_ = true;
    OnTerritoryChanged();
    RemoveInvalidBuildings();
    VerifyAndFixWoundeds();
}

void TownSystem::Update(int) {
    constexpr int kFullButtonFrames = 60, kRepairEvery = 20;
    // Wraps to 0 before the addition could overflow: the highest value kept is INT_MAX - 1.
    frame_ = (frame_ + 1) % INT_MAX;
    // -1 means that the button of a full town is hidden. OnTouchCamera starts the count at 0, and
    // the 60th update sets it back to -1.
    if (buttonHideFrame_ >= 0 && ++buttonHideFrame_ >= kFullButtonFrames) buttonHideFrame_ = -1;
    if (frame_ % kRepairEvery != 0) return;
    FindWounded();
    // The lists may still hold buildings that are gone, hence the test before each repair.
    for (auto& [townId, buildings] : buildings_)
        for (Entity* building : buildings)
            if (IsAlive(building)) RepairStaff(*building);
}

// ---- All towns. Towns are never removed, so a new number of towns means that there is a new town.

const Entities& TownSystem::towns() const {
    Subset& all = world_.GetSubSet(ComponentType::Town);
    // The order by id keeps indexes predictable for TurnTown. land_ is emptied because it was
    // worked out for the old set of towns.
    if (int(towns_.size()) != all.count()) {
        towns_ = all.ToList();
        std::ranges::sort(towns_, {}, [](const Entity* town) { return town->town().id; });
        land_.clear();
    }
    return towns_;
}

int TownSystem::GetCurrentTonwIndex() const { return IndexOf(towns(), currentTown_); }

void TownSystem::SetCurrentTown(Entity* town) {
    // A touch on land without a town passes null here, and the current town stays.
    if (!town) return;
    currentTown_ = town;
    turnedFrom_ = nullptr;
}

void TownSystem::SetCurrentTown(int index) {
    if (index >= 0 && index < townsCount()) SetCurrentTown(towns_[index]);
}

int TownSystem::TurnTown(int step) {
    // Adding count keeps the sum from going negative: with 3 towns, index 0 and step -1 it gives
    // 2, the last town. This holds for steps down to -count. Without a current town, counting
    // starts at index 0.
    if (int count = townsCount())
        TurnTo(towns()[size_t((std::max(GetCurrentTonwIndex(), 0) + count + step) % count)]);
    return GetCurrentTonwIndex();
}

void TownSystem::TurnTo(Entity* town) {
    // Must be read first, because SetCurrentTown clears turnedFrom_.
    Entity* from = townBeforeTurning();
    SetCurrentTown(town);
    turnedFrom_ = from;
}

void TownSystem::TurnBack() {
    // This also clears turnedFrom_, so a second call does nothing until the player turns again.
    if (IsAlive(turnedFrom_)) SetCurrentTown(turnedFrom_);
}

Entity* TownSystem::SelectCurrentTown(Vector2D<int> cursorPos) {
    Location cell = TouchedCell(world_, cursorPos);
    SetCurrentTown(SearchTown(cell.x, cell.y));
    // May be the previous town, if the touched cell belongs to none.
    return currentTown_;
}

void TownSystem::SelectTownNear(Vector2D<int> middle) {
    SetCurrentTown(SearchTownNear(TouchedCell(world_, middle)));
}

Entity* TownSystem::SearchTownNear(Location cell) const {
    // The owner of the cell wins even if another town's hall is closer.
    if (Entity* town = SearchTown(cell.x, cell.y)) return town;
    // A town without a living hall counts as infinitely far away, so it is chosen only if no town
    // has one.
    auto distance = [&](const Entity* town) {
        const Entity* hall = town->town().townhall;
        return IsAlive(hall) ? std::hypot(hall->cell().xi - cell.x, hall->cell().yi - cell.y)
                             : HUGE_VAL;
    };
    // Of equally near towns the one with the lowest id wins, as the list is sorted. Without towns
    // the result is null.
    auto nearest = std::ranges::min_element(towns(), {}, distance);
    return nearest == towns().end() ? nullptr : *nearest;
}

// Makes the touched town the current one. Above the hall of a full town this shows the button for
// new residents for a while; the button then explains that the town is full.
void TownSystem::OnTouchCamera(const Vector2D<int>& point) {
    SelectCurrentTown(point);
    const Entity* chip = TouchedBuilding(world_, point);
    if (!IsAlive(chip) || !chip->mapChip().GetData().IsTownHall()) return;
    SetCurrentTown(chip->facility().belongTown);  // its roof or its land may be over another's
    // Starts the timer, or starts it again if the button is already showing.
    if (IsAlive(currentTown_) && IsResidentsFull(world_, currentTown_)) buttonHideFrame_ = 0;
}

Entity* TownSystem::SearchTown(int townId) const {
    for (Entity* town : towns())
        if (town->town().id == townId) return town;
    return nullptr;
}

// The test for null matters: without it, null would match a town that has no hall.
Entity* TownSystem::SearchTown(const Entity* townhall) const {
    for (Entity* town : towns())
        if (townhall && town->town().townhall == townhall) return town;
    return nullptr;
}

}  // namespace game
