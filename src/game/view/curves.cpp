/*
 * Turns a frame number into a value that goes out and comes back, by two joined easings or half a
 * sine wave.
 */
#include "game/view/curves.h"

#include <algorithm>

#include "graphics/graph.h"

namespace game {

int Lib::Easing2(int v0, int v1, int length, int frame, int edging) {
    // An odd length gives the way back one more frame: 5 splits into 2 and 3.
    int half = length / 2;
    return frame <= half ? Graph::Easing(v0, v1, half, frame, edging)
                         : Graph::Easing(v1, v0, length - half, frame - half, -edging);
}

float Lib::Easing2(float v0, float v1, float length, float frame, float edging) {
    float half = length * 0.5f;
    return frame <= half ? Graph::Easing(v0, v1, half, frame, edging)
                         : Graph::Easing(v1, v0, length - half, frame - half, -edging);
}

int Lib::SinCurve(int max, int length, int frame) {
    // Frames outside the length count as its ends; length must not be 0.
    int percent = std::clamp(frame * 100 / length, 0, 100);
    return int(float(max) * FastMath::Sin(percent * 180 / 100));
}

}  // namespace game
