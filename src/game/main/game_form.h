#pragma once
#include <array>
#include <cstdint>
#include <deque>
#include <string>

#include "game/main/my_form_base.h"

namespace morvo {
class Offscreen;
}
namespace game {
class World;

// The town: holds the main world, runs it every frame and shows a part of it.
class GameForm final : public MyFormBase {
  public:
    enum State {
        STATE_MAIN = 0,
        STATE_BUILD,
        STATE_BUILD_ROAD,
        STATE_DESTRUCT,
        STATE_REPLACE,
        STATE_LAND_PLACE,
        STATE_DISPATCH,
        STATE_CAPTURE,
        STATE_CAPTURE_EXE,
        STATE_CAMERA_SCROLL,
        STATE_END,
    };

    GameForm();
    ~GameForm() override;

    bool Init() override;
    bool Update() override;
    void Draw(morvo::Graphics& g) override;
    bool Finish() override;
    int GetTouchValue(int type, int index) override;
    void SetTouchValue(int type, int value) override;
    bool OnTouchEvent(const morvo::TouchEvent& e) override;
    std::string ToString() const override;

    void ChangeState(int state);
    int GetState() const { return state_; }
    World* GetWorld() const { return world_; }

    // Off while the camera is led by a script.
    static void SetTouchEnable(bool on);

    // The view. Its size is in world pixels, so it grows as the player zooms out.
    static constexpr int VIEW_X = 0, VIEW_Y = 0;
    static int VIEW_W, VIEW_H;
    int GetGameWidth() const override;
    int GetGameHeight() const override;
    int GetViewOffsetX() const { return VIEW_X - camX_; }
    int GetViewOffsetY() const { return VIEW_Y - camY_; }
    int GetScaleMin() const { return scaleMin_ - zoomOutScale_; }
    int GetScaleMax() const { return 200; }
    int GetScale() const { return scale_; }
    void SetScale(int percent);
    void SetScaleMin(int percent) { scaleMin_ = percent; }
    void SetZoomOutScale(int percent) { zoomOutScale_ = percent; }
    void SetCameraPosition(int x, int y);  // top left of the view
    void SetCursor(int x, int y);
    bool MoveCursor(bool key = true);
    void OnTouchCamera(const morvo::TouchEvent& e);

    // Ground and buildings are kept as a picture until somebody asks for a new one.
    void UpdateStaticRender() { isUpdateStaticRender_ = true; }
    void EnableOffscreen(bool on);
    void SetBlur(bool on);

    int camX_ = 0, camY_ = 0;
    int cursorHideWait_ = 0;        // updates until the cursor disappears
    bool touchDragCamera_ = false;  // the finger moves the camera …
    bool touchBuildDrag_ = false;   // … or what is being placed; the placing systems decide
    bool touchButton_ = false;
    int autoSaveDispTime_ = 0;

  private:
    struct Offscreens;
    bool IsCursorState() const { return state_ >= STATE_BUILD && state_ <= STATE_DISPATCH; }
    bool UpdateWorld(int frameCount);
    void ProgressTime(int seconds, int frameCount);
    void ExecDelayEvent();
    void CheckFpsBoost();
    int GetFpsSkipNum();
    void PlayBgm();
    void ActiveForm();
    bool FirstServerConnect();
    bool ProcessSoftKeys(bool& pushed);
    void AutoSave();

    void InitOffscreen();
    void DrawContents(morvo::Graphics& g);
    bool DynamicRender(morvo::Graphics& g, morvo::Offscreen& offscreen);
    bool StaticRender(morvo::Graphics& g, morvo::Offscreen& offscreen);

    int state_ = 0;
    World* world_ = nullptr;
    int loopCounter_ = 0;
    int backScroll_ = 0;
    bool oldActive_ = false;
    int oldWidth_ = 0;
    bool isUpdateStaticRender_ = true;

    int scale_ = 0, scaleMin_ = 45, zoomOutScale_ = 0;
    int pinchScaleValue_ = 120, pinchScaleFrame_ = 40;
    bool isPinch_ = false;

    int cursorPressCnt_ = 0;
    struct Speed {
        float x = 0, z = 0;
    };
    Speed touchCameraSpeed_, touchCameraDecimal_;
    std::deque<std::array<int, 2>> touchCameraPoint_;  // the last steps of a drag, newest first
    bool dragged_ = false;
    int64_t dragStartTimeMillis_ = 0;
    bool isBuildTrack_ = false, buildLock_ = false;
    int buildDownX_ = 0, buildDownY_ = 0;
    bool touchCursorRevision_ = false;

    int64_t nextTime_ = 0;
    int fpsCount_ = 0, skipFps_ = 0, fpsAveFocus_ = 0, frameSkipCount_ = 0;
    std::array<int, 5> fpsAve_{};
    std::vector<int> frameSkipList_{1};  // updates of the world in each frame, in turn
};

}  // namespace game
