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

// A pop-up screen. One class for each, in a file of its own. This base opens and closes it, puts it
// into its place, dims what lies below, and tells it in the On… hooks what the player did. A fault
// in a hook closes the screen with one notice; the game goes on.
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
    void Proceed(const std::function<void()>& step) final;
    bool OnTouchEvent(const morvo::TouchEvent& e) final;
    std::string TypeName() const override;

  protected:
    // ---- What the player does. Finger and key arrive alike, in the update that follows.
    virtual void OnSelect() {}        // the select key, or a tap on what a list has chosen
    virtual void OnBack() { Pop(); }  // the label "back" or its key, the close button
    virtual void OnLabel() {}         // the label in the left corner
    virtual void OnButton(int) {}     // one drawn with this number (widgets/buttons.h)
    virtual void OnTurn(int) {}  // 1: the key right, or its arrow (widgets/buttons.h); −1: left
    virtual void OnTab(int) {}   // a TabBar turned to this one
    virtual void OnTown() {}     // the TownHeader turned to another town
    virtual void OnPerson() {}   // the ResidentPager turned to somebody else

    // ---- Its life
    virtual void OnInit() {}
    virtual void OnUpdate() {}  // after all that the player did
    virtual void OnDraw(morvo::Graphics&) {}
    virtual void OnFinish() {}
    // Touches that are neither buttons nor widgets; false takes one.
    virtual bool OnTouch(const morvo::TouchEvent&) { return true; }

    // ---- Questions. What comes next stands in a lambda, and runs when the question has closed.
    // Of the buttons the second one means yes.
    void Ask(std::string_view question, std::function<void()> yes, std::function<void()> no = {},
             std::string_view buttons = "いいえ\tはい");
    void Notice(std::string_view text, std::function<void()> then = {});
    // `buy` runs when all is paid, and answers whether the goods came; if not, the price goes back.
    void Pay(std::vector<Cost> costs, std::function<bool()> buy);
    // Opens any screen; `then` gets it when it has closed.
    template <class Screen, class Then>
    void Await(Ref<Screen> child, Then then) {
        awaited_.push_back([child, then] { then(*child); });
        Push(child);
    }
    void SetSoftLabel(int left, int right);  // what the two corners say (soft_labels.h)
    void Close(int result);
    void BackTo(int type);  // closes all screens above the nearest of this type
    // For callbacks that may come later: the screen lives as long as they do.
    template <class F>
    auto Keep(F f) {
        return [self = shared_from_this(), f](auto... args) { return f(args...); };
    }

    Entity* town() const;  // the current one, whom prices and stores concern; null: there is none

    // The frame of the screen's window type; what follows is drawn in its coordinates.
    enum WindowFlag { CLOSE_BUTTON = 1, TILES = 2 };  // a cross; tiles behind a full screen
    void DrawWindow(morvo::Graphics& g, std::string_view title, int flags = 0);

    int winW_ = 0, winH_ = 0;
    int loopCounter_ = 0;  // frames since it opened; drives the opening
    int frame_ = 0;
    int wait_ = 0;                                            // frames to hold it before it begins
    int jingle_ = -1;                                         // heard with the next update
    bool blur_ = true;                                        // the town behind it
    int64_t touchInvalidTime2_ = 0, touchInvalidLength_ = 0;  // touches are deaf for so long, in ms
    World* world_ = nullptr;

  private:
    friend Widget;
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
    std::vector<Action> awaited_;  // what goes on when the screens above have closed
    int leftLabel_ = 0, rightLabel_ = 0;
    int heldButton_ = -1, heldFor_ = 0;
    bool broken_ = false;  // a hook has failed
    bool untilActiveHide_ = true;
    int blurFrame_ = -1;
    std::pair<int, int> blurredSize_;
};

}  // namespace game
