#pragma once
#include <cstdint>

#include "game/ecs/command.h"

namespace game {
class Entity;

namespace Ai {

// After a command: what its function answers decides whether the next one follows in the same
// update, or it always follows, or the update ends here, or nothing follows any more.
enum class Flow : uint8_t { ByResult, GoOn, EndFrame, Hold };
struct Op {
    const char* name;
    uint8_t length = 0;
    // Answers true when the command is done. An event may empty the queue: a function writes into
    // its command first, and sends then.
    bool (*run)(Entity&, Command&) = nullptr;
    Flow flow = Flow::Hold;
};
extern const Op kOps[SCR_END];

void RunCommands(Entity& e);  // as far as it gets in one update

}  // namespace Ai
}  // namespace game
