#pragma once
#include <functional>
#include <string>
#include <vector>

#include "game/screens/widgets/marked_button.h"
#include "game/screens/widgets/widget.h"

namespace morvo {
class Graphics;
}
namespace game {

// Large buttons below each other in the middle of the view. They work after the opening animation,
// and move out before the screen closes. A tap calls OnButton with the index of the button.
class ButtonColumn final : public Widget {
  public:
    static constexpr int kWidth = 175, kHeight = 57;

    struct Row {
        std::string caption = {};
        std::string note = {};  // a smaller text below the caption
        bool enabled = true;
        int captionX = kWidth / 2;                                      // the middle of both texts
        std::function<void(morvo::Graphics&, int x, int y)> draw = {};  // draws above the button
    };
    explicit ButtonColumn(SubForm& screen, int gap = 1)
        : Widget(screen), marked_(screen), step_(kHeight + gap) {}

    void Draw(morvo::Graphics& g, const std::vector<Row>& rows);
    void Leave();  // use it instead of Pop
    void Update() override;

  private:
    bool IsStill() const { return frame_ >= kSlide && !leaving_; }
    void DrawRow(morvo::Graphics& g, const Row& row, int index, int y);

    static constexpr int kSlide = 4;
    MarkedButton marked_;
    int step_, frame_ = 0, leaving_ = 0;  // updates since opening, and since the start of closing
};

}  // namespace game
