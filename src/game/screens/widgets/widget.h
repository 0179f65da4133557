#pragma once
#include "app/touch.h"
#include "game/game.h"

namespace game {
class SubForm;

// A part of a screen that keeps something from one picture to the next: what is chosen, where it is
// scrolled to. A member of its screen, which hands it every update and every touch.
class Widget {
  public:
    explicit Widget(SubForm& screen);
    virtual ~Widget() = default;
    Widget(const Widget&) = delete;

    virtual void Update() {}
    virtual bool OnTouch(const morvo::TouchEvent&) { return false; }  // true: meant for this one

  protected:
    void Select();      // the screen gets OnSelect
    void Tab(int tab);  // … OnTab
    void Town();        // … OnTown
    void Person();      // … OnPerson
    void Close();       // … closes

    int valueType_;  // of its touch regions: no other widget of the screen has it

  private:
    SubForm& screen_;
};

}  // namespace game
