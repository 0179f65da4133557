#pragma once
#include <optional>

#include "game/common/resource_sets.h"

namespace morvo {
struct TouchEvent;
}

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

Entity* GetFacilityFromButton(World& world, const morvo::TouchEvent& touch);  // null: it is gone
// Does the action of the button.
void PressFacilityButton(int button, Entity& facility);

Entity* EggIn(const Entity& room);  // null: there is none

}  // namespace game
