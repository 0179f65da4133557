#include "game/ai/character_factories.h"

#include <algorithm>

#include "base/random.h"
#include "game/ai/ai_system.h"
#include "game/common/resource_sets.h"
#include "game/data/data.h"
#include "game/data/equip_data.h"
#include "game/data/job_data.h"
#include "game/data/monster_data.h"
#include "game/data/name_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/valuable_data.h"
#include "game/economy/valuable_system.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/ally_component.h"
#include "game/ecs/components/animation_component.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/depth_component.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/enemy_component.h"
#include "game/ecs/components/equip_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/image_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/components/skill_component.h"
#include "game/ecs/components/speed_component.h"
#include "game/ecs/world.h"
#include "game/view/human_resource_set.h"

namespace game {
namespace {

template <class Test>
int FirstEquip(Test test) {
    for (const EquipData& equip : Data::equipData)
        if (test(equip)) return equip.id;
    return 0;
}

int InitialEquip(int type) {
    return FirstEquip([&](const EquipData& equip) {
        return equip.type == type && equip.Check(EquipData::FLAG_INIT_EQUIP);
    });
}

int ChooseWeapon(const JobData& job, bool isAdventurer) {
    if (isAdventurer) return job.weapon;
    int flag =
        job.type == JobData::TYPE_TOURIST ? EquipData::FLAG_EMPTY : EquipData::FLAG_INIT_EQUIP;
    return FirstEquip([&](const EquipData& equip) {
        return equip.category == EquipData::CATEGORY_WEAPON && equip.Check(flag);
    });
}

// A family name and a first name. Some are made of two parts, and any first part fits any second.
std::string MakeName(int gender) {
    int own = gender == 0 ? NameData::FLAG_MAN_ONLY : NameData::FLAG_WOMAN_ONLY;
    int other = gender == 0 ? NameData::FLAG_WOMAN_ONLY : NameData::FLAG_MAN_ONLY;
    auto part = [&](int wanted, int unwanted) -> std::string {
        List<const NameData*> pool;
        for (const NameData& name : Data::nameData)
            if ((name.Check(own) || !name.Check(other)) &&
                !(name.Check(unwanted) && !name.Check(wanted)))
                pool.push_back(&name);
        auto partner = [&](int flag) -> std::string {
            List<const NameData*> fitting;
            for (const NameData* name : pool)
                if (name->Check(flag)) fitting.push_back(name);
            return fitting.empty() ? "" : Random::Pick(fitting)->name;
        };
        if (pool.empty()) return "";
        const NameData& piece = *Random::Pick(pool);
        if (piece.Check(NameData::FLAG_RANDOM_FOWARD))
            return piece.name + partner(NameData::FLAG_RANDOM_BACK);
        if (piece.Check(NameData::FLAG_RANDOM_BACK))
            return partner(NameData::FLAG_RANDOM_FOWARD) + piece.name;
        return piece.name;
    };
    std::string family = part(NameData::FLAG_LAST_NAME, NameData::FLAG_FIRST_NAME);
    return family + part(NameData::FLAG_FIRST_NAME, NameData::FLAG_LAST_NAME);
}

// Messages and lists name people, so no two residents should have the same name.
std::string MakeFreeName(World& world, int gender) {
    constexpr int kTries = 20;
    Entities residents = world.GetSubSet(ComponentType::Resident).ToList();
    std::string name = MakeName(gender);
    auto isTaken = [&](const Entity* e) { return e->hasHuman() && e->human().name == name; };
    for (int i = 0; i < kTries && std::ranges::any_of(residents, isTaken); i++)
        name = MakeName(gender);
    return name;
}

List<int> Looks(const JobData& job, int gender, bool isCaptive, const List<int>& equipment) {
    size_t g = size_t(gender);
    auto picture = [&](int slot) {
        const EquipData* equip = Data::equipData.Find(equipment[slot]);
        return equip ? equip->img : -2;
    };
    List<int> looks(HumanComponent::IMG_END, -2);
    looks[HumanComponent::IMG_SHADOW] = 0;
    looks[HumanComponent::IMG_BODY] = isCaptive ? 1 : job.imgBodys[g];
    looks[HumanComponent::IMG_FOOT] = job.imgFoots[g];
    looks[HumanComponent::IMG_FACE] = job.imgHeads[g];
    looks[HumanComponent::IMG_MOUTH] = -1;
    looks[HumanComponent::IMG_EYE] = isCaptive ? 6 : -1;
    looks[HumanComponent::IMG_HAND] = job.imgHands[g];
    looks[HumanComponent::IMG_WEAPON] = picture(EquipComponent::SLOT_WEAPON);
    looks[HumanComponent::IMG_SHIELD] = picture(EquipComponent::SLOT_SHIELD);
    return looks;
}

ParamSet ParametersOf(const JobData& job, const Entity* town, bool isAdventurer, int level,
                      bool isAlly) {
    if (isAdventurer) return CreateAdventurerParamSet(job, level);
    const Parameter* rank = town ? town->parameter().Get(Param::Rank) : nullptr;
    ParamSet params = CreateParamSet(job, rank ? rank->value() : 1, rank ? rank->maxValue() : 1);
    if (!isAlly) return params;
    auto raise = [&](int id, int type, bool maximum) {
        int effect = ValuableSystem::GetSpEffect(type);
        Parameter* parameter = params.Get(id);
        if (parameter && maximum) parameter->AddMaxValue(effect);
        if (parameter && !maximum) parameter->Store(parameter->storedValue() + effect);
    };
    raise(Param::HP, ValuableData::VALUABLE_TYPE_ALL_RESIDENTS_MAX_HP_UP, true);
    raise(Param::MP, ValuableData::VALUABLE_TYPE_ALL_RESIDENTS_MAX_MP_UP, true);
    raise(Param::Energy, ValuableData::VALUABLE_TYPE_ALL_RESIDENTS_MAX_ENERGY_UP, true);
    raise(Param::Attack, ValuableData::VALUABLE_TYPE_ALL_RESIDENTS_ATTACK_UP, false);
    raise(Param::Defense, ValuableData::VALUABLE_TYPE_ALL_RESIDENTS_DEFENSE_UP, false);
    return params;
}

LayerList Sets(const HumanResourceSet::Row& row) {
    LayerList sets;
    sets.assign(std::begin(row), std::end(row));
    return sets;
}

}  // namespace

Entity* World::CreateHuman(const NewHuman& h) {
    const JobData* job = Data::jobData.Find(h.job);
    if (!job || h.gender < 0 || h.gender >= int(job->imgBodys.size())) return nullptr;

    int shield = h.isAdventurer ? job->shield : InitialEquip(EquipData::TYPE_SHIELD);
    List<int> equipment = {ChooseWeapon(*job, h.isAdventurer), shield,
                           InitialEquip(EquipData::TYPE_HEAD), InitialEquip(EquipData::TYPE_BODY),
                           InitialEquip(EquipData::TYPE_ACCESSORY)};
    List<int> looks = Looks(*job, h.gender, h.flag & HumanComponent::FLAG_POW, equipment);
    using namespace HumanResourceSet;
    LayerList frontSets = Sets(FRONT_RES_IDS[TYPE_NORMAL]);
    LayerList front = Dress(FRONT_IMG_IDS[TYPE_NORMAL], looks);

    List<int> skills(size_t(job->slotsNum), -1);
    std::copy_n(job->skills.begin(), std::min(job->skills.size(), skills.size()), skills.begin());

    Location cell = h.at.cell();
    Entity& human = CreateEntity(EntityType::Base, h.isDraft)
                        .AddPosition({.x = h.at.x, .y = h.at.y, .z = h.at.z})
                        .AddCell({.xi = cell.x, .yi = cell.y})
                        .AddDepth({.extra = 20})
                        .AddImage({.texIds = front, .resIds = frontSets})
                        .AddSeb({.res = AppData::RSRES_CHARA, .id = 9})
                        .AddSpeed({})
                        .AddAnimation({})
                        .AddDirection({})
                        .AddHuman({.imgIds = looks,
                                   .frontResIds = frontSets,
                                   .frontImgIds = front,
                                   .backResIds = Sets(BACK_RES_IDS[TYPE_NORMAL]),
                                   .backImgIds = Dress(BACK_IMG_IDS[TYPE_NORMAL], looks),
                                   .name = MakeFreeName(*this, h.gender),
                                   .gender = h.gender,
                                   .jobId = h.job})
                        .AddAI({.state = HumanComponent::STATE_WANDER})
                        .AddParameter({.paramSet = std::make_shared<ParamSet>(ParametersOf(
                                           *job, h.town, h.isAdventurer, h.level, h.isAlly))})
                        .AddEquip({equipment})
                        .AddSkill(job->slotsNum, &skills, nullptr);
    for (int id : {Param::HP, Param::MP, Param::Energy}) Param::Full(&human, id);
    AISystem::ChangeState(human, HumanComponent::STATE_WANDER, 0);
    if (h.isAlly) human.AddAlly();
    return &human;
}

Entity* World::CreateMonster(const NewMonster& m) {
    const MonsterData* data = Data::monsterData.Find(m.id);
    if (!data) return nullptr;
    Location cell = m.at.cell();
    List<int> skills = {data->skillId};
    return &CreateEntity(EntityType::Base, m.isDraft)
                .AddPosition({.x = m.at.x, .y = m.at.y, .z = m.at.z})
                .AddCell({.xi = cell.x, .yi = cell.y})
                .AddDepth({.extra = 10})
                .AddImage({.texIds = {data->size, data->img}})
                .AddSeb({.res = AppData::RSRES_MONSTER,
                         .id = data->size == MonsterData::SIZE_XL ? m.dir + 4 : m.dir})
                .AddSpeed({})
                .AddAnimation({})
                .AddDirection({.dir = m.dir})
                .AddMonster({.dataId = m.id,
                             .rank = m.rank,
                             .level = m.level,
                             .maxLevel = m.maxLevel,
                             .flag = m.flag})
                .AddAI({.bi = {{BKI::BIRTHPLACE_XI, cell.x}, {BKI::BIRTHPLACE_YI, cell.y}}})
                .AddParameter(
                    {.paramSet = std::make_shared<ParamSet>(CreateParamSet(*data, m.level))})
                .AddSkill(1, &skills, nullptr);
}

Entity* World::CreateAllyMonster(const NewMonster& m) {
    Entity* monster = CreateMonster(m);
    if (monster) monster->AddAlly();
    return monster;
}

Entity* World::CreateEnemyMonster(const NewMonster& m, Entity* enemyBase, Index area) {
    Entity* monster = CreateMonster(m);
    if (monster) monster->AddEnemy({.enemyBase = enemyBase, .areaIndex = {area.x, area.y}});
    return monster;
}

Entity* World::CreateAnimal(const NewMonster& m, Entity* feed) {
    Entity* animal = CreateMonster(m);
    if (animal && IsAlive(feed)) animal->ai().bl.Set(BKL::BIRTH_FEED_ENTITY_ID, feed->id());
    return animal;
}

}  // namespace game
