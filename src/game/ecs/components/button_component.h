#pragma once
#include <string>

#include "game/common/save_fields.h"

namespace game {
class Entity;

// A button in the world or on the screen before it.
struct ButtonComponent {
    int id = 0;            // what its touch reports: a kind …
    int value = 0;         // … and a value
    bool dynamic = false;  // stands in the world
    bool autoDestroy = false;
    int scale = 100;
    std::string text;
    int textOffsetX = 0, textOffsetY = 0;
    Entity* parent = nullptr;
    int offsetX = 0, offsetY = 0;
    bool isHover = false;  // a finger rests on it

    void Saved(auto& io) {
        io(Short(id), value, dynamic, autoDestroy, Short(scale), text, Short(textOffsetX),
           Short(textOffsetY), parent, Short(offsetX), Short(offsetY), isHover);
    }
};

}  // namespace game
