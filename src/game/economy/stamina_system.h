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
class Subset;

// The energy of the realm. Journeys cost energy. Pumps produce it in real time, and the player
// moves it from them into barrels and town halls.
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
    std::vector<Balloon> GetBalloons() const;  // the visible ones with energy to collect
    void DrawPumpButtons(morvo::Graphics& g) const;
    void DrawStaminaGauge(morvo::Graphics& g) const;  // in the corner of the screen
    void DrawStaminaGauge(morvo::Graphics& g, int x, int y) const;
    void DrawBehindQuestion(morvo::Graphics& g) const;  // … without the button that buys energy

    static bool CheckStaminaStock(Entity& pump);    // whether there is enough for a button
    static int64_t SecondsUntilFull(Entity& pump);  // 0: it is full or produces nothing
    void CollectStaminaFrom(Entity* pump, bool playsSe, bool showsToast);
    void CollectStaminaFromAllFacilities();
    int CountWaitingStamina() const;  // what the balloons over the pumps offer
    static void TellFull();
    void OfferRefill() const;     // after a touch on the button beside the gauge
    int CalcRecoverCost() const;  // in diamonds, to fill all stores

    // Puts energy into barrels and town halls. Returns what did not fit.
    int AddStamina(int value);
    int AddStamina(int value, Entity& town);
    static int AddStaminaToTownhall(int value, Entity& townhall);

  private:
    void OnButtonTouch(const morvo::TouchEvent& event, Entity* button);

    Subset* pumps_ = nullptr;
    int loopCounter_ = 0;
};

}  // namespace game
