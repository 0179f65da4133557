#pragma once
#include <optional>

#include "game/data/define.h"
#include "game/data/parameter.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/skill_component.h"
#include "game/ecs/system.h"
#include "game/town/define.h"

namespace game {
class Subset;

// A monster on the farm. It has no entity in the world, only this record.
struct MonsterInFarm {
    int64_t entityId = -1;  // its number before it came to the farm
    MonsterComponent monsterCmp;
    ParameterComponent parameterCmp;
    std::optional<SkillComponent> skillCmp;
    Entity* standIn = nullptr;  // rebuilt: the entity that screens show

    void Saved(auto& io) {
        bool hasSkills = skillCmp.has_value();
        io(entityId, monsterCmp, parameterCmp, hasSkills);
        if (!hasSkills) return;
        if (!skillCmp) skillCmp.emplace();
        io(*skillCmp);
    }
};

// The player's own monsters. They live in huts and on furniture as staff does, defend their town,
// and recover on the farm after a defeat. For screens, each monster on the farm has a stand-in: an
// entity that is not in the world. It is removed when the monster leaves the farm.
class MonsterSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
    ~MonsterSystem() override;

    static constexpr int farmCapacity = Define::MONSTER_FARM_MAX;

    void Init(World& world) override;

    Entities allyMonsters() const;
    int allyMonstersNum() const;
    int monstersNumInFarm() const { return int(monstersInFarm_.size()); }
    int freeCapacity() const { return std::max(farmCapacity - monstersNumInFarm(), 0); }
    bool isMonsterFarmFull() const { return !hasMonsterFarmVacancy(); }
    bool hasMonsterFarmVacancy() const { return monstersNumInFarm() < farmCapacity; }
    static bool isMonsterFarmAvailable();

    // ---- The farm
    Entities GetMonstersInFarm();
    bool AddMonsterToFarmAndDestroy(Entity& monster);  // false: no room, or it is there already
    void RemoveMonsterFromFarm(const Entity& farmMonster);
    void UpdateMonsterFromFarm(const Entity& farmMonster);  // stores changes of the stand-in
    void RecoverMonsterFromFarm(Entity& farmMonster);
    Entity* RestoreMonsterEntity(const Entity& farmMonster, Entity* room);

    // ---- Growth
    static void UpdateMonsterParameter(Entity& monster);
    static void LevelUpMonster(Entity& monster);
    static bool Learn(Entity& monster, int exp);  // true: it has reached a higher level
    // The experience that a monster has gained so far, and how much another monster gets from it.
    static int64_t CalcMonsterGrowExp(const Entity& monster);
    static int64_t CalcMixExp(const Entity& grows, const Entity& swallowed);
    static int CalcInitAllyMonsterMaxLevel(int rank) {
        return std::min(rank * 10, Define::MAX_MONSTER_LEVEL);
    }

    // ---- Where they live
    static Entity* GetMonsterLivingTown(const Entity& monster);
    static bool IsLivingInTown(const Entity& monster, const Entity* town);
    Entities SearchAllyMonstersInTown(const Entity* town) const;
    static Entities SearchAllyMonstersInHouse(const Entity& owner);
    static bool IsThereAllyMonsterInHouse(const Entity& owner) {
        return !SearchAllyMonstersInHouse(owner).empty();
    }

    // For a wild monster that was beaten, in any sort of fight.
    static void OnMonsterDefeated(MonsterData& monsterData);

    void Saved(auto& io) {
        io.Count(monstersInFarm_);
        for (MonsterInFarm& record : monstersInFarm_) io(record);
    }

  private:
    MonsterInFarm* RecordOf(const Entity& farmMonster);
    void OnCellChange(Entity* e, int oldCellKey);
    void OnMonsterDown(Entity* e, Entity* attacker);

    Subset* allyMonsterSet_ = nullptr;
    List<MonsterInFarm> monstersInFarm_;
};

}  // namespace game
