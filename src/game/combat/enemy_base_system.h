#pragma once
#include <algorithm>
#include <array>
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <utility>

#include "base/coordinate.h"
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {
class Subset;
struct MonsterData;

// Where wild monsters come from, and their raids. Caves open in nights with a full moon. Then all
// monsters outside march to the nearest town.
class EnemyBaseSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void OnEnabled() override;
    void OnDisabled() override;
    void Update(int frameCount) override;
    void Draw(morvo::Graphics& g) override;
    void DrawDynamic(morvo::Graphics& g) override;

    bool IsAttacking() const { return showsAttackEnemyNumBox_; }
    std::optional<morvo::Location> PlaceOfRaid() const;  // where one of the attackers still stands
    bool IsTownBeingAttacked(const Entity* town) const;
    static bool IsAttackTiming();
    void AttackTown();  // sends all monsters that may go
    void Attack(Entity& monster);
    bool MayChooseTarget();  // only a few raiders in each update; the others wait
    void AnnihilateAttackEnemies();

    // Caves and buildings that call monsters. The cave that opens by the real clock is last.
    Entities EnumerateDungeons(bool includeTolliver) const;
    Entity* GetDungeon(int index, bool includeTolliver) const;  // null beyond the last
    bool GenerateDungeon();       // false: the random place had no room
    bool GenerateDungeonDebug();  // tries more than one place
    bool PlaceDungeon(morvo::Location at);
    static bool CanPlaceDungeon(World& world, int xi, int yi, std::initializer_list<int> excluded);
    void GenerateMonster();
    void CreateMonster(Entity& source);

    // The kind of monster that could live on a cell, and the monster that is nearby; null: none.
    static MonsterData* ChooseMonsterData(World& world, morvo::Location cell, int type,
                                          bool forZoo);
    Entity* ChooseMonster(morvo::Location cell, int range) const;
    int GetCountEnd() const;  // lower edge of the number of raiders at the left; 0: it is not shown
    static void DropItem(Entity& monster);
    static Entity* DropTreasure(Entity& monster);

    void Saved(auto& io) { io(frame_, attacked_, enemyBases_, attackEnemies_); }

  private:
    void GenerateMonsterFromEnemyGenerators();
    void OnPlaceMapChips(const Entities& chips);
    void OnDestructMapChips(const Entities& chips, bool byAttack);
    void OnMonsterDown(Entity* monster, Entity* attacker);
    void OnChangeHour(int oldHour, int newHour);
    void OnChangeMonth(int oldMonth, int newMonth);
    void OnTownAttack(Entity*) { showsAttackEnemyNumBox_ = true; }

    int frame_ = 0;
    bool attacked_ = false;   // tonight's raid has begun
    Entities enemyBases_;     // caves, and buildings of the player that call monsters
    Entities attackEnemies_;  // monsters on their way to a town

    // Notes in which squares of 8 × 8 cells something is.
    class Whereabouts {
      public:
        void Add(morvo::Location cell) { rows_[Square(cell.y)] |= uint64_t(1) << Square(cell.x); }
        bool AnyWithin(morvo::Location cell, int range) const {
            uint64_t columns = ~uint64_t(0) << Square(cell.x - range);
            columns &= ~uint64_t(0) >> (kLast - Square(cell.x + range));
            for (size_t row = Square(cell.y - range); row <= Square(cell.y + range); row++)
                if (rows_[row] & columns) return true;
            return false;
        }

      private:
        static constexpr int kLast = 63;
        static size_t Square(int at) { return size_t(std::clamp(at / 8, 0, kLast)); }

        std::array<uint64_t, kLast + 1> rows_{};
    };
    void OnWildMonster(Entity* e, int, void*);
    mutable Whereabouts roamed_;  // monsters, as of that update, and new ones
    mutable int64_t roamedAt_ = -1;

    int64_t choosingAt_ = 0;  // the last update in which raiders chose a target, and how many did
    int choosing_ = 0;
    Subset* wild_ = nullptr;
    bool showsAttackEnemyNumBox_ = false;
};

}  // namespace game
