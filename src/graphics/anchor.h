#pragma once

namespace morvo {

// The anchor of a text or a picture is the point that is drawn at the given coordinates. It is a
// sum of the Graphics::ANCHOR_… values. These constants are here for headers that do not need
// graphics.h.
inline constexpr int kTopLeft = 17;
inline constexpr int kMiddle = 34;  // its centre

}  // namespace morvo
