/*
 * Decides who appears in a resident list, who in it can be chosen, and which sentence explains a
 * refusal. A table holds one rule for each list mode; CanSelectResident applies it, FindResidents
 * uses it to order the list, and ChooseParty uses it to filter fighters before ranking them.
 * WhyNotSelect does not run the rules again: it picks a sentence by mode, so it makes sense only
 * for a person whom the rule has refused. The farewell texts are built separately from what the
 * person owns or studies. Nothing is stored here between calls; each answer comes from the options
 * and the current state of the entities.
 */
#include "game/screens/people/resident_choice.h"

#include <algorithm>

#include "base/list_util.h"
#include "game/ai/ai_system.h"
#include "game/ai/duties.h"
#include "game/combat/conquest.h"
#include "game/combat/dispatch_system.h"
#include "game/combat/dungeon_conquest_system.h"
#include "game/data/facility_data.h"
#include "game/data/house_data.h"
#include "game/data/job_data.h"
#include "game/data/job_group_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/skill_data.h"
#include "game/economy/holdings.h"
#include "game/economy/research_system.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/progress/pvp_battle_system.h"
#include "game/screens/people/open.h"
#include "game/town/define.h"
#include "game/town/land_removal.h"
#include "game/town/land_system.h"
#include "game/town/town_system.h"
#include "language/language.h"

