#pragma once
#include <optional>

#include "base/coordinate.h"
#include "game/common/resource_sets.h"

namespace morvo {
class Graphics;
struct TouchEvent;
}  // namespace morvo

namespace game {
class Entity;
class World;

// The one button that stands above a facility: what it needs first, or what it offers.
struct FacilityButton {
    int button;  // one of ButtonIds
    int seb;
    int offsetY = -16;
    int frame = 0;
    AppData::ResourceSet set = AppData::RSRES_GAME;
};
std::optional<FacilityButton> ButtonOf(const Entity& facility);
void DrawFacilityButton(morvo::Graphics& g, const Entity& facility, const FacilityButton& button,
                        morvo::Pos at);
// Where the highest point of a building is in the view: what points there hides nothing of it.
morvo::Pos RoofOf(const Entity& building);

constexpr int kButtonStep = 40;  // from one to the next, side by side

Entity* GetFacilityFromButton(World& world, const morvo::TouchEvent& touch);  // null: it is gone
// What a touch on it does.
void PressFacilityButton(int button, Entity& facility);

Entity* EggIn(const Entity& room);  // null: none lies there

}  // namespace game
