#pragma once
#include <functional>
#include <string_view>
#include <vector>

#include "game/common/my_form_base.h"
#include "game/screens/screen_ref.h"
#include "game/screens/screen_traits.h"

namespace game {
class Widget;
class World;
struct Cost;

// The base of all pop-up screens. Each screen is a class in a file of its own. The base opens and
// closes the screen, places it, darkens what is below, and calls the On… functions when the player
// does something. If such a function throws, one message is shown, the screen closes, and the game
// goes on.
class SubForm : public MyFormBase {
  public:
    using enum AppData::SoftLabel;
    using enum AppData::WindowType;
    explicit SubForm(const ScreenTraits& traits = {});
    ~SubForm() override;

    const ScreenTraits traits_;
    const int type_;      // traits_.type
    int winType_ = 0;     // AppData::WindowType
    bool IsMenu() const;  // the main menu

    bool Init() final;
    bool Update() final;
    void Draw(morvo::Graphics& g) final;
    bool Finish() final;
    bool Pop() override;
    using MyFormBase::Pop;
    bool ProcessBackKey() override;
    void Proceed(const std::function<void()>& step) final;
    bool OnTouchEvent(const morvo::TouchEvent& e) final;
    std::string TypeName() const override;

  protected:
    // ---- Actions of the player. Touches and keys call the same functions, in the next update.
    virtual void OnSelect() {}  // the select key, or a tap on a selected list element
    // Only the select key, if it does more than such a tap.
    virtual void OnReturn() { OnSelect(); }
    virtual void OnBack() { Pop(); }  // the label "back", the back key or the close button
    virtual void OnLabel() {}         // the label in the left corner
    virtual void OnButton(int) {}     // a button with this number (widgets/buttons.h)
    virtual void OnTurn(int) {}       // the arrow keys and buttons: 1 for right, −1 for left
    virtual void OnTab(int) {}        // the player has changed to this tab of the TabBar
    virtual void OnTown() {}          // the player has changed the town in the TownHeader
    virtual void OnPerson() {}        // … the person in the ResidentPager

    // ---- Opening, updates and closing
    virtual void OnInit() {}
    virtual void OnUpdate() {}  // after all actions of the player
    virtual void OnDraw(morvo::Graphics&) {}
    virtual void OnFinish() {}
    // Touches outside of buttons and widgets. False: the touch was used.
    virtual bool OnTouch(const morvo::TouchEvent&) { return true; }

    // ---- Questions. The function that follows a question runs when the question has closed. The
    // second button means yes.
    void Ask(std::string_view question, std::function<void()> yes, std::function<void()> no = {},
             std::string_view buttons = "いいえ\tはい");
    void Notice(std::string_view text, std::function<void()> then = {});
    // `buy` runs after the payment and returns whether the player got the goods. If not, the price
    // is given back.
    void Pay(std::vector<Cost> costs, std::function<bool()> buy);
    // Opens any screen. `then` is called with it when it has closed.
    template <class Screen, class Then>
    void Await(Ref<Screen> child, Then then) {
        awaited_.push_back([child, then] { then(*child); });
        Push(child);
    }
    void SetSoftLabel(int left, int right);  // the labels in both corners (soft_labels.h)
    void Close(int result);
    void BackTo(int type);  // closes all screens above the nearest one of this type
    // Wraps a function that may be called later. It keeps the screen alive until then.
    template <class F>
    auto Keep(F f) {
        return [self = shared_from_this(), f](auto... args) { return f(args...); };
    }

    Entity* town() const;  // the current town, which pays; null: there is none

    // Draws the frame for the window type. All later drawing uses the coordinates of the window.
    enum WindowFlag { CLOSE_BUTTON = 1, TILES = 2 };  // a close button; tiles behind a full screen
    void DrawWindow(morvo::Graphics& g, std::string_view title, int flags = 0);

    int winW_ = 0, winH_ = 0;
    int loopCounter_ = 0;  // frames since it opened; also used for the opening animation
    int frame_ = 0;
    int wait_ = 0;      // frames before it starts
    int jingle_ = -1;   // sound for the next update
    bool blur_ = true;  // blurs the town behind it
    World* world_ = nullptr;

    // What stands there now must be seen first. (GameView::kDoubleTap holds for every screen.)
    void IgnoreTouches(int milliseconds);

  private:
    friend Widget;
    int64_t touchInvalidTime2_ = 0, touchInvalidLength_ = 0;
    int64_t coveredAt_ = 0;  // when it opened, or when another screen was last in front of it
    using Action = std::function<void()>;
    void TellWhatPlayerDid();
    void RepeatButton();
    bool IsOnTop() const;
    template <class Hook>
    void Guard(std::string_view name, Hook hook);
    bool CloseBroken();
    void AddRipple(const morvo::TouchEvent& e);
    void ShowTown();
    void UpdateBlur();
    void DrawLayer(morvo::Graphics& g);
    void DrawStatus(morvo::Graphics& g);

    std::vector<Widget*> widgets_;
    std::vector<Action> taps_;     // since the last update
    bool tapsButton_ = false;      // one of them is on a button
    std::vector<Action> awaited_;  // to run when the screens above have closed
    int leftLabel_ = 0, rightLabel_ = 0;
    int heldButton_ = -1, heldFor_ = 0;
    bool broken_ = false;  // one of its functions has failed
    bool untilActiveHide_ = true;
    int blurFrame_ = -1;
    std::pair<int, int> blurredSize_;
};

}  // namespace game
