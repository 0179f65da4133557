#pragma once

namespace game {
class World;

// A new island: its ground, the realm that will stand on it, and all that goes on there. The
// world's Init follows.
void CreateRealm(World& world, int size);

}  // namespace game
