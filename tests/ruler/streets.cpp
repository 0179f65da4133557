/*
 * Lays streets from the doors of a town to the ring around its hall. Pave chooses a material that
 * the town can spare, looks for a door cell without a street and asks WayToHall for the cheapest
 * way. It then cuts the way into straight runs and builds them one by one, beginning near the
 * hall. A call ends after the first way on which something was laid, or at the first run that
 * cannot be built, so the network grows over many calls.
 */
#include <algorithm>
#include <array>
#include <climits>
#include <map>
#include <queue>

#include "base/coordinate.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/economy/costs.h"
#include "game/economy/holdings.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/map/chip_place_system.h"
#include "game/map/map_system.h"
#include "game/town/land_system.h"
#include "game/town/town_system.h"
#include "ruler.h"

// Builds a street from each door to the town hall, because people walk faster on streets.
namespace game {
namespace {

using Chip = MapChipData;

bool IsHallRing(World& world, Location cell) {
    const Entity* chip = MapSystem::GetMapChip(world, cell.x, cell.y, true);
    return IsAlive(chip) && chip->hasMapChip() &&
           chip->mapChip().GetData().category == Chip::CATEGORY_TOWNHALL_BOUNDARY;
}

Location Beside(Location cell, int dir) {
    return {cell.x + Direction::OFFSETS[dir].x, cell.y + Direction::OFFSETS[dir].y};
}

// The cells from a door to the paving around the hall. The way prefers existing streets and
// straight lines. Returns an empty list if there is no way.
std::vector<Location> WayToHall(Ruler& ruler, Location door, const Chip& paving) {
    // One new cell costs as much as four cells of existing street in a straight line, and a turn
    // onto a new cell costs 4 + 3 = 7. The limit of 200 allows at most 50 new cells in a row.
    constexpr int kStreet = 1, kNew = 4, kTurn = 3, kFar = 200;
    using Stop = std::array<int, 3>;  // x, y, and the direction of the last step
    // The direction is part of the key, because the price of the next step depends on it. The same
    // cell can therefore be known once for each direction of arrival.
    std::map<Stop, Stop> from;
    std::map<Stop, int> costs;
    std::priority_queue<std::pair<int, Stop>, std::vector<std::pair<int, Stop>>, std::greater<>>
        open;
    // The direction -1 makes the first step free of the price for a turn. It also marks the start,
    // where the walk back ends.
    Stop first{door.x, door.y, -1};
    open.push({costs[first] = 0, first});
    while (!open.empty()) {
        auto [cost, here] = open.top();
        open.pop();
        // A cheaper way to a stop adds a second entry and leaves the old one in the queue. If a
        // stop fell from 12 to 9, the entry with 12 is skipped here.
        if (cost > costs[here]) continue;
        Location cell{here[0], here[1]};
        // Each step costs something and the queue gives the lowest sum first, so the first ring
        // cell taken from it ends a cheapest way.
        if (IsHallRing(ruler.world, cell)) {
            std::vector<Location> way;
            // The walk goes backwards and leaves out the ring cell. The list therefore begins next
            // to the hall and ends with the door.
            for (Stop at = from[here]; at != first; at = from[at]) way.push_back({at[0], at[1]});
            way.push_back(door);
            return way;
        }
        for (int dir : Direction::DIRECTIONS) {
            Location next = Beside(cell, dir);
            // The ring counts as street, because no paving has to be possible there for the search
            // to arrive.
            bool street = ruler.IsStreet(next.x, next.y) || IsHallRing(ruler.world, next);
            if (!street &&
                ChipPlaceSystem::WhyNot(ruler.world, next.x, next.y, 0, &paving) != Refusal::None)
                continue;
            int sum =
                cost + (street ? kStreet : kNew) + (here[2] != -1 && here[2] != dir ? kTurn : 0);
            Stop stop{next.x, next.y, dir};
            auto known = costs.find(stop);
            if (sum > kFar || (known != costs.end() && known->second <= sum)) continue;
            costs[stop] = sum, from[stop] = here;
            open.push({sum, stop});
        }
    }
    return {};
}

// The material for streets, if the town has enough hay for it.
const Chip* Paving(Ruler& ruler) {
    constexpr int kPlenty = 50;  // percent of the limit
    const Chip* path = Chip::FirstDataCategoryOf(Chip::CATEGORY_ROAD);
    if (!path || !path->isFound()) return nullptr;
    auto costs = ChipPlaceSystem::GetCosts(1, *path);
    return std::ranges::all_of(costs,
                               [](const Cost& cost) {
                                   // Both sides are multiplied to stay with whole numbers: with a
                                   // limit of 300 the town needs 150.
                                   return AppData::GetPoint(cost.PointType) * 100 >=
                                          AppData::GetMaxPoint(cost.PointType) * kPlenty;
                               }) &&
                   ruler.Affords(costs)
               ? path
               : nullptr;
}

}  // namespace

// Builds one street at a time, in straight pieces.
bool Pave(Ruler& ruler) {
    constexpr int kSome = 3;
    Entity* town = ruler.town();
    // The key holds the id of the town, so each town has its own turn. Seldom comes last and is
    // asked only if the town could build at all.
    if (!town || ruler.HasAllHandsFull() || !ruler.Seldom(600000 + town->town().id, kSome))
        return false;
    const Chip* paving = Paving(ruler);
    if (!paving) return false;
    for (const Entity& land : ruler.world.GetSubSet(ComponentType::Land)) {
        const Entity* entrance =
            LandSystem::SearchMapChip(&land, Chip::TYPE_ENTRANCE, Chip::CATEGORY_ENTRANCE);
        if (!entrance || LandSystem::FindTown(land) != town) continue;
        Rect plot = land.land().ToRect();
        for (int dir : Direction::DIRECTIONS) {
            // The door is a cell beside the entrance but outside the plot. If it is a street
            // already, nothing is left to do on this side.
            Location door = Beside(At(*entrance), dir);
            if (plot.Contains(door.x, door.y) || ruler.IsStreet(door.x, door.y) ||
                ChipPlaceSystem::WhyNot(ruler.world, door.x, door.y, 0, paving) != Refusal::None)
                continue;
            std::vector<Location> way = WayToHall(ruler, door, *paving);
            bool laid = false;
            for (size_t i = 0; i < way.size();) {
                size_t end = i + 1;
                if (ruler.IsStreet(way[i].x, way[i].y)) {
                    i = end;
                    continue;
                }
                // A run goes on while the next cell is new and shares a row or column with its
                // first cell. For 5,5 then 6,5 then 7,5 then 7,6 the first run has three cells,
                // and 7,6 begins the next.
                auto goesOn = [&] {
                    return end < way.size() && !ruler.IsStreet(way[end].x, way[end].y) &&
                           (way[end].x == way[i].x || way[end].y == way[i].y);
                };
                while (goesOn()) end++;
                // The way can run towards smaller numbers, so the corner is the minimum on each
                // axis. From 7,5 to 5,5 the piece starts at 5,5 and is 3 wide and 1 high.
                Location a = way[i], b = way[end - 1];
                // Pieces already laid stay. The door is the last cell of the way, so it is still
                // unpaved, and a later call can search again from it and use the finished part as
                // cheap street.
                if (!ruler.Affords(ChipPlaceSystem::GetCosts(int(end - i), *paving)) ||
                    !ruler.Build(*paving, {std::min(a.x, b.x), std::min(a.y, b.y)},
                                 std::abs(a.x - b.x) + 1, std::abs(a.y - b.y) + 1))
                    return laid;
                laid = true;
                i = end;
            }
            if (laid) return true;
        }
    }
    return false;
}

}  // namespace game
