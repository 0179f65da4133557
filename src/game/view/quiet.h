#pragma once
#include <cstdint>
#include <optional>

namespace game {

// Windows that open automatically interrupt the player. Those with less important news wait for a
// quiet moment and are then shown together.
class Quiet {
  public:
    // The player looks at the town, there is no raid, and nothing has interrupted the player for a
    // while. On the first day there are no pauses, because the guide leads the player then.
    static bool IsMoment();
    // One talk can also follow another window or talk, so that Wren does not tell old news hours
    // later.
    static bool IsMomentForTalk();
    static void Talk();     // a talk opens
    static void Present();  // the present of the last talk opens
    static void BeAlone();  // a window opens, and nothing else in this update; no talk follows it

    // The town checks this once for a whole update, so several windows can open in it.
    static void BeginUpdate();
    static void EndUpdate(bool opened);
    static void Break();  // a window has opened automatically
    static void Reset();  // for another realm

  private:
    static inline std::optional<bool> inUpdate_;
    static inline int64_t until_ = 0;                         // time of the host's clock, in ms
    static inline bool isOpen_ = false;                       // the pause begins when it closes
    static inline bool talks_ = false, hasFollowed_ = false;  // the next and the last talk
    static inline int follows_ = 0;  // number of updates in which a talk can still follow
};

}  // namespace game
