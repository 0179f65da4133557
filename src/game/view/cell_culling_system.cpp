#include "game/view/cell_culling_system.h"

#include <climits>

#include "base/deref.h"
#include "game/common/app_data.h"
#include "game/common/resource_sets.h"
#include "game/data/map_chip_data.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"
#include "game/map/chip_factories.h"
#include "game/map/map_system.h"
#include "game/program/game_form.h"
#include "game/view/projection.h"
#include "game/view/render_system.h"

namespace game {

void CellCullingSystem::Init(World& world) {
    using namespace ComponentType;
    map_ = &world.map();
    lifted_ = &world.GetSubSet(Filter::And(Position, Speed, Depth));
    cells_ = &world.GetSubSet(Cell);
    cells_->OnEntityAdded<&CellCullingSystem::AddCellEntity>(this);
    cells_->OnEntityRemoved<&CellCullingSystem::RemoveCellEntity>(this);
    cellLists_.resize(size_t(GetCellKey(0, map_->height)));
    for (Entity& entity : *cells_) AddCellEntity(&entity, Cell, &entity.cell());
    world.AddEventHandler<&CellCullingSystem::OnCellChange>(EventType::CellChange, this);
}

int CellCullingSystem::GetCellKey(int xi, int yi) const { return map_->GetCellKey(xi, yi); }

CellCullingSystem::CellList& CellCullingSystem::At(int bucket) {
    return bucket >= 0 && size_t(bucket) < cellLists_.size() ? cellLists_[bucket]
                                                             : beyondTheMap_[bucket];
}

// The key of the cell. Far out at sea two cells have the same key, so those get other numbers.
int CellCullingSystem::BucketOf(int xi, int yi) const {
    constexpr int kFar = 1 << 14;  // cells; nobody can scroll so far
    if (map_ && xi >= 0 && xi < 2 * map_->width) return GetCellKey(xi, yi);
    return INT_MIN + (yi + kFar) * 2 * kFar + xi + kFar;
}

const Entities& CellCullingSystem::GetCellEntities(int key) const {
    static const Entities nobody;  // also while the world begins
    if (key >= 0 && size_t(key) < cellLists_.size()) return cellLists_[key].entities;
    auto list = beyondTheMap_.find(key);
    return list == beyondTheMap_.end() ? nobody : list->second.entities;
}

void CellCullingSystem::AddCellEntity(Entity* entity, int componentType, void* component) {
    if (componentType != ComponentType::Cell) return;
    auto& cell = *static_cast<CellComponent*>(component);
    cell.bucket = BucketOf(cell.xi, cell.yi);
    CellList& list = At(cell.bucket);
    if (list.entities.empty()) list.entities.reserve(2);  // the ground and one thing on it
    list.entities.push_back(entity);
    list.isKnown = true;
}

void CellCullingSystem::RemoveCellEntity(Entity* entity, int componentType, void* component) {
    if (componentType != ComponentType::Cell) return;
    // An entity that is destroyed while it changes its cell is still in the old bucket.
    Entities& bucket = At(static_cast<CellComponent*>(component)->bucket).entities;
    auto found = std::ranges::find(bucket, entity);
    if (found != bucket.end()) bucket.erase(found);
}

void CellCullingSystem::OnCellChange(Entity* entity, int) {
    CellComponent* cell = entity->findCell();
    if (!cell) return;  // destroyed by an earlier handler
    RemoveCellEntity(entity, ComponentType::Cell, cell);
    AddCellEntity(entity, ComponentType::Cell, cell);
}

Entities& CellCullingSystem::Bucket(int xi, int yi) {
    CellList& list = At(BucketOf(xi, yi));
    if (!std::exchange(list.isKnown, true) && AutoFill) {
        const MapChipData& water = MapSystem::SeaAt(*map_, xi, yi);
        world_.CreateMapChip({.at = {xi, yi},
                              .seb = water.seb,
                              .img = water.img,
                              .animation = true,
                              .dataId = water.id});
    }
    return list.entities;
}

void CellCullingSystem::LateUpdate() {
    frame_++;
    world_.visibleEntities_.clear();
    const auto* render = world_.findSystem<RenderSystem>();
    if (render && render->viewType == RenderSystem::Side)
        for (Entity& entity : *cells_) See(entity);
    else
        WalkView();
    // Flying things can be visible while the cell below them is not.
    lifted_->Each([&](Entity& entity, PositionComponent& position) {
        if (position.y > 20) See(entity);
    });
}

// Visits the visible cells row by row, with a margin for tall things.
void CellCullingSystem::WalkView() {
    if (!AppData::Get().frmGame_) return;  // there is no view
    const GameForm& form = *AppData::Get().frmGame_;
    int half = std::max(map_->stepZ / 2, 1);
    const PositionComponent& camera = Deref(world_.camera()).position();
    // North of the map GetCellLocation would round towards the map, and miss the uppermost cells.
    constexpr int kSouth = 400;  // cells
    Location first = AppData::GetCellLocation(int(camera.x), int(camera.y) + kSouth * 2 * half,
                                              map_->stepX, half);
    first.x -= kSouth, first.y -= kSouth;
    int rows = form.GetGameHeight() / half + 4;
    int columns = form.GetGameWidth() / map_->sizeW + 3;
    for (int row = 0; row < rows; row++)
        for (int column = 0; column < columns; column++)
            for (Entity* entity :
                 Bucket(first.x + row / 2 + column, first.y + (row + 1) / 2 - column))
                if (!entity->hasInvisible()) See(*entity);
}

void CellCullingSystem::See(Entity& entity) {
    if (std::exchange(entity.body_->seenFrame, frame_) != frame_)
        world_.visibleEntities_.push_back(&entity);
}

}  // namespace game
