#pragma once
#include <functional>
#include <optional>
#include <vector>

#include "base/coordinate.h"
#include "base/point.h"
#include "base/rect.h"
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {
struct MapChipData;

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

    // ---- Drawing that the modes share
    // Cancel, confirm and turn. No value for `rotatable`: the thing cannot be turned.
    static void DrawButtons(morvo::Graphics& g, int x, int y, bool placable,
                            std::optional<bool> rotatable = {});
    // The number of building sites, and how many there may be.
    static void DrawBuildInfo(morvo::Graphics& g, World& world, int x, int y);
    // What is left in stock without the pieces that are `taken`.
    static void DrawStock(morvo::Graphics& g, const MapChipData& chip, int x, int y, int taken);
    // Who lives on the plot of this cell.
    static void DrawHouseOwnerInfo(morvo::Graphics& g, World& world, morvo::Location cell, int x,
                                   int y);
    // `draw` gets the screen position of the cell and the entity on it, or null.
    using DrawCell = std::function<void(morvo::Graphics&, int x, int y, Entity* under)>;
    static void DrawInCells(morvo::Graphics& g, World& world,
                            const std::vector<morvo::Location>& cells, const DrawCell& draw);
    struct BallLine {
        morvo::Pos from, to;
        int frame = 0;                         // the look of its balls
        int ballsNum = 0, ballsNumRate = 100;  // 0: depends on the length
        int loopCounter = 0;
        bool fades = true;
    };
    static void DrawBallLine(morvo::Graphics& g, const BallLine& line);
    // Lines that do not move, from a cell to each of these chips.
    static void DrawBallLines(morvo::Graphics& g, int xi, int yi, const Entities& chips);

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
