#include "game/progress/high_speed_mode_system.h"

#include "game/ecs/save_stream.h"

namespace game {

void HighSpeedModeSystem::Init(World&) {}

bool HighSpeedModeSystem::NeedsUpdate(int) { return false; }

void HighSpeedModeSystem::Update(int) {}

bool HighSpeedModeSystem::NeedsDraw() { return false; }

void HighSpeedModeSystem::Draw(morvo::Graphics&) {}

void HighSpeedModeSystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

void HighSpeedModeSystem::Saved(auto& io) {
    io(state_, usedTimeMillis_, chargingFinishTimeMillis_);
}
void HighSpeedModeSystem::Serialize(SaveWriter& out) { Saved(out); }
void HighSpeedModeSystem::Deserialize(SaveReader& in) { Saved(in); }

}  // namespace game
