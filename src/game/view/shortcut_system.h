#pragma once
#include <cstdint>
#include <optional>
#include <vector>

#include "base/coordinate.h"
#include "game/ecs/system.h"

namespace morvo {
struct TouchEvent;
}
namespace game {
class Entity;

// The strip of small buttons above the bars. It slides in and out. The buttons move the camera to
// towns, to people outside of towns, and to dungeons.
class ShortcutSystem final : public BaseSystem {
  public:
    enum ButtonType {
        BUTTON_TYPE_TOGGLE_SHOW_HIDE,
        BUTTON_TYPE_TOWN,
        BUTTON_TYPE_DISPATCH,
        BUTTON_TYPE_DUNGEON,
        BUTTON_TYPE_END,
    };
    static constexpr int BUTTON_WIDTH = 22, BUTTON_HEIGHT = 22, SLIDE_FRAME_LENGTH = 5;
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;
    bool NeedsDraw() override;
    void Draw(morvo::Graphics& g) override;

    static int GetLeft();
    static int GetRight() { return GetLeft() + BUTTON_TYPE_END * BUTTON_WIDTH; }
    static bool showsButtons();
    bool isSliding() const { return frame_ >= 0; }
    bool IsInUse() const;  // the player goes from one target to the next
    void ToggleShowHide();
    std::vector<morvo::Location> GetTargets(int type) const;
    int GetTargetsNum(int type) const {  // −1: this button has no targets
        bool jumps = type > BUTTON_TYPE_TOGGLE_SHOW_HIDE && type < BUTTON_TYPE_END;
        return jumps ? int(GetTargets(type).size()) : -1;
    }

  private:
    void OnButtonTouch(const morvo::TouchEvent& event, Entity* button);
    int GetButtonSebFrame(int type) const;
    int GetButtonSebLayer(int type) const;
    int GetButtonOffsetY(int type) const;
    void JumpTo(int type);

    int index_[BUTTON_TYPE_END] = {};  // the last target of each button
    int frame_ = -1;                   // of the slide; −1: it does not move
    std::optional<int64_t> jumpedAt_;
};

}  // namespace game
