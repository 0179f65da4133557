#include "game/combat/monster_system.h"

#include "base/list_util.h"
#include "game/ai/ai_system.h"
#include "game/ai/character_factories.h"
#include "game/data/data.h"
#include "game/data/exp_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/ecs/cell_system.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"

#include "game/common/number_text.h"
#include "game/progress/event_scripts.h"
#include "game/progress/friend_campaign_system.h"
#include "game/progress/mission_system.h"
#include "game/town/land_system.h"
#include "game/town/town_system.h"
#include "game/view/info_system.h"

namespace game {
namespace {

constexpr BKL kHome = BKL::ALLY_MONSTER_ASSIGNED_FACILITY_ENTITY_ID;

Entity& MakeStandIn(World& world, const MonsterInFarm& record) {
    Entity& e = world.CreateEntity(EntityType::Base, true)
                    .AddMonster(record.monsterCmp)
                    .AddParameter(record.parameterCmp);
    e.monster().farmManageNum = record.entityId;
    if (record.skillCmp) e.AddSkill(*record.skillCmp);
    return e;
}

// The record's entityId, its key, stays untouched. Skills are cleared when the entity has none, so
// old ones do not linger.
void Keep(const Entity& e, MonsterInFarm& record) {
    const SkillComponent* skills = e.findSkill();
    record.monsterCmp = e.monster();
    record.parameterCmp = e.parameter();
    record.skillCmp = skills ? std::optional(*skills) : std::nullopt;
}

}  // namespace

// The values of wild monsters are adjusted to the current tables.
void MonsterSystem::Init(World& world) {
    allyMonsterSet_ = &world.GetSubSet(Filter::And(ComponentType::Monster, ComponentType::Ally));
    for (Entity& e : world.GetSubSet(Filter::And(ComponentType::Monster, ComponentType::Enemy)))
        for (Parameter& parameter : *e.parameter().paramSet) {
            const MonsterComponent& monster = e.monster();
            int most = monster.data().GetParameter(parameter.id(), monster.level);
            // Lowers a value only where it exceeds the table: with a limit of 60, a stored 80
            // becomes 60 while 40 stays 40, so wounds remain.
            parameter.Set(std::min(parameter.storedValue(), most), most, false);
            parameter.SetMaxValue(most);
        }
    world.AddEventHandler<&MonsterSystem::OnCellChange>(EventType::CellChange, this);
    world.AddEventHandler<&MonsterSystem::OnMonsterDown>(EventType::MonsterDown, this);
}

Entities MonsterSystem::allyMonsters() const { return allyMonsterSet_->ToList(); }
int MonsterSystem::allyMonstersNum() const { return allyMonsterSet_->count(); }
bool MonsterSystem::isMonsterFarmAvailable() {
    return AppData::CheckStartFlag(AppData::MonsterFarm);
}

// ---- The farm

MonsterSystem::~MonsterSystem() {
    for (MonsterInFarm& record : monstersInFarm_)
        if (record.standIn) record.standIn->Discard();
}

Entities MonsterSystem::GetMonstersInFarm() {
    Entities standIns;
    for (MonsterInFarm& record : monstersInFarm_) {
        if (!record.standIn) record.standIn = &MakeStandIn(world_, record);
        standIns.push_back(record.standIn);
    }
    return standIns;
}

// Null if no record has this id. The result points into the vector, so do not hold it while
// records are added or removed.
MonsterInFarm* MonsterSystem::RecordOf(const Entity& farmMonster) {
    int64_t id = farmMonster.monster().farmManageNum;
    return Search(monstersInFarm_, id, &MonsterInFarm::entityId);
}

// False means that nothing was changed: the farm is full or already has this id. On success the
// monster is destroyed only through its home; one without a home is still there, and the caller
// must destroy it, as OnMonsterDown does.
bool MonsterSystem::AddMonsterToFarmAndDestroy(Entity& monster) {
    if (isMonsterFarmFull() || Contains(monstersInFarm_, monster.id(), &MonsterInFarm::entityId))
        return false;
    // Everything is copied before the home destroys the entity. Unassigning comes before that as
    // well, so the facility does not keep a dead worker.
    Keep(monster, monstersInFarm_.emplace_back(MonsterInFarm{.entityId = monster.id()}));
    if (Entity* home = Recall(monster, kHome)) {
        home->facility().UnassignStaff(&monster);
        CellSystem::DestroyChild(home, &monster);
    }
    return true;
}

void MonsterSystem::RemoveMonsterFromFarm(const Entity& farmMonster) {
    const MonsterInFarm* record = RecordOf(farmMonster);
    if (!record) return;
    Entity* standIn = record->standIn;
    monstersInFarm_.erase(monstersInFarm_.begin() + (record - monstersInFarm_.data()));
    if (standIn) standIn->Discard();
}

void MonsterSystem::UpdateMonsterFromFarm(const Entity& farmMonster) {
    if (MonsterInFarm* record = RecordOf(farmMonster)) Keep(farmMonster, *record);
}

void MonsterSystem::RecoverMonsterFromFarm(Entity& farmMonster) {
    Param::Full(&farmMonster, Param::HP);
    UpdateMonsterFromFarm(farmMonster);
}

Entity* MonsterSystem::RestoreMonsterEntity(const Entity& farmMonster, Entity* room) {
    const MonsterComponent& kept = farmMonster.monster();
    // Without a living room the monster appears at the origin and gets no home.
    Spot at = Vector3{};
    if (IsAlive(room)) at = Vector3{room->position().x, room->position().y, room->position().z};
    Entity* e = world_.CreateAllyMonster({.id = kept.dataId,
                                          .at = at,
                                          .dir = 1,
                                          .rank = kept.rank,
                                          .level = kept.level,
                                          .maxLevel = kept.maxLevel});
    if (!e) return nullptr;
    e->monster().exp = kept.exp;
    // A new monster does not know the wounds of the old one, so the HP is carried over; if the
    // value is missing, it becomes 0.
    Param::SetValue(e, Param::HP, farmMonster.parameter().GetValueOrDefault(Param::HP, 0));
    if (const SkillComponent* skills = farmMonster.findSkill()) e->skill() = *skills;
    if (IsAlive(room)) {
        // The home is linked as workplace, as memory and as parent. Recall(kHome) is how the farm,
        // the town search and OnCellChange find it again, so these three steps belong together.
        room->facility().AssignStaff(e);
        Remember(*e, kHome, *room);
        CellSystem::AddChild(room, e);
    }
    AISystem::ChangeState(*e, MonsterComponent::STATE_IDLE, 0);
    return e;
}

// ---- Growth

void MonsterSystem::UpdateMonsterParameter(Entity& e) {
    const MonsterComponent& monster = e.monster();
    for (Parameter& parameter : *e.parameter().paramSet) {
        int value = monster.data().GetParameter(parameter.id(), monster.level);
        // Every parameter, HP included, gets the table value of the level, so a wounded monster is
        // healed too. LevelUpMonster leaves the current HP alone. The limit is set first, so the
        // new value does not stand above it.
        if (parameter.hasMaxValue()) parameter.SetMaxValue(value);
        parameter.Store(value);
    }
}

void MonsterSystem::LevelUpMonster(Entity& e) {
    const MonsterComponent* monster = e.findMonster();
    if (!monster) return;
    auto value = [&](int id) { return monster->data().GetParameter(id, monster->level); };
    ParamSet& stats = *e.parameter().paramSet;
    // Only the limit of HP changes here and no new HP is stored, whereas MP is filled up to its
    // new limit.
    stats[Param::HP].SetMaxValue(value(Param::HP));
    stats[Param::MP].SetMaxValue(value(Param::MP));
    stats[Param::MP].Store(value(Param::MP));
    for (int id : {Param::Attack, Param::Defense, Param::Agility, Param::Luck, Param::Dexterity}) {
        // These five have no upper limit, which is lifted before the table value is stored.
        stats[id].SetMaxValue(Parameter::NO_LIMIT);
        stats[id].Store(value(id));
    }
}

bool MonsterSystem::Learn(Entity& e, int exp) {
    // The experience must be added first, because LevelUpMonster reads the level that results from
    // it. Below 1 no level was gained, and the values stay.
    if (e.monster().AddExp(exp) < 1) return false;
    LevelUpMonster(e);
    return true;
}

int64_t MonsterSystem::CalcMonsterGrowExp(const Entity& e) {
    const MonsterComponent& monster = e.monster();
    int64_t sum = monster.exp;
    // Adds the cost of every level from 0 up to its own, scaled in percent and rounded down each
    // time. At level 1 with 5 points, a rate of 150 and table values 10 and 25, that is 5 + 15 +
    // 37 = 57.
    for (int level = 0; level <= monster.level; level++)
        sum += int64_t(monster.data().allyExpRate) * Data::expData.Get(level).exp / 100;
    return std::max<int64_t>(sum, 1);
}

// Converts the worth of the swallowed monster to the scale of the one that grows: 600 points at a
// rate of 150 give 400. The rate is at least 1 to avoid dividing by zero, and the gain is at least
// 1 as well.
int64_t MonsterSystem::CalcMixExp(const Entity& grows, const Entity& swallowed) {
    int rate = std::max(grows.monster().data().allyExpRate, 1);
    return std::max<int64_t>(CalcMonsterGrowExp(swallowed) * 100 / rate, 1);
}

// ---- Where they live

Entity* MonsterSystem::GetMonsterLivingTown(const Entity& monster) {
    const Entity* home = Recall(monster, kHome);
    return home && home->hasFacility() ? home->facility().belongTown : nullptr;
}

bool MonsterSystem::IsLivingInTown(const Entity& monster, const Entity* town) {
    // The town is tested first because a monster without a home also has a null town. Comparing
    // alone would count it as living in town null.
    return IsAlive(town) && GetMonsterLivingTown(monster) == town;
}

Entities MonsterSystem::SearchAllyMonstersInTown(const Entity* town) const {
    Entities found;
    for (Entity& e : *allyMonsterSet_)
        if (IsLivingInTown(e, town)) found.push_back(&e);
    return found;
}

Entities MonsterSystem::SearchAllyMonstersInHouse(const Entity& owner) {
    Entities found;
    // Must come before the loop, which follows the owner's land without a test of its own.
    if (!LandSystem::IsHouseowner(&owner)) return found;
    for (const Entity* piece : owner.resident().land->land().furnitures)
        if (IsAlive(piece) && piece->hasFacility())
            for (Entity* staff : piece->facility().EnumerateAssignedStaffs())
                if (staff->hasAlly() && staff->hasMonster()) found.push_back(staff);
    return found;
}

// ---- Fights

void MonsterSystem::OnMonsterDefeated(MonsterData& monsterData) {
    monsterData.Meet();
    monsterData.AddDefeatCount(1);
    FriendCampaignSystem::AddDefeat(monsterData.id, 1);
    MissionSystem::CheckAndAddPoint(MissionSystem::TYPE_MONSTAER_DEFEAT, 1, monsterData.id);
}

// Monsters in the huts of a town attack enemies that enter the town.
void MonsterSystem::OnCellChange(Entity* e, int) {
    // Leaves early for everything but living enemies, and when there are no allies, which saves
    // the search for the town.
    if (!IsAlive(e) || !e->hasMonster() || !e->hasEnemy() || allyMonsterSet_->count() == 0) return;
    Location at = At(*e);
    const Entity* town = world_.system<TownSystem>().SearchTown(at.x, at.y);
    if (!IsAlive(town)) return;
    for (Entity& ally : *allyMonsterSet_) {
        int state = ally.ai().state;
        const Entity* home = Recall(ally, kHome);
        // All fitting monsters of the town join in, however far away. Those already fighting,
        // recovering or without HP are left out, and so are those whose home is not a hut.
        if (state != MonsterComponent::STATE_BATTLE && state != MonsterComponent::STATE_RECOVERY &&
            home && home->facility().belongTown == town && home->hasMapChip() &&
            home->mapChip().GetData().category == MapChipData::CATEGORY_MONSTER_HUT &&
            Param::GetValue(&ally, Param::HP) > 0)
            AISystem::StartBattle(ally, *e);
    }
}

void MonsterSystem::OnMonsterDown(Entity* e, Entity*) {
    if (!IsAlive(e) || !e->hasMonster() || !e->hasAlly()) return;
    // Taken before the entity is destroyed, since both messages need it afterwards.
    const std::string& name = e->monster().data().name;
    // Without a farm, or with a full one, the ally is lost for good, and a record under its farm
    // number goes too. Otherwise it lives on as a record.
    if (!isMonsterFarmAvailable() || isMonsterFarmFull()) {
        RemoveMonsterFromFarm(*e);
        e->Destroy();
        InfoSystem::AddPopup(world_, AppData::LT("<0>は自然に帰っていった", name));
    } else {
        if (AddMonsterToFarmAndDestroy(*e) && IsAlive(e)) e->Destroy();  // it lived in no hut
        InfoSystem::AddPopup(world_, AppData::LT("<0>はモンスター牧場に向かった", name));
    }
}

}  // namespace game
