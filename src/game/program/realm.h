#pragma once
#include <cstdint>
#include <functional>
#include <span>

namespace game {
class World;

// Creates a new island with its ground, realm and systems. Call Init of the world afterwards.
void CreateRealm(World& world, int size);
// Reads a saved island and checks that no data is left over. Version 0 means the current one.
void ReadRealm(World& world, std::span<const uint8_t> saved, int version = 0);

// Starts a realm in one step. `prepare` creates or loads it, then everything is initialised. Only
// then its town replaces all other screens. If anything throws, no part of the new realm is left.
void EnterRealm(const std::function<void()>& prepare);

namespace AppData {
void AllInit();  // a new town form without a realm, and no messages of the last one
}

}  // namespace game
