#pragma once
#include <deque>
#include <memory>

#include "base/coordinate.h"
#include "base/point.h"
#include "game/common/my_form_base.h"
#include "graphics/resource_manager.h"

namespace morvo {
class Offscreen;
}
namespace game {
class World;

// The sky beyond the island, with a world of its own. The view moves and zooms like that of the
// town; there is nothing else to do yet.
class AirshipForm final : public MyFormBase {
  public:
    AirshipForm();
    ~AirshipForm() override;

    bool Init() override;
    bool Update() override;
    void Draw(morvo::Graphics& g) override;
    bool Finish() override;
    bool OnTouchEvent(const morvo::TouchEvent& e) override;
    std::string TypeName() const override { return "AirshipForm"; }

    int GetGameWidth() const override;
    int GetGameHeight() const override;
    void SetCameraPosition(int x, int y);  // upper left corner
    void SetScale(int percent);            // the middle stays where it is

  private:
    void MoveCamera();
    void Pinch(int change);
    bool Render(morvo::Graphics& g);

    std::shared_ptr<World> world_;
    morvo::ResourceManager sky_;
    Ref<morvo::Offscreen> offscreen_;
    int camX_ = 0, camY_ = 0, scale_ = 100, pinchScaleValue_ = 120;
    int cursorPressCnt_ = 0, backScroll_ = 0;
    std::deque<morvo::Pos> touchCameraPoint_;  // the last steps of a drag, newest first
    morvo::PointF touchCameraSpeed_{}, touchCameraDecimal_{};  // after a fling
};

}  // namespace game
