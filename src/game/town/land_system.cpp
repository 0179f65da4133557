/*
 * Finds plots by cell, id, town or house, answers questions about one plot, and turns touches on
 * the map into a selected plot, a menu button and dialogs. Searches walk the world's set of land
 * entities anew on each call, so there is no index to keep in step. A touch runs through
 * EnterLand, which sets the current and the last selected plot, and then OfferMenu, which may
 * create the button. A press on that button comes back as a ButtonTouch event and acts on the last
 * selected plot. Removal goes through DestroyLand, on which VacateLand and CallOffHouse build.
 */
#include "game/town/land_system.h"

#include <algorithm>

#include "app/touch.h"
#include "base/cell_util.h"
#include "base/deref.h"
#include "base/list_util.h"
#include "base/numbers.h"
#include "game/common/app_data.h"
#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/house_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/material_data.h"
#include "game/economy/holdings.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/garbage_component.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"
#include "game/map/chip_place_system.h"
#include "game/map/destruct_system.h"
#include "game/map/land_place_system.h"
#include "game/map/map_system.h"
#include "game/program/game_form.h"
#include "game/screens/open.h"
#include "game/screens/people/open.h"
#include "game/screens/sub_form.h"
#include "game/town/land_removal.h"
#include "game/town/town_system.h"
#include "game/view/button_ids.h"
#include "game/view/button_system.h"
#include "game/view/cursor_render_system.h"
#include "game/view/effect_factories.h"
#include "game/view/land_boards.h"
#include "game/view/projection.h"
#include "game/view/sprites.h"
#include "game/view/toast.h"
#include "game/view/touch_kind.h"
#include "game/view/touched_building.h"
#include "language/language.h"

