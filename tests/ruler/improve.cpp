#include <algorithm>
#include <climits>

#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/economy/facility_system.h"
#include "game/economy/holdings.h"
#include "game/economy/trade.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/screens/town/open.h"
#include "game/town/town_system.h"
#include "language/language.h"
#include "ruler.h"

// What is left over makes all buildings of one kind better.
namespace game {
namespace {

// For what he would like to build he saves, but not what runs over.
bool CanSpend(Ruler& ruler, int type, int amount) {
    constexpr int kPart = 2;
    return RunsOver(type) ? AppData::GetPoint(type) >= amount * kPart
                          : ruler.wanted.empty() && ruler.Spare(type) >= amount;
}

// The building whose next level takes the smallest part of the stores, or the largest. It needs
// goods that the town has, or does not have.
Entity* NextStep(Ruler& ruler, bool hasGoods, bool dearest) {
    constexpr int kTooMuch = INT_MAX / 10;
    Entity* best = nullptr;
    int bestPart = dearest ? 0 : kTooMuch;
    for (Entity& e : ruler.world.GetSubSet(ComponentType::Facility)) {
        if (!e.hasMapChip() || !e.hasCell()) continue;
        const FacilityComponent& facility = e.facility();
        if (facility.belongTown != ruler.town() || !FacilitySystem::CanLevelUp(&e) ||
            e.mapChip().GetData().category == MapChipData::CATEGORY_BARRIER ||
            FacilitySystem::CheckLvupItems(e) != hasGoods)
            continue;
        Ints costs = facility.GetData().EnumerateLvupCost(facility.limitLevel());
        int part = 0;
        for (int type = 0; type < int(costs.size()); type++)
            if (int amount = costs[size_t(type)]; amount > 0)
                part += CanSpend(ruler, type, amount) ? amount * 100 / AppData::GetPoint(type)
                                                      : kTooMuch;
        if (part < kTooMuch && (part < bestPart) != dearest) best = &e, bestPart = part;
    }
    return best;
}

// Nails and bricks for the next step, if coins are all that the town has too much of.
bool BuyForNextStep(Ruler& ruler) {
    const Entity* building = NextStep(ruler, false, false);
    if (!building) return false;
    const FacilityComponent& facility = building->facility();
    std::set<int> goods;
    for (auto [id, number] : facility.GetData().EnumerateLevelupItems(facility.limitLevel())) {
        const ItemData& item = Data::itemData.Get(id);
        if (AppData::GetHeld(ruler.town(), item) >= number) continue;
        if (item.IsCoinItem()) return false;
        goods.insert(id);
    }
    return BuyGoods(ruler, goods);
}

bool TakeNextStep(Ruler& ruler, bool dearest) {
    Entity* building = NextStep(ruler, true, dearest);
    if (!building) return BuyForNextStep(ruler);
    ruler.Open(CreateFacilityLvupConfirm(building));
    ruler.Press(0);
    ruler.CloseAll();
    std::string name = Language::LT(building->mapChip().GetData().name);
    if (!building->facility().isUpgrading()) {
        ruler.report.refused["a better " + name]++;
        return false;
    }
    ruler.Log("improves " + name);
    ruler.report.improved[name]++;
    return ruler.builds = true;
}

}  // namespace

bool RunsOver(int type) {
    constexpr int kSoon = 95;  // percent of the stores
    return AppData::GetPoint(type) * 100 >= AppData::GetMaxPoint(type) * kSoon;
}

bool Improve(Ruler& ruler) {
    constexpr int kSome = 4;
    Entity* town = ruler.town();
    return town && ruler.Seldom(500000 + town->town().id, kSome) && TakeNextStep(ruler, false);
}

// On the way past, before a store runs over: each takes two touches.
bool UseUp(Ruler& ruler) {
    constexpr int kSome = 2, kAtOnce = 3;
    Entity* town = ruler.town();
    if (!town || !ruler.Seldom(540000 + town->town().id, kSome)) return false;
    PayForStudies(ruler);
    for (int type = Param::Grass; type <= Param::MagicStone; type++)
        for (int i = 0; i < kAtOnce && RunsOver(type) && TakeNextStep(ruler, true); i++) {
        }
    return false;
}

// Coins and presents that lie about
bool Spend(Ruler& ruler) {
    constexpr int kCopper = 600, kDiamonds = 500, kSome = 6;
    if (!ruler.Seldom(52, kSome)) return false;  // there are towns to rule, too
    int copper = 0;
    for (const Entity* town : ruler.world.system<TownSystem>().towns())
        copper = std::max(copper, AppData::GetHeld(town, *ItemData::CopperCoinItem()));
    bool buys = (copper > kCopper || AppData::GetCoin() > kDiamonds) && Trade(ruler);
    bool uses = UseGoods(ruler);
    return Feed(ruler, nullptr) || buys || uses;
}

}  // namespace game
