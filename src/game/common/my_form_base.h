#pragma once
#include <functional>
#include <string_view>

#include "app/form_base.h"
#include "game/game.h"

namespace game {
class FormManager;
class GamePad;
class GameView;
class SubForm;

// The base of all screens. It knows the world, a question that is open above the screen, the
// result, and the settings that its controls change.
class MyFormBase : public morvo::FormBase {
  public:
    using OnPopMethod = std::function<void(int result)>;

    explicit MyFormBase(int id) : FormBase(id) {}
    ~MyFormBase() override;

    bool Init() override;
    bool Update() override;
    int GetTouchValue(int type, int index) override;
    void SetTouchValue(int type, int value) override;

    virtual bool CheckDraw() const { return true; }  // false while it draws nothing
    virtual int GetGameWidth() const;
    virtual int GetGameHeight() const;

    // Shows the labels with these numbers (soft_labels.h). −1 leaves the third or fourth label out.
    void SetSoftLabel(int left, int right, int soft3 = -1, int soft4 = -1);
    bool Active() const;  // the form is on top and the game is visible
    int GetResult() const { return result_; }

    using morvo::FormBase::Push;
    // Shows a message. `buttons` are separated by tabs; a message with buttons is stored in
    // dialog_.
    bool Push(std::string_view text);
    bool Push(std::string_view text, std::string_view buttons, int defaultSelect = 0);
    bool Push(const Ref<MyFormBase>& form, OnPopMethod method);
    bool Pop() override;
    bool Pop(int result);
    virtual void Proceed(const std::function<void()>& step) { step(); }  // after an answer

    OnPopMethod OnPop;     // called once with the result when the form closes
    Ref<SubForm> dialog_;  // the screen that this form has opened and waits for
    int result_ = -1;
    bool shouldDraw_ = false;  // draw the town although another form is on top

  protected:
    morvo::Canvas* canvas_ = nullptr;
    FormManager* formMan_ = nullptr;
    GameView* view_ = nullptr;
    GamePad* pad_ = nullptr;
    int update_ = 0;  // updates since the form was created
};

}  // namespace game
