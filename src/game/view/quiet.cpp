#include "game/view/quiet.h"

#include <utility>

#include "base/clock.h"
#include "game/combat/enemy_base_system.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/program/game_form.h"

namespace game {

constexpr int64_t kRest = 5 * 60'000;  // shortest pause between two windows, in ms
constexpr int kFollows = 50;           // updates in which a talk can follow another window

// A raider who has lost the way does not hold back the news of the next day.
static bool IsRaid() {
    const auto* raids = Worlds::Instance().Main.findSystem<EnemyBaseSystem>();
    return raids && raids->IsAttacking() && AppData::IsNight();
}

static bool IsWatching() {
    return AppData::Get().frmGame_->GetState() == GameForm::STATE_MAIN &&
           AppData::IsTopFormGame() && !IsRaid();
}

bool Quiet::IsMoment() {
    if (inUpdate_) return *inUpdate_;
    if (!AppData::Get().frmGame_) return true;
    bool isFirstDay = AppData::GetYear() == 0 && AppData::GetMonth() == 0;
    return IsWatching() && (isFirstDay || Clock::ElapsedMs() >= until_);
}

bool Quiet::IsMomentForTalk() {
    constexpr int kPause = 10;  // one window can lead to the next
    return IsMoment() || (follows_ > 0 && follows_ <= kFollows - kPause && IsWatching());
}
void Quiet::Talk() { talks_ = follows_ > 0; }
void Quiet::Present() { talks_ = hasFollowed_; }
void Quiet::BeAlone() {
    talks_ = true;
    if (inUpdate_) inUpdate_ = false;
}

void Quiet::BeginUpdate() {
    if (isOpen_ && AppData::IsTopFormGame()) isOpen_ = false, until_ = Clock::ElapsedMs() + kRest;
    inUpdate_.reset();
    inUpdate_ = IsMoment();
}
void Quiet::EndUpdate(bool opened) {
    inUpdate_.reset();
    if (follows_ > 0) follows_--;
    if (opened) Break();
}
void Quiet::Break() {
    until_ = Clock::ElapsedMs() + kRest;
    isOpen_ = true;
    hasFollowed_ = std::exchange(talks_, false);
    follows_ = hasFollowed_ ? 0 : kFollows;
}
void Quiet::Reset() {
    inUpdate_.reset();
    until_ = Clock::ElapsedMs();
    isOpen_ = talks_ = hasFollowed_ = false;
    follows_ = 0;
}

}  // namespace game
