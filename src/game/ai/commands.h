// Part of the kit: the people of this game write theirs as a sentence (plan.h).
#pragma once
#include <algorithm>
#include <functional>

#include "game/ai/plan.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/entity.h"

// One function for each command of a character. With `first` it goes before all queued commands.
namespace game {

// All helpers with a `first` argument come through here. Each call makes a new plan, so two calls
// in a row with `first` run in reverse: queue Wait, then Turn, and the turn comes before the wait.
inline Plan PlanOf(Entity& e, bool first) { return first ? Plan::First(e) : Plan(e); }

inline void AddCommand(Entity& e, const Command& command, bool first) {
    PlanOf(e, first).Add(command);
}
inline void AddCommandFirst(Entity& e, const Command& command) { AddCommand(e, command, true); }
inline void AddCommandLast(Entity& e, const Command& command) { AddCommand(e, command, false); }

// ---- Ways. Places are in world units; with `abort` the search looks no further than the start.
inline void AddCommandMove(Entity& e, int x, int z, int rapid, bool first) {
    PlanOf(e, first).Straight(x, z, rapid);
}
inline void AddCommandMoveRoute(Entity& e, int x, int z, bool first, bool abort = false) {
    // Command is filled by position, and the zeros hold the places before the last value. That
    // value is the opposite of `abort`: the default false is stored as 1, true as 0.
    AddCommand(e, {SCR_MOVE_ROUTE, x, z, 0, 0, !abort}, first);
}
// Turns a cell into world units by its corner, with the cell's y becoming z: cell {3, 5} with
// steps of 20 gives x 60 and z 100. No half step is added.
inline void AddCommandMoveRoute(Entity& e, morvo::Location cell, int stepX, int stepZ, bool first,
                                bool abort = false) {
    AddCommandMoveRoute(e, cell.x * stepX, cell.y * stepZ, first, abort);
}
// Drops the height and cuts off fractions, so x 59.8 becomes 59.
inline void AddCommandMoveRoute(Entity& e, const PositionComponent& to, bool first,
                                bool abort = false) {
    AddCommandMoveRoute(e, int(to.x), int(to.z), first, abort);
}
inline void AddCommandMoveAttackRoute(Entity& e, int x, int z, bool first, bool abort = false) {
    // Has to keep the same layout as SCR_MOVE_ROUTE above, including the inverted flag.
    AddCommand(e, {SCR_MOVE_ATTACK_ROUTE, x, z, 0, 0, !abort}, first);
}
inline void AddCommandFly(Entity& e, int x, int z, int rapid, int fromX, int fromY, int fromZ,
                          bool first) {
    // The start height goes in twice, with the start point and again as the last value. Filling is
    // by position, so a change to the order of Command's fields must be followed here.
    AddCommand(e, {SCR_FLY, x, z, rapid, fromX, fromY, fromZ, fromY}, first);
}
inline void AddCommandClimb(Entity& e, float y) { Plan(e).Climb(int(y)); }
inline void AddCommandRotate(Entity& e, int dir, bool first) { PlanOf(e, first).Turn(dir); }
// Takes a cell, unlike the moves above, which take world units.
inline void AddCommandQueue(Entity& e, int queueId, int xi, int yi, int time) {
    Plan(e).Queue(queueId, {xi, yi}, time);
}
inline void AddCommandReturnQueue(Entity& e) { AddCommandLast(e, {SCR_RETURN_QUEUE}); }

// ---- States
inline void AddCommandState(Entity& e, int state, int phase, bool first) {
    PlanOf(e, first).State(state, phase);
}
inline void AddCommandPhase(Entity& e, int phase, bool first) { PlanOf(e, first).Phase(phase); }
// There is no `first` here or in the next helper: the bits change when the queue gets to them,
// after everything already waiting.
inline void AddCommandFlagOn(Entity& e, int bits) { Plan(e).Flag(bits); }
inline void AddCommandFlagOff(Entity& e, int bits) { Plan(e).Unflag(bits); }
inline void AddCommandSleep(Entity& e) { AddCommandLast(e, {SCR_SLEEP}); }
inline void AddCommandWait(Entity& e, int updates, bool stopAnimation, bool first) {
    AddCommand(e, {SCR_WAIT, updates, stopAnimation}, first);
}
// These commands stop the queue until other code removes them.
inline void AddCommandRemove(Entity& e, bool first) { AddCommand(e, {SCR_REMOVE}, first); }
// Goes to the end, so what is already queued still runs. Commands appended later wait behind it,
// while one added with `first` gets ahead of it.
inline void AddCommandAction(Entity& e) { AddCommandLast(e, {SCR_ACTION}); }
inline void AddCommandReturn(Entity& e, int reason) { AddCommandLast(e, {SCR_RETURN, reason}); }
inline void AddCommendWakeUp(Entity& e) { AddCommandLast(e, {SCR_WAKE_UP}); }

// ---- What hands do
inline void AddCommandGather(Entity& e, bool leveling) { Plan(e).Gather(leveling); }
inline void AddCommandPickUp(Entity& e, int subjectId) {
    AddCommandLast(e, {SCR_PICK_UP, subjectId});
}
inline void AddCommandDropOff(Entity& e, int subjectId, bool first) {
    AddCommand(e, {SCR_DROP_OFF, subjectId}, first);
}
inline void AddCommandLift(Entity& e, bool first) { PlanOf(e, first).Lift(); }
inline void AddCommandSkill(Entity& e, Entity* opponent, const SkillData& skill, bool first) {
    PlanOf(e, first).Skill(opponent, skill);
}
inline void AddCommandExp(Entity& e, int paramId, int exp, bool first) {
    PlanOf(e, first).Exp(paramId, exp);
}
inline void AddCommandEquipExp(Entity& e, const EquipData& piece, int exp, bool first) {
    PlanOf(e, first).EquipExp(piece, exp);
}

// ---- Looks
inline void AddCommandFukidashi(Entity& e, BalloonFlags flag) { Plan(e).Say(flag); }
inline void AddCommandChangeAnime(Entity& e, int behavior) { Plan(e).Animate(behavior); }
inline void AddCommandPlayAnime(Entity& e, int behavior, bool first) {
    PlanOf(e, first).Play(behavior);
}
inline void AddCommandFadeIn(Entity& e, int updates, bool first) {
    AddCommand(e, {SCR_FADE_IN, updates}, first);
}
inline void AddCommandFadeOut(Entity& e, int updates, bool first) {
    AddCommand(e, {SCR_FADE_OUT, updates}, first);
}

// ---- Removing commands. Those that cannot be undone are left out.
inline void RemoveCommandAt(Entity& e, int index) {
    // An index outside the queue does nothing, which also lets RemoveFirstCommand work on an empty
    // queue. Later commands move up by one, so to remove 1 and 3, take 3 first.
    auto& queue = e.ai().scripts;
    if (index >= 0 && index < int(queue.size())) queue.erase(queue.begin() + index);
}
inline void RemoveFirstCommand(Entity& e) { RemoveCommandAt(e, 0); }
// Removes just the commands that `match` accepts, keeps the order of the others and returns how
// many went. `match` must not change the queue itself while it is being searched.
inline int RemoveAllCommands(Entity& e, const std::function<bool(const Command&)>& match) {
    return int(std::erase_if(e.ai().scripts, match));
}

}  // namespace game
