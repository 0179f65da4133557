#pragma once
#include <cstdint>

#include "game/common/save_fields.h"

namespace game {

// A short movement of the picture; the entity stays where it is.
struct ModifyAnimationComponent {
    enum class Type : int8_t {
        Pop,
        Swing,
        Fold,
        Blink,
        Shake,
        FadeOut,
        FadeIn,
        Rotate,
        FadeOutAndHide,
        ShowAndFadeIn,
        None,
        Jump,
    };
    Type type = Type::Pop;
    float x = 0, y = 0, z = 0;
    float scaleX = 1, scaleY = 1;
    int angle = 0;
    int frame = 0;  // below 0 while it waits to begin
    int maxFrame = 0;
    int anchor = 0;
    bool destroy = false;  // takes the entity with it
    bool loop = false;
    int alpha = 255;

    void Saved(auto& io) {
        io(type, x, y, z, scaleX, scaleY, Short(angle), Short(frame), Short(maxFrame), Byte(anchor),
           destroy, loop, Short(alpha));
    }
};

}  // namespace game
