#include "game/ai/ai_system.h"

#include "game/ecs/components/ai_component.h"
#include "game/ecs/save_stream.h"

namespace game {

void AISystem::ChangeState(Entity& entity, int state, int phase) {
    AIComponent& ai = entity.ai();
    ai.state = state;
    ai.phase = phase;
}

void AISystem::Init(World&) {}

bool AISystem::NeedsUpdate(int) { return false; }

void AISystem::Update(int) {}

bool AISystem::NeedsDrawDynamic() { return false; }

void AISystem::DrawDynamic(morvo::Graphics&) {}

void AISystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

void AISystem::Saved(auto& io) { io(frame_); }
void AISystem::Serialize(SaveWriter& out) { Saved(out); }
void AISystem::Deserialize(SaveReader& in) { Saved(in); }

}  // namespace game
