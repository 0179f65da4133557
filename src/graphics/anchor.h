#pragma once

namespace morvo {

// The point of a text or picture that is put at the given coordinates: a sum of the
// Graphics::ANCHOR_… values. They stand here for headers that do not need the whole of graphics.h.
inline constexpr int kTopLeft = 17;
inline constexpr int kMiddle = 34;  // its centre

}  // namespace morvo
