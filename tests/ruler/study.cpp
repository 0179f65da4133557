#include <algorithm>
#include <tuple>

#include "game/data/data.h"
#include "game/data/param.h"
#include "game/data/research_data.h"
#include "game/data/script.h"
#include "game/economy/holdings.h"
#include "game/economy/research_system.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/world.h"
#include "game/main/game_save.h"
#include "game/town/town_system.h"
#include "game/view/menu_system.h"
#include "language/language.h"
#include "ruler.h"

// Scholars take up a subject, the town brings material, and the real clock does the rest.
namespace game {
namespace {

Entity* FreeScholar(Ruler& ruler) {
    auto& researches = ruler.world.system<ResearchSystem>();
    for (Entity* e : ruler.people())
        if (ResearchSystem::CanResearch(*e) && !researches.IsAttached(*e)) return e;
    return nullptr;
}

// Hay, wood and food will come; for the rest nobody's time is spent on waiting.
bool IsThere(Ruler& ruler, const Research& research) {
    const ResearchData& data = *research.data();
    for (int row = 0; row < data.costTypeNum(); row++) {
        int type = data.GetCostType(row), cost = data.GetCost(row);
        if (cost > (type >= Param::Iron ? ruler.Spare(type) : AppData::GetMaxPoint(type))) {
            ruler.Lacks(type);
            return false;
        }
    }
    return true;
}

bool Brings(const Research& research, const std::set<int>& items) {
    return std::ranges::any_of(research.data()->effectScript, [&](const Ints& line) {
        return line[0] == Script::Item && items.contains(line[1]);
    });
}

// What somebody waits for, then new things before those that can be had again; of them what costs
// least, which stands on top.
Research* NextSubject(Ruler& ruler) {
    Research* best = nullptr;
    auto price = [&](const Research& research) {
        const ResearchData& data = *research.data();
        int sum = 0;
        for (int row = 0; row < data.costTypeNum(); row++) sum += data.GetCost(row);
        return std::tuple(!Brings(research, ruler.missing), research.researchCount, sum);
    };
    for (Research& research : ruler.world.system<ResearchSystem>().researches())
        if (research.state == Research::None && research.data()->isFound() &&
            research.checkResearchCount() && IsThere(ruler, research) &&
            (!best || price(research) < price(*best)))
            best = &research;
    return best;
}

}  // namespace

bool Study(Ruler& ruler) {
    if (!ruler.town() || !AppData::IsMenuOpen(MenuSystem::MENU_RESEARCH)) return false;
    auto& researches = ruler.world.system<ResearchSystem>();
    auto& towns = ruler.world.system<TownSystem>();
    for (Research& research : researches.researches()) {
        if (research.state == Research::PreparingPoints && research.town()) {
            towns.SetCurrentTown(research.town());
            const ResearchData& data = *research.data();
            for (int row = 0; row < data.costTypeNum(); row++) {
                int type = data.GetCostType(row);
                if (type == -1 || (*research.points)[row] >= data.GetCost(row)) continue;
                if (ruler.Spare(type) > 0) ResearchSystem::AddPoints(research, row);
                if ((*research.points)[row] < data.GetCost(row)) ruler.Lacks(type);
            }
        }
        if (research.state == Research::Startable && researches.StartResearch(research)) {
            ruler.Log("studies " + Language::LT(research.data()->name));
            return true;
        }
    }
    Research* next = NextSubject(ruler);
    if (!next) return false;
    Entity* scholar = FreeScholar(ruler);
    if (!scholar) {
        ruler.report.shortOf["scholars"]++;
        return false;
    }
    researches.AttachResearcher(*next, *scholar);
    return true;
}

}  // namespace game
