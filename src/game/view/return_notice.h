#pragma once
#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {
class Entity;
}

// The message "Back in town" slides in at the top when a resident who was beaten outside is home
// again.
namespace game::AppData {

void AddReturnTownPopup(Entity& resident);
void UpdateReturnTownpPopup();  // in each update; shows one message at a time
void DrawReturnTownPopup(Graphics& g);
void ClearReturnTownPopups();  // for a new realm

}  // namespace game::AppData
