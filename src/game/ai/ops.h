#pragma once
#include <cstdint>

#include "game/ecs/command.h"

namespace game {
class Entity;

namespace Ai {

// What follows a command in the same update: the next command if its function returns true; always
// the next one; nothing; or nothing until the command is removed.
enum class Flow : uint8_t { ByResult, GoOn, EndFrame, Hold };
struct Op {
    const char* name;
    uint8_t length = 0;
    // Returns true when the command is done. An event may empty the queue, so a function changes
    // its command before it sends one.
    bool (*run)(Entity&, Command&) = nullptr;
    Flow flow = Flow::Hold;
};
extern const Op kOps[SCR_END];

void RunCommands(Entity& e);  // as many as fit into one update

}  // namespace Ai
}  // namespace game