// Plots, questions about them, and what a touch on them does. Events on plots: house_life.cpp
namespace game {

using Chip = MapChipData;

namespace {

// The result is a list of its own with pointers in the order of the subset, so a caller can
// destroy plots while it walks the list without disturbing the subset's iteration.
template <class Fits>
Entities LandsWhere(World& world, Fits fits) {
    Entities found;
    for (Entity& land : world.GetSubSet(ComponentType::Land))
        if (fits(land.land())) found.push_back(&land);
    return found;
}

// The cell (xi, yi) alone decides which town a plot belongs to, even if other cells of it lie
// elsewhere. A null town matches no plot, so searches for a null town come back empty.
bool IsIn(const LandComponent& plot, const Entity* town) {
    return town && town->world().system<TownSystem>().SearchTown(plot.xi, plot.yi) == town;
}

// Stricter than IsIn: each cell of the plot must be territory, and the first one outside ends the
// test. Right() and Bottom() are exclusive, so a plot at x = 4 with width 3 tests 4, 5 and 6. It
// does not ask which town a cell belongs to.
bool IsInTown(const Entity& land) {
    const auto& towns = land.world().system<TownSystem>();
    Rect plot = land.land().ToRect();
    for (int y = plot.y; y < plot.Bottom(); y++)
        for (int x = plot.x; x < plot.Right(); x++)
            if (!towns.IsTownTerritory(x, y)) return false;
    return true;
}

}  // namespace

// The furniture lists are rebuilt here from the chips that stand on the map, and whatever they
// held before is dropped. The three entity pointers start as null, so no selection or button
// outlives a change of world.
void LandSystem::Init(World& world) {
    subset_ = &world.GetSubSet(ComponentType::Land);
    currentLand_ = lastSelectLand_ = infoButton_ = nullptr;
    for (Entity& land : *subset_) {
        Entities& furnitures = land.land().furnitures;
        furnitures.clear();
        // A piece that is returned for more than one cell must enter the list once only, because
        // CheckFurniturePlacementNum counts the entries against the limit of the house.
        for (Location at : CellUtil::GetRange(land.land().ToRect(), Direction::DOWN)) {
            Entity* chip = MapSystem::GetMapChipBuild(world.map(), at.x, at.y);
            if (IsAlive(chip) && chip->hasMapChip() &&
                chip->mapChip().GetData().type == Chip::TYPE_FURNITURE)
                AddIfNotContains(furnitures, chip);
        }
    }
    // CameraTouchDown also comes for fingers that press a button above the plot.
    world.AddEventHandler<&LandSystem::OnCameraTouch>(EventType::CameraTouchClick, this);
    world.AddEventHandler<&LandSystem::OnCameraDrag>(EventType::CameraTouchDrag, this);
    world.AddEventHandler<&LandSystem::OnPlaceMapChips>(EventType::PlaceMapChips, this);
    world.AddEventHandler<&LandSystem::OnDestructMapChips>(EventType::DestructMapChips, this);
    world.AddEventHandler<&LandSystem::OnChangeMapChip>(EventType::ChangeMapChip, this);
    world.AddEventHandler<&LandSystem::OnButtonTouch>(EventType::ButtonTouch, this);
    world.AddEventHandler<&LandSystem::OnHumanDied>(EventType::HumanDied, this);
    world.AddEventHandler<&LandSystem::OnChangeMonth>(EventType::ChangeMonth, this);
}

void LandSystem::DrawDynamic(Graphics& g) { DrawLandBoards(g, world_); }

// ---- Plots

int LandSystem::landsCount() const { return world().GetSubSet(ComponentType::Land).count(); }

// The first plot in the subset that contains the cell wins; the search relies on plots not
// overlapping.
Entity* LandSystem::GetLandHits(World& world, int xi, int yi) {
    for (Entity& land : world.GetSubSet(ComponentType::Land))
        if (land.land().ToRect().Contains(xi, yi)) return &land;
    return nullptr;
}
Entity* LandSystem::GetLandHits(World& world, const CellComponent& cell) {
    return GetLandHits(world, cell.xi, cell.yi);
}
Entity* LandSystem::SearchLand(int xi, int yi) const { return GetLandHits(world(), xi, yi); }

Entity* LandSystem::SearchLand(int id) const {
    for (Entity& land : world().GetSubSet(ComponentType::Land))
        if (land.land().id == id) return &land;
    return nullptr;
}

Entity* LandSystem::FindTown(const Entity& land) {
    return land.world().system<TownSystem>().SearchTown(land.land().xi, land.land().yi);
}

// Two rectangles overlap when each begins before the other ends, on both axes. Plots that merely
// touch the edge do not count: for cells with x = 0 and width 3, a plot at xi = 2 can hit, but one
// at xi = 3 fails at 3 < 3.
Entities LandSystem::SearchLandsHit(const Rect& cells) const {
    return LandsWhere(world(), [&](const LandComponent& plot) {
        return plot.xi < cells.Right() && plot.yi < cells.Bottom() &&
               cells.x < plot.xi + plot.width && cells.y < plot.yi + plot.height;
    });
}

Entities LandSystem::SearchLands(const Entity* town,
                                 std::initializer_list<int> houseCategories) const {
    // isHouseSetupFinished comes first, so house data is read only for plots with a finished
    // house. The town lookup comes last and runs only for plots that passed the other tests.
    return LandsWhere(world(), [&](const LandComponent& plot) {
        return plot.isHouseSetupFinished() &&
               Contains(houseCategories, plot.houseData().category) && IsIn(plot, town);
    });
}

Entities LandSystem::SearchLandsTypeOf(const Entity* town, int houseType) const {
    return LandsWhere(world(), [&](const LandComponent& plot) {
        return plot.isHouseSetupFinished() && plot.houseData().type == houseType &&
               IsIn(plot, town);
    });
}

bool LandSystem::IsThereLandOfCategory(const Entity* town, int houseCategory) const {
    return !SearchLands(town, {houseCategory}).empty();
}

// Counts over all towns, and compares the id of the exact house rather than its type or category.
int LandSystem::CountHouseOf(const HouseData& data) const {
    return int(LandsWhere(world(), [&](const LandComponent& plot) {
                   return plot.isHouseSetupFinished() && plot.houseId == data.id;
               }).size());
}

bool LandSystem::IsInLand(const CellComponent& cell, const Entity& land) {
    return land.land().ToRect().Contains(cell.xi, cell.yi);
}

// Tests a box around the slanted plot instead of its exact outline. From the projected corner the
// rows run to the left and the columns to the right, so the box starts `height` steps to the left
// and is width + height steps wide. With stepX = 10, width 2 and height 3 it starts 30 left of the
// corner and is 50 wide.
bool LandSystem::IsLandInView(World& world, const Entity& land) {
    const LandComponent& plot = land.land();
    const MapComponent& map = world.map();
    Pos top = AppData::ToScreenPos(world, plot.xi * map.stepX, 0, plot.yi * map.stepZ, true);
    return AppData::IsInOffscreen(top.x - map.stepX * plot.height, top.y,
                                  map.stepX * (plot.width + plot.height), map.stepZ * plot.height);
}

Entities LandSystem::GetLandsInView(World& world) {
    Entities lands;
    for (Entity& land : world.GetSubSet(ComponentType::Land))
        if (IsLandInView(world, land)) lands.push_back(&land);
    return lands;
}

// ---- One plot and its house

bool LandSystem::IsHouseowner(const Entity* resident) {
    // Living in a house is not enough: a lodger fails the last comparison, since the owner of the
    // plot must be this very entity. The plot is followed only after isLivingHouse has confirmed
    // that there is a home.
    const ResidentComponent* home = resident ? resident->findResident() : nullptr;
    return home && home->isLivingHouse() && home->land->land().owner() == resident;
}

bool LandSystem::HasRoomFor(const Entity* land, const HouseData& house) {
    // Both the register and the shelf must be set (not -1) for the size to matter. A store that
    // lacks one of them, or a house of another type, fits a plot of any size.
    bool sells = house.type == HouseData::TYPE_STORE && house.regiId != -1 && house.shelfId != -1;
    return IsAlive(land) && (!sells || land->land().size > LandComponent::SIZE_S);
}

void LandSystem::SetHouseId(Entity* land, int houseDataId) {
    if (IsAlive(land)) land->land().houseId = houseDataId;
}

// Any entity may be passed: one without a land component gives null, just like a dead one.
Entity* LandSystem::SearchMapChip(const Entity* land, int type, int category) {
    if (!IsAlive(land) || !land->hasLand()) return nullptr;
    const LandComponent& plot = land->land();
    return MapSystem::SearchMapChip(land->world(), plot.xi, plot.yi, plot.width, plot.height, type,
                                    category);
}

Entities LandSystem::GetMapChips(const Entity& land, std::initializer_list<int> categories) {
    const LandComponent& plot = land.land();
    return MapSystem::GetMapChipsOfCategoriesInRect(land.world(), plot.xi, plot.yi, plot.width,
                                                    plot.height, {.categories = categories});
}

Entity* LandSystem::GetMaterialPlace(const Entity* land) {
    Entity* store = SearchMapChip(land, Chip::TYPE_FURNITURE, Chip::CATEGORY_MATERIAL_PLACE);
    return IsAlive(store) && store->hasFacility() && !store->facility().isUseCountLocked()
               ? store
               : nullptr;
}

// The kind of material comes from the furniture itself: its chip data leads to the facility data,
// whose dataId picks the material, and that names the parameter to read. Null also if the store is
// locked, because GetMaterialPlace filters it out. The pointer leads into the store's own
// parameters, so it must not be kept beyond the store's life.
Parameter* LandSystem::GetMaterialPlaceParameter(const Entity* land) {
    const Entity* store = GetMaterialPlace(land);
    if (!store || !store->hasParameter()) return nullptr;
    const MaterialData& material =
        Data::materialData.Get(store->mapChip().GetData().facilityData().dataId);
    return store->parameter().Get(material.GetParamId());
}

// `most` selects one of the limit lists in the house data, and the size of the plot is the index
// into it, so that list needs an entry for each size. With a limit of 2, one live piece of the
// kind gives 1 < 2 and true, while two give false. Entries of dead furniture may still be in the
// list and are not counted.
bool LandSystem::CheckFurniturePlacementNum(const Entity* land, List<int> HouseData::*most,
                                            const std::function<bool(const Entity&)>& isOfKind) {
    if (!IsAlive(land)) return false;
    const LandComponent& plot = land->land();
    return std::ranges::count_if(plot.furnitures, [&](const Entity* furniture) {
               return IsAlive(furniture) && isOfKind(*furniture);
           }) < (plot.houseData().*most)[plot.size];
}

// The plot itself goes back into the player's stock.
bool LandSystem::DestroyLand(Entity* land) {
    // The order matters: chips and owner are dealt with while the plot entity still exists, and
    // Destroy comes last. lastSelectLand_ is left as it is, which is why OnButtonTouch asks
    // IsAlive before using it and this method accepts a dead plot and returns false.
    if (!IsAlive(land)) return false;
    Rect plot = land->land().ToRect();
    int size = land->land().size;
    DestructSystem::DestructChip(world_, {.xi = plot.x,
                                          .yi = plot.y,
                                          .range = CellUtil::GetRange(plot, Direction::DOWN),
                                          .smoke = true,
                                          .playSe = true,
                                          .addStock = true,
                                          .building = false});
    if (MapChipData* chip = LandPlaceSystem::GetPlotChip(size)) chip->AddStock(1);
    LandPlaceSystem::DetachOwner(land);
    // Without this reset the next EnterLand would compare against a plot that is gone and could
    // send CursorLeaveLand with it.
    if (land == currentLand_) {
        currentLand_ = nullptr;
        HideInfoButton();
    }
    land->Destroy();
    return true;
}

// `land` must be alive, as it is read before DestroyLand can check it. The component is copied by
// value because its size and position are needed after the entity is destroyed. The pointer is
// useless afterwards; look the new plot up by its cell.
void LandSystem::VacateLand(Entity* land) {
    LandComponent plot = land->land();
    DestroyLand(land);
    if (const Chip* chip = LandPlaceSystem::GetPlotChip(plot.size))
        world_.system<LandPlaceSystem>().Place(*chip, plot.xi, plot.yi, false);
}

// A site has an owner, no longer carries FLAG_GIVE, and its house is not set up yet. If one of the
// three fails, the result is null even though there is a plot on the cell.
Entity* LandSystem::FindHouseSite(World& world, const CellComponent& cell) {
    Entity* land = GetLandHits(world, cell);
    if (!land) return nullptr;
    const LandComponent& plot = land->land();
    bool isOrdered = plot.hasOwner() && !plot.Check(LandComponent::FLAG_GIVE);
    return isOrdered && !plot.isHouseSetupFinished() ? land : nullptr;
}

// The house data must be fetched before VacateLand, since the plot that names the house no longer
// exists afterwards. Each cost is refunded in its own kind of point.
void LandSystem::CallOffHouse(Entity& land) {
    const HouseData& house = land.land().houseData();
    VacateLand(&land);
    for (const Cost& cost : house.Costs()) AppData::AddPoint(cost.PointType, cost.Value);
}

void LandSystem::DestroyLastSelectedLand() { DestroyLand(lastSelectLand_); }

// ---- Touches

void LandSystem::HideInfoButton() {
    // The button may already have gone by itself when its time in OfferMenu ran out, hence the
    // check before Destroy.
    if (IsAlive(infoButton_)) infoButton_->Destroy();
    infoButton_ = nullptr;
}

// EnterLand has to run first: OfferMenu works on currentLand_, and EnterLand removes the button of
// a plot that was left, which makes room for a new one.
void LandSystem::OnCameraTouch(const Vector2D<int>& point) {
    EnterLand(point);
    OfferMenu();
}

// A drag changes the selected plot but offers no menu. A button that is already shown stays while
// the finger itself moves the camera.
void LandSystem::OnCameraDrag(const Vector2D<int>& point) {
    EnterLand(point);
    const auto& town = AppData::Get().frmGame_;
    if (!town || !town->touchDragCamera_) HideInfoButton();  // the view flies to something else
}

// Events are sent only when the plot changes, so moving within one plot is silent. CursorLeaveLand
// is sent when the finger ends on no plot; going straight from one plot to another sends just
// CursorEnterLand for the new one.
void LandSystem::EnterLand(const Vector2D<int>& point) {
    Location cell = TouchedCell(world_, point);
    Entity* land = SearchLand(cell.x, cell.y);
    // A tall thing that stands before a plot is touched, not the plot.
    const Entity* seen = BuildingSeenAt(world_, point);
    // A building that stands inside the plot, such as its own house, leaves the plot selected.
    if (land && seen && !IsInLand(seen->cell(), *land)) land = nullptr;
    if (land != currentLand_) {
        if (!land) world_.Send(EventType::CursorLeaveLand, currentLand_);
        HideInfoButton();
        currentLand_ = land;
        if (land) world_.Send(EventType::CursorEnterLand, land);
    }
    // Kept when the finger moves off all plots, so the menu button still has a plot to act on.
    if (land) lastSelectLand_ = land;
}

// Shows the button for the menu of the current plot for a while.
void LandSystem::OfferMenu() {
    constexpr int kHideFrame = 100;
    // A button that is still shown is neither doubled nor given more time by further touches on
    // the same plot.
    if (!currentLand_ || world_.systemManager().isPause || IsAlive(infoButton_)) return;
    const auto* cursor = world_.findSystem<CursorRenderSystem>();
    if (cursor && IsAlive(cursor->GetCaught())) return;  // it would hide the followed person
    const LandComponent& plot = currentLand_->land();
    // The button hangs on the chip in the last cell of the plot: for xi = 4 and width 3 that is
    // column 4 + 3 - 1 = 6.
    Entity* corner =
        MapSystem::GetMapChip(world_, plot.xi + plot.width - 1, plot.yi + plot.height - 1, true);
    if (!IsAlive(corner) || corner->hasConstruction() || !plot.isHouseSetupFinished()) return;
    infoButton_ = &world_.CreateButton({.seb = RESGAME2_SEB_PLACE_BUTTONS,
                                        .frame = 1,
                                        .id = ID_BUTTON,
                                        .value = VALUE_BUTTON | ButtonIds::LandInfo,
                                        .parent = corner,
                                        .offsetX = -12,
                                        .offsetY = -12});
    // Init forgets the button, so one restored from a save would be unknown to HideInfoButton.
    // That is why it is kept out of serialization.
    infoButton_->AddGarbage({.frame = kHideFrame}).On(Entity::FLAG_NOT_SERIALIZE);
}

// A touch value packs a type and a number. For VALUE_BUTTON the number is a button id; for the
// other types handled here it is the id of a plot. If that plot has gone in the meantime,
// SearchLand returns null and the touch has no effect.
void LandSystem::OnButtonTouch(const TouchEvent& e, Entity* button) {
    int value = ButtonSystem::GetClicked(e), number = TouchNumberOf(value);
    auto& towns = world_.system<TownSystem>();
    switch (TouchValueTypeOf(value)) {
        case VALUE_BUTTON: {
            if (number != ButtonIds::LandInfo || !IsAlive(button) || !IsAlive(lastSelectLand_))
                return;
            // The menu keeps this plot even if another one is selected later. The plot can
            // disappear while the menu is open, so the header is drawn only while it is alive.
            Entity* land = lastSelectLand_;
            if (Entity* town = FindTown(*land)) towns.SetCurrentTown(town);
            AppData::Push(CreateSubMenu({.x = ToInt(button->position().x) + 25,
                                         .y = ToInt(button->position().y) - 12,
                                         .ids = {std::begin(SubMenuIds::LandInfoMenuList),
                                                 std::end(SubMenuIds::LandInfoMenuList)},
                                         .draw = [land](Graphics& g, int x, int y) {
                                             if (IsAlive(land)) DrawLandHeader(g, *land, x, y);
                                         }}));
            return;
        }
        case VALUE_LAND_GIVE:
            if (Entity* land = SearchLand(number)) {
                // Tested before SetCurrentTown, so a refusal leaves the current town unchanged.
                if (!IsInTown(*land)) return Toast::Add("街の領域外です");
                towns.SetCurrentTown(FindTown(*land));
                AppData::Push(CreateResidentList(
                    {.mode = RESIDENT_LIST_MODE_LAND_GIVE, .land = land, .townSwitch = false}));
            }
            return;
        case VALUE_LAND_PLACE_ENTRANCE:
            if (Entity* land = SearchLand(number)) {
                towns.SetCurrentTown(FindTown(*land));
                ChangeToEntranceBuildState(*land);
            }
            return;
        case VALUE_UNASSIGNED_LAND_DESTRUCT:
            // Nothing is destroyed until the dialog calls back. A plot that is gone by then is
            // ignored by DestroyLand.
            if (Entity* land = SearchLand(number))
                AppData::Push(MakeClearDialog(*land, [this, land] { DestroyLand(land); }));
            return;
    }
}

// Whether the fence has room for one more entrance
static bool HasRoomForEntrance(const MapChipData& entrance, const Entity& land) {
    const LandComponent& plot = land.land();
    // A cell fits if at least one direction is accepted: refused in three and allowed in the
    // fourth is enough. One such cell settles the whole question.
    auto fits = [&](Location at) {
        return std::ranges::any_of(Direction::DIRECTIONS, [&](int dir) {
            return ChipPlaceSystem::WhyNot(land.world(), at.x, at.y, dir, &entrance,
                                           plot.ToRect()) == Refusal::None;
        });
    };
    return std::ranges::any_of(CellUtil::GetRect(plot.xi, plot.yi, plot.width, plot.height, false),
                               fits);
}

// Both early returns come before ChangeState, so the player never lands in build mode without an
// entrance to place or a spot for it.
void LandSystem::ChangeToEntranceBuildState(Entity& land) {
    const MapChipData* entrance = MapChipData::FirstDataTypeOf(MapChipData::TYPE_ENTRANCE);
    if (!entrance) return;
    if (!HasRoomForEntrance(*entrance, land))
        return Toast::Add(Language::LT("戸を付ける場所がもうありません"));
    // Unlike OnCameraDrag, which copes without a game form, this step needs one to exist.
    GameForm& town = Deref(AppData::Get().frmGame_.get());
    town.ChangeState(GameForm::STATE_BUILD);
    // The ghost of the entrance begins at the front of the house.
    const LandComponent& plot = land.land();
    // The middle column of the last row. A plot at (10, 5) with width 4 and height 3 gives (12,
    // 7).
    town.LookAt({plot.xi + plot.width / 2, plot.yi + plot.height - 1});
    auto& placing = land.world().system<ChipPlaceSystem>();
    placing.SetSpecifiedLand(&land);
    placing.SetMapChipData(*entrance);
}

}  // namespace game
