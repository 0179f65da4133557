#pragma once
#include <memory>
#include <optional>

#include "base/coordinate.h"
#include "game/combat/conquest.h"

namespace morvo {
class Graphics;
struct TouchEvent;
}  // namespace morvo

namespace game {

// The sword above a place that parties go to. After a tap on it two buttons appear for a while: to
// begin at once, and to call everybody back.
class ConquestButtons {
  public:
    void Update();
    // `foot` is the place on the view, `height` how far above it the sword hangs. While the party
    // meets, members on their way carry a mark.
    void Draw(morvo::Graphics& g, const Conquest& conquest, morvo::Pos foot, int height,
              bool gathers) const;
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
    static void DrawMarks(morvo::Graphics& g, const Conquest& conquest);

    int loopCounter_ = 0;
    std::weak_ptr<const Conquest> focus_;  // the party whose menu is open …
    int focusCounter_ = 0;                 // … for this many updates
};

}  // namespace game
