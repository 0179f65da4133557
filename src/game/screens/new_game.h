#pragma once
#include <string>

#include "game/screens/sub_form.h"

namespace morvo {
class ResourceManager;
}
namespace game {

// Name and figure of the ruler. Result 0: the realm may begin.
class NewGame final : public SubForm {
  public:
    NewGame();

    const std::string& Name() const { return name_; }
    int Gender() const { return value1_; }

  private:
    void OnInit() override;
    void OnUpdate() override;
    void OnDraw(morvo::Graphics& g) override;
    bool OnTouch(const morvo::TouchEvent& e) override;
    void OnFinish() override { figures_ = nullptr; }
    void AskName();
    void Choose(int gender);
    void DrawFigure(morvo::Graphics& g, int x, int gender);

    std::string name_;
    bool tapped_ = false;  // a figure
    Ref<morvo::ResourceManager> figures_;
};

}  // namespace game
