#pragma once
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

    explicit BarGraph(std::vector<int> values = {}) { ChangeValues(std::move(values)); }
    void ChangeValues(std::vector<int> values);
    void SetHighlightValueIndex(int index) { highlight_ = index; }
    void ResetFrame() { frame_ = 0; }  // they grow once more
    void Flush();                      // … or have grown at once
    void Update() { frame_++; }
    void Draw(morvo::Graphics& g, int x, int y) const;

    int ConvertValueToBarHeight(int value) const;  // in pixels

  private:
    std::vector<int> values_;
    int maxValue_ = 0, highlight_ = 0, frame_ = 0;
};

}  // namespace game
