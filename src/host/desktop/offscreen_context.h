#pragma once

namespace morvo {

// Lets GlGpu draw without a window or a display. Call it once; it stays until the program ends.
void OpenOffscreenContext();

}  // namespace morvo
