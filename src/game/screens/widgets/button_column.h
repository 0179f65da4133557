#pragma once
#include <functional>
#include <string>
#include <vector>

#include "game/screens/widgets/widget.h"

namespace morvo {
class Graphics;
}
namespace game {

// Large buttons below each other in the middle of the view. They answer once they have come in, and
// sink away before their screen closes. A tap calls OnButton with its index.
class ButtonColumn final : public Widget {
  public:
    static constexpr int kWidth = 175, kHeight = 57;

    struct Row {
        std::string caption = {};
        std::string note = {};  // under it, smaller
        bool enabled = true;
        int captionX = kWidth / 2;                                      // the middle of both
        std::function<void(morvo::Graphics&, int x, int y)> draw = {};  // over it
    };
    explicit ButtonColumn(SubForm& screen, int gap = 1) : Widget(screen), step_(kHeight + gap) {}

    void Draw(morvo::Graphics& g, const std::vector<Row>& rows);
    void Leave();  // instead of Pop
    void Update() override;

  private:
    bool IsStill() const { return frame_ >= kSlide && !leaving_; }
    void DrawRow(morvo::Graphics& g, const Row& row, int index, int y) const;

    static constexpr int kSlide = 4;
    int step_, frame_ = 0, leaving_ = 0;  // updates since it opened, and since it shall close
};

}  // namespace game
