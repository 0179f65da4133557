/*
 * Packs one side of a fight into bytes and builds fighters again from bytes that another player
 * has sent. On the way out, each entity becomes a plain Fighter record, and SentTeam writes the
 * records. On the way in, the same Saved functions read them, Check refuses bad data, and only
 * then are entities created and filled with values clamped to our tables. As each Saved function
 * serves both directions, the order of its fields is the data format. Equipment levels travel in a
 * list of their own and end up in the shared equipment table, not in the entities.
 */
#include "game/combat/team.h"

#include <algorithm>
#include <array>
#include <vector>

#include "base/deref.h"
#include "base/errors.h"
#include "base/list_util.h"
#include "game/ai/ai_system.h"
#include "game/ai/character_factories.h"
#include "game/combat/define.h"
#include "game/data/data.h"
#include "game/data/define.h"
#include "game/data/equip_data.h"
#include "game/data/job_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/skill_data.h"
#include "game/data/valuable_data.h"
#include "game/ecs/components/equip_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/skill_component.h"
#include "game/ecs/save_stream.h"
#include "game/ecs/world.h"
#include "game/progress/define.h"

// Teams as data that is sent to other players.
namespace game {
namespace {

constexpr int kLargestParty = 32;  // a few people and the monsters of their houses

struct Fighter {
    // Both tables share this one number: monster 7 is stored as 10007, and monsterId() gives 7
    // again. Job ids must therefore stay below the offset.
    int kind = 0;  // a job; from MONSTER_DATA_ID_OFFSET on a monster
    int gender = -1;
    // The list has five values. If SLOT_END grew, the added places would start at 0 instead of −1.
    std::array<int, EquipComponent::SLOT_END> equipIds = {-1, -1, -1, -1, -1};
    ParamSet parameters;
    bool hasSkills = false;
    int maxSlotNum = 0;
    List<int> skillIds, invocationLevels;

    bool isMonster() const { return kind >= TeamMember::MONSTER_DATA_ID_OFFSET; }
    int monsterId() const { return kind - TeamMember::MONSTER_DATA_ID_OFFSET; }

    // `hasSkills` has to come before the skill fields: on reading, its value decides whether those
    // fields are expected in the data at all.
    void Saved(auto& io) {
        io(kind, gender);
        for (int& id : equipIds) io(id);
        io(parameters, hasSkills);
        if (hasSkills) io(Byte(maxSlotNum), skillIds, invocationLevels);
    }
};

struct EquipLevel {
    int id = 0, level = 0;
    void Saved(auto& io) { io(id, level); }
};

struct SentTeam {
    int version = TeamMember::DATA_VERSION, leader = 0;
    std::vector<Fighter> fighters;
    std::vector<EquipLevel> equipLevels;  // of all equipment that is worn

