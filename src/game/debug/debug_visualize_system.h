#pragma once
#include "base/coordinate.h"
#include "game/ecs/system.h"

namespace game {
class Entity;

// For developers: draws data over the things in the world. The menu switches each kind on and off.
class DebugVisualizeSystem final : public BaseSystem {
  public:
    enum Flag {
        DEBUG_DISP_ASTAR = 1 << 0,
        DEBUG_DISP_NODE_COST = 1 << 1,
        DEBUG_DISP_NODE_CONNECT = 1 << 2,
        DEBUG_DISP_HUMAN_INFO = 1 << 3,
        DEBUG_DISP_MAPCHIP_INFO = 1 << 4,
        DEBUG_DISP_TOWN_AREA_INFO = 1 << 5,
        DEBUG_DISP_FARM_INFO = 1 << 6,
        DEBUG_DISP_BLOCK_INFO = 1 << 7,
        DEBUG_DISP_CONSTRUCTION = 1 << 8,
        DEBUG_DISP_MAP_CHIP_RECT = 1 << 9,
        DEBUG_DISP_MATERIAL_INFO = 1 << 10,
        DEBUG_DISP_ENTITY_INFO = 1 << 11,
        DEBUG_DISP_TERRITORY_INFO = 1 << 12,
        DEBUG_DISP_MAP_MODIFY_INFO = 1 << 13,
        DEBUG_DISP_MAP_CHIP_COLOR_INFO = 1 << 14,
        DEBUG_DISP_CELL_INFO = 1 << 15,
        DEBUG_DISP_ANIMAL_INFO = 1 << 16,
        DEBUG_DISP_AREA_INFO = 1 << 17,
        DEBUG_DISP_ATTACK_NODE_CONNECT = 1 << 18,
        DEBUG_DISP_NATURE_INFO = 1 << 19,
        DEBUG_DISP_ATTACK_NODE_COST = 1 << 20,
        DEBUG_DISP_PROJECTILE_INFO = 1 << 21,
        DEBUG_DISP_ROUTE_INFO = 1 << 22,
        DEBUG_DISP_AI_INFO = 1 << 23,
        DEBUG_DISP_QUEUE = 1 << 24,
        DEBUG_DISP_TRIGGER = 1 << 25,
        DEBUG_DISP_TOWN_NATURE_INFO = 1 << 26,
        DEBUG_DISP_AROUND_EFFECT_INFO = 1 << 27,
    };

    using BaseSystem::BaseSystem;

    bool CheckDebug(int flag) const { return mngValue_ & flag; }
    void EnableDebug(int flag) { mngValue_ |= flag; }
    void DisableDebug(int flag) { mngValue_ &= ~flag; }
    void SwitchDebug(int flag);
    void Reset();  // switches everything off

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;
    bool NeedsDraw() override;
    void Draw(morvo::Graphics& g) override;
    bool NeedsDrawDynamic() override;
    void DrawDynamic(morvo::Graphics& g) override;

  private:
    void HighlightFocus();
    void OnCameraTouchClick(const morvo::Vector2D<int>& point);

    int mngValue_ = 0;          // flags that are on
    int mapChipRectScale_ = 0;  // in percent; markers of cells grow at first
    int loopCounter_ = 0;       // updates since the last change of a flag
    Entity* focusEntity_ = nullptr;
};

}  // namespace game
