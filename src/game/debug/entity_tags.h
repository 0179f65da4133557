#pragma once
#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {
class World;

// For developers: draws the data of people, buildings and projectiles over them.
void DrawHumanInfo(morvo::Graphics& g, World& world, int);
void DrawMapChipInfo(morvo::Graphics& g, World& world, int);
void DrawFarmInfo(morvo::Graphics& g, World& world, int);
void DrawBlockInfo(morvo::Graphics& g, World& world, int);
void DrawConstructionInfo(morvo::Graphics& g, World& world, int);
void DrawAnimalInfo(morvo::Graphics& g, World& world, int);
void DrawNatureInfo(morvo::Graphics& g, World& world, int);
void DrawProjectileInfo(morvo::Graphics& g, World& world, int);
void DrawRouteInfo(morvo::Graphics& g, World& world, int);
void DrawAroundEffectInfo(morvo::Graphics& g, World& world, int);

void DrawAiInfo(morvo::Graphics& g, World& world);  // … this one is drawn over the finished picture

}  // namespace game
