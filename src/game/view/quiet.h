#pragma once
#include <cstdint>

namespace game {

// Windows that open by themselves stop the player. Those that only tell something wait for a quiet
// moment, so that this does not happen too often.
class Quiet {
  public:
    static bool IsMoment();  // he looks at the town, and nothing has stopped him for a while
    static void Break();     // something has
    static void Reset();     // another realm begins

  private:
    static inline int64_t until_ = 0;  // by the host's clock, in ms
};

}  // namespace game
