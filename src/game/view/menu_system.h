#pragma once
#include <array>
#include <memory>

#include "base/coordinate.h"
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace morvo {
struct TouchEvent;
}
namespace game {
class SubForm;

// The buttons around the town: five at the right edge, two at the top left. Most of them are locked
// at first.
class MenuSystem final : public BaseSystem {
  public:
    enum Menu {
        MENU_GROW = 1,
        MENU_SHOP,
        MENU_RESEARCH,
        MENU_DISPATCH,
        MENU_BUILD,
        MENU_MENU,
        MENU_LIST,
    };
    static constexpr int kCount = 7;
    static constexpr int kColumn = 36;  // width of the menu at the right edge …
    static constexpr int kCorner = 72;  // … and of its two buttons at the top left
    static int IndexOf(int menu);       // row of the button; −1: none
    // The right edge for a button with its top at y: beside the menu, or further right below it
    static int GetRight(int y);
    // The buttons in the corners at the foot of the view: prizes on the left, hurried time on the
    // right. True if something `half` pixels wide on both sides of x would reach them.
    static constexpr int kFootCorner = 40;
    static bool ReachesFootCorner(int x, int half, int foot);

    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;
    bool NeedsDraw() override;
    void Draw(morvo::Graphics& g) override;

    void ResetMenu(World& world);  // call it after a button was unlocked
    Entity* GetMenu(int menu) const;
    Pos GetMenuPos(int index) const;
    void DrawMenuOn() { Show(true); }
    void DrawMenuOff() { Show(false); }

    void Saved(auto& io) {
        io(menuList, drawEnable);
        io.Count(menuNew_);
        for (int8_t& isNew : menuNew_) io(isNew);
    }

  private:
    void Show(bool on);
    void OnScreenOrientate(int);
    void OnButtonTouch(const morvo::TouchEvent& event, Entity* button);
    void Open(int menu);
    void MakeRoom();
    int CountAnnounce(int menu) const;
    std::shared_ptr<SubForm> CreateScreen(int menu) const;

    Entities menuList = Entities(kCount);  // one button for each row
    bool drawEnable = true;
    List<int8_t> menuNew_ = List<int8_t>(kCount, 1);  // rows with the mark for news
    std::array<int, kCount> announceArray_{};         // numbers on the buttons
    bool storesFull_ = false;                         // there is no space for more items
    int loopCounter_ = 0;
};

}  // namespace game
