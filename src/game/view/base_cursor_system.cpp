#include "game/view/base_cursor_system.h"

#include <algorithm>
#include <cstdlib>
#include <functional>
#include <utility>

#include "base/cell_util.h"
#include "base/deref.h"
#include "game/common/app_data.h"
#include "game/common/save_keys.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/sight.h"
#include "game/program/game_form.h"
#include "game/town/land_system.h"
#include "game/town/town_system.h"
#include "game/view/cursor_render_system.h"
#include "game/view/projection.h"
#include "game/view/touched_building.h"

namespace game {

void BaseCursorSystem::Init(World&) { FollowCursor(); }

void BaseCursorSystem::OnEnabled() {
    BasePauseSystem::OnEnabled();
    isPointed_ = false;
    if (auto* cursor = world_.findSystem<CursorRenderSystem>())
        cursor->StopCatch();  // the selection would stay at the person whom the view follows
    world_.AddEventHandler<&BaseCursorSystem::OnCursorCellChange>(EventType::CursorCellChange,
                                                                  this);
    world_.AddEventHandler<&BaseCursorSystem::OnCameraTouch>(EventType::CameraTouchDown, this);
    world_.AddEventHandler<&BaseCursorSystem::OnCameraClick>(EventType::CameraTouchClick, this);
    FollowCursor();
}

void BaseCursorSystem::OnDisabled() {
    BasePauseSystem::OnDisabled();
    Hide({});
    world_.RemoveEventHandler<&BaseCursorSystem::OnCursorCellChange>(EventType::CursorCellChange,
                                                                     this);
    world_.RemoveEventHandler<&BaseCursorSystem::OnCameraTouch>(EventType::CameraTouchDown, this);
    world_.RemoveEventHandler<&BaseCursorSystem::OnCameraClick>(EventType::CameraTouchClick, this);
    const auto& town = AppData::Get().frmGame_;
    if (auto flight = std::exchange(flight_, {}); flight && town && town->GetMiddle() == flight->to)
        town->SetCursor(flight->from.x, flight->from.y);
}

void BaseCursorSystem::OnCursorCellChange(const Location&, const Location& to) {
    cursorLocation_ = to;
    const auto& town = AppData::Get().frmGame_;
    if (town && town->touchBuildDrag_) isPointed_ = true;
}

void BaseCursorSystem::FollowCursor() {
    if (world_.findMap()) cursorLocation_ = TouchedCell(world_, GameForm::GetCursor());
    if (Canvas::GetInstance().CheckKeyState(KEY_UP | KEY_DOWN | KEY_LEFT | KEY_RIGHT))
        onlyPoints_ = false;  // the player has pointed at something with the keys
}

void BaseCursorSystem::PointAt(Location cell) {
    const MapComponent& map = world_.map();
    if (const auto& town = AppData::Get().frmGame_)
        town->PointAt(Coordinate::CellLocationToIsometric(cell.x, cell.y, map.stepX, map.stepZ));
    FollowCursor();
}

void BaseCursorSystem::Hide(Entities behindGhost) {
    if (behindGhost == std::exchange(behindGhost_, behindGhost)) return;
    if (const auto& town = AppData::Get().frmGame_) town->UpdateStaticRender();
}

void BaseCursorSystem::StayHere() {
    flight_.reset();
    isPointed_ = false;
    if (const auto& town = AppData::Get().frmGame_) built_ = {cursorLocation_, town->GetMiddle()};
}

const Entity* BaseCursorSystem::HouseInFocus() const {
    auto houseAt = [&](Location at) { return LandSystem::GetLandHits(world_, at.x, at.y); };
    const Pos middle = Deref(AppData::Get().frmGame_.get()).GetMiddle();
    const Entity* last = built_ && built_->middle == middle ? houseAt(built_->cell) : nullptr;
    return last ? last : houseAt(cursorLocation_);
}

void BaseCursorSystem::StartWhereItFits() {
    const GameForm& town = Deref(AppData::Get().frmGame_.get());
    Pos from = town.GetMiddle();
    FindStart();
    flight_ = {from, town.GetMiddle()};
}

void BaseCursorSystem::FindStart() {
    FollowCursor();  // the view may have moved
    if (auto floor = FloorThatWaits()) return PointAt(*floor);
    if (GoWhereItFits()) return ShowWhole();
    // The player has looked at distant land, for instance after sending an explorer there.
    const Entity* payer = world_.system<TownSystem>().currentTown();
    if (!IsAlive(payer) || !IsAlive(payer->town().townhall)) return;
    GameForm& town = Deref(AppData::Get().frmGame_.get());
    Pos before = GameForm::GetCursor();
    town.LookAt(At(*payer->town().townhall));
    FollowCursor();
    if (GoWhereItFits()) return ShowWhole();
    town.SetCursor(before.x, before.y);
    FollowCursor();
    if (GoWhereItFits(true)) ShowWhole();
}

// Moves the view if the marked cells begin or end beyond its sides.
void BaseCursorSystem::ShowWhole() {
    GameForm& town = Deref(AppData::Get().frmGame_.get());
    const MapComponent& map = world_.map();
    const Rect block = GetDragRect();
    auto xOf = [&](int xi, int yi) {
        return Coordinate::CellLocationToIsometric(xi, yi, map.stepX, map.stepZ).x - town.camX_;
    };
    int cut = std::min(xOf(block.x, block.Bottom()), 0) +
              std::max(xOf(block.Right(), block.y) - town.GetGameWidth(), 0);
    if (cut == 0) return;
    const Pos cursor = GameForm::GetCursor();
    town.SetCameraPosition(town.camX_ + cut, town.camY_);
    town.PointAt(cursor);
    FollowCursor();
}

bool BaseCursorSystem::GoWhereItFits(bool anyTown) {
    auto fits = [&](Location cell) {
        cursorLocation_ = cell;  // for GetDragRect
        return Fits(cell) && !IsBehindRoof(world_, GetDragRect()) &&
               !IsBehindTownhall(world_, GetDragRect());
    };
    auto fitsWell = [&](Location cell) { return fits(cell) && IsGoodPlace(); };
    auto isGood = [&](Location cell) { return Fits(cell) && IsGoodPlace(); };  // also behind a roof
    auto houseAt = [&](Location at) { return LandSystem::GetLandHits(world_, at.x, at.y); };
    const Entity* house = StaysInView() ? HouseInFocus() : nullptr;
    if ((!house || house == houseAt(cursorLocation_)) && fitsWell(cursorLocation_)) return true;
    GameForm& town = Deref(AppData::Get().frmGame_.get());
    const MapComponent& map = world_.map();
    Pos cursor = GameForm::GetCursor();
    const Rect clear = town.GetClearLand();
    // Above this line the roof, or the signs of a plot, would be covered.
    const int signs = clear.y + town.OnLand(26) + GetRise();
    const Rect view{town.camX_, town.camY_, town.GetGameWidth(), town.GetGameHeight()};
    const bool stays = StaysInView();
    struct Place {
        bool isSeen, hidesSigns, isBeyond;  // … the edge of the view, not only below a button
        int distance;
        Location cell;
        Pos point;
    };
    std::vector<Place> places;
    const auto& towns = world_.system<TownSystem>();
    int reach = (town.GetGameWidth() + town.GetGameHeight()) / map.stepX;
    for (Location cell : CellUtil::GetRange(cursorLocation_.x - reach, cursorLocation_.y - reach,
                                            2 * reach, 2 * reach, Direction::DOWN)) {
        Pos point = Coordinate::CellLocationToIsometric(cell.x, cell.y, map.stepX, map.stepZ);
        bool isSeen = clear.Contains(point.x, point.y);
        if (anyTown ? !isSeen : towns.SearchTownNear(cell) != towns.currentTown()) continue;
        places.push_back(
            {isSeen, isSeen && point.y < signs, stays && !view.Contains(point.x, point.y),
             std::abs(point.x - cursor.x) + 2 * std::abs(point.y - cursor.y), cell, point});
    }
    // A building whose roof would be covered stands better outside of the view, which then moves.
    std::ranges::stable_sort(places, {}, [isHigh = GetRise() > 0](const Place& place) {
        return std::tuple(place.hidesSigns && isHigh, !place.isSeen, place.isBeyond,
                          place.hidesSigns, place.distance);
    });
    auto isInHouse = [&](const Place& at) { return house && houseAt(at.cell) == house; };
    const std::function<bool(const Place&)> wishes[] = {
        // The best places come first.
        [&](const Place& at) { return isInHouse(at) && fitsWell(at.cell); },
        [&](const Place& at) { return isInHouse(at) && isGood(at.cell); },
        // … the last cell of a house, inside its door
        [&](const Place& at) { return isInHouse(at) && Fits(at.cell) && IsOfUse(); },
        // … in another house, or on open ground
        [&](const Place& at) { return (at.isSeen || !stays) && fitsWell(at.cell); },
        [&](const Place& at) { return stays && at.isSeen && isGood(at.cell); },
        [&](const Place& at) { return stays && at.isSeen && fits(at.cell) && IsOfUse(); },
        // … in the house that the player looks at. The bar says if it has such a thing already.
        [&](const Place& at) { return isInHouse(at) && fits(at.cell); },
        // … out of sight
        [&](const Place& at) { return fitsWell(at.cell); },
        [&](const Place& at) { return isGood(at.cell); },
        [&](const Place& at) { return fits(at.cell); },
        [&](const Place& at) { return Fits(at.cell); },
    };
    auto place = places.end();
    for (const auto& wish : wishes)
        if (place == places.end()) place = std::ranges::find_if(places, wish);
    if (place == places.end()) return FollowCursor(), false;
    if (place->isSeen)
        town.PointAt(place->point);
    else
        town.SetCursor(place->point.x, place->point.y);  // this moves the view, too
    FollowCursor();
    return true;
}

bool BaseCursorSystem::IsSelected(const Vector2D<int>& point) const {
    Location cell = TouchedCell(world_, point);
    return GetDragRect().Contains(cell.x, cell.y);
}

// A building can be pulled at its roof, too.
void BaseCursorSystem::OnCameraTouch(const Vector2D<int>& point) {
    constexpr int kStep = 4;
    int below = 0, rise = IsDrawn() ? GetRise() : 0;
    while (below <= rise && !IsSelected({point.x, point.y + below})) below += kStep;
    if (below > rise) return;
    GameForm& town = Deref(AppData::Get().frmGame_.get());
    town.touchBuildDrag_ = true;
    town.touchBuildBelow_ = below;
    town.touchDragCamera_ = false;
}

void BaseCursorSystem::OnCameraClick(const Vector2D<int>& point) {
    if (!std::exchange(onlyPoints_, false) && Confirms(point)) return;
    isPointed_ = true;
    Deref(AppData::Get().frmGame_.get()).touchBuildDrag_ = false;  // the tap does not choose
    AppData::Saved(AppData::SAVEI_CURSOR_X) = point.x;
    AppData::Saved(AppData::SAVEI_CURSOR_Y) = point.y;
}

}  // namespace game
