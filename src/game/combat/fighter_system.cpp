#include "game/combat/fighter_system.h"

namespace game {

bool FighterSystem::IsMostFront(const Entity&) { return true; }
bool FighterSystem::ExistsOpponentIsInRange(const Entity&, std::span<const Location>) const {
    return true;
}

}  // namespace game
