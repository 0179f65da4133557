#pragma once
#include <unordered_map>
#include <vector>

#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {
class Subset;

// Knows the entities on each cell. In each frame it finds those that the camera can see.
class CellCullingSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    bool AutoFill = true;  // creates ground wherever the camera looks, also outside of the map

    void Init(World& world) override;
    void LateUpdate() override;

    int GetCellKey(int xi, int yi) const;
    // In the order of their arrival. The list changes when the cell does.
    const Entities& GetCellEntities(int key) const;
    const Entities& GetCellEntities(int xi, int yi) const {
        return GetCellEntities(BucketOf(xi, yi));
    }

    void AddCellEntity(Entity* entity, int componentType, void* component);
    void RemoveCellEntity(Entity* entity, int componentType, void* component);
    void OnCellChange(Entity* entity, int oldCellKey);

  private:
    void WalkView();
    Entities& Bucket(int xi, int yi);  // creates ground in a cell that was never used
    void See(Entity& entity);

    struct CellList {
        Entities entities;
        bool isKnown = false;  // an entity or the camera was there
    };
    CellList& At(int bucket);
    int BucketOf(int xi, int yi) const;

    MapComponent* map_ = nullptr;
    Subset* cells_ = nullptr;
    Subset* lifted_ = nullptr;
    std::vector<CellList> cellLists_;                 // index: cell key
    std::unordered_map<int, CellList> beyondTheMap_;  // for cells outside of the map
    uint32_t frame_ = 0;
};

}  // namespace game
