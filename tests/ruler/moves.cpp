#include <algorithm>

#include "game/ai/ai_system.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/world.h"
#include "game/screens/people/resident_choice.h"
#include "game/town/relocation_system.h"
#include "game/town/town_system.h"
#include "ruler.h"

// A party comes from one town: the removal men bring the best fighters together.
namespace game {
namespace {

constexpr size_t kParty = 4;

// The best first
Entities Fighters(Ruler& ruler, const Entity* town) {
    Entities people = TownSystem::GetResidents(ruler.world, town);
    std::ranges::stable_sort(people, std::greater{},
                             [](Entity* e) { return ResidentEvaluation(*e); });
    return people;
}

// What the removal men's list and the door of the other town do.
void Move(Ruler& ruler, Entity& person, Entity& town) {
    auto& men = ruler.world.system<RelocationSystem>();
    ruler.Log(fmt::format("moves {} to {}", person.human().name, town.town().name));
    men.SendAway(person);
    men.MoveIn(*men.relocators().back(), town);
}

// What newcomers dare not do raises no town: somebody who knows the mist goes and lives with them,
// the best of those who do not fight bosses.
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
            if (TownSystem::IsResidentsFull(ruler.world, town)) {  // they change places
                if (!AISystem::CanRemoveResident(*newcomers.back())) break;
                Move(ruler, *newcomers.back(), *home);
            }
            Move(ruler, *people[i], *town);
            return true;
        }
    }
    return false;
}

}  // namespace

bool Gather(Ruler& ruler) {
    constexpr int kSome = 60;
    if (!ruler.House(MapChipData::CATEGORY_RELOCATION_SHOP) || !ruler.Seldom(51, kSome))
        return false;
    if (HelpBeginners(ruler)) return true;
    const Entities& towns = ruler.world.system<TownSystem>().towns();
    auto strength = [&](const Entity* town) {
        Entities best = Fighters(ruler, town);
        int sum = 0;
        for (size_t i = 0; i < std::min(best.size(), kParty); i++)
            sum += ResidentEvaluation(*best[i]);
        return sum;
    };
    Entity* home = *std::ranges::max_element(towns, {}, strength);
    Entities party = Fighters(ruler, home);
    int weakest = party.size() < kParty ? 0 : ResidentEvaluation(*party[kParty - 1]);
    Entity* stranger = nullptr;
    for (const Entity* town : towns)
        for (Entity* e : town == home ? Entities() : Fighters(ruler, town))
            if (ResidentEvaluation(*e) > weakest && AISystem::CanRemoveResident(*e))
                stranger = e, weakest = ResidentEvaluation(*e);
    if (!stranger) return false;
    if (!TownSystem::IsResidentsFull(ruler.world, home)) return Move(ruler, *stranger, *home), true;
    // Somebody who does not fight makes room.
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
