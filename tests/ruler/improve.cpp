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
#include "language/language.h"
#include "ruler.h"

// What is left over makes all buildings of one kind better.
namespace game {
namespace {

bool IsFull(int type, int percent) {
    return AppData::GetPoint(type) * 100 >= AppData::GetMaxPoint(type) * percent;
}

struct Step {
    Entity* building = nullptr;
    std::vector<Cost> costs;
    int price = INT_MAX;  // percent of what the stores hold
};

// What takes the smallest part of the stores. For what he would like to build he saves the rest,
// unless a store runs over.
Step NextStep(Ruler& ruler, bool withGoods) {
    constexpr int kPlenty = 80;
    Step best;
    for (Entity& e : ruler.world.GetSubSet(ComponentType::Facility)) {
        if (!e.hasMapChip() || !e.hasCell()) continue;
        const FacilityComponent& facility = e.facility();
        if (facility.belongTown != ruler.town() || !FacilitySystem::CanLevelUp(&e) ||
            e.mapChip().GetData().category == MapChipData::CATEGORY_BARRIER ||
            FacilitySystem::CheckLvupItems(e) != withGoods)
            continue;
        Step step{&e, {}, 0};
        bool spares = true;
        for (int amount : facility.GetData().EnumerateLvupCost(facility.limitLevel())) {
            int type = int(step.costs.size());
            step.costs.push_back({amount, 0, type});
            if (amount < 1) continue;
            spares &= ruler.wanted.empty() || IsFull(type, kPlenty);
            step.price += amount * 100 / std::max(AppData::GetPoint(type), 1);
        }
        if (spares && step.price < best.price && ruler.Affords(step.costs)) best = std::move(step);
    }
    return best;
}

// Nails and bricks for the next step, if coins are all that the town has too much of.
bool BuyGoods(Ruler& ruler) {
    Step step = NextStep(ruler, false);
    if (!step.building) return false;
    const FacilityComponent& facility = step.building->facility();
    std::set<int> goods;
    for (auto [id, number] : facility.GetData().EnumerateLevelupItems(facility.limitLevel())) {
        const ItemData& item = Data::itemData.Get(id);
        if (AppData::GetHeld(ruler.town(), item) >= number) continue;
        if (item.IsCoinItem()) return false;
        goods.insert(id);
    }
    return BuyFromMerchant(ruler, goods);
}

}  // namespace

bool Improve(Ruler& ruler) {
    constexpr int kSome = 4;
    Entity* town = ruler.town();
    if (!town || !ruler.Seldom(500000 + town->town().id, kSome)) return false;
    Step step = NextStep(ruler, true);
    if (!step.building) return BuyGoods(ruler);
    ruler.Open(CreateFacilityLvupConfirm(step.building));
    ruler.Press(0);
    ruler.CloseAll();
    std::string name = Language::LT(step.building->mapChip().GetData().name);
    if (!step.building->facility().isUpgrading()) {
        ruler.report.refused["a better " + name]++;
        return false;
    }
    ruler.Log("improves " + name);
    ruler.report.improved[name]++;
    return ruler.builds = true;
}

// Before a store runs over. Fields go on growing, whoever sends somebody out meanwhile.
bool Spend(Ruler& ruler) {
    constexpr int kOver = 97;
    for (int type = Param::Grass; ruler.town() && type <= Param::MagicStone; type++)
        if (IsFull(type, kOver)) return Improve(ruler);
    return false;
}

}  // namespace game
