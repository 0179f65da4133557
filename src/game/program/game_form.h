#pragma once
#include <array>
#include <cstdint>
#include <deque>
#include <string>
#include <vector>

#include "base/coordinate.h"
#include "base/point.h"
#include "base/rect.h"
#include "game/common/my_form_base.h"
#include "game/program/town_photo.h"

namespace morvo {
class Offscreen;
}
namespace game {
class World;

// The town. It has the main world, updates it in every frame (game_form.cpp), and shows a part of
// it (game_form_draw.cpp). The player moves this view (game_form_camera.cpp).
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
    bool Moves() override;
    bool Finish() override;
    bool Resume() override;
    bool OnTouchEvent(const morvo::TouchEvent& e) override;
    std::string TypeName() const override;

    void Begin();  // the part of Init that can fail, before the town is visible

    void ChangeState(int state);
    void CaptureMode(bool captureDirectly, const TownPhoto::Options& options);
    void FinishCapture();  // ends the photograph
    bool IsCaptureState() const { return state_ == STATE_CAPTURE || state_ == STATE_CAPTURE_EXE; }
    int GetState() const { return state_; }
    // True in edit modes with a cursor on the map.
    bool IsCursorState() const { return state_ >= STATE_BUILD && state_ <= STATE_DISPATCH; }
    World* GetWorld() const { return world_; }

    // ---- The view. Its size is in pixels of the world, so it gets larger when the player zooms
    // out.
    static constexpr int SCALE_MIN_DRAWING = 45, SCALE_MIN_PERFORMANCE = 85;
    static constexpr int VIEW_X = 0, VIEW_Y = 0;
    static inline int VIEW_W = 240, VIEW_H = 240;
    int OnLand(int pixels) const;  // of the screen
    int GetGameWidth() const override;
    int GetGameHeight() const override;
    int GetViewOffsetX() const { return VIEW_X - camX_; }
    int GetViewOffsetY() const { return VIEW_Y - camY_; }
    int GetScale() const { return scale_; }
    int GetScaleMin() const { return scaleMin_ - zoomOutScale_; }
    int GetScaleMax() const { return 200; }
    std::array<int, 2> GetScaleRange() const { return {GetScaleMin(), GetScaleMax()}; }
    void SetScale(int percent);  // the middle stays where it is
    void SetScaleMin(int percent) { scaleMin_ = percent; }
    void SetZoomOutScale(int percent) { zoomOutScale_ = percent; }
    void SetCameraPosition(int x, int y);  // upper left corner
    void FollowWindow();                   // keeps the middle when the window was resized
    void RememberView();                   // saved, so that the realm opens with this view
    void SetCursor(int x, int y);          // moves the view, too
    void LookAt(Location cell);            // SetCursor for a place of the land
    void PointAt(morvo::Pos point);        // does not move the view
    void KeepTown();                       // the panel stays until the view moves again
    Pos GetMiddle() const;                 // of the view
    morvo::Rect GetClearLand() const;      // the land that no panel or button covers
    static Pos GetCursor();
    bool MoveCursor(bool key = true);
    static void SetTouchEnable(bool on);  // off while a script moves the camera
    void OnTouchCamera(const morvo::TouchEvent& e);

    // The picture of the ground and the buildings is reused until this is called.
    void UpdateStaticRender() { isUpdateStaticRender_ = true; }
    // While the offscreen is disabled, the last picture of the world stays. If it was deleted, it
    // is drawn again with the next picture of the town.
    void EnableOffscreen() { isOffscreenEnabled_ = true; }
    void DisableOffscreen() { isOffscreenEnabled_ = false; }
    void DisposeOffscreen() { offscreen_ = nullptr; }
    void SetBlur(bool on);

    int camX_ = 0, camY_ = 0;
    int cursorHideWait_ = 0;        // updates until it disappears
    bool touchDragCamera_ = false;  // the finger moves the camera …
    bool touchBuildDrag_ = false;   // … or moves the thing to place
    int touchBuildBelow_ = 0;       // … which stands this many pixels below the finger
    bool touchButton_ = false;

