#pragma once
#include <vector>

#include "base/coordinate.h"
#include "base/rect.h"

namespace morvo {
class Graphics;
}

namespace game {
class Entity;
class World;
struct FacilityButton;

// The boards with the names of special facilities, and the balloons and buttons above all others.
// `touched` is the building that the player touched just now, or null. `counter` counts updates.
void DrawFacilityBoards(morvo::Graphics& g, World& world, const Entity* touched, int counter);
// The buttons and the name of a touched building. Returns where its name and the arrow above it
// stand, in pixels of the screen; empty if it has no arrow.
morvo::Rect DrawTouchedFacility(morvo::Graphics& g, const Entity& facility, int counter);
// If it is furniture that has been used up: a lock over each of its cells.
void DrawLocks(const Entity& facility);

// Returns its place, which is another one if it would hide a button that was drawn before.
morvo::Pos DrawFacilityButton(morvo::Graphics& g, const Entity& facility,
                              const FacilityButton& button, morvo::Pos at);
// Buttons that are drawn later, and the guide, stand beside this area.
void KeepFree(morvo::Graphics& g, const morvo::Rect& area);
// The screen position of the highest point of a building. Things that point there cover no part of
// it.
morvo::Pos RoofOf(const Entity& building);

constexpr int kButtonStep = 40;  // distance between buttons side by side
// For each town hall, the area of its buttons and of the energy balloon beside them. They belong to
// the whole town, so no board may hide them.
std::vector<morvo::Rect> ButtonsAboveHalls(World& world);

}  // namespace game
