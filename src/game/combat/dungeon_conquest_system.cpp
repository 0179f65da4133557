#include "game/combat/dungeon_conquest_system.h"

#include "game/ecs/save_stream.h"

namespace game {

void DungeonConquestSystem::Init(World&) {}

bool DungeonConquestSystem::NeedsUpdate(int) { return false; }

void DungeonConquestSystem::Update(int) {}

bool DungeonConquestSystem::NeedsDrawDynamic() { return false; }

void DungeonConquestSystem::DrawDynamic(morvo::Graphics&) {}

void DungeonConquestSystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

void DungeonConquestSystem::Saved(auto& io) {
    io(createdConquestsNum_);
    // The conquests: their number, then a number and a record for each.
    int32_t conquests = 0;
    io(conquests);
}
void DungeonConquestSystem::Serialize(SaveWriter& out) { Saved(out); }
void DungeonConquestSystem::Deserialize(SaveReader& in) { Saved(in); }

}  // namespace game
