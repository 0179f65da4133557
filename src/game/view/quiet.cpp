#include "game/view/quiet.h"

#include "base/clock.h"
#include "game/combat/enemy_base_system.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/program/game_form.h"

namespace game {

constexpr int64_t kRest = 4 * 60'000;  // shortest pause between two windows, in ms

// A raider who has lost the way does not hold back the news of the next day.
static bool IsRaid() {
    const auto* raids = Worlds::Instance().Main.findSystem<EnemyBaseSystem>();
    return raids && raids->IsAttacking() && AppData::IsNight();
}

bool Quiet::IsMoment() {
    if (inUpdate_) return *inUpdate_;
    const auto& town = AppData::Get().frmGame_;
    if (!town) return true;
    bool isFirstDay = AppData::GetYear() == 0 && AppData::GetMonth() == 0;
    return town->GetState() == GameForm::STATE_MAIN && AppData::IsTopFormGame() && !IsRaid() &&
           (isFirstDay || Clock::ElapsedMs() >= until_);
}

void Quiet::BeginUpdate() {
    inUpdate_.reset();
    inUpdate_ = IsMoment();
}
void Quiet::EndUpdate(bool opened) {
    inUpdate_.reset();
    if (opened) Break();
}
void Quiet::Break() { until_ = Clock::ElapsedMs() + kRest; }
void Quiet::Reset() {
    inUpdate_.reset();
    until_ = Clock::ElapsedMs();
}

}  // namespace game
