#pragma once
#include "game/ecs/system.h"

namespace game {

// Surveys of the land: their parties, their time and what they find.
class SurveySystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Saved(auto& io) {
        // The surveys under way: their number, then the records.
        int32_t surveys = 0;
        io(surveys);
    }
};

}  // namespace game
