#pragma once
#include <memory>
#include <optional>

#include "game/combat/conquest.h"

namespace morvo {
struct TouchEvent;
}

namespace game {

// The sword above a place that parties go to. After a tap on it two buttons appear for a while: to
// begin at once, and to call everybody back. view/conquest_marks.h draws them.
class ConquestButtons {
  public:
    void Update();
    static bool AreHidden();  // while the player builds or takes a picture
    void ShowMenu(std::shared_ptr<const Conquest> conquest);
    bool IsMenuOpen(const Conquest& conquest) const { return focus_.lock().get() == &conquest; }

    struct Touched {
        int button;  // of button_ids.h
        int conquestId;
    };
    static std::optional<Touched> Read(const morvo::TouchEvent& event, Conquest::Type type);

    int loopCounter() const { return loopCounter_; }

  private:
    int loopCounter_ = 0;
    std::weak_ptr<const Conquest> focus_;  // the party whose menu is open …
    int focusCounter_ = 0;                 // … for this many updates
};

}  // namespace game
