#pragma once
#include <string_view>
#include <vector>

#include "game/screens/widgets/widget.h"

namespace morvo {
class Graphics;
}
namespace game {

// Tabs beside each other. If the player changes the tab, OnTab of the screen is called.
class TabBar final : public Widget {
  public:
    struct Tab {
        std::string_view name;
        bool isNew = false;
    };
    static constexpr int kHeight = 22;

    TabBar(SubForm& screen, std::vector<Tab> tabs, int width = 57);

    int current() const { return current_; }
    void Turn(int tab) { current_ = tab; }  // does not call OnTab
    void SetName(int tab, std::string_view name) { tabs_[tab].name = name; }
    void SetNew(int tab, bool isNew) { tabs_[tab].isNew = isNew; }

    void Draw(morvo::Graphics& g, int x, int y);
    // Or only the name of the current tab, after a title, between arrows to the other tabs.
    void DrawBetweenArrows(morvo::Graphics& g, std::string_view title = "");
    void Update() override { frame_++; }
    bool OnTouch(const morvo::TouchEvent& e) override;

  private:
    void Shine(const morvo::TouchComponent& region) const;  // effect after a change to it

    std::vector<Tab> tabs_;
    int width_, current_ = 0, frame_ = 0;
};

}  // namespace game
