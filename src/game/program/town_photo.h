#pragma once
#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {

// A photograph of the town. The player chooses the view, the picture is taken, and is then saved or
// shared. Sharing can give a present. GameForm::CaptureMode starts it.
class TownPhoto {
  public:
    enum CaptureMode { CAPTURE_MODE_NORMAL, CAPTURE_MODE_HIGHSCORE };
    struct Options {
        bool sharing = false;
        int shopItemId = -1;  // the present for sharing
        CaptureMode mode = CAPTURE_MODE_NORMAL;
    };
    TownPhoto() = default;
    explicit TownPhoto(const Options& options) : options_(options) {}

    void DrawFrame(morvo::Graphics& g) const;  // drawn over the town until the picture is taken
    void DrawScore(morvo::Graphics& g) const;  // … and also in the picture
    bool Take();                               // once per frame; true: finished
    void Reward() const;

  private:
    void Begin() const;
    bool HasScore() const { return options_.mode == CAPTURE_MODE_HIGHSCORE; }

    Options options_;
    bool captured_ = false;
    uint8_t waits_ = 0;  // updates until a phone has hidden its bars
};

}  // namespace game
