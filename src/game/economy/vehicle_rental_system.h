#pragma once
#include <map>

#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {

// Stables lend their mount to whoever sets out on a journey: first it is reserved, then taken.
class VehicleRentalSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void OnEnabled() override;
    void OnDisabled() override;

    Entities SerachRentableFacilities(const Entity* town) const;
    bool IsRentable(const Entity* stable) const { return !TenantOf(stable); }
    Entity* TenantOf(const Entity* stable) const;
    Entity* SearchRentalFacility(const Entity* tenant) const;  // null: has none
    Entity* SearchTenant(const Entity& stable) const;          // null: nobody has rented from it

    void AddRentalFacility(Entity& stable);  // to those of the town whose land it stands on
    void RemoveRentalFacility(Entity& stable);

    struct Rental {
        Entity* key = nullptr;  // the stable, as it is saved twice
        Entity* facility = nullptr;
        Entity* tenant = nullptr;
    };
    const Rental* SearchRental(const Entity* stable) const;  // null: it is free

    bool ReserveToRent(Entity* stable, Entity* tenant);  // gives back what the tenant had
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
