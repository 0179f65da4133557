#pragma once

namespace morvo {

// The screen, as the host reports it.
struct DisplayMetrics {
    static inline float Density = 1;  // how many pixels stand for one of a 160 dpi screen
    static inline int Width = 0, Height = 0;

    static int DensityDpi() { return int(Density * 160 + 0.5f); }
};

}  // namespace morvo
