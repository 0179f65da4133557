#pragma once
#include <span>

#include "game/ecs/entity.h"

// What things that belong to the whole realm do when they are used.
namespace game::AppData {

struct ItemUsageResult {
    bool Succeeded = false;
    int UsedAmount = 0;
    int FailedEventId = -1;  // tells the player why not
    Entities Residents;      // whom it has helped
};
// Of up to `amount` pieces it takes what it needs, or nothing. `resident` is whom a single piece is
// for; what helps everybody helps `targets`, or all who live in the realm if there are none.
ItemUsageResult ExecuteItem(World& world, int itemId, int amount, Entity* resident = nullptr,
                            const Entities& targets = {});

void Parameterup(Entity* person, int paramId, int value);  // as far as it goes
// Each answers whether it was of any use.
bool RecoveryResidentParameter(Entity* resident, int paramId, int percent);
bool RecoveryResidentsParameter(const Entities& residents, int paramId, int percent);
bool AddResidentLife(Entity* resident, int value);
bool AddResidentsLife(const Entities& residents, int value);
bool ToInfinityResidentLife(Entity* resident);
bool FillPointOfAllTowns(std::span<const int> paramIds);

}  // namespace game::AppData
