#include <algorithm>

#include "app/keypad.h"
#include "game/combat/boss_conquest_system.h"
#include "game/combat/dispatch_system.h"
#include "game/combat/dungeon_conquest.h"
#include "game/combat/dungeon_conquest_system.h"
#include "game/common/app_data.h"
#include "game/common/save_keys.h"
#include "game/data/data.h"
#include "game/data/equip_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/special_boss_data.h"
#include "game/economy/gear.h"
#include "game/economy/holdings.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/territory_system.h"
#include "game/online/game_friend.h"
#include "game/online/my_friend.h"
#include "game/progress/terms.h"
#include "game/screens/parties/open.h"
#include "game/screens/people/resident_choice.h"
#include "game/screens/sub_form.h"
#include "game/town/town_system.h"
#include "language/language.h"
#include "ruler.h"

// Parties against bosses and for caves.
namespace game {
namespace {

// The evaluation, as shown above a party, with which a party wins most fights (found out with
// `duels`). Even beginners have the constant part, so `courage` does not change it.
int StrengthAgainst(const Ruler& ruler, int level) {
    return 60'000 + 110 * level * level * ruler.temper.courage / 100;
}

bool IsRested(Entity* e) {
    constexpr int kRested = 70;
    return Param::GetRate(e, Param::HP) >= kRested;
}

// The best people for a party. With `soon`, the list includes defeated people who still have to
// recover.
Entities BestOf(Ruler& ruler, const Entity* town, int members, bool soon) {
    Entities all = TownSystem::GetResidents(ruler.world, town);
    std::erase_if(all, [&](Entity* e) {
        bool lies = e->ai().state == HumanComponent::STATE_DOWN && !e->human().job().isKing();
        return !DungeonConquestSystem::CanJoin(*e, false) && !(soon && lies);
    });
    std::ranges::stable_sort(all, std::greater{}, [](Entity* e) { return ResidentEvaluation(*e); });
    all.resize(std::min(all.size(), size_t(members)));
    return all;
}

// The sum of the evaluations of the best people of one town. The strongest town is chosen, or one
// that is strong enough and needs fame for its next rank. This town becomes the current one.
int Strength(Ruler& ruler, int members, int needed, bool soon = false) {
    int most = 0;
    bool isNeedy = false;
    for (Entity* town : Entities(ruler.world.system<TownSystem>().towns())) {
        Entities best = BestOf(ruler, town, members, soon);
        if (!soon && !std::ranges::all_of(best, IsRested)) continue;
        int sum = 0;
        for (Entity* e : best) sum += ResidentEvaluation(*e);
        bool needs = sum >= needed && !TownSystem::CanRankup(town);
        if (std::pair(needs, sum) <= std::pair(isNeedy, most)) continue;
        isNeedy = needs, most = sum;
        ruler.world.system<TownSystem>().SetCurrentTown(town);
    }
    return most;
}

// Calls the people home who can win the fight. They stay there until they have recovered.
void Await(Ruler& ruler, int members) {
    auto& dispatchs = ruler.world.system<DispatchSystem>();
    for (Entity* e : BestOf(ruler, ruler.town(), members, true)) {
        ruler.awaited.insert(e);
        if (!e->human().Check(HumanComponent::FLAG_DISPATCH)) continue;
        ruler.Log(fmt::format("calls {} home for a fight", e->human().name));
        dispatchs.CancelExplore(*e);
    }
}

// Percent of the needed strength at which the ruler tries a fight. It becomes lower with time.
// After a defeat it becomes lower more slowly, but it still does, because the best party may not
// get stronger any more. Nobody waits for months without a try.
int Patience(Ruler& ruler, int conquestId) {
    constexpr int kSoon = 20, kAfterDefeat = 4;  // percent
    int days = Report::Day() - ruler.known.try_emplace(conquestId, Report::Day()).first->second;
    int most = kSoon + std::max(days - 2 * kSoon, 0) / 4;
    int enough = ruler.HasTried(conquestId) ? kAfterDefeat + days / 15 : most;
    return 100 - std::min({days / 2, enough, most, 50});
}

// The best three people get the best equipment and skills before the fight.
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
        gear += "; levels";
        for (int id : JobData::PARAM_IDS)
            gear += fmt::format(" {}", best[i]->parameter()[id].level());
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

// The first friend who can help, by his place in the list; −1: all of them rest.
int RowOfRestedFriend() {
    auto& helpers = GameFriendManager::GetInstance();
    int row = 0;
    for (const Friend& other : MyFriend::GetInstance().friendList()) {
        if (!helpers.GetGameFriend(other.friendId)) continue;  // is not in the list
        if (!helpers.IsFriendCoolingdownConquest(other.friendId)) return row;
        row++;
    }
    return -1;
}

bool SetOut(Ruler& ruler, const std::shared_ptr<Conquest>& conquest) {
    enum { kMembers, kFriends, kStart };
    ruler.Open(CreateConquestMemberSelect(conquest));
    ruler.Press(kMembers);
    ruler.Key(KEY_SOFT1);  // "choose for me"
    ruler.Key(KEY_SOFT2);
    if (int row = RowOfRestedFriend(); row >= 0 && FindHelper(ruler.world)) {
        ruler.Press(kFriends);
        ruler.Pick(row);
        ruler.Key(KEY_SOFT2);
    }
    ruler.Press(kStart);
    ruler.CloseAll();
    return conquest->state != 0 && !conquest->memberIds.empty();
}

constexpr int kCaves = 5000, kGuests = 6000;  // different from the numbers of bosses

// Sends a party into a cave if it can win there, for experience and chests. The cave with the
// highest level gives most experience.
bool EnterCave(Ruler& ruler) {
    constexpr int kSome = 12, kEachLevel = 5000;
    if (!ruler.Seldom(12, kSome)) return false;
    std::vector<std::shared_ptr<DungeonConquest>> open;
    for (const auto& cave : ruler.world.system<DungeonConquestSystem>().conquests()) {
        if (cave->state != DungeonConquest::None) return false;  // one party at a time
        const Entity* entrance = cave->dungeon();
        if (entrance && !cave->isEndlessDungeon() &&
            !ruler.world.system<TerritorySystem>().IsOutOfTerritory(At(*entrance).x,
                                                                    At(*entrance).y))
            open.push_back(cave);
    }
    std::ranges::stable_sort(open, std::greater{}, [](const auto& cave) { return cave->level; });
    for (const auto& cave : open) {
        int needed =
            ruler.Needs(kCaves + cave->id, cave->level * kEachLevel * ruler.temper.courage / 100);
        int strength = Strength(ruler, DungeonConquestSystem::GetMaxMembersNum(), needed);
        if (strength < needed) continue;
        Prepare(ruler);
        if (!SetOut(ruler, cave)) continue;
        ruler.Log(fmt::format("sends a party into a cave of Lv {}", cave->level));
        ruler.report.tries["caves"]++;
        return true;
    }
    return false;
}

// Fights a guest of the cellars. Guests do not belong to an area, and they have good chests.
bool MeetGuest(Ruler& ruler) {
    constexpr int kSome = 40, kEnergy = 65;  // percent
    enum { kPrevious, kNext, kMembers, kChallenge };
    if (AppData::GetStamina() * 100 < AppData::GetMaxStamina() * kEnergy ||
        !ruler.Seldom(16, kSome))
        return false;
    for (int category :
         {MapChipData::CATEGORY_DUNGEON_MORVO, MapChipData::CATEGORY_DUNGEON_TOLLIVER}) {
        Entity* cellar = ruler.House(category);
        if (!cellar) continue;
        int page = 0, at = -1;  // the strongest guest that the party can beat
        SpecialBossData* best = nullptr;
        for (SpecialBossData& guest : Data::specialBossData) {
            if (guest.chipId != cellar->mapChip().GetData().id ||
                !AppData::CheckTerm(guest.AppearTerm, true))
                continue;
            int needed = ruler.Needs(kGuests + guest.id, StrengthAgainst(ruler, guest.level));
            if (Strength(ruler, BossConquestSystem::GetMaxMembersNum(), needed) >= needed &&
                (!best || guest.level > best->level))
                best = &guest, at = page;
            page++;
        }
        if (!best) continue;
        int needed = ruler.Needs(kGuests + best->id, StrengthAgainst(ruler, best->level));
        int strength = Strength(ruler, BossConquestSystem::GetMaxMembersNum(), needed);
        int before = best->GetDefeatCount(), energy = AppData::GetStamina();
        Prepare(ruler);
        ruler.Open(CreateGuerrillaDungeon(cellar));
        for (int i = 0; i < at; i++) ruler.Press(kNext);
        ruler.Press(kMembers);
        ruler.Key(KEY_SOFT1);
        ruler.Key(KEY_SOFT2);
        ruler.Press(kChallenge);
        ruler.CloseAll();
        if (AppData::GetStamina() >= energy) continue;  // the party has not left
        bool won = best->GetDefeatCount() > before;
        if (!won) ruler.Tried(kGuests + best->id, strength);
        ruler.report.tries["guests of the cellars"]++;
        ruler.Log(fmt::format("{} {} Lv {}", won ? "beats" : "loses to", Language::LT(best->title),
                              best->level));
        return true;
    }
    return false;
}

// Reports the result of the last fight. A beaten boss does not exist any more.
void TellResult(Ruler& ruler) {
    auto& bosses = ruler.world.system<BossConquestSystem>();
    if (ruler.fights == -1 || bosses.ExistsStartedConquest()) return;
    int id = std::exchange(ruler.fights, -1);
    bool won = !bosses.SearchConquest(id);
    ruler.Log(won ? "wins" : "does not win");
    if (!won) ruler.report.tries["fights lost"]++;
}

}  // namespace

bool Fight(Ruler& ruler) {
    auto& bosses = ruler.world.system<BossConquestSystem>();
    constexpr int kPatience = 150;
    TellResult(ruler);
    ruler.awaited.clear();
    for (const auto& conquest : std::vector(bosses.conquests()))
        if (conquest->state != BossConquest::WaitingForMember)
            ruler.waits.erase(conquest->id);
        else if (ruler.waits[conquest->id]++ == kPatience)
            bosses.CancelConquest(*conquest);  // a member has not arrived
    if (!bosses.ExistsStartedConquest())
        for (const auto& conquest : std::vector(bosses.conquests())) {
            if (conquest->state != BossConquest::Found || !conquest->boss()) continue;
            int level = conquest->boss()->monster().level;
            int members = BossConquestSystem::GetMaxMembersNum();
            int needed = ruler.Needs(conquest->id, StrengthAgainst(ruler, level)) *
                         Patience(ruler, conquest->id) / 100;
            int strength = Strength(ruler, members, needed);
            if (ruler.Seldom(1000 + conquest->id, 40))
                ruler.Log(fmt::format("knows of {} Lv {}: {} of {}",
                                      Language::LT(conquest->boss()->monster().data().name), level,
                                      strength, needed));
            if (strength < needed) {
                if (ruler.awaited.empty() && Strength(ruler, members, needed, true) >= needed)
                    Await(ruler, members);
                else
                    ruler.report.shortOf["strength"]++;
                continue;
            }
            std::string name = Language::LT(conquest->boss()->monster().data().name);
            Prepare(ruler);
            if (!SetOut(ruler, conquest) || conquest->state < BossConquest::WaitingForMember)
                continue;
            ruler.Log(fmt::format("goes to meet {} with {} of {}", name, strength, needed));
            ruler.Tried(conquest->id, strength);
            ruler.known[conquest->id] = Report::Day();
            ruler.fights = conquest->id;
            ruler.report.tries[fmt::format("{} (Lv {})", name, level)]++;
            ruler.report.levels[fmt::format("{} (Lv {})", name, level)] = LevelsOf(*conquest);
            return true;
        }
    return EnterCave(ruler) || MeetGuest(ruler);
}

}  // namespace game
