#include "game/view/gauge_system.h"

namespace game {

void GaugeSystem::Init(World&) {}

bool GaugeSystem::NeedsUpdate(int) { return false; }

void GaugeSystem::Update(int) {}

bool GaugeSystem::NeedsDrawDynamic() { return false; }

void GaugeSystem::DrawDynamic(morvo::Graphics&) {}

}  // namespace game
