/*
 * Draws developer markers over the game view: boxes, outlines and numbers at the cells or entities
 * whose data they show. The marker functions read a system or component of the world, turn cell
 * indices or entities into screen points and end in the shared helpers for boxes, outlines and
 * numbers. Those that look up a system with findSystem draw nothing when the world does not have
 * it. The shapes take the colour that was set last, so SetColor has to come before them.
 */
#include "game/debug/cell_markers.h"

#include <numbers>

#include "game/common/colors.h"
#include "game/ecs/components/area_component.h"
#include "game/ecs/components/color_component.h"
#include "game/ecs/components/gatherable_component.h"
#include "game/ecs/components/map_chip_rect_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/queue_component.h"
#include "game/ecs/components/stock_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/components/trigger_component.h"
#include "game/map/area_system.h"
#include "game/map/map_system.h"
#include "game/map/territory_system.h"
#include "game/map/town_nature_system.h"
#include "game/program/game_form.h"
#include "game/town/town_system.h"
#include "game/view/cell_culling_system.h"
#include "game/view/number_image.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"

namespace game {
namespace {

// At scale 100 the box is 48 by 24 pixels, the size that IsCellSeen tests, so neighbouring boxes
// touch. At scale 50 it is 24 by 12.
void DrawCellBox(Graphics& g, Pos p, int scale) {
    DrawIsometricBox(g, p.x, p.y, scale * 48 / 100, scale * 24 / 100);
}

void DrawNumber(Graphics& g, int number, Pos p, int anchor = kMiddle,
                int digits = RESCOM_SEB_NUM_S_01) {
    DrawNumImage(g, number, digits, p.x, p.y, {.anchor = anchor, .sign = false});
}

}  // namespace

Pos CellOnView(World& world, Location cell) {
    const MapComponent& map = world.map();
    return AppData::ToScreenPos(world, cell.x * map.stepX, 0, cell.y * map.stepZ, true);
}

Location CellAtCursor(World& world) {
    const MapComponent& map = world.map();
    Pos cursor = GameForm::GetCursor();
    return AppData::GetCellLocation(cursor.x, cursor.y, map.stepX, map.stepZ / 2);
}

void ForEachSeenCell(World& world, const std::function<void(int xi, int yi, Pos)>& draw) {
    const MapComponent& map = world.map();
    for (int yi = 0; yi < map.height; yi++)
        for (int xi = 0; xi < map.width; xi++)
            if (Pos p = CellOnView(world, {xi, yi}); IsCellSeen(p)) draw(xi, yi, p);
}

void DrawIsometricBox(Graphics& g, float x, float y, float w, float h) {
    const Graphics::Corner corners[] = {
        {x, y - h / 2}, {x + w / 2, y}, {x - w / 2, y}, {x, y + h / 2}};
    // Corner 0 is the top, 1 the right, 2 the left and 3 the bottom. The two triangles share the
    // edge from 1 to 2, so they fill the diamond without overlapping.
    constexpr int kTriangles[] = {0, 1, 2, 1, 3, 2};
    g.DrawPolygons(nullptr, corners, kTriangles);
}

void DrawIsometricRect(Graphics& g, float x, float y, float w, float h) {
    g.DrawLine(x, y - h / 2, x + w / 2, y, 1);
    g.DrawLine(x + w / 2, y, x, y + h / 2, 1);
    g.DrawLine(x, y + h / 2, x - w / 2, y, 1);
    g.DrawLine(x - w / 2, y, x, y - h / 2, 1);
}

void DrawMapChipRectInfo(Graphics& g, World& world, int scale) {
    const MapComponent& map = world.map();
    for (Entity& entity : world.GetSubSet(ComponentType::MapChipRect)) {
        const MapChipRectComponent& r = entity.mapChipRect();
        auto middle = [&](int first, int count) {
            return float(map.stepX * (first + 1 - count)) +
                   1.5f * float(map.stepX) * float(count / 2);
        };
        Pos p = AppData::ToScreenPos(world, middle(r.xi, r.width), 0, middle(r.yi, r.height), true);
        // Taking off 4 pixels leaves a gap between neighbouring rectangles. With stepX 24 and
        // r.width 2, w is 92 at scale 100 and 46 at scale 50.
        int w = (2 * map.stepX * r.width - 4) * scale / 100,
            h = (map.stepZ * r.height - 4) * scale / 100;
        // A true result means that the rectangle is in view, as in IsCellSeen. The size is passed
        // here because a map chip can cover several cells.
        if (!AppData::IsInOffscreen(p.x - w / 2, p.y - h / 2, w, h)) continue;
        constexpr auto kInner = std::numbers::sqrt2_v<float>;
        g.SetColor(0, 128, 255, 128);
        DrawIsometricBox(g, p.x, p.y, w, h);
        g.SetColor(255, 255, 255, 128);
        // Dividing both sides by the root of 2 gives an outline with half the area of the box: a
        // width of 92 becomes about 65.
        DrawIsometricRect(g, p.x, p.y, float(w) / kInner, float(h) / kInner);
    }
}

void DrawGatherableInfo(Graphics& g, World& world, int) {
    ForEachSeenEntity(world, Filter::And(ComponentType::Gatherable), [&](Entity& entity, Pos p) {
        auto x = float(p.x), y = float(p.y);
        g.SetColor(0, 128, 255, 192);
        g.FillArc(x - 6, y - 3, 12, 6, 0, 360);
        if (!entity.gatherable().isFree()) {
            g.SetColor(255, 255, 255);
            g.DrawArc2(x - 8, y - 4, 16, 8, 0, 360);
        }
        const StockComponent* stock = entity.findStock();
        if (stock && stock->num > 0)
            DrawNumber(g, stock->num, {p.x, p.y - 3}, kMiddle, RESCOM_SEB_NUM_S_03);
    });
}

void DrawTerritoryInfo(Graphics& g, World& world, int scale) {
    const auto* territory = world.findSystem<TerritorySystem>();
    // This also leaves out the areas of the towns, which are drawn last and set their own colours.
    if (!territory) return;
    g.SetColor(0, 255, 128, 64);
    ForEachSeenCell(world, [&](int xi, int yi, Pos p) {
        if (territory->IsTerritory(xi, yi)) DrawCellBox(g, p, scale);
    });
    DrawTownAreaInfo(g, world, scale);
}

// Its land as a diamond, with both diagonals
void DrawTownAreaInfo(Graphics& g, World& world, int scale) {
    const auto* towns = world.findSystem<TownSystem>();
    if (!towns) return;
    for (const Rect& r : towns->EnumerateAllTownsArea()) {
        constexpr int kHalf = 12;  // of a cell's height
        // With an odd height such as 5, index 2 is the middle cell. With 4, index 2 lies just
        // below the middle, which is the top corner of that cell, so the point moves up by half a
        // cell, 12 pixels.
        Pos middle = CellOnView(world, {r.x + r.width / 2, r.y + r.height / 2});
        if (r.height % 2 == 0) middle.y -= kHalf;
        int w = r.width * scale * 48 / 100, h = r.height * scale * 24 / 100;
        g.SetColor(0, 128, 255, 64);
        DrawIsometricBox(g, middle.x, middle.y, w, h);
        g.SetColor(255, 255, 255, 192);
        DrawIsometricRect(g, middle.x, middle.y, w, h);
        // CellOnView gives the middle of a cell, and 12 pixels higher is its top corner. The far
        // ends are one past the last cell, so their top corners are the outer corners of the area.
        // The lines ignore `scale` and have their full length while the diamond still grows.
        auto line = [&](Location from, Location to) {
            Pos a = CellOnView(world, from), b = CellOnView(world, to);
            g.DrawLine(a.x, a.y - kHalf, b.x, b.y - kHalf, 1);
        };
        line({r.x, r.y}, {r.x + r.width, r.y + r.height});
        line({r.x, r.y + r.height}, {r.x + r.width, r.y});
    }
}

void DrawMapModifyInfo(Graphics& g, World& world, int scale) {
    ForEachSeenCell(world, [&](int xi, int yi, Pos p) {
        auto state = MapSystem::GetModifyState(world, xi, yi);
        if (state == ModifyState::None) return;
        // Orange for Serialized, yellow for the other states except None.
        g.SetColor(255, state == ModifyState::Serialized ? 128 : 255, 0, 128);
        DrawCellBox(g, p, scale);
    });
}

void DrawMapChipColorInfo(Graphics& g, World& world, int) {
    ForEachSeenEntity(world, Filter::And(ComponentType::MapChip, ComponentType::Color),
                      [&](Entity& entity, Pos p) {
                          const ColorComponent& color = entity.color();
                          g.SetColor(color.r, color.g, color.b, color.a);
                          DrawIsometricBox(g, p.x, p.y, 24, 12);
                      });
}

void DrawCellInfo(Graphics& g, World& world, int) {
    const auto* cells = world.findSystem<CellCullingSystem>();
    if (!cells) return;
    ForEachSeenCell(world, [&](int xi, int yi, Pos p) {
        DrawNumber(g, int(cells->GetCellEntities(xi, yi).size()), p);
    });
}

void DrawAreaInfo(Graphics& g, World& world, int) {
    const auto* areas = world.findSystem<AreaSystem>();
    if (!areas) return;
    ForEachSeenCell(world, [&](int xi, int yi, Pos p) {
        if (const Entity* area = areas->GetArea(xi, yi); IsAlive(area))
            DrawNumber(g, area->area().dataId, p);
    });
}

void DrawQueueInfo(Graphics& g, World& world, int) {
    // Queues are not tested for visibility, so each one in the world is drawn.
    for (Entity& entity : world.GetSubSet(ComponentType::Queue))
        DrawNumber(g, entity.queue().queueIndex_, AppData::ToScreenPos(&entity, true),
                   Graphics::ANCHOR_CENTER);
}

void DrawTriggerInfo(Graphics& g, World& world, int) {
    ForEachSeenEntity(world, Filter::And(ComponentType::Trigger), [&](Entity& entity, Pos p) {
        g.SetColor(0, 0, 255, 128);
        DrawIsometricBox(g, p.x, p.y, 24, 12);
        DrawNumber(g, entity.trigger().stayingEntitiesNum, p, Graphics::ANCHOR_CENTER);
    });
}

void DrawTownNatureInfo(Graphics& g, World& world, int) {
    const auto* nature = world.findSystem<TownNatureSystem>();
    if (!nature) return;
    // Goes from the towns to their things, so ForEachSeenEntity does not fit and the visibility
    // test is repeated here. The number is the id of the town that lists the thing; a thing listed
    // by two towns is drawn twice.
    for (Entity& town : world.GetSubSet(ComponentType::Town))
        for (const Entity* e : nature->EnumerateNaturesInTown(&town)) {
            Pos p = AppData::ToScreenPos(e, true);
            if (!IsCellSeen(p)) continue;
            g.SetColor(0, 255, 0, 192);
            DrawIsometricBox(g, p.x, p.y, 24, 12);
            DrawNumber(g, town.town().id, p, Graphics::ANCHOR_CENTER);
        }
}

}  // namespace game
