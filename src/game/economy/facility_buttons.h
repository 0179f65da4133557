#pragma once
#include <optional>
#include <vector>

#include "base/coordinate.h"
#include "base/rect.h"
#include "game/common/resource_sets.h"

namespace morvo {
class Graphics;
struct TouchEvent;
}  // namespace morvo

namespace game {
class Entity;
class World;
struct Research;

// The button above a facility. It has only one: for something it needs, or else for something it
// offers.
struct FacilityButton {
    int button;  // one of ButtonIds
    int seb;
    int offsetY = -16;
    int frame = 0;
    AppData::ResourceSet set = AppData::RSRES_GAME;
};
std::optional<FacilityButton> ButtonOf(const Entity& facility);
bool IsExplored(const Entity& facility);  // the land around it
// The study in a laboratory or at a desk at home, or null. Also one that is over, until it is
// announced.
Research* StudyIn(const Entity& facility);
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

Entity* GetFacilityFromButton(World& world, const morvo::TouchEvent& touch);  // null: it is gone
// Does the action of the button.
void PressFacilityButton(int button, Entity& facility);

Entity* EggIn(const Entity& room);  // null: there is none

}  // namespace game
