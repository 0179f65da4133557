#pragma once
#include <string_view>
#include <vector>

#include "game/screens/widgets/widget.h"

namespace morvo {
class Graphics;
}
namespace game {

// Tabs beside each other. The screen learns in OnTab that another one was turned to.
class TabBar final : public Widget {
  public:
    struct Tab {
        std::string_view name;
        bool isNew = false;
    };
    struct Look {
        int width = 57, height = 22, gap = 1;
        int seb = -1;  // of the set com: frame 0 for the current tab; else plain boxes
    };
    TabBar(SubForm& screen, std::vector<Tab> tabs);
    TabBar(SubForm& screen, std::vector<Tab> tabs, const Look& look);

    int current() const { return current_; }
    void Turn(int tab) { current_ = tab; }  // without telling
    void SetNew(int tab, bool isNew) { tabs_[tab].isNew = isNew; }

    void Draw(morvo::Graphics& g, int x, int y);
    void Update() override { frame_++; }
    bool OnTouch(const morvo::TouchEvent& e) override;

  private:
    std::vector<Tab> tabs_;
    Look look_;
    int current_ = 0, frame_ = 0;
};

}  // namespace game
