/*
 * Runs the edit mode in which a ghost of one chip follows the cursor until the player confirms and
 * it is paid for and placed. SetMapChipData chooses the chip and must come first, because most of
 * the methods dereference chip_ untested. In each Update, Follow turns and moves the ghost, and
 * Look stores in ghost_ which cells and blocks are free. The drawing, the confirmation and the
 * purchase all read that one result. Select buys a single piece at once, needs a start and an end
 * for laid chips, and asks a question before a town hall.
 */
#include "game/map/chip_place_system.h"

#include <algorithm>

#include "base/cell_util.h"
#include "base/deref.h"
#include "base/list_util.h"
#include "game/common/app_data.h"
#include "game/common/number_text.h"
#include "game/common/sound.h"
#include "game/data/data.h"
#include "game/data/event_data.h"
#include "game/data/facility_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/rank_data.h"
#include "game/data/warehouse_data.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/construction_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/map/construction_system.h"
#include "game/map/destruct_system.h"
#include "game/map/footprint.h"
#include "game/map/land_place_system.h"
#include "game/map/map_chip_color_system.h"
#include "game/map/map_system.h"
#include "game/map/sight.h"
#include "game/program/game_form.h"
#include "game/progress/event_scripts.h"
#include "game/town/town_system.h"
#include "game/view/chip_place_drawing.h"
#include "game/view/info_system.h"
#include "game/view/toast.h"
#include "game/view/touched_building.h"

