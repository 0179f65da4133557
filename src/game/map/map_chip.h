#pragma once

namespace game {
class Entity;

// Saves contain neither the position nor the shared animation of a chip. This restores them from
// its cell and its record.
void RestoreMapChip(Entity& chip);
// Call it after the whole world has been read. It sets the heights of the things on the chip again.
void TidyMapChip(Entity& chip);

}  // namespace game