    void Saved(auto& io) {
        io(version, leader);
        // Count comes before the loop because the loop visits as many fighters as the vector then
        // has. On reading, the vector is empty until this call.
        io.Count(fighters);
        for (Fighter& fighter : fighters) io(fighter);
        io.Count(equipLevels);
        for (EquipLevel& equip : equipLevels) io(equip);
    }
};

// A monster keeps the initial gender and equipment ids of −1. The receiver doesn't use them for
// monsters.
Fighter Describe(const Entity& e) {
    Fighter fighter;
    fighter.parameters = *e.parameter().paramSet;
    if (const HumanComponent* human = e.findHuman()) {
        fighter.kind = human->jobId;
        fighter.gender = human->gender;
        // This copy doesn't check for room, so `dataIds` must not have more than SLOT_END entries.
        std::ranges::copy(e.equip().dataIds, fighter.equipIds.begin());
    } else {
        fighter.kind = e.monster().dataId + TeamMember::MONSTER_DATA_ID_OFFSET;
    }
    if (const SkillComponent* skills = e.findSkill()) {
        fighter.hasSkills = true;
        fighter.maxSlotNum = skills->maxSlotNum;
        fighter.skillIds = skills->dataIds;
        fighter.invocationLevels = skills->invocationLevels;
    }
    return fighter;
}

// Skill ids and levels belong together by position, so their lists must have the same length. A
// skill id of −1 passes without a lookup, but equipment ids have no such exception. Monsters are
// decided before equipment and gender are looked at, as Create uses those for people only.
bool IsSound(const Fighter& fighter) {
    if (fighter.skillIds.size() != fighter.invocationLevels.size()) return false;
    for (int id : fighter.skillIds)
        if (id != -1 && !Data::skillData.Find(id)) return false;
    if (fighter.isMonster()) return Data::monsterData.Find(fighter.monsterId());
    for (int id : fighter.equipIds)
        if (!Data::equipData.Find(id)) return false;
    return Data::jobData.Find(fighter.kind) && (fighter.gender == 0 || fighter.gender == 1);
}

// The limit with all treasures that raise it. Each of them exists only once. The party of a boss
// fight is sent, too, and the ruler joins it without a place.
int MostPeople() {
    // The whole table is added up without asking who owns what, because the sent data doesn't tell
    // which treasures the sender has.
    int most = Define::PVP_BATTLE_JOIN_MAX_DEFAULT + 1;
    for (const ValuableData& valuable : Data::valuableData)
        if (valuable.bonusType == ValuableData::VALUABLE_TYPE_BOSS_CONQUEST_MEMBERS_NUM_MAX)
            most += valuable.bonusMaxValue;
    return most;
}

// An empty team is refused because the constructor needs at least one fighter as leader. A leader
// index beyond the list passes here, and the constructor replaces it. Monsters count only towards
// kLargestParty, people also towards MostPeople().
void Check(const SentTeam& team) {
    auto people = std::ranges::count_if(
        team.fighters, [](const Fighter& fighter) { return !fighter.isMonster(); });
    if (team.fighters.empty() || team.fighters.size() > kLargestParty || team.leader < 0 ||
        people > MostPeople() || !std::ranges::all_of(team.fighters, IsSound))
        throw IllegalFileException("another player's team is damaged");
}

void Equip(Entity& e, const Fighter& fighter) {
    for (int slot = 0; slot < EquipComponent::SLOT_END; slot++)
        e.equip().SetEquipData(slot, fighter.equipIds[slot], false);
    // The images follow after the loop, as weapon() and shield() have to give the new equipment.
    AISystem::ChangeWeaponImage(e, e.equip().weapon());
    AISystem::ChangeShieldImage(e, e.equip().shield());
}

Entity& Create(World& world, const Fighter& fighter, bool isDraft) {
    Entity& e =
        Deref(fighter.isMonster() ? world.CreateEnemyMonster({.id = fighter.monsterId(),
                                                              .at = Location{},
                                                              .maxLevel = Define::MAX_MONSTER_LEVEL,
                                                              .isDraft = isDraft},
                                                             nullptr, {})
                                  : world.CreateHuman({.job = fighter.kind,
                                                       .at = Location{},
                                                       .gender = fighter.gender,
                                                       .isDraft = isDraft,
                                                       .isAlly = false}));
    // Abilities come before equipment: TakeAbilities sets the extra values to 0 and would wipe out
    // whatever equipment had added to them.
    TakeAbilities(e, fighter.parameters);
    if (fighter.hasSkills) {
        // This gives the entity a skill component, which e.skill() needs in the next step. Its
        // contents are then replaced.
        e.AddSkill(0, nullptr, nullptr);
        TakeSkills(e.skill(), fighter.maxSlotNum, fighter.skillIds, fighter.invocationLevels);
    }
    if (!fighter.isMonster()) Equip(e, fighter);
    return e;
}

// The value at the highest possible level.
int MostOf(const Entity& e, int paramId) {
    if (const MonsterComponent* monster = e.findMonster())
        return monster->data().GetParameter(paramId, Define::MAX_MONSTER_LEVEL);
    if (IndexOf(JobData::PARAM_IDS, paramId) < 0) return Parameter::NO_LIMIT;  // no ability
    // The initial value belongs to level 1, so one raise fewer than the top level is added. With
    // an initial value of 20, a raise of 3 and a top level of 100, the result is 20 + 3 × 99 =
    // 317.
    const JobData& job = e.human().job();
    return job.GetParamInitValue(paramId) +
           job.GetParamRaiseValue(paramId) * (JobData::PARAMETER_MAX_LEVEL - 1);
}

}  // namespace

// The limits come from our tables, whatever the other player has sent.
void TakeAbilities(Entity& e, const ParamSet& sent) {
    // The loop goes over the entity's own parameters. Sent ones that it lacks are ignored, and own
    // ones that were not sent keep their values.
    for (Parameter& own : *e.parameter().paramSet) {
        const Parameter* ability = sent.Get(own.id());
        if (!ability) continue;
        int most = MostOf(e, own.id());
        // Whether there is a maximum is asked of our own parameter, so this must happen before the
        // assignment below overwrites it.
        int limit = own.hasMaxValue() ? std::clamp(ability->storedMaxValue(), 0, most)
                                      : Parameter::NO_LIMIT;
        own = *ability;
        own.SetExtraValue(0);
        own.SetExtraMaxValue(0);
        own.SetMaxValue(limit);
        int least = own.id() == Param::Life ? -1 : 0;  // −1: a life without an end
        // If the highest possible value is 317, a sent 9999 becomes 317. A life of −1 stays −1.
        own.Store(std::clamp(ability->storedValue(), least, most));
    }
}

void TakeSkills(SkillComponent& skills, int slots, List<int> ids, List<int> invocationLevels) {
    // The slot count is clamped first: a negative one would turn into a huge size_t below and cut
    // nothing. With 3 slots and 5 ids, the first 3 remain; shorter lists are not filled up.
    skills.maxSlotNum = std::clamp(slots, 0, Define::MAX_SKILL_SLOT);
    for (List<int>* list : {&ids, &invocationLevels})
        list->resize(std::min(list->size(), size_t(skills.maxSlotNum)));
    skills.dataIds = std::move(ids);
    skills.invocationLevels = std::move(invocationLevels);
    skills.RenewTypes();
}

Bytes TeamMember::UploadSerialize() const {
    SentTeam sent;
    for (size_t i = 0; i < Entities.size(); i++) {
        const Entity& e = *Entities[i];
        // If the leader is not among the entities, the index stays 0, and the receiver takes the
        // first fighter as leader.
        if (&e == Leader) sent.leader = int(i);
        sent.fighters.push_back(Describe(e));
        if (!e.hasHuman()) continue;
        // The level belongs to the kind of equipment, not to its wearer, so each id is sent once
        // even if several people wear it.
        for (const EquipData* equip : e.equip().EnumerateEquip())
            if (std::ranges::count(sent.equipLevels, equip->id, &EquipLevel::id) == 0)
                sent.equipLevels.push_back({equip->id, equip->level()});
    }
    SaveWriter out;
    out(sent);
    return out.bytes();
}

TeamMember::TeamMember(World& world, const Bytes& teamData, bool isDraft) {
    SentTeam sent;
    SaveReader in(teamData, world);
    in(sent);
    // This must stay before the first Create, so that a team refused here leaves no entities in
    // the world.
    Check(sent);
    for (const Fighter& fighter : sent.fighters)
        Entities.push_back(&Create(world, fighter, isDraft));
    // The table entry is shared, so the level counts for every opponent with this equipment until
    // another team overwrites it. Unknown ids are skipped.
    for (EquipLevel equip : sent.equipLevels)
        if (EquipData* data = Data::equipData.Find(equip.id))
            data->pvpOpponentEquipLevel = std::min(equip.level, EquipData::MAX_LEVEL);
    // Check has ruled out a negative index and an empty list. An index of 5 in a team of 3 falls
    // back to fighter 0.
    Leader = Entities[size_t(sent.leader) < Entities.size() ? size_t(sent.leader) : 0];
}

}  // namespace game
