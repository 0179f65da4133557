#include <algorithm>

#include "app/keypad.h"
#include "game/combat/boss_conquest_system.h"
#include "game/combat/dungeon_conquest.h"
#include "game/combat/dungeon_conquest_system.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/economy/holdings.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/world.h"
#include "game/main/app_data.h"
#include "game/main/save_keys.h"
#include "game/screens/people/resident_choice.h"
#include "game/screens/screen_table.h"
#include "game/screens/sub_form.h"
#include "language/language.h"
#include "ruler.h"

// Parties against bosses and into caves.
namespace game {
namespace {

// What the figures above a party tell, of the best who could go.
int Strength(Ruler& ruler, int members) {
    List<int> all;
    for (Entity* e : ruler.people())
        if (DungeonConquestSystem::CanJoin(*e, false)) all.push_back(ResidentEvaluation(*e));
    std::ranges::sort(all, std::greater{});
    int sum = 0;
    for (int i = 0; i < std::min(members, int(all.size())); i++) sum += all[i];
    return sum;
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

}  // namespace

bool Fight(Ruler& ruler) {
    auto& bosses = ruler.world.system<BossConquestSystem>();
    if (!bosses.ExistsStartedConquest())
        for (const auto& conquest : std::vector(bosses.conquests())) {
            if (conquest->state != BossConquest::Found || !conquest->boss()) continue;
            int strength = Strength(ruler, BossConquestSystem::GetMaxMembersNum());
            int needed = ruler.Needs(conquest->id, conquest->level);
            if (ruler.Seldom(1000 + conquest->id, 40))
                ruler.Log(fmt::format("knows of {} Lv {}: {} of {}",
                                      Language::LT(conquest->boss()->monster().data().name),
                                      conquest->level, strength, needed));
            if (strength < needed) {
                ruler.report.shortOf["strength"]++;
                continue;
            }
            std::string name = Language::LT(conquest->boss()->monster().data().name);
            if (!SetOut(ruler, conquest) || conquest->state < BossConquest::WaitingForMember)
                continue;
            ruler.Log(fmt::format("goes to meet {} with {} of {}", name, strength, needed));
            ruler.Tried(conquest->id, strength);
            ruler.report.tries[fmt::format("{} (Lv {})", name, conquest->level)]++;
            return true;
        }
    return false;
}

}  // namespace game
