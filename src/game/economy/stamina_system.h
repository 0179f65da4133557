#pragma once
#include <vector>

#include "base/coordinate.h"
#include "base/rect.h"
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace morvo {
struct TouchEvent;
}
namespace game {

// The energy of the realm, which every departure costs. Pumps fill by the real clock; the player
// empties them into the barrels and town halls.
class StaminaSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;
    void Draw(morvo::Graphics& g) override;
    struct Balloon {
        Entity* pump;
        morvo::Pos tip;
        morvo::Rect area;
    };
    std::vector<Balloon> GetBalloons() const;  // those in view that have energy to give
    void DrawPumpButtons(morvo::Graphics& g) const;
    void DrawStaminaGauge(morvo::Graphics& g) const;  // in its corner
    void DrawStaminaGauge(morvo::Graphics& g, int x, int y) const;
    void DrawBehindQuestion(morvo::Graphics& g) const;  // … without the button that fills it

    static bool CheckStaminaStock(Entity& pump);    // it is worth a button
    static int64_t SecondsUntilFull(Entity& pump);  // 0: is full, or makes nothing
    void CollectStaminaFrom(Entity* pump, bool playsSe, bool showsToast);
    void CollectStaminaFromAllFacilities();
    int CalcRecoverCost() const;  // diamonds that fill the realm up

    // Into the barrels and town halls; answers what did not fit.
    int AddStamina(int value);
    int AddStamina(int value, Entity& town);
    static int AddStaminaToTownhall(int value, Entity& townhall);

  private:
    void OnButtonTouch(const morvo::TouchEvent& event, Entity* button);

    int loopCounter_ = 0;
};

}  // namespace game
