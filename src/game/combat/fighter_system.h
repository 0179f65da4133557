#pragma once
#include <array>
#include <span>

#include "base/coordinate.h"
#include "game/combat/battle_helper.h"
#include "game/combat/team.h"
#include "game/ecs/system.h"

namespace game {

// The fighters of a team battle. The teams face each other in blocks of five columns. Without
// orders they move up, wait for their turn, strike, fall and leave the field.
class FighterSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    static constexpr int COLUMN_NUM = 5;
    enum State : int {
        None,
        Waiting,
        Moving,
        Charging,
        Attacking,
        UsingSkill,
        Damaging,
        KnockingDown,
        Leaving,
        kStates,
    };

    void Init(World& world) override;
    void Update(int frameCount) override;
    void LateUpdate() override;
    void DrawDynamic(morvo::Graphics& g) override;

    void OnStart(const std::array<Team, 2>& teams);
    void OnEnd();
    void OnRetry();  // everybody in team 0 stands up with full health

    const Team& OwnTeam() const { return teams_[0]; }
    const Team& RivalTeam() const { return teams_[1]; }
    Team& GetOpponentTeam(const Entity& fighter);
    int GetRowOffset() const;  // where the front row is

    static int StateOf(const Entity& fighter);
    static bool IsOut(const Entity& fighter) { return StateOf(fighter) >= KnockingDown; }
    static bool IsMostFront(const Entity& fighter);
    static bool CanAttackLongRangeNormally(const Entity& fighter);  // with the current weapon
    bool ExistsOpponentIsInRange(const Entity& fighter,
                                 std::span<const morvo::Location> range) const;

    static void DrawGauges(morvo::Graphics& g, int x, int y, Entity& e);  // also on the town map

  private:
    struct Steps {
        void (FighterSystem::*enter)(Entity&);
        void (FighterSystem::*update)(Entity&, int frame);
        void (FighterSystem::*exit)(Entity&);
    };
    static const Steps kSteps[kStates];

    void Place(int team);
    morvo::Location CellOf(int grid, int team) const;
    int GridOf(const Entity& e) const;
    void SetAim(Entity& e, morvo::Location cell);
    Team& TeamOf(const Entity& e);

    void ChangeState(int state, Entity& e);
    int DecideNextState(Entity& e);
    bool IsCrowded(Entity& e);
    bool IsEmpty(morvo::Location cell) const;
    morvo::Location GetQueueingCell(Entity& e);
    Entity* ChooseOpponent(Entity& e);

    void EnterWaiting(Entity&e), UpdateWaiting(Entity&e, int frame);
    void EnterMoving(Entity&e), UpdateMoving(Entity&e, int frame), ExitMoving(Entity&e);
    void UpdateCharging(Entity& e, int frame);
    void EnterAttacking(Entity&e), UpdateAttacking(Entity&e, int frame), ExitAttacking(Entity&e);
    void EnterUsingSkill(Entity&e), UpdateUsingSkill(Entity&e, int frame), ExitUsingSkill(Entity&e);
    void EnterDamaging(Entity&e), UpdateDamaging(Entity&e, int frame), ExitDamaging(Entity&e);
    void EnterKnockingDown(Entity&e), UpdateKnockingDown(Entity&e, int frame);
    void EnterLeaving(Entity&e), UpdateLeaving(Entity&e, int frame);
    void LeavePrizes(Entity& e);

    void OnAttack(const List<AttackResult<Entity>>& blows);
    void OnCure(const List<CureResult<Entity>>& cures);
    void OnProjectileImpact(Entity* shot);

    std::array<Team, 2> teams_;
    int loopCounter_ = 0;
    int shownFrames_ = 0;  // since the entrance; ranks and suitable ground show only at first
};

}  // namespace game
