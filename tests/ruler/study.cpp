/*
 * Brings free scholars and research subjects together and pays for the subjects out of the towns'
 * stores. Study goes through the scholars, makes the town of each one the current town, chooses a
 * subject, attaches the scholar and makes a first payment. PayForStudies makes the further
 * payments for subjects of the current town. Both use Pay, which also starts the research as soon
 * as it is startable.
 */
#include <algorithm>
#include <tuple>

#include "game/data/data.h"
#include "game/data/data_cache.h"
#include "game/data/item_data.h"
#include "game/data/param.h"
#include "game/data/research_data.h"
#include "game/data/script.h"
#include "game/data/traits.h"
#include "game/economy/holdings.h"
#include "game/economy/research_system.h"
#include "game/economy/trade.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/world.h"
#include "game/program/game_save.h"
#include "game/town/town_system.h"
#include "game/view/menu_system.h"
#include "language/language.h"
#include "ruler.h"

// Research needs a scholar, materials from the town, and real time.
namespace game {
namespace {

Entities FreeScholars(Ruler& ruler) {
    Entities people = ruler.people();
    std::erase_if(people, [&](const Entity* e) {
        return !ResearchSystem::CanResearch(*e) ||
               ruler.world.system<ResearchSystem>().IsAttached(*e);
    });
    return people;
}

std::vector<Cost> CostsOf(const Research& research) {
    const ResearchData& data = *research.data();
    std::vector<Cost> costs;
    for (int row = 0; row < data.costTypeNum(); row++)
        if (data.GetCostType(row) != -1)
            costs.push_back({data.GetCost(row), 0, data.GetCostType(row)});
    return costs;
}

// Whether the town can pay for a research subject. The price can be paid in parts: there will be
// more of common materials, but rare ones must be there already.
bool IsInReach(Ruler& ruler, const Research& research) {
    return std::ranges::all_of(CostsOf(research), [&](const Cost& cost) {
        // This relies on the order of the point types: everything from Iron on is rare.
        bool rare = cost.PointType >= Param::Iron;
        // A common material is in reach if it runs over, or if its price is not above the storage
        // limit. With a limit of 200, a price of 300 is in reach only while the material runs
        // over. A rare one must be spare in full.
        return (!rare && RunsOver(cost.PointType)) ||
               cost.Value <=
                   (rare ? ruler.Spare(cost.PointType) : AppData::GetMaxPoint(cost.PointType));
    });
}

// Whether the research gives needed items, or new residents if there are no applicants.
bool IsAwaited(Ruler& ruler, const Research& research) {
    // In a line of the script the first number is the kind of result and the second its id. A
    // lonely ruler also waits for any job and for the job ticket.
    return std::ranges::any_of(research.data()->effectScript, [&](const Ints& line) {
        return (line[0] == Script::Item && ruler.missing.contains(line[1])) ||
               (ruler.isLonely &&
                (line[0] == Script::Job ||
                 (line[0] == Script::Item && line[1] == DataCache::jobTicket()->id)));
    });
}

// Whether a town has enough of the resulting items.
bool HasPlentyOf(Ruler& ruler, const Research& research) {
    constexpr int kPlenty = 24;
    // One result that one town holds in plenty is enough to pass over the subject.
    return std::ranges::any_of(research.data()->effectScript, [&](const Ints& line) {
        return line[0] == Script::Item &&
               std::ranges::any_of(ruler.world.system<TownSystem>().towns(), [&](Entity* town) {
                   return AppData::GetHeld(town, Data::itemData.Get(line[1])) >= kPlenty;
               });
    });
}

// Needed results come first, then new subjects, and then the lowest price.
Research* NextSubject(Ruler& ruler) {
    Research* best = nullptr;
    auto price = [&](const Research& research) {
        const ResearchData& data = *research.data();
        int sum = 0;
        for (int row = 0; row < data.costTypeNum(); row++) sum += data.GetCost(row);
        // Tuples are compared from left to right, and the smaller one wins. The negation makes
        // awaited subjects false, which sorts first: an awaited one studied three times for 500
        // beats a new one for 20.
        return std::tuple(!IsAwaited(ruler, research), research.researchCount, sum);
    };
    // Only subjects that nobody has taken up are looked at. Of equal ones the first stays.
    for (Research& research : ruler.world.system<ResearchSystem>().researches())
        if (research.state == Research::None && research.data()->isFound() &&
            research.checkResearchCount() && IsInReach(ruler, research) &&
            !HasPlentyOf(ruler, research) && (!best || price(research) < price(*best)))
            best = &research;
    return best;
}

// Works like the buttons of a subject: each uses all that the town has of one material.
void Pay(Ruler& ruler, Research& research) {
    auto& researches = ruler.world.system<ResearchSystem>();
    for (int row = 0; row < research.data()->costTypeNum(); row++) {
        int type = research.data()->GetCostType(row);
        if (type == -1) continue;
        // Points paid earlier are kept for each row. With a price of 80 and 30 paid, 50 are left.
        // A material that runs over is paid at once, but any other waits until the whole rest can
        // be spared.
        int rest = research.data()->GetCost(row) - (*research.points)[size_t(row)];
        if (rest > 0 && (RunsOver(type) || ruler.Spare(type) >= rest))
            ResearchSystem::AddPoints(research, row);
    }
    // The start can still be refused. The subject then stays startable, and PayForStudies tries
    // again because it accepts that state too.
    if (research.state != Research::Startable || !researches.StartResearch(research)) return;
    // PayForStudies returns nothing, so a start is noted on the ruler itself.
    ruler.builds = true;
    ruler.Log("studies " + Language::LT(research.data()->name));
}

}  // namespace

void PayForStudies(Ruler& ruler) {
    for (Research& research : ruler.world.system<ResearchSystem>().researches())
        if ((research.state == Research::PreparingPoints ||
             research.state == Research::Startable) &&
            research.town() == ruler.town())
            Pay(ruler, research);
}

bool Study(Ruler& ruler) {
    if (!ruler.town() || !AppData::IsMenuOpen(MenuSystem::MENU_RESEARCH)) return false;
    Entities scholars = FreeScholars(ruler);
    if (scholars.empty()) {
        // Scholars are reported as missing only if there is a subject for them.
        if (NextSubject(ruler)) ruler.report.shortOf["scholars"]++;
        return false;
    }
    for (Entity* scholar : scholars) {
        // The town is switched before the choice, because reach and price depend on what this town
        // has. The subject is therefore chosen anew for each scholar.
        ruler.world.system<TownSystem>().SetCurrentTown(scholar->resident().town);
        Research* next = NextSubject(ruler);
        if (!next) continue;
        std::vector<Cost> costs = CostsOf(*next);
        bool runsOver =
            std::ranges::any_of(costs, [](const Cost& cost) { return RunsOver(cost.PointType); });
        // One material that runs over is reason enough to begin, as its payment makes room.
        // Otherwise the whole price must be there, or the ruler saves for it and asks the next
        // scholar.
        if (!runsOver && !ruler.Affords(costs)) {
            ruler.SaveFor(costs);
            continue;
        }
        // The scholar comes first, since Pay works on a subject that has been taken up.
        ruler.world.system<ResearchSystem>().AttachResearcher(*next, *scholar);
        ruler.Log("prepares " + Language::LT(next->data()->name));
        Pay(ruler, *next);
        return true;
    }
    return false;
}

}  // namespace game
