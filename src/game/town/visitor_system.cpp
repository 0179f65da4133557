#include "game/town/visitor_system.h"

namespace game {

void VisitorSystem::Init(World&) {}

bool VisitorSystem::NeedsUpdate(int) { return false; }

void VisitorSystem::Update(int) {}

bool VisitorSystem::NeedsDrawDynamic() { return false; }

void VisitorSystem::DrawDynamic(morvo::Graphics&) {}

void VisitorSystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

}  // namespace game
