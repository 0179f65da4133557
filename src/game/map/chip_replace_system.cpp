/*
 * Moves a standing facility to another place while the entity itself stays the same. As long as
 * facility_ is null, Update looks for a movable thing under the cursor, and a tap hands it to
 * SetSrcFacility. From then on end_ and dir_ follow the cursor, and GetDragRect derives from them
 * the cells that are checked, drawn and finally used. PlaceChip tests the whole move first, then
 * lifts the pieces with PickUp and sets them down with PutDown, so a refusal leaves the map as it
 * was.
 */
#include "game/map/chip_replace_system.h"

#include <algorithm>
#include <utility>

#include "base/cell_util.h"
#include "base/deref.h"
#include "game/ai/route.h"
#include "game/common/app_data.h"
#include "game/common/currency.h"
#include "game/common/number_text.h"
#include "game/common/sound.h"
#include "game/data/area_data.h"
#include "game/data/data.h"
#include "game/data/event_data.h"
#include "game/data/facility_data.h"
#include "game/data/map_chip_data.h"
#include "game/economy/holdings.h"
#include "game/economy/research_system.h"
#include "game/ecs/cell_system.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_chip_rect_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/modify_animation_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/map/area_system.h"
#include "game/map/chip_place_system.h"
#include "game/map/destruct_system.h"
#include "game/map/footprint.h"
#include "game/map/map_chip_color_system.h"
#include "game/map/map_system.h"
#include "game/map/sight.h"
#include "game/map/wall_place_system.h"
#include "game/program/game_form.h"
#include "game/progress/event_scripts.h"
#include "game/town/land_system.h"
#include "game/town/town_area.h"
#include "game/town/town_system.h"
#include "game/view/assistant.h"
#include "game/view/cell_marks.h"
#include "game/view/chip_place_drawing.h"
#include "game/view/info_system.h"
#include "game/view/toast.h"

