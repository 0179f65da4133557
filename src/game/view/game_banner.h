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

// The strip at the bottom that an advert would take. Until one has come, pictures of our own stand
// there, another one every 20 seconds. Without a provider of adverts the strip has no height.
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
    int current_ = -1;             // of the pictures
    int64_t begin_, changed_ = 0;  // when the strip was made, and the last try to load a picture
    std::unique_ptr<AdMobView> advert_;
};

}  // namespace game
