/*
 * Draws what path finding knows over the cells in view: the cells of the last search, the cost of
 * each node, or the steps that lead out of a cell. The drawing functions only read from
 * PathFindingSystem, and both cost views share DrawCosts with a different graph. If the world has
 * no such system, they draw nothing. RecordSearches is the one function here that changes the
 * system.
 */
#include "game/debug/path_view.h"

#include "game/common/resource_sets.h"
#include "game/debug/cell_markers.h"
#include "game/ecs/components/map_component.h"
#include "game/map/path_finding_system.h"
#include "game/view/number_image.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"

namespace game {
namespace {

constexpr int kArrows = 58;  // of the sets game_2 and game
// Frames of the cell mark sprite. DrawNodeConnect uses kOnWay too, as the ground for its arrows.
constexpr int kOnWay = 9, kSearched = 10;

void DrawMark(Graphics& g, Pos p, int frame) {
    if (ResourceManager* res = AppData::GetResourceManager(AppData::RSRES_GAME2))
        DrawSprite(g, *res, RESGAME2_SEB_CELL_MARKS, p.x, p.y, {.frame = frame});
}

void DrawCells(Graphics& g, World& world, const List<Location>& cells, int frame) {
    for (Location cell : cells)
        if (Pos p = CellOnView(world, cell); IsCellSeen(p)) DrawMark(g, p, frame);
}

// A block with a flat base around a point
void DrawCuboid(Graphics& g, Pos p, int size) {
    auto x = float(p.x), y = float(p.y), w = float(size), half = w / 2;
    // For size 6 at (0, 0) the corners are (-6, -6), (0, -3), (-6, 0), (0, 3), (6, -6), (6, 0) and
    // (0, -9).
    const Graphics::Corner corners[] = {{x - w, y - w},   {x, y + half - w}, {x - w, y},
                                        {x, y + half},    {x + w, y - w},    {x + w, y},
                                        {x, y - half - w}};
    // Three indices make a triangle and six make a face: first the left side, then the right side,
    // then the top.
    constexpr int kTriangles[] = {0, 1, 2, 1, 3, 2, 1, 4, 3, 3, 4, 5, 6, 4, 0, 0, 4, 1};
    g.DrawPolygons(nullptr, corners, kTriangles);
}

void DrawCosts(Graphics& g, World& world, const NodeGraph& graph) {
    ForEachSeenCell(world, [&](int xi, int yi, Pos p) {
        int cost = graph.GetNode(xi, yi).cost;
        int dear = Graph::Easing(0, 100, 50, cost / 2, 0);  // high costs, in percent
        // Blends from blue to red: at 40 percent, red is 102 and blue is 153.
        g.SetColor(255 * dear / 100, 0, 255 * (100 - dear) / 100, 192);
        DrawCuboid(g, p, 6);
        DrawNumImage(g, cost, RESCOM_SEB_NUM_S_03, p.x, p.y - 3,
                     {.anchor = kMiddle, .sign = false});
    });
}

}  // namespace

void DrawSearch(Graphics& g, World& world, int) {
    const auto* paths = world.findSystem<PathFindingSystem>();
    if (!paths) return;
    DrawCells(g, world, paths->astar.historyList, kSearched);
    // Drawn after the searched cells, so that the path stays visible where both lists hold a cell.
    DrawCells(g, world, paths->astar.lastPath, kOnWay);
}

void DrawNodeCost(Graphics& g, World& world, int) {
    if (const auto* paths = world.findSystem<PathFindingSystem>())
        DrawCosts(g, world, paths->GetNodeGraph());
}
void DrawAttackNodeCost(Graphics& g, World& world, int) {
    if (const auto* paths = world.findSystem<PathFindingSystem>())
        DrawCosts(g, world, paths->GetAttackNodeGraph());
}

void DrawNodeConnect(Graphics& g, World& world, int) {
    const auto* paths = world.findSystem<PathFindingSystem>();
    ResourceManager* res = AppData::GetResourceManager(AppData::RSRES_GAME);
    if (!paths || !res) return;
    const NodeLinks& links = paths->GetNodeGraph().links;
    ForEachSeenCell(world, [&](int xi, int yi, Pos p) {
        // The additive mode is meant for the mark alone and is popped before the arrows are drawn.
        g.PushRenderMode(Graphics::OP_ADD, 127, 128);
        DrawMark(g, p, kOnWay);
        g.PopRenderMode();
        // The direction also serves as the frame number, so the arrow frames must follow the order
        // of the direction values.
        for (int dir : Direction::DIRECTIONS)
            if (links.Leads(links.IndexOf({xi, yi}), dir))
                DrawSprite(g, *res, kArrows, p.x, p.y, {.frame = dir});
    });
}

void RecordSearches(World& world, bool on) {
    // Sets a flag on the same search object whose lists DrawSearch reads. Without the system the
    // wish is dropped, not kept for later.
    if (auto* paths = world.findSystem<PathFindingSystem>()) paths->astar.visualize = on;
}

}  // namespace game
