/*
 * Keeps an angle and a scale, and saves them in that order.
 */
#pragma once
#include "game/game.h"

namespace game {

struct CameraComponent {
    int angle = 0;
    int scale = 100;

    void Saved(auto& io) { io(angle, scale); }
};

}  // namespace game
