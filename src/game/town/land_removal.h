#pragma once
#include <functional>
#include <memory>
#include <string>

namespace game {
class Entity;
class SubForm;

// The name of what would be lost for good with the house, for instance a piece in a glass case.
std::string LostWithHouse(const Entity& land);
std::string LostByLodgers(const Entity& land);  // a sentence, or empty
// The question before a plot is removed. It names everything that is lost with it.
std::string AskToClear(const Entity& land);
std::shared_ptr<SubForm> MakeClearDialog(const Entity& land, std::function<void()> clear);

}  // namespace game