// The edit mode that places things.
namespace game {
namespace {

using Chip = MapChipData;

// What counts as a goal in the search for reachable places, and which placements make that search
// run again. The list kShown further down is shorter: a gate or an air depot can be a goal but
// gets no mark of its own.
constexpr int kWaypoints[] = {Chip::CATEGORY_SIGNBOARD, Chip::CATEGORY_BARRIER_ENTRANCE,
                              Chip::CATEGORY_GATE, Chip::CATEGORY_ENTRANCE,
                              Chip::CATEGORY_AIR_DEPOT};

// A building site counts as the building that it will be.
const Chip& Becomes(const Entity& chip) {
    const ConstructionComponent* site = chip.findConstruction();
    return site ? site->GetData() : chip.mapChip().GetData();
}

// A carpet is a child of the cell's chip, so it is looked up first, and only without one is the
// chip itself compared. The ids have to match: a different carpet on the same cell does not count
// as lying there already.
bool LiesAlready(const MapComponent& map, Location at, const Chip& chip) {
    const Entity* there = MapSystem::GetMapChip(map, at.x, at.y, true);
    if (!there || !there->hasMapChip()) return false;
    const Entity* carpet = there->cell().SearchChildHasMapChipTypeOf(Chip::TYPE_FLOOR);
    return (carpet ? carpet : there)->mapChip().dataId == chip.id;
}

}  // namespace

void ChipPlaceSystem::SetMapChipData(const Chip& chip) {
    chip_ = &chip;
    // Fountains and statues look alike from all sides. The player sees who stands before them.
    bool isRound = chip.type == Chip::TYPE_BUILDING && chip.facilityData().offsetZ > 0;
    dir_ = isRound ? int(Direction::UP) : chip.FrontDirection();
    isTurned_ = false;
    end_ = {};  // it turns to the floor at its first place, too
    bought_.reset();
    if (chip.category == Chip::CATEGORY_SIGNBOARD) UpdateWaypointFacilityStatesCache();
    // Follow reads cursorLocation(), chip_ and dir_, so it comes after all of them are up to date.
    // It also fills ghost_, so the new chip never meets the result of the former one.
    FollowCursor();  // the view may have moved
    Follow(cursorLocation());
}

void ChipPlaceSystem::OnEnabled() {
    BaseCursorSystem::OnEnabled();
    OnlyPoint(false);
    dir_ = frame_ = 0;
    drags_ = false;
    world_.AddEventHandler<&ChipPlaceSystem::OnPlaceMapChips>(EventType::PlaceMapChips, this);
    world_.system<InfoSystem>().SetOffsetBottom(40);  // room for the buttons
}

void ChipPlaceSystem::OnDisabled() {
    BaseCursorSystem::OnDisabled();
    // The callback calls CheckPlace, which reads chip_ and land_. Both may therefore be cleared
    // only after this call; with chip_ already null, CheckPlace would refuse every cell.
    if (chip_)
        world_.system<DestructSystem>().SeekRoom(
            ghost_.area, [&](Location at) { return CheckPlace(at.x, at.y); });
    chip_ = nullptr;
    land_ = nullptr;
    drags_ = confirms_ = false;
    world_.RemoveEventHandler<&ChipPlaceSystem::OnPlaceMapChips>(EventType::PlaceMapChips, this);
    world_.system<InfoSystem>().SetOffsetBottom(0);
}

// Covers one footprint at the far end, not the whole line; Confirms needs just this piece to find
// out whether the player touched the end. It is empty while the mode only points, as after a line
// was bought.
Rect ChipPlaceSystem::GetDragRect() const {
    return chip_ && !onlyPoints() ? Footprint::Alone(*chip_, end_, dir_) : Rect{};
}

int ChipPlaceSystem::GetRise() const { return chip_ && !IsLaid() ? RiseOf(*chip_) : 0; }

bool ChipPlaceSystem::IsLaid() const { return Footprint::IsLaid(*chip_); }

bool ChipPlaceSystem::CheckPlace(int xi, int yi) const {
    // Without a living plot the rectangle stays empty, which is also the default of WhyNot and
    // means no restriction to a piece of land.
    Rect plot = IsAlive(land_) ? land_->land().ToRect() : Rect{};
    return chip_ && WhyNot(world_, xi, yi, dir_, chip_, plot) == Refusal::None;
}

int ChipPlaceSystem::Ghost::CellCount() const {
    int cells = 0;
    for (const Rect& block : blocks) cells += block.width * block.height;
    return cells;
}

// A line with one blocked cell can still have room, and then nothing is reported. The cells under
// the ghost come before the ring, so a reason under a town hall wins over one beside it. The
// pointer leads into this ghost's vectors and ends with the next assignment of ghost_.
const ChipPlaceSystem::Mark* ChipPlaceSystem::Ghost::Refused() const {
    if (hasRoom) return nullptr;
    for (const auto* marks : {&cells, &ring})
        for (const Mark& mark : *marks)
            if (mark.why != Refusal::None) return &mark;
    return nullptr;
}

ChipPlaceSystem::Ghost ChipPlaceSystem::Look() const {
    Ghost ghost;
    Location at = confirms_ ? start_ : end_;
    Rect alone = Footprint::Alone(*chip_, at, dir_), block = alone;
    ghost.area = drags_ ? Footprint::Laid(*chip_, start_, end_, dir_) : alone;
    Rect plot = IsAlive(land_) ? land_->land().ToRect() : Rect{};
    const Rect& area = ghost.area;
    const bool begins = IsLaid() && !drags_;  // a path may begin on an older piece of it
    // The cells have to arrive row by row from the top left, because the block test below computes
    // their index. It would read the wrong refusals if the order changed.
    for (Location cell : CellUtil::GetRange(area, Direction::DOWN)) {
        Refusal why = WhyNot(world_, cell.x, cell.y, dir_, chip_, plot);
        if (why == Refusal::None && !begins && LiesAlready(world_.map(), cell, *chip_))
            why = Refusal::SameAlready;  // it would cost its price and change nothing
        ghost.cells.push_back({cell, why});
    }
    // Tiles the area with footprints and keeps those that are wholly free. In an area 5 wide,
    // blocks 2 wide begin at columns 0 and 2; a third would end at 6 and is left out.
    for (block.y = area.y; block.Bottom() <= area.Bottom(); block.y += block.height)
        for (block.x = area.x; block.Right() <= area.Right(); block.x += block.width)
            if (std::ranges::all_of(CellUtil::GetRange(block, Direction::DOWN), [&](Location cell) {
                    int row = cell.y - area.y, column = cell.x - area.x;
                    // With an area at (10, 20) that is 4 wide, cell (12, 21) is in row 1 and
                    // column 2, so its index is 1 * 4 + 2 = 6.
                    return ghost.cells[row * area.width + column].why == Refusal::None;
                }))
                ghost.blocks.push_back(block);
    // One free block is enough, so a line across an obstacle builds the rest of it.
    ghost.hasRoom = !ghost.blocks.empty();
    // A town hall also needs a frame one cell wide where its paving may lie: for a hall of 3 by 3
    // at (10, 10) the rectangle starts at (9, 9) and measures 5 by 5. One refused cell there takes
    // the room away but leaves `blocks` filled, so callers have to ask hasRoom, not whether there
    // are blocks.
    if (chip_->IsTownHall()) {
        const Chip* paving = Chip::FirstDataCategoryOf(Chip::CATEGORY_TOWNHALL_BOUNDARY);
        for (Location cell :
             CellUtil::GetRect(area.x - 1, area.y - 1, area.width + 2, area.height + 2, false))
            ghost.ring.push_back({cell, WhyNot(world_, cell.x, cell.y, dir_, paving)});
        for (const Mark& mark : ghost.ring) ghost.hasRoom &= mark.why == Refusal::None;
    }
    return ghost;
}

void ChipPlaceSystem::Update(int) {
    // The highest value kept is INT32_MAX - 1. The next step gives INT32_MAX % INT32_MAX = 0, so
    // the addition cannot overflow.
    frame_ = (frame_ + 1) % INT32_MAX;
    FollowCursor();
    if (!drags_) world_.system<TownSystem>().SelectCurrentTown(GameForm::GetCursor());  // it pays
    // Remembered ahead of Follow, because both Follow and the turn key below can change the
    // direction, and the colors are judged again only if one of them did.
    const int before = dir_;
    Follow(cursorLocation());
    Canvas& canvas = Canvas::GetInstance();
    if (canvas.CheckKeyPulse(KEY_SELECT))
        Select();
    else if (canvas.CheckKeyPulse(KEY_USER1))
        dir_ = NextDirection(*chip_, dir_), isTurned_ = true;
    if (dir_ != before) world_.system<MapChipColorSystem>().JudgeAgain();
    // Select may have ended the mode by way of End, and OnDisabled clears chip_, so it is tested
    // once more before it is dereferenced.
    if (chip_) Hide(ShowsNewPiece() ? Entities{} : WallsInTheWay(world_, *chip_, ghost_.blocks));
}

// The order matters. end_ first takes the bare cursor cell, which the turning methods examine;
// only then can UnderCursor work out the final cell, since that depends on dir_. Look comes last
// because it reads the end, the direction and the drag.
void ChipPlaceSystem::Follow(const Location& cursor) {
    bool isElsewhere = std::exchange(end_, cursor) != cursor;
    if (chip_->type == Chip::TYPE_ENTRANCE || chip_->type == Chip::TYPE_BARRIER_ENTRANCE)
        TurnEntrance();
    else if (chip_->type == Chip::TYPE_DOOR && cursor != bought_)  // one tap buys one door
        TurnToFit();
    else if (chip_->type == Chip::TYPE_FURNITURE && isElsewhere && !isTurned_)
        dir_ = FacingFloor(world_, *chip_, end_, chip_->FrontDirection());
    end_ = Footprint::UnderCursor(world_, *chip_, cursor, dir_,
                                  drags_ ? std::optional(start_) : std::nullopt);
    if (end_ != start_) confirms_ = false;  // the player has chosen another place
    // An empty optional differs from every Location, so without a purchase both conditions on
    // bought_ hold. After a line was bought, the mode only points until the cursor leaves that
    // cell. The line below asks onlyPoints() again and has to see the new value.
    if (cursor != bought_ && onlyPoints()) OnlyPoint(false);
    // Back there, or after another touch at the end of a line, the player is told what is wrong.
    if (cursor != bought_ || (IsLaid() && !onlyPoints())) bought_.reset();
    ghost_ = Look();
}

// The piece that was just put down is in the way, which is no refusal.
bool ChipPlaceSystem::ShowsNewPiece() const {
    // After a line, onlyPoints() holds even where the next one could begin. For other chips the
    // ghost has to be refused as well: where another piece would still fit, the ghost is shown as
    // usual.
    return bought_ && (onlyPoints() || ghost_.WhyNot() != Refusal::None);
}

bool ChipPlaceSystem::Confirms(const Vector2D<int>& point) const {
    bool isSelected = IsSelected(point);
    if (drags_) {  // a path ends in its own row or column, where it is nearest to the cursor
        const Rect& line = ghost_.area;
        Rect last = GetDragRect();
        // For a line from x = 5 to Right() = 9 and a piece 1 wide, a cursor at x = 12 is clamped
        // to 8, the last cell of the line. The line must be at least as large as one footprint,
        // else the upper bound would fall below the lower one.
        last.x = std::clamp(last.x, line.x, line.Right() - last.width);
        last.y = std::clamp(last.y, line.y, line.Bottom() - last.height);
        Location at = TouchedCell(world_, point);
        isSelected = last.Contains(at.x, at.y);
    }
    // A tap on the new piece is accepted although its ghost may be refused. Select turns it away
    // by itself, since it tests onlyPoints() and hasRoom again.
    return isSelected && (ghost_.hasRoom || ShowsNewPiece());
}

// One open side is enough for false, and so is a side without a living neighbor. Types that are
// not listed count as walls, and so do listed ones that carry FLAG_NO_TRAFFIC or are water.
bool ChipPlaceSystem::IsWalledIn(Location at) const {
    for (int dir = 0; dir < 4; dir++) {
        const Entity* next = MapSystem::GetNeighborMapChip(world_.map(), at.x, at.y, dir);
        if (!IsAlive(next)) return false;
        const Chip& chip = next->mapChip().GetData();
        constexpr int kOpen[] = {Chip::TYPE_ROAD,
                                 Chip::TYPE_BRIDGE,
                                 Chip::TYPE_TERRAIN,
                                 Chip::TYPE_TERRAIN_BOUNDARY,
                                 Chip::TYPE_TOWNHALL_BOUNDARY,
                                 Chip::TYPE_FARMING,
                                 Chip::TYPE_WAREHOUSE};
        bool open = Contains(kOpen, chip.type) && !chip.Check(Chip::FLAG_NO_TRAFFIC);
        if (open && chip.category != Chip::CATEGORY_WATER) return false;
    }
    return true;
}

// Turns the entrance towards the first side that people can reach on foot.
void ChipPlaceSystem::TurnEntrance() {
    constexpr int kClosed[] = {Chip::TYPE_LAND,    Chip::TYPE_LAND_BOUNDARY, Chip::TYPE_FLOOR,
                               Chip::TYPE_FARMING, Chip::TYPE_BARRIER,       Chip::TYPE_ENTRANCE};
    const MapComponent& map = world_.map();
    const Entity* under = MapSystem::GetMapChip(map, end_.x, end_.y, true);
    if (!IsAlive(under)) return;
    int type = under->mapChip().GetData().type;
    // Only on the edge of a plot or on a fence does the neighborhood decide. The sides are tried
    // from 0 to 3 and the first open one wins: with roads at 1 and 3 the entrance turns to 1. On
    // other ground the placing rules choose the direction.
    if (type != Chip::TYPE_LAND_BOUNDARY && type != Chip::TYPE_BARRIER) return TurnToFit();
    for (int dir = 0; dir < 4; dir++) {
        const Entity* next = MapSystem::GetNeighborMapChip(map, end_.x, end_.y, dir);
        if (!IsAlive(next)) continue;
        const Chip& data = next->mapChip().GetData();
        if (Contains(kClosed, data.type) || data.category == Chip::CATEGORY_WAREHOUSE) continue;
        dir_ = dir;
        return;
    }
    TurnToFit();  // nobody can get in there, and the text tells why
}

// Each direction is tested before the turn, so one that fits already is kept. For a chip that
// turns four ways, four failed tries lead back to the start, and the second search begins where
// the first did. The plot is not passed to WhyNot here, so it has no say in the direction.
void ChipPlaceSystem::TurnToFit() {
    auto turnUntil = [&](auto isRight) {
        for (int turns = 0; turns < 4; turns++, dir_ = NextDirection(*chip_, dir_))
            if (isRight(WhyNot(world_, end_.x, end_.y, dir_, chip_))) return true;
        return false;
    };
    // If no wall is free, the text tells what stands behind one, or that a fence has a gap.
    if (!turnUntil([](Refusal why) { return why == Refusal::None; }))
        turnUntil([](Refusal why) { return why != Refusal::NoWall && why != Refusal::NoBarrier; });
}

bool ChipPlaceSystem::CanTurn() const {
    if (chip_->type == Chip::TYPE_ENTRANCE || chip_->type == Chip::TYPE_BARRIER_ENTRANCE)
        return false;  // they turn by themselves
    if (chip_->type != Chip::TYPE_DOOR) return chip_->rotation != Chip::ROTATION_NONE;
    for (int dir = 0; dir < 4; dir++)  // towards another wall
        if (dir != dir_ && CheckPlace(world_, end_.x, end_.y, dir, chip_)) return true;
    return false;
}

// Four-way chips go from 3 back to 0. Two-way chips alternate between RIGHT and DOWN, and any
// other direction leads to RIGHT first: UP, RIGHT, DOWN, RIGHT.
int ChipPlaceSystem::NextDirection(const Chip& chip, int dir) {
    if (chip.rotation == Chip::ROTATION_4_WAY) return (dir + 1) % 4;
    if (chip.rotation == Chip::ROTATION_NONE) return dir;
    return dir == Direction::RIGHT ? Direction::DOWN : Direction::RIGHT;
}

// People who cook stand before the range, and who sits looks into the room: there has to be free
// floor, else at least furniture.
int ChipPlaceSystem::FacingFloor(World& world, const Chip& chip, Location at, int dir,
                                 const Entity* carried) {
    if (chip.type != Chip::TYPE_FURNITURE || chip.category == Chip::CATEGORY_BED) return dir;
    // Both passes look for a floor in front and differ only in the flag for furniture, so all
    // directions are tried for free floor before one with furniture is accepted. A piece that is
    // being moved counts as free, as it leaves its cell. If nothing fits, a four-way chip ends up
    // with the direction it came with.
    for (bool sparesFurniture : {true, false})
        for (int turns = 0; turns < 4; turns++, dir = NextDirection(chip, dir)) {
            Location step = Direction::OFFSETS[dir];
            const Entity* before =
                MapSystem::GetMapChip(world, at.x + step.x, at.y + step.y, sparesFurniture);
            if (IsAlive(before) &&
                (before == carried || before->mapChip().GetData().type == Chip::TYPE_FLOOR))
                return dir;
        }
    return dir;
}

// Tries each cell of the land that the town would gain as the top left corner of plot chip 0.
// Every cell of that plot has to be bare ground, outside the hall and outside its ring. It must
// also be tested against the land again, because a plot that begins in the last column would stick
// out. The result only chooses the wording of the question and forbids nothing.
bool ChipPlaceSystem::HasRoomForHouses() const {
    Rect land = NewLand(*chip_, ghost_.area);
    const Chip& small = Deref(LandPlaceSystem::GetPlotChip(0));
    const auto& places = world_.system<LandPlaceSystem>();
    auto isFree = [&](Location at) {
        return land.Contains(at.x, at.y) && places.IsBareGround(at.x, at.y) &&
               !ghost_.area.Contains(at.x, at.y) && !Contains(ghost_.ring, at, &Mark::at);
    };
    return std::ranges::any_of(CellUtil::GetRange(land, Direction::DOWN), [&](Location at) {
        Rect plot{at.x, at.y, small.sizeWidth, small.sizeHeight};
        return std::ranges::all_of(CellUtil::GetRange(plot, Direction::DOWN), isFree);
    });
}

// The player may not know of some sites: people rebuild what a raid has destroyed.
bool ChipPlaceSystem::HasFreeSite(World& world, Pos button) {
    if (world.system<ConstructionSystem>().GetConstructionCount() < GetCurrentConstructMax())
        return true;
    Toast::Clear();
    Toast::Add(AppData::LT("工事数が最大です"), Toast::COLOR_AQUA, button.x, button.y);
    const auto& towns = world.system<TownSystem>();
    auto sitesIn = [&](const Entity* town) {
        int sites = 0;
        for (const Entity& site : world.GetSubSet(ComponentType::Construction))
            sites += towns.SearchTownNear(At(site)) == town;
        return sites;
    };
    // Counts the sites once for each town, and the first of equals wins: with 2, 5 and 5 sites it
    // is the second town. The extra line is left out if there are no towns or if the current one
    // is the busiest, since the player is there already.
    auto busiest = std::ranges::max_element(towns.towns(), std::less(), sitesIn);
    constexpr int kLine = 16;
    if (busiest != towns.towns().end() && *busiest != towns.currentTown())
        Toast::Add(AppData::LT("多くは<0>にあります", (*busiest)->town().name), Toast::COLOR_AQUA,
                   button.x, button.y + kLine);
    return false;
}

void ChipPlaceSystem::Select() {
    if (onlyPoints()) return;
    // Asked before a line is begun or a question is put, so that the player does not choose a
    // place in vain.
    if (!HasFreeSite(world_, PlacePanelPoint(world_, *chip_, ghost_.area, land_))) return;
    if (IsLaid()) return SelectRange();
    if (!ghost_.hasRoom) return;
    // A new town needs a second confirmation, but no double tap. Without a hall, Buy says so.
    if (chip_->IsTownHall() && CheckStock(1, *chip_)) {
        constexpr int kToRead = 4;
        if (!confirms_) {
            start_ = end_;
            confirms_ = true;
            askedAt_ = frame_;
            KeepChoice();
            hasHouses_ = HasRoomForHouses();
        }
        // The call that opens the question ends here with a difference of 0. If it was asked in
        // frame 100, confirmations in frames 101 to 103 are ignored, and one in frame 104 buys.
        if (frame_ - askedAt_ < kToRead) return;
    }
    Buy(ghost_.blocks);
}

// The first confirmation fixes the start, the second buys. If the second is refused, drags_ stays
// set and the player can move the end elsewhere. TooManyWarehouses is asked last because it runs
// an event, which should not appear for a place that is refused anyway.
void ChipPlaceSystem::SelectRange() {
    if (!drags_) {
        if (!ghost_.hasRoom || TooManyWarehouses()) return;
        start_ = end_;
        drags_ = true;
        KeepChoice();
        return;
    }
    if (ghost_.hasRoom && !TooManyWarehouses()) Buy(ghost_.blocks);
}

bool ChipPlaceSystem::TooManyWarehouses() const {
    if (!ExceedsWarehouses()) return false;
    AppData::ExecEvent(EVENT_MAX_WAREHOUSES_NUM);
    return true;
}

// A town may have only a certain number of stores for each material. Building sites count, too.
bool ChipPlaceSystem::ExceedsWarehouses() const {
    // The count starts with the pieces about to be built, and those of the same town and material
    // are added. With a limit of 3, two stores and one new piece are allowed; with a building site
    // besides, the count is 4 and exceeds it. During a drag the town at the start decides for the
    // whole line.
    if (chip_->category != Chip::CATEGORY_WAREHOUSE) return false;
    auto materialOf = [](const Chip& chip) {
        return Data::warehouseData.Get(chip.facilityData().dataId).materialType;
    };
    Location at = drags_ ? start_ : end_;
    const auto& towns = world_.system<TownSystem>();
    Entity* town = towns.SearchTown(at.x, at.y);
    if (!town) return false;
    size_t material = size_t(materialOf(*chip_));
    const RankData& rank = Data::rankData.Get(Param::GetValue(town, Param::Rank));
    // A material without an entry in the table of this rank has no limit.
    if (material >= rank.maxWarehouseNums.size()) return false;
    int count = drags_ ? int(ghost_.blocks.size()) : 1;
    auto add = [&](const Entity& e) {
        const Chip& chip = Becomes(e);
        count += chip.category == Chip::CATEGORY_WAREHOUSE && materialOf(chip) == int(material) &&
                 towns.SearchTown(e.cell().xi, e.cell().yi) == town;
    };
    // Sites are left out here and counted below through their parent, so that none is counted
    // twice.
    for (const Entity& e : world_.GetSubSet(ComponentType::Facility))
        if (e.hasMapChip() && e.hasCell() && !e.hasConstruction()) add(e);
    for (const Entity& e : world_.GetSubSet(ComponentType::Construction))
        if (e.construction().IsParent(e)) add(e);
    return count > rank.maxWarehouseNums[material];
}

// The blocks must not be empty for a laid chip, whose first block gives the size: 3 blocks of 2 by
// 1 are paid as 6 cells. Anything else is paid as one. The callback holds its own copy of the
// blocks and the direction, so later changes to ghost_ and dir_ do not reach it.
void ChipPlaceSystem::Buy(const std::vector<Rect>& blocks) {
    const Chip& chip = *chip_;
    int cells = IsLaid() ? int(blocks.size()) * blocks[0].width * blocks[0].height : 1;
    PayCost(cells, chip, [this, &chip, blocks, dir = dir_] {
        bool placed = false;
        for (const Rect& block : blocks)
            placed |= chip.facilityData().Check(FacilityData::FLAG_EVOLUTION_ONLY)
                          ? EvolveChip(world_, block.x, block.y, chip)
                          : PlaceChip(world_, {.xi = block.x,
                                               .yi = block.y,
                                               .dir = dir,
                                               .chip = &chip,
                                               .range = CellUtil::GetRange(block, Direction::DOWN),
                                               .constructStart = true,
                                               .animation = true});
        drags_ = confirms_ = false;
        if (!placed) return false;
        // Holds the cursor, not the cell of the piece, because Follow compares it with the cursor,
        // and UnderCursor may have put the piece elsewhere.
        bought_ = cursorLocation();
        EndChoice();
        if (IsLaid()) OnlyPoint(true);  // the next line can begin on this one, but need not
        AppData::PlaySe(AppData::RESSOUND_SND_SE_SECCHI);
        // Has to stay behind IsLaid(), which dereferences chip_, because leaving the mode clears
        // it. With other chips the mode goes on, ready for the next piece.
        if (chip.type == Chip::TYPE_ENTRANCE || chip.IsTownHall()) End();
        return true;
    });
}

void ChipPlaceSystem::End() {
    Deref(AppData::Get().frmGame_.get()).ChangeState(GameForm::STATE_MAIN);
}

// ---- The picture

void ChipPlaceSystem::Draw(Graphics& g) {
    std::string_view question = hasHouses_ ? "この位置でいいですか" : "家は建ちませんが？";
    // For a laid chip these are the cells of whole free blocks, the same number that Buy charges,
    // and not those of the whole area.
    int cells = ghost_.CellCount();
    DrawPlacePanels(g, world_,
                    {.chip = *chip_,
                     .at = PlacePanelPoint(world_, *chip_, ghost_.area, land_),
                     .cell = end_,
                     .question = confirms_ ? question : "",
                     .cells = IsLaid() ? cells : 1,
                     .taken = drags_ ? GetRequiredStock(cells, *chip_) : 0,
                     .canConfirm = CanConfirm(),
                     .canTurn = CanTurn()});
    DrawPopup(g, world_, end_.x, end_.y, *chip_, frame_, drags_, Trouble());
}

void ChipPlaceSystem::DrawDynamic(Graphics& g) {
    // Drawn ahead of the return below, so the possible places stay marked while the new piece is
    // shown.
    for (Location at : Candidates()) {
        Pos p = ViewPoint(world_, at);
        DrawMark(g, p.x, p.y, CellMark::Candidate);
    }
    if (ShowsNewPiece()) return;
    DrawPlaceGround(g, world_,
                    {.chip = *chip_,
                     .dir = dir_,
                     .frame = frame_,
                     .cell = end_,
                     .newLand = NewLand(*chip_, ghost_.area),
                     .blocks = ghost_.blocks,
                     .marks = Marks(),
                     .isWalledIn = ghost_.hasRoom && IsWalledIn(end_),
                     .goals = GoalsInReach(world_, end_, *chip_)});
    if (chip_->category != Chip::CATEGORY_SIGNBOARD) return;
    // The list keeps plain pointers between its updates, so a place may have gone since then.
    for (auto [place, reaches] : waypoints_)
        if (IsAlive(place)) DrawWaypoint(g, *place, reaches, frame_);
}

std::vector<Location> ChipPlaceSystem::Candidates() const {
    std::vector<Location> candidates;
    auto offer = [&](Location at, int type) {
        const Entity* chip = MapSystem::GetMapChip(world_, at.x, at.y, true);
        // A place is offered if the chip fits there facing UP or RIGHT; the direction itself is
        // found later, when the cursor gets there. Chips that are no entrances get an empty list.
        if (IsAlive(chip) && chip->mapChip().GetData().type == type &&
            (CheckPlace(world_, at.x, at.y, Direction::UP, chip_) ||
             CheckPlace(world_, at.x, at.y, Direction::RIGHT, chip_)))
            candidates.push_back(at);
    };
    if (chip_->type == Chip::TYPE_ENTRANCE && IsAlive(land_)) {
        const LandComponent& land = land_->land();
        for (Location at : CellUtil::GetRect(land.xi, land.yi, land.width, land.height, true))
            offer(at, Chip::TYPE_LAND_BOUNDARY);
    }
    if (chip_->type == Chip::TYPE_BARRIER_ENTRANCE)
        for (const Entity& e : world_.GetSubSet(ComponentType::Facility))
            if (e.hasMapChip() && e.hasCell() && e.mapChip().GetData().type == Chip::TYPE_BARRIER)
                offer({e.cell().xi, e.cell().yi}, Chip::TYPE_BARRIER);
    return candidates;
}

std::vector<std::pair<Location, CellMark>> ChipPlaceSystem::Marks() const {
    std::vector<std::pair<Location, CellMark>> marks;
    auto add = [&](const Mark& cell, bool first) {
        // Of a row of fields, only whole ones are built.
        bool isBuilt = !drags_ || std::ranges::any_of(ghost_.blocks, [&](const Rect& block) {
            return block.Contains(cell.at.x, cell.at.y);
        });
        // A line that has just begun on an older piece has one cell with SameAlready, which is
        // marked as First instead of Blocked. Once the line is 3 cells long, that cell is Blocked,
        // because nothing is built on it.
        bool begins = first && ghost_.cells.size() == 1 && cell.why == Refusal::SameAlready;
        bool free = begins || (cell.why == Refusal::None && isBuilt);
        marks.emplace_back(cell.at, !free   ? CellMark::Blocked
                                    : first ? CellMark::First
                                            : CellMark::Free);
    };
    // Without a drag the rectangle is empty and contains no cell, so none is marked as First.
    Rect first = drags_ ? Footprint::Alone(*chip_, start_, dir_) : Rect{};
    for (const Mark& cell : ghost_.cells) add(cell, first.Contains(cell.at.x, cell.at.y));
    for (const Mark& cell : ghost_.ring) add(cell, false);
    return marks;
}

// ---- Signposts

void ChipPlaceSystem::OnPlaceMapChips(const Entities& chips) {
    if (std::ranges::any_of(chips, [](const Entity* e) {
            return IsAlive(e) && e->hasMapChip() && Contains(kWaypoints, Becomes(*e).category);
        }))
        UpdateWaypointFacilityStatesCache();
}

void ChipPlaceSystem::UpdateWaypointFacilityStatesCache() {
    constexpr int kShown[] = {Chip::CATEGORY_SIGNBOARD, Chip::CATEGORY_BARRIER_ENTRANCE,
                              Chip::CATEGORY_ENTRANCE};
    const Chip* signboard = Chip::FirstDataCategoryOf(Chip::CATEGORY_SIGNBOARD);
    if (!signboard) return;
    int reach = signboard->facilityData().validRange - 2;
    waypoints_.clear();
    for (Entity& e : world_.GetSubSet(ComponentType::Facility)) {
        if (!e.hasMapChip() || !Contains(kShown, e.mapChip().GetData().category)) continue;
        // All categories in kShown are goals as well, so without this exclusion each place would
        // find itself and seem to reach something.
        const Entity* self[] = {&e};
        bool reaches =
            !MapSystem::GetMapChipsOfCategoriesInRadius(
                 world_, e.cell().xi, e.cell().yi, reach,
                 {.categories = kWaypoints, .excludeLocations = self, .includesConstruction = true})
                 .empty();
        waypoints_.push_back({&e, reaches});
    }
}

}  // namespace game
