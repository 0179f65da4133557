#pragma once
#include <string>

#include "game/common/save_fields.h"

namespace game {
class Entity;

// A button in the world, or on the screen in front of it.
struct ButtonComponent {
    int id = 0;            // a touch reports this kind …
    int value = 0;         // … and this value
    bool dynamic = false;  // in the world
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
