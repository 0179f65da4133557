#include <algorithm>
#include <tuple>

#include "game/data/data.h"
#include "game/data/param.h"
#include "game/data/research_data.h"
#include "game/data/script.h"
#include "game/data/traits.h"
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

std::vector<Cost> CostsOf(const Research& research) {
    const ResearchData& data = *research.data();
    std::vector<Cost> costs;
    for (int row = 0; row < data.costTypeNum(); row++)
        if (data.GetCostType(row) != -1)
            costs.push_back({data.GetCost(row), 0, data.GetCostType(row)});
    return costs;
}

// Hay, wood and food will come; nobody waits for the rest.
bool IsInReach(Ruler& ruler, const Research& research) {
    return std::ranges::all_of(CostsOf(research), [&](const Cost& cost) {
        bool rare = cost.PointType >= Param::Iron;
        return cost.Value <=
               (rare ? ruler.Spare(cost.PointType) : AppData::GetMaxPoint(cost.PointType));
    });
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
            research.checkResearchCount() && IsInReach(ruler, research) &&
            (!best || price(research) < price(*best)))
            best = &research;
    return best;
}

}  // namespace

bool Study(Ruler& ruler) {
    if (!ruler.town() || !AppData::IsMenuOpen(MenuSystem::MENU_RESEARCH)) return false;
    auto& researches = ruler.world.system<ResearchSystem>();
    Research* next = NextSubject(ruler);
    if (!next) return false;
    Entity* scholar = FreeScholar(ruler);
    if (!scholar) {
        ruler.report.shortOf["scholars"]++;
        return false;
    }
    ruler.world.system<TownSystem>().SetCurrentTown(scholar->resident().town);
    std::vector<Cost> costs = CostsOf(*next);
    if (!ruler.Affords(costs)) return ruler.SaveFor(costs), false;
    researches.AttachResearcher(*next, *scholar);
    for (int row = 0; row < int(costs.size()); row++) ResearchSystem::AddPoints(*next, row);
    ruler.builds |= researches.StartResearch(*next);
    ruler.Log("studies " + Language::LT(next->data()->name));
    return true;
}

}  // namespace game
