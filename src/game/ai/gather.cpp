#include "game/ai/ai_system.h"
#include "game/ai/states.h"
#include "game/ai/unbuilt.h"
#include "game/combat/exp_system.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/owner_player_component.h"
#include "game/ecs/components/parameter_component.h"

// Gathering wood, hay and stone, and bringing them home.
namespace game {

void AISystem::GiveExpToHuman(Entity& e, int paramId, int exp) {
    // A friend's character learns at home.
    if (!e.hasHuman() || e.hasOwnerPlayer() || !e.hasParameter()) return;
    if (!e.parameter().ContainsId(paramId)) return;
    ExpSystem::Award(e, paramId, ExpSystem::CalcGainExp(e, exp));
}

void Ai::EnterGather(Entity&) {}
void Ai::UpdateGather(Entity& e) { GoStrolling(e); }
void Ai::ExitGather(Entity&) {}
bool Ai::DecideGathering(Entity&) { return false; }
bool Ai::ScrGather(Entity& e, Command&) { return SkipCommand(e); }

}  // namespace game
