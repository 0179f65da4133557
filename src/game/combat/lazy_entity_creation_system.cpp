#include "game/combat/lazy_entity_creation_system.h"

namespace game {

void LazyEntityCreationSystem::Init(World&) {}

bool LazyEntityCreationSystem::NeedsUpdate(int) { return false; }

void LazyEntityCreationSystem::Update(int) {}

}  // namespace game
