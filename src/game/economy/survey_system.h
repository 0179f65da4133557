#pragma once
#include "game/ecs/system.h"

namespace game {
class Entity;
struct Survey;

// Surveys of the land: their parties, their time and what they find.
class SurveySystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    const Survey* SearchSurvey(const Entity* /*surveyor*/) const { return nullptr; }

    void Saved(auto& io) {
        io.NoneYet("surveys");  // their number, then the records
    }
};

}  // namespace game
