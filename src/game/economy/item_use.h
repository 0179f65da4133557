#pragma once

#include "game/ecs/entity.h"

namespace game {
struct ItemData;
}

// The effects of items that belong to the whole realm.
namespace game::AppData {

struct ItemUsageResult {
    bool Succeeded = false;
    int UsedAmount = 0;
    int FailedEventId = -1;  // tells the player why not
    Entities Residents;      // the people it has helped
};
// Uses up to `amount` pieces, but no more than are needed. An item for one person works on
// `resident`. An item for all works on `targets`, or on all residents of the realm if that list is
// empty.
ItemUsageResult ExecuteItem(World& world, int itemId, int amount, Entity* resident = nullptr,
                            const Entities& targets = {});

int RaisedParam(const ItemData& item);  // HP, MP, energy, life; −1: none of them

void Parameterup(Entity* person, int paramId, int value);  // up to the maximum
// True: it had an effect.
bool RecoveryResidentParameter(Entity* resident, int paramId, int percent);
bool RecoveryResidentsParameter(const Entities& residents, int paramId, int percent);
bool AddResidentLife(Entity* resident, int value);
bool AddResidentsLife(const Entities& residents, int value);
bool ToInfinityResidentLife(Entity* resident);
bool FillPointOfAllTowns(std::span<const int> paramIds);

}  // namespace game::AppData
