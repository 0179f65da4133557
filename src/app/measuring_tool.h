#pragma once

namespace morvo {

class Graphics;
class SurfaceBase;
struct Mouse;

// For developers: while Shift is held, the mouse measures the picture in game pixels. The left
// button draws a rectangle or moves a corner of one, the right button removes the last.
namespace MeasuringTool {

bool Update(const Mouse& mouse, const SurfaceBase& surface);  // whether it takes the mouse
void Draw(Graphics& g, const SurfaceBase& surface);

}  // namespace MeasuringTool

}  // namespace morvo
