#pragma once

#include "base/coordinate.h"
#include "base/list_util.h"
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {

// Animals. Wild ones gather at places with feed. Kept ones live on pastures until they are used up.
class AnimalSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;

    // Null if no animal can live on that land.
    Entity* GenerateAnimal(Location cell, Entity& feed, bool forZoo);

    // For people who catch animals. Animals for the zoo and animals for pastures are separate
    // kinds.
    Entity* SearchFeedWithAnimals(bool forZoo) const;  // a random one; null if it has no animals
    Entity* GetNearestAnimal(const Entity& to, bool forZoo) const;
    void CaptureAnimal(Entity& animal);  // it is no longer wild; a pasture gets it later
    void KeepAnimal(Entity& animal) { kept_.push_back(&animal); }
    void RemoveKeptAnimal(const Entity& animal);  // its pasture is free for another one
    bool IsKept(const Entity& animal) const { return Contains(kept_, &animal); }
    Entity* GetKeptAnimal(Location cell) const;  // the animal on this cell of a pasture

    // The animal disappears in a puff of smoke at this height above the ground.
    static void Vanish(Entity& animal, int height = 30);

  private:
    void OnPlaceMapChips(const Entities& chips);
    void OnDestructMapChips(const Entities& chips, bool byAttack);
    void OnMonsterDown(Entity* animal, Entity* attacker);
    void Attract(Entity& feed);

    // Rebuilt from the entities, in the order in which they were created
    Entities feeds_, wild_, kept_;
    int loopCounter_ = 0;
};

}  // namespace game
