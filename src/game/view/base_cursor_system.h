#pragma once
#include <optional>

#include "base/coordinate.h"
#include "base/point.h"
#include "base/rect.h"
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {

// The base of edit modes that work on the cells under the cursor. A drag that starts on the
// selection moves it; any other drag moves the view. A tap outside of the selection moves it there.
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
    // Starts at a place where the thing can stand, as near to the cursor as possible and inside the
    // view. If there is none, the view goes to the town. When the mode ends, the view returns,
    // unless the player has moved it or something was built there.
    void StartWhereItFits();
    // The player has chosen something by touch, and neither confirmed nor cancelled it.
    bool leavesChoice() const { return enabled() && isPointed_ && CanConfirm(); }
    // What will not be there once the thing stands at this place. It is not drawn.
    const Entities& behindGhost() const { return behindGhost_; }

  protected:
    virtual void OnCursorCellChange(const morvo::Location& from, const morvo::Location& to);
    void FollowCursor();                 // now, not with the next event
    void PointAt(morvo::Location cell);  // moves the cursor there
    void Hide(Entities behindGhost);
    void StayHere();                          // after something was built
    void KeepChoice() { isPointed_ = true; }  // see leavesChoice
    // The next tap moves the selection, also if it is on it. When a mode opens, the selection is
    // what happens to be in the middle of the view.
    void OnlyPoint(bool only) { onlyPoints_ = only, isPointed_ = false; }
    bool onlyPoints() const { return onlyPoints_; }
    virtual bool Fits(const morvo::Location&) { return true; }  // with the cursor there
    virtual bool IsGoodPlace() const { return true; }  // … or whether another place is better
    virtual bool IsOfUse() const { return IsGoodPlace(); }  // at least that
    // Furniture and doors are for the house that the player looks at, gates for the fence there,
    // and plots for a gap in the town.
    virtual bool StaysInView() const { return false; }
    // Where the player is told that this house has no room yet, instead of flying elsewhere.
    virtual std::optional<morvo::Location> FloorThatWaits() const { return {}; }
    virtual bool CanConfirm() const { return true; }  // whether the tick is lit
    // Whether a finger there means the selection and can pull it.
    virtual bool IsSelected(const morvo::Vector2D<int>& point) const;
    // Whether a tap there confirms, and does not move the selection. What cannot stand there moves.
    virtual bool Confirms(const morvo::Vector2D<int>& point) const { return IsSelected(point); }

  private:
    void FindStart();
    // False: there is no place near the cursor. The town that pays only changes if `anyTown` is
    // true; then all towns that are in view count.
    bool GoWhereItFits(bool anyTown = false);
    void ShowWhole();
    // The one that got the last piece of furniture, until the view moves; else that in its middle.
    const Entity* HouseInFocus() const;
    void OnCameraTouch(const morvo::Vector2D<int>& point);
    void OnCameraClick(const morvo::Vector2D<int>& point);

    morvo::Location cursorLocation_;
    bool onlyPoints_ = false, isPointed_ = false;
    Entities behindGhost_;
    struct Flight {
        morvo::Pos from, to;  // middles of the view
    };
    std::optional<Flight> flight_;
    struct Built {
        morvo::Location cell;
        morvo::Pos middle;  // of the view
    };
    std::optional<Built> built_;
};

}  // namespace game
