/*
 * Stamina builds up in pumps by the real clock and goes from there into the stores of the towns.
 * Update turns the time since a pump's last update into whole units of StaminaStock, at a pace
 * OutputOf takes from the town's rank or the facility's level. DrawPumpButtons shows the balloons
 * that GetBalloons picks, and a touch comes back through OnButtonTouch to CollectStaminaFrom,
 * which hands the stock to AddStamina and takes off only what found room. Init must run before the
 * first Update, because it sets pumps_ and the touch handler. The gauge reads the realm's total,
 * and its plus button leads to OfferRefill.
 */
#include "game/economy/stamina_system.h"

#include <algorithm>

#include "base/cell_util.h"
#include "base/deref.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/sound.h"
#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/rank_data.h"
#include "game/economy/define.h"
#include "game/economy/holdings.h"
#include "game/economy/valuable_system.h"
#include "game/economy/warehouse_system.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/effect_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/mining_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"
#include "game/map/map_system.h"
#include "game/screens/open.h"
#include "game/screens/sub_form.h"
#include "game/town/town_system.h"
#include "game/view/button_ids.h"
#include "game/view/button_system.h"
#include "game/view/effect_factories.h"
#include "game/view/facility_boards.h"
#include "game/view/game_view.h"
#include "game/view/meters.h"
#include "game/view/number_image.h"
#include "game/view/projection.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/toast.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

// The button id fills the upper 16 bits of a button's value. The lower 16 stay zero for the plus
// button and carry the cell key of the pump for a balloon, so a cell key must fit into 16 bits.
constexpr int kPlus = ButtonIds::PlusStamina << 16, kCollect = ButtonIds::CollectStamina << 16;

// Goes through the buildings of the towns and passes over a town that has no building list. This
// is narrower than pumps_, which Update uses: that subset asks neither for a town nor for
// FLAG_MINING.
Entities FindPumps(const TownSystem& towns) {
    Entities pumps;
    for (const Entity* town : towns.towns())
        if (const Entities* buildings = towns.GetBuildings(town->town().id))
            std::ranges::copy_if(*buildings, std::back_inserter(pumps), [](const Entity* e) {
                // The order matters: mapChip() is read only after hasMapChip() has confirmed the
                // component.
                return IsAlive(e) && e->hasMining() && e->hasMapChip() &&
                       e->mapChip().GetData().Check(MapChipData::FLAG_MINING);
            });
    return pumps;
}

// A result of 100 or more counts as full, both when collecting and when offering a refill.
int GetRealmRate(World& world) {  // percent
    return Deref(world.ostrelEntity()).parameter().GetRate(Param::Stamina);
}

// What a pump can hold, and how long it needs for that. Nothing if a hall has no town.
struct Output {
    int capacity = 0;
    int64_t millis = 0;

    // Whole milliseconds, rounded down: a capacity of 50 in 3,600,000 ms gives 72,000 ms per unit.
    // Zero stands for "produces nothing", and Update tests for it before it divides.
    int64_t MillisPerUnit() const { return capacity > 0 ? millis / capacity : 0; }
};
// A hall takes its numbers from the rank of the town on its cell, any other pump from its facility
// data at limitLevel(). A pump with neither gets the empty Output, so it stays in the subset but
// gains nothing.
Output OutputOf(const Entity& pump) {
    if (pump.mapChip().GetData().IsTownHall()) {
        const auto& towns = pump.world().system<TownSystem>();
        Entity* town = towns.SearchTown(pump.cell().xi, pump.cell().yi);
        if (!IsAlive(town)) return {};
        const RankData& rank = Data::rankData.Get(Param::GetValue(town, Param::Rank));
        return {rank.staminaPumpCapacity, rank.staminaProductTimeMillis()};
    }
    const FacilityComponent* facility = pump.findFacility();
    if (!facility) return {};
    const FacilityData& data = facility->GetData();
    int limit = facility->limitLevel();
    return {data.GetProductCapacity(limit), data.GetProductTimeMillis(limit)};
}

}  // namespace

void StaminaSystem::Init(World& world) {
    pumps_ = &world.GetSubSet(Filter::And(ComponentType::Mining, ComponentType::MapChip));
    world.AddEventHandler<&StaminaSystem::OnButtonTouch>(EventType::ButtonTouch, this);
}

// ---- Pumps

