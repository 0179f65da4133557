#pragma once

namespace game {
class Sheets;

// Complains of everything in the tables that the game could not live with.
void Check(Sheets& sheets);
// And of every text of the language that was read which its box cannot hold.
void CheckTextSizes(Sheets& sheets);

}  // namespace game
