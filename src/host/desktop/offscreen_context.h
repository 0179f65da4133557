#pragma once

namespace morvo {

// Lets GlGpu draw without a window or display. Once in a process; it lasts to the end.
void OpenOffscreenContext();

}  // namespace morvo
