#include "game/combat/monster_system.h"

#include "game/ecs/save_stream.h"

namespace game {

void MonsterSystem::Init(World&) {}

void MonsterSystem::Saved(auto& io) {
    // The monster farm: its size, then the records.
    int32_t monsters = 0;
    io(monsters);
}
void MonsterSystem::Serialize(SaveWriter& out) { Saved(out); }
void MonsterSystem::Deserialize(SaveReader& in) { Saved(in); }

}  // namespace game
