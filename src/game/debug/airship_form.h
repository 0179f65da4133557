#pragma once
#include "game/common/my_form_base.h"
#include "graphics/resource_manager.h"

namespace game {

// The sky beyond the island, to look about in. Nothing goes on there yet.
class AirshipForm final : public MyFormBase {
  public:
    AirshipForm();

    bool Init() override;
    bool Update() override;
    void Draw(morvo::Graphics& g) override;
    bool OnTouchEvent(const morvo::TouchEvent& e) override;
    std::string TypeName() const override { return "AirshipForm"; }

  private:
    morvo::ResourceManager sky_;
    int camX_ = 0, camY_ = 0;
};

}  // namespace game
