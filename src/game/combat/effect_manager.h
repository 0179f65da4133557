#pragma once
#include <vector>

#include "game/combat/game_object.h"

namespace morvo {
class Graphics;
}
namespace game {

// Sparks, words and numbers above a fight that is seen from the side.
class EffectManager {
  public:
    void Add(conquest::GameObject effect) { effects_.push_back(std::move(effect)); }
    void Update();  // removes effects that have ended
    void Draw(morvo::Graphics& g, int x, int y) const;
    static void Draw(morvo::Graphics& g, int x, int y, const conquest::EffectComponent& effect);

  private:
    std::vector<conquest::GameObject> effects_;
};

}  // namespace game
