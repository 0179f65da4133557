/*
 * Searches the children of a cell for a map chip by its data id, type or category. All searches go
 * through FindChip, which skips null entries and children without a chip, and returns null if
 * nothing fits.
 */
#include "game/ecs/components/cell_component.h"

#include "base/list_util.h"
#include "game/data/map_chip_data.h"
#include "game/ecs/components/map_chip_component.h"

namespace game {
namespace {

template <class Test>
Entity* FindChip(const Entities& children, Test test) {
    for (Entity* child : children)
        if (child && child->hasMapChip() && test(*child, child->mapChip())) return child;
    return nullptr;
}

}  // namespace

Entity* CellComponent::SearchChildHasMapChipOf(int dataId) const {
    return FindChip(children, [&](auto&, auto& chip) { return chip.dataId == dataId; });
}

Entity* CellComponent::SearchChildHasMapChipTypeOf(int type) const {
    return FindChip(children, [&](auto&, auto& chip) { return chip.GetData().type == type; });
}

Entity* CellComponent::SearchChildHasMapChipTypeAndCategoryOf(int type, int category) const {
    return FindChip(children, [&](auto&, auto& chip) {
        return chip.GetData().type == type && chip.GetData().category == category;
    });
}

Entity* CellComponent::SearchChildByTypeOrder(std::initializer_list<int> types) const {
    // The braces select the overload for a list, which skips destroyed children; the one for a
    // single int does not.
    for (int type : types)
        if (Entity* child = SearchChildHasMapChipTypeOf({type})) return child;
    return nullptr;
}

// The order of the children decides here, not that of the types. For children of types 5 and 3,
// the list {3, 5} gives the child of type 5, while SearchChildByTypeOrder gives the one of type 3.
Entity* CellComponent::SearchChildHasMapChipTypeOf(std::initializer_list<int> types) const {
    return FindChip(children, [&](auto& child, auto& chip) {
        return !child.isDestroyed() && Contains(types, int(chip.GetData().type));
    });
}

}  // namespace game
