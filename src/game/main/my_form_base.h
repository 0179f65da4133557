#pragma once
#include <array>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "app/form_base.h"
#include "base/ref.h"
#include "game/game.h"

namespace morvo {
class Canvas;
class Graphics;
struct TextFormat;
struct TouchEvent;
}  // namespace morvo

namespace game {
class FormManager;
class GamePad;
class GameView;
class SubForm;

// The base of every screen of the game: what it knows of its surroundings, the question it waits
// for, its result, and the settings that its controls read and write.
class MyFormBase : public morvo::FormBase {
  public:
    using OnPopMethod = std::function<void(int result)>;
    enum { WNDFLAG_LEFT_ARW = 1, WNDFLAG_RIGHT_ARW = 2, WNDFLAG_BOX = 4 };
    static constexpr int TITLE_HEIGHT = 16;

    explicit MyFormBase(int id);
    ~MyFormBase() override;

    bool Init() override;
    bool Update() override;
    void Draw(morvo::Graphics& g) override;
    bool Resume() override { return true; }
    bool Finish() override { return true; }
    int GetTouchValue(int type, int index) override;
    void SetTouchValue(int type, int value) override;

    virtual bool OnTouchEvent(const morvo::TouchEvent&) { return true; }  // false takes the event
    virtual bool CheckDraw() const { return true; }                       // draws at present
    virtual int GetGameWidth() const;
    virtual int GetGameHeight() const;
    virtual std::string ToString() const = 0;  // for error reports

    // Shows the labels with these numbers (soft_labels.h); −1 leaves the third and fourth out.
    void SetSoftLabel(int left, int right, int soft3 = -1, int soft4 = -1);
    bool Active() const;  // on top, and the window has the focus
    int GetResult() const { return result_; }

    using morvo::FormBase::Push;
    // A message with its buttons, separated by tabs; with buttons it is kept in dialog_.
    bool Push(std::string_view text);
    bool Push(std::string_view text, std::string_view buttons, int defaultSelect = 0);
    bool Push(Ref<MyFormBase> form, OnPopMethod method);
    bool Pop() override;
    bool Pop(int result);

    OnPopMethod OnPop;     // told the result once, when the form closes
    Ref<SubForm> dialog_;  // the screen this form opened and waits for
    int result_ = -1;
    bool shouldDraw_ = false;  // draw although another form is on top
    bool touchCommandCnacel_ = false;
    MyFormBase* parent_ = nullptr;

  protected:
    morvo::Canvas* canvas_ = nullptr;
    FormManager* formMan_ = nullptr;
    GameView* view_ = nullptr;
    GamePad* pad_ = nullptr;
    int update_ = 0, draw_ = 0;  // how often, since the form was made
    int arwFrame_ = 0;
};

}  // namespace game
