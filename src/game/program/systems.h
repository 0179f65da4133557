#pragma once

namespace game {
class World;

namespace Systems {

// Adds the systems for the name of a world. Their order decides the order of everything they do.
// Systems that are enabled from the start get OnEnabled one after the other, before any Init.
void CreateSystems(World& world);

// … or those for another name.
void CreateMainSystems(World& world);
void CreateBattleSystems(World& world);
void CreateExpeditionBattleSystems(World& world);
void CreateAirShipSystems(World& world);

}  // namespace Systems
}  // namespace game
