#pragma once
#include <cstdint>
#include <functional>
#include <span>

namespace game {
class World;

// A new island: its ground, the realm that will stand on it, and all that goes on there. The
// world's Init follows.
void CreateRealm(World& world, int size);
// The island of a save, read to its last byte. Version 0 is that of this build.
void ReadRealm(World& world, std::span<const uint8_t> saved, int version = 0);

// One step: `prepare` makes or loads a realm, all of it begins, and only then its town takes the
// place of every other screen. If anything throws, nothing of it is left.
void EnterRealm(const std::function<void()>& prepare);

namespace AppData {
void AllInit();  // a town form without a realm, and nothing left to tell of the last one
}

}  // namespace game
