// Lists of buildings: the kinds in each town, then all buildings of one kind. A tap moves the
// camera to the building.
#include <algorithm>

#include "base/list_util.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/data/area_data.h"
#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/map_chip_data.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_chip_rect_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/map/area_system.h"
#include "game/program/game_form.h"
#include "game/screens/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/town/open.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/screen_list.h"
#include "game/town/town_system.h"
#include "game/view/info_system.h"
#include "game/view/projection.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

using Chip = MapChipData;

const Chip& KindOf(const Entity& building) { return building.mapChip().GetData(); }

// Ports, shops and caves, which were there before the player came
bool StoodOnIsland(const Chip& kind) {
    constexpr int kPlaces[] = {Chip::CATEGORY_GATE, Chip::CATEGORY_DUNGEON_MORVO,
                               Chip::CATEGORY_DUNGEON_TOLLIVER, Chip::CATEGORY_DUNGEON_ENDLESS};
    // Either test is enough: the special flag of the facility counts whatever the category is.
    return Contains(kPlaces, kind.category) ||
           kind.facilityData().Check(FacilityData::FLAG_SPECIAL_FACILITY);
}

bool IsListed(const Chip& kind) {
    constexpr int kTypes[] = {Chip::TYPE_BUILDING, Chip::TYPE_PASTURE, Chip::TYPE_BARRIER,
                              Chip::TYPE_BARRIER_ENTRANCE, Chip::TYPE_FURNITURE};
    // Comes before the test for placeable kinds, so a gate or a cave is listed even if the player
    // cannot build it.
    if (StoodOnIsland(kind)) return true;
    // A warehouse passes by its category whatever its type is, while the others need one of the
    // types above. A signboard is refused even if its type would fit.
    return kind.Check(Chip::FLAG_PLACABLE) && kind.category != Chip::CATEGORY_SIGNBOARD &&
           (kind.category == Chip::CATEGORY_WAREHOUSE || Contains(kTypes, kind.type));
}

// Buildings that belong to the island are listed after their area has joined the realm.
bool IsOurs(World& world, const Entity& building) {
    if (!StoodOnIsland(KindOf(building))) return true;
    const auto& areas = world.system<AreaSystem>();
    // If an area names this chip as its secret, the state of that area decides, wherever the
    // building stands. Only when no area names it does the area around its cell decide.
    for (const AreaData& area : Data::areaData)
        if (area.secretChipId == building.mapChip().dataId)
            return areas.GetAreaState(area) == AreaData::STATE_EXPLORED;
    const CellComponent& at = building.cell();
    return areas.GetAreaState(at.xi, at.yi) == AreaData::STATE_EXPLORED;
}

// A building of several cells is listed only once.
bool IsFirstCell(const Entity& building) {
    const Chip& kind = KindOf(building);
    const MapChipRectComponent* whole = building.findMapChipRect();
    // A building without a rectangle, or of a kind that is not merged, counts by itself. Otherwise
    // only the cell at the origin of the rectangle passes: for a rectangle at 4, 7 the cell 4, 7
    // is listed and 5, 7 is not.
    if (!whole || !(kind.Check(Chip::FLAG_AREA_MERGE) || kind.type == Chip::TYPE_BARRIER_ENTRANCE))
        return true;
    return whole->xi == building.cell().xi && whole->yi == building.cell().yi;
}

// The frame and the rows of both lists.
class BuildingScreen : public SubForm {
  protected:
    static constexpr int kWidth = 212, kHeight = 20;

    BuildingScreen() : SubForm({.type = TYPE_BUILDING_LIST, .offsetY = 13}) {}

    void DrawFrame(Graphics& g, std::string_view title, std::string_view column) {
        constexpr int32_t kHead = AppData::Rgb(0, 108, 160);
        DrawWindow(g, title, CLOSE_BUTTON);
        DrawBox(
            g, 9, 40, 216, 174,
            {AppData::Rgb(233, 173, 73), AppData::Rgb(213, 160, 98), AppData::Rgb(253, 247, 203)});
        g.DrawString("名前", 14, 28, kTopLeft, kHead);
        g.DrawString(column, 160, 28, Graphics::ANCHOR_CENTER, kHead);
    }
    // Both lists use this row and differ in the text of the middle column, an address or a count.
    // In the list of kinds the level is that of the first building in the group.
    static void DrawRow(Graphics& g, int x, int y, const Entity& building, std::string_view text) {
        DrawBox(g, x, y, kWidth, kHeight,
                {AppData::Rgb(230, 213, 118), AppData::Rgb(253, 247, 203)});
        g.PushFont(10);
        auto write = [&](std::string_view words, int dx, int anchor) {
            g.DrawString(words, x + dx, y + 5, anchor, AppData::ColorBlack);
        };
        write(KindOf(building).name, 4, Graphics::ANCHOR_LEFT);
        write(text, 149, Graphics::ANCHOR_CENTER);
        write(Language::LT("Lv.<0>", building.facility().level()), 207, Graphics::ANCHOR_RIGHT);
        g.PopFont();
    }
};

// ---- One kind in one town

class BuildingsOfKind final : public BuildingScreen {
  public:
    explicit BuildingsOfKind(Entities buildings) : buildings_(std::move(buildings)) {}

