#pragma once

namespace morvo {

// A rectangle of cells or pixels. Right and Bottom are the first column and row after it.
struct Rect {
    int x = 0, y = 0, width = 0, height = 0;
    bool operator==(const Rect&) const = default;

    int Right() const { return x + width; }
    int Bottom() const { return y + height; }
    bool Contains(int px, int py) const {
        return px >= x && px < Right() && py >= y && py < Bottom();
    }
    Rect Scaled(int percent) const {
        return {x * percent / 100, y * percent / 100, width * percent / 100,
                height * percent / 100};
    }
    // The first function converts a rectangle whose x, y is its last cell into a normal one. The
    // second function does the opposite.
    Rect ToUpLeftAnchor() const { return {x - width + 1, y - height + 1, width, height}; }
    Rect ToDownRightAnchor() const { return {x + width - 1, y + height - 1, width, height}; }
};

struct RectF {
    float x = 0, y = 0, width = 0, height = 0;
    bool operator==(const RectF&) const = default;

    float Right() const { return x + width; }
    float Bottom() const { return y + height; }
    bool Contains(float px, float py) const {
        return px >= x && px < Right() && py >= y && py < Bottom();
    }
};

struct Padding {
    int left = 0, top = 0, right = 0, bottom = 0;
    bool operator==(const Padding&) const = default;
};

enum class Alignment { None, Left, Top, Right, Bottom };

}  // namespace morvo
