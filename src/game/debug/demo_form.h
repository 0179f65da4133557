#pragma once

#include "game/common/my_form_base.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/bar_graph.h"
#include "game/screens/widgets/screen_list.h"
#include "game/view/scroll_list.h"

namespace game {

// A few pages with all parts of screens. They react to touches, mouse and keys. They are there to
// look at, as examples for programmers, and for automatic tests.
class DemoForm final : public SubForm {
  public:
    enum Page { PAGE_CONTROLS, PAGE_LIST, PAGE_PINCH, PAGE_WIDGETS, PAGE_GRAPH, PAGE_END };

    explicit DemoForm(int depth = 1);
    // Play scripts can check values of the top form: "expect demo amount 1234".
    static void AddExpectation();

    void Suspend() override { pauses_++; }

  private:
    enum Button { MORE_FORMS, QUESTION, TOAST, QUIT, LESS, MORE, HOW_MANY, POPUP };

    void OnInit() override;
    void OnUpdate() override;
    void OnSelect() override;
    void OnLabel() override { page_ = (page_ + 1) % PAGE_END; }
    void OnButton(int button) override;
    bool OnTouch(const TouchEvent& e) override;
    int GetTouchValue(int type, int index) override;
    void SetTouchValue(int type, int value) override;
    void OnDraw(Graphics& g) override;
    void Change(int amount);
    void DrawControls(Graphics& g);
    void DrawGraph(Graphics& g);
    void DrawList(Graphics& g);
    void DrawPicture(Graphics& g);
    void DrawWidgets(Graphics& g);

    const int depth_;  // number of open demo forms, including this one
    int page_ = PAGE_CONTROLS, pauses_ = 0;
    int amount_ = 1234, volume_ = 3;
    ScreenList list_{*this, {.cellW = 196, .cellH = 28, .gapY = 2, .height = 148}};
    int opened_ = -1;
    BarGraph graph_{{3, 8, 14, 9, -4, -12, 0, 22, 17, 5, -1, 11}};
    int zoom_ = 100, zoomBefore_ = 100, pictureX_ = 0, pictureY_ = 0;
};

}  // namespace game
