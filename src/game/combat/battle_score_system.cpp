#include "game/combat/battle_score_system.h"

#include "game/ecs/save_stream.h"

namespace game {

void BattleScoreSystem::Init(World&) {}

void BattleScoreSystem::Saved(auto& io) {
    io(frame_);
    io.Count(battleScoreLogs_);
    for (BattleScoreLog& log : battleScoreLogs_) io(log);
}
void BattleScoreSystem::Serialize(SaveWriter& out) { Saved(out); }
void BattleScoreSystem::Deserialize(SaveReader& in) { Saved(in); }

}  // namespace game
