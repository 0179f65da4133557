#pragma once
#include "base/coordinate.h"
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {
class Subset;

// What lies or grows about and can be picked up: who has reserved it, and how long it lasts.
class MaterialSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;

    // The first pile of a kind on a cell; with `carried` the one in somebody's hands.
    static Entity* SearchMaterial(World& world, int xi, int yi, int paramId, bool carried);
    static bool CanGather(World& world, int xi, int yi);
    static bool CanGather(const Entity* ground);
    static bool Gives(const Entity* ground);  // … though somebody may be at work there
    // What grows on a chip.
    static Entity* GetNature(const Entity& chip);
    static bool HasNatureChild(const Entity& chip) { return GetNature(chip); }
    static bool IsNature(const Entity* e);
    static int GetParamId(const Entity& e);  // −1: nothing for a store

  private:
    void OnChangeMonth(int oldMonth, int newMonth);

    Subset *goods_ = nullptr, *plants_ = nullptr, *grounds_ = nullptr;
    int loopCounter_ = 0;
};

}  // namespace game
