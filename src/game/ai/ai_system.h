#pragma once
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {
class Subset;
struct EquipData;

// What residents, visitors and monsters decide and do. Their states are in states.h, their commands
// in ops.h. In each update a character takes a step of its state, then carries out commands.
class AISystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;
    void DrawDynamic(morvo::Graphics& g) override;  // marks over people (appearance.cpp)

    // Leaves the current state and enters another one at once. The queued commands stay.
    static void ChangeState(Entity& entity, int state, int phase);
    // Ends a job. Goes on with the next state, else with the standing one, else with thinking. The
    // first form waits for the queued commands before it.
    static void ToNextState(Entity& entity, int phase);
    static void ToNextStateImmediate(Entity& entity, int phase);
    static void DecideNextState(Entity& entity);
    static bool CanMoveInAir(const Entity& entity);  // rides something that flies
    // Ends a state early and frees what the person had reserved for it (leave.cpp).
    static void ExitHumanState(Entity& e, int currentState, int nextState);

    static bool IsSleepTime();
    // Sends a person home to sleep who is neither in bed nor on the way there (sleep.cpp).
    static void Sleep(Entity& e);
    static void WakeUp(Entity& e);
    static void WakeUpAndKeep(Entity& e, int updates);  // … and sleeps no more for so long

    // Takes up `subject4`, or `liftNum` pieces of it if it is a pile (lift.cpp).
    static void PickUp(Entity& e, int liftNum, bool animates = true);
    static int GetLiftImg(const Entity& thing);
    static void DropOff(Entity& e);
    // … and leaves the thing on the ground for a while, where others may take it.
    static void DropGatherableIfCarrying(Entity& e);

    static void GiveExpToHuman(Entity& e, int paramId, int exp);

    // Each returns true if it has found a target and begun (recover.cpp, fight.cpp).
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

    // Pictures of what a person holds and wears, and of shadows (appearance.cpp).
    static void ChangeWeaponImage(Entity& e, const EquipData* weapon);
    static void ChangeShieldImage(Entity& e, const EquipData* shield);
    static void ShowWornEquipment(Entity& e);
    static void ChangeLayer(Entity& e, int slot, int image);  // HumanComponent::IMG_…
    static void ChangeShoesImage(Entity& e);                  // depends on the ground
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
