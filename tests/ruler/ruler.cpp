/*
 * Plays the game through its own screens, keys and touches, as a person would. Sit repeats one
 * cycle: LookAround lets the concerns act in the towns, Wait lets time pass and answers screens
 * that open by themselves, then the report takes a look. Step runs an update and counts frame_,
 * which is compared with stoppedUntil_ to tell a new interruption from the tail of an old one.
 * lastScreen_ names the screen being answered and is emptied once the game is on top again. Place
 * and Build turn a wish into a building, while savings_ holds back materials for costs that could
 * not be paid yet.
 */
#include "ruler.h"

#include <algorithm>

#include "app/canvas.h"
#include "app/touch.h"
#include "game/combat/boss_conquest_system.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/currency.h"
#include "game/common/form_ids.h"
#include "game/common/form_manager.h"
#include "game/data/area_data.h"
#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/house_data.h"
#include "game/data/item_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/economy/costs.h"
#include "game/economy/facility_buttons.h"
#include "game/economy/holdings.h"
#include "game/economy/trade.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/construction_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/map/area_system.h"
#include "game/map/chip_place_system.h"
#include "game/map/construction_system.h"
#include "game/map/footprint.h"
#include "game/map/land_place_system.h"
#include "game/map/map_hide_system.h"
#include "game/map/map_system.h"
#include "game/map/territory_system.h"
#include "game/program/game_form.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/town/land_system.h"
#include "game/town/town_system.h"
#include "game/view/button_ids.h"
#include "game/view/touch_kind.h"
#include "language/language.h"

