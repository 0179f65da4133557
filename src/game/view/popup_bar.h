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

// A panel that rises from the bottom of the town, waits and goes down again. What the kinds show
// stands in entity_bars.h and notice_bars.h; InfoSystem stacks them.
class PopupBar {
  public:
    enum State { STATE_POPUP, STATE_WAIT, STATE_POPDOWN };
    static constexpr int DURATION_INFINITE = -1, POPUP_LENGTH = 8, POPDOWN_LENGTH = 8;
    static constexpr int Width = 240;

    // What all bars of a kind have in common.
    struct Kind {
        int category, type;
        int priority;  // the higher, the nearer to the bottom of the screen
        int height;
        int duration;   // updates for which it waits
        bool single;    // takes the place of others of its category
        bool emphatic;  // asked for again, it bounces instead of coming twice
    };

    PopupBar(int id, const Kind& kind) : id(id), kind(kind) {}
    virtual ~PopupBar() = default;

    bool Update();  // true: it has gone
    void Drop();    // goes down now
    // The steps of Update
    void Popup();
    bool PopDown();  // true: it has gone
    void ChangeState(State next) { state = next, stateFrame = 0; }
    virtual void Draw(morvo::Graphics& g) = 0;
    virtual bool Equals(const PopupBar& other) const = 0;  // both show the same thing

    int offsetY() const { return y - bottom; }

    const int id;  // its buttons carry it
    const Kind& kind;
    int x = 0, y = 0;
    int bottom = 0;  // the line it rises from
    int frame = 0, stateFrame = 0;
    State state = STATE_POPUP;

  protected:
    virtual void Wait() {}  // with every update that it stands still
};

}  // namespace game
