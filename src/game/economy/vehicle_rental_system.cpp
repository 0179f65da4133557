/*
 * Keeps track of the stables of each town and of who has rented which. Events of building and
 * demolition maintain rentalFacilityTable_, from which a traveller's choice of free stables is
 * made. ReserveToRent then writes an entry into rentals_, Rent shows that the mount has left, and
 * Return removes the entry and shows the mount at home again.
 */
#include "game/economy/vehicle_rental_system.h"

#include <algorithm>

#include "base/list_util.h"
#include "base/log.h"
#include "game/common/app_data.h"
#include "game/data/map_chip_data.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/program/game_form.h"
#include "game/town/town_system.h"

namespace game {
namespace {

bool IsStable(const Entity* e) {
    return IsAlive(e) && e->hasMapChip() &&
           e->mapChip().GetData().category == MapChipData::CATEGORY_STABLE;
}

void ShowMount(Entity* stable, bool atHome) {
    if (!IsAlive(stable) || !stable->hasSeb()) return;
    // Frame 0 shows the mount at home and frame 1 the empty stable. The static picture of the town
    // has to be drawn again for this to be seen.
    stable->seb().frame = atHome ? 0 : 1;
    if (const auto& town = AppData::Get().frmGame_) town->UpdateStaticRender();
}

}  // namespace

void VehicleRentalSystem::Init(World&) {
    // Writes one line to the log for each stable removed.
    for (auto& [town, stables] : rentalFacilityTable_)
        for (size_t gone = std::erase_if(stables, &IsNullOrDestroyed); gone > 0; gone--)
            Log::Println(fmt::format("街 #{} から無効な乗り物施設を削除", town));
    // Only the stable is checked here. A tenant may be gone too, which is why SearchTenant checks
    // it.
    std::erase_if(rentals_, [](const Rental& rental) { return !IsAlive(rental.facility); });
}

void VehicleRentalSystem::OnEnabled() {
    world_.AddEventHandler<&VehicleRentalSystem::OnPlaceMapChips>(EventType::PlaceMapChips, this);
    world_.AddEventHandler<&VehicleRentalSystem::OnDestructMapChips>(EventType::DestructMapChips,
                                                                     this);
    world_.AddEventHandler<&VehicleRentalSystem::OnHumanDied>(EventType::HumanDied, this);
}
void VehicleRentalSystem::OnDisabled() {
    // Has to mirror OnEnabled, or a second enabling would make the handlers run twice for one
    // event.
    world_.RemoveEventHandler<&VehicleRentalSystem::OnPlaceMapChips>(EventType::PlaceMapChips,
                                                                     this);
    world_.RemoveEventHandler<&VehicleRentalSystem::OnDestructMapChips>(EventType::DestructMapChips,
                                                                        this);
    world_.RemoveEventHandler<&VehicleRentalSystem::OnHumanDied>(EventType::HumanDied, this);
}

void VehicleRentalSystem::OnPlaceMapChips(const Entities& chips) {
    for (Entity* e : chips)
        if (IsStable(e)) AddRentalFacility(*e);
}

void VehicleRentalSystem::AddRentalFacility(Entity& stable) {
    Location at = At(stable);
    // The place decides which town owns the stable. One outside all towns is not listed and so
    // never offered for rent.
    if (const Entity* town = world_.system<TownSystem>().SearchTown(at.x, at.y))
        AddIfNotContains(rentalFacilityTable_[town->town().id], &stable);
}

void VehicleRentalSystem::OnDestructMapChips(const Entities& chips, bool) {
    for (Entity* e : chips)
        if (IsStable(e)) RemoveRentalFacility(*e);
}

// If the stable is only being moved, a traveller keeps its mount.
void VehicleRentalSystem::RemoveRentalFacility(Entity& stable) {
    // Looks through all towns, so it works without knowing which one listed the stable.
    for (auto& [_, stables] : rentalFacilityTable_) std::erase(stables, &stable);
    if (!FacilityComponent::Moves(stable))
        std::erase_if(rentals_, [&](const Rental& rental) { return rental.facility == &stable; });
}

const VehicleRentalSystem::Rental* VehicleRentalSystem::SearchRental(const Entity* stable) const {
    return Search(rentals_, stable, &Rental::facility);
}

Entity* VehicleRentalSystem::TenantOf(const Entity* stable) const {
    // Null if the stable is free. The tenant may already be dead; SearchTenant filters that out.
    const Rental* rental = SearchRental(stable);
    return rental ? rental->tenant : nullptr;
}

Entity* VehicleRentalSystem::SearchTenant(const Entity& stable) const {
    Entity* tenant = TenantOf(&stable);
    return IsAlive(tenant) ? tenant : nullptr;
}

Entity* VehicleRentalSystem::SearchRentalFacility(const Entity* tenant) const {
    const Rental* rental = Search(rentals_, tenant, &Rental::tenant);
    return rental ? rental->facility : nullptr;
}

Entities VehicleRentalSystem::SerachRentableFacilities(const Entity* town) const {
    Entities free;
    // A dead town and a town without an entry both lead to end() and so to an empty list. find()
    // does not add an entry, as [] would.
    auto stables =
        IsAlive(town) ? rentalFacilityTable_.find(town->town().id) : rentalFacilityTable_.end();
    if (stables != rentalFacilityTable_.end())
        std::ranges::copy_if(stables->second, std::back_inserter(free),
                             [&](const Entity* e) { return IsAlive(e) && IsRentable(e); });
    return free;
}

bool VehicleRentalSystem::ReserveToRent(Entity* stable, Entity* tenant) {
    // Checked first, so a refusal leaves the tenant's earlier rental as it was.
    if (!IsRentable(stable)) return false;
    // A tenant has one stable at most: an earlier one is given back before the new entry is
    // written. If there was none, Return gets null and does nothing.
    Return(SearchRentalFacility(tenant));
    rentals_.push_back({stable, stable, tenant});
    return true;
}

bool VehicleRentalSystem::Rent(Entity* stable, const Entity* tenant) {
    // The mount leaves only for the one who reserved it, so ReserveToRent has to come first.
    if (!IsAlive(stable) || TenantOf(stable) != tenant) return false;
    ShowMount(stable, false);
    return true;
}

void VehicleRentalSystem::Return(Entity* stable) {
    // If there was no rental, the picture stays as it is and the town need not be drawn again.
    if (!stable || !std::erase_if(rentals_, [&](const Rental& r) { return r.facility == stable; }))
        return;
    ShowMount(stable, true);
}

}  // namespace game
