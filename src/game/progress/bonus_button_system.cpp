#include "game/progress/bonus_button_system.h"

#include "game/ecs/save_stream.h"

namespace game {

void BonusButtonSystem::Init(World&) {}

bool BonusButtonSystem::NeedsUpdate(int) { return false; }

void BonusButtonSystem::Update(int) {}

bool BonusButtonSystem::NeedsDraw() { return false; }

void BonusButtonSystem::Draw(morvo::Graphics&) {}

void BonusButtonSystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

void BonusButtonSystem::Saved(auto& io) {
    io.Count(lastClickDate_);
    for (int64_t& date : lastClickDate_) io(date);
}
void BonusButtonSystem::Serialize(SaveWriter& out) { Saved(out); }
void BonusButtonSystem::Deserialize(SaveReader& in) { Saved(in); }

}  // namespace game