  private:
    void OnInit() override { list_.Show(int(buildings_.size())); }
    void OnSelect() override {
        auto index = list_.chosen();
        // The buildings were gathered before this screen opened, so one may have gone since. A tap
        // on it then does nothing.
        if (!index || !game::IsAlive(buildings_[*index])) return;
        Entity* building = buildings_[*index];
        auto [x, y] = At(*building);
        // Has to come before the push, or the camera form would be removed along with the other
        // sub forms.
        AppData::PopAllSubForms();
        world_->system<InfoSystem>().OnPause();  // its bar is about another building
        // The callback captures the building and the world and not this, because this form has
        // already left the stack when the camera arrives.
        AppData::Push(CreateCameraMoveToBuilding(x, y, [building, world = world_] {
            // The view ends above the building, which may be another town's land. A harbour gate
            // may belong to a town far away.
            auto& towns = world->system<TownSystem>();
            Entity* around = towns.SearchTown(At(*building).x, At(*building).y);
            // The town around the building wins. Outside of all towns the building's own town is
            // used, which is null for one that belongs to none.
            towns.SetCurrentTown(around ? around : building->facility().belongTown);
            AppData::Get().frmGame_->KeepTown();
            // The form for staff is optional; if none is made, the player simply stays at the
            // building.
            if (SubFormRef posts = CreateStaffAssignForm(building)) AppData::Push(posts);
        }));
    }
    void OnDraw(Graphics& g) override {
        DrawFrame(g, "建築物一覧", "住所");
        list_.Draw(g, 11, 42, [&](int i, int x, int y) {
            // The address is the cell of the building, so xi 12 and yi 5 read "12, 5".
            const Entity& building = *buildings_[i];
            DrawRow(g, x, y, building,
                    fmt::format("{}, {}", building.cell().xi, building.cell().yi));
        });
    }

    Entities buildings_;
    ScreenList list_{*this, {.cellW = kWidth, .cellH = kHeight, .height = 170, .asksTwice = true}};
};

// ---- All kinds, one page for each town, and a last page for buildings without a town

class BuildingList final : public BuildingScreen {
    void OnInit() override {
        towns_ = world_->system<TownSystem>().towns();
        // Refresh compares the town of each building with the entry of the page, so this null
        // matches the buildings without a town. It also keeps towns_ from being empty, which the
        // modulo in OnTurn relies on.
        towns_.push_back(nullptr);
        Refresh();
    }
    // The rarest kind comes first
    void Refresh() {
        // Builds the groups of the current page from nothing, so it has to run whenever page_
        // changes.
        kinds_.clear();
        for (Entity& e : world_->GetSubSet(
                 Filter::And(ComponentType::Facility, ComponentType::MapChip, ComponentType::Cell)
                     .Nor(ComponentType::Construction))) {
            if (e.facility().belongTown != towns_[page_] || !IsListed(KindOf(e)) ||
                !IsFirstCell(e) || !IsOurs(*world_, e))
                continue;
            // Groups are told apart by dataId. Reading same[0] is sound because a new group
            // receives its first building in the same pass that creates it.
            auto kind = std::ranges::find_if(kinds_, [&](const Entities& same) {
                return same[0]->mapChip().dataId == e.mapChip().dataId;
            });
            // Takes the iterator that insert returns, since growing the vector makes the old one
            // invalid.
            if (kind == kinds_.end()) kind = kinds_.insert(kind, Entities());
            kind->push_back(&e);
        }
        // Sorts by the number of buildings, so groups of 5, 1 and 3 come out as 1, 3, 5. Kinds
        // with equal numbers stay in the order in which they were found.
        std::ranges::stable_sort(kinds_, {}, [](const Entities& same) { return same.size(); });
        list_.Show(int(kinds_.size()));
    }

    void OnSelect() override {
        if (auto index = list_.chosen()) Push(std::make_shared<BuildingsOfKind>(kinds_[*index]));
    }
    void OnTurn(int step) override {
        int pages = int(towns_.size());
        // Adding the number of pages keeps the sum from going negative on a step back. With 3
        // pages, -1 from page 0 gives 2, and +1 from page 2 gives 0.
        page_ = (page_ + step + pages) % pages;
        Refresh();
    }

    void OnDraw(Graphics& g) override {
        const Entity* town = towns_[page_];
        DrawFrame(g,
                  fmt::format("{}  {}", Language::LT("建築物一覧"),
                              town ? town->town().name : Language::LT("未所属")),
                  "設置数");
        // Before the first town exists there is only the page of buildings without a town, and
        // nothing to turn to.
        if (towns_.size() > 1) DrawTurnArrows(g, 14, 204, 14, loopCounter_);
        list_.Draw(g, 11, 42, [&](int i, int x, int y) {
            DrawRow(g, x, y, *kinds_[i][0], Language::LT("<0>軒", kinds_[i].size()));
        });
        if (kinds_.empty())
            g.DrawString("建築物がありません", 117, 127, kMiddle, AppData::ColorBlack);
    }

    Entities towns_;  // null: buildings without a town
    int page_ = 0;
    std::vector<Entities> kinds_;  // of the current page
    ScreenList list_{*this, {.cellW = kWidth, .cellH = kHeight, .height = 170}};
};

}  // namespace

SubFormRef CreateBuildingList() { return std::make_shared<BuildingList>(); }

}  // namespace game
