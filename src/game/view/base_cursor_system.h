#pragma once
#include "base/coordinate.h"
#include "base/rect.h"
#include "game/ecs/system.h"

namespace game {

// An edit mode that works on the cells under the map's cursor. A drag that begins on its selection
// moves the selection, any other one the view. A tap beside it calls it there.
class BaseCursorSystem : public BasePauseSystem {
  public:
    using BasePauseSystem::BasePauseSystem;

    void Init(World& world) override;
    void OnEnabled() override;
    void OnDisabled() override;

    const morvo::Location& cursorLocation() const { return cursorLocation_; }
    virtual morvo::Rect GetDragRect() const = 0;  // in cells; an empty one where nothing is chosen
    // What is to be placed begins where it can stand, as near to the cursor as the view allows.
    void StartWhereItFits();

  protected:
    virtual void OnCursorCellChange(const morvo::Location& from, const morvo::Location& to);
    void FollowCursor();                                        // at once, not with the next event
    virtual bool Fits(const morvo::Location&) { return true; }  // with the cursor there

  private:
    void OnCameraTouch(const morvo::Vector2D<int>& point);
    void OnCameraClick(const morvo::Vector2D<int>& point);
    bool IsSelected(const morvo::Vector2D<int>& point) const;

    morvo::Location cursorLocation_;
};

}  // namespace game
