#pragma once
#include <vector>

#include "app/touch.h"
#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {

// Buttons in a picture that press a key. A screen adds one where it draws it; the form that holds
// the picture forgets all with each update and registers them after each paint:
//
//     Shortcut::removeAllShortcuts();                              // in Update
//     Shortcut::AddShortcut(g, Shortcut::Ok, x, y, KEY_SELECT);    // in Draw …
//     Shortcut::RegisterTouches(g);                                // … at its end
class Shortcut {
  public:
    enum Type { Affinity, Detail, Ok, GameSpeed };
    using TouchMargin = morvo::TouchOption::Sides;

    struct Look {
        int frame = -1;        // −1: the default of its type
        int scale = 100;       // in percent, for a picture that is enlarged later
        TouchMargin margin{};  // of the touch area
    };
    static void AddShortcut(morvo::Graphics& g, Type type, int x, int y, int key) {
        AddShortcut(g, type, x, y, key, Look());
    }
    static void AddShortcut(morvo::Graphics& g, Type type, int x, int y, int key, const Look& look);
    static TouchMargin CreateTouchMargin(int left, int right, int top, int bottom) {
        return {left, right, top, bottom};
    }
    static void RegisterTouches(morvo::Graphics& g);
    static void removeAllShortcuts();
    static const Shortcut* searchShortcut(const morvo::TouchComponent* region);  // may be null

    int key = 0;

  private:
    int x_ = 0, y_ = 0, width_ = 0, height_ = 0, seb_ = 0, frame_ = 0;
    TouchMargin margin_;
    const morvo::TouchComponent* region_ = nullptr;

    static std::vector<Shortcut> shortcuts_;
};

}  // namespace game
