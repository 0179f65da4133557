#pragma once
#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {

// A picture of the town: the player frames it, it is taken, then kept or shared, which may bring a
// present. GameForm::CaptureMode begins it.
class TownPhoto {
  public:
    enum CaptureMode { CAPTURE_MODE_NORMAL, CAPTURE_MODE_HIGHSCORE };
    struct Options {
        bool sharing = false;
        int shopItemId = -1;  // what sharing brings
        CaptureMode mode = CAPTURE_MODE_NORMAL;
    };
    TownPhoto() = default;
    explicit TownPhoto(const Options& options) : options_(options) {}

    void DrawFrame(morvo::Graphics& g) const;  // over the town, until it is taken
    bool Take();                               // once a frame; true when it is done
    void Reward() const;

  private:
    void Begin() const;

    Options options_;
    bool captured_ = false;
    uint8_t waits_ = 0;  // updates, for a phone to hide its bars
};

}  // namespace game
