#pragma once
#include <optional>

#include "game/main/resource_sets.h"

namespace game {
class Entity;

// The one button that stands above a facility: what it needs first, or what it offers.
struct FacilityButton {
    int button;  // one of ButtonIds
    int seb;
    int offsetY = -16;
    int frame = 0;
    AppData::ResourceSet set = AppData::RSRES_GAME;
};
std::optional<FacilityButton> ButtonOf(const Entity& facility);
// The top of its picture, seen from its place: what stands above it hides nothing of it.
int RoofOf(const Entity& building);

// What a touch on it does.
void PressFacilityButton(int button, Entity& facility);

}  // namespace game
