#pragma once
#include <cstdint>
#include <vector>

#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {

// Up to twelve values as bars above and below a line. They grow one after the other, and last the
// one that is marked.
class BarGraph {
  public:
    static constexpr int WIDTH = 184, HEIGHT = 47;

    explicit BarGraph(std::vector<int> values = {}, int x = 0, int y = 0) : x_(x), y_(y) {
        ChangeValues(std::move(values));
    }
    void ChangeValues(std::vector<int> values);
    void SetHighlightValueIndex(int index) { highlight_ = index; }
    void ResetFrame() { frame_ = 0; }  // they grow once more
    void Flush();                      // … or have grown at once
    void Update() { frame_++; }
    void Draw(morvo::Graphics& g) const { Draw(g, x_, y_); }
    void Draw(morvo::Graphics& g, int x, int y) const;

    int ConvertValueToBarHeight(int value) const;  // in pixels
    int CalculateHeightRatioOf(int index) const;   // how much of it has grown, in percent
    static int GetBarAscentOf(int value);          // where its bar begins, below the top
    static int GetAnchorOf(int value);             // … and which end of the bar that is
    static int32_t GetBarColorOf(int value, bool isHighlight);
    static void DrawBar(morvo::Graphics& g, int x, int y, int height, int32_t color, int anchor);

  private:
    std::vector<int> values_;
    int x_, y_;
    int maxValue_ = 0, highlight_ = 0, frame_ = 0;
};

}  // namespace game
