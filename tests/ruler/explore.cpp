/*
 * Decides where explorers go, and ends each call of Explore with the first action that succeeds.
 * People who are already out come first: they stay, get a new place or are called home. Then
 * suspended explorers are resumed, and only after that may somebody new leave. Places come from
 * Goals and Aim, with ore and AnyGoal as alternatives, and SendOut carries the choice out through
 * the game's own cursor and keys. The ruler keeps the places that proved useless in barren, and
 * the limit for the best people between calls.
 */
#include <algorithm>
#include <climits>
#include <functional>
#include <map>
#include <optional>
#include <utility>
#include <vector>

#include "app/keypad.h"
#include "base/cell_util.h"
#include "base/coordinate.h"
#include "game/combat/boss_conquest_system.h"
#include "game/combat/dispatch_area_select_system.h"
#include "game/combat/dispatch_system.h"
#include "game/common/app_data.h"
#include "game/data/area_data.h"
#include "game/data/data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/data/terrain_data.h"
#include "game/economy/holdings.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/area_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/components/treasure_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/area_system.h"
#include "game/map/map_hide_system.h"
#include "game/map/map_system.h"
#include "game/program/game_form.h"
#include "game/program/game_save.h"
#include "game/screens/people/resident_choice.h"
#include "game/town/town_system.h"
#include "game/view/menu_system.h"
#include "ruler.h"