namespace game {
namespace {

using Chip = MapChipData;

constexpr int kDoubleTap = 8;  // updates; a second tap within them does not put the thing down

void Shift(Entity& e, Location step, const MapComponent& map) {
    e.ChangeCell(e.cell().xi + step.x, e.cell().yi + step.y);
    if (auto* position = e.findPosition()) {
        position->x += float(step.x * map.stepX);
        position->z += float(step.y * map.stepZ);
    }
}

struct Load {
    Entity& e;
    Rect from, to;
    int dir;  // −1: not turned
};

// The range test comes first, so WhyNot is asked only about cells inside the map. One refused cell
// is enough to refuse the piece. The piece itself goes along as the last argument because it still
// stands on the map during this test.
bool HasRoom(const Load& load) {
    World& world = load.e.world();
    const auto& [e, from, to, dir] = load;
    return MapSystem::CheckLocationInRange(world.map(), to.x, to.y, to.width, to.height) &&
           std::ranges::all_of(CellUtil::GetRange(to, Direction::DOWN), [&](Location at) {
               return ChipPlaceSystem::WhyNot(world, at.x, at.y, dir, &e.mapChip().GetData(), {},
                                              &e) == Refusal::None;
           });
}

// Whether the building comes into another house or to another town.
bool ChangesHands(const Entity& e, const Rect& to) {
    World& world = e.world();
    Rect from = e.mapChipRect().ToRect();
    const Entity* town = e.facility().belongTown;
    // Land is compared by the first cell of each rectangle, so a move within one plot gives equal
    // pointers. The town counts only if the building has one: from (10, 4) to (13, 4) TownUnder
    // gets the step (3, 0), and its answer is compared with belongTown.
    return LandSystem::GetLandHits(world, from.x, from.y) !=
               LandSystem::GetLandHits(world, to.x, to.y) ||
           (town && town != TownUnder(e, {to.x - from.x, to.y - from.y}));
}

void PickUp(const Load& load) {
    World& world = load.e.world();
    const auto& [e, from, to, _] = load;
    // If a bed leaves its house, people who sleep there stay in the house, and the staff of a tower
    // stay in their town. Monsters go with it.
    e.facility().moves = !ChangesHands(e, to) ||
                         std::ranges::all_of(e.facility().EnumerateAssignedStaffs(),
                                             [](const Entity* user) { return user->hasMonster(); });
    // `moves` can be true only while this event is sent, so its handlers can tell a move from a
    // demolition. A building without staff counts as one whose staff all go along, because all_of
    // is true for an empty list.
    world.Send(EventType::DestructMapChips, Entities{&e}, false);
    e.facility().moves = false;
    e.facility().belongTown = nullptr;  // handlers of its new place set the town
    for (Location at : CellUtil::GetRange(from, Direction::DOWN)) {
        Entity* ground = MapSystem::GetMapChip(world, at.x, at.y, false);
        CellSystem::RemoveChild(ground, &e);
        if (IsAlive(ground)) ground->RemoveMapChipRect();  // the one of the building site
    }
}

// Gives back the price of a door that no wall there can have.
void TakeBack(World& world, const Chip& door, Entity* town) {
    // Costs in another currency than CURRENCY_POINT are left out.
    for (const Cost& cost : ChipPlaceSystem::GetCosts(1, door))
        if (cost.Currency == AppData::CURRENCY_POINT)
            AppData::AddPoint(cost.PointType, cost.Value, town);
    InfoSystem::AddPopup(world, AppData::LT("<0>の代金が戻りました", AppData::LT(door.name)));
}

// The inner doors in the walls of a carpet go with it, into the same walls or into others that can
// have a door. One that is still there belongs to the carpet beside it, and replaces new walls.
void HangDoors(World& world, const std::vector<ChipPlaceSystem::Placing>& doors, Location step) {
    for (ChipPlaceSystem::Placing door : doors) {
        auto left =
            ChipPlaceSystem::DoorsOf(Deref(MapSystem::GetMapChip(world, door.xi, door.yi, false)));
        if (Contains(left, door.dir, &ChipPlaceSystem::Placing::dir)) {
            ChipPlaceSystem::PlaceChip(world, door);
            continue;
        }
        // The town is looked up while the door still has its old cell. After the step it would be
        // the one at the new place, and the refund would name the wrong town.
        Entity* town = world.system<TownSystem>().SearchTown(door.xi, door.yi);
        door.xi += step.x, door.yi += step.y;
        int turns = 0;
        // Up to four directions are tried, beginning with the old one: a door with direction 3
        // tries 3, 0, 1 and 2. If none fits, turns ends at 4 and the door is paid back.
        for (; turns < 4; turns++, door.dir = (door.dir + 1) % 4)
            if (ChipPlaceSystem::CheckPlace(world, door.xi, door.yi, door.dir, door.chip)) break;
        if (turns < 4)
            ChipPlaceSystem::PlaceChip(world, door);
        else
            TakeBack(world, *door.chip, town);
    }
}

void PutDown(const Load& load) {
    World& world = load.e.world();
    const MapComponent& map = world.map();
    const auto& [e, from, to, dir] = load;
    // The key must be taken before Shift changes the cell, because the CellChange events below
    // tell their handlers where the things came from.
    int oldKey = map.GetCellKey(e.cell().xi, e.cell().yi);
    Location step{to.x - from.x, to.y - from.y};
    Entities children = CellSystem::SearchAllChildren(&e);  // for instance its flame
    std::erase_if(children, &IsNullOrDestroyed);
    for (Entity* child : children) Shift(*child, step, map);
    Shift(e, step, map);
    e.mapChipRect().xi = to.x, e.mapChipRect().yi = to.y;
    if (e.hasDirection() && dir != -1) {
        e.direction().dir = dir;
        e.seb().SetLayer(dir);
    }
    for (Location at : CellUtil::GetRange(to, Direction::DOWN))
        CellSystem::AddChild(MapSystem::GetMapChip(map, at.x, at.y, false), &e);
    e.cell().parent = MapSystem::GetMapChip(map, to.x, to.y, false);
    e.RemoveModifyAnimation();
    e.AddModifyAnimation({.scaleY = 0, .maxFrame = 20});

    std::vector<Location> left = CellUtil::GetRange(from, Direction::DOWN);
    if (e.mapChip().GetData().type == Chip::TYPE_FLOOR)  // the walls of a carpet go with it
        for (Location at : left)
            WallPlaceSystem::JoinFloors(Deref(MapSystem::GetMapChip(map, at.x, at.y, false)));
    // The old cells are reported as cleared before the building is reported as placed.
    // PlaceMapChips also reaches ConstructionSystem, which pushes loose things out from under a
    // building. CellChange follows when cell, rectangle and parent already agree.
    world.Send(EventType::DestructedMapChips, List<Location>(left.begin(), left.end()));
    world.Send(EventType::PlaceMapChip, &e);
    world.Send(EventType::PlaceMapChips, Entities{&e});
    world.Send(EventType::CellChange, &e, oldKey);
    for (Entity* child : children) world.Send(EventType::CellChange, child, oldKey);
    FollowThings(world, from, step);
    TownSystem::CallStaff(e);
}

}  // namespace

void ChipReplaceSystem::SetSrcFacility(Entity* facility, int dir) {
    OnlyPoint(false);
    // A thing can consist of several pieces. The first one leads, even if another was tapped, and
    // PlaceChip finds the rest through Footprint::Pieces again.
    facility_ = IsAlive(facility) ? Footprint::Pieces(*facility).front() : nullptr;
    // The direction is the given one, else that of the building, else RIGHT. before_ keeps it as
    // the starting point for FacingFloor, and clearing isTurned_ lets the building turn by itself
    // again.
    dir_ = dir != -1                                       ? dir
           : IsAlive(facility) && facility->hasDirection() ? facility->direction().dir
                                                           : int(Direction::RIGHT);
    before_ = dir_;
    isTurned_ = false;
}

const Chip* ChipReplaceSystem::mapChipData() const {
    return IsAlive(facility_) ? &facility_->mapChip().GetData() : nullptr;
}

// Lists what has to be hidden so that the ghost can be seen. Where no ghost is drawn, the list is
// empty.
Entities ChipReplaceSystem::BehindGhost() const {
    if (!enabled() || !IsAlive(facility_) || !IsDrawn()) return {};
    Rect from = facility_->mapChipRect().ToRect(), to = GetDragRect();
    Entities hidden = ChipPlaceSystem::WallsInTheWay(world_, *mapChipData(), {to}, facility_);
    // Its old look would show through the new one.
    bool isTurned = facility_->hasDirection() && facility_->direction().dir != dir_;
    // The building hides only if its old and new cells overlap. A 2x2 one at (4, 4) vanishes for a
    // ghost at (5, 4), which shares column 5, but stays in sight for one at (6, 4). Unmoved and
    // unturned it looks like its ghost and stays too.
    if ((isTurned || from != to) && RectUtil::Overlap(from, to)) hidden.push_back(facility_);
    return hidden;
}

void ChipReplaceSystem::OnEnabled() {
    BaseCursorSystem::OnEnabled();
    OnlyPoint(true);
    choice_.Forget();
    frame_ = 0;
    // A building that was chosen beforehand may be put down with the first tap. The wait for a
    // double tap is needed only when a tap in this mode picked it up.
    carriedFor_ = kDoubleTap;
    if (IsAlive(facility_)) PointAtFacility();
}

// Then the ghost stands on the building. A touch on its upper half lies over the cells behind it.
void ChipReplaceSystem::PointAtFacility() {
    Rect area = facility_->mapChipRect().ToRect();
    // UnderCursor maps a cursor cell to the first cell of the ghost, so the loop looks for a cell
    // that leads back to the corner of the building. If none does, the cursor stays where it is.
    for (Location at : CellUtil::GetRange(area, Direction::DOWN))
        if (Footprint::UnderCursor(world_, *mapChipData(), at, dir_) == Location{area.x, area.y})
            return PointAt(at);
}

void ChipReplaceSystem::OnDisabled() {
    BaseCursorSystem::OnDisabled();
    facility_ = pointedAt_ = nullptr;
}

// An empty rectangle means that nothing is held or pointed at; Draw tells this by its width of 0.
Rect ChipReplaceSystem::GetDragRect() const {
    if (IsAlive(facility_)) return Footprint::Alone(*mapChipData(), end_, dir_);
    return IsAlive(pointedAt_) ? pointedAt_->mapChipRect().ToRect() : Rect{};
}

bool ChipReplaceSystem::CheckPlace(int xi, int yi) const {
    return IsAlive(facility_) && ChipPlaceSystem::WhyNot(world_, xi, yi, dir_, mapChipData(), {},
                                                         facility_) == Refusal::None;
}

int ChipReplaceSystem::GetRise() const { return IsAlive(facility_) ? RiseOf(*mapChipData()) : 0; }

bool ChipReplaceSystem::IsDrawn() const {
    return std::ranges::all_of(CellUtil::GetRange(GetDragRect(), Direction::DOWN),
                               [&](Location at) { return CheckPlace(at.x, at.y); });
}

bool ChipReplaceSystem::CanConfirm() const {
    return IsAlive(facility_) ? IsDrawn() : IsAlive(pointedAt_);
}

bool ChipReplaceSystem::IsSelected(const Vector2D<int>& point) const {
    if (IsAlive(facility_)) return BaseCursorSystem::IsSelected(point);
    return IsAlive(pointedAt_) && DestructSystem::ThingAt(world_, point) == pointedAt_;
}

bool ChipReplaceSystem::IsMovableShop(const Entity& e) {
    const Chip& chip = e.mapChip().GetData();
    return chip.Check(Chip::FLAG_REPLACE_ONLY) &&
           chip.facilityData().Check(FacilityData::FLAG_SPECIAL_FACILITY) &&
           !Data::areaData.First([&](const AreaData& area) {
               // One unexplored area that names this chip is enough to hold the shop back. A chip
               // that no area names passes.
               return area.secretChipId == chip.id &&
                      e.world().system<AreaSystem>().GetAreaState(area) != AreaData::STATE_EXPLORED;
           });
}

// Other things only if the player has placed them, but nothing whose removal would leave a part of
// a town without land.
bool ChipReplaceSystem::CanMove(const Entity& e) {
    if (!e.hasFacility() || !e.hasMapChipRect() || e.hasConstruction()) return false;
    if (IsMovableShop(e)) return true;
    const Chip& chip = e.mapChip().GetData();
    return chip.layer != Chip::LAYER_BOTTOM && chip.Check(Chip::FLAG_PLACABLE) &&
           !chip.Check(Chip::FLAG_NO_DESTRUCT) && !DestructSystem::HoldsTown(e);
}

// `e` is what the player sees there, or null.
std::string ChipReplaceSystem::WhyItStays(const Entity* e) const {
    Location at = e ? At(*e) : cursorLocation();
    // The order of the answers matters: a site is reported as unfinished even on house land, and
    // an entrance gets the advice to remove it rather than the remark about land.
    if (e && e->hasConstruction()) return AppData::LT("建設が終わってからにしてください");
    int type = e ? e->mapChip().GetData().type : -1;
    if (type == Chip::TYPE_ENTRANCE || type == Chip::TYPE_BARRIER_ENTRANCE ||
        type == Chip::TYPE_BARRIER)
        return AppData::LT("撤去して付け直してください");
    if (LandSystem::GetLandHits(world_, at.x, at.y) && type != Chip::TYPE_FURNITURE)
        return AppData::LT("土地は動かせません");
    if (!e || !e->hasFacility()) return "";
    const Chip& chip = e->mapChip().GetData();
    if (chip.layer == Chip::LAYER_BOTTOM && chip.Check(Chip::FLAG_PLACABLE))  // a store or a field
        return AppData::LT("地面なので、別に建てよう");
    return AppData::LT("これは動かせません");  // for instance a tower whose land is in use
}

void ChipReplaceSystem::Update(int) {
    frame_ = (frame_ + 1) % INT32_MAX;
    FollowCursor();
    world_.system<TownSystem>().SelectCurrentTown(GameForm::GetCursor());
    Canvas& canvas = Canvas::GetInstance();
    bool select = canvas.CheckKeyPulse(KEY_SELECT);
    if (!IsAlive(facility_)) {
        Entity* seen = choice_.Look(world_);
        if (!IsAlive(seen)) seen = nullptr;
        pointedAt_ = seen && CanMove(*seen) ? seen : nullptr;
        if (select && pointedAt_) {
            SetSrcFacility(pointedAt_);
            carriedFor_ = 0;
            PointAtFacility();
        }
        whyNot_ = pointedAt_ ? "" : WhyItStays(seen);
        if (select && seen && !pointedAt_ && DestructSystem::HoldsTown(*seen))
            AppData::ExecEvent(EVENT_CAN_NOT_DESTRUCT);
        else if (select && !whyNot_.empty())
            Toast::Add(whyNot_);
        if (!IsAlive(facility_)) return;
        // The tap that picked the building up is used up here, or it would also count as a tap to
        // put it down.
        select = false;
    }
    Location to = Footprint::UnderCursor(world_, *mapChipData(), cursorLocation(), dir_);
    // exchange runs first and so stores the new end_ whatever the other conditions say. The
    // building turns by itself only when the ghost reaches another cell, away from the old place,
    // and the player has not turned it.
    if (std::exchange(end_, to) != to && to != At(*facility_) && !isTurned_)
        dir_ = ChipPlaceSystem::FacingFloor(world_, *mapChipData(), to, before_, facility_);
    // After a pick-up the count goes from 0 to 1 in the same update and reaches 8 seven updates
    // later; until then a tap does not put the building down.
    carriedFor_ = std::min(carriedFor_ + 1, kDoubleTap);
    if (select && carriedFor_ == kDoubleTap) {
        Carry();
    } else if (canvas.CheckKeyPulse(KEY_USER1)) {
        dir_ = ChipPlaceSystem::NextDirection(*mapChipData(), dir_);
        // From now on moving the ghost keeps this direction, until SetSrcFacility runs again.
        isTurned_ = true;
        world_.system<MapChipColorSystem>().JudgeAgain();
    }
    Hide(BehindGhost());
}

void ChipReplaceSystem::Carry() {
    // Asked here for the message. PlaceChip asks again for callers that do not come through Carry,
    // and refuses in silence.
    if (EndsStudy()) return Toast::Add("研究中は撤去できません");
    if (!PlaceChip()) return;
    AppData::PlaySe(AppData::RESSOUND_SND_SE_SECCHI);
    Deref(AppData::Get().frmGame_.get()).ChangeState(GameForm::STATE_MAIN);
}

bool ChipReplaceSystem::EndsStudy() const {
    return world_.system<ResearchSystem>().IsRunningResearch(*facility_) &&
           ChangesHands(*facility_, GetDragRect());
}

bool ChipReplaceSystem::PlaceChip() {
    if (!IsAlive(facility_) || EndsStudy()) return false;
    Rect to = GetDragRect(), from = facility_->mapChipRect().ToRect();
    std::vector<Load> loads;
    for (Entity* e : Footprint::Pieces(*facility_)) {
        Rect area = e->mapChipRect().ToRect();
        // The other pieces keep their distance to the held one. If that goes from (10, 10) to (14,
        // 9), a piece at (12, 10) lands at (16, 9).
        Rect there{area.x + to.x - from.x, area.y + to.y - from.y, area.width, area.height};
        bool held = e == facility_;
        loads.push_back({*e, area, held ? to : there, held ? dir_ : -1});
    }
    // This is the last point at which the move can be refused; from here on the map changes.
    if (!std::ranges::all_of(loads, HasRoom)) return false;
    std::vector<ChipPlaceSystem::Placing> doors, doorsThere;
    // The doors of a carpet must be read while it still lies there, before PickUp.
    bool isCarpet = mapChipData()->type == Chip::TYPE_FLOOR;
    if (isCarpet)
        doors =
            ChipPlaceSystem::DoorsOf(Deref(MapSystem::GetMapChip(world_, from.x, from.y, false)));
    // All pieces are lifted before one is set down, because the new cells of one may be old cells
    // of another.
    for (const Load& load : loads) PickUp(load);
    if (isCarpet)
        doorsThere = ChipPlaceSystem::RollUpCarpets(
            Deref(MapSystem::GetMapChip(world_, to.x, to.y, false)), true);
    // What stands on the new cells is destroyed before PutDown; afterwards the building itself
    // would be among the children.
    for (const Load& load : loads)
        if (const Chip& chip = load.e.mapChip().GetData();
            chip.type == Chip::TYPE_BUILDING && !chip.Check(Chip::FLAG_WATER_ONLY))
            for (Location at : CellUtil::GetRange(load.to, Direction::DOWN))
                MapSystem::DestroyChildren(world_, at.x, at.y);
    for (const Load& load : loads) PutDown(load);
    // The doors found at the new place stay at their cells, hence the empty step; those of the
    // moved carpet travel as far as it did.
    HangDoors(world_, doorsThere, {});
    HangDoors(world_, doors, {to.x - from.x, to.y - from.y});
    return true;
}

void ChipReplaceSystem::Draw(Graphics& g) {
    Rect area = GetDragRect();
    if (area.width == 0) area = {cursorLocation().x, cursorLocation().y, 1, 1};
    auto [x, y] = ButtonPoint(world_, area, GetRise());
    if (!IsAlive(facility_)) {
        std::string text = AppData::LT("何を移動しますか？");
        if (onlyPoints()) return DrawAssistPopup(g, frame_, text);  // nothing was chosen yet
        DrawButtons(g, x, y, IsAlive(pointedAt_));
        if (IsAlive(pointedAt_))
            text += "<br>" + AppData::LT(pointedAt_->mapChip().GetData().name);
        else if (!whyNot_.empty())
            text += "<br>" + whyNot_;
        return DrawAssistPopup(g, frame_, text);
    }
    const Chip& chip = *mapChipData();
    Refusal why = Refusal::None;
    Location refused;
    // Once a cell is refused the rest are skipped, so why and refused belong to the same cell, the
    // first bad one. If all are free, refused is the last cell and is not used.
    for (Location at : CellUtil::GetRange(area, Direction::DOWN))
        if (why == Refusal::None)
            why = ChipPlaceSystem::WhyNot(world_, at.x, at.y, dir_, &chip, {}, facility_),
            refused = at;
    DrawButtons(g, x, y, why == Refusal::None, chip.rotation != Chip::ROTATION_NONE);
    // There is room for one note: a refusal wins over the warning about the sleeper, and that over
    // the remark about the house. The notes about the town and about where to build fill in only
    // if it is still empty.
    std::string note, sleeper = DestructSystem::SleeperIn(facility_);
    if (why != Refusal::None)
        note = ChipPlaceSystem::Explain(world_, why, refused);
    else if (!sleeper.empty() && ChangesHands(*facility_, area))  // who stays behind
        note = ChipPlaceSystem::AsWarning(
            AppData::LT("<0>さんの<1>もなくなります", sleeper, AppData::LT(chip.name)));
    else
        note = ChipPlaceSystem::ExplainHouse(world_, end_, chip, facility_);
    Rect from = facility_->mapChipRect().ToRect();
    const Entity *home = facility_->facility().belongTown,
                 *next = TownUnder(*facility_, {area.x - from.x, area.y - from.y});
    if (note.empty() && home && next && next != home)  // its level and its staff may not go with it
        note = ChipPlaceSystem::AsWarning(AppData::LT("<0>の建物になります", next->town().name));
    if (note.empty() && chip.facilityData().Check(FacilityData::FLAG_EVOLUTION_ONLY))
        note = AppData::LT("どこへ移しますか");  // its own text tells over what it is built
    ChipPlaceSystem::DrawPopup(g, world_, end_.x, end_.y, chip, frame_, false, note);
}

void ChipReplaceSystem::DrawDynamic(Graphics& g) {
    std::vector<Location> cells = CellUtil::GetRange(GetDragRect(), Direction::DOWN);
    if (!IsAlive(facility_)) {
        if (!onlyPoints()) DrawPick(g, world_, cells, frame_);
        return;
    }
    DrawArea(g, world_, ChipPlaceSystem::NewLand(*mapChipData(), GetDragRect()));
    bool fits = true;
    for (Location at : cells) {
        // The loop does not end early: each cell gets its own mark, so the player sees which ones
        // are in the way.
        bool free = CheckPlace(at.x, at.y);
        fits &= free;
        Pos p = GroundPoint(world_, at);
        DrawMark(g, p.x, p.y, free ? CellMark::Free : CellMark::Blocked);
    }
    // The ghost needs all cells free, the same condition as in IsDrawn, on which BehindGhost
    // relies to hide what the ghost covers.
    if (!fits) return;
    DrawGhost(g, world_, *mapChipData(), GetDragRect(), dir_);
    DrawCarpetWalls(g, world_, *mapChipData(), {GetDragRect()}, facility_);
}

}  // namespace game
