#pragma once
#include "game/ecs/entity.h"
#include "game/view/base_cursor_system.h"

namespace game {

// Edit mode of the developers' menu. Two buildings swap places, with all that belongs to them. A
// building can also swap places with free ground.
class ReplaceSystem final : public BaseCursorSystem {
  public:
    enum State { STATE_FIRST_SELECT, STATE_SECOND_SELECT };
    using BaseCursorSystem::BaseCursorSystem;

    // False if one of them does not fit into the other place; then nothing has changed. With a
    // direction the buildings are turned, too.
    bool ReplaceChip(Entity& first, Entity& second, int dir = -1);
    bool ReplaceChip(morvo::Location first, morvo::Location second, int dir = -1);
    // The upper left cell of the selection.
    morvo::Location GetEndLocation() const { return {GetDragRect().x, GetDragRect().y}; }
    // Whether the mode can select this cell: anything except water.
    static bool CheckPlace(World& world, morvo::Location at);

    bool isAsked = false;  // the next STATE_REPLACE of the town starts this mode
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
    int dir_ = -1;  // the new direction; −1: not turned
    int frame_ = 0;
};

}  // namespace game
