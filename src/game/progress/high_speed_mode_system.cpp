/*
 * Lets the game run faster while a button is held, at the cost of a gauge. OnButtonDown and
 * OnButtonUp switch between idle and in use, and Update adds up the used time. When the gauge gets
 * low, it must charge by the clock before the button works again, unless the player pays. State
 * changes go through ChangeState, because it also sets the saved game speed.
 */
#include "game/progress/high_speed_mode_system.h"

#include <algorithm>

#include "app/touch.h"
#include "base/clock.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/save_keys.h"
#include "game/economy/define.h"
#include "game/economy/valuable_system.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"
#include "game/program/game_save.h"
#include "game/progress/define.h"
#include "game/progress/event_scripts.h"
#include "game/screens/open.h"
#include "game/screens/sub_form.h"
#include "game/view/game_view.h"
#include "game/view/gauge_system.h"
#include "game/view/info_system.h"
#include "game/view/menu_system.h"
#include "game/view/number_image.h"
#include "game/view/sprites.h"
#include "game/view/toast.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {

void HighSpeedModeSystem::Init(World& world) {
    // No press is under way at the start, so use can't go on. The call is needed for the other
    // states too, because it sets the game speed. Charging continues with its old finish time.
    ChangeState(state_ == STATE_USING ? STATE_IDLING : state_);
    world.AddEventHandler<&HighSpeedModeSystem::OnTouchEvent>(EventType::TouchEvent, this);
}

// ---- The gauge

int HighSpeedModeSystem::rate() const {
    // The percentage that is left: 100 if nothing was used, 0 at maxUsableTimeMillis.
    return int(Graph::Easing(int64_t(100), int64_t(0), maxUsableTimeMillis, usedTimeMillis_, 0));
}

// The upper limit matters if the clock was set back: the wait never gets longer than for an empty
// gauge.
int64_t HighSpeedModeSystem::remainingChargingTimeMillis() const {
    return std::clamp<int64_t>(chargingFinishTimeMillis_ - AppData::GetTimeMillis(), 0,
                               maxUsableTimeMillis);
}

