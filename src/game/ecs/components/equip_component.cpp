/*
 * Reads and changes what a character wears; the slots hold ids that are looked up in the equipment
 * table. Taking a piece off means putting on the empty record of its kind, so SetEquipEmpty ends
 * in SetEquipData, where the stock is kept in step.
 */
#include "game/ecs/components/equip_component.h"

#include "base/list_util.h"
#include "game/data/data.h"
#include "game/data/data_cache.h"
#include "game/data/equip_data.h"

namespace game {
namespace {

const EquipData* EmptyOf(const EquipData& equip) {
    if (equip.category == EquipData::CATEGORY_WEAPON) return DataCache::emptyWeapon();
    switch (equip.type) {
        case EquipData::TYPE_SHIELD:
            return DataCache::emptyShield();
        case EquipData::TYPE_BODY:
            return DataCache::emptyBody();
        case EquipData::TYPE_HEAD:
            return DataCache::emptyHead();
        case EquipData::TYPE_ACCESSORY:
            return DataCache::emptyAccessory();
        default:
            return nullptr;
    }
}

}  // namespace

EquipData* EquipComponent::GetEquipData(int slot) const {
    return slot >= 0 && slot < int(dataIds.size()) ? Data::equipData.Find(dataIds[slot]) : nullptr;
}

int EquipComponent::SlotOf(const EquipData& equip) const { return IndexOf(dataIds, equip.id); }

void EquipComponent::SetEquipData(int slot, int dataId, bool updStock) {
    EquipData* equip = Data::equipData.Find(dataId);
    // Checked before the stock is touched, so a bad slot or an unknown id changes nothing at all.
    if (slot < 0 || slot >= int(dataIds.size()) || !equip) return;
    if (updStock) {
        // The old piece must be found before the slot is overwritten. Putting on the same piece
        // again adds 1 and takes 1.
        if (EquipData* old = GetEquipData(slot)) old->AddStock(1);
        equip->SubStock(1);
    }
    dataIds[slot] = dataId;
}

void EquipComponent::SetEquipEmpty(int slot) {
    const EquipData* worn = GetEquipData(slot);
    if (const EquipData* empty = worn ? EmptyOf(*worn) : nullptr)
        SetEquipData(slot, empty->id, true);
}

}  // namespace game
