/*
 * Draws the preview of a chip that is being placed and the panels around it. DrawPlaceGround shows
 * the gained land, the ghost, the marks on cells and the lines to goals; it calls DrawGhost and
 * DrawCarpetWalls, which can also be used alone. PlacePanelPoint works out a point on the screen,
 * kept inside the view, and DrawPlacePanels expects it as `panels.at`. The cells, the direction
 * and the frame counter come in as arguments, and a render mode that is pushed here is popped in
 * the same function.
 */
#include "game/view/chip_place_drawing.h"

#include <algorithm>

#include "base/cell_util.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/data/map_chip_data.h"
#include "game/data/wall_data.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/footprint.h"
#include "game/map/map_system.h"
#include "game/map/wall_place_system.h"
#include "game/view/amount.h"
#include "game/view/base_cursor_system.h"
#include "game/view/game_view.h"
#include "game/view/projection.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"

namespace game {
namespace {

using Chip = MapChipData;

// Counts a missing chip, or an entity without a map chip, as height 0, so the result of a lookup
// can be passed in unchecked.
int HeightOf(const Entity* chip) {
    return chip && chip->hasMapChip() ? chip->mapChip().GetData().height : 0;
}

// Keeps the buttons visible above the assistant.
Pos InView(World& world, Pos panel) {
    // DrawPlacePanels puts the stock at y + step + 33, so this limit keeps it at least 42 pixels
    // above the lower edge. Sideways, x = 10 becomes 53. std::clamp needs a lower bound that is
    // not above the upper one, which takes a view at least 106 pixels wide.
    constexpr int kHalfWidth = 53, kBelow = 75;
    const GameView& view = GameView::GetInstance();
    return {std::clamp(panel.x, kHalfWidth, view.GetGameWidth() - kHalfWidth),
            std::min(panel.y, view.GetGameHeight() - world.map().stepZ - kBelow)};
}

// The entrance itself is only a doorstep.
void DrawFrontDoor(Graphics& g, World& world, Location doorstep) {
    constexpr int kSingle = 1;
    Pos p = ViewPoint(world, doorstep);
    g.PushRenderMode(Graphics::OP_ADD, 255, 63);
    // The house can lie on any side of the doorstep. Seen from its floor the doorstep is the other
    // way, hence the inverted direction. Without a house floor next to it, no door appears.
    for (int dir : Direction::DIRECTIONS) {
        Location next{doorstep.x + Direction::OFFSETS[dir].x,
                      doorstep.y + Direction::OFFSETS[dir].y};
        const Entity* floor = MapSystem::GetMapChip(world, next.x, next.y, false);
        if (IsAlive(floor) && floor->mapChip().GetData().category == Chip::CATEGORY_HOME_FLOOR)
            DrawSprite(g, Sprites(AppData::RSRES_WALL),
                       WallPlaceSystem::DoorSprite(Direction::Invert(dir)), p.x, p.y,
                       {.frame = kSingle});
    }
    g.PopRenderMode();
}

}  // namespace

void DrawGhost(Graphics& g, World& world, const Chip& chip, const Rect& block, int dir) {
    bool large = chip.sizeWidth > 1 || chip.sizeHeight > 1;
    // A chip larger than one cell is a single picture that hangs on its front cell: a block of 2
    // by 3 cells at (4, 6) is drawn once, at (5, 8). Smaller chips are repeated on the cells of
    // the block.
    Rect cells = large ? Rect{block.Right() - 1, block.Bottom() - 1, 1, 1} : block;
    g.PushRenderMode(Graphics::OP_ADD, 192, 63);
    for (Location at : CellUtil::GetRange(cells, Direction::DOWN)) {
        const Entity* ground = MapSystem::GetMapChip(world, at.x, at.y, false);
        if (!ground) continue;
        // A door takes its place and direction from the wall that SeenWall finds for this cell.
        // Without one it stays on the cell and keeps the given direction.
        const Entity* wall =
            chip.type == Chip::TYPE_DOOR ? WallPlaceSystem::SeenWall(*ground, dir) : nullptr;
        Pos p = ViewPoint(world, wall ? At(*wall) : at);
        if (wall) dir = wall->direction().dir;
        // The height of the ground chip raises the ghost, and a chip without rotation keeps layer
        // 0 whatever `dir` says.
        DrawSprite(g, Sprites(AppData::ResourceSet(chip.res)), chip.seb, p.x,
                   p.y - HeightOf(ground),
                   {.frame = 0,
                    .layer = chip.rotation == Chip::ROTATION_NONE ? 0 : dir,
                    .picture = chip.img});
    }
    g.PopRenderMode();
}

void DrawCarpetWalls(Graphics& g, World& world, const Chip& carpet, const std::vector<Rect>& blocks,
                     const Entity* carried) {
    if (carpet.type != Chip::TYPE_FLOOR) return;
    // A side between two covered cells lies inside the new room, even if the cells belong to
    // different blocks, so it gets no wall.
    auto isCovered = [&](Location at) {
        return std::ranges::any_of(blocks,
                                   [&](const Rect& block) { return block.Contains(at.x, at.y); });
    };
    auto draw = [&](Location at, int dir, const WallData& looks) {
        Pos p = ViewPoint(world, at);
        const Entity* floor = MapSystem::GetMapChip(world, at.x, at.y, false);
        DrawSprite(g, Sprites(AppData::RSRES_WALL), looks.seb, p.x,
                   p.y - HeightOf(floor) - carpet.height,
                   {.frame = 0, .layer = dir, .picture = looks.img});
    };
    g.PushRenderMode(Graphics::OP_ADD, 192, 63);
    for (const Rect& block : blocks)
        for (Location at : CellUtil::GetRange(block, Direction::DOWN)) {
            const Entity* floor = MapSystem::GetMapChip(world, at.x, at.y, false);
            if (!IsAlive(floor)) continue;
            // Walls in this list are not drawn again over the carpet: they stand between parts of
            // what becomes one room.
            Entities going = WallPlaceSystem::WallsOfSameRoom(*floor, carpet, carried);
            for (int dir : Direction::DIRECTIONS) {
                Location next{at.x + Direction::OFFSETS[dir].x, at.y + Direction::OFFSETS[dir].y};
                bool isFront = dir == Direction::RIGHT || dir == Direction::DOWN;
                if (Entity* wall = WallPlaceSystem::GetWall(*floor, dir);
                    isFront && wall && !isCovered(next) && !Contains(going, wall))
                    draw(at, dir, WallPlaceSystem::WallsOf(*floor));  // the carpet lies behind it
                if (isCovered(next) || !WallPlaceSystem::EndsRoom(*floor, dir, carpet)) continue;
                const Entity* beyond = MapSystem::GetMapChip(world, next.x, next.y, false);
                // On the front sides, or where no house floor lies beyond, the carpet brings its
                // own wall. Otherwise the wall belongs to the neighbour and is drawn on the
                // neighbour's cell, facing back: for the side opposite to RIGHT that is the
                // neighbour's RIGHT. If a wall stands there already, nothing is added.
                if (isFront || beyond->mapChip().GetData().category != Chip::CATEGORY_HOME_FLOOR)
                    draw(at, dir, carpet.wallData());
                else if (int back = Direction::Invert(dir);
                         !WallPlaceSystem::GetWall(*beyond, back))
                    draw(next, back,
                         WallPlaceSystem::WallsOf(*beyond));  // one sees only the low one
            }
        }
    g.PopRenderMode();
}

void DrawPlaceGround(Graphics& g, World& world, const PlaceGround& ground) {
    const Chip& chip = ground.chip;
    DrawArea(g, world, ground.newLand);
    auto drawGhost = [&] {
        for (const Rect& block : ground.blocks) DrawGhost(g, world, chip, block, ground.dir);
        DrawCarpetWalls(g, world, chip, ground.blocks);
    };
    bool lies = chip.layer == Chip::LAYER_BOTTOM;  // marks would cover the foot of a building
    if (lies) drawGhost();
    for (auto [cell, mark] : ground.marks) {
        Pos p = GroundPoint(world, cell);
        DrawMark(g, p.x, p.y, mark);
    }
    if (!lies) drawGhost();
    if (chip.type == Chip::TYPE_ENTRANCE) {
        DrawFrontDoor(g, world, ground.cell);
        if (ground.isWalledIn) {
            Pos p = GroundPoint(world, ground.cell);
            // This is 0 for frames 0 to 9 and 1 for frames 10 to 19, so the bubble hops by one
            // pixel. It starts 28 pixels, half its width, left of the cell, which centres it
            // there.
            int bob = ground.frame / 10 % 2;
            DrawFukidashi(g, AppData::LT("通れない"), AppData::ColorOrange, p.x - 28,
                          p.y - 34 + bob, 56, 18, 28, kMiddle);
        }
    }
    Pos from = ViewPoint(world, ground.cell);
    for (const Entity* to : ground.goals)
        BaseCursorSystem::DrawBallLine(
            g, {.from = from, .to = AppData::ToScreenPos(to, true), .loopCounter = ground.frame});
}

void DrawWaypoint(Graphics& g, const Entity& place, bool reaches, int frame) {
    Pos p = AppData::ToScreenPos(&place, true);
    if (!AppData::IsInOffscreen(p.x, p.y, 48, 48)) return;
    // One wave takes 18 frames. A sine of -1 gives 128, 0 gives 191 and 1 gives 255, so the mark
    // never fades out completely.
    int alpha = int((FastMath::Sin(frame % 18 * 20) + 1) * 0.5f * 127) + 128;
    g.PushRenderMode(Graphics::OP_ADD, alpha, 255);
    DrawMark(g, p.x, p.y, reaches ? CellMark::Candidate : CellMark::Blocked);
    g.PopRenderMode();
}

Pos PlacePanelPoint(World& world, const Chip& chip, Rect area, const Entity* plot) {
    // Above the front cell: the rest of a field, or the picture of a building
    int tall = world.map().stepZ * (area.width + area.height - 2) / 2;
    // The y of the picture is negative above its anchor, so the minus sign turns it into a height.
    // A field keeps the value from above: 3 by 2 cells with a stepZ of 16 give 24.
    if (chip.layer != Chip::LAYER_BOTTOM)
        tall = -GetSpriteRect(Sprites(AppData::ResourceSet(chip.res)), chip.seb).y;
    if (chip.type == Chip::TYPE_ENTRANCE && IsAlive(plot)) {  // all its sides can be touched
        // `area` is a copy, so the caller's rectangle stays as it is. A plot counts one stepZ more
        // than a field of its size: 4 by 4 cells with a stepZ of 16 give 64 instead of 48.
        area = plot->land().ToRect();
        tall = world.map().stepZ * (area.width + area.height) / 2;
    }
    Location front{area.Right() - 1, area.Bottom() - 1};
    return InView(world, PanelPoint(world, front, tall, Footprint::IsLaid(chip) ? kBesideLine : 0));
}

void DrawPlacePanels(Graphics& g, World& world, const PlacePanels& panels) {
    const Chip& chip = panels.chip;
    int step = world.map().stepZ;
    auto [x, y] = panels.at;
    if (!panels.question.empty()) {
        // The arrow points at the button that confirms.
        constexpr int kWidth = 116, kHeight = 22;
        int last = GameView::GetInstance().GetGameWidth() - kWidth - 1;
        // The bubble is centred on x unless it would leave the view. At x = 20 its left edge would
        // be -38 and becomes 1; the arrow offset x - left is then 19, so the arrow still points at
        // x. The outer max lets the left margin win if the view is narrower than the bubble.
        int left = std::max(std::min(x - kWidth / 2, last), 1);
        DrawFukidashi(g, AppData::LT(panels.question), AppData::ColorBlack, left,
                      y + step - kHeight - 3, kWidth, kHeight, x - left, kMiddle);
    } else {
        DrawChipCost(g, x, y + step / 2 + 12, panels.cells, chip,
                     Graphics::ANCHOR_CENTER | Graphics::ANCHOR_BOTTOM);
    }
    // The bubble ends 3 pixels above y + step and the buttons are placed 5 below it, which leaves
    // a gap for the arrow.
    BaseCursorSystem::DrawButtons(g, x, y + step + 5, panels.canConfirm, panels.canTurn);
    BaseCursorSystem::DrawBuildInfo(g, world, 0, 0);
    BaseCursorSystem::DrawStock(g, chip, x, y + step + 33, panels.taken);
    if (chip.type == Chip::TYPE_FURNITURE)
        BaseCursorSystem::DrawHouseOwnerInfo(g, world, panels.cell, x, y + 72);
}

}  // namespace game