int HighSpeedModeSystem::GetRecoveryCost() const {
    // Started minutes are free: 150 000 ms count as 2. Below one minute the price before discounts
    // is 1.
    int minutes = int(remainingChargingTimeMillis() / 60'000);
    return AppData::DiscountCoinCost(
        std::max(minutes * Define::HIGHSPEED_MODE_RECOVERY_COST_PER_MINUTE, 1));
}

// The state stays the same, so callers switch to STATE_IDLING afterwards.
void HighSpeedModeSystem::ChargeFully() { usedTimeMillis_ = chargingFinishTimeMillis_ = 0; }

void HighSpeedModeSystem::ChangeState(State state) {
    // Only the change into charging sets the finish time. Charging takes as long as the used time:
    // with 90 000 ms used it ends 90 seconds from now. The press ends here, so lifting the finger
    // later does nothing.
    if (state == STATE_CHARGING && state_ != STATE_CHARGING) {
        chargingFinishTimeMillis_ = AppData::GetTimeMillis() + usedTimeMillis_;
        isPush_ = false;
    }
    state_ = state;
    AppData::Saved(AppData::SYSSAVEI_GAME_SPEED) =
        state == STATE_USING ? AppData::GAME_SPEED_HIGH_SPEED : AppData::GAME_SPEED_NORMAL;
}

// Runs once per frame, also while the world runs faster
bool HighSpeedModeSystem::NeedsUpdate(int frameCount) {
    return frameCount == 0 && enabled() && AppData::CheckStartFlag(AppData::HighSpeed);
}

void HighSpeedModeSystem::Update(int) {
    constexpr int64_t kFrame = 1000;
    if (state_ == STATE_CHARGING) {
        // The rest is taken from the clock and not counted down, so time without updates counts
        // too.
        usedTimeMillis_ = remainingChargingTimeMillis();
        if (usedTimeMillis_ > 0) return;
        ChargeFully();
        ChangeState(STATE_IDLING);
    } else if (state_ == STATE_USING) {
        // Each update in use adds 1000, so 60 updates cost a minute of charging.
        usedTimeMillis_ = std::min(usedTimeMillis_ + kFrame, maxUsableTimeMillis);
        if (rate() < Define::HIGHSPEED_MODE_REDZONE_RATE) ChangeState(STATE_CHARGING);
    }
}

// ---- The button

void HighSpeedModeSystem::OnTouchEvent(const TouchEvent& e) {
    if (!e.component || e.component->id != ID_BUTTON ||
        e.component->value != VALUE_HIGH_SPEED_MODE_BUTTON)
        return;
    switch (e.type) {
        case TouchEvent::TYPE_DOWN:
            return OnButtonDown();
        case TouchEvent::TYPE_UP:
        case TouchEvent::TYPE_LEAVE:
        case TouchEvent::TYPE_LOST:
        case TouchEvent::TYPE_CANCEL:
            return OnButtonUp();
    }
}

void HighSpeedModeSystem::OnButtonDown() {
    // A further down event during a press is ignored and doesn't change pushedAt_.
    if (std::exchange(isPush_, true)) return;
    pushedAt_ = Clock::ElapsedMs();
    if (state_ == STATE_IDLING) ChangeState(STATE_USING);
    // If only a little time is left, no dialog opens and the player just waits.
    if (state_ == STATE_CHARGING &&
        remainingChargingTimeMillis() / 1000 > Define::MIN_TIME_SHORTENING_SECOND) {
        AskToRecover();
        isPush_ = false;
    }
}

void HighSpeedModeSystem::OnButtonUp() {
    constexpr int kShort = 400;  // ms
    // The exchange comes first, so that isPush_ is cleared in every state.
    if (!std::exchange(isPush_, false) || state_ != STATE_USING) return;
    ChangeState(STATE_IDLING);
    // After a short tap, a hint explains that the button must be held.
    if (Clock::ElapsedMs() - pushedAt_ < kShort && AppData::Get().frmGame_)
        Toast::Add(Language::LT("押している間、一日だけが速く進みます"), Toast::COLOR_AQUA);
}

// If the finger was lifted while a screen covered the town, no event told it.
void HighSpeedModeSystem::LateUpdate() {
    if (isPush_ && !GameView::GetInstance().CheckTouch(ID_BUTTON, VALUE_HIGH_SPEED_MODE_BUTTON))
        OnButtonUp();
}

void HighSpeedModeSystem::AskToRecover() {
    // The price is fixed when the dialog opens, while its first callback reads the remaining time
    // anew. Both callbacks hold this, so the system must outlive the dialog.
    int cost = GetRecoveryCost();
    AppData::Push(MakeTimeShorteningDialog(
        Language::LT("<pic=money><0>を使用して<br>ゲージを回復しますか?", cost), cost,
        [this] { return remainingChargingTimeMillis() / 1000; },
        [this] {
            ChargeFully();
            ChangeState(STATE_IDLING);
            AppData::ReserveAutoSave();
        }));
}

bool HighSpeedModeSystem::NeedsDraw() {
    return enabled() && AppData::CheckStartFlag(AppData::HighSpeed) && AppData::IsTopFormGame();
}

void HighSpeedModeSystem::Draw(Graphics& g) {
    constexpr int kWidth = 40, kHeight = 38;
    const auto& bars = world_.system<InfoSystem>();
    int foot = bars.GetTopY(), y = foot - 40;
    int x = MenuSystem::GetRight(y);
    auto draw = [&] {
        GaugeSystem::DrawHorizontalGauge(g, AppData::RSRES_GAME, RESGAME_SEB_HIGH_SPEED_MODE_BUTTON,
                                         x, y, rate(), state_ == STATE_CHARGING);
    };
    draw();
    // The second pass adds its light to the first, which brightens the button while it is held.
    if (isPush_) {
        g.PushRenderMode(Graphics::OP_ADD, 255, 128);
        draw();
        g.PopRenderMode();
    }
    if (state_ == STATE_CHARGING) {
        int64_t seconds = remainingChargingTimeMillis() / 1000;
        // Minutes and seconds, so 125 seconds are shown as 02:05.
        DrawNumImage(g, fmt::format("{:02}:{:02}", seconds / 60 % 60, seconds % 60),
                     RESCOM_SEB_NUM_S_02, x - 18, foot - 18, {.anchor = Graphics::ANCHOR_CENTER});
    }
    // x is the right edge, so the area starts at x - kWidth. LateUpdate looks for this same id and
    // value to see whether the finger is still there.
    GameView::AddTouch(
        g, ID_BUTTON, x - kWidth, y, kWidth, kHeight, VALUE_HIGH_SPEED_MODE_BUTTON,
        bars.LiftedTouch(TouchOption::Create(TouchOption::FLAG_MAX_PRIORITY).Margin(0, 0, 10, 0),
                         {x - kWidth, y, kWidth, kHeight}));
}

}  // namespace game
