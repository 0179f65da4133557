#pragma once
#include <deque>
#include <optional>

#include "base/coordinate.h"
#include "game/common/save_fields.h"
#include "game/ecs/blackboard.h"
#include "game/ecs/command.h"
#include "game/ecs/entity.h"

namespace game {

// What a character is about: its state, its memory and the commands it carries out one by one.
struct AIComponent {
    int state = 0;          // HumanComponent::STATE_… or MonsterComponent::STATE_…
    int priorityState = 0;  // where it returns when a job ends; 0 none
    int nextState = 0;      // taken once; 0 none
    int phase = 0, phaseBackup = 0;
    Entity* subject = nullptr;
    Entity* subject2 = nullptr;
    Entity* subject3 = nullptr;
    Entity* subject4 = nullptr;  // carried in the hands
    int work1 = 0, work2 = 0, work3 = 0;
    int loopCounter = 0;  // updates so far
    BlackboardInt bi;
    BlackboardLong bl;
    std::optional<std::deque<Vector2D<int>>> path;  // none: to be planned; empty: all done
    std::deque<Command> scripts;                    // the first is being carried out

    void Saved(auto& io);  // former_layouts.h

    // Call this before a change of state that interrupts somebody: the change itself leaves the
    // commands. A command that was moving somebody takes the speed with it.
    void RemoveAllCommands();
    void RemoveAllCommands(int scr);
    void RemoveCommand(int scr);   // the first of its kind
    bool Awaits(int state) const;  // a change to it stands in the queue
};

}  // namespace game
