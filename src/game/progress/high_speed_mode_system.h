#pragma once
#include "game/ecs/system.h"
#include "game/progress/define.h"

namespace morvo {
struct TouchEvent;
}
namespace game {

// Time runs three times as fast while the player holds the button, until its gauge is empty. Then
// the gauge fills up again in real time, or at once for diamonds.
class HighSpeedModeSystem final : public BaseSystem {
  public:
    enum State { STATE_IDLING, STATE_USING, STATE_CHARGING };
    static constexpr int64_t maxUsableTimeMillis =
        int64_t(100) * Define::HIGHSPEED_MODE_SECONDS_PER_ONE_PERCENT * 1000;
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;
    void LateUpdate() override;
    bool NeedsDraw() override;
    void Draw(morvo::Graphics& g) override;
    void OnPause() override { OnButtonUp(); }  // no high speed while the camera moves to an event

    void OnButtonDown();
    void OnButtonUp();
    void ChargeFully();

    State state() const { return state_; }
    int rate() const;  // percent that are left
    int64_t remainingChargingTimeMillis() const;
    int64_t& chargingFinishTimeMillis() { return chargingFinishTimeMillis_; }
    int GetRecoveryCost() const;  // in diamonds

    void Saved(auto& io) { io(state_, usedTimeMillis_, chargingFinishTimeMillis_); }

  private:
    void ChangeState(State state);
    void AskToRecover();
    void OnTouchEvent(const morvo::TouchEvent& event);

    State state_ = STATE_IDLING;
    int64_t usedTimeMillis_ = 0;            // while it fills up: the missing part
    int64_t chargingFinishTimeMillis_ = 0;  // 0: it is not filling up
    bool isPush_ = false;
    int64_t pushedAt_ = 0;
};

}  // namespace game
