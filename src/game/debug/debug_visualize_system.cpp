/*
 * Shows developer markers over the game according to the bits in mngValue_. SwitchDebug turns a
 * kind on or off, Update advances the growth of the boxes, and DrawDynamic calls the function of
 * each active kind in kMarkers. Two kinds are handled outside that table: DEBUG_DISP_ENTITY_INFO
 * in Update and DEBUG_DISP_AI_INFO in Draw. A tap sets focusEntity_, which later updates read to
 * highlight the thing.
 */
#include "game/debug/debug_visualize_system.h"

#include <ranges>

#include "base/config.h"
#include "base/numbers.h"
#include "base/rect.h"
#include "game/common/app_data.h"
#include "game/common/resource_sets.h"
#include "game/debug/cell_markers.h"
#include "game/debug/entity_tags.h"
#include "game/debug/path_view.h"
#include "game/ecs/components/color_component.h"
#include "game/ecs/components/depth_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"
#include "game/view/render_system.h"
#include "graphics/easing.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"

namespace game {
namespace {

using V = DebugVisualizeSystem;

constexpr int kPopIn = V::DEBUG_DISP_MAP_CHIP_RECT | V::DEBUG_DISP_TERRITORY_INFO |
                       V::DEBUG_DISP_MAP_MODIFY_INFO | V::DEBUG_DISP_MAP_CHIP_COLOR_INFO |
                       V::DEBUG_DISP_AREA_INFO;

// Markers are drawn in this order, so later ones cover earlier ones. They share one signature, and
// functions without a use for the scale ignore it. DrawNodeConnect stands for two kinds and runs
// twice if both are on.
constexpr struct {
    int flag;
    void (*draw)(Graphics& g, World& world, int scale);
} kMarkers[] = {
    {V::DEBUG_DISP_ASTAR, DrawSearch},
    {V::DEBUG_DISP_NODE_COST, DrawNodeCost},
    {V::DEBUG_DISP_NODE_CONNECT, DrawNodeConnect},
    {V::DEBUG_DISP_HUMAN_INFO, DrawHumanInfo},
    {V::DEBUG_DISP_MAPCHIP_INFO, DrawMapChipInfo},
    {V::DEBUG_DISP_FARM_INFO, DrawFarmInfo},
    {V::DEBUG_DISP_BLOCK_INFO, DrawBlockInfo},
    {V::DEBUG_DISP_CONSTRUCTION, DrawConstructionInfo},
    {V::DEBUG_DISP_MAP_CHIP_RECT, DrawMapChipRectInfo},
    {V::DEBUG_DISP_MATERIAL_INFO, DrawGatherableInfo},
    {V::DEBUG_DISP_TERRITORY_INFO, DrawTerritoryInfo},
    {V::DEBUG_DISP_MAP_MODIFY_INFO, DrawMapModifyInfo},
    {V::DEBUG_DISP_MAP_CHIP_COLOR_INFO, DrawMapChipColorInfo},
    {V::DEBUG_DISP_CELL_INFO, DrawCellInfo},
    {V::DEBUG_DISP_ANIMAL_INFO, DrawAnimalInfo},
    {V::DEBUG_DISP_AREA_INFO, DrawAreaInfo},
    {V::DEBUG_DISP_ATTACK_NODE_CONNECT, DrawNodeConnect},
    {V::DEBUG_DISP_NATURE_INFO, DrawNatureInfo},
    {V::DEBUG_DISP_ATTACK_NODE_COST, DrawAttackNodeCost},
    {V::DEBUG_DISP_PROJECTILE_INFO, DrawProjectileInfo},
    {V::DEBUG_DISP_ROUTE_INFO, DrawRouteInfo},
    {V::DEBUG_DISP_QUEUE, DrawQueueInfo},
    {V::DEBUG_DISP_TRIGGER, DrawTriggerInfo},
    {V::DEBUG_DISP_TOWN_NATURE_INFO, DrawTownNatureInfo},
    {V::DEBUG_DISP_AROUND_EFFECT_INFO, DrawAroundEffectInfo},
};

}  // namespace

void DebugVisualizeSystem::SwitchDebug(int flag) {
    // Restarts the growth of the boxes, also for kinds that are already on.
    loopCounter_ = 0;
    CheckDebug(flag) ? DisableDebug(flag) : EnableDebug(flag);
    // Has to follow the switch, as it reads the new state: searches are recorded only while they
    // are shown.
    RecordSearches(world(), CheckDebug(DEBUG_DISP_ASTAR));
}

void DebugVisualizeSystem::Reset() {
    mngValue_ = 0;
    RecordSearches(world(), false);
}

void DebugVisualizeSystem::Init(World& world) {
    world.AddEventHandler<&DebugVisualizeSystem::OnCameraTouchClick>(EventType::CameraTouchClick,
                                                                     this);
}

bool DebugVisualizeSystem::NeedsUpdate(int) { return enabled() && Config::DEBUG && mngValue_; }

void DebugVisualizeSystem::Update(int) {
    loopCounter_ = (loopCounter_ + 1) % INT32_MAX;
    if (CheckDebug(kPopIn)) mapChipRectScale_ = Easing::BackOut(0, 100, 20, loopCounter_);
    if (CheckDebug(DEBUG_DISP_ENTITY_INFO)) HighlightFocus();
}

// Draws the thing that was tapped last once more, in blue and in front of everything.
void DebugVisualizeSystem::HighlightFocus() {
    if (!IsAlive(focusEntity_) || !focusEntity_->hasDepth()) return;
    Entity& e = *focusEntity_;
    bool colored = e.hasColor();
    ColorComponent color = colored ? e.color() : ColorComponent{};
    int extra = e.depth().extra;
    if (!colored) e.AddColor({});
    e.color() = {.r = 0, .g = 128, .b = 255, .a = 255};
    e.depth().extra = 9999;
    // Colour and depth are changed only around this call and put back right after it, so the
    // entity keeps its own values for the rest of the game.
    world().system<RenderSystem>().InsertZSortObject(e);
    e.depth().extra = extra;
    e.color() = color;
    // Otherwise the entity would keep a component that it did not have before, and could turn up
    // in filters for it such as the one in DrawMapChipColorInfo.
    if (!colored) e.RemoveColor();
}

bool DebugVisualizeSystem::NeedsDrawDynamic() { return enabled() && Config::DEBUG && mngValue_; }

void DebugVisualizeSystem::DrawDynamic(Graphics& g) {
    for (const auto& marker : kMarkers)
        if (CheckDebug(marker.flag)) marker.draw(g, world(), mapChipRectScale_);
}

bool DebugVisualizeSystem::NeedsDraw() { return enabled() && CheckDebug(DEBUG_DISP_AI_INFO); }
void DebugVisualizeSystem::Draw(Graphics& g) { DrawAiInfo(g, world()); }

// Also works while nothing is shown, so that the thing is already selected when a kind is switched
// on.
void DebugVisualizeSystem::OnCameraTouchClick(const Vector2D<int>& point) {
    // Runs from the end, so of two overlapping things the later one in the list gets the tap.
    for (Entity* entity : world().visibleEntities() | std::views::reverse) {
        const SebComponent* sprite = entity->findSeb();
        const ResourceManager* res = sprite ? AppData::GetResourceManager(sprite->res) : nullptr;
        // The cast turns a negative id into a huge number, so one comparison rejects ids on both
        // sides of the range.
        if (!res || size_t(sprite->id) >= res->seb.size() || !res->seb[sprite->id]) continue;
        const PositionComponent& p = entity->position();
        int x = ToInt(p.x), y = ToInt(p.y), z = ToInt(p.z);
        Rect r = res->seb[sprite->id]->GetBoundingRect();
        // With x 100, y 0, z 40 and a bounding rectangle at (-12, -30) of 24 by 40, left is 48 and
        // top is 40. The edges do not count and the height is cut to 30, so a tap hits from 49 to
        // 71 across and from 41 to 69 down.
        int left = x - z + r.x, top = (x + z) / 2 + y + r.y;
        if (point.x <= left || point.x >= left + r.width || point.y <= top ||
            point.y >= top + std::min(r.height, 30))
            continue;
        // A tap that hits nothing does not get here, so the earlier focus stays.
        focusEntity_ = entity;
        return;
    }
}

}  // namespace game
