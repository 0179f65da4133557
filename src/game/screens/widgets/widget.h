#pragma once
#include "app/touch.h"
#include "game/game.h"

namespace game {
class SubForm;

// A part of a screen with a state of its own, for instance a selection or a scroll position. It is
// a member of its screen, which passes all updates and touches to it.
class Widget {
  public:
    explicit Widget(SubForm& screen);
    virtual ~Widget() = default;
    Widget(const Widget&) = delete;

    virtual void Update() {}
    virtual bool OnTouch(const morvo::TouchEvent&) { return false; }  // true: the widget used it

  protected:
    void Select();            // calls OnSelect of the screen
    void Button(int button);  // … OnButton
    void Tab(int tab);        // … OnTab
    void Town();              // … OnTown
    void Person();            // … OnPerson
    void Close();             // closes the screen

    int valueType_;  // different for each widget of a screen

  private:
    SubForm& screen_;
};

}  // namespace game
