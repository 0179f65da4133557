#pragma once
#include "base/list.h"
#include "game/ecs/system.h"

namespace game {

// Buttons that bring a bonus now and then.
class BonusButtonSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Saved(auto& io) {
        io.Count(lastClickDate_);
        for (int64_t& date : lastClickDate_) io(date);
    }

  private:
    List<int64_t> lastClickDate_ = List<int64_t>(9);  // by kind, in seconds; 0 never
};

}  // namespace game
