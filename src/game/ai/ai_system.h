#pragma once
#include "game/ecs/system.h"

namespace game {
class Entity;
class Subset;
struct EquipData;

// What residents, visitors and monsters decide and do. Their states are in states.h, what they are
// told in ops.h; each takes a step of its state with every update, then carries out commands.
class AISystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;

    // Leaves the state that the character is in and enters another, at once. Its commands stay.
    static void ChangeState(Entity& entity, int state, int phase);
    // How a job ends: the next state, else the standing one, else thinking. The first form waits
    // for the commands before it.
    static void ToNextState(Entity& entity, int phase);
    static void ToNextStateImmediate(Entity& entity, int phase);
    static void DecideNextState(Entity& entity);
    static bool CanMoveInAir(const Entity& entity);  // rides something that flies

    // To bed and up again (sleep.cpp).
    static bool IsSleepTime();
    static void Sleep(Entity& e);  // as soon as what it does allows it
    static void WakeUp(Entity& e);
    static void WakeUpAndKeep(Entity& e, int keepFrame);  // awake for so many updates
    // Out of the realm; equipment and skills go back to the player.
    static void RemoveResident(Entity* e, bool destroy, bool returnEquips, bool returnSkills);
    static bool CanRemoveResident(const Entity& e);

    // What `subject4` names, into the hands and out of them (lift.cpp).
    static void PickUp(Entity& e, int liftNum, bool changeAnime);  // a pile gives as much
    static void DropOff(Entity& e);                                // who waits for it is told
    static void DropGatherableIfCarrying(Entity& e);               // nobody is told
    static int GetLiftImg(const Entity& thing);

    static void GiveExpToHuman(Entity& e, int paramId, int exp);  // and shows it (gather.cpp)

    // What hands, feet and shadow look like (appearance.cpp).
    static void ChangeWeaponImage(Entity& e, const EquipData* weapon);
    static void ChangeShieldImage(Entity& e, const EquipData* shield);
    static void ShowWornEquipment(Entity& e);
    static void ChangeShoesImage(Entity& e);   // by the ground
    static void ChangeShadowImage(Entity& e);  // of a monster

    void Saved(auto& io) { io(frame_); }

  private:
    void Step(Entity& entity);
    void OnChangeMonth(int oldMonth, int newMonth);

    int frame_ = 0;
    Subset* characters_ = nullptr;
};

}  // namespace game
