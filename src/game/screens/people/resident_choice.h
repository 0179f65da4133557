#pragma once
#include <string>

#include "game/ecs/entity.h"

namespace game {
struct ResidentListOptions;

// The residents in a list, and which of them can be chosen. This depends on the purpose of the
// list.
bool CanSelectResident(const ResidentListOptions& list, Entity& human);
std::string WhyNotSelect(const ResidentListOptions& list, const Entity& human);  // or ""
// What is lost if this person leaves the town, as a line for the question before it; or ""
std::string LostWith(const Entity& resident);
std::string AskFarewell(const Entity& resident);  // the question, with what would be lost
// People who can be chosen come first. For explorations and fights they are sorted by the number of
// their journeys.
Entities FindResidents(World& world, const Entity* town, const ResidentListOptions& list);

bool IsLaboratory(const Entity* facility);

// The total strength of a person in fights.
int ResidentEvaluation(Entity& fighter);
// For fights against monsters and in the arena
int MostMembers(const ResidentListOptions& list);
int EnergyFor(const Entity& member, const ResidentListOptions& list);
// The strongest residents, as far as the energy of the realm allows.
Entities ChooseParty(const Entities& residents, const ResidentListOptions& list);

}  // namespace game
