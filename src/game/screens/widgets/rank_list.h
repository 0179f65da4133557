#pragma once
#include <string>
#include <vector>

#include "game/screens/widgets/screen_list.h"

namespace morvo {
class Graphics;
}
namespace game {

// Names under headings of their ranks, in a box of 213 x 166.
class RankList {
  public:
    struct Row {
        int rank;
        std::string name;
        int count = -1;  // −1: none is shown
    };

    explicit RankList(SubForm& screen)
        : list_(screen, {.cellW = 211, .cellH = 17, .height = 164}) {}
    void Show(const std::vector<Row>& rows);  // ordered by rank
    void Draw(morvo::Graphics& g, int x, int y);

  private:
    void DrawRow(morvo::Graphics& g, const Row& row, int x, int y) const;

    std::vector<Row> rows_;  // a heading has no name
    ScreenList list_;
};

}  // namespace game
