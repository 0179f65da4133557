#pragma once
#include <unordered_map>
#include <vector>

#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {
class Subset;

// Knows what stands on a cell, and finds with every frame what the camera can see.
class CellCullingSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    bool AutoFill = true;  // ground wherever the camera looks, also beyond the map

    void Init(World& world) override;
    void LateUpdate() override;

    int GetCellKey(int xi, int yi) const;
    // In the order in which they came. The list changes with the cell.
    const Entities& GetCellEntities(int key) const;
    const Entities& GetCellEntities(int xi, int yi) const {
        return GetCellEntities(GetCellKey(xi, yi));
    }

    void AddCellEntity(Entity* entity, int componentType, void* component);
    void RemoveCellEntity(Entity* entity, int componentType, void* component);
    void OnCellChange(Entity* entity, int oldCellKey);

  private:
    void WalkView();
    Entities& Bucket(int xi, int yi);  // with ground on it, if nothing has ever been there
    void See(Entity& entity);

    struct CellList {
        Entities entities;
        bool isKnown = false;  // an entity or the camera has been there
    };
    CellList& At(int key);

    MapComponent* map_ = nullptr;
    Subset* cells_ = nullptr;
    Subset* lifted_ = nullptr;
    std::vector<CellList> cellLists_;                 // by cell key
    std::unordered_map<int, CellList> beyondTheMap_;  // the other keys
    uint32_t frame_ = 0;
};

}  // namespace game
