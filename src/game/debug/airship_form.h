#pragma once
#include <memory>

#include "game/common/my_form_base.h"
#include "graphics/resource_manager.h"

namespace morvo {
class Offscreen;
}
namespace game {
class World;

// The sky beyond the island, with a world of its own. The player can move and zoom the view; there
// is nothing else to do yet.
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

    void SetCameraPosition(int x, int y);  // the middle of the view
    void SetScale(int percent);            // the middle stays where it is

  private:
    bool Render(morvo::Graphics& g);

    std::shared_ptr<World> world_;
    morvo::ResourceManager sky_;
    Ref<morvo::Offscreen> offscreen_;
    int camX_ = 0, camY_ = 0, scale_ = 100;
};

}  // namespace game
