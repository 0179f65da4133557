#pragma once

namespace game {
class Sheets;

// Complains of everything in the tables that the game could not live with.
void Check(Sheets& sheets);

}  // namespace game
