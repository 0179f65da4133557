#pragma once
#include <string>
#include <vector>

#include "game/screens/widgets/screen_list.h"

namespace morvo {
class Graphics;
}
namespace game {

// Names in a box of 213 × 166 pixels, with a heading for each rank.
class RankList {
  public:
    struct Row {
        int rank;
        std::string name;
        int count = -1;  // −1: not shown
    };

    explicit RankList(SubForm& screen)
        : list_(screen, {.cellW = 211, .cellH = 17, .height = 164}) {}
    void Show(const std::vector<Row>& rows);  // sorted by rank
    void Draw(morvo::Graphics& g, int x, int y);

  private:
    void DrawRow(morvo::Graphics& g, const Row& row, int x, int y) const;

    std::vector<Row> rows_;  // a row without a name is a heading
    ScreenList list_;
};

}  // namespace game
