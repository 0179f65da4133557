#include "game/combat/boss_conquest_system.h"

#include "game/ecs/save_stream.h"

namespace game {

void BossConquestSystem::Init(World&) {}

bool BossConquestSystem::NeedsUpdate(int) { return false; }

void BossConquestSystem::Update(int) {}

bool BossConquestSystem::NeedsDrawDynamic() { return false; }

void BossConquestSystem::DrawDynamic(morvo::Graphics&) {}

void BossConquestSystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

void BossConquestSystem::Saved(auto& io) {
    io(createdBossConquestsNum_);
    // The conquests: their number, then a number and a record for each.
    int32_t conquests = 0;
    io(conquests);
}
void BossConquestSystem::Serialize(SaveWriter& out) { Saved(out); }
void BossConquestSystem::Deserialize(SaveReader& in) { Saved(in); }

}  // namespace game
