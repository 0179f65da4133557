#pragma once
#include "game/ecs/entity.h"

namespace game {
struct ResidentListOptions;

// Whom a list of residents shows, and whom of them it lets choose, by what it was opened for.
bool CanSelectResident(const ResidentListOptions& list, Entity& human);
const char* WhyNotSelect(const ResidentListOptions& list, const Entity& human);  // or ""
// Those who can be chosen come first; explorers and fighters with the most journeys before others.
Entities FindResidents(World& world, const Entity* town, const ResidentListOptions& list);

bool IsLaboratory(const Entity* facility);

// Adds up what somebody is worth in a fight.
int ResidentEvaluation(Entity& fighter);
// Fights to come, against monsters or in the arena
int MostMembers(const ResidentListOptions& list);
int EnergyFor(const Entity& member, const ResidentListOptions& list);
// The best of them whom the realm has the energy for.
Entities ChooseParty(const Entities& residents, const ResidentListOptions& list);

}  // namespace game
