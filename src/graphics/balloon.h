#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

namespace morvo {

class Graphics;

// A speech balloon whose tail points at the place where it is drawn.
class Balloon {
  public:
    using BalloonRender = std::function<void(Graphics&, float x, float y, int width, int height)>;

    Balloon(std::string_view text, int32_t color);

    void SetText(std::string_view text);
    const std::string& GetText() const { return text_; }
    void SetTextColor(int32_t color) { textColor_ = color; }
    void SetFontSize(int size) { fontSize_ = size; }
    void SetWidthMax(int width) { widthMax_ = width; }
    // Room around the text, drawn by `render`.
    void SetSpace(int left, int right, int top, int bottom, BalloonRender render);
    void SetTail(bool show) { tail_ = show; }
    void SetShadow(bool show, int32_t color) { shadow_ = show, shadowColor_ = color; }
    void Draw(Graphics& g, float x, float y);

  private:
    std::string text_;
    int32_t textColor_, shadowColor_ = 0;
    int fontSize_ = 0, widthMax_ = 0;
    int left_ = 0, right_ = 0, top_ = 0, bottom_ = 0;
    bool tail_ = true, shadow_ = false;
    BalloonRender render_;
};

}  // namespace morvo