void StaminaSystem::Update(int) {
    // The counter only drives the bobbing of the balloons. The modulo keeps it below INT32_MAX, so
    // adding one cannot overflow.
    loopCounter_ = (loopCounter_ + 1) % INT32_MAX;
    int64_t now = AppData::GetTimeMillis();
    pumps_->Each([&](Entity& pump, MiningComponent& clock) {
        int64_t elapsed = now - clock.lastUpdateTimeMillis;
        Output output = OutputOf(pump);
        int64_t unit = output.MillisPerUnit();
        // While less than one unit has passed, the clock is left alone, so that short steps add up
        // over many updates instead of being lost.
        if (unit <= 0 || elapsed < unit) return;
        // A higher level or rank brings a larger store. In a young town the store is smaller, but
        // what the pump brought there stays.
        if (Parameter* stock = Param::Get(&pump, Param::StaminaStock))
            stock->SetMaxValue(std::max(output.capacity, stock->value()));
        // This comes after SetMaxValue so that the new units are measured against the current
        // capacity. The limit to INT32_MAX keeps the cast to int valid after a very long absence.
        Param::AddValue(&pump, Param::StaminaStock,
                        int(std::min<int64_t>(elapsed / unit, INT32_MAX)));
        // The clock moves on by whole units only. With a unit of 72,000 ms and 200,000 ms elapsed,
        // the pump gains 2, the clock advances by 144,000, and 56,000 ms count towards the next
        // unit. It also advances when the store is full, so time spent full is not made up for
        // later.
        clock.lastUpdateTimeMillis += elapsed / unit * unit;
    });
}

// Counts from the pump's last update, not from now, so the part of a unit already under way is
// included. With 3 units missing at 72,000 ms each and an update 10 seconds ago, the answer is 216
// - 10 = 206 seconds. A pump that produces nothing has a unit of 0, which puts `full` in the past
// and gives 0.
int64_t StaminaSystem::SecondsUntilFull(Entity& pump) {
    const MiningComponent* clock = pump.findMining();
    int missing = Param::GetMaxValue(&pump, Param::StaminaStock) -
                  Param::GetValue(&pump, Param::StaminaStock);
    if (!clock || missing < 1) return 0;
    int64_t full = clock->lastUpdateTimeMillis + OutputOf(pump).MillisPerUnit() * missing;
    return std::max<int64_t>(full - AppData::GetTimeMillis(), 0) / 1000;
}

// After a collection the balloon stays away for three seconds, even if the stock is still high
// enough. The pump must have a MiningComponent, since mining() is read without a check.
bool StaminaSystem::CheckStaminaStock(Entity& pump) {
    constexpr int kRest = 3000;
    return Param::GetValue(&pump, Param::StaminaStock) >= 1 &&
           Param::GetRate(&pump, Param::StaminaStock) >= Define::MIN_STAMINA_COLLECTABLE_RATE &&
           AppData::GetTimeMillis() - pump.mining().lastCollectTimeMillis > kRest;
}

void StaminaSystem::CollectStaminaFrom(Entity* pump, bool playsSe, bool showsToast) {
    if (!IsAlive(pump) || !pump->hasMining()) return;
    // The time is noted before the other checks, so a touch hides the balloon for a moment even
    // when the realm is full and nothing is moved.
    pump->mining().lastCollectTimeMillis = AppData::GetTimeMillis();
    if (GetRealmRate(world_) >= 100) {
        if (showsToast) TellFull();
        return;
    }
    int stock = Param::GetValue(pump, Param::StaminaStock);
    if (stock < 1 || !world_.system<TownSystem>().SearchTown(pump->cell().xi, pump->cell().yi))
        return;
    // AddStamina returns what found no room, so the difference is what was really stored. With a
    // stock of 30 and 12 left over, 18 are taken from the pump and 12 stay in it for the next
    // time.
    int collected = stock - AddStamina(stock);
    Param::SubValue(pump, Param::StaminaStock, collected);

    constexpr int kTop = 106, kGlitter = 23;
    const PositionComponent& p = pump->position();
    world_.CreateEffect({.at = {p.x, p.y + kTop - kGlitter, p.z},
                         .res = AppData::RSRES_COM,
                         .seb = RESCOM_SEB_EFFECT_00,
                         .anim = true});
    world_.CreateEffect({.at = {p.x, p.y + kTop, p.z},
                         .type = EffectComponent::TYPE_COLLECT_STAMINA,
                         .value1 = collected,
                         .maxFrame = 40});
    if (playsSe) AppData::PlaySe(AppData::RESSOUND_SND_SE_KIRAN1);
}

