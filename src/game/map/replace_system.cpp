/*
 * Swaps two buildings, or moves one onto free ground, by picking two cells. Update keeps the first
 * cell and the chosen direction, and the second pick passes both to ReplaceChip, which looks up
 * the buildings and decides between swap and move. Both ways go through Carry, which lends the
 * building to ChipReplaceSystem for one placement, and end with Announce. The drawing methods show
 * the state that Update left.
 */
#include "game/map/replace_system.h"

#include "base/cell_util.h"
#include "game/common/app_data.h"
#include "game/common/form_manager.h"
#include "game/common/sound.h"
#include "game/data/data.h"
#include "game/data/map_chip_data.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_chip_rect_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"
#include "game/map/chip_place_system.h"
#include "game/map/chip_replace_system.h"
#include "game/map/construction_system.h"
#include "game/map/map_system.h"
#include "game/town/town_system.h"
#include "game/view/assistant.h"
#include "game/view/cell_marks.h"
#include "game/view/chip_place_drawing.h"
#include "game/view/toast.h"

namespace game {
namespace {

// Anything that cannot be carried gives null, which callers treat like free ground. That includes
// a building site and whatever lies on the bottom layer.
Entity* BuildingAt(World& world, Location at) {
    Entity* e = MapSystem::GetMapChip(world, at.x, at.y, true);
    bool carried = IsAlive(e) && e->hasFacility() && e->hasMapChipRect() && !e->hasConstruction() &&
                   e->mapChip().GetData().layer != MapChipData::LAYER_BOTTOM;
    return carried ? e : nullptr;
}

int DirectionOf(const Entity& building) {
    return building.hasDirection() ? building.direction().dir : 0;
}

}  // namespace

bool ReplaceSystem::CheckPlace(World& world, Location at) {
    const Entity* e = MapSystem::GetMapChip(world, at.x, at.y, true);
    return IsAlive(e) && e->hasMapChip() &&
           e->mapChip().GetData().category != MapChipData::CATEGORY_WATER;
}

bool ReplaceSystem::Carry(Entity& e, Location to, int dir) {
    auto& hand = world_.system<ChipReplaceSystem>();
    // The source is cleared after a failure, too, so the other system never keeps a building in
    // hand between two calls.
    hand.SetSrcFacility(&e, dir);
    bool moved = hand.PlaceChip(to);
    hand.SetSrcFacility(nullptr);
    return moved;
}

// Meanwhile the first building waits on a free place.
bool ReplaceSystem::ReplaceChip(Entity& first, Entity& second, int dir) {
    // Directions and rectangles are noted before the first move, because carrying changes them and
    // the way back needs the old values. Here -1 means that there is nothing to turn back.
    auto facing = [](const Entity& e) { return e.hasDirection() ? e.direction().dir : -1; };
    int firstDir = facing(first), secondDir = facing(second);
    Rect a = first.mapChipRect().ToRect(), b = second.mapChipRect().ToRect();
    // Only equal footprints can be swapped: 2 by 3 against 3 by 2 is refused. Nothing has moved
    // yet.
    if (&first == &second || a.width != b.width || a.height != b.height) return false;
    for (Location spot : world_.system<TownSystem>().EnumerateLocationsOfTownTerritory()) {
        // Two areas of equal size overlap if they are closer than that size on both axes. With
        // width 2 and a.x = 5, the columns 4 to 6 are too close. The waiting place must leave the
        // old one free for the second building.
        bool overlaps = std::abs(spot.x - a.x) < a.width && std::abs(spot.y - a.y) < a.height;
        if (overlaps || !Carry(first, spot, dir)) continue;
        if (Carry(second, {a.x, a.y}, dir) && Carry(first, {b.x, b.y}, dir)) {
            Announce({{a.x, a.y}, {b.x, b.y}});
            return true;
        }
        // The second building goes back first, because it may stand where the first one belongs.
        // Both get their old directions again.
        Carry(second, {b.x, b.y}, secondDir);
        Carry(first, {a.x, a.y}, firstDir);
        return false;
    }
    return false;
}

bool ReplaceSystem::ReplaceChip(Location first, Location second, int dir) {
    Entity *a = BuildingAt(world_, first), *b = BuildingAt(world_, second);
    if (a && b) return ReplaceChip(*a, *b, dir);
    if (!a && !b) return false;
    Entity& building = a ? *a : *b;
    Rect left = building.mapChipRect().ToRect();
    // The building's own end is its upper left corner, whichever of its cells was picked; the
    // other end is the picked cell.
    Location from{left.x, left.y}, to = a ? second : first;
    if (!Carry(building, to, dir)) return false;
    std::vector<Location> bare = CellUtil::GetRange(left, Direction::DOWN);
    // After a short move the building still covers part of its old place. A 2 by 2 building that
    // moves one cell to the right leaves only the two cells of its left column.
    std::erase_if(bare, [&](Location at) {
        return MapSystem::GetMapChip(world_, at.x, at.y, true) == &building;
    });
    // The cells left behind get the default chip in one finished placement. The test is needed
    // because the first bare cell serves as the anchor.
    if (!bare.empty())
        ChipPlaceSystem::PlaceChip(
            world_, {.xi = bare[0].x,
                     .yi = bare[0].y,
                     .chip = &Data::mapChipData.Get(ConstructionSystem::GetDefualtChipId()),
                     .range = bare,
                     .constructEnd = true,
                     .animation = true,
                     .force = true});
    Announce({from, to});
    return true;
}

void ReplaceSystem::Announce(const std::vector<Location>& corners) {
    // The chips are looked up after the move, so each event carries what stands there now.
    for (Location at : corners)
        world_.Send(EventType::ReplaceMapChips,
                    Entities{MapSystem::GetMapChip(world_, at.x, at.y, true)});
}

// ---- The mode

void ReplaceSystem::OnEnabled() {
    BaseCursorSystem::OnEnabled();
    // The request is used up here, so it starts the mode just once.
    isAsked = false;
    state_ = STATE_FIRST_SELECT;
    dir_ = -1;
    frame_ = 0;
}

Rect ReplaceSystem::GetDragRect() const {
    Location at = cursorLocation();
    const Entity* building = BuildingAt(world_, at);
    return building ? building->mapChipRect().ToRect() : Rect{at.x, at.y, 1, 1};
}

void ReplaceSystem::Update(int) {
    // The remainder keeps the counter below INT32_MAX, so adding 1 cannot overflow.
    frame_ = (frame_ + 1) % INT32_MAX;
    FollowCursor();
    Canvas& canvas = Canvas::GetInstance();
    // Looked up anew each time: if the building has gone since the first pick, this is null and
    // the key for turning does nothing.
    const Entity* building = BuildingAt(world_, first_);
    if (canvas.CheckKeyPulse(KEY_SELECT) && CheckPlace(world_, cursorLocation())) {
        if (state_ == STATE_FIRST_SELECT) {
            first_ = cursorLocation();
            state_ = STATE_SECOND_SELECT;
            return;
        }
        if (ReplaceChip(first_, cursorLocation(), dir_))
            AppData::PlaySe(AppData::RESSOUND_SND_SE_SECCHI);
        else
            Toast::Add("入れ替えられません");
        // Success and failure both lead back to the first pick, and a chosen direction does not
        // carry over to the next pair.
        state_ = STATE_FIRST_SELECT;
        dir_ = -1;
    } else if (state_ == STATE_SECOND_SELECT && building && canvas.CheckKeyPulse(KEY_USER1)) {
        // The first turn starts from the building's present direction, later ones from the
        // direction chosen so far.
        dir_ = ChipPlaceSystem::NextDirection(building->mapChip().GetData(),
                                              dir_ == -1 ? DirectionOf(*building) : dir_);
    }
}

void ReplaceSystem::Draw(Graphics& g) {
    Rect area = GetDragRect();
    auto [x, y] = ButtonPoint(world_, area);
    const Entity* first = state_ == STATE_SECOND_SELECT ? BuildingAt(world_, first_) : nullptr;
    bool turns = first && first->mapChip().GetData().rotation != MapChipData::ROTATION_NONE;
    DrawButtons(g, x, y, CheckPlace(world_, cursorLocation()), turns);
    DrawAssistPopup(
        g, frame_,
        state_ == STATE_FIRST_SELECT ? "何を入れ替えますか？" : "どこと入れ替えますか？");
}

void ReplaceSystem::DrawDynamic(Graphics& g) {
    if (state_ == STATE_SECOND_SELECT) {
        const Entity* building = BuildingAt(world_, first_);
        Rect area = building ? building->mapChipRect().ToRect() : Rect{first_.x, first_.y, 1, 1};
        DrawPick(g, world_, CellUtil::GetRange(area, Direction::DOWN), frame_);
        // The ghost stands at the corner of the selection under the cursor but keeps the size of
        // the first building.
        Rect there = GetDragRect();
        if (building)
            DrawGhost(g, world_, building->mapChip().GetData(),
                      {there.x, there.y, area.width, area.height},
                      dir_ == -1 ? DirectionOf(*building) : dir_);
    }
    for (Location at : CellUtil::GetRange(GetDragRect(), Direction::DOWN)) {
        Pos p = ViewPoint(world_, at);
        // The mark tells only whether a cell can be picked, not whether the swap will succeed.
        DrawMark(g, p.x, p.y, CheckPlace(world_, at) ? CellMark::Free : CellMark::Blocked);
    }
}

}  // namespace game
