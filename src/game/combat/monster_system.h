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

// A monster that rests on the farm: all that is left of it is its record.
struct MonsterInFarm {
    int64_t entityId = -1;  // that it had when it came
    MonsterComponent monsterCmp;
    ParameterComponent parameterCmp;
    std::optional<SkillComponent> skillCmp;
    Entity* standIn = nullptr;  // rebuilt: what screens show of it

    void Saved(auto& io) {
        bool hasSkills = skillCmp.has_value();
        io(entityId, monsterCmp, parameterCmp, hasSkills);
        if (!hasSkills) return;
        if (!skillCmp) skillCmp.emplace();
        io(*skillCmp);
    }
};

// The player's own monsters. They live in huts and furniture as staff does, defend their town, and
// recover on the farm when they have fallen. There a stand-in shows each of them on the screens: an
// entity that the world does not know. It leaves when the monster leaves the farm.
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
    void UpdateMonsterFromFarm(const Entity& farmMonster);  // keeps what was changed
    void RecoverMonsterFromFarm(Entity& farmMonster);
    Entity* RestoreMonsterEntity(const Entity& farmMonster, Entity* room);

    // ---- Growth
    static void UpdateMonsterParameter(Entity& monster);
    static void LevelUpMonster(Entity& monster);
    // What a monster has learnt so far, and how much of that another one gains by it.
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

    // A wild one was beaten, wherever that was.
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
