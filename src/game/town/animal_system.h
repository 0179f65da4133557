#pragma once

#include "base/coordinate.h"
#include "base/list_util.h"
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {

// Animals: wild ones gather where feed lies, kept ones live on pastures until they are spent.
class AnimalSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;

    // Null where the land suits none.
    Entity* GenerateAnimal(Location cell, Entity& feed, bool forZoo);

    // For those who go catching. Animals for the zoo and those for pastures are never mixed.
    Entity* SearchFeedWithAnimals(bool forZoo) const;  // one by lot; null if nobody is there
    Entity* GetNearestAnimal(const Entity& to, bool forZoo) const;
    void CaptureAnimal(Entity& animal);  // wild no more, and not kept before it is put down
    void KeepAnimal(Entity& animal) { kept_.push_back(&animal); }
    void RemoveKeptAnimal(const Entity& animal) { std::erase(kept_, &animal); }
    bool IsKept(const Entity& animal) const { return Contains(kept_, &animal); }
    Entity* GetKeptAnimal(Location cell) const;  // the one on that piece of pasture

    // It disappears in a puff, so high above the ground.
    static void Vanish(Entity& animal, int height = 30);

  private:
    void OnPlaceMapChips(const Entities& chips);
    void OnDestructMapChips(const Entities& chips, bool byAttack);
    void OnMonsterDown(Entity* animal, Entity* attacker);
    void Attract(Entity& feed);

    // Rebuilt from the entities, in the order in which they came
    Entities feeds_, wild_, kept_;
    int loopCounter_ = 0;
};

}  // namespace game
