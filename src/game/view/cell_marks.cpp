/*
 * Draws marks on cells and finds places for panels and buttons next to them. ViewPoint turns a
 * cell into unzoomed pixels relative to the camera, which the drawing functions use. PanelPoint
 * and ButtonPoint zoom that point and then keep the result between the bars at the top and the
 * assistant at the bottom.
 */
#include "game/view/cell_marks.h"

#include <algorithm>

#include "base/cell_util.h"
#include "base/deref.h"
#include "base/numbers.h"
#include "game/common/app_data.h"
#include "game/data/map_chip_data.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/world.h"
#include "game/map/map_system.h"
#include "game/program/game_form.h"
#include "game/view/game_view.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/status_render_system.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"

namespace game {
namespace {

// The scale is in percent and fractions are cut off: 31 pixels at 150 become 46. Needs a town
// screen.
int Zoomed(int pixels) { return pixels * Deref(AppData::Get().frmGame_.get()).GetScale() / 100; }

Pos OnScreen(World& world, Location cell) {
    Pos point = ViewPoint(world, cell);
    return {Zoomed(point.x), Zoomed(point.y)};
}

// The lowest place for something that has to stay visible above the assistant
int LowestFor(int height) {
    constexpr int kAssistant = 42;
    return GameView::GetInstance().GetGameHeight() - kAssistant - height;
}

// Between the bars at the top and the assistant
Pos BelowBars(Pos at, int lowest) {
    constexpr int kHalfRow = 54, kTop = 20;
    int width = GameView::GetInstance().GetGameWidth();
    int x = std::clamp(at.x, kHalfRow, std::max(width - kHalfRow, kHalfRow));
    // The inner maxima keep the bounds of each clamp in order, even in a tiny view. If there is
    // too little height, the upper limit wins.
    int top = std::max(FreeBelowBars(x + kHalfRow), kTop);
    return {x, std::clamp(at.y, top, std::max(lowest, top))};
}

}  // namespace

void DrawMark(Graphics& g, int x, int y, CellMark mark) {
    // The value of the mark is the frame of the sprite, so both must keep the same order.
    DrawSprite(g, Sprites(AppData::RSRES_GAME2), RESGAME2_SEB_CELL_MARKS, x, y,
               {.frame = int(mark)});
}

void DrawPick(Graphics& g, World& world, const std::vector<Location>& cells, int frame) {
    // Pulses between 128 and 192 once in 36 frames, with the peak at frame 9.
    int light = int((FastMath::Sin(frame % 36 * 10) + 1) / 2 * 64) + 128;
    for (Location cell : cells) {
        auto [x, y] = GroundPoint(world, cell);
        g.PushRenderMode(Graphics::OP_ADD, light, 255 - light);  // also red on white gravel
        DrawMark(g, x, y, CellMark::Blocked);
        g.PopRenderMode();
        DrawMark(g, x, y, CellMark::Outline);
    }
}

void DrawArea(Graphics& g, World& world, const Rect& area) {
    constexpr int kTile = 72;
    ResourceManager& marks = Sprites(AppData::RSRES_GAME2);
    for (Location cell : CellUtil::GetRange(area, Direction::DOWN)) {
        // The outermost ring gets the other frame: in an area of 3 by 3 cells, eight are edge and
        // one is not.
        bool edge = cell.x == area.x || cell.y == area.y || cell.x == area.Right() - 1 ||
                    cell.y == area.Bottom() - 1;
        Pos p = ViewPoint(world, cell);
        DrawSprite(g, marks, kTile, p.x, p.y, {.frame = edge ? 1 : 0});
    }
}

Pos ViewPoint(World& world, Location cell) {
    const MapComponent& map = world.map();
    const PositionComponent& camera = Deref(world.camera()).position();
    Pos point = Coordinate::CellLocationToIsometric(cell.x, cell.y, map.stepX, map.stepZ);
    return {point.x - ToInt(camera.x), point.y - ToInt(camera.y)};
}

Pos GroundPoint(World& world, Location cell) {
    const Entity* ground = MapSystem::GetMapChip(world, cell.x, cell.y, false);
    auto [x, y] = ViewPoint(world, cell);
    // Lifts the point to the surface of the ground; a cell without a chip counts as flat.
    return {x, y - (ground && ground->hasMapChip() ? ground->mapChip().GetData().height : 0)};
}

Pos PanelPoint(World& world, Location cell, int tall, int gap) {
    constexpr int kPanel = 70;
    int corner = world.map().stepZ / 2;  // below the middle of the cell
    const auto [x, y] = OnScreen(world, cell);
    int below = y + Zoomed(corner) - corner + gap, above = y - Zoomed(tall) - kPanel - gap;
    int lowest = LowestFor(kPanel);
    Pos under = BelowBars({x, below}, lowest), over = BelowBars({x, above}, lowest);
    // Where it would hide less
    return below - under.y <= over.y - above ? under : over;
}

// Takes the right edge of the thing to be placed, as the status panel covers just the right part
// of the top.
int FreeBelowBars(int right) {
    constexpr int kEnergy = 8;  // the energy bar below the panel with the stores
    int width = GameView::GetInstance().GetGameWidth();
    return right > width - StatusRenderSystem::STATUS_BAR_WIDTH
               ? StatusRenderSystem::STATUS_BAR_HEIGHT + kEnergy
               : 0;
}

Pos ButtonPoint(World& world, const Rect& area, int rise, int gap) {
    constexpr int kButtons = 26, kLeast = 5, kMayHide = 14;  // of the cells
    gap = std::max(gap, kLeast);
    Pos at = OnScreen(world, {area.Right() - 1, area.Bottom() - 1});
    int corner = world.map().stepZ / 2;  // below the middle of the cell
    int lowest = LowestFor(kButtons), y = at.y + Zoomed(corner) + corner + gap;
    // In a view 480 high the lowest place is 412. A y up to 426 is pushed back to it and hides at
    // most 14 pixels; from 427 on the buttons go above the first cell of the area.
    if (y > lowest + kMayHide)
        y = OnScreen(world, {area.x, area.y}).y - Zoomed(rise) - gap - kButtons;
    return BelowBars({at.x, y}, lowest);
}

}  // namespace game
