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

// The base of every screen of the game: what it knows of its surroundings, the question it waits
// for, its result, and the settings that its controls read and write.
class MyFormBase : public morvo::FormBase {
  public:
    using OnPopMethod = std::function<void(int result)>;

    explicit MyFormBase(int id) : FormBase(id) {}
    ~MyFormBase() override;

    bool Init() override;
    bool Update() override;
    int GetTouchValue(int type, int index) override;
    void SetTouchValue(int type, int value) override;

    virtual bool CheckDraw() const { return true; }  // draws at present
    virtual int GetGameWidth() const;
    virtual int GetGameHeight() const;

    // Shows the labels with these numbers (soft_labels.h); −1 leaves the third and fourth out.
    void SetSoftLabel(int left, int right, int soft3 = -1, int soft4 = -1);
    bool Active() const;  // on top of a game that can be seen
    int GetResult() const { return result_; }

    using morvo::FormBase::Push;
    // A message with its buttons, separated by tabs. With buttons it is kept in dialog_.
    bool Push(std::string_view text);
    bool Push(std::string_view text, std::string_view buttons, int defaultSelect = 0);
    bool Push(const Ref<MyFormBase>& form, OnPopMethod method);
    bool Pop() override;
    bool Pop(int result);
    virtual void Proceed(const std::function<void()>& step) { step(); }  // after an answer

    OnPopMethod OnPop;     // called once with the result, when the form closes
    Ref<SubForm> dialog_;  // the screen this form opened and waits for
    int result_ = -1;
    bool shouldDraw_ = false;  // draw the town although another form is on top

  protected:
    morvo::Canvas* canvas_ = nullptr;
    FormManager* formMan_ = nullptr;
    GameView* view_ = nullptr;
    GamePad* pad_ = nullptr;
    int update_ = 0;  // how often, since the form was made
};

}  // namespace game
