#pragma once
#include <string>

#include "game/screens/sub_form.h"

namespace morvo {
class ResourceManager;
}
namespace game {

// Asks for the name and figure of the ruler. Result 0: the realm can begin.
class NewGame final : public SubForm {
  public:
    NewGame();

    const std::string& Name() const { return name_; }
    int Gender() const { return gender_; }

  private:
    enum Button { MAN, WOMAN, BEGIN, NAME };

    void OnInit() override;
    void OnTurn(int) override { Choose(1 - gender_); }
    void OnSelect() override { Close(0); }
    void OnButton(int button) override;
    void OnDraw(morvo::Graphics& g) override;
    void OnFinish() override { figures_ = nullptr; }
    void AskName();
    void Choose(int gender);
    void DrawFigure(morvo::Graphics& g, int x, int gender);

    std::string name_;
    int gender_ = 0;
    Ref<morvo::ResourceManager> figures_;
};

}  // namespace game