namespace game {
namespace {

// Wait counts in updates, while machine_.now() and machine_.pass count in seconds.
constexpr int kUpdatesPerSecond = 20;

FormManager& Forms() { return FormManager::GetInstance(); }

// Screens on which the select key buys, sends or gives something. On all other screens it only
// closes a message.
constexpr int kOffers[] = {
    TYPE_EXIT,
    TYPE_RESIDENT_LIST,
    TYPE_NEW_RESIDENT,
    TYPE_NEW_RESIDENT_SELECT,
    TYPE_LOOKOUT_SETTING,
    TYPE_MINER_SETTING,
    TYPE_RESEARCHER_SETTING,
    TYPE_CART_SETTING,
    TYPE_HOUSE_POLICY,
    TYPE_LAND_SETTING,
    TYPE_ITEM_BOX,
    TYPE_SHOP_SELECT,
    TYPE_TOWN_SHOP,
    TYPE_MISSION_SELECT,
    TYPE_TROPHY,
    TYPE_BELONG_TOWN_SELECT,
    TYPE_FACILITY_LVUP_CONFIRM,
    TYPE_GACHA_COUNT_SELECT,
    TYPE_GACHA_TYPE_SELECT,
    TYPE_CONQUEST_MEMBER_SELECT,
    TYPE_VALUABLE_LIST,
    TYPE_VALUABLE_CONFIRM,
    TYPE_JOB_SHOP_LIST,
    TYPE_MATERIAL_SHOP_LIST,
    TYPE_MONSTER_FRAM_LIST,
    TYPE_SELECT_FORM,
    TYPE_EGG_LIST,
    TYPE_EGG_HATCHING,
    TYPE_COIN_TRADE_SHOP,
    TYPE_MONSTER_GROW,
    TYPE_MONSTER_SHOP,
    TYPE_GUERRILLA_DUNGEON,
    TYPE_SLOT_HOUSE,
    TYPE_RELOCATION_SHOP,
    TYPE_EQUIP_EXCHANGE,
    TYPE_BUYER_SHOP,
    TYPE_COLLECTION_LIST,
    TYPE_SURVEY_SELECT,
};

}  // namespace

Ruler::Ruler(World& w, const Temper& t, Machine machine)
    : world(w), temper(t), machine_(std::move(machine)) {}

void Ruler::Recall(const std::string& text) {
    report.Recall(text);
    // Lamps from the earlier run count as kept, so Sit does not pass them to machine_.keep again.
    kept_ = report.Lamps().size();
}

// ---- Time

void Ruler::Step() {
    frame_++;
    machine_.step();
    // Talks also open while the ruler touches something else.
    const SubForm* talk = top() && top()->type_ == TYPE_TALK ? top() : nullptr;
    // A talk counts when it comes to the top, not for each step it stays there.
    if (talk && talk != talk_) report.Talked();
    talk_ = talk;
}

void Ruler::Wait(int updates) {
    constexpr int kGlance = 5 * kUpdatesPerSecond;
    constexpr int kAtOnce = 2 * kUpdatesPerSecond;  // one message can lead to the next
    // Clearing flew_ makes a flight and the screen that soon follows it count as one interruption,
    // under the number of the screen.
    auto stop = [&](int screenType) {
        report.Interrupted(screenType);
        Log(fmt::format("is stopped by screen {}", screenType));
        flew_ = false;
    };
    for (int i = 0; i < updates; i++) {
        // Whatever follows within 40 updates after the last screen or flight still belongs to that
        // interruption.
        bool isLater = frame_ - stoppedUntil_ > kAtOnce;
        if (AppData::IsTopFormGame() &&
            AppData::Get().frmGame_->GetState() == GameForm::STATE_CAMERA_SCROLL) {
            // stoppedUntil_ moves along during the flight, so isLater can be true just for its
            // first step; flew_ keeps that result until the flight is over.
            flew_ |= isLater;
            stoppedUntil_ = frame_;
        } else if (flew_ && isLater) {
            // No screen has been answered in the 40 updates after the flight, so the flight itself
            // was the interruption.
            stop(TYPE_CAMERA_MOVE);
        }
        if (!AppData::IsTopFormGame()) {
            // An empty lastScreen_ means that this is the first screen of a series; those that
            // follow it are not counted.
            if (lastScreen_.empty() && top() && (flew_ || isLater)) stop(top()->type_);
            // Answer runs its own steps, so the loop must not add one.
            Answer();
            continue;
        }
        // The last screen has just closed. What came in since the first one opened goes to the
        // prizes, because Answer has booked the earlier gains as work.
        if (!lastScreen_.empty()) {
            report.Earned(*this, "prizes and fights");
            stoppedUntil_ = frame_;
        }
        lastScreen_.clear();
        Step();
        if (frame_ % kGlance == 0) report.Glance(*this);
    }
}

void Ruler::Sit(int minutes) {
    int64_t end = machine_.now() + minutes * 60;
    while (machine_.now() < end) {
        // The ruler acts first and looks after the wait, so the look sees what the deeds led to.
        // The last cycle runs to its end, even past the planned time.
        LookAround();
        AppData::Get().frmGame_->SetCursor(0, 0);  // in the sea, where drawing is fast
        Wait(temper.lookEvery * kUpdatesPerSecond);
        report.Look(*this, machine_.now());
        // One look can reach several lamps; kept_ makes sure that each is passed on once.
        for (auto lamps = report.Lamps(); kept_ < lamps.size(); kept_++)
            machine_.keep(lamps[kept_]);
        TellDay();
        if (AppData::IsTopFormGame()) machine_.breathe();
    }
}

// The plan of the current town: P plots, B buildings, S stores, F fields, t trees, = paths.
std::string Ruler::TownMap() const {
    // This gives 49 by 49 cells with the hall in the middle, so there must be a current town.
    constexpr int kAround = 24;
    std::string map;
    Location hall = At(*town()->town().townhall);
    for (int y = hall.y - kAround; y <= hall.y + kAround; y++, map += '\n')
        for (int x = hall.x - kAround; x <= hall.x + kAround; x++) {
            const Entity* chip = MapSystem::GetMapChip(world, x, y, true);
            if (!chip || !world.system<TownSystem>().IsTownTerritory(x, y)) {
                map += ' ';
                continue;
            }
            const MapChipData& data = chip->mapChip().GetData();
            // The first match wins, so a building site is '?' whatever it will become, and a cell
            // of a plot is P whatever stands on it. H is the hall, ~ is water and . is other
            // ground on the bottom layer.
            map += chip->hasConstruction()                            ? '?'
                   : LandSystem::GetLandHits(world, x, y)             ? 'P'
                   : data.category == MapChipData::CATEGORY_TOWN_HALL ? 'H'
                   : data.category == MapChipData::CATEGORY_WAREHOUSE ? 'S'
                   : data.type == MapChipData::TYPE_FARMING           ? 'F'
                   : data.type == MapChipData::TYPE_ROAD              ? '='
                   : data.type == MapChipData::TYPE_PLANT             ? 't'
                   : data.category == MapChipData::CATEGORY_WATER     ? '~'
                   : data.layer == MapChipData::LAYER_BOTTOM          ? '.'
                                                                      : 'B';
        }
    return map;
}

void Ruler::TellDay() {
    // exchange comes first, so the day counts as told even if there is no town yet.
    if (std::exchange(day_, Report::Day()) == Report::Day() || !town()) return;
    Log(fmt::format("== {} people, {} diamonds, stamina {}/{}", people().size(), AppData::GetCoin(),
                    AppData::GetStamina(), AppData::GetMaxStamina()));
    for (const Entity* here : world.system<TownSystem>().towns()) {
        std::string stores;
        for (int type = Param::Grass; type <= Param::MagicStone; type++)
            stores += fmt::format(" {} {}/{}", Param::PicKeys[type], AppData::GetPoint(type, here),
                                  AppData::GetMaxPoint(type, here));
        const Parameter& points = here->parameter()[Param::Rank];
        Log(fmt::format("   {} rank {} {}/{}, {} people,{} copper {}", here->town().name,
                        points.value(), points.exp(), points.maxExp(),
                        TownSystem::CountResidents(world, here), stores,
                        AppData::GetHeld(here, *ItemData::CopperCoinItem())));
    }
    const auto& areas = world.system<AreaSystem>();
    std::string bosses;
    for (const auto& conquest : world.system<BossConquestSystem>().conquests())
        if (Entity* boss = conquest->boss())
            bosses += fmt::format(" {}:{}@{},{}", conquest->areaDataId, conquest->state,
                                  boss->cell().xi, boss->cell().yi);
    std::string map;
    // On days 2, 12, 22 and so on, every second cell from 90 to 158 is drawn, which gives 35 by 35
    // signs. T is a town, o smoke with parameters, # other smoke and . territory. The state of one
    // area follows each row.
    if (talks && Report::Day() % 10 == 2)
        for (int y = 90; y < 160; y += 2) {
            for (int x = 90; x < 160; x += 2) {
                const Entity* chip = MapSystem::GetMapChip(world, x, y, false);
                const Entity* smoke = MapHideSystem::GetSmoke(chip);
                map += world.system<TownSystem>().IsTownTerritory(x, y) ? 'T'
                       : smoke ? (smoke->hasParameter() ? 'o' : '#')
                       : world.system<TerritorySystem>().IsTerritory(x, y) ? '.'
                                                                           : ' ';
            }
            map += fmt::format(" {}\n", areas.GetAreaState(150, y));
        }
    for (Entity* e : people())
        if (e->human().Check(HumanComponent::FLAG_DISPATCH))
            Log(fmt::format("   {} flag {:x} to {},{} at {},{} state {}.{} prio {} energy {}",
                            e->human().name, e->human().flag, e->human().dispatchXi,
                            e->human().dispatchYi, e->cell().xi, e->cell().yi, e->ai().state,
                            e->ai().phase, e->ai().priorityState,
                            Param::GetValue(e, Param::Energy)));
    if (!map.empty()) Log("\n" + map + TownMap());
    Log(fmt::format("   areas: {} explored, {} opened; bosses{}",
                    areas.CountAreaStateOf(AreaData::STATE_EXPLORED),
                    areas.CountAreaStateOf(AreaData::STATE_OPENED), bosses));
    for (const std::string& wish : wanted) Log("   would like: " + wish);
    std::string houses;
    for (const HouseData& house : Data::houseData)
        if (int count = world.system<LandSystem>().CountHouseOf(house))
            houses += fmt::format(" {} {},", count, Language::LT(house.name));
    Log("   houses:" + houses);
    for (const Entity& e : world.GetSubSet(ComponentType::Construction))
        if (e.construction().IsParent(e))
            Log(fmt::format("   site of {} at {}, {}",
                            Language::LT(e.construction().GetData().name), e.cell().xi,
                            e.cell().yi));
    for (Entity* e : people()) {
        const AIComponent& ai = e->ai();
        auto value = [e](int id) { return Param::GetValue(e, id); };
        // A star before the name marks a person without a house.
        Log(fmt::format("   {}{} {} {} Lv {}, HP {}/{}, {} {}, {} at {}, {}",
                        e->resident().town->town().name, e->resident().isLivingHouse() ? "" : "*",
                        e->human().name, Language::LT(e->human().job().name),
                        Param::AverageHumanParamLevels(e), value(Param::HP),
                        Param::GetMaxValue(e, Param::HP), value(Param::Attack),
                        value(Param::Defense), Language::LT(HumanComponent::STATE_NAMES[ai.state]),
                        e->cell().xi, e->cell().yi));
    }
}

void Ruler::Rest(int minutes) {
    machine_.leave();
    machine_.pass(minutes * 60);
    machine_.comeBack();
}

// Visits the towns one after the other until the number of actions is reached. The next call begins
// with another town.
void Ruler::LookAround() {
    auto& towns = world.system<TownSystem>();
    // Books what came in since the last call, so that it is not credited to the first concern.
    report.Earned(*this, "work");
    if (town()) towns.SelectNextTown();
    wanted.clear();
    int left = temper.deeds;
    // max gives one round even if there is no town yet. here is null then, and the concerns are
    // still asked.
    for (int i = 0; i < std::max(towns.townsCount(), 1) && left > 0; i++) {
        Entity* here = town();
        // Savings last for one visit: a town starts again with none, and with all its chances to
        // save in SaveFor.
        savings_[here] = {};
        savedFor_ = 0;
        // The order of kConcerns is the priority, since an earlier concern spends first and its
        // savings lower Spare for the later ones.
        for (const Concern& concern : kConcerns) {
            if (left == 0) break;
            // Goes back to this town in case the last concern has chosen another.
            if (here) towns.SetCurrentTown(here);
            if (!concern.act(*this)) continue;
            left--;
            report.deeds[std::string(concern.name)]++;
            // The screens are closed before the gains are booked, so that what they bring counts
            // for this concern.
            CloseAll();
            report.Earned(*this, std::string(concern.name));
        }
        if (here) towns.SetCurrentTown(here);
        if (left > 0) towns.SelectNextTown();
    }
}

// ---- Screens

SubForm* Ruler::top() const { return dynamic_cast<SubForm*>(Forms().GetTopForm()); }

void Ruler::Key(int key) {
    Canvas::GetInstance().KeyClick(key);
    Step();
    Step();
}

// Reads the top screen and closes it.
void Ruler::Answer() {
    // Outside a fight, one call is one attempt that ends with a single key. Callers repeat it
    // until the screen is gone.
    constexpr int kReading = 3, kPatience = 400;
    constexpr int kGlance = 40, kSlidIn = 8;
    if (AppData::IsTopForm(AppData::FORMID_BATTLE))  // watches the fight, and taps after its end
        return frame_ % kGlance == 0 ? Key(KEY_SELECT) : Step();
    std::string name = Forms().GetTopForm() ? Forms().GetTopForm()->TypeName() : "";
    // Reading and the special answers below happen once, when a screen of another type comes up;
    // the count of attempts then starts again.
    if (name != lastScreen_) {
        if (lastScreen_.empty()) report.Earned(*this, "work");
        lastScreen_ = name;
        stuck_ = 0;
        Step();  // the text begins to appear
        machine_.pass(kReading);
        for (int i = 1; i < kSlidIn; i++) Step();
        if (talks) Log(fmt::format("reads {}: {}", name, machine_.read()));
        if (top() && top()->type_ == TYPE_ITEM_ADD_TO_TOWN_SELECT) GiveToNeedy();
        if (top() && top()->type_ == TYPE_FRIEND_THANK) Press(0);
        if (machine_.read().find("Back to the realm?") != std::string::npos) Key(KEY_RIGHT);  // yes
    }
    // Equality makes this happen once for a screen: at attempt 400 all sub forms are dropped, to
    // get past a screen that does not react to the keys.
    if (++stuck_ == kPatience) {
        report.refused["stuck on " + name]++;
        AppData::PopAllSubForms();
    }
    constexpr int kSeldom = 8;
    bool offers = top() && std::ranges::count(kOffers, top()->type_) > 0;
    // Offers are left with the back key, since select would accept them. Other screens get it at
    // attempts 7, 15, 23 and so on, in case select does not close them.
    bool back = offers || stuck_ % kSeldom == kSeldom - 1;
    Key(back ? KEY_SOFT2 : KEY_SELECT);
}

// Gives new items to a town that needs them. The screen begins with the first town that has room.
void Ruler::GiveToNeedy() {
    constexpr int kNext = 2;
    if (!IsAlive(needy)) return;
    // Goes round the towns once at most. If the name does not appear, the choice stays where the
    // round ends.
    for (int i = 0; i < world.system<TownSystem>().townsCount(); i++) {
        if (machine_.read().find("? | " + needy->town().name) != std::string::npos) return;
        Press(kNext);
    }
}

void Ruler::CloseAll() {
    while (!AppData::IsTopFormGame()) {
        Answer();
        // Messages that follow the ruler's own deeds are then not taken for a new interruption by
        // Wait.
        stoppedUntil_ = frame_;
    }
    // Otherwise Wait would book the next gains as prizes, and the next screen of the same type
    // would not be read.
    lastScreen_.clear();
    // Leaves an edit mode, but lets a camera flight go on.
    if (GameForm& game = *AppData::Get().frmGame_;
        game.GetState() != GameForm::STATE_MAIN && game.GetState() != GameForm::STATE_CAMERA_SCROLL)
        game.ChangeState(GameForm::STATE_MAIN);
}

// During a camera movement no screen can be opened. After it, its messages must be closed first.
void Ruler::Open(const SubFormRef& screen) {
    auto flies = [] {
        return AppData::IsTopFormGame() &&
               AppData::Get().frmGame_->GetState() == GameForm::STATE_CAMERA_SCROLL;
    };
    if (flies()) {
        while (flies()) Step();
        CloseAll();
    }
    Forms().Push(screen);
    for (int i = 0; i < 3; i++) Step();
    machine_.pass(1);
}

void Ruler::Press(int button) {
    SubForm* screen = top();
    if (!screen) return;
    // The touch is handed straight to the screen, so no position is needed; the value names the
    // button.
    auto region = std::make_shared<TouchComponent>();
    region->id = ID_BUTTON;
    region->value = VALUE_BUTTON | button;
    screen->OnTouchEvent({.type = TouchEvent::TYPE_CLICK, .component = region});
    Step();
    Step();
    machine_.pass(1);
}

// Sends a touch for all possible lists of the screen; only the existing one reacts.
void Ruler::Pick(int row) {
    constexpr int kWidgets = 8;
    SubForm* screen = top();
    if (!screen) return;
    auto region = std::make_shared<TouchComponent>();
    region->id = ID_LIST;
    for (int i = 0; i < kWidgets; i++) {
        // The number of the list stands from bit 16 on and the row below it: list 2 and row 3 add
        // 0x20003.
        region->value = (VALUE_WIDGET + (i << 16)) | row;
        screen->OnTouchEvent({.type = TouchEvent::TYPE_CLICK, .component = region});
    }
    Step();
    Step();
    machine_.pass(1);
}

void Ruler::TouchButton(int value, Entity* button, Location place) {
    if (!AppData::IsTopFormGame()) CloseAll();  // nobody can touch the town below a screen
    auto region = std::make_shared<TouchComponent>();
    region->id = ID_BUTTON;
    region->value = value;
    // The cell goes in the last two arguments. The event is sent to the world and not to a screen,
    // because the button belongs to the town view.
    region->option.args = {0, 0, 0, 0, place.x, place.y};
    world.Send(EventType::ButtonTouch,
               TouchEvent{.type = TouchEvent::TYPE_CLICK, .component = region}, button);
    Step();
    Step();
    machine_.pass(1);
}

// ---- The state of the realm

Entity* Ruler::town() const { return world.system<TownSystem>().currentTown(); }

Entities Ruler::people() const {
    Entities all;
    for (const Entity* t : world.system<TownSystem>().towns())
        for (Entity* e : TownSystem::GetResidents(world, t)) all.push_back(e);
    return all;
}

// What the ruler may spend now. With 100 points and a reserve of 50, 70 * 50 / 100 = 35 are held
// back and 65 remain, less what is saved for this town; 20 points are free of the reserve. Savings
// can push the result below zero, and then Affords refuses a point cost of 1 or more.
int Ruler::Spare(int type) const {
    constexpr int kLittle = 30;  // saving does not include this amount
    int points = AppData::GetPoint(type);
    return points - std::max(points - kLittle, 0) * temper.reserve / 100 -
           (type < int(Savings().size()) ? savings_[town()][size_t(type)] : 0);
}

void Ruler::SaveFor(std::span<const Cost> costs) {
    constexpr int kAtOnce = 3;
    // If a price is higher than the limit of the stores, the town needs larger stores. Saving does
    // not help.
    bool fits = true;
    for (const Cost& cost : costs)
        if (cost.Currency == AppData::CURRENCY_POINT &&
            cost.Value > AppData::GetMaxPoint(cost.PointType))
            cramped.insert(cost.PointType), fits = false;
    // A cost that does not fit uses up none of the three chances. Without the limit, each unpaid
    // wish would raise the savings and block the others.
    if (!fits || savedFor_++ >= kAtOnce) return;
    for (const Cost& cost : costs) {
        if (cost.Currency != AppData::CURRENCY_POINT || cost.PointType >= int(Savings().size()))
            continue;
        // Tested before the cost is added, because its own saving would otherwise make it look
        // short.
        if (Spare(cost.PointType) < cost.Value) Lacks(cost.PointType);
        savings_[town()][size_t(cost.PointType)] += cost.Value;
    }
}

void Ruler::Lacks(int type) { report.shortOf[Param::PicKeys[type]]++; }

int Ruler::Needs(int conquestId, int first) const {
    constexpr int kMore = 8;
    auto last = tried_.find(conquestId);
    // The next try needs 8 % more than the last one, rounded down: after 500 it is 540.
    return last == tried_.end() ? first : last->second * (100 + kMore) / 100;
}

void Ruler::Tried(int conquestId, int strength) { tried_[conquestId] = strength; }

bool Ruler::Affords(std::span<const Cost> costs) const {
    // Each cost is checked alone, against the stock and, for points, also against Spare, so that
    // reserves and savings stay untouched. A point cost below 1 passes the second test even if
    // Spare is negative. An empty list is affordable.
    return std::ranges::all_of(costs, [&](const Cost& cost) {
        if (!AppData::CheckCost(cost)) return false;
        return cost.Currency != AppData::CURRENCY_POINT || cost.Value < 1 ||
               Spare(cost.PointType) >= cost.Value;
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

void Ruler::PointAt(Location cell) {
    const MapComponent& map = world.map();
    Pos point = Coordinate::CellLocationToIsometric(cell.x, cell.y, map.stepX, map.stepZ);
    AppData::Get().frmGame_->SetCursor(point.x, point.y);
    // One step lets the game take in the cursor before the next key.
    Step();
}

Entity* Ruler::House(int category) const {
    // Searches the whole world, not just the current town, and returns the first match or null.
    for (Entity& e : world.GetSubSet(ComponentType::Facility)) {
        if (!e.hasMapChip() || e.mapChip().GetData().category != category) continue;
        auto button = ButtonOf(e);
        if (button && button->button == ButtonIds::SpFacility) return &e;
    }
    return nullptr;
}

bool Ruler::Seldom(int id, int looks) {
    // A true answer also starts the pause, so ask only when ready to act. With looks at 10 and the
    // last true answer at look 25, the next one comes at 35. 0 means that there was none yet.
    int& last = seldom_[id];
    if (last != 0 && report.looks - last < looks) return false;
    last = report.looks;
    return true;
}

bool Ruler::HasAllHandsFull() const {
    return world.system<ConstructionSystem>().GetConstructionCount() >=
           ChipPlaceSystem::GetCurrentConstructMax();
}

// Builds as many cells of a field as the ruler can pay for.
bool Ruler::Place(const MapChipData& chip, int columns, int rows) {
    // True means that something was built or at least prepared.
    if (HasAllHandsFull()) return false;
    bool laid = Footprint::IsLaid(chip);
    // Both lambdas read columns and rows anew at each call, so they follow the shrinking below. It
    // takes from the longer side: 4 by 3 becomes 3 by 3, 3 by 2, 2 by 2, 2 by 1 and at last 1 by
    // 1.
    auto cells = [&] { return laid ? columns * rows * Footprint::BlockSize(chip) : 1; };
    auto costs = [&] { return ChipPlaceSystem::GetCosts(cells(), chip); };
    while (laid && columns * rows > 1 && !Affords(costs())) (columns > rows ? columns : rows)--;
    if (!ChipPlaceSystem::CheckStock(cells(), chip)) return false;
    if (!Affords(costs())) {
        if (wanted.size() < 5) wanted.push_back(Language::LT(chip.name));
        return SaveFor(costs()), false;
    }
    Location at;
    int width = columns * chip.unitWidth, height = rows * chip.unitHeight;
    // Asked before FindPlace, which stores the key on failure. So the lack of room counts once a
    // day for a kind in a town.
    bool knew = noRoom_.contains(PlaceKey(chip));
    if (FindPlace(chip, width, height, at)) {
        if (chip.facilityData().Check(FacilityData::FLAG_TOWN_AREA_EXPAND)) narrow.erase(town());
        if (chip.category == MapChipData::CATEGORY_LAND) {
            // Dig returns false if a row cannot be paid yet or fails; the rows that are done
            // remain for the next try.
            if (!Dig({at.x, at.y, chip.sizeWidth, chip.sizeHeight})) return false;
            if (!Affords(costs())) return true;  // the prepared soil stays until the ruler can pay
        }
        return Build(chip, at, width, height);
    }
    if (!knew) report.shortOf["room"]++;
    // insert tells whether the town is new in narrow, so this is logged once, until a place for a
    // building that extends the town takes it out.
    if (town() && narrow.insert(town()).second)
        Log(fmt::format("{} has no room for {}", town()->town().name, Language::LT(chip.name)));
    return false;
}

// Starts the edit mode like the palette, moves the cursor there and confirms.
bool Ruler::Build(const MapChipData& chip, Location at, int width, int height) {
    // No key is sent unless the town view is on top and another site may be opened.
    if (!AppData::IsTopFormGame() || HasAllHandsFull()) return false;
    GameForm& game = *AppData::Get().frmGame_;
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
    auto area = [&] { return isPlot ? plots.GetDragRect() : placing.GetDragRect(); };
    PointAt(at);
    // The area need not begin at the cursor. Pointing past the cell by the same distance corrects
    // this: if 50 is wanted and 49 found, the cursor goes to 51.
    if (Rect found = area(); found.x != at.x || found.y != at.y)
        PointAt({2 * at.x - found.x, 2 * at.y - found.y});
    // The place decides the turns: at 50, 51 the sum 101 leaves 1, so the building is turned once.
    if (chip.type == MapChipData::TYPE_BUILDING)  // people find the way in from every side
        for (int turns = (at.x + at.y) % 4; turns > 0; turns--) Key(KEY_USER1);
    Key(KEY_SELECT);
    // A laid field takes a second cell, the opposite corner: from 50 with width 3 that is 52.
    if (!isPlot && Footprint::IsLaid(chip)) {
        PointAt({at.x + width - 1, at.y + height - 1});
        Key(KEY_SELECT);
    } else if (placing.isConfirmMode()) {
        for (int i = 0; i < 5; i++) Step();  // reads the question
        Key(KEY_SELECT);
    }
    machine_.pass(3);
    while (Forms().GetSubForm(TYPE_PAY_COST)) Answer();
    CloseAll();
    Step();
    const Entity* there = MapSystem::GetMapChip(world, at.x, at.y, true);
    // The map decides about success, not the keys that were sent. A building that stands blocks
    // its own place, so CheckPlace must now fail; a road is known by the id of its chip.
    bool stands = isPlot ? !plots.CheckPlace(at.x, at.y)  // the new plot blocks its own place
                  : chip.type == MapChipData::TYPE_ROAD
                      ? IsAlive(there) && there->mapChip().dataId == chip.id
                      : !ChipPlaceSystem::CheckPlace(world, at.x, at.y, 0, &chip);
    Log(fmt::format("{} {} at {}, {}", stands ? "builds" : "cannot build", Language::LT(chip.name),
                    at.x, at.y));
    if (stands) {
        // Report::Look reads and clears this to count the days on which nothing was begun.
        builds = true;
        report.built.insert(chip.id);
    } else {
        report.refused[Language::LT(chip.name)]++;
        // The key holds kind, town and day, so FindPlace refuses this kind here until tomorrow.
        noRoom_.insert(PlaceKey(chip));
        if (chip.category == MapChipData::CATEGORY_TOWN_HALL) {
            // NextTown leaves out the areas in noHall_, so the next hall is tried elsewhere.
            Index area = world.system<AreaSystem>().AreaIndexOfContains(at.x, at.y);
            noHall_.insert({area.x, area.y});
        }
    }
    return stands;
}

}  // namespace game
