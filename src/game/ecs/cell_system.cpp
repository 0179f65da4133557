/*
 * Keeps the cell of each moving entity in step with its position, and keeps the links between a
 * parent and the things on it. Update first writes all new cells and notes the old ones, then
 * sends the events. Init must run before it, because it sets the subset and the map. The static
 * methods need neither: they change the parent pointer of the child and the child list of the
 * parent together.
 */
#include "game/ecs/cell_system.h"

#include "base/deref.h"
#include "base/list_util.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"

namespace game {
namespace {

void TellOfChip(const Entity& parent, const Entity& child) {
    if (child.hasMapChip()) parent.world().entityManager().OnChipChanged(parent);
}

}  // namespace

void CellSystem::Init(World& world) {
    using namespace ComponentType;
    // Speed is only a condition here: an entity without it is not visited, even if its position
    // changes.
    subset_ = &world.GetSubSet(Filter::And(Cell, Position, Speed));
    map_ = world.findMap();
    cellChangedEntities_.clear();
}

void CellSystem::Update(int) {
    const MapComponent& map = Deref(map_);
    subset_->Each([&](Entity& entity, CellComponent& cell, PositionComponent& position) {
        // With the default calcCell and a stepX of 32, x = 47 gives (47 + 16) / 32 = 1 and x = 48
        // gives 2, so the border lies halfway between two cells.
        Location now = calcCell(int(position.x), int(position.z), map.stepX, map.stepZ);
        if (now.x == cell.xi && now.y == cell.yi) return;
        // The key must be taken before the next lines overwrite the cell. A handler gets the old
        // cell from it and finds the new one in the entity.
        cellChangedEntities_.push_back({&entity, map.GetCellKey(cell.xi, cell.yi)});
        cell.xi = now.x;
        cell.yi = now.y;
    });
    // All cells are updated before the first handler runs, because a handler can change the subset.
    for (size_t i = 0; i < cellChangedEntities_.size(); i++) {
        auto [entity, key] = cellChangedEntities_[i];
        // The handler of an earlier event may have destroyed this entity.
        if (IsAlive(entity)) world_.Send(EventType::CellChange, entity, key);
    }
    cellChangedEntities_.clear();
}

// The child goes to the end of the list and so becomes the top one. A former parent is not
// touched, so call RemoveChild first to move a child.
bool CellSystem::AddChild(Entity* parent, Entity* child) {
    if (!parent || !child || parent == child || !parent->hasCell() || !child->hasCell())
        return false;
    Entities& children = parent->cell().children;
    if (Contains(children, child)) return false;
    child->cell().parent = parent;
    children.push_back(child);
    TellOfChip(*parent, *child);
    return true;
}

bool CellSystem::RemoveChild(Entity* parent, Entity* child) {
    if (!parent || !parent->hasCell() || parent == child) return false;
    // A child that is no longer alive has no link to clear, but its pointer must still leave the
    // list.
    if (IsAlive(child)) {
        if (!child->hasCell()) return false;
        child->cell().parent = nullptr;
        TellOfChip(*parent, *child);
    }
    Entities& children = parent->cell().children;
    auto found = std::ranges::find(children, child);
    if (found != children.end()) children.erase(found);
    return true;
}

// The child is unlinked first, while its cell can still be reached. It is destroyed even if
// RemoveChild refuses, so the result only tells about the removal.
bool CellSystem::DestroyChild(Entity* parent, Entity* child) {
    if (!parent || !child) return false;
    bool removed = RemoveChild(parent, child);
    child->Destroy();
    return removed;
}

void CellSystem::DestroyChildren(Entity* parent) {
    // The cell is looked up again in each round, because destroying a child can run code that
    // changes the parent.
    while (CellComponent* cell = parent ? parent->findCell() : nullptr) {
        if (cell->children.empty()) return;
        Entity* child = cell->children.front();
        // A child that cannot be destroyed is removed from the list. Otherwise this loop would not
        // end.
        if (!child || !DestroyChild(parent, child)) std::erase(cell->children, child);
    }
}

Entities CellSystem::SearchAllChildren(Entity* parent,
                                       const std::function<bool(Entity&)>& predicate) {
    Entities found;
    // The things on a child are added before the child itself. If the parent holds A and B, and C
    // stands on A, the result is C, A, B. The parent is not in it, and an empty predicate accepts
    // every child.
    std::function<void(Entity*)> search = [&](Entity* entity) {
        if (!IsAlive(entity) || !entity->hasCell()) return;
        for (Entity* child : entity->cell().children) {
            search(child);
            if (child && (!predicate || predicate(*child))) found.push_back(child);
        }
    };
    search(parent);
    return found;
}

}  // namespace game
