#pragma once
#include <span>
#include <string_view>

#include "game/game.h"
#include "graphics/anchor.h"

namespace morvo {
class Graphics;
}
namespace game {
class Entity;

// Drawing of the facts about one building, for screens and bars.
int DrawFacilityNameAndLevel(morvo::Graphics& g, int x, int y, const Entity& facility,
                             int anchor = kTopLeft);  // returns the width
// The first line of a window: name and level at the left, and the town at the right
void DrawFacilityHead(morvo::Graphics& g, const Entity& facility, int level, int highestLevel,
                      const Entity* town);
// The place of the building. The text ends at x and fits into the width. Without a town or house
// nothing is drawn.
void DrawFacilityTownName(morvo::Graphics& g, int x, int y, int width, const Entity& facility);
void DrawFacilityHouseName(morvo::Graphics& g, int x, int y, int width, const Entity& facility);

void DrawFacilityBox(morvo::Graphics& g, int x, int y, Entity& facility);  // in its surroundings
void DrawFacilitySpecBox(morvo::Graphics& g, std::string_view name, std::string_view value, int x,
                         int y, int w = 209, int h = 18);

// The bonuses for its users.
void DrawFacilityParamterList(morvo::Graphics& g, int x, int y, const Entity& facility,
                              std::span<const int> paramIds);
// … and for its neighbours.
void DrawFacilityAroundEffectList(morvo::Graphics& g, int x, int y, const Entity& facility);

// An item that is needed for the next level: an icon above its name, 32 × 40 pixels.
void DrawFacilityLevelupItemBox(morvo::Graphics& g, int x, int y, int itemId, int num,
                                const Entity& facility, int frame);

}  // namespace game