  private:
    void EnterWorld();
    void ShowLabels();
    bool ProcessSoftKeys();
    bool UpdateWorld(int frameCount);
    void ProgressTime(int seconds, int frameCount);
    bool ContinueStory();
    void ExecDelayEvent();
    void CheckFpsBoost();
    int NextFrameSkip();
    void PlayBgm();
    void GreetOnReturn();
    static void TakeNotices();
    void MeetNeighbours();
    void AutoSave();
    void TakePhoto();

    bool Coast();
    void SelectTownInView();
    void MoveView(int dx, int dy);
    void CenterCursor();
    void TellCamera();
    void TouchDown(const morvo::TouchEvent& e, morvo::Pos point);
    void TouchUp(morvo::Pos step);
    void TouchClick(morvo::Pos point);
    void TouchDrag(const morvo::TouchEvent& e, morvo::Pos point, morvo::Pos step);
    void Pinch(int change);

    class Picture;
    float StepPart() const;
    morvo::Pos PictureCamera() const;
    bool IsDraggingView() const;
    morvo::Pos ClampCamera(morvo::Pos topLeft) const;
    void InitOffscreen();
    void AddViewTouch(morvo::Graphics& g);
    void DrawContents(morvo::Graphics& g);
    void DrawSky(morvo::Graphics& g);
    bool DynamicRender(morvo::Graphics& g, morvo::Offscreen& offscreen);
    bool StaticRender(morvo::Graphics& g, morvo::Offscreen& offscreen);
    bool KeepsPicture(const morvo::Offscreen& offscreen) const;
    void ListAgain();

    bool hasBegun_ = false;  // Begin has run just before, so Init does nothing
    int state_ = STATE_MAIN;
    World* world_ = nullptr;
    TownPhoto photo_;
    int autoSaveDispTime_ = 0;  // updates for which the saving sign is visible
    int backScroll_ = 0;
    int64_t lastFrame_ = -1;  // the last frame of the program in which it was updated
    bool postIsDue_ = false, hasMetNeighbours_ = false;
    int stores_ = 0;      // of all towns, an hour ago
    morvo::Size window_;  // size in game pixels at the last update

    int64_t nextTime_ = 0;
    int64_t coveredAt_ = 0;  // when another screen was last in front of the town
    int fpsCount_ = 0, fpsAveFocus_ = 0, frameSkipCount_ = 0;
    std::array<int, 5> fpsAve_{};
    std::vector<int> frameSkipList_{1};  // world updates in each frame, repeated

    int scale_ = 0, scaleMin_ = SCALE_MIN_DRAWING, zoomOutScale_ = 0;
    int pinchScaleValue_ = 120;
    int zoomShown_ = 0;  // updates for which developers see the zoom
    morvo::Pos lastMiddle_;
    bool hasMoved_ = true;  // the view, since the panel was about the town in it
    struct Speed {
        float x = 0, z = 0;
    };
    Speed touchCameraSpeed_, touchCameraDecimal_;
    std::deque<morvo::Pos> touchCameraPoint_;  // the last steps of a drag, newest first
    int64_t dragStartTimeMillis_ = 0;
    bool dragged_ = false;
    int cursorPressCnt_ = 0;
    bool buildLock_ = false;        // the finger has not moved far enough for a drag
    morvo::Pos touchDown_, touch_;  // of the finger: at the start, and now
    int64_t stateStart_ = 0;        // ms
    bool touchCursorRevision_ = false;

    // In pictures between two updates the view moves smoothly from the last picture to the current
    // state.
    struct Seen {
        morvo::Pos camera;
        int scale = 0;
    };
    Seen shown_, from_;
    bool anyoneMoves_ = false;

    Ref<morvo::Offscreen> offscreen_;
    bool isUpdateStaticRender_ = true, isOffscreenEnabled_ = true;
    bool isPictureOld_ = false;  // it still shows the last mode
};

}  // namespace game