namespace game {
namespace {

// ---- Posts

const MapChipData& ChipOf(const Entity& building) { return building.mapChip().GetData(); }

// Someone without a house passes the house test. A recalled laboratory id, or an available
// laboratory at home, rules a person out even if the skill and the time are there.
bool CanResearch(const Entity& human) {
    const ResidentComponent& resident = human.resident();
    const HouseData* house = resident.houseData();
    return Ai::IsFree(human, Ai::kToLaboratory) &&
           (!house || house->category != HouseData::CATEGORY_RESEARCH) &&
           HasSkill(human, SkillData::TYPE_RESEARCH) && !Recall(human, BKL::LAB_ENTITY_ID) &&
           !ResearchSystem::SearchAvailableLabAtHomeOf(human);
}

// People without any skill may mine, but a skilled person needs the mining skill. Somebody who
// already has a post in a mine is refused, so that the same person isn't assigned twice.
bool CanMine(const Entity& human) {
    return (!human.hasSkill() || HasSkill(human, SkillData::TYPE_MINING)) &&
           !Ai::PostIn(human, MapChipData::CATEGORY_MINE) && Ai::IsFree(human, Ai::kToNewPost);
}

bool CanStaff(const Entity* facility, const Entity& human) {
    if (!IsAlive(facility)) return false;
    // Laboratories are recognised by a flag in their facility data, not by category, so this test
    // has to come before the switch.
    if (IsLaboratory(facility)) return CanResearch(human);
    switch (ChipOf(*facility).category) {
        case MapChipData::CATEGORY_TOWER: {
            const JobGroupData* group = human.human().jobGroup();
            return group && group->Check(JobGroupData::FLAG_CAN_SET_LOOKOUT) &&
                   Ai::IsFree(human, Ai::kToNewPost);
        }
        case MapChipData::CATEGORY_CART_PARK:
            return Ai::IsFree(human, Ai::kToNewPost);
        case MapChipData::CATEGORY_MINE:
            return CanMine(human);
        // A building of any other category takes no staff. A new kind of post needs a case here,
        // and a sentence in WhyNoStaff if it has its own condition.
        default:
            return false;
    }
}

// ---- One rule for each purpose of the list

using List = ResidentListOptions;

bool Anybody(const List&, Entity&) { return true; }
bool Homeless(const List&, Entity& human) { return !human.resident().isLivingHouse(); }
// Without living land there is no owner to exclude, and everybody can be chosen.
bool NotOwner(const List& list, Entity& human) {
    return !IsAlive(list.land) || list.land->land().owner() != &human;
}
// The rule has two meanings. With a dispatch it accepts exactly the people who were sent; without
// one it asks who could be sent now.
bool Explorer(const List& list, Entity& human) {
    if (!list.dispatch) return DispatchSystem::CanDispatch(human);
    const Entities& sent = list.dispatch->explorers;
    return Contains(sent, &human);
}
bool Staff(const List& list, Entity& human) { return CanStaff(list.facility, human); }
// Fighter and Friend divide people by hasOwnerPlayer, so nobody can be chosen in both lists. The
// flag passed to CanJoin must match that side.
bool Fighter(const List&, Entity& human) {
    return !human.hasOwnerPlayer() && DungeonConquestSystem::CanJoin(human, false);
}
bool Friend(const List&, Entity& human) {
    return human.hasOwnerPlayer() && DungeonConquestSystem::CanJoin(human, true);
}
bool Heir(const List&, Entity& human) {
    return Param::GetValue(&human, Param::InhertNum) < Define::INHERIT_LIMIT_COUNT;
}
bool Leaves(const List&, Entity& human) { return AISystem::CanRemoveResident(human); }
// One parameter at the required level is enough. Parameters that the person lacks are passed over,
// and a king is refused whatever his levels are.
bool Master(const List&, Entity& human) {
    return !human.human().job().isKing() && AISystem::CanRemoveResident(human) &&
           std::ranges::any_of(JobData::PARAM_IDS, [&](int id) {
               const Parameter* parameter = Param::Get(&human, id);
               return parameter && parameter->level() >= Define::INHERIT_COND_LEVEL;
           });
}

// The position in this table is the mode number, so the order must follow the enum of list modes.
// A mode added before RESIDENT_LIST_MODE_END without a rule here would leave a null pointer, which
// CanSelectResident would call.
constexpr bool (*kRules[RESIDENT_LIST_MODE_END])(const List&, Entity&) = {
    Anybody, Homeless, NotOwner, Explorer, Staff,  Fighter,
    Friend,  Homeless, Anybody,  Heir,     Master, Leaves,
};

bool CountsJourneys(const List& list) {
    return list.mode == RESIDENT_LIST_MODE_EXPLORER_SELECT ||
           list.mode == RESIDENT_LIST_MODE_CONQUEST_MEMBER_SELECT ||
           list.mode == RESIDENT_LIST_MODE_CONQUEST_MEMBER_FRIEND;
}

// The first match wins. Skill and job come before the question of being free, because waiting
// would not help a person who can't do the work at all. These tests mirror the ones in CanStaff
// and should change together with them.
const char* WhyNoStaff(const Entity& facility, const Entity& human) {
    if (IsLaboratory(&facility) && !HasSkill(human, SkillData::TYPE_RESEARCH))
        return "研究できるのは、書生や学者です";
    if (ChipOf(facility).category == MapChipData::CATEGORY_MINE && human.hasSkill() &&
        !HasSkill(human, SkillData::TYPE_MINING))
        return "鉱山で働けるのは、鉱夫です";
    const JobGroupData* group = human.human().jobGroup();
    if (ChipOf(facility).category == MapChipData::CATEGORY_TOWER && group &&
        !group->Check(JobGroupData::FLAG_CAN_SET_LOOKOUT))
        return "見張れるのは、島民や衛兵などです";
    // The purpose must be the same one that CanStaff checked, or the reason would not fit the
    // refusal.
    const char* why =
        Ai::WhyNot(human, IsLaboratory(&facility) ? Ai::kToLaboratory : Ai::kToNewPost);
    return why ? why : Ai::kBusy;  // the person has such a post
}

// ReasonAgainst ends up in a string_view, which must not be built from a null pointer.
const char* OrNothing(const char* why) { return why ? why : ""; }

// For land, lodgers and inheritance the mode alone gives the sentence, because their rules have
// just one ground for refusal. Modes without a case explain nothing and give an empty text.
const char* ReasonAgainst(const ResidentListOptions& list, const Entity& human) {
    switch (list.mode) {
        case RESIDENT_LIST_MODE_LAND_GIVE:
        case RESIDENT_LIST_MODE_LODGER_SELECT:
            return "もう家があります";
        case RESIDENT_LIST_MODE_INHERRIT_SELECT:
            return "もう引き継ぎました";
        case RESIDENT_LIST_MODE_STAFF_SELECT:
            return IsAlive(list.facility) ? WhyNoStaff(*list.facility, human) : "";
        case RESIDENT_LIST_MODE_CONQUEST_MEMBER_SELECT:
            return OrNothing(Ai::WhyNot(human, Ai::kToParty));
        case RESIDENT_LIST_MODE_EXPLORER_SELECT:
            return OrNothing(Ai::WhyNot(human, Ai::kToExplore));
        case RESIDENT_LIST_MODE_RELOCATION_SELECT:
            return OrNothing(Ai::WhyNot(human, Ai::kToLeave));
        case RESIDENT_LIST_MODE_MASTER_CREATE:
            return human.human().job().isKing() ? "王様は、おるすばんです"
                                                : OrNothing(Ai::WhyNot(human, Ai::kToLeave));
        default:
            return "";
    }
}

}  // namespace

std::string WhyNotSelect(const ResidentListOptions& list, const Entity& human) {
    // When land is given, a person who lives in somebody else's house gets a sentence that names
    // the host. If the owner is the same person, host equals &human and the ordinary sentence
    // about having a house follows.
    const Entity* home = human.resident().land;
    const Entity* host =
        list.mode == RESIDENT_LIST_MODE_LAND_GIVE && IsAlive(home) ? home->land().owner() : nullptr;
    if (IsAlive(host) && host != &human)
        return Language::LT("<0>さん宅の下宿ベッドを撤去", host->human().name);
    std::string_view why = ReasonAgainst(list, human);
    const Entity* post = human.world().GetEntity(human.human().staffId);
    // The comparison is by text, since why is a string_view. A busy person with a living post gets
    // the name of that post; if the post is gone or has no map chip, the general sentence remains.
    if (why == Ai::kBusy && IsAlive(post) && post->hasMapChip())
        return Language::LT("<0>の担当です", Language::LT(ChipOf(*post).name));
    return Language::LT(why);
}

// Lodgers and homeless people can only lose their research. For a house owner the lost house comes
// first, and what happens to the lodgers is added on a line of its own.
std::string LostWith(const Entity& resident) {
    bool house = LandSystem::IsHouseowner(&resident);
    bool study = resident.world().system<ResearchSystem>().IsAttached(resident);
    if (!house) return study ? Language::LT("※研究もなくなります") : "";
    // The land may be dereferenced because everybody who is not a house owner has already
    // returned.
    const Entity& land = *resident.resident().land;
    std::string piece = LostWithHouse(land), lodgers = LostByLodgers(land);
    // Research takes precedence over the piece: an owner who has both gets the line about house
    // and research, and the piece is not named.
    std::string lost = study           ? Language::LT("※家と研究もなくなります")
                       : piece.empty() ? Language::LT("※家もなくなります")
                                       : Language::LT("※<0>も家ごとなくなります", piece);
    return lodgers.empty() ? lost : lost + "<br>" + lodgers;
}

std::string AskFarewell(const Entity& resident) {
    std::string question = Language::LT(
        "<0>さんと\nお別れします\n<co=d94646>※戻ってこれなくなります</co>", resident.human().name);
    std::string lost = LostWith(resident);
    // Without this test, a person who loses nothing would get an empty coloured line under the
    // question.
    return lost.empty() ? question : fmt::format("{}\n<co=d94646>{}</co>", question, lost);
}

// The test for life comes first, so the building is only read when it exists. A living entity
// passed here must have a map chip.
bool IsLaboratory(const Entity* facility) {
    return IsAlive(facility) &&
           ChipOf(*facility).facilityData().Check(FacilityData::FLAG_RESEARCHABLE);
}

bool CanSelectResident(const ResidentListOptions& list, Entity& human) {
    // The range check protects the table access. A mode outside the enum lets nobody be chosen.
    return list.mode >= 0 && list.mode < RESIDENT_LIST_MODE_END && kRules[list.mode](list, human);
}

Entities FindResidents(World& world, const Entity* town, const ResidentListOptions& list) {
    bool explorers = list.mode == RESIDENT_LIST_MODE_EXPLORER_SELECT;
    // This is a copy, so the erasing and sorting below leave the dispatch's own list as it was.
    Entities residents = explorers && list.dispatch
                             ? list.dispatch->explorers
                             : TownSystem::GetResidents(world, town, explorers);
    // This has to come first, because the sort and the rules dereference every pointer.
    std::erase_if(residents, &IsNullOrDestroyed);
    if (CountsJourneys(list))
        std::ranges::stable_sort(residents, std::greater{}, [](const Entity* resident) {
            return resident->human().explorerCount;
        });
    // Both steps are stable, so the order by journeys survives inside each group. Take A with 5
    // journeys who can't be chosen, B with 3 and C with 7 who can: sorting gives C, A, B, and the
    // partition then gives C, B, A.
    std::ranges::stable_partition(
        residents, [&](Entity* resident) { return CanSelectResident(list, *resident); });
    return residents;
}

// A weighted sum, useful only for comparing people. With 40 HP, 10 attack and nothing else it is
// 100 * 40 + 150 * 10 = 5500. A missing parameter adds nothing.
int ResidentEvaluation(Entity& fighter) {
    constexpr std::pair<int, int> kWeights[] = {{Param::HP, 100},      {Param::MP, 50},
                                                {Param::Attack, 150},  {Param::Defense, 150},
                                                {Param::Agility, 150}, {Param::Luck, 50}};
    int sum = 0;
    for (auto [id, weight] : kWeights) {
        const Parameter* parameter = Param::Get(&fighter, id);
        if (!parameter) continue;
        // Where a parameter has a maximum, that counts and not the current value, so a worn-out
        // fighter is not ranked lower.
        sum += weight * (parameter->hasMaxValue() ? Param::GetMaxValue(&fighter, id)
                                                  : Param::GetValue(&fighter, id));
    }
    return sum;
}

int MostMembers(const ResidentListOptions& list) {
    return list.conquest ? list.conquest->maxMembersNum : PvPBattleSystem::PvPJoinMax();
}
// Without a conquest no energy is charged, and ChooseParty then asks CheckStamina for 0.
int EnergyFor(const Entity& member, const ResidentListOptions& list) {
    return list.conquest ? list.conquest->CostOf(member) : 0;
}

// Goes through the fighters from strongest to weakest and takes each one who still fits. The
// pointers must be valid, as they are in a fresh list from FindResidents.
Entities ChooseParty(const Entities& residents, const ResidentListOptions& list) {
    Entities fighters = residents, party;
    std::erase_if(fighters, [&](Entity* e) { return !CanSelectResident(list, *e); });
    std::ranges::stable_sort(fighters, std::greater{},
                             [](Entity* e) { return ResidentEvaluation(*e); });
    // The candidate's cost is multiplied by the party size including the candidate: at a cost of
    // 10 with two people chosen, the third needs 10 * 3 = 30. Someone too expensive is skipped
    // without ending the loop, so a cheaper, weaker person may still join.
    for (Entity* e : fighters)
        if (int(party.size()) < MostMembers(list) &&
            AppData::CheckStamina(EnergyFor(*e, list) * (int(party.size()) + 1)))
            party.push_back(e);
    return party;
}

}  // namespace game
