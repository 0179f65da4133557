#pragma once
#include <algorithm>
#include <array>
#include <cstdint>
#include <iterator>

#include "game/ecs/component_type.h"

namespace game {
namespace EntityType {
enum : int { Base = 0, MapChip = 1 };
}

// The components that a map chip can have, in the order of their removal when it is destroyed.
inline constexpr int kChipTypes[] = {
    ComponentType::MapChip,
    ComponentType::Position,
    ComponentType::Cell,
    ComponentType::Depth,
    ComponentType::Seb,
    ComponentType::Image,
    ComponentType::Color,
    ComponentType::Parameter,
    ComponentType::SyncAnimation,
    ComponentType::Garbage,
    ComponentType::ModifyAnimation,
    ComponentType::Gatherable,
    ComponentType::Direction,
    ComponentType::Construction,
    ComponentType::MapChipRect,
    ComponentType::Invisible,
    ComponentType::Mining,
    ComponentType::Facility,
    ComponentType::Trigger,
};

// Every update looks for these components of all people, so they share two cache lines.
inline constexpr int kOfPeople[] = {
    ComponentType::AI,       ComponentType::Human,     ComponentType::Position,
    ComponentType::Skill,    ComponentType::Image,     ComponentType::Cell,
    ComponentType::Speed,    ComponentType::Parameter, ComponentType::Animation,
    ComponentType::Resident, ComponentType::Monster,   ComponentType::Equip,
};

constexpr auto MakeSlots() {
    std::array<std::array<int8_t, 2>, ComponentType::Counts> slots{};
    int8_t next = 0;
    for (int type : kOfPeople) slots[type][EntityType::Base] = next++;
    for (int type = 0; type < ComponentType::Counts; type++)
        if (std::ranges::find(kOfPeople, type) == std::end(kOfPeople))
            slots[type][EntityType::Base] = next++;
    next = 1;
    for (int type : kChipTypes) slots[type][EntityType::MapChip] = next++;
    return slots;
}

// By type of component, then of entity. There are many map chips, and they can only have some types
// of components. All other types share slot 0, which is always empty.
inline constexpr auto kSlots = MakeSlots();

}  // namespace game
