#pragma once
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {
class Subset;
struct EquipData;

// What residents, visitors and monsters decide and do. Their states are in states.h, what they are
// told in ops.h; each takes a step of its state with every update, then carries out commands.
class AISystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;
    void DrawDynamic(morvo::Graphics& g) override;  // marks over people (appearance.cpp)

    // Leaves the state that the character is in and enters another, at once. Its commands stay.
    static void ChangeState(Entity& entity, int state, int phase);
    // How a job ends: the next state, else the standing one, else thinking. The first form waits
    // for the commands before it.
    static void ToNextState(Entity& entity, int phase);
    static void ToNextStateImmediate(Entity& entity, int phase);
    static void DecideNextState(Entity& entity);
    static bool CanMoveInAir(const Entity& entity);  // rides something that flies
    // Somebody is called away in the middle of something: what he held becomes free (leave.cpp).
    static void ExitHumanState(Entity& e, int currentState, int nextState);

    static bool IsSleepTime();
    // Whoever is not in bed or on the way there goes home to sleep (sleep.cpp).
    static void Sleep(Entity& e);
    static void WakeUp(Entity& e);
    static void WakeUpAndKeep(Entity& e, int updates);  // … and not back to bed for so long

    // What hands hold is `subject4` (lift.cpp). Of a pile they take so many.
    static void PickUp(Entity& e, int liftNum, bool animates = true);
    static int GetLiftImg(const Entity& thing);
    static void DropOff(Entity& e);
    // … and stays on the ground for a while for others to take.
    static void DropGatherableIfCarrying(Entity& e);

    static void GiveExpToHuman(Entity& e, int paramId, int exp);

    // Each answers true if it found somebody and has begun (fight.cpp).
    static bool SearchAndRescue(Entity& e);
    static bool SearchAndRecovery(Entity& e);
    static bool SearchAndBattle(Entity& e);
    static bool StartBattle(Entity& ally, Entity& enemy);

    // Leaving the realm (leave.cpp).
    struct Leaving {
        bool destroy = true, returnEquips = true, returnSkills = true;
    };
    static bool CanRemoveResident(const Entity& e);
    static void RemoveResident(Entity& e, Leaving leaving);

    // What hands, feet and shadow look like (appearance.cpp).
    static void ChangeWeaponImage(Entity& e, const EquipData* weapon);
    static void ChangeShieldImage(Entity& e, const EquipData* shield);
    static void ShowWornEquipment(Entity& e);
    static void ChangeLayer(Entity& e, int slot, int image);  // HumanComponent::IMG_…
    static void ChangeShoesImage(Entity& e);                  // by the ground
    static void ChangeShadowImage(Entity& e);                 // of a monster

    void Saved(auto& io) { io(frame_); }

  private:
    void Step(Entity& entity);
    void OnChangeMonth(int oldMonth, int newMonth);
    void OnChangeHour(int oldHour, int newHour);
    void OnCellChange(Entity* e, int oldCellKey);

    int frame_ = 0;
    Subset* characters_ = nullptr;
};

}  // namespace game
