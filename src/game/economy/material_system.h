#pragma once
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {
class Subset;

// Things on the ground and plants that people can pick up or gather: who has reserved them, and how
// long they last.
class MaterialSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;

    // The first pile of a kind on a cell. With `carried` it is a pile that somebody carries there.
    static Entity* SearchMaterial(World& world, int xi, int yi, int paramId, bool carried);
    static bool CanGather(World& world, int xi, int yi);
    static bool CanGather(const Entity* ground);
    static bool Gives(const Entity* ground);  // … even if somebody is at work there
    // The plant on a chip.
    static Entity* GetNature(const Entity& chip);
    static bool HasNatureChild(const Entity& chip) { return GetNature(chip); }
    static bool IsNature(const Entity* e);
    static int GetParamId(const Entity& e);  // −1: no store takes it

  private:
    void OnChangeMonth(int oldMonth, int newMonth);

    Subset *goods_ = nullptr, *plants_ = nullptr, *grounds_ = nullptr;
    int loopCounter_ = 0;
};

}  // namespace game
