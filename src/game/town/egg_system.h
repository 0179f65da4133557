#pragma once
#include <vector>

#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {
class Subset;
struct MonsterData;

enum class BornPossibility { Low, Middle, High, None };

struct BornMonsterCandidate {
    int MonsterDataId;
    BornPossibility Possibility;
    int Rate() const;  // percent
};

// Eggs: monsters drop them, stores keep them, and in a room they grow until the player lets them
// hatch. What comes out is drawn by lot among the monsters with that egg, by how it was fed.
class EggSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void DrawDynamic(Graphics& g) override;  // how long each still takes

    // ---- In stores
    Entities SearchEggsInWarehouse(const Entity* town) const;
    int CountEggsInWarehouse(const Entity* town) const;
    static Entity* PopEggFromWarehouse(Entity& warehouse, Entity& egg);

    // ---- In a room
    static bool SetEgg(Entity& room, Entity& egg);  // from its store; false: it was not there
    // The monster lives where its egg lay. False: nothing is in it yet, or it lies nowhere.
    static bool Hatch(Entity& egg, bool destroyEgg);
    // More of the same colour and of lower rank, and a monster can rise further.
    static bool CanMonsterMaxLevelUp(const Entity& egg, const Entity& monster);

    // ---- What will hatch
    static int HatchCategoryToParamId(int hatchCategory);
    static int GetEggHatchCategoryParameter(const Entity& egg, const MonsterData& monster);
    static bool CanBeCandidate(const Entity& egg, const MonsterData& monster);
    static BornPossibility DecideBornPossibility(const Entity& egg, const MonsterData& monster);
    static int GetBornRate(BornPossibility possibility);
    static const char* BornPossibilityToString(BornPossibility possibility);
    static std::vector<BornMonsterCandidate> ChooseBornMonsterCandidates(const Entity& egg);
    static int LotBornMonster(const Entity& egg);
    static void DecideMonster(Entity& egg);  // by lot, anew whenever it was fed

  private:
    void OnDropEgg(Entity* egg);

    Subset* subset_ = nullptr;
};

}  // namespace game
