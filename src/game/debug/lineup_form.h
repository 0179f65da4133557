#pragma once
#include "game/common/my_form_base.h"
#include "game/online/lineup.h"
#include "graphics/text_layout.h"

namespace game {

// Recommends another game with a banner and a text that appears line by line. A tap opens its page.
class LineupForm final : public MyFormBase {
  public:
    explicit LineupForm(LineupData lineup);

    bool Init() override;
    bool Update() override;
    void Draw(morvo::Graphics& g) override;
    int GetTouchValue(int type, int index) override;
    void SetTouchValue(int type, int value) override;
    std::string TypeName() const override { return "LineupForm:0"; }

  private:
    enum { GAME, CLOSE };
    int CountSteps() const;  // the text appears in so many parts
    bool IsReady() const;    // … and the buttons after the last one

    const LineupData lineup_;
    morvo::TextLayout lay_;
    int select_ = CLOSE;
};

Ref<LineupForm> RecommendGame();  // recommends this game if there is no other

}  // namespace game
