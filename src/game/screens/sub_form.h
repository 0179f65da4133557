#pragma once
#include <functional>
#include <memory>
#include <string_view>

#include "game/main/my_form_base.h"
#include "game/main/window_types.h"
#include "game/screens/open.h"
#include "game/screens/widgets/window.h"

namespace game {
class ScrollList;
class World;

// A pop-up screen. One class for each, in a file of its own; this base opens and closes it, puts it
// into its place, dims what lies below and brings touches to its seven values. Screens override the
// On… hooks.
class SubForm : public MyFormBase {
  public:
    explicit SubForm(int type, int x = 0, int y = 0);
    ~SubForm() override;

    int type_;            // its row of the screen table (screen_table.h)
    int dialogId_ = -1;   // for openers that ask several questions
    int winType_ = 0;     // AppData::WindowType
    bool IsMenu() const;  // the main menu

    bool Init() final;
    bool Update() final;
    void Draw(morvo::Graphics& g) final;
    bool Finish() final;
    bool Pop() override;
    using MyFormBase::Pop;
    bool OnTouchEvent(const morvo::TouchEvent& e) final;
    int GetTouchValue(int type, int index) final;
    void SetTouchValue(int type, int value) final;
    std::string TypeName() const override;

  protected:
    virtual void OnInit() {}
    virtual void OnUpdate() {}
    virtual void OnDraw(morvo::Graphics&) {}
    virtual void OnFinish() {}
    virtual void OnTouchFirst(const morvo::TouchEvent&) {}           // before the common routing
    virtual bool OnTouch(const morvo::TouchEvent&) { return true; }  // after it

    void Close(int result);
    void BackTo(int type);  // closes all screens above the nearest of this type
    // Opens a screen; `then` runs before our next update, when it has closed.
    template <class Screen, class Then>
    void Await(Ref<Screen> child, Then then) {
        next_ = [child, then] { then(*child); };
        Push(child);
    }
    // For callbacks that may come later: the screen lives as long as they do.
    template <class F>
    auto Keep(F f) {
        return [self = shared_from_this(), f](auto... args) { return f(args...); };
    }

    // The frame of the screen's window type; what follows is drawn in its coordinates.
    void DrawWindow(morvo::Graphics& g, std::string_view title, int flags,
                    Backdrop backdrop = Backdrop::Curtain);

    // What touches write.
    int select_ = 0, select2_ = 0, select3_ = 0;
    int page_ = 0, scrollValue_ = 0, focus_ = 0, value1_ = 0;

    int x_, y_;
    int winW_ = 0, winH_ = 0;
    int loopCounter_ = 0;  // frames since it opened; drives the opening
    int frame_ = 0;
    int wait_ = 0;                                            // frames to hold it before it begins
    int jingle_ = -1;                                         // heard with the next update
    bool blur_ = true;                                        // the town behind it
    int64_t touchInvalidTime2_ = 0, touchInvalidLength_ = 0;  // touches are deaf for so long, in ms
    World* world_ = nullptr;
    std::unique_ptr<ScrollList> scrollList_;

  private:
    void DrawScreen(morvo::Graphics& g);
    void UpdateBlur();
    int* FindTouchValue(int type);

    std::function<void()> next_;
    bool untilActiveHide_ = true;
    int blurFrame_ = -1;
    std::pair<int, int> blurredSize_;
};

}  // namespace game
