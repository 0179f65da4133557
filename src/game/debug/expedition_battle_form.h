#pragma once
#include <memory>

#include "game/common/my_form_base.h"
#include "game/view/scroll_list.h"
#include "graphics/resource_manager.h"

namespace morvo {
class Offscreen;
}
namespace game {
class ExpeditionBattleSystem;
class World;

// A small fight seen from the side, at half size. Below it are the jobs that the player can send
// into the fight.
class ExpeditionBattleForm final : public MyFormBase {
  public:
    static constexpr int SCALE = 50;
    ExpeditionBattleForm();

    bool Init() override;
    bool Update() override;
    void Draw(morvo::Graphics& g) override;
    bool Finish() override;
    bool OnTouchEvent(const morvo::TouchEvent& e) override;
    std::string TypeName() const override { return "ExpeditionBattleForm"; }

    int GetGameWidth() const override;
    int GetGameHeight() const override;

  private:
    void AskToLeave();
    bool Render(morvo::Graphics& g, morvo::Offscreen& offscreen);

    std::shared_ptr<World> world_;
    ExpeditionBattleSystem* battle_ = nullptr;
    std::unique_ptr<ScrollList> jobs_;
    morvo::ResourceManager scenery_;
    Ref<morvo::Offscreen> offscreen_;
};

}  // namespace game
