#pragma once
#include <cstdint>
#include <vector>

#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {

// Up to twelve values as bars above and below a line. The bars grow one after the other; the marked
// one is the last.
class BarGraph {
  public:
    static constexpr int WIDTH = 184, HEIGHT = 47;

    explicit BarGraph(std::vector<int> values = {}, int x = 0, int y = 0) : x_(x), y_(y) {
        ChangeValues(std::move(values));
    }
    void ChangeValues(std::vector<int> values);
    void SetHighlightValueIndex(int index) { highlight_ = index; }
    void ResetFrame() { frame_ = 0; }  // starts the animation again
    void Flush();                      // … or ends it
    void Update() { frame_++; }
    void Draw(morvo::Graphics& g) const { Draw(g, x_, y_); }
    void Draw(morvo::Graphics& g, int x, int y) const;

    int ConvertValueToBarHeight(int value) const;  // in pixels
    int CalculateHeightRatioOf(int index) const;   // percent that have grown so far
    static int GetBarAscentOf(int value);          // offset of the start of its bar from the top
    static int GetAnchorOf(int value);             // … and which end of the bar that is
    static int32_t GetBarColorOf(int value, bool isHighlight);
    static void DrawBar(morvo::Graphics& g, int x, int y, int height, int32_t color, int anchor);

  private:
    std::vector<int> values_;
    int x_, y_;
    int maxValue_ = 0, highlight_ = 0, frame_ = 0;
};

}  // namespace game
