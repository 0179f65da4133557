#pragma once
#include <string>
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

// Eggs. Monsters drop them and stores keep them. In a hatching room they grow until the player lets
// them hatch. The monster is chosen at random among those with that egg; the food of the egg
// changes the chances.
class EggSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void DrawDynamic(Graphics& g) override;  // the time that each egg still needs

    // ---- In stores
    Entities SearchEggsInWarehouse(const Entity* town) const;
    int CountEggsInWarehouse(const Entity* town) const;
    static Entity* PopEggFromWarehouse(Entity& warehouse, Entity& egg);

    // takes it from its store; false: it was gone
    static bool SetEgg(Entity& room, Entity& egg);  // from its store; false: it was not there
    // The monster appears in the room of its egg. False: no monster is chosen yet, or the egg is in
    // no room.
    static bool Hatch(Entity& egg, bool destroyEgg);
    // Whether this egg can raise the maximum level of a monster: it has the same colour and a lower
    // rank.
    static bool CanMonsterMaxLevelUp(const Entity& egg, const Entity& monster);

    // ---- Which monster will hatch
    static int HatchCategoryToParamId(int hatchCategory);
    static int GetEggHatchCategoryParameter(const Entity& egg, const MonsterData& monster);
    static bool CanBeCandidate(const Entity& egg, const MonsterData& monster);
    static BornPossibility DecideBornPossibility(const Entity& egg, const MonsterData& monster);
    static int GetBornRate(BornPossibility possibility);
    static const char* BornPossibilityToString(BornPossibility possibility);
    static std::vector<BornMonsterCandidate> ChooseBornMonsterCandidates(const Entity& egg);
    static int LotBornMonster(const Entity& egg);
    static void DecideMonster(Entity& egg);               // at random; repeated after each meal
    static std::string NameOfMonster(const Entity& egg);  // for the log

  private:
    void OnDropEgg(Entity* egg);

    Subset* subset_ = nullptr;
};

}  // namespace game
