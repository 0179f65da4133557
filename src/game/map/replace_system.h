#pragma once
#include "game/ecs/entity.h"
#include "game/view/base_cursor_system.h"

namespace game {

// Edit mode of the developers' menu: two buildings change places, with all that belongs to them. A
// building may also change places with bare ground.
class ReplaceSystem final : public BaseCursorSystem {
  public:
    enum State { STATE_FIRST_SELECT, STATE_SECOND_SELECT };
    using BaseCursorSystem::BaseCursorSystem;

    // False, and nothing has changed, where one does not fit the other's place. With a direction
    // they turn there on their way.
    bool ReplaceChip(Entity& first, Entity& second, int dir = -1);
    bool ReplaceChip(morvo::Location first, morvo::Location second, int dir = -1);
    // The upper left cell of what the mode points to.
    morvo::Location GetEndLocation() const { return {GetDragRect().x, GetDragRect().y}; }
    // Whether the mode may point there: at whatever is not water.
    static bool CheckPlace(World& world, morvo::Location at);

    bool isAsked = false;  // the next STATE_REPLACE of the town is this mode
    void OnEnabled() override;
    bool NeedsUpdate(int frameCount) override { return enabled() && frameCount == 0; }
    void Update(int frameCount) override;
    void Draw(morvo::Graphics& g) override;
    void DrawDynamic(morvo::Graphics& g) override;
    morvo::Rect GetDragRect() const override;

  private:
    bool Carry(Entity& e, morvo::Location to, int dir);
    void Announce(const std::vector<morvo::Location>& corners);

    State state_ = STATE_FIRST_SELECT;
    morvo::Location first_;
    int dir_ = -1;  // to which a building turns on its way; −1: it stays as it is
    int frame_ = 0;
};

}  // namespace game
