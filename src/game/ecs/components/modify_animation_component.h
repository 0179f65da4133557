#pragma once
#include <cstdint>

#include "game/common/save_fields.h"

namespace game {

// A short movement of the picture. The position of the entity does not change.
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
    int frame = 0;  // below 0: waits to start
    int maxFrame = 0;
    int anchor = 0;
    bool destroy = false;  // removes the entity at the end
    bool loop = false;
    int alpha = 255;

    void Saved(auto& io) {
        io(type, x, y, z, scaleX, scaleY, Short(angle), Short(frame), Short(maxFrame), Byte(anchor),
           destroy, loop, Short(alpha));
    }
};

}  // namespace game
