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
#include "game/data/param.h"
#include "game/economy/holdings.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/world.h"
#include "game/main/app_data.h"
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

bool SeesMist(const Entity& explorer) {
    World& world = explorer.world();
    const HumanComponent& human = explorer.human();
    int reach = DispatchAreaSelectSystem::GetDispatchRange(explorer);
    for (const auto& [cell, _] :
         CellUtil::GetRange(human.dispatchXi, human.dispatchYi, reach, true))
        if (MapHideSystem::GetSmoke(MapSystem::GetMapChip(world, cell.x, cell.y, true)))
            return true;
    return false;
}

// Where a boss waits behind the mist: as near as one can get to the middle of the nearest area that
// has been entered. Nothing: the view finds the nearest mist by itself.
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
            if (choice.CheckDispatch(cell.x, cell.y, false, false)) {
                nearest = way, best = cell;
                break;
            }
    }
    return best;
}

// As if he were chosen from the list.
bool SendOut(Ruler& ruler, Entity& explorer, bool isAway) {
    const Entity* hall = explorer.resident().town->town().townhall;
    const MapComponent& map = ruler.world.map();
    Location goal = Aim(ruler, At(*hall)).value_or(At(*hall));
    Pos home = Coordinate::CellLocationToIsometric(goal.x, goal.y, map.stepX, map.stepZ);
    AppData::Get().frmGame_->SetCursor(home.x, home.y);
    auto& choice = ruler.world.system<DispatchAreaSelectSystem>();
    choice.Choose(explorer, isAway);
    ruler.Step();
    Location there = choice.cursorLocation();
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
    for (Entity* e : dispatchs.explorers())
        if (e->human().Check(HumanComponent::FLAG_EXPLORED_ROUND) && !SeesMist(*e) &&
            SendOut(ruler, *e, true))
            return true;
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
    return SendOut(
        ruler,
        **std::ranges::max_element(people, {}, [](Entity* e) { return ResidentEvaluation(*e); }),
        false);
}

}  // namespace game
