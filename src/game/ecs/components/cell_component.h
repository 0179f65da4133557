#pragma once
#include <initializer_list>
#include <vector>

#include "game/common/save_fields.h"
#include "game/ecs/entity.h"

namespace game {

// The cell of an entity, and the things that stand on it. The ground chip of a cell has the
// buildings, trees and effects on it as children, from bottom to top.
struct CellComponent {
    int xi = 0, yi = 0;
    Entity* parent = nullptr;
    Entities children;
    int bucket = 0;  // cell in CellCullingSystem; not saved

    bool HasParent() const { return parent; }
    bool HasChildren() const { return !children.empty(); }
    Entity* GetTopChild() const { return children.empty() ? nullptr : children.back(); }
    Entity* SearchChildHasMapChipOf(int dataId) const;
    Entity* SearchChildHasMapChipTypeOf(int type) const;
    Entity* SearchChildHasMapChipTypeAndCategoryOf(int type, int category) const;
    // These only find living children. The first one looks for each type in turn, the second one
    // returns the first child of any type.
    Entity* SearchChildByTypeOrder(std::initializer_list<int> types) const;
    Entity* SearchChildHasMapChipTypeOf(std::initializer_list<int> types) const;

    void Saved(auto& io) { io(Short(xi), Short(yi), parent, children); }
    void OnDeserialized() { std::erase(children, nullptr); }
};

}  // namespace game
