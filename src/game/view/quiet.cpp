#include "game/view/quiet.h"

#include "base/clock.h"
#include "game/common/app_data.h"
#include "game/program/game_form.h"

namespace game {

constexpr int64_t kRest = 4 * 60'000;  // ms between two that can wait

bool Quiet::IsMoment() {
    const auto& town = AppData::Get().frmGame_;
    return town && town->GetState() == GameForm::STATE_MAIN && AppData::IsTopFormGame() &&
           Clock::ElapsedMs() >= until_;
}
void Quiet::Break() { until_ = Clock::ElapsedMs() + kRest; }
void Quiet::Reset() { until_ = 0; }

}  // namespace game
