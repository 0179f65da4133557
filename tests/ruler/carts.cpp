#include <algorithm>

#include "game/ai/blackboard.h"
#include "game/ai/senses.h"
#include "game/data/data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/economy/holdings.h"
#include "game/economy/trade.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/screens/people/resident_choice.h"
#include "game/town/town_system.h"
#include "language/language.h"
#include "ruler.h"

// Carts fetch what one town lacks and another has too much of.
namespace game {
namespace {

// The rows of the list of cargos that he uses.
struct Cargo {
    int row, kind;
};
constexpr Cargo kCargos[] = {{0, Param::Grass}, {1, Param::Wood},       {2, Param::Food},
                             {3, Param::Iron},  {4, Param::MagicStone}, {7, Param::CopperCoin}};

// Percent of what a town can hold; of coins what it would need for a while.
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

// What is short here, from where most of it lies, and not from the other end of the island.
Tour BestTour(const Entity* home, const Entities& towns) {
    Tour best;
    for (int goal = 0; goal < int(towns.size()); goal++) {
        int way = Distance(At(*home->town().townhall), At(*towns[size_t(goal)]->town().townhall));
        for (Cargo cargo : kCargos) {
            int gain = Share(towns[size_t(goal)], cargo.kind) - Share(home, cargo.kind) - way / 2;
            if (gain > best.gain) best = {goal, towns[size_t(goal)], cargo, gain};
        }
    }
    return best;
}

}  // namespace

bool Haul(Ruler& ruler) {
    enum { kDriver, kPause, kDone, kGoal, kCargo };
    constexpr int kSome = 8, kHands = 3, kWorthIt = 30;
    Entity* town = ruler.town();
    if (!town || TownSystem::CountResidents(ruler.world, town) <= kHands) return false;
    Entities others =
        ruler.world.GetSubSet(ComponentType::Town).ToList();  // as the list shows them
    std::erase(others, town);
    for (Entity& park : ruler.world.GetSubSet(ComponentType::Facility)) {
        if (!park.hasMapChip() || park.hasConstruction() || park.facility().belongTown != town ||
            park.mapChip().GetData().category != MapChipData::CATEGORY_CART_PARK ||
            !ruler.Seldom(400000 + park.id(), kSome))
            continue;
        Tour tour = BestTour(town, others);
        if (tour.gain < kWorthIt) continue;
        const Entity* driver = TownSystem::SearchStaff(ruler.world, &park);
        if (driver && Recall(*driver, BKL::TRANSPORT_DESTINATION_TOWN_ENTITY_ID) == tour.town &&
            driver->ai().bi.Get(BKI::TRANSPORT_CARGO_PARAM_ID, -1) == tour.cargo.kind)
            continue;
        ruler.Open(CreateCartSetting(&park));
        if (!driver) {  // whom explorers and fighters miss least
            ResidentListOptions list{.mode = RESIDENT_LIST_MODE_STAFF_SELECT, .facility = &park};
            Entities fit = FindResidents(ruler.world, town, list);
            int row = -1;
            for (int i = 0; i < int(fit.size()); i++)
                if (CanSelectResident(list, *fit[size_t(i)]) &&
                    (row == -1 ||
                     ResidentEvaluation(*fit[size_t(i)]) < ResidentEvaluation(*fit[size_t(row)])))
                    row = i;
            if (row == -1) return ruler.CloseAll(), false;
            ruler.Press(kDriver);
            ruler.Pick(row);
        }
        ruler.Press(kGoal);
        ruler.Pick(tour.goal);
        ruler.Press(kCargo);
        ruler.Pick(tour.cargo.row);
        ruler.Press(kDone);
        ruler.CloseAll();
        if (!TownSystem::SearchStaff(ruler.world, &park)) continue;
        ruler.Log(fmt::format("{} fetches {} from {}", town->town().name,
                              Language::LT(Param::Names[tour.cargo.kind]), tour.town->town().name));
        return true;
    }
    return false;
}

}  // namespace game