// Does not ask CheckStaminaStock, so it also empties pumps that show no balloon yet. The total can
// therefore be higher than CountWaitingStamina says.
void StaminaSystem::CollectStaminaFromAllFacilities() {
    for (Entity* pump : FindPumps(world_.system<TownSystem>()))
        CollectStaminaFrom(pump, false, false);
}

int StaminaSystem::CountWaitingStamina() const {
    int waiting = 0;
    for (Entity* pump : FindPumps(world_.system<TownSystem>()))
        if (CheckStaminaStock(*pump)) waiting += Param::GetValue(pump, Param::StaminaStock);
    return waiting;
}

void StaminaSystem::TellFull() {
    Toast::Add(Language::LT("<pic=stamina>が満杯です"), Toast::COLOR_AQUA);
}

// ---- Stores

int StaminaSystem::AddStamina(int value) {
    // Each town passes its remainder on to the next one in the list, so earlier towns are filled
    // first.
    for (Entity* town : world_.system<TownSystem>().towns())
        if (value > 0) value = AddStamina(value, *town);
    return value;
}

int StaminaSystem::AddStamina(int value, Entity& town) {
    // The hall is skipped in the loop and gets the remainder at the end. The town must have a
    // townhall, because it is dereferenced there without a check.
    for (Entity* store :
         world_.system<WarehouseSystem>().SearchEmptyWarehouses(&town, Param::Stamina)) {
        if (value < 1) return value;
        if (store != town.town().townhall)  // the hall is filled last
            value = WarehouseSystem::AddMaterialToWarehouse(*store, Param::Stamina, value);
    }
    return value < 1 ? value : AddStaminaToTownhall(value, *town.town().townhall);
}

int StaminaSystem::AddStaminaToTownhall(int value, Entity& townhall) {
    return Param::AddValue(&townhall, Param::Stamina, value);
}

// Only full steps are charged, but never less than one. If a step were 10 and its price 2, then 37
// missing would cost 37 / 10 * 2 = 6, and 5 missing would still cost 2. The discount is applied to
// the result.
int StaminaSystem::CalcRecoverCost() const {
    const auto& [step, coins] = Define::STAMINA_RECOVER_COST_RATE;
    int missing = AppData::GetMaxStamina() - AppData::GetStamina();
    return AppData::DiscountCoinCost(std::max(missing / step * coins, coins));
}

// ---- The gauge and the buttons

void StaminaSystem::Draw(Graphics& g) {
    if (world_.system<TownSystem>().townsCount() > 0 && AppData::IsTopFormGame())
        DrawStaminaGauge(g);
}

namespace {

Pos CornerOfGauge() { return {GameView::GetInstance().GetGameWidth() - 115, 50}; }

void DrawFilling(Graphics& g, World& world, int x, int y) {
    AppData::DrawHorizontalMeter(g, Sprites(AppData::RSRES_GAUGE), RESGAUGE_SEB_STAMINA, x, y,
                                 GetRealmRate(world));
    auto number = [&](std::string_view text, int dx, int anchor) {
        DrawNumImage(g, text, RESCOM_SEB_NUM_S_01, x + dx, y + 5,
                     {.anchor = anchor | Graphics::ANCHOR_MIDDLE});
    };
    // The current value ends left of the slash and the maximum begins right of it, so both can
    // gain digits without moving the slash.
    number(std::to_string(AppData::GetStamina()), 55, Graphics::ANCHOR_RIGHT);
    DrawSprite(g, Sprites(), RESCOM_SEB_POINTS, x + 2, y - 1, {.frame = Param::Stamina});
    number("/", 57, Graphics::ANCHOR_CENTER);
    number(std::to_string(AppData::GetMaxStamina()), 62, Graphics::ANCHOR_LEFT);
}

}  // namespace

void StaminaSystem::DrawStaminaGauge(Graphics& g) const {
    auto [x, y] = CornerOfGauge();
    DrawStaminaGauge(g, x, y);
}

