#include <algorithm>
#include <climits>
#include <optional>

#include "app/keypad.h"
#include "base/cell_util.h"
#include "game/ai/senses.h"
#include "game/combat/dispatch_area_select_system.h"
#include "game/combat/dispatch_system.h"
#include "game/data/area_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/terrain_data.h"
#include "game/economy/holdings.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/world.h"
#include "game/main/app_data.h"
#include "game/main/direction.h"
#include "game/main/game_form.h"
#include "game/main/game_save.h"
#include "game/map/area_system.h"
#include "game/map/map_hide_system.h"
#include "game/map/map_system.h"
#include "game/screens/people/resident_choice.h"
#include "game/town/town_system.h"
#include "game/view/menu_system.h"
#include "ruler.h"

// People go out into the mist, and come back for more energy.
namespace game {
namespace {

bool TouchesMist(World& world, Location cell) {
    return std::ranges::any_of(Direction::OFFSETS, [&](Location side) {
        return MapHideSystem::GetSmoke(
            MapSystem::GetMapChip(world, cell.x + side.x, cell.y + side.y, false));
    });
}

// Where a boss waits behind the mist: at its rim, as near as one can get to the middle of the
// nearest area that has been entered. Nothing: the view finds the nearest mist by itself.
std::optional<Location> Aim(Ruler& ruler, Location home) {
    constexpr int kArea = 8;
    auto& choice = ruler.world.system<DispatchAreaSelectSystem>();
    const auto& areas = ruler.world.system<AreaSystem>();
    std::optional<Location> best;
    int nearest = INT_MAX;
    for (int i = 0; i < areas.areasNum(); i++) {
        Index index{i % areas.areaColsNum(), i / areas.areaColsNum()};
        if (AreaSystem::GetAreaState(areas.GetArea(index)) != AreaData::STATE_OPENED) continue;
        Location middle = areas.GetCenter(index);
        int way = Distance(home, middle);
        if (way >= nearest) continue;
        for (const auto& [cell, _] : CellUtil::GetRange(middle.x, middle.y, 2 * kArea, true))
            if (choice.CheckDispatch(cell.x, cell.y, false, false) &&
                TouchesMist(ruler.world, cell)) {
                nearest = way, best = cell;
                break;
            }
    }
    return best;
}

// Iron and magic stone lie about in places of their own: whoever is sent there brings them home.
std::optional<int> Needs() {
    constexpr int kFew = 20;
    for (int type : {Param::Iron, Param::MagicStone})
        if (AppData::GetPoint(type) < std::min(kFew, AppData::GetMaxPoint(type) - 1)) return type;
    return {};
}
bool Yields(World& world, Location cell, int type) {
    const Entity* ground = MapSystem::GetMapChip(world, cell.x, cell.y, false);
    if (!IsAlive(ground) || !ground->hasMapChip()) return false;
    const auto& points = ground->mapChip().GetData().terrainData().materialPoints;
    return int(points.size()) > type && points[size_t(type)] > 0;
}
std::optional<Location> FindOre(Ruler& ruler, Location home, int type) {
    constexpr int kFar = 60;
    auto& choice = ruler.world.system<DispatchAreaSelectSystem>();
    for (const auto& [cell, _] : CellUtil::GetRange(home.x, home.y, kFar, false))
        if (Yields(ruler.world, cell, type) && choice.CheckDispatch(cell.x, cell.y, false, false))
            return cell;
    return {};
}

// As if he were chosen from the list.
bool SendOut(Ruler& ruler, Entity& explorer, bool isAway, std::optional<Location> place = {}) {
    const Entity* hall = explorer.resident().town->town().townhall;
    const MapComponent& map = ruler.world.map();
    Location goal = place ? *place : Aim(ruler, At(*hall)).value_or(At(*hall));
    Pos home = Coordinate::CellLocationToIsometric(goal.x, goal.y, map.stepX, map.stepZ);
    AppData::Get().frmGame_->SetCursor(home.x, home.y);
    auto& choice = ruler.world.system<DispatchAreaSelectSystem>();
    choice.Choose(explorer, isAway);
    ruler.Step();
    Location there = choice.cursorLocation();
    if (isAway && there == Location{explorer.human().dispatchXi, explorer.human().dispatchYi})
        return ruler.CloseAll(), false;
    int cost =
        DispatchAreaSelectSystem::GetCost(explorer.resident().town, there.x, there.y, explorer);
    if (AppData::CheckStamina(cost))
        ruler.Key(KEY_SELECT);
    else
        ruler.report.shortOf["stamina"]++;
    ruler.CloseAll();
    bool left = explorer.human().Check(HumanComponent::FLAG_DISPATCH) &&
                Location{explorer.human().dispatchXi, explorer.human().dispatchYi} == there;
    if (left)
        ruler.Log(fmt::format("sends {} to {}, {} for {}", explorer.human().name, there.x, there.y,
                              cost));
    return left;
}

}  // namespace

bool Explore(Ruler& ruler) {
    if (!ruler.town() || !AppData::IsMenuOpen(MenuSystem::MENU_DISPATCH)) return false;
    auto& dispatchs = ruler.world.system<DispatchSystem>();
    auto needed = Needs();
    bool fetches = false;
    for (Entity* e : dispatchs.explorers()) {
        Location there{e->human().dispatchXi, e->human().dispatchYi};
        if (needed && !fetches && Yields(ruler.world, there, *needed)) {
            fetches = true;
            continue;
        }
        if (e->human().Check(HumanComponent::FLAG_EXPLORED_ROUND) && SendOut(ruler, *e, true))
            return true;
    }
    Entities waiting;
    for (Entity* town : ruler.world.system<TownSystem>().towns())
        for (Entity* e : dispatchs.SearchSuspendedExplorers(town)) waiting.push_back(e);
    if (!waiting.empty()) {
        if (!AppData::CheckStamina(dispatchs.GetResumeCost(waiting))) {
            ruler.report.shortOf["stamina"]++;
        } else {
            dispatchs.PayAndResume(waiting);
            ruler.CloseAll();
            return true;
        }
    }
    Entities people = ruler.people();
    constexpr int kShare = 3;  // of the people may be away
    if (int(dispatchs.explorers().size()) >= std::max(int(people.size()) / kShare, 1)) return false;
    std::erase_if(people, [](Entity* e) {
        return !DispatchSystem::CanDispatch(*e) ||
               e->human().Check(HumanComponent::FLAG_DISPATCH | HumanComponent::FLAG_CONQUEST) ||
               e->human().job().isKing() || e->ai().state == HumanComponent::STATE_DOWN ||
               e->ai().state == HumanComponent::STATE_SLEEP || Param::GetRate(e, Param::HP) < 60;
    });
    if (people.empty()) return false;
    Entity& best =
        **std::ranges::max_element(people, {}, [](Entity* e) { return ResidentEvaluation(*e); });
    std::optional<Location> ore;
    if (needed && !fetches && !dispatchs.explorers().empty())
        ore = FindOre(ruler, At(*best.resident().town->town().townhall), *needed);
    return SendOut(ruler, best, false, ore);
}

}  // namespace game
