#pragma once

#include "game/main/form_ids.h"
#include "game/main/my_form_base.h"
#include "game/view/scroll_list.h"

namespace game {

// What all screens are made of, on four pages that answer finger, mouse and keys: for eyes, for
// whoever writes a screen and looks for an example, and for the robots of the tests.
class DemoForm final : public MyFormBase {
  public:
    static constexpr int FORMID_DEMO = 100;
    enum Page { PAGE_CONTROLS, PAGE_LIST, PAGE_PINCH, PAGE_WIDGETS, PAGE_END };

    explicit DemoForm(int depth = 1);
    ~DemoForm() override;
    // Played scripts can ask for what the form on top keeps: "expect demo amount 1234".
    static void AddExpectation();

    bool Init() override;
    bool Update() override;
    void Draw(Graphics& g) override;
    void Suspend() override { pauses_++; }
    bool ProcessBackKey() override;
    bool OnTouchEvent(const TouchEvent& e) override;
    int GetTouchValue(int type, int index) override;
    void SetTouchValue(int type, int value) override;
    std::string TypeName() const override { return "DemoForm"; }

  private:
    enum Button { BUTTON_FORM, BUTTON_QUESTION, BUTTON_TOAST, BUTTON_QUIT };

    void Press(int button);
    void DrawControls(Graphics& g);
    void DrawList(Graphics& g);
    void DrawPicture(Graphics& g);
    void DrawWidgets(Graphics& g);

    const int depth_;  // demo forms below this one, and itself
    int page_ = PAGE_CONTROLS, frame_ = 0, pauses_ = 0;
    int amount_ = 1234, volume_ = 3;
    ScrollList list_;
    int chosen_ = -1;
    int zoom_ = 100, zoomBefore_ = 100, pictureX_ = 0, pictureY_ = 0;
};

}  // namespace game
