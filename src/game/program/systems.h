#pragma once

namespace game {
class World;

namespace Systems {

// Gives a world the systems of its name, in the order that decides everything they do. Systems
// that are on from the start hear of it (OnEnabled) one after the other, before any Init.
void CreateSystems(World& world);

// … or those of another one, whatever its name.
void CreateMainSystems(World& world);
void CreateBattleSystems(World& world);
void CreateExpeditionBattleSystems(World& world);
void CreateAirShipSystems(World& world);

}  // namespace Systems
}  // namespace game
