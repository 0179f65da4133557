#pragma once

#include <functional>
#include <vector>

#include "app/keypad.h"
#include "app/touch.h"
#include "base/rect.h"

namespace morvo {

class FormBase;
class Graphics;

// An area of the screen that is drawn and touched as one: the view of the game, or the pad below
// it. Code that draws a button also registers its region. Touches in the next update are compared
// with the regions of the last picture.
//
//     g.DrawImage(picture, x, y);
//     surface.AddTouchComponent(TOUCH_BUY, x, y, 40, 20, index, TouchOption::Create({price}));
//
// Events go to the form on top, unless the region has a handler of its own.
class SurfaceBase {
  public:
    SurfaceBase() = default;
    virtual ~SurfaceBase() = default;
    SurfaceBase(const SurfaceBase&) = delete;

    virtual void Draw(Graphics& g) = 0;
    virtual void OnTouchEvent(const TouchEvent& event) = 0;
    virtual bool IsGameSurface() const { return false; }
    virtual void OnKeyDown(int key) { (void)key; }
    virtual void OnKeyUp(int key) { (void)key; }
    virtual void OnKeyDown(Key keyCode, const KeyEvent& event) { (void)keyCode, (void)event; }
    virtual void OnKeyUp(Key keyCode, const KeyEvent& event) { (void)keyCode, (void)event; }
    // Whether a form that is not on top may still register regions.
    virtual bool CanForceRegistTouch(FormBase* form) const { return (void)form, false; }

    // ---- Regions, while drawing. Null: nothing can be registered now.
    TouchComponent* AddTouchComponent(int id, int x, int y, int width, int height, int value = 0,
                                      const TouchOption& option = {});
    TouchComponent* AddTouchComponent(const TouchComponent& region);
    bool ExistTouchComponent(const TouchComponent& region) const;  // one with its id and value
    void ClearTouchComponent() { components_.clear(); }
    const std::vector<Ref<TouchComponent>>& GetComponents() const { return components_; }
    Ref<TouchComponent> GetComponent(int id, int value) const;
    Ref<TouchComponent> GetComponentId(int id) const;
    void SetTouchRegistEnable(bool enable) { registTouch_ = enable; }
    // After everything is drawn: the last chance to add regions or to change them.
    virtual void EndTouchRegist(Graphics& g) { (void)g, registTouch_ = false; }
    bool IsTouchRegistEnable() const { return registTouch_; }

    // ---- What the finger does now
    bool IsTouch() const { return touch_; }
    bool CheckTouch(int id, int value) const;       // it is on the region
    bool CheckFirstTouch(int id, int value) const;  // … and went down there
    bool CheckTouch(int id) const;
    std::vector<Ref<TouchComponent>> GetTouched() const;  // regions the finger is on
    bool CheckFirstTouch(int id) const;
    std::array<int, 2> GetLastTouch() const;  // where it was last
    // Events of this update that are still to come.
    const std::vector<TouchEvent>& GetTouchEvents() const { return touchEvents_; }
    // The first, or all, of a region's id, of its id and value, or with one of these flags. A type
    // of −1 stands for any.
    const TouchEvent* GetTouchEventId(int id, int type = -1) const;
    const TouchEvent* GetTouchEventKey(int64_t key, int type = -1) const;
    const TouchEvent* GetTouchEventFlag(int flag, int type = -1) const;
    std::vector<TouchEvent> GetTouchEventsId(int id, int type = -1) const;
    std::vector<TouchEvent> GetTouchEventsKey(int64_t key, int type = -1) const;
    std::vector<TouchEvent> GetTouchEventsFlag(int flag, int type = -1) const;

    // A hook of a form gets the events first. If it returns false, nothing else gets them.
    using OnTouchEventDelegate = std::function<bool(const TouchEvent&)>;
    void RegistTouchEventHook(const Ref<FormBase>& form, OnTouchEventDelegate method);
    void UnregistTouchEventHook(const FormBase* form);

    // ---- Place: pixels of the screen, and how large a game pixel is, in percent
    void SetX(int x) { x_ = x; }
    void SetY(int y) { y_ = y; }
    void SetWidth(int width) { width_ = width; }
    void SetHeight(int height) { height_ = height; }
    void SetLocation(int x, int y) { x_ = x, y_ = y; }
    void SetSize(int width, int height) { width_ = width, height_ = height; }
    void SetScaleRatio(float percent) { scaleRatio_ = percent; }
    int GetX() const { return x_; }
    int GetY() const { return y_; }
    int GetWidth() const { return width_; }
    int GetHeight() const { return height_; }
    float GetScaleRatio() const { return scaleRatio_; }
    virtual int GetGameWidth() const;
    virtual int GetGameHeight() const;
    std::array<int, 2> ScreenTouchToLocal(float x, float y) const;
    std::array<int, 2> LocalTouchToScreen(int x, int y) const;
    // A screen without a frame: where its camera is, and the game pixels to keep free there.
    bool IsBezelless() const;
    Alignment GetSensorHousing() const;
    Padding GetBezellessSafeArea() const;

    // Between these the picture shrinks until a screen of the game's normal size fits.
    void BeginWindow(Graphics& g);
    void EndWindow();
    bool IsWindowMode() const { return !windows_.empty(); }

    // ---- Called by the surface manager and the canvas
    void OnReceiveTouchEvent(const MotionEvent& event);
    void ClearTouchEvent() { invalidTouchFrames_ = 2; }
    virtual void DoBegin();
    // True: regions below do not get the touch.
    virtual bool DoEvent(const Ref<TouchComponent>& region);
    virtual void DoEnd();
    void OnDraw(Graphics& g);

  private:
    struct TouchPoint {
        Ref<TouchComponent> component;
        float x, y;                  // where it began
        float dragBaseX, dragBaseY;  // where the next step of the grid begins
    };
    struct Hook {
        std::weak_ptr<FormBase> form;
        OnTouchEventDelegate method;
    };
    struct Window {
        Graphics* g;
        float scale;
    };
    using Points = std::vector<TouchPoint>;

    static int Find(const Points& points, int64_t key);
    Ref<TouchComponent> Registered(const TouchComponent& region) const;
    void CancelLostPoints(Points& points);
    void TrackPinch(const MotionEvent& event);
    void AddTask(int type, const Ref<TouchComponent>& region, int dx = 0, int dy = 0);
    void AddDrag(const Ref<TouchComponent>& region, int u, int v);
    void AddPinch(const Ref<TouchComponent>& region, size_t firstTask);
    void LeaveRegions();
    void FinishMotion();
    void Dispatch(const TouchEvent& event, const OnTouchEventDelegate* filter);

    std::vector<Ref<TouchComponent>> pool_, components_;
    Points startTouchList_, lastTouchList_;
    std::vector<TouchEvent> tasks_, touchEvents_;
    MotionEvent start_, last_;  // first and last motion since the last update
    MotionEvent last2_;         // the last one before
    int touchDownComponentId_ = -1;
    bool delayEraseTouchDownComponentId_ = false;
    bool touch_ = false, registTouch_ = false;
    int invalidTouchFrames_ = 0;

    bool pinching_ = false, pinchStart_ = false;
    bool pinched_ = false;  // since the first finger went down: it no longer taps
    float pinchDistance_ = 0;
    TouchEvent::Points pinchStartPoint_{}, pinchNowPoint_{};

    int x_ = 0, y_ = 0, width_ = 0, height_ = 0;
    float scaleRatio_ = 100;
    Graphics* graphics_ = nullptr;
    std::vector<Window> windows_;
    std::vector<Hook> hooks_;
};

}  // namespace morvo
