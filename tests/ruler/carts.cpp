#include <algorithm>

#include "game/data/data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/economy/holdings.h"
#include "game/economy/trade.h"
#include "game/ecs/blackboard.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/screens/people/open.h"
#include "game/screens/people/resident_choice.h"
#include "game/screens/town/open.h"
#include "game/town/town_system.h"
#include "language/language.h"
#include "ruler.h"

// Carts bring materials to a town from other towns that have more of them.
namespace game {
namespace {

// The rows of the cargo list that the ruler uses.
struct Cargo {
    int row, kind;
};
constexpr Cargo kCargos[] = {{0, Param::Grass}, {1, Param::Wood},       {2, Param::Food},
                             {3, Param::Iron},  {4, Param::MagicStone}, {7, Param::CopperCoin}};

// Percent of the limit of a town. For coins, percent of an amount that is enough for some time.
int Share(const Entity* town, int kind) {
    constexpr int kCoins = 400;
    if (kind == Param::CopperCoin)
        return std::min(AppData::GetHeld(town, *ItemData::CopperCoinItem()) * 100 / kCoins, 100);
    return AppData::GetPoint(kind, town) * 100 / std::max(AppData::GetMaxPoint(kind, town), 1);
}

struct Tour {
    int goal = 0;  // row of the list of towns
    const Entity* town = nullptr;
    Cargo cargo{};
    int gain = 0;
};

int CargoOf(const Entity* driver) {
    return driver ? driver->ai().bi.Get(BKI::TRANSPORT_CARGO_PARAM_ID, -1) : -1;
}

// Finds a cargo that is rare in this town and common in another one that is not too far away. Each
// cart brings another cargo.
Tour BestTour(const Entity* home, const Entities& towns, const std::set<int>& fetched) {
    Tour best;
    for (int goal = 0; goal < int(towns.size()); goal++) {
        int way = Distance(At(*home->town().townhall), At(*towns[goal]->town().townhall));
        for (Cargo cargo : kCargos) {
            if (fetched.contains(cargo.kind) ||
                (cargo.kind == Param::CopperCoin &&
                 AppData::GetRoom(home, *ItemData::CopperCoinItem()) < 1))
                continue;
            int gain = Share(towns[goal], cargo.kind) - Share(home, cargo.kind) - way / 2;
            if (gain > best.gain) best = {goal, towns[goal], cargo, gain};
        }
    }
    return best;
}

Entities CartParks(World& world, const Entity* town) {
    Entities parks;
    for (Entity& e : world.GetSubSet(ComponentType::Facility))
        if (e.hasMapChip() && !e.hasConstruction() && e.facility().belongTown == town &&
            e.mapChip().GetData().category == MapChipData::CATEGORY_CART_PARK)
            parks.push_back(&e);
    return parks;
}

// The row of a person who carries much and is a weak fighter; −1: nobody can drive.
int NewDriver(Ruler& ruler, Entity& park) {
    ResidentListOptions list{.mode = RESIDENT_LIST_MODE_STAFF_SELECT, .facility = &park};
    Entities fit = FindResidents(ruler.world, ruler.town(), list);
    int best = -1;
    auto worth = [&](int i) {
        return Param::GetValue(fit[i], Param::Movement) * 1000 /
               std::max(ResidentEvaluation(*fit[i]), 1);
    };
    for (int i = 0; i < int(fit.size()); i++)
        if (CanSelectResident(list, *fit[i]) && (best == -1 || worth(i) > worth(best))) best = i;
    return best;
}

enum Button { kDriver, kPause, kDone, kGoal, kCargo };

// The town has no room for this cargo.
void CallOff(Ruler& ruler, Entity& park) {
    ruler.Open(CreateCartSetting(&park));
    ruler.Press(kPause);
    ruler.CloseAll();
    if (!TownSystem::SearchStaff(ruler.world, &park)) ruler.Log("calls off a cart");
}

bool SetOut(Ruler& ruler, Entity& park, const Tour& tour) {
    int row = TownSystem::SearchStaff(ruler.world, &park) ? -1 : NewDriver(ruler, park);
    ruler.Open(CreateCartSetting(&park));
    if (row != -1) {
        ruler.Press(kDriver);
        ruler.Pick(row);
    }
    ruler.Press(kGoal);
    ruler.Pick(tour.goal);
    ruler.Press(kCargo);
    ruler.Pick(tour.cargo.row);
    ruler.Press(kDone);
    ruler.CloseAll();
    return TownSystem::SearchStaff(ruler.world, &park);
}

}  // namespace

bool Haul(Ruler& ruler) {
    constexpr int kSome = 8, kHands = 3, kWorthIt = 30, kFull = 95;
    Entity* town = ruler.town();
    if (!town || TownSystem::CountResidents(ruler.world, town) <= kHands) return false;
    // In the order of the list.
    Entities others = ruler.world.GetSubSet(ComponentType::Town).ToList();
    std::erase(others, town);
    Entities parks = CartParks(ruler.world, town);
    for (Entity* park : parks) {
        if (!ruler.Seldom(400000 + park->id(), kSome)) continue;
        std::set<int> fetched;
        for (const Entity* other : parks)
            if (other != park) fetched.insert(CargoOf(TownSystem::SearchStaff(ruler.world, other)));
        Tour tour = BestTour(town, others, fetched);
        const Entity* driver = TownSystem::SearchStaff(ruler.world, park);
        if (tour.gain < kWorthIt) {
            if (driver && Share(town, CargoOf(driver)) >= kFull) CallOff(ruler, *park);
            continue;
        }
        if ((driver && CargoOf(driver) == tour.cargo.kind &&
             Recall(*driver, BKL::TRANSPORT_DESTINATION_TOWN_ENTITY_ID) == tour.town) ||
            !SetOut(ruler, *park, tour))
            continue;
        ruler.Log(fmt::format("{} fetches {} from {}", town->town().name,
                              Language::LT(Param::Names[tour.cargo.kind]), tour.town->town().name));
        return true;
    }
    return false;
}

}  // namespace game
