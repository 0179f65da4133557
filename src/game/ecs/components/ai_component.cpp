/*
 * Removes and finds commands in the queue of a character by comparing their opcodes.
 */
#include "game/ecs/components/ai_component.h"

#include <algorithm>

namespace game {

void AIComponent::RemoveAllCommands() { scripts.clear(); }

void AIComponent::RemoveAllCommands(int scr) {
    std::erase_if(scripts, [&](const Command& command) { return command.code() == scr; });
}

void AIComponent::RemoveCommand(int scr) {
    auto first = std::ranges::find(scripts, scr, &Command::code);
    if (first != scripts.end()) scripts.erase(first);
}

bool AIComponent::Awaits(int state) const {
    // The running command is still in the queue, so it counts too.
    return std::ranges::any_of(scripts, [&](const Command& c) { return c.Is(SCR_STATE, state); });
}

}  // namespace game
