#pragma once
#include "game/ecs/system.h"

namespace game {

// Surveys of the land: their parties, their time and what they find.
class SurveySystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Saved(auto& io) {
        io.NoneYet("surveys");  // their number, then the records
    }
};

}  // namespace game
