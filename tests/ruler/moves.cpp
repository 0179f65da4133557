#include <algorithm>

#include "game/ai/ai_system.h"
#include "game/combat/boss_conquest_system.h"
#include "game/combat/exp_system.h"
#include "game/data/data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/world.h"
#include "game/screens/people/open.h"
#include "game/screens/people/resident_choice.h"
#include "game/town/define.h"
#include "game/town/inherit_system.h"
#include "game/town/relocation_system.h"
#include "game/town/town_system.h"
#include "language/language.h"
#include "ruler.h"

// All members of a party must live in one town, so the best fighters are moved there. People whose
// abilities are at their limit are awakened with rights for the same job.
namespace game {
namespace {

constexpr size_t kParty = 4;

// The best fighters come first.
Entities Fighters(Ruler& ruler, const Entity* town) {
    Entities people = TownSystem::GetResidents(ruler.world, town);
    std::ranges::stable_sort(people, std::greater{},
                             [](Entity* e) { return ResidentEvaluation(*e); });
    return people;
}

// Works like the list of the removal men and the door of the new town.
void Move(Ruler& ruler, Entity& person, Entity& town) {
    auto& men = ruler.world.system<RelocationSystem>();
    ruler.Log(fmt::format("moves {} to {}", person.human().name, town.town().name));
    men.SendAway(person);
    men.MoveIn(*men.relocators().back(), town);
}

constexpr int kFights[] = {Param::HP, Param::Attack, Param::Defense, Param::Agility};

// A new town gets no fame if its people are too weak to explore. So a strong person moves there,
// but not one of the best, who fight bosses.
bool HelpBeginners(Ruler& ruler) {
    constexpr int kYoung = 6, kMuch = 3;
    const Entities& towns = ruler.world.system<TownSystem>().towns();
    auto best = [&](const Entity* town) {
        Entities people = Fighters(ruler, town);
        return people.empty() ? 0 : ResidentEvaluation(*people[0]);
    };
    Entity* home = *std::ranges::max_element(towns, {}, best);
    for (Entity* town : towns) {
        Entities newcomers = Fighters(ruler, town);
        if (town == home || newcomers.empty() || TownSystem::CanRankup(town) ||
            Param::GetValue(town, Param::Rank) >= kYoung)
            continue;
        Entities people = Fighters(ruler, home);
        for (size_t i = kParty; i < people.size(); i++) {
            if (ResidentEvaluation(*people[i]) < best(town) * kMuch) break;
            if (!AISystem::CanRemoveResident(*people[i])) continue;
            if (TownSystem::IsResidentsFull(ruler.world, town)) {  // two people change places
                if (!AISystem::CanRemoveResident(*newcomers.back())) break;
                Move(ruler, *newcomers.back(), *home);
            }
            Move(ruler, *people[i], *town);
            return true;
        }
    }
    return false;
}

// The town of the strongest party.
Entity* HomeOfTheBest(Ruler& ruler) {
    const Entities& towns = ruler.world.system<TownSystem>().towns();
    return *std::ranges::max_element(towns, {}, [&](const Entity* town) {
        Entities best = Fighters(ruler, town);
        int sum = 0;
        for (size_t i = 0; i < std::min(best.size(), kParty); i++)
            sum += ResidentEvaluation(*best[i]);
        return sum;
    });
}

}  // namespace

Entities Heroes(Ruler& ruler) {
    Entities best = Fighters(ruler, HomeOfTheBest(ruler));
    best.resize(std::min(best.size(), kParty));
    return best;
}

namespace {

// Works like the masters' house (ResidentProfile). The best person after the party becomes a master
// and teaches members of the party. This happens after a defeat by a boss.
bool TeachHeroes(Ruler& ruler) {
    constexpr int kWorthIt = 40;  // percent of what the pupil has learnt
    constexpr int kSome = 20;
    auto wasTooStrong = [&](const auto& boss) {
        return boss->state == BossConquest::Found && ruler.HasTried(boss->id);
    };
    if (!ruler.Seldom(52, kSome) ||
        std::ranges::none_of(ruler.world.system<BossConquestSystem>().conquests(), wasTooStrong) ||
        !ruler.House(MapChipData::CATEGORY_INHERIT))
        return false;
    auto& masters = ruler.world.system<InheritSystem>();
    Entities pupils = Heroes(ruler);
    std::erase_if(pupils, [](Entity* e) {
        return !CanSelectResident({.mode = RESIDENT_LIST_MODE_INHERRIT_SELECT}, *e);
    });
    auto learnt = [](const Entity* e) { return ExpSystem::LearntOf(*e, Param::Attack); };
    if (pupils.empty()) return false;
    if (!masters.masterHumans().empty()) {
        Entity& master = *masters.masterHumans().front();
        ruler.Log(fmt::format("lets {} teach {}", master.human().name, pupils[0]->human().name));
        masters.ExecuteInherit(master, *pupils[0]);
        return true;
    }
    Entities others = Fighters(ruler, HomeOfTheBest(ruler));
    for (size_t i = kParty; i < others.size(); i++) {
        Entity& old = *others[i];
        if (!CanSelectResident({.mode = RESIDENT_LIST_MODE_MASTER_CREATE}, old) ||
            learnt(&old) * 100 < learnt(pupils.back()) * kWorthIt)
            continue;
        ruler.Log(fmt::format("lets {} become a master", old.human().name));
        ruler.report.tries["masters"]++;
        masters.Retire(old);
        return true;
    }
    return false;
}

// Whether there is a boss whom the party could not beat, or has not dared to meet for long.
bool KnowsTooStrongBoss(Ruler& ruler) {
    constexpr int kLong = 15;  // days
    return std::ranges::any_of(
        ruler.world.system<BossConquestSystem>().conquests(), [&](const auto& boss) {
            auto found = ruler.known.find(boss->id);
            return boss->state == BossConquest::Found &&
                   (ruler.HasTried(boss->id) ||
                    (found != ruler.known.end() && Report::Day() - found->second > kLong));
        });
}

}  // namespace

bool Awaken(Ruler& ruler) {
    Entities people = ruler.people();
    std::ranges::stable_sort(people, std::greater{},
                             [](Entity* e) { return ResidentEvaluation(*e); });
    people.resize(std::min(people.size(), kParty));
    for (Entity* e : people) {
        if (std::ranges::none_of(kFights, [&](int id) { return ExpSystem::IsParamMax(*e, id); }))
            continue;
        for (JobData& job : Data::jobData) {
            int rights = job.stock();
            if (rights < 1 || job.isKing() || ExpSystem::IsParamMax(*e, Param::Potential) ||
                (job.group != e->human().job().group && !job.Check(JobData::FLAG_ALL_JOB_AWAKABLE)))
                continue;
            // Works like throwing all of them (ResidentGrow).
            job.SubStock(rights);
            ExpSystem::Learn(*e, Param::Potential, rights * Define::POTENTIAL_EXP_VALUE[job.rank]);
            ruler.Log(fmt::format("lets {} meet {} of the trade {}", e->human().name, rights,
                                  Language::LT(job.name)));
            return true;
        }
    }
    return TeachHeroes(ruler) || (KnowsTooStrongBoss(ruler) && Gather(ruler));
}

bool Gather(Ruler& ruler) {
    constexpr int kSome = 60;
    if (!ruler.House(MapChipData::CATEGORY_RELOCATION_SHOP) || !ruler.Seldom(51, kSome))
        return false;
    if (HelpBeginners(ruler)) return true;
    const Entities& towns = ruler.world.system<TownSystem>().towns();
    Entity* home = HomeOfTheBest(ruler);
    Entities party = Fighters(ruler, home);
    int weakest = party.size() < kParty ? 0 : ResidentEvaluation(*party[kParty - 1]);
    Entity* stranger = nullptr;
    for (const Entity* town : towns)
        for (Entity* e : town == home ? Entities() : Fighters(ruler, town))
            if (ResidentEvaluation(*e) > weakest && AISystem::CanRemoveResident(*e))
                stranger = e, weakest = ResidentEvaluation(*e);
    if (!stranger) return false;
    if (!TownSystem::IsResidentsFull(ruler.world, home)) return Move(ruler, *stranger, *home), true;
    // A person who does not fight moves away to make room.
    auto other = std::ranges::find_if(towns, [&](const Entity* town) {
        return town != home && !TownSystem::IsResidentsFull(ruler.world, town);
    });
    auto goes = std::find_if(party.rbegin(), party.rend(),
                             [](Entity* e) { return AISystem::CanRemoveResident(*e); });
    if (other == towns.end() || goes == party.rend()) return false;
    Move(ruler, **goes, **other);
    Move(ruler, *stranger, *home);
    return true;
}

}  // namespace game
