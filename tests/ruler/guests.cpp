/*
 * Works through the ports and returns true at the first one where the ruler acted, so the other
 * ports wait for a later call. A port that is still independent is opened first. For a port of a
 * town, ShowTheWay follows the chain of signposts from the port to the town hall and adds at most
 * one post; only when that returns false may TouchSign call a ship. Whether a port was opened or a
 * ship came is judged by looking at the world again afterwards, not by the press itself.
 */
#include <algorithm>
#include <climits>

#include "app/touch.h"
#include "base/bit_util.h"
#include "base/cell_util.h"
#include "game/common/app_data.h"
#include "game/common/currency.h"
#include "game/data/area_data.h"
#include "game/data/facility_data.h"
#include "game/data/map_chip_data.h"
#include "game/economy/facility_buttons.h"
#include "game/economy/holdings.h"
#include "game/ecs/components/construction_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/map/area_system.h"
#include "game/map/chip_place_system.h"
#include "game/town/town_system.h"
#include "game/town/visitor_system.h"
#include "game/view/button_ids.h"
#include "game/view/touch_kind.h"
#include "ruler.h"

// Guests arrive by ship, follow signposts to the shops, and leave coins there.
namespace game {
namespace {

using Chip = MapChipData;

// Counts only the longer of the two axes, so a diagonal step is as long as a straight one: (0, 0)
// and (3, -7) are 7 apart.
int Apart(Location a, Location b) { return std::max(std::abs(a.x - b.x), std::abs(a.y - b.y)); }

// Returns true if the ruler has tried to place a signpost.
bool ShowTheWay(Ruler& ruler, Location from, Location to) {
    constexpr int kStep = 10;
    const Chip* post = Chip::FirstDataCategoryOf(Chip::CATEGORY_SIGNBOARD);
    if (!post || !post->isFound()) return false;
    std::vector<Location> posts;
    for (const Entity& e : ruler.world.GetSubSet(ComponentType::Facility))
        if (e.hasMapChip() && e.hasCell() && !e.hasConstruction() &&
            e.mapChip().GetData().id == post->id)
            posts.push_back(At(e));
    // Sites count as well, so a post still being built already extends the chain and is not
    // ordered twice.
    for (const Entity& e : ruler.world.GetSubSet(ComponentType::Construction))
        if (e.construction().GetData().id == post->id) posts.push_back(At(e));
    int reach = post->facilityData().validRange - 2;
    // Hops from post to post, each time to the one in reach that lies nearest to the target. A hop
    // must come strictly nearer, so the walk ends. The test for the start makes it look for a
    // first post even if the target is already in reach.
    for (Location here = from; here == from || Apart(here, to) > reach;) {
        Location next = here;
        for (Location at : posts)
            if (Apart(at, here) <= reach && Apart(at, to) < Apart(next, to)) next = at;
        if (next != here) {
            here = next;
            continue;
        }
        auto step = [=](int a, int b) { return a + std::clamp(b - a, -kStep, kStep); };
        // At most ten cells on each axis: from (0, 0) towards (25, 4) the goal is (10, 4).
        Location goal{step(here.x, to.x), step(here.y, to.y)};
        if (!ruler.Affords(ChipPlaceSystem::GetCosts(1, *post))) return false;
        // Takes the first cell that will do, not the best one. It must be in reach of the last
        // post and nearer to the target, or the next walk could not hop to it.
        for (const auto& [cell, _] : CellUtil::GetRange(goal.x, goal.y, 6, true))
            if (Apart(cell, here) <= reach && Apart(cell, to) < Apart(here, to) &&
                ChipPlaceSystem::WhyNot(ruler.world, cell.x, cell.y, 0, post) == Refusal::None)
                return ruler.Build(*post, cell);
        return false;
    }
    return false;
}

bool HasShip(VisitorSystem& visitors, const Entity& port) {
    return std::ranges::count(visitors.ships(), port.id(), &Ship::PortId) > 0;
}

// The button above the port contains the number of the port.
void TouchSign(Ruler& ruler, Entity& port) {
    auto region = std::make_shared<TouchComponent>();
    region->id = ID_BUTTON;
    region->value = ButtonIds::CallShip;
    // The id of the port travels in two parts, as the fifth and sixth arguments.
    auto [high, low] = BitUtil::Split(port.id());
    region->option.args = {0, 0, 0, 0, high, low};
    ruler.world.Send(EventType::ButtonTouch,
                     TouchEvent{.type = TouchEvent::TYPE_CLICK, .component = region}, nullptr);
    ruler.Step();
    ruler.CloseAll();  // this pays the price
}

}  // namespace

bool Guests(Ruler& ruler) {
    constexpr int kSome = 5;
    auto& visitors = ruler.world.system<VisitorSystem>();
    for (Entity* port : visitors.ports()) {
        Location gate = At(*port);
        if (port->mapChip().GetData().category == Chip::CATEGORY_GATE &&
            ruler.world.system<AreaSystem>().GetAreaState(gate.x, gate.y) !=
                AreaData::STATE_EXPLORED)
            continue;
        if (port->facility().isIndependence()) {
            if (!ruler.Seldom(200000 + port->id(), kSome)) continue;
            PressFacilityButton(ButtonIds::BelongTown, *port);
            ruler.Press(0);
            ruler.CloseAll();
            ruler.Log(port->facility().isIndependence() ? "cannot open the port"
                                                        : "opens the port");
            return true;
        }
        Entity* town = port->facility().belongTown;
        ruler.world.system<TownSystem>().SetCurrentTown(town);
        if (ShowTheWay(ruler, gate, At(*town->town().townhall))) return true;
        const FacilityComponent& facility = port->facility();
        const FacilityData& data = facility.GetData();
        Cost fare{data.GetWorkCost(facility.limitLevel()), AppData::CURRENCY_POINT,
                  data.workCostType};
        // Seldom is asked last, so only for a port without a ship whose fare the ruler can pay.
        if (HasShip(visitors, *port) || !ruler.Affords({{fare}}) ||
            !ruler.Seldom(300000 + port->id(), kSome))
            continue;
        TouchSign(ruler, *port);
        ruler.Log(HasShip(visitors, *port) ? "calls a ship" : "cannot call a ship");
        return true;
    }
    return false;
}

}  // namespace game
