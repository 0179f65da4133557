#pragma once
#include <climits>

#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {

namespace PopupBarIds {
enum Category : int {
    CategoryBottomInfoBar,
    CategoryPopup,
    CategoryTutorialBar,
    CategoryMissionBar,
};
enum Type : int {
    TypeResidentInfo,
    TypeFacilityInfo,
    TypeMonsterInfo,
    TypePopup,
    TypeTutorial,
    TypeMission,
    TypeAssistComment,
};
}  // namespace PopupBarIds

// A bar that rises from the bottom of the town, waits and goes down again. The contents of the
// different bars are in entity_bars.h and notice_bars.h. InfoSystem stacks them.
class PopupBar {
  public:
    enum State { STATE_POPUP, STATE_WAIT, STATE_POPDOWN };
    static constexpr int DURATION_INFINITE = -1, POPUP_LENGTH = 8, POPDOWN_LENGTH = 8;
    static constexpr int Width = 240;

    // Values shared by all bars of a kind.
    struct Kind {
        int category, type;
        int priority;  // a higher value is nearer to the bottom of the screen
        int height;
        int duration;   // updates
        bool single;    // replaces other bars of its category
        bool emphatic;  // if it is shown again, the old one bounces
    };

    PopupBar(int id, const Kind& kind) : id(id), kind(kind) {}
    virtual ~PopupBar() = default;

    bool Update();   // true: it has left the screen
    void Drop();     // starts to move down
    void Restart();  // is invisible until the next update
    // The steps of Update
    void Popup();
    bool PopDown();  // true: it has left the screen
    void ChangeState(State next) { state = next, stateFrame = 0; }
    virtual void Draw(morvo::Graphics& g) = 0;
    virtual bool Equals(const PopupBar& other) const = 0;  // both show the same thing

    int offsetY() const { return y - bottom; }

    const int id;  // part of the values of its buttons
    const Kind& kind;
    int x = 0, y = 0;
    int bottom = 0;  // it rises from here
    int frame = 0, stateFrame = 0;
    State state = STATE_POPUP;

  protected:
    virtual void Wait() {}  // in each update while it stands still
};

}  // namespace game
