#pragma once
#include <initializer_list>

#include "base/coordinate.h"
#include "game/ecs/command.h"
#include "game/game.h"

namespace game {
class Entity;
struct AIComponent;
struct EquipData;
struct SkillData;
enum class BalloonFlags : int64_t;

// What somebody is to do next, as a sentence:
//
//     Plan(e).Animate(BEHAVIOR_EQUIP_WALK).Walk(At(*tree)).Animate(BEHAVIOR_EQUIP_WAIT).Phase(2);
//
// Each word appends a command. First(e) puts its words before all that waits, in their order.
class Plan {
  public:
    explicit Plan(Entity& e);
    static Plan First(Entity& e);

    Plan& Add(const Command& command);
    // Cells become places in the world. Without a way there the next command follows at once.
    Plan& Walk(morvo::Location cell);
    Plan& WalkTo(int x, int z);                   // a place in the world
    Plan& WalkToUse(const Entity& facility);      // its seat, its bench, the place before it
    Plan& Straight(int x, int z, int rapid = 0);  // whatever lies between
    Plan& Storm(morvo::Location cell);            // the way of those who break through
    Plan& Turn(int dir) { return Add({SCR_ROTATE, dir, 0}); }
    Plan& Animate(int behavior) { return Add({SCR_CHANGE_ANIME, behavior}); }
    Plan& Play(int behavior) { return Add({SCR_PLAY_ANIME, behavior, 0, 0}); }  // once, to its end
    Plan& Wait(int updates) { return Add({SCR_WAIT, updates, 0}); }
    Plan& Say(BalloonFlags balloon);
    Plan& Phase(int phase) { return Add({SCR_PHASE, phase}); }
    Plan& State(int state, int phase = 0) { return Add({SCR_STATE, state, phase}); }
    Plan& Flag(int bits) { return Add({SCR_FLAG_ON, bits}); }
    Plan& Unflag(int bits) { return Add({SCR_FLAG_OFF, bits}); }
    Plan& Lift() { return Add({SCR_LIFT, 0}); }  // what subject4 is
    Plan& Drop() { return Add({SCR_DROP_OFF, 0}); }
    Plan& Gather(bool leveling = false) { return Add({SCR_GATHER, 0, 60, !leveling}); }
    // Strikes with the skill, as often as it does; no opponent where it needs none.
    Plan& Skill(Entity* opponent, const SkillData& skill);
    Plan& Climb(int height) { return Add({SCR_CLIMB, height}); }
    Plan& Exp(int paramId, int exp) { return Add({SCR_EXP, 0, paramId, exp, exp / 5 + 35}); }
    Plan& EquipExp(const EquipData& piece, int exp);
    Plan& Queue(int queueId, morvo::Location cell, int time) {
        return Add({SCR_QUEUE, queueId, cell.x, cell.y, time});
    }

  private:
    Entity& entity_;
    AIComponent& ai_;
    int at_ = -1;  // where the next command goes; −1 the end
};

// Somebody is in one of these phases, which only a queued command ends, and nothing is queued any
// more: an interruption took it away.
bool IsStuckIn(const AIComponent& ai, std::initializer_list<int> phases);

}  // namespace game
