#include <algorithm>

#include "app/keypad.h"
#include "game/ai/senses.h"
#include "game/combat/boss_conquest_system.h"
#include "game/combat/dungeon_conquest.h"
#include "game/combat/dungeon_conquest_system.h"
#include "game/data/equip_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/economy/gear.h"
#include "game/economy/holdings.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/world.h"
#include "game/main/app_data.h"
#include "game/main/save_keys.h"
#include "game/map/territory_system.h"
#include "game/screens/people/resident_choice.h"
#include "game/screens/screen_table.h"
#include "game/screens/sub_form.h"
#include "game/town/town_system.h"
#include "language/language.h"
#include "ruler.h"

// Parties against bosses and into caves.
namespace game {
namespace {

// What the figures above a party tell, of the best whom one town can send. The strongest town goes,
// or one that will do and needs the fame more. It is looked at.
int Strength(Ruler& ruler, int members, int needed) {
    int most = 0;
    bool isNeedy = false;
    for (Entity* town : Entities(ruler.world.system<TownSystem>().towns())) {
        List<int> all;
        for (Entity* e : TownSystem::GetResidents(ruler.world, town))
            if (DungeonConquestSystem::CanJoin(*e, false)) all.push_back(ResidentEvaluation(*e));
        std::ranges::sort(all, std::greater{});
        int sum = 0;
        for (int i = 0; i < std::min(members, int(all.size())); i++) sum += all[i];
        bool needs = sum >= needed && !TownSystem::CanRankup(town);
        if (std::pair(needs, sum) <= std::pair(isNeedy, most)) continue;
        isNeedy = needs, most = sum;
        ruler.world.system<TownSystem>().SetCurrentTown(town);
    }
    return most;
}

// The best three wear and know the best that there is before they go.
void Prepare(Ruler& ruler) {
    Entities best = TownSystem::GetResidents(ruler.world, ruler.town());
    std::ranges::stable_sort(best, std::greater{},
                             [](Entity* e) { return ResidentEvaluation(*e); });
    for (size_t i = 0; i < std::min<size_t>(best.size(), 3); i++) {
        ChooseEquipment(*best[i]);
        ChooseSkills(*best[i]);
        std::string gear;
        for (int slot : EQUIP_SLOTS)
            if (const EquipData* piece = best[i]->equip().GetEquipData(slot))
                gear += ", " + Language::LT(piece->name);
        ruler.Log(fmt::format("arms {} Lv {}{}", best[i]->human().name,
                              Param::AverageHumanParamLevels(best[i]), gear));
    }
}

std::string LevelsOf(const Conquest& conquest) {
    std::string levels;
    for (Entity* e : conquest.Members())
        levels += fmt::format("{}{}", levels.empty() ? "" : "+", Param::AverageHumanParamLevels(e));
    return levels;
}

bool SetOut(Ruler& ruler, const std::shared_ptr<Conquest>& conquest) {
    enum { kMembers, kFriends, kStart };
    ruler.Open(CreateConquestMemberSelect(conquest));
    ruler.Press(kMembers);
    ruler.Key(KEY_SOFT1);  // "choose for me"
    ruler.Key(KEY_SOFT2);
    ruler.Press(kStart);
    ruler.CloseAll();
    return conquest->state != 0 && !conquest->memberIds.empty();
}

// A cave is worth a walk whenever somebody could win there: it teaches, and there are chests.
bool EnterCave(Ruler& ruler) {
    constexpr int kSome = 12, kOwn = 5000;  // caves have numbers of their own
    if (!ruler.Seldom(12, kSome)) return false;
    auto& caves = ruler.world.system<DungeonConquestSystem>();
    std::shared_ptr<DungeonConquest> best;
    for (const auto& cave : caves.conquests()) {
        if (cave->state != DungeonConquest::None) return false;  // one party at a time
        const Entity* entrance = cave->dungeon();
        if (!entrance || cave->isEndlessDungeon() ||
            ruler.world.system<TerritorySystem>().IsOutOfTerritory(At(*entrance).x,
                                                                   At(*entrance).y))
            continue;
        if (!best || cave->level < best->level) best = cave;
    }
    if (!best) return false;
    int needed = ruler.Needs(kOwn + best->id, best->level);
    int strength = Strength(ruler, DungeonConquestSystem::GetMaxMembersNum(), needed);
    if (strength < needed) return false;
    Prepare(ruler);
    if (!SetOut(ruler, best)) return false;
    ruler.Log(fmt::format("sends a party into a cave of Lv {}", best->level));
    ruler.report.tries["caves"]++;
    return true;
}

}  // namespace

bool Fight(Ruler& ruler) {
    auto& bosses = ruler.world.system<BossConquestSystem>();
    constexpr int kPatience = 150;
    for (const auto& conquest : std::vector(bosses.conquests()))
        if (conquest->state != BossConquest::WaitingForMember)
            ruler.waits.erase(conquest->id);
        else if (ruler.waits[conquest->id]++ == kPatience)
            bosses.CancelConquest(*conquest);  // somebody never came
    if (!bosses.ExistsStartedConquest())
        for (const auto& conquest : std::vector(bosses.conquests())) {
            if (conquest->state != BossConquest::Found || !conquest->boss()) continue;
            int needed = ruler.Needs(conquest->id, conquest->level);
            int strength = Strength(ruler, BossConquestSystem::GetMaxMembersNum(), needed);
            if (ruler.Seldom(1000 + conquest->id, 40))
                ruler.Log(fmt::format("knows of {} Lv {}: {} of {}",
                                      Language::LT(conquest->boss()->monster().data().name),
                                      conquest->level, strength, needed));
            if (strength < needed) {
                ruler.report.shortOf["strength"]++;
                continue;
            }
            std::string name = Language::LT(conquest->boss()->monster().data().name);
            Prepare(ruler);
            if (!SetOut(ruler, conquest) || conquest->state < BossConquest::WaitingForMember)
                continue;
            ruler.Log(fmt::format("goes to meet {} with {} of {}", name, strength, needed));
            ruler.Tried(conquest->id, strength);
            ruler.report.tries[fmt::format("{} (Lv {})", name, conquest->level)]++;
            ruler.report.levels[fmt::format("{} (Lv {})", name, conquest->level)] =
                LevelsOf(*conquest);
            return true;
        }
    return EnterCave(ruler);
}

}  // namespace game
