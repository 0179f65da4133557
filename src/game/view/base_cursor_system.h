#pragma once
#include "base/coordinate.h"
#include "base/point.h"
#include "base/rect.h"
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {

// The base of edit modes that work on the cells under the cursor. It starts in the middle of the
// view. A drag that starts on the selection moves it; any other drag moves the view. A tap outside
// of the selection moves it there.
class BaseCursorSystem : public BasePauseSystem {
  public:
    using BasePauseSystem::BasePauseSystem;

    void Init(World& world) override;
    void OnEnabled() override;
    void OnDisabled() override;

    const morvo::Location& cursorLocation() const { return cursorLocation_; }
    virtual morvo::Rect GetDragRect() const = 0;    // in cells; empty if nothing is selected
    virtual int GetRise() const { return 0; }       // pixels of its picture above these cells
    virtual bool IsDrawn() const { return false; }  // the picture, at this place
    // The player has chosen something by touch, and neither confirmed nor cancelled it.
    bool leavesChoice() const { return enabled() && isPointed_ && CanConfirm(); }
    // What will not be there once the thing stands at this place. It is not drawn.
    const Entities& behindGhost() const { return behindGhost_; }

  protected:
    virtual void OnCursorCellChange(const morvo::Location& from, const morvo::Location& to);
    void FollowCursor();                 // now, not with the next event
    void PointAt(morvo::Location cell);  // moves the cursor there
    void Hide(Entities behindGhost);
    void KeepChoice() { isPointed_ = true; }  // see leavesChoice
    void EndChoice() { isPointed_ = false; }  // after something was built
    // The next tap moves the selection, also if it is on it. When a mode opens, the selection is
    // what happens to be in the middle of the view.
    void OnlyPoint(bool only) { onlyPoints_ = only, isPointed_ = false; }
    bool onlyPoints() const { return onlyPoints_; }
    virtual bool CanConfirm() const { return true; }  // whether the tick is lit
    // Whether a finger there means the selection and can pull it.
    virtual bool IsSelected(const morvo::Vector2D<int>& point) const;
    // Whether a tap there confirms, and does not move the selection. What cannot stand there moves.
    virtual bool Confirms(const morvo::Vector2D<int>& point) const { return IsSelected(point); }

  private:
    void OnCameraTouch(const morvo::Vector2D<int>& point);
    void OnCameraClick(const morvo::Vector2D<int>& point);

    morvo::Location cursorLocation_;
    bool onlyPoints_ = false, isPointed_ = false;
    Entities behindGhost_;
};

}  // namespace game
