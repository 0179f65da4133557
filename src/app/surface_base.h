#pragma once

#include <functional>
#include <vector>

#include "app/keypad.h"
#include "app/touch.h"
#include "base/rect.h"

namespace morvo {

class FormBase;
class Graphics;

// An area of the screen with its own drawing and touches: the view of the game, or the pad below
// it. Code that draws a button also registers its touch area. In the next update, touches are
// compared with the areas of the last picture.
//
//     g.DrawImage(picture, x, y);
//     surface.AddTouchComponent(TOUCH_BUY, x, y, 40, 20, index, TouchOption::Create({price}));
//
// Events are sent to the top form, unless the area has a handler of its own.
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
    // Whether a form that is not on top can register areas.
    virtual bool CanForceRegistTouch(FormBase* form) const { return (void)form, false; }

    // ---- Touch areas, for use while drawing. Null: nothing can be registered now.
    TouchComponent* AddTouchComponent(int id, int x, int y, int width, int height, int value = 0,
                                      const TouchOption& option = {});
    TouchComponent* AddTouchComponent(const TouchComponent& region);
    bool ExistTouchComponent(const TouchComponent& region) const;  // one with the same id and value
    void ClearTouchComponent() { components_.clear(); }
    const std::vector<Ref<TouchComponent>>& GetComponents() const { return components_; }
    Ref<TouchComponent> GetComponent(int id, int value) const;
    Ref<TouchComponent> GetComponentId(int id) const;
    void SetTouchRegistEnable(bool enable) { registTouch_ = enable; }
    // Called after everything was drawn. Areas can be added or changed for the last time.
    virtual void EndTouchRegist(Graphics& g) { (void)g, registTouch_ = false; }
    bool IsTouchRegistEnable() const { return registTouch_; }

    // ---- The current touch
    bool IsTouch() const { return touch_; }
    bool CheckTouch(int id, int value) const;       // it is on this area
    bool CheckFirstTouch(int id, int value) const;  // … and has started there
    bool CheckTouch(int id) const;
    std::vector<Ref<TouchComponent>> GetTouched() const;  // the touched areas
    bool CheckFirstTouch(int id) const;
    std::array<int, 2> GetLastTouch() const;  // its last position
    // Remaining events of this update.
    const std::vector<TouchEvent>& GetTouchEvents() const { return touchEvents_; }
    // The first event, or all events, for an id, for an id and value, or with one of these flags.
    // Type −1 means any type.
    const TouchEvent* GetTouchEventId(int id, int type = -1) const;
    const TouchEvent* GetTouchEventKey(int64_t key, int type = -1) const;
    const TouchEvent* GetTouchEventFlag(int flag, int type = -1) const;
    std::vector<TouchEvent> GetTouchEventsId(int id, int type = -1) const;
    std::vector<TouchEvent> GetTouchEventsKey(int64_t key, int type = -1) const;
    std::vector<TouchEvent> GetTouchEventsFlag(int flag, int type = -1) const;

    // A form can add a hook that gets the events first. If it returns false, nothing else gets
    // them.
    using OnTouchEventDelegate = std::function<bool(const TouchEvent&)>;
    void RegistTouchEventHook(const Ref<FormBase>& form, OnTouchEventDelegate method);
    void UnregistTouchEventHook(const FormBase* form);

    // ---- Position in screen pixels, and the scale of game pixels in percent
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
    // For screens without a frame: the place of the camera, and the game pixels that must stay free
    // there.
    bool IsBezelless() const;
    Alignment GetSensorHousing() const;
    Padding GetBezellessSafeArea() const;

    // Between these calls the picture is smaller, so that a screen of the game's normal size fits.
    void BeginWindow(Graphics& g);
    void EndWindow();
    bool IsWindowMode() const { return !windows_.empty(); }

    // ---- Called by the surface manager and the canvas
    void OnReceiveTouchEvent(const MotionEvent& event);
    void ClearTouchEvent() { invalidTouchFrames_ = 2; }
    virtual void DoBegin();
    // True: areas below do not get the touch.
    virtual bool DoEvent(const Ref<TouchComponent>& region);
    virtual void DoEnd();
    void OnDraw(Graphics& g);

  private:
    struct TouchPoint {
        Ref<TouchComponent> component;
        float x, y;                  // start of the touch
        float dragBaseX, dragBaseY;  // start of the next step in the grid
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
    MotionEvent last2_;         // the last one before that
    int touchDownComponentId_ = -1;
    bool delayEraseTouchDownComponentId_ = false;
    bool touch_ = false, registTouch_ = false;
    int invalidTouchFrames_ = 0;

    bool pinching_ = false, pinchStart_ = false;
    bool pinched_ = false;  // since the first finger was pressed; then it is no tap
    float pinchDistance_ = 0;
    TouchEvent::Points pinchStartPoint_{}, pinchNowPoint_{};

    int x_ = 0, y_ = 0, width_ = 0, height_ = 0;
    float scaleRatio_ = 100;
    Graphics* graphics_ = nullptr;
    std::vector<Window> windows_;
    std::vector<Hook> hooks_;
};

}  // namespace morvo
