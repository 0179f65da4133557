#pragma once
#include <array>

#include "game/ecs/save_fields.h"

namespace game {

// The equipment worn, by slot. An empty slot wears the empty record of its kind.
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

    void Saved(auto& io) { io(ShortList(dataIds)); }
};

}  // namespace game
