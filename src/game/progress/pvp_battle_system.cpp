#include "game/progress/pvp_battle_system.h"

#include "game/ecs/save_stream.h"

namespace game {

void PvPBattleSystem::Init(World&) {}

bool PvPBattleSystem::NeedsUpdate(int) { return false; }

void PvPBattleSystem::Update(int) {}

bool PvPBattleSystem::NeedsDrawDynamic() { return false; }

void PvPBattleSystem::DrawDynamic(morvo::Graphics&) {}

void PvPBattleSystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

void PvPBattleSystem::Saved(auto& io) {
    io(frame_);
    // The logs of defence and attack, then the teams that towns have registered; none yet.
    int32_t logs = 2, defences = 0, offences = 0, teams = 0;
    io(logs, defences, offences, teams);
}
void PvPBattleSystem::Serialize(SaveWriter& out) { Saved(out); }
void PvPBattleSystem::Deserialize(SaveReader& in) { Saved(in); }

}  // namespace game
