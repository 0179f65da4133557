#pragma once
#include <cstdint>
#include <optional>

namespace game {

// Windows that open by themselves stop the player. Those that only tell something wait for a quiet
// moment, and then come together.
class Quiet {
  public:
    // He looks at the town, and nothing has stopped him for a while. On the first day always: there
    // the guide has the word.
    static bool IsMoment();

    // The town asks once for a whole update, so that several windows can open in it.
    static void BeginUpdate();
    static void EndUpdate(bool opened);
    static void Break();  // a window has opened by itself, or the view flies somewhere
    static void Reset();  // another realm begins

  private:
    static inline std::optional<bool> inUpdate_;
    static inline int64_t until_ = 0;  // by the host's clock, in ms
};

}  // namespace game
