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

// What a character does next, written as a sentence:
//
//     Plan(e).Animate(BEHAVIOR_EQUIP_WALK).Walk(At(*tree)).Animate(BEHAVIOR_EQUIP_WAIT).Phase(2);
//
// Each function appends a command. First(e) puts its commands before all queued ones.
class Plan {
  public:
    explicit Plan(Entity& e);
    static Plan First(Entity& e);

    Plan& Add(const Command& command);
    // Goes to a cell. If no way leads there, the next command follows at once.
    Plan& Walk(morvo::Location cell);
    Plan& WalkTo(int x, int z);                   // a place in the world
    Plan& WalkToUse(const Entity& facility);      // to the seat or bench, or in front of it
    Plan& Straight(int x, int z, int rapid = 0);  // straight, whatever stands in between
    Plan& Storm(morvo::Location cell);            // breaks through what stands in the way
    Plan& Turn(int dir) { return Add({SCR_ROTATE, dir, 0}); }
    Plan& Animate(int behavior) { return Add({SCR_CHANGE_ANIME, behavior}); }
    Plan& Play(int behavior) { return Add({SCR_PLAY_ANIME, behavior, 0, 0}); }  // once, to its end
    Plan& Wait(int updates) { return Add({SCR_WAIT, updates, 0}); }
    Plan& Say(BalloonFlags balloon);
    Plan& Phase(int phase) { return Add({SCR_PHASE, phase}); }
    Plan& State(int state, int phase = 0) { return Add({SCR_STATE, state, phase}); }
    Plan& Flag(int bits) { return Add({SCR_FLAG_ON, bits}); }
    Plan& Unflag(int bits) { return Add({SCR_FLAG_OFF, bits}); }
    Plan& Lift() { return Add({SCR_LIFT, 0}); }  // takes up `subject4`
    Plan& Drop() { return Add({SCR_DROP_OFF, 0}); }
    Plan& Gather(bool leveling = false) { return Add({SCR_GATHER, 0, 60, !leveling}); }
    // Uses the skill with all its blows. The opponent may be null for skills that need none.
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
    int at_ = -1;  // index of the next command; −1: at the end
};

// Before WalkToUse: false if no way leads there, for instance because a fence stands behind a
// laboratory. Then people work in the laboratory itself.
bool HasWayToUse(const Entity& e, const Entity& facility);
// After WalkToUse: false if no way led there.
bool HasReached(const Entity& e, const Entity& facility);
// On its land, but not where its users stand. In older realms some stand in its walls.
bool IsOutOfPlace(const Entity& e, const Entity& facility);

// True if the character is in one of these phases, and the command that would end the phase is gone
// because of an interruption.
bool IsStuckIn(const AIComponent& ai, std::initializer_list<int> phases);

}  // namespace game
