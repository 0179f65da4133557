#pragma once
#include <map>

#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {

// Stables lend their mount to travellers. A mount is first reserved, then taken.
class VehicleRentalSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void OnEnabled() override;
    void OnDisabled() override;

    Entities SerachRentableFacilities(const Entity* town) const;
    bool IsRentable(const Entity* stable) const { return !TenantOf(stable); }
    Entity* TenantOf(const Entity* stable) const;
    Entity* SearchRentalFacility(const Entity* tenant) const;  // null: none
    Entity* SearchTenant(const Entity& stable) const;          // null: the mount is not rented

    void AddRentalFacility(Entity& stable);  // adds it to the list of its town
    void RemoveRentalFacility(Entity& stable);

    struct Rental {
        Entity* key = nullptr;  // the stable; the save has it twice
        Entity* facility = nullptr;
        Entity* tenant = nullptr;
    };
    const Rental* SearchRental(const Entity* stable) const;  // null: the mount is free

    bool ReserveToRent(Entity* stable, Entity* tenant);  // the tenant returns an earlier one
    bool Rent(Entity* stable, const Entity* tenant);
    void Return(Entity* stable);

    void Saved(auto& io) {
        io(rentalFacilityTable_);
        io.Count(rentals_);
        for (Rental& rental : rentals_) {
            bool present = true;
            io(rental.key, present, rental.facility, rental.tenant);
        }
    }

  private:
    void OnPlaceMapChips(const Entities& chips);
    void OnDestructMapChips(const Entities& chips, bool byAttack);
    void OnHumanDied(Entity* human) { Return(SearchRentalFacility(human)); }

    std::map<int, Entities> rentalFacilityTable_;  // the stables of each town
    List<Rental> rentals_;
};

}  // namespace game
