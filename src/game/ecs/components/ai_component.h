#pragma once
#include <deque>
#include <optional>

#include "base/coordinate.h"
#include "game/common/save_fields.h"
#include "game/ecs/blackboard.h"
#include "game/ecs/command.h"
#include "game/ecs/entity.h"

namespace game {

// The mind of a character: its state, its memory, and the commands that it carries out one by one.
struct AIComponent {
    // What every update reads comes first, so that it shares a cache line.
    int state = 0;          // HumanComponent::STATE_… or MonsterComponent::STATE_…
    int priorityState = 0;  // the state after a job; 0: none
    int nextState = 0;      // used once; 0: none
    int phase = 0, phaseBackup = 0;
    int loopCounter = 0;          // number of updates
    std::deque<Command> scripts;  // the first one is running
    Entity* subject = nullptr;
    Entity* subject2 = nullptr;
    Entity* subject3 = nullptr;
    Entity* subject4 = nullptr;  // the carried thing
    int work1 = 0, work2 = 0, work3 = 0;
    BlackboardInt bi;
    BlackboardLong bl;
    std::optional<std::deque<Vector2D<int>>> path;  // none: not planned yet; empty: finished

    void Saved(auto& io);  // former_layouts.h

    // Call this before a change of state that interrupts a character, because the change does not
    // remove the commands. If the running command was moving the character, this also sets the
    // speed to 0.
    void RemoveAllCommands();
    void RemoveAllCommands(int scr);
    void RemoveCommand(int scr);   // the first one of this kind
    bool Awaits(int state) const;  // a change to this state is in the queue
};

}  // namespace game
