#pragma once
#include <array>

#include "base/list.h"
#include "game/common/save_fields.h"

namespace game {
struct EquipData;

// The equipment of a character, by slot. An empty slot has the empty record of its kind.
struct EquipComponent {
    enum : int {
        SLOT_WEAPON,
        SLOT_SHIELD,
        SLOT_HEAD,
        SLOT_BODY,
        SLOT_ACCESSORY,
        SLOT_END,
    };
    List<int> dataIds = List<int>(SLOT_END);

    EquipData* GetEquipData(int slot) const;  // null: there is no such slot
    EquipData* weapon() const { return GetEquipData(SLOT_WEAPON); }
    EquipData* shield() const { return GetEquipData(SLOT_SHIELD); }
    EquipData* head() const { return GetEquipData(SLOT_HEAD); }
    EquipData* body() const { return GetEquipData(SLOT_BODY); }
    EquipData* accessory() const { return GetEquipData(SLOT_ACCESSORY); }
    std::array<EquipData*, SLOT_END> EnumerateEquip() const {
        return {weapon(), shield(), head(), body(), accessory()};
    }
    int SlotOf(const EquipData& equip) const;  // −1: not worn

    // With updStock the old piece goes into the player's stock, and the new one is taken from
    // there.
    void SetEquipData(int slot, int dataId, bool updStock);
    void SetEquipEmpty(int slot);

    void Saved(auto& io) { io(ShortList(dataIds)); }
};

}  // namespace game
