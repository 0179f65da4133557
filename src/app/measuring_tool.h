#pragma once

namespace morvo {

class Graphics;
class SurfaceBase;
struct Mouse;

// For developers: while Shift is held, the mouse measures the picture in game pixels. The left
// button draws a rectangle or moves one of its corners. The right button removes the last
// rectangle.
namespace MeasuringTool {

bool Update(const Mouse& mouse, const SurfaceBase& surface);  // whether it uses the mouse
void Draw(Graphics& g, const SurfaceBase& surface);

}  // namespace MeasuringTool

}  // namespace morvo
