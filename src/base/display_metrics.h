#pragma once

namespace morvo {

// The size of the screen, as the host last measured it.
struct DisplayMetrics {
    static inline float Density = 1;        // pixels for one pixel of a 160 dpi screen
    static inline float ScaledDensity = 1;  // … for texts
    static inline float XDPI = 160, YDPI = 160;
    static inline int DensityDPI = 160;
    static inline int WidthPixels = 0, HeightPixels = 0;

    static void Update() { measure(); }
    static void Set(float density, int width, int height) {
        Density = ScaledDensity = density;
        XDPI = YDPI = density * 160;
        DensityDPI = int(XDPI + 0.5f);
        WidthPixels = width;
        HeightPixels = height;
    }
    static inline void (*measure)() = [] {};  // set by the host; calls Set
};

}  // namespace morvo
