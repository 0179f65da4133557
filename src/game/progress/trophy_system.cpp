#include "game/progress/trophy_system.h"

namespace game {

bool TrophySystem::NeedsDraw() { return false; }

void TrophySystem::Draw(morvo::Graphics&) {}

}  // namespace game