void StaminaSystem::DrawBehindQuestion(Graphics& g) const {
    auto [x, y] = CornerOfGauge();
    DrawFilling(g, world_, x, y);
}

void StaminaSystem::DrawStaminaGauge(Graphics& g, int x, int y) const {
    DrawFilling(g, world_, x, y);
    ButtonSystem::DrawButton(
        g, x + 102, y, AppData::RSRES_COM, RESCOM_SEB_PLUS,
        {.value = kPlus,
         .sprite = {.frame = 0},
         .touch = TouchOption::Create(TouchOption::FLAG_MAX_PRIORITY).Margin(5, 5, 5, 5)});
}

// The balloons stand on the roofs. On a town hall they stand left of the buttons, which do not move
// when the balloon disappears.
std::vector<StaminaSystem::Balloon> StaminaSystem::GetBalloons() const {
    constexpr int kWidth = 38, kHeight = 38;
    const auto& towns = world_.system<TownSystem>();
    std::vector<Balloon> balloons;
    // While the system is disabled the list is empty, which also removes the buttons that
    // DrawPumpButtons would draw.
    for (Entity* pump : enabled() ? FindPumps(towns) : Entities()) {
        if (!CheckStaminaStock(*pump)) continue;
        Pos at = RoofOf(*pump);
        // The hall's buttons form a centred row, and the balloon takes the next place on its left.
        // With 2 buttons and a step of 40, they stand at -20 and 20, and the balloon moves by 3 *
        // 40 / 2 = 60 to the left.
        if (const Entity* town = towns.SearchTown(pump))
            if (int others = towns.GetHallButtons(*town).count())
                at.x -= (others + 1) * kButtonStep / 2;
        Rect area{at.x - kWidth / 2, at.y - kHeight, kWidth, kHeight};
        if (AppData::IsInOffscreen(area.x, area.y, kWidth, kHeight))
            balloons.push_back({pump, at, area});
    }
    return balloons;
}

void StaminaSystem::DrawPumpButtons(Graphics& g) const {
    constexpr int kButton = 108;
    const MapComponent& map = world_.map();
    const auto& towns = world_.system<TownSystem>();
    std::vector<Rect> halls = ButtonsAboveHalls(world_);
    for (auto [pump, at, area] : GetBalloons()) {
        // A balloon of another building that would cover a hall's buttons is lifted until its tip
        // stands on their upper edge. The test uses the area from before the lift, so if several
        // halls overlap, the last one decides.
        for (const Rect& hall : halls)
            if (!towns.SearchTown(pump) && RectUtil::Overlap(area, hall)) at.y = hall.y;
        // Moves the balloon down by one pixel for ten updates, then back up for ten.
        at.y += loopCounter_ / 10 % 2;
        ButtonSystem::DrawButton(
            g, at.x, at.y, AppData::RSRES_GAME, kButton,
            {.value = kCollect | map.GetCellKey(pump->cell().xi, pump->cell().yi),
             .sprite = {.frame = 0},
             .touch = TouchOption().Margin(0, 0, 5, 5),
             .inWorld = true});
        DrawNumImage(g, Param::GetValue(pump, Param::StaminaStock), RESCOM_SEB_NUM_BLUE, at.x,
                     at.y - 11, {.anchor = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_BOTTOM});
    }
}

void StaminaSystem::OnButtonTouch(const TouchEvent& e, Entity*) {
    int value = ButtonSystem::GetClicked(e);
    if (value == -1) return;
    if (value >> 16 == ButtonIds::CollectStamina) {
        const MapComponent& map = world_.map();
        int key = value & 0xFFFF;
        // The pump is looked up again by its cell, as the button carries no pointer.
        // CollectStaminaFrom ignores a cell without a living pump.
        CollectStaminaFrom(
            MapSystem::GetMapChipBuild(map, map.GetXiFromKey(key), map.GetYiFromKey(key)), true,
            true);
    } else if (value == kPlus) {
        OfferRefill();
    }
}

void StaminaSystem::OfferRefill() const {
    // Without this check a full realm would still be charged the minimum price from
    // CalcRecoverCost.
    if (GetRealmRate(world_) >= 100) return;
    AppData::Push(MakeStaminaRecoverDialog(
        Language::LT("<0>を最大まで回復します", Language::LT(Param::Names[Param::Stamina])),
        CalcRecoverCost()));
}

}  // namespace game
