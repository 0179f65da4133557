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

// What hangs over a place that parties go to: the sword, and for a while after a tap on it the
// choice to begin at once or to call everybody back.
class ConquestButtons {
  public:
    void Update();
    // `foot` is where the place stands on the view, `height` how far the sword hangs above it.
    // While the party gathers, those who are on their way carry a mark.
    void Draw(morvo::Graphics& g, const Conquest& conquest, morvo::Pos foot, int height,
              bool gathers) const;
    static bool AreHidden();  // something is being built, or a picture taken
    void ShowMenu(std::shared_ptr<const Conquest> conquest);

    struct Touched {
        int button;  // of button_ids.h
        int conquestId;
    };
    static std::optional<Touched> Read(const morvo::TouchEvent& event, Conquest::Type type);

    int loopCounter() const { return loopCounter_; }

  private:
    static void DrawMarks(morvo::Graphics& g, const Conquest& conquest);

    int loopCounter_ = 0;
    std::weak_ptr<const Conquest> focus_;  // its menu is open …
    int focusCounter_ = 0;                 // … for so many updates
};

}  // namespace game
