#pragma once
#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {
class Entity;
}

// "Back in town": slides in at the top when somebody who was knocked down outside is home again.
namespace game::AppData {

void AddReturnTownPopup(Entity& resident);
void UpdateReturnTownpPopup();  // once an update: one notice after the other
void DrawReturnTownPopup(Graphics& g);
void ClearReturnTownPopups();  // with a new realm

}  // namespace game::AppData
