#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/ref.h"
#include "graphics/rectangle.h"

namespace morvo {

class Graphics;
class Seb;

// A speech balloon with one line. Its tail points at the position where it is drawn.
class Balloon {
  public:
    static constexpr int32_t COLOR_BLUE = int32_t(0xFF0C45FB), COLOR_RED = int32_t(0xFFFF3838),
                             COLOR_BLACK = int32_t(0xFF1E1E1E), COLOR_SHADOW = int32_t(0xFFACACAC);
    // Draws something beside the text. `y` is the top of the text line.
    using BalloonRender = std::function<void(Graphics& g, float y, const RectangleF& left,
                                             const RectangleF& right, int frame)>;

    Balloon() = default;
    Balloon(std::string_view text, int32_t color) : TextColor(color) { SetText(text); }

    int32_t TextColor = COLOR_BLACK;
    float Scale = 1;
    Ref<morvo::Seb> Seb = defaultSeb;  // nine parts and the tail
    int FontSize = 9;
    int WidthMax = 0;  // letters get smaller to fit it
    int Frame = 0;     // number of draws

    void SetText(std::string_view text);
    const std::string& GetText() const { return text_; }
    void SetSpace(int left, int right, int top, int bottom, BalloonRender render);
    // A sprite on each side, or none
    void SetSpace(const Ref<morvo::Seb>& left, int leftFrame, const Ref<morvo::Seb>& right,
                  int rightFrame, int top, int bottom, BalloonRender render);
    void SetTail(bool show) { tail_ = show; }
    void SetShadow(bool show, int32_t color) { shadow_ = show, shadowColor_ = color; }
    void AddMask(int x, int y, int width, int height);  // an area that must stay visible
    void SetClip(float x, float y, float width, float height);

    // If it is drawn into a picture, it appears wherever that picture is shown, and stays sharp.
    void Draw(Graphics& g, float x, float y);
    // Draws it enlarged at (x, y). (fromX, fromY) is the same point in the coordinates of masks and
    // clips.
    void DrawScaled(Graphics& g, float x, float y, float scale, float fromX, float fromY) const;

    // Fills an area with copies of one frame of a sprite. −1 means the sprite's own size.
    static void DrawRepeat(Graphics& g, float x, float y, int width, int height,
                           const Ref<morvo::Seb>& seb, int frame);
    static float Clamp(float value, float min, float max) {  // `min` wins if they cross
        return ClampMin(ClampMax(value, max), min);
    }
    static float ClampMin(float value, float min) { return value < min ? min : value; }
    static float ClampMax(float value, float max) { return value > max ? max : value; }

    static Ref<morvo::Seb> defaultSeb;

  private:
    std::optional<RectangleF> Visible(
        RectangleF box, float margin,
        const std::function<RectangleF(const RectangleF&)>& place) const;

    std::string text_;
    bool tail_ = true, shadow_ = true, clips_ = false;
    int32_t shadowColor_ = COLOR_SHADOW;
    int left_ = 0, right_ = 0, top_ = 0, bottom_ = 0;
    BalloonRender render_;
    RectangleF clip_;
    std::vector<Rectangle> masks_;
};

}  // namespace morvo
