#pragma once
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {

// Animals: wild ones gather where feed lies, kept ones live on pastures.
class AnimalSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    Entity* SearchFeedWithAnimals(bool /*forZoo*/) const { return nullptr; }
    Entity* GetNearestAnimal(const Entity& /*to*/, bool /*forZoo*/) const { return nullptr; }
    void CaptureAnimal(Entity& /*animal*/) {}
};

}  // namespace game
