/*
 * Shows the player what placing the chosen chip would do, in two passes. DrawDynamic paints on the
 * ground: possible places, the land gained, the ghost, a mark per cell, and lines to waypoints.
 * Draw puts the panels beside the front cell: cost or question, buttons, stock and owner. Both
 * read the state of the edit mode, such as ghost_, chip_, end_, dir_ and drags_, and change none
 * of it. Helpers that take the world and the chip as arguments work from those alone. Every render
 * mode or font that is pushed has to be popped again before the helper returns.
 */
#include <algorithm>
#include <cmath>

#include "base/cell_util.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/data/facility_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/wall_data.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/map/cell_marks.h"
#include "game/map/chip_place_system.h"
#include "game/map/construction_system.h"
#include "game/map/footprint.h"
#include "game/map/map_system.h"
#include "game/map/wall_place_system.h"
#include "game/town/land_system.h"
#include "game/view/amount.h"
#include "game/view/assistant.h"
#include "game/view/game_view.h"
#include "game/view/projection.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/text_layout.h"

// Drawing of the edit mode that places things: the ghost on the ground and the panels around it.
namespace game {
namespace {

using Chip = MapChipData;

// Without a chip the height is 0, so a sprite on such a cell is drawn at the level of the cell
// itself.
int HeightOf(const Entity* chip) {
    return chip && chip->hasMapChip() ? chip->mapChip().GetData().height : 0;
}

}  // namespace

// ---- Panels

void ChipPlaceSystem::Draw(Graphics& g) {
    const int step = world_.map().stepZ;
    auto [x, y] = PanelPoint();
    if (confirms_) {
        // The arrow points at the button that confirms.
        constexpr int kWidth = 116, kHeight = 22;
        int last = GameView::GetInstance().GetGameWidth() - kWidth - 1;
        // Keeps the balloon on the screen. In a view 240 wide `last` is 123, so for x = 200 the
        // balloon moves from 142 to 123. The arrow gets x - left = 77 and still points at x. The
        // lower limit is applied last and wins in a very narrow view.
        int left = std::max(std::min(x - kWidth / 2, last), 1);
        const char* question = hasHouses_ ? "この位置でいいですか" : "家は建ちませんが？";
        DrawFukidashi(g, AppData::LT(question), AppData::ColorBlack, left, y + step - kHeight - 3,
                      kWidth, kHeight, x - left, kMiddle);
    } else {
        // Until something is laid down, the price of a single cell is shown.
        int cells = IsLaid() ? ghost_.CellCount() : 1;
        DrawChipCost(g, x, y + step / 2 + 12, cells, *chip_,
                     Graphics::ANCHOR_CENTER | Graphics::ANCHOR_BOTTOM);
    }
    DrawButtons(g, x, y + step + 5, CanConfirm(), CanTurn());
    DrawBuildInfo(g, world_, 0, 0);
    DrawStock(g, x, y + step + 33);
    DrawHouseOwnerInfo(g, x, y + 72);
    DrawPopup(g, world_, end_.x, end_.y, *chip_, frame_, drags_, Trouble());
}

// Finds the point from which the panels hang: the front cell of the area, with the height of what
// rises behind it, so that the panels can keep clear of it. InView then moves the point so that
// the panels fit on the screen.
Pos ChipPlaceSystem::PanelPoint() const {
    Rect area = ghost_.area;
    // Above the front cell: the rest of a field, or the picture of a building
    int tall = world_.map().stepZ * (area.width + area.height - 2) / 2;
    // The top of the sprite has a negative y, measured from its foot, so the sign is turned to get
    // a height.
    if (chip_->layer != MapChipData::LAYER_BOTTOM)
        tall = -GetSpriteRect(Sprites(AppData::ResourceSet(chip_->res)), chip_->seb).y;
    // Replaces both the area and the height, because the player may touch any side of the land. A
    // land of 4 by 4 cells counts as 4 steps tall.
    if (chip_->type == Chip::TYPE_ENTRANCE && IsAlive(land_)) {  // all its sides can be touched
        area = land_->land().ToRect();
        tall = world_.map().stepZ * (area.width + area.height) / 2;
    }
    // Right() and Bottom() lie one past the area, so the front cell is one less in both
    // directions.
    Location front{area.Right() - 1, area.Bottom() - 1};
    return InView(world_, game::PanelPoint(world_, front, tall, IsLaid() ? kBesideLine : 0));
}

Pos ChipPlaceSystem::InView(World& world, Pos panel) {
    // Room for the row of buttons to both sides, and for the buttons, stock and owner below. With
    // a height of 320 and a step of 16, y is at most 229. The top is not limited. std::clamp needs
    // ordered bounds, so the view must be at least 106 wide.
    constexpr int kHalfWidth = 53, kBelow = 75;
    const GameView& view = GameView::GetInstance();
    return {std::clamp(panel.x, kHalfWidth, view.GetGameWidth() - kHalfWidth),
            std::min(panel.y, view.GetGameHeight() - world.map().stepZ - kBelow)};
}

void ChipPlaceSystem::DrawButtons(Graphics& g, int x, int y, bool placable,
                                  std::optional<bool> rotatable) {
    // `rotatable` has three states: empty leaves the turn button out, false shows it dark, true
    // shows it lit. The other two buttons are drawn in any case.
    const struct {
        int x, frame, key;
        bool works;
    } row[] = {{-51, 2, KEYID_SOFT3, true},
               {-12, 0, KEYID_SELECT, placable},
               {27, 3, KEYID_USER1, rotatable.value_or(false)}};
    for (auto [dx, frame, key, works] : row)
        if (key != KEYID_USER1 || rotatable)
            DrawTouchButton(
                g, Sprites(AppData::RSRES_GAME2), RESGAME2_SEB_PLACE_BUTTONS, x + dx, y,
                {.kind = ID_KEYCLICK, .value = key, .sprite = {.frame = frame}, .dark = !works});
}

void ChipPlaceSystem::DrawBuildInfo(Graphics& g, World& world, int x, int y) {
    constexpr int kPanel = 133;
    DrawSprite(g, Sprites(AppData::RSRES_GAME), kPanel, x, y, {.frame = 0});
    int sites = world.system<ConstructionSystem>().GetConstructionCount();
    int most = GetCurrentConstructMax();
    g.SetColor(AppData::ColorWhite);
    g.DrawString(AppData::LT("工事"), x + 4, y + 4);
    // Turns red as soon as the limit is reached: 2/3 is white, 3/3 is red.
    g.SetColor(sites < most ? AppData::ColorWhite : AppData::ColorRed);
    g.DrawString(fmt::format("{}/{}", sites, most), x + 64, y + 4);
}

void ChipPlaceSystem::DrawStock(Graphics& g, int x, int y) {
    const FacilityData& facility = chip_->facilityData();
    if (facility.infiniteStock()) return;
    int left = facility.stock();
    bool enough = left >= 1;
    // During a drag the number is what would remain afterwards. With 5 in stock and 3 needed it
    // shows 2; with 8 needed it shows 0 and counts as not enough. `enough` must be worked out
    // before `left` is reduced, or the comparison would use the remainder.
    if (drags_) {
        int needed = GetRequiredStock(ghost_.CellCount(), *chip_);
        enough = left >= needed;
        left = std::max(left - needed, 0);
    }
    DrawAmount(g, AppData::LT("x<0>", left), enough, x, y,
               {Graphics::ANCHOR_CENTER, Digits::Light});
}

void ChipPlaceSystem::DrawHouseOwnerInfo(Graphics& g, int x, int y) {
    constexpr int kHeight = 14;
    // The line is left out where the assistant's popup at the bottom would lie over it.
    bool isCovered = y + kHeight > GameView::GetInstance().GetGameHeight() - kAssistPopupHeight;
    if (chip_->type != Chip::TYPE_FURNITURE || isCovered) return;
    const Entity* land = LandSystem::GetLandHits(world_, end_.x, end_.y);
    const Entity* owner = land ? land->land().owner() : nullptr;
    if (!IsAlive(owner)) return;
    const HumanComponent& human = owner->human();
    std::string text = AppData::LT(human.job().name) + "  " + AppData::LT("<0>さん", human.name);
    // The font must be set before the text is measured, since the width depends on it.
    g.PushFont(10);
    int width = int(g.StringWidth(text)), most = GameView::GetInstance().GetGameWidth() - width - 4;
    // Centres the box on x and keeps it on the screen. A text wider than the view makes `most`
    // negative; raising it to 0 keeps the bounds of std::clamp in order, and the box then starts
    // at the left edge.
    int left = std::clamp(x - (width + 4) / 2, 0, std::max(most, 0));
    DrawBox(g, left, y, width + 4, kHeight, {AppData::Rgb(0, 12, 25)});
    g.SetColor(AppData::ColorWhite);
    g.DrawString(text, left + 2, y + 7, Graphics::ANCHOR_MIDDLE);
    g.PopFont();
}

// ---- On the ground

void ChipPlaceSystem::DrawInCells(Graphics& g, World& world, const std::vector<Location>& cells,
                                  const DrawCell& draw) {
    for (Location cell : cells) {
        // The callback gets the screen point of the cell together with its chip, so it does not
        // have to look up either.
        Pos p = ViewPoint(world, cell);
        draw(g, p.x, p.y, MapSystem::GetMapChip(world, cell.x, cell.y, true));
    }
}

void ChipPlaceSystem::DrawDynamic(Graphics& g) {
    // Comes before the early return, so the possible places stay visible while a new piece is
    // shown and the rest is skipped.
    DrawCandidates(g);
    if (ShowsNewPiece()) return;
    DrawArea(g, world_, NewLand(*chip_, ghost_.area));
    auto mark = [&](const Mark& cell, bool first) {
        Pos p = GroundPoint(world_, cell.at);
        // Of a row of fields, only whole ones are built.
        bool isBuilt = !drags_ || std::ranges::any_of(ghost_.blocks, [&](const Rect& block) {
            return block.Contains(cell.at.x, cell.at.y);
        });
        // A drag may begin on a cell that already has the same thing. As long as it is the one
        // cell of the ghost it looks free; once more cells join, the refusal counts again.
        bool begins = first && ghost_.cells.size() == 1 && cell.why == Refusal::SameAlready;
        bool free = begins || (cell.why == Refusal::None && isBuilt);
        // A blocked cell looks blocked even if the drag began there.
        DrawMark(g, p.x, p.y, !free ? CellMark::Blocked : first ? CellMark::First : CellMark::Free);
    };
    auto drawGhost = [&] {
        for (const Rect& block : ghost_.blocks) DrawGhost(g, world_, *chip_, block, dir_);
        DrawCarpetWalls(g, world_, *chip_, ghost_.blocks);
    };
    bool lies = chip_->layer == Chip::LAYER_BOTTOM;  // marks would cover the foot of a building
    if (lies) drawGhost();
    // Without a drag this is an empty rectangle that contains no cell, so no mark is drawn as the
    // first one.
    Rect first = drags_ ? Footprint::Alone(*chip_, start_, dir_) : Rect{};
    for (const Mark& cell : ghost_.cells) mark(cell, first.Contains(cell.at.x, cell.at.y));
    for (const Mark& cell : ghost_.ring) mark(cell, false);
    if (!lies) drawGhost();
    if (chip_->type == Chip::TYPE_ENTRANCE) {
        DrawFrontDoor(g, world_, end_);
        // The warning appears just where the entrance would have room but nobody could get
        // through. It moves by one pixel every 10 frames.
        if (ghost_.hasRoom && IsWalledIn(end_)) {
            Pos p = GroundPoint(world_, end_);
            int bob = frame_ / 10 % 2;
            DrawFukidashi(g, AppData::LT("通れない"), AppData::ColorOrange, p.x - 28,
                          p.y - 34 + bob, 56, 18, 28, kMiddle);
        }
    }
    DrawWaypoints(g);
}

// Marks the places where an entrance can go.
void ChipPlaceSystem::DrawCandidates(Graphics& g) {
    // Offers a cell if its chip has the wanted type and the entrance fits in at least one of two
    // directions, up or right. The type is tested first, which spares most cells the check of the
    // place.
    auto offer = [&](Location at, int type) {
        const Entity* chip = MapSystem::GetMapChip(world_, at.x, at.y, true);
        if (!IsAlive(chip) || chip->mapChip().GetData().type != type) return;
        if (!CheckPlace(world_, at.x, at.y, Direction::UP, chip_) &&
            !CheckPlace(world_, at.x, at.y, Direction::RIGHT, chip_))
            return;
        Pos p = ViewPoint(world_, at);
        DrawMark(g, p.x, p.y, CellMark::Candidate);
    };
    if (chip_->type == Chip::TYPE_ENTRANCE && IsAlive(land_)) {
        const LandComponent& land = land_->land();
        // Cells of the land whose chip is no boundary are dropped by `offer`.
        for (Location at : CellUtil::GetRect(land.xi, land.yi, land.width, land.height, true))
            offer(at, Chip::TYPE_LAND_BOUNDARY);
    }
    // A gate in a barrier needs no land, so the whole map is searched. Barriers are found by their
    // facility component.
    if (chip_->type == Chip::TYPE_BARRIER_ENTRANCE)
        for (const Entity& e : world_.GetSubSet(ComponentType::Facility))
            if (e.hasMapChip() && e.hasCell() && e.mapChip().GetData().type == Chip::TYPE_BARRIER)
                offer({e.cell().xi, e.cell().yi}, Chip::TYPE_BARRIER);
}

void ChipPlaceSystem::DrawGhost(Graphics& g, World& world, const Chip& chip, const Rect& block,
                                int dir) {
    bool large = chip.sizeWidth > 1 || chip.sizeHeight > 1;
    // A large chip has one picture for all its cells, so it is drawn once, at the front cell: for
    // a block at (4, 2) of 2 by 3 cells that is (5, 4). Smaller chips are drawn in each cell of
    // the block.
    Rect cells = large ? Rect{block.Right() - 1, block.Bottom() - 1, 1, 1} : block;
    g.PushRenderMode(Graphics::OP_ADD, 192, 63);
    for (Location at : CellUtil::GetRange(cells, Direction::DOWN)) {
        const Entity* ground = MapSystem::GetMapChip(world, at.x, at.y, false);
        if (!ground) continue;
        // The ghost of a door clings to a wall that is already there and takes over its cell and
        // direction. If there is none, it is drawn in the touched cell with the direction asked
        // for.
        const Entity* wall =
            chip.type == Chip::TYPE_DOOR ? WallPlaceSystem::SeenWall(*ground, dir) : nullptr;
        Pos p = ViewPoint(world, wall ? At(*wall) : at);
        if (wall) dir = wall->direction().dir;
        DrawSprite(g, Sprites(AppData::ResourceSet(chip.res)), chip.seb, p.x,
                   p.y - HeightOf(ground),
                   {.frame = 0,
                    .layer = chip.rotation == Chip::ROTATION_NONE ? 0 : dir,
                    .picture = chip.img});
    }
    g.PopRenderMode();
}

void ChipPlaceSystem::DrawCarpetWalls(Graphics& g, World& world, const Chip& carpet,
                                      const std::vector<Rect>& blocks) {
    // Floors alone change the walls around them, so DrawDynamic can call this for each kind of
    // chip.
    if (carpet.type != Chip::TYPE_FLOOR) return;
    // Edges between two covered cells lie inside the new floor and get no wall.
    auto isCovered = [&](Location at) {
        return std::ranges::any_of(blocks,
                                   [&](const Rect& block) { return block.Contains(at.x, at.y); });
    };
    auto draw = [&](Location at, int dir, const WallData& looks) {
        Pos p = ViewPoint(world, at);
        const Entity* floor = MapSystem::GetMapChip(world, at.x, at.y, false);
        // Walls stand on top of the carpet, so its height is added to that of the floor beneath.
        DrawSprite(g, Sprites(AppData::RSRES_WALL), looks.seb, p.x,
                   p.y - HeightOf(floor) - carpet.height,
                   {.frame = 0, .layer = dir, .picture = looks.img});
    };
    g.PushRenderMode(Graphics::OP_ADD, 192, 63);
    for (const Rect& block : blocks)
        for (Location at : CellUtil::GetRange(block, Direction::DOWN)) {
            const Entity* floor = MapSystem::GetMapChip(world, at.x, at.y, false);
            if (!IsAlive(floor)) continue;
            // These walls are left out of the redrawing below, because the carpet would join its
            // cell to the room behind them.
            const Entities going = WallPlaceSystem::WallsOfSameRoom(*floor, carpet);
            for (int dir : Direction::DIRECTIONS) {
                Location next{at.x + Direction::OFFSETS[dir].x, at.y + Direction::OFFSETS[dir].y};
                bool isFront = dir == Direction::RIGHT || dir == Direction::DOWN;
                // An existing wall on a near side that stays is drawn again with its old looks,
                // since the ghost of the carpet was painted over it.
                if (Entity* wall = WallPlaceSystem::GetWall(*floor, dir);
                    isFront && wall && !isCovered(next) && !Contains(going, wall))
                    draw(at, dir, WallPlaceSystem::WallsOf(*floor));  // the carpet lies behind it
                if (isCovered(next) || !WallPlaceSystem::EndsRoom(*floor, dir, carpet)) continue;
                const Entity* beyond = MapSystem::GetMapChip(world, next.x, next.y, false);
                // Picks the cell that holds the new wall. On a near side, or where no home floor
                // lies beyond, it stands on the carpet's own edge with the carpet's looks. On a
                // far side with a home floor beyond, it belongs to that neighbour: for the upper
                // edge of (5, 5) it is drawn at (5, 4), on the lower edge, with the neighbour's
                // looks, unless a wall stands there already.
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

// The entrance itself is only a doorstep.
void ChipPlaceSystem::DrawFrontDoor(Graphics& g, World& world, Location doorstep) {
    constexpr int kSingle = 1;
    Pos p = ViewPoint(world, doorstep);
    g.PushRenderMode(Graphics::OP_ADD, 255, 63);
    for (int dir : Direction::DIRECTIONS) {
        // Looks for house floors on all four sides of the doorstep. Each one found gets a door,
        // drawn at the doorstep and turned back towards it, hence the inverted direction. Without
        // a floor beside it nothing appears.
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

// Guests walk from signpost to signpost. Lines show which ones are near enough.
void ChipPlaceSystem::DrawWaypoints(Graphics& g) {
    Pos from = ViewPoint(world_, end_);
    // Lines are drawn for any chip that has goals in reach; the marks further down are for
    // signboards alone.
    for (const Entity* to : GoalsInReach(world_, end_, *chip_))
        DrawBallLine(g,
                     {.from = from, .to = AppData::ToScreenPos(to, true), .loopCounter = frame_});
    if (chip_->category != Chip::CATEGORY_SIGNBOARD) return;
    // One pulse takes 18 frames, in steps of 20 degrees. The sine is mapped to 128 to 255, so the
    // marks never fade out: frame 0 gives 63 + 128 = 191.
    int alpha = int((FastMath::Sin(frame_ % 18 * 20) + 1) * 0.5f * 127) + 128;
    g.PushRenderMode(Graphics::OP_ADD, alpha, 255);
    for (auto [place, reaches] : waypoints_) {
        // The list can still hold a place that has died since it was filled.
        if (!IsAlive(place)) continue;
        Pos p = AppData::ToScreenPos(place, true);
        if (AppData::IsInOffscreen(p.x, p.y, 48, 48))
            DrawMark(g, p.x, p.y, reaches ? CellMark::Candidate : CellMark::Blocked);
    }
    g.PopRenderMode();
}

// Balls that move slowly from each point of the line to the next.
void ChipPlaceSystem::DrawBallLine(Graphics& g, const BallLine& line) {
    constexpr int kBall = 59, kStep = 20, kFrames = 10;
    int count = line.ballsNum;
    // A count of 0 means that the length decides. A line of 130 has 130 / 20 = 6 whole steps,
    // which gives 6 balls at a rate of 100 and 3 at a rate of 50. Short lines get at least 1.
    if (count == 0) {
        int length = int(std::hypot(line.to.x - line.from.x, line.to.y - line.from.y));
        count = std::max(line.ballsNumRate * (length / kStep) / 100, 1);
    }
    int step = line.loopCounter % kFrames;
    // There is one ball for each gap between points, so a count of 1 draws nothing and the
    // division by count - 1 cannot meet a zero.
    for (int i = 0; i < count - 1; i++) {
        // With 6 points, ball 2 at step 5 is at 2.5 / 5, the middle of the line. After 10 frames
        // each ball has reached the start of the next one, so the jump back to step 0 is not seen.
        float way = float(i) + float(step) / kFrames;
        way /= float(count - 1);
        float x = float(line.from.x) + way * float(line.to.x - line.from.x);
        float y = float(line.from.y) + way * float(line.to.y - line.from.y);
        int alpha = 255;
        // Hides the ends of that jump: the first ball fades in and the last fades out. With a
        // single ball the fading out wins, as it is set later.
        if (line.fades && i == 0) alpha = Graph::Easing(0, 255, kFrames, step, 100);
        if (line.fades && i == count - 2) alpha = Graph::Easing(255, 0, kFrames, step, -100);
        if (alpha < 255) g.PushRenderMode(Graphics::OP_ADD, alpha, 255 - alpha);
        DrawSprite(g, Sprites(AppData::RSRES_GAME), kBall, x, y, {.frame = line.frame});
        // Must use the same condition as the push above, so that the render modes stay balanced.
        if (alpha < 255) g.PopRenderMode();
    }
}

}  // namespace game
