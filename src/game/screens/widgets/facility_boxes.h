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

// What screens and bars show of one building.
int DrawFacilityNameAndLevel(morvo::Graphics& g, int x, int y, const Entity& facility,
                             int anchor = kTopLeft);  // answers the width
// Where it stands; both end at x and fit the width. Nothing is drawn where there is none.
void DrawFacilityTownName(morvo::Graphics& g, int x, int y, int width, const Entity& facility);
void DrawFacilityHouseName(morvo::Graphics& g, int x, int y, int width, const Entity& facility);

void DrawFacilityBox(morvo::Graphics& g, int x, int y, Entity& facility);  // as it stands there
void DrawFacilitySpecBox(morvo::Graphics& g, std::string_view name, std::string_view value, int x,
                         int y, int w = 209, int h = 18);

// What its users gain.
void DrawFacilityParamterList(morvo::Graphics& g, int x, int y, const Entity& facility,
                              std::span<const int> paramIds);
// … and its neighbours.
void DrawFacilityAroundEffectList(morvo::Graphics& g, int x, int y, const Entity& facility);

// An item that its next level needs: the icon over its name, 32 x 40.
void DrawFacilityLevelupItemBox(morvo::Graphics& g, int x, int y, int itemId, int num,
                                const Entity& facility, int frame);

}  // namespace game
