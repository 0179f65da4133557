#pragma once

namespace morvo {
class Graphics;
}

namespace game {
class Entity;
class World;

// The levels of all land that is still unexplored
void DrawAreaLevels(morvo::Graphics& g, World& world);
// … of the area that this smoke covers, above the smoke. `bob` moves it down.
void DrawAreaLevel(morvo::Graphics& g, const Entity& smoke, int bob);
// The buttons above chests that can be opened. `counter` counts updates.
void DrawChestButtons(morvo::Graphics& g, World& world, int counter);

}  // namespace game
