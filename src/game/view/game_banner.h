#pragma once

#include <memory>

#include "app/adverts.h"
#include "app/surface_base.h"
#include "base/ref.h"
#include "game/game.h"

namespace morvo {
class Image;
}
namespace game {

// The strip at the bottom for an advertisement. Until one has arrived, the game shows pictures of
// its own and changes them every 20 seconds. Without a provider of advertisements the strip has no
// height.
class GameBanner final : public SurfaceBase {
  public:
    static GameBanner& GetInstance();

    void Draw(Graphics& g) override;
    void OnTouchEvent(const TouchEvent& event) override;

  private:
    GameBanner();
    bool Visible() const;
    bool IsAdvertComing() const;
    void Load();
    void Unload();

    Ref<Image> image_;
    int current_ = -1;             // index of the picture
    int64_t begin_, changed_ = 0;  // creation of the strip, and the last attempt to load a picture
    std::unique_ptr<AdMobView> advert_;
};

}  // namespace game
