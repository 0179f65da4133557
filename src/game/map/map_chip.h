#pragma once

namespace game {
class Entity;

// A chip keeps neither its position nor its shared animation in a save: both follow from its cell
// and its record.
void RestoreMapChip(Entity& chip);
// When the whole world has been read: what stands on the chip is stacked up anew.
void TidyMapChip(Entity& chip);

}  // namespace game
