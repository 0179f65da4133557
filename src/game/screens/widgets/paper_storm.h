#pragma once
#include <vector>

#include "base/rect.h"
#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {

// Falling confetti after a success, over an area of the screen or over the whole view. If a person
// comes back to life, feathers fall instead.
class PaperStorm {
  public:
    enum Kind { PAPER, FEATHERS };
    explicit PaperStorm(Kind kind = PAPER) : kind_(kind) {}
    void Start(const morvo::Rect& area, int pieces = 64);
    void Start(int pieces = 64);
    void Update(bool loop = true);  // with `loop`, paper that has reached the bottom starts again
    void Draw(morvo::Graphics& g) const;

  private:
    struct Piece {
        int x, y, speed;  // in 1/4096 of a pixel
        int kind, frame;
    };
    Piece Throw() const;

    Kind kind_;
    morvo::Rect area_{};
    bool ofView_ = false;
    std::vector<Piece> pieces_;
};

}  // namespace game
