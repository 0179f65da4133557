#pragma once
#include <algorithm>
#include <array>

#include "base/list.h"
#include "game/ecs/system.h"

namespace morvo {
struct TouchEvent;
}
namespace game {
class Entity;
struct ItemData;

// At most two small buttons beside the town that give a bonus. They are chosen at random when the
// player comes back to the town. A button that was pressed does not come back for some hours.
class BonusButtonSystem final : public BaseSystem {
  public:
    enum Kind {
        EX_BONUS_MORVO,
        EX_BONUS_TAPJOY,
        EX_BONUS_CAPTURE,
        EX_BONUS_MOVIE,
        EX_BONUS_TRIAL = 6,
        EX_BONUS_CHAT,
        EX_BONUS_END = 9,
    };
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;
    void Draw(morvo::Graphics& g) override;

    int GetEnd() const { return end_; }  // lower edge of the buttons; 0: there are none
    void LotExContents();
    bool Shows(int kind) const { return frames_[size_t(kind)] >= 0; }
    bool ShowsAny() const {
        return std::ranges::any_of(frames_, [](int frame) { return frame >= 0; });
    }
    static ItemData* SearchAvailableShareBonusItem();       // or null
    void SetLastClickDate(int kind, int64_t seconds = -1);  // −1: now
    static int GetDefineNum(int kind);  // its row in the tables of chances and pauses

    void Saved(auto& io) {
        io.Count(lastClickDate_);
        for (int64_t& date : lastClickDate_) io(date);
    }

  private:
    void OnButtonTouch(const morvo::TouchEvent& e, Entity* button);

    List<int64_t> lastClickDate_ = List<int64_t>(EX_BONUS_END);  // by kind, in seconds; 0: never
    std::array<int, EX_BONUS_END> frames_{};  // frames on the screen; −1: hidden
    int end_ = 0;
};

}  // namespace game