// Explorers clear the mist, and get new energy when it is used up.
namespace game {
namespace {

bool IsMist(World& world, Location cell) {
    return MapHideSystem::GetSmoke(MapSystem::GetMapChip(world, cell.x, cell.y, false));
}
bool TouchesMist(World& world, Location cell) {
    return std::ranges::any_of(Direction::OFFSETS, [&](Location side) {
        return IsMist(world, {cell.x + side.x, cell.y + side.y});
    });
}

// Whether an explorer is strong enough for an area. With a stronger explorer at the same place,
// less strength is enough. Weak explorers are defeated again and again.
bool HoldsOut(Ruler& ruler, Entity& e, int areaLevel, bool beside = false) {
    // Both courage and the constants are percentages, hence the factor 10000. With a courage of
    // 100, an area of level 20 asks for an average level of 15 alone (20 * 100 * 75 / 10000), and
    // of 9 beside a stronger explorer.
    constexpr int kHarmless = 4, kAlone = 75, kBeside = 45;
    return areaLevel <= kHarmless ||
           Param::AverageHumanParamLevels(&e) * 10000 >=
               areaLevel * ruler.temper.courage * (beside ? kBeside : kAlone);
}
// The guard must be somebody else, must be on the way to or at a place inside the land, must not
// be down, and must have an average level of at least that of the area. Without the first test, a
// strong explorer would be their own guard.
bool IsGuarded(Ruler& ruler, const Entity& apprentice, const Rect& land, int level) {
    return std::ranges::any_of(ruler.world.system<DispatchSystem>().explorers(), [&](Entity* e) {
        return e != &apprentice && land.Contains(e->human().dispatchXi, e->human().dispatchYi) &&
               e->ai().state != HumanComponent::STATE_DOWN &&
               Param::AverageHumanParamLevels(e) >= level;
    });
}

// The value of training a person: the current strength, and the growth of the job's abilities.
int64_t Promise(Entity& e) {
    // HP counts 100 and each of the three fighting abilities 150 per point of growth. A job that
    // raises HP by 2 and the others by 1 has 200 + 450 = 650, and a person with an evaluation of
    // 100 then gets 65000.
    const JobData& job = e.human().job();
    int64_t growth = 100 * job.GetParamRaiseValue(Param::HP);
    for (int id : {Param::Attack, Param::Defense, Param::Agility})
        growth += 150 * job.GetParamRaiseValue(id);
    return growth * ResidentEvaluation(e);
}

// The strongest people may go everywhere, because nobody else can do it better.
bool IsAmongTheBest(Ruler& ruler, Entity& e) {
    constexpr size_t kFew = 4;
    // The exchange stores the current look and returns the one of the last ranking, so people are
    // ranked again only when the look has changed. Later calls in the same look use the stored
    // limit.
    if (std::exchange(ruler.rankedAt, ruler.report.looks) != ruler.report.looks) {
        std::vector<int> all;
        for (Entity* other : ruler.people())
            if (!other->human().job().isKing()) all.push_back(ResidentEvaluation(*other));
        std::ranges::sort(all, std::greater{});
        // The limit is the fourth highest evaluation: 90, 80, 70, 60 and 50 give 60. People who
        // equal it pass too, so there can be more than four. With fewer than four people the limit
        // is 0, and nobody is held back by the ranking.
        ruler.leastOfTheBest = all.size() < kFew ? 0 : all[kFew - 1];
    }
    return ResidentEvaluation(e) >= ruler.leastOfTheBest;
}
bool MayGo(Ruler& ruler, Entity& e, Location to) {
    const auto& areas = ruler.world.system<AreaSystem>();
    const MapComponent& map = ruler.world.map();
    const Entity* area = areas.GetArea(to.x, to.y);
    // Cells that belong to no living area have no level to compare, so anyone may go there.
    if (!IsAlive(area)) return true;
    int level = area->area().GetData().level;
    Location corner = areas.AreaIndexToLocation(areas.AreaIndexOfContains(to.x, to.y));
    Rect land{corner.x, corner.y, map.areaWidth, map.areaHeight};
    // The guard is looked for in the whole area, not only near the cell.
    return HoldsOut(ruler, e, level, IsGuarded(ruler, e, land, level)) || IsAmongTheBest(ruler, e);
}

// An area that should be explored: its boss was not found yet, or nobody has entered it. Near areas
// with a low level come first.
struct Goal {
    // Goals are sorted by cost, the lowest first, and a cost may be negative. The place in at is
    // what an explorer should get close to, while land covers the whole area.
    int cost = 0, level = 0;
    Location at;
    Rect land;
};
std::vector<Goal> Goals(Ruler& ruler, Location home) {
    constexpr int kLevel = 8, kEntered = 60, kLamp = 60;
    const auto& areas = ruler.world.system<AreaSystem>();
    const auto& bosses = ruler.world.system<BossConquestSystem>();
    const MapComponent& map = ruler.world.map();
    std::vector<Goal> goals;
    for (int i = 0; i < areas.areasNum(); i++) {
        Index index{i % areas.areaColsNum(), i / areas.areaColsNum()};
        const Entity* area = areas.GetArea(index);
        int state = AreaSystem::GetAreaState(area);
        // Areas in any other state are no goals at all.
        if (!IsAlive(area) || (state != AreaData::STATE_OPENED && state != AreaData::STATE_CLOSED))
            continue;
        const AreaData& data = area->area().GetData();
        Location corner = areas.AreaIndexToLocation(index);
        Goal goal{.level = data.level,
                  .at = areas.GetCenter(index),
                  .land = {corner.x, corner.y, map.areaWidth, map.areaHeight}};
        // The distance is measured to the centre, even if the goal moves to the boss below. A
        // distance of 30 and a level of 5 cost 30 + 5 * 8 = 70. If the area is already open this
        // falls to 10, and with a unique boss to -50.
        goal.cost = Distance(home, goal.at) + data.level * kLevel;
        constexpr int kUnique = -1;  // monsters that guard a lamp, and the last boss
        // A boss of -1 means that there is none, so this must be tested before the monster is
        // looked up.
        if (data.boss != -1 && Data::monsterData.Get(data.boss).group == kUnique)
            goal.cost -= kLamp;
        if (state == AreaData::STATE_OPENED) {
            const BossConquest* boss = bosses.SearchConquest(data);
            // Once the boss is no longer hidden, exploring has done its part here. An open area
            // without a conquest stays a goal.
            if (boss && boss->state != BossConquest::Hidden) continue;
            // A hidden boss that already exists on the map gives a better target than the centre.
            if (boss && boss->boss()) goal.at = At(*boss->boss());
            goal.cost -= kEntered;
        }
        goals.push_back(goal);
    }
    std::ranges::stable_sort(goals, {}, &Goal::cost);
    return goals;
}

// Finds a place at the edge of the mist, as near as possible to the goal. Places that were explored
// without a result are left out, because a river or a rock may be in the way. Returns nothing if
// there is no such place; then the game itself finds some mist.
std::optional<Location> Aim(Ruler& ruler, Entity& explorer, Location home) {
    // At most kTogether explorers share an area, and kRim widens the area that is searched.
    constexpr int kTogether = 3, kRim = 2, kMuch = 2;
    bool goesAnywhere = IsAmongTheBest(ruler, explorer);
    const auto& choice = ruler.world.system<DispatchAreaSelectSystem>();
    Entities away = ruler.world.system<DispatchSystem>().explorers();
    // Much weaker explorers do not count, because they do not get far.
    std::erase_if(away, [&, own = ResidentEvaluation(explorer)](Entity* e) {
        // With an evaluation of 100 for this explorer, somebody with 49 is left out and somebody
        // with 50 counts. The explorer is left out too, so that they do not take up a place in
        // their own area.
        return e == &explorer || ResidentEvaluation(*e) * kMuch < own;
    });
    for (const Goal& goal : Goals(ruler, home)) {
        if (!goesAnywhere && !HoldsOut(ruler, explorer, goal.level,
                                       IsGuarded(ruler, explorer, goal.land, goal.level)))
            continue;
        Rect land = RectUtil::GetRangeRect(goal.land.x, goal.land.y, goal.land.width,
                                           goal.land.height, kRim);
        // Explorers who have finished their round there no longer count, because they are about to
        // move on.
        auto there = std::ranges::count_if(away, [&](const Entity* e) {
            return !e->human().Check(HumanComponent::FLAG_EXPLORED_ROUND) &&
                   land.Contains(e->human().dispatchXi, e->human().dispatchYi);
        });
        // A crowded area is skipped, and the next goal in the order of cost gets its chance.
        if (there >= kTogether) continue;
        std::optional<Location> best;
        int nearest = INT_MAX;
        for (int y = land.y; y < land.y + land.height; y++)
            for (int x = land.x; x < land.x + land.width; x++) {
                Location cell{x, y};
                int way = Distance(cell, goal.at);
                // The cheap comparison of distances comes first, so that the other tests only run
                // for cells that would be an improvement. Of equally near cells, the first one in
                // reading order stays.
                if (way < nearest && !ruler.barren.contains({x, y}) &&
                    choice.CheckDispatch(x, y, false, false) && TouchesMist(ruler.world, cell))
                    nearest = way, best = cell;
            }
        // The first goal with a usable cell wins, even if a later goal has a cell nearer to home.
        if (best) return best;
    }
    return {};
}

// Iron and magic stone are only found in some places. Explorers who are sent there bring them home.
std::optional<int> Needs() {
    constexpr int kFew = 20;
    // The limit stays below the maximum, so that a full store never counts as short. With room for
    // 10, the limit is 9, and a stock of 9 is enough. Iron is checked first, so magic stone has to
    // wait while iron is short.
    for (int type : {Param::Iron, Param::MagicStone})
        if (AppData::GetPoint(type) < std::min(kFew, AppData::GetMaxPoint(type) - 1)) return type;
    return {};
}
bool Yields(World& world, Location cell, int type) {
    const Entity* ground = MapSystem::GetMapChip(world, cell.x, cell.y, false);
    if (!IsAlive(ground) || !ground->hasMapChip()) return false;
    const auto& points = ground->mapChip().GetData().terrainData().materialPoints;
    // The type serves as an index into the points of the terrain, whose list may be too short to
    // contain it.
    return int(points.size()) > type && points[size_t(type)] > 0;
}
std::optional<Location> FindOre(Ruler& ruler, Location home, int type) {
    constexpr int kFar = 60;
    auto& choice = ruler.world.system<DispatchAreaSelectSystem>();
    // The first match is taken, so the order in which GetRange lists the cells decides which ore
    // is found.
    for (const auto& [cell, _] : CellUtil::GetRange(home.x, home.y, kFar, false))
        if (Yields(ruler.world, cell, type) && choice.CheckDispatch(cell.x, cell.y, false, false))
            return cell;
    return {};
}

// Keeps some energy for parties.
bool CanSpare(int energy) {
    constexpr int kForFights = 30;  // percent
    // With a maximum of 200, 60 must remain. From 100, a cost of 40 is allowed and 41 is not.
    return AppData::GetStamina() - energy >= AppData::GetMaxStamina() * kForFights / 100;
}

// The nearest mist or hidden chest, for explorers without an aim.
std::optional<Location> AnyGoal(Ruler& ruler, Location home) {
    // Unlike Aim, this pays no attention to areas and their levels, which is why the callers only
    // let it happen for the best people.
    const auto& choice = ruler.world.system<DispatchAreaSelectSystem>();
    const auto& dispatchs = ruler.world.system<DispatchSystem>();
    std::optional<Location> best;
    auto offer = [&](Location at) {
        // Cells that another explorer already has as a destination are left out.
        if ((!best || Distance(home, at) < Distance(home, *best)) &&
            choice.CheckDispatch(at.x, at.y, false, false) && !dispatchs.SearchDispatch(at.x, at.y))
            best = at;
    };
    const MapComponent& map = ruler.world.map();
    for (int y = 0; y < map.height; y++)
        for (int x = 0; x < map.width; x++)
            if (!ruler.barren.contains({x, y}) && TouchesMist(ruler.world, {x, y})) offer({x, y});
    // Chests are only considered if the whole map offers no cell at the edge of the mist.
    if (best) return best;
    for (const Entity& chest :
         ruler.world.GetSubSet(Filter::And(ComponentType::Treasure, ComponentType::Cell)))
        if (!chest.treasure().isOpenable) offer(At(chest));
    return best;
}

// Sends out an explorer, as the list of people does.
bool SendOut(Ruler& ruler, Entity& explorer, bool isAway, std::optional<Location> place = {}) {
    // The explorer must be a resident of a town with a hall, because distances are measured from
    // there. A given place is used as it is; otherwise Aim chooses, and AnyGoal helps out for the
    // best people.
    const Entity* hall = explorer.resident().town->town().townhall;
    const MapComponent& map = ruler.world.map();
    if (!place) place = Aim(ruler, explorer, At(*hall));
    if (!place && IsAmongTheBest(ruler, explorer)) place = AnyGoal(ruler, At(*hall));
    if (!place) return false;
    Pos goal = Coordinate::CellLocationToIsometric(place->x, place->y, map.stepX, map.stepZ);
    // The cursor has to be in place before the choice opens and the game takes its step.
    AppData::Get().frmGame_->SetCursor(goal.x, goal.y);
    auto& choice = ruler.world.system<DispatchAreaSelectSystem>();
    choice.SetExplorer(explorer, isAway);
    ruler.Step();
    // The game may have settled on another cell than the one that was asked for, so the cost and
    // the checks below use the cell it really chose.
    Location there = choice.cursorLocation();
    // Somebody who is already away gains nothing from the same destination. The result false lets
    // Explore call them home instead if they have finished their round.
    if (isAway && there == Location{explorer.human().dispatchXi, explorer.human().dispatchYi})
        return ruler.CloseAll(), false;
    int cost =
        DispatchAreaSelectSystem::GetCost(explorer.resident().town, there.x, there.y, explorer);
    if (CanSpare(cost))
        ruler.Key(KEY_SELECT);
    else
        ruler.report.shortOf["stamina"]++;
    ruler.CloseAll();
    // Pressing the key does not prove that the explorer left, so success is read from the person's
    // own flag and destination. If the key was not pressed, an explorer who was away still has the
    // old destination and does not pass.
    bool left = explorer.human().Check(HumanComponent::FLAG_DISPATCH) &&
                Location{explorer.human().dispatchXi, explorer.human().dispatchYi} == there;
    if (left)
        ruler.Log(fmt::format("sends {} to {}, {} for {}", explorer.human().name, there.x, there.y,
                              cost));
    return left;
}

// Calls an explorer home who is too weak, or who has explored everything there.
bool CallHome(Ruler& ruler, Entity& explorer, std::string_view why) {
    ruler.Log(fmt::format("calls {} home, {}", explorer.human().name, why));
    ruler.world.system<DispatchSystem>().CancelExplore(explorer);
    // The result is always true, so that Explore can return it directly as the action of this
    // call.
    return true;
}

bool HidesChest(World& world, Location at) {
    for (const Entity& chest :
         world.GetSubSet(Filter::And(ComponentType::Treasure, ComponentType::Cell)))
        if (At(chest) == at && !chest.treasure().isOpenable) return true;
    return false;
}

// People who can leave now.
Entities Candidates(Ruler& ruler) {
    // People stay in a new town until there are enough others to build it.
    constexpr int kSome = 5;
    // This only matters with more than one town. A town that is full below kSome residents does
    // not hold its people back, since nobody else could move in anyway.
    auto isNeeded = [&](const Entity* e) {
        const Entity* town = e->resident().town;
        return ruler.world.system<TownSystem>().townsCount() > 1 &&
               TownSystem::CountResidents(ruler.world, town) < kSome &&
               !TownSystem::IsResidentsFull(ruler.world, town);
    };
    Entities people = ruler.people();
    std::erase_if(people, [&](Entity* e) {
        // People who are on their way, in a conquest, awaited, down or asleep are left out, as are
        // the king and anyone with less than 60 percent of their HP.
        return !DispatchSystem::CanDispatch(*e) || isNeeded(e) ||
               e->human().Check(HumanComponent::FLAG_DISPATCH | HumanComponent::FLAG_CONQUEST) ||
               ruler.awaited.contains(e) || e->human().job().isKing() ||
               e->ai().state == HumanComponent::STATE_DOWN ||
               e->ai().state == HumanComponent::STATE_SLEEP || Param::GetRate(e, Param::HP) < 60;
    });
    return people;
}

}  // namespace

bool Explore(Ruler& ruler) {
    if (!ruler.town() || !AppData::IsMenuOpen(MenuSystem::MENU_DISPATCH)) return false;
    auto& dispatchs = ruler.world.system<DispatchSystem>();
    Entities people = Candidates(ruler);
    auto needed = Needs();
    bool fetches = false;
    for (Entity* e : dispatchs.explorers()) {
        Location there{e->human().dispatchXi, e->human().dispatchYi};
        // One explorer on a cell with the needed material is enough and stays there. Any others on
        // such cells are treated like ordinary explorers, and nobody new is sent for ore while
        // fetches is set.
        if (needed && !fetches && Yields(ruler.world, there, *needed)) {
            fetches = true;
            continue;
        }
        if (e->human().Check(HumanComponent::FLAG_CONQUEST)) continue;
        // This is tested again for people who are already out, because a guard may have left or
        // gone down since they were sent.
        if (!MayGo(ruler, *e, there)) return CallHome(ruler, *e, "who is too weak");
        if (HidesChest(ruler.world, there)) continue;  // the explorer will find it
        bool touchesMist = TouchesMist(ruler.world, there);
        bool hasGoneRound = e->human().Check(HumanComponent::FLAG_EXPLORED_ROUND);
        // There is still mist next to the place and the round is not finished, so the explorer is
        // left to work.
        if (!hasGoneRound && touchesMist) continue;
        // After the line above, mist can only be left here if the round is finished. The place is
        // remembered, so that Aim and AnyGoal do not choose it again.
        if (touchesMist) ruler.barren.insert({there.x, there.y});
        if (SendOut(ruler, *e, true)) return true;
        // Without a new place, only those who have finished their round go home. The others stay
        // where they are.
        if (hasGoneRound) return CallHome(ruler, *e, "who has seen it all");
    }
    Entities waiting;
    for (Entity* town : ruler.world.system<TownSystem>().towns())
        for (Entity* e : dispatchs.SearchSuspendedExplorers(town)) waiting.push_back(e);
    if (!waiting.empty()) {
        // All suspended explorers are resumed together or not at all. If there is too little
        // stamina, the call goes on, and the next test decides about new explorers.
        if (!CanSpare(dispatchs.GetResumeCost(waiting))) {
            ruler.report.shortOf["stamina"]++;
        } else {
            dispatchs.PayAndResume(waiting);
            ruler.CloseAll();
            return true;
        }
    }
    // A cost of 0 asks whether the reserve for parties is still whole. If not, nobody new leaves.
    if (!CanSpare(0)) return false;
    constexpr int kShare = 4;  // this part of the people may be away
    // With 11 people, 2 may be away, and with 3 people still 1, because of the lower limit.
    if (int(dispatchs.explorers().size()) >= std::max(int(ruler.people().size()) / kShare, 1))
        return false;
    if (people.empty()) return false;
    // Explorers bring fame to their own town.
    std::ranges::stable_sort(people, std::greater{}, [](Entity* e) {
        // People whose town cannot rise in rank yet come first, and the promise decides among
        // them.
        return std::pair(!TownSystem::CanRankup(e->resident().town), Promise(*e));
    });
    // A search without a result is stored too, so that it is not repeated for each person of the
    // same hall.
    std::map<Entity*, std::optional<Location>> ores;  // the nearest ore for each hall
    for (Entity* e : people) {
        Entity* hall = e->resident().town->town().townhall;
        Location home = At(*hall);
        std::optional<Location> place;
        // The first explorer never goes for ore, so that clearing the mist has begun before
        // somebody fetches material.
        if (needed && !fetches && !dispatchs.explorers().empty()) {
            if (!ores.contains(hall)) ores[hall] = FindOre(ruler, home, *needed);
            place = ores[hall];
        }
        // If there is no ore or this person is too weak for its area, they look for mist like the
        // others.
        if (!place || !MayGo(ruler, *e, *place)) place = Aim(ruler, *e, home);
        // The best people are sent even without a place, because SendOut can still find one with
        // AnyGoal. The loop ends with the first person who is tried, whether they leave or not.
        if (place || IsAmongTheBest(ruler, *e)) return SendOut(ruler, *e, false, place);
    }
    return false;
}

// A ruler with little time sends explorers before building anything.
bool LookAfterExplorers(Ruler& ruler) {
    constexpr int kSeconds = 180;
    // The time is turned into a number of looks: with a look every 30 seconds, 180 seconds are 6
    // looks. The value of lookEvery must not be 0.
    return ruler.Seldom(53, kSeconds / ruler.temper.lookEvery) && Explore(ruler);
}

}  // namespace game
