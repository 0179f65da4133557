#include "ruler.h"

#include <algorithm>

#include "app/canvas.h"
#include "app/touch.h"
#include "base/cell_util.h"
#include "game/data/facility_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/economy/costs.h"
#include "game/economy/holdings.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/main/app_data.h"
#include "game/main/clock.h"
#include "game/main/currency.h"
#include "game/main/form_manager.h"
#include "game/main/game_form.h"
#include "game/map/chip_place_system.h"
#include "game/map/construction_system.h"
#include "game/map/footprint.h"
#include "game/map/land_place_system.h"
#include "game/map/map_system.h"
#include "game/screens/screen_table.h"
#include "game/screens/sub_form.h"
#include "game/town/town_system.h"
#include "game/view/touch_kind.h"
#include "language/language.h"

namespace game {
namespace {

constexpr int kUpdatesPerSecond = 20;

FormManager& Forms() { return FormManager::GetInstance(); }

}  // namespace

Ruler::Ruler(World& w, const Temper& t, Machine machine)
    : world(w), temper(t), machine_(std::move(machine)) {}

// ---- Time

void Ruler::Step() {
    frame_++;
    machine_.step();
}

void Ruler::Wait(int updates) {
    for (int i = 0; i < updates; i++) {
        if (AppData::IsTopFormGame())
            Step();
        else
            Answer();
    }
}

void Ruler::Sit(int minutes) {
    int64_t end = machine_.now() + minutes * 60;
    while (machine_.now() < end) {
        LookAround();
        Wait(temper.lookEvery * kUpdatesPerSecond);
        report.Look(world, double(machine_.now()));
    }
}

void Ruler::Rest(int minutes) {
    machine_.leave();
    machine_.pass(minutes * 60);
    machine_.comeBack();
}

void Ruler::LookAround() {
    int left = temper.deeds;
    for (const Concern& concern : kConcerns) {
        if (left == 0) return;
        if (!concern.act(*this)) continue;
        left--;
        report.deeds[std::string(concern.name)]++;
        CloseAll();
    }
}

// ---- Screens

SubForm* Ruler::top() const { return dynamic_cast<SubForm*>(Forms().GetTopForm()); }

void Ruler::Key(int key) {
    Canvas::GetInstance().KeyClick(key);
    Step();
    Step();
}

// Reads what stands there, and goes on.
void Ruler::Answer() {
    constexpr int kReading = 3, kPatience = 400;
    std::string name = Forms().GetTopForm() ? Forms().GetTopForm()->TypeName() : "";
    if (name != lastScreen_) {
        lastScreen_ = name;
        stuck_ = 0;
        machine_.pass(kReading);
        Log("reads " + name);
    }
    if (++stuck_ == kPatience) {
        report.refused["stuck on " + name]++;
        AppData::PopAllSubForms();
    }
    bool back = stuck_ % 8 == 7 || Forms().GetSubForm(TYPE_EXIT);
    Key(back ? KEY_SOFT2 : KEY_SELECT);
}

void Ruler::CloseAll() {
    while (!AppData::IsTopFormGame()) Answer();
    lastScreen_.clear();
    if (GameForm& game = *AppData::Get().frmGame_;
        game.GetState() != GameForm::STATE_MAIN && game.GetState() != GameForm::STATE_CAMERA_SCROLL)
        game.ChangeState(GameForm::STATE_MAIN);
}

void Ruler::Open(const SubFormRef& screen) {
    Forms().Push(screen);
    for (int i = 0; i < 3; i++) Step();
    machine_.pass(1);
}

void Ruler::Press(int button) {
    SubForm* screen = top();
    if (!screen) return;
    auto region = std::make_shared<TouchComponent>();
    region->id = ID_BUTTON;
    region->value = VALUE_BUTTON | button;
    screen->OnTouchEvent({.type = TouchEvent::TYPE_CLICK, .component = region});
    Step();
    Step();
    machine_.pass(1);
}

// Only the screen's own list takes the touch; some want a second one.
void Ruler::Pick(int row) {
    constexpr int kWidgets = 8;
    SubForm* screen = top();
    if (!screen) return;
    auto region = std::make_shared<TouchComponent>();
    region->id = ID_LIST;
    for (int i = 0; i < kWidgets; i++) {
        region->value = (VALUE_WIDGET + (i << 16)) | row;
        if (!screen->OnTouchEvent({.type = TouchEvent::TYPE_CLICK, .component = region})) break;
    }
    Step();
    Step();
    machine_.pass(1);
}

void Ruler::TouchButton(int value, Entity* button) {
    auto region = std::make_shared<TouchComponent>();
    region->id = ID_BUTTON;
    region->value = value;
    world.Send(EventType::ButtonTouch,
               TouchEvent{.type = TouchEvent::TYPE_CLICK, .component = region}, button);
    Step();
    Step();
    machine_.pass(1);
}

// ---- What he sees

Entity* Ruler::town() const { return world.system<TownSystem>().currentTown(); }

Entities Ruler::people() const {
    Entities all;
    for (const Entity* t : world.system<TownSystem>().towns())
        for (Entity* e : TownSystem::GetResidents(world, t)) all.push_back(e);
    return all;
}

int Ruler::Spare(int type) const {
    return AppData::GetPoint(type) - AppData::GetMaxPoint(type) * temper.reserve / 100;
}

bool Ruler::Affords(std::span<const Cost> costs) const {
    return std::ranges::all_of(costs, [&](const Cost& cost) {
        if (!AppData::CheckCost(cost)) return false;
        return cost.Currency != AppData::CURRENCY_POINT || Spare(cost.PointType) >= cost.Value;
    });
}

void Ruler::Log(std::string_view what) {
    if (!talks) return;
    std::string line =
        fmt::format("{:3} {:02}:{:02} {:6.2f}h  {}\n", Report::Day(), AppData::GetHour(),
                    AppData::GetMinute(), double(machine_.now()) / 3600, what);
    std::fputs(line.c_str(), stderr);
}

// ---- Building

namespace {

// One can walk there.
bool IsOpen(World& world, int xi, int yi) {
    const Entity* chip = MapSystem::GetMapChip(world, xi, yi, true);
    if (!IsAlive(chip) || !chip->hasMapChip() || chip->hasConstruction()) return false;
    const MapChipData& data = chip->mapChip().GetData();
    return data.category != MapChipData::CATEGORY_WATER &&
           (data.layer == MapChipData::LAYER_BOTTOM || data.type == MapChipData::TYPE_ROAD ||
            data.type == MapChipData::TYPE_PLANT);
}

}  // namespace

bool Ruler::FindPlace(const MapChipData& chip, int width, int height, Location& place) const {
    constexpr int kFar = 40;
    const Entity* home = town();
    const MapComponent& map = world.map();
    constexpr int kShore = 23;  // where the view begins
    Location middle{map.width - kShore, map.height - kShore};
    if (home) middle = {home->town().townhall->cell().xi, home->town().townhall->cell().yi};
    bool isPlot = chip.category == MapChipData::CATEGORY_LAND;
    if (isPlot)
        width = chip.sizeWidth, height = chip.sizeHeight;
    else if (!Footprint::IsLaid(chip)) {
        Rect alone = Footprint::Alone(chip, {}, 0);
        width = alone.width, height = alone.height;
    }
    const auto& plots = world.system<LandPlaceSystem>();
    const auto& towns = world.system<TownSystem>();
    auto fits = [&](Location at) {
        for (int y = at.y; y < at.y + height; y++)
            for (int x = at.x; x < at.x + width; x++)
                if (isPlot ? !plots.CheckPlace(x, y)
                           : ChipPlaceSystem::WhyNot(world, x, y, 0, &chip) != Refusal::None ||
                                 towns.SearchTown(x, y) != home)
                    return false;
        for (Location cell : CellUtil::GetRect(at.x - 1, at.y - 1, width + 2, height + 2, false))
            if (!IsOpen(world, cell.x, cell.y)) return false;
        return true;
    };
    for (const auto& [cell, _] : CellUtil::GetRange(middle.x, middle.y, kFar, false))
        if (fits(cell)) return place = cell, true;
    return false;
}

// Enters the edit mode as the palette does, brings the ghost there and decides.
bool Ruler::Build(const MapChipData& chip, Location at, int width, int height) {
    if (!AppData::IsTopFormGame()) return false;
    GameForm& game = *AppData::Get().frmGame_;
    const MapComponent& map = world.map();
    bool isPlot = chip.category == MapChipData::CATEGORY_LAND;
    auto& placing = world.system<ChipPlaceSystem>();
    auto& plots = world.system<LandPlaceSystem>();
    if (isPlot) {
        plots.SetMapChipData(chip);
        plots.SetLandSize(chip.sizeWidth, chip.sizeHeight);
        plots.SetMode(LandPlaceSystem::MODE_NEW_LAND);
        game.ChangeState(GameForm::STATE_LAND_PLACE);
    } else {
        game.ChangeState(GameForm::STATE_BUILD);
        placing.SetMapChipData(chip);
    }
    auto moveTo = [&](Location cell) {
        Pos point = Coordinate::CellLocationToIsometric(cell.x, cell.y, map.stepX, map.stepZ);
        game.SetCursor(point.x, point.y);
        Step();
    };
    auto area = [&] { return isPlot ? plots.GetDragRect() : placing.GetDragRect(); };
    moveTo(at);
    if (Rect found = area(); found.x != at.x || found.y != at.y)
        moveTo({2 * at.x - found.x, 2 * at.y - found.y});
    Key(KEY_SELECT);
    if (!isPlot && Footprint::IsLaid(chip)) {
        moveTo({at.x + width - 1, at.y + height - 1});
        Key(KEY_SELECT);
    } else if (placing.isConfirmMode()) {
        Key(KEY_SELECT);
    }
    machine_.pass(3);
    while (Forms().GetSubForm(TYPE_PAY_COST)) Answer();
    CloseAll();
    Step();
    bool stands = isPlot ? !plots.CheckPlace(at.x, at.y)  // what stands there is in its own way
                         : !ChipPlaceSystem::CheckPlace(world, at.x, at.y, 0, &chip);
    Log(fmt::format("{} {} at {}, {}", stands ? "builds" : "cannot build", Language::LT(chip.name),
                    at.x, at.y));
    if (!stands) report.refused[Language::LT(chip.name)]++;
    return stands;
}

}  // namespace game
