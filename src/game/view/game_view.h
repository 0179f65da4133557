#pragma once

#include <array>
#include <functional>
#include <vector>

#include "app/canvas.h"
#include "app/surface_base.h"
#include "game/view/touch_kind.h"
#include "graphics/font.h"

namespace morvo {
class Image;
class JarInflater;
class Seb;
}  // namespace morvo
namespace game {

// The surface that shows the game. There are no widgets. Code that draws something touchable
// registers its touch area in the next line:
//
//     res.DrawSeb(g, x, y, BUY_BUTTON);
//     GameView::AddTouch(g, ID_BUTTON, x, y, 40, 20, VALUE_BUTTON | index);
//
// The top form then gets keys and values, as if the player had used the keypad.
// DrawTouchButton (sprite_drawing.h) does both, and also draws the button pressed.
class GameView final : public SurfaceBase {
  public:
    static GameView& GetInstance();
    static void Load(const JarInflater& archive);  // arrows, plus, minus and marker

    // Null if the form cannot be touched now. The area can be changed until the end of the
    // painting.
    static TouchComponent* AddTouch(int id, int value = 0, const TouchOption& option = {});
    static TouchComponent* AddTouch(Graphics& g, int id, int x, int y, int w, int h, int value = 0,
                                    const TouchOption& option = {});
    static TouchComponent* AddTouch(Graphics& g, int id, int x, int y, const Seb& seb, int frame,
                                    int value = 0, const TouchOption& option = {});
    // For the world, whose picture is enlarged later.
    static void AddTouchDelay(Graphics& g, int id, int x, int y, int w, int h, int value,
                              const TouchOption& option = {});
    // The same for something on the ground. Buttons that hang in front of it get the touch first.
    static void AddTouchBehind(Graphics& g, int id, int x, int y, int w, int h, int value,
                               const TouchOption& option = {});
    static void AddDelayTouches(Graphics& g);
    // A screen takes no touches for so long after it has opened, or after the one above it has
    // closed. A second tap in this time was meant for the screen before.
    static constexpr int kDoubleTap = 8;  // frames
    // The same for a button that the guide's balloon must not cover.
    static void AddWorldButton(Graphics& g, int id, const Rect& area, int value,
                               const TouchOption& option = {});
    static void KeepFromGuide(const Rect& area);     // … for a button in pixels of the screen
    static const std::vector<Rect>& WorldButtons();  // on the screen, in the last picture
    // How far a new button of the world must move up or down so that it does not hide another one.
    static int BesideOthers(const Rect& button);
    // Margins tell how far the touch area goes beyond the picture on each side.
    static TouchComponent* AddButton(Graphics& g, int button, int x, int y, int w, int h,
                                     const TouchOption& option = {}, int anchor = 0);
    static TouchComponent* AddButtonPress(Graphics& g, int button, int x, int y, int w, int h,
                                          const TouchOption& option = {});

    // Touch areas of buttons in a list are cut off where the visible part of the list ends.
    static void BeginList(Graphics& g, int x, int y, int w, int h);
    static void EndList();

    using SurfaceBase::CheckTouch;
    bool CheckTouch(const std::function<bool(const TouchComponent&)>& predicate) const;
    static bool CheckMarker(int id, int value);
    static void ClearMarker();
    static bool CanRegistComponent();  // for the form that is drawn now

    void Draw(Graphics& g) override;
    void OnTouchEvent(const TouchEvent& event) override;
    bool IsGameSurface() const override { return true; }
    void OnKeyDown(int) override { ClearMarker(); }
    bool CanForceRegistTouch(FormBase* form) const override;
    void EndTouchRegist(Graphics& g) override;
    void NextFrame() { loopFrame_++, markComponentFrame_++; }  // in each update
    int GetSideSoftWidth() const;                              // width that a soft key covers

    // ---- Pictures of the view
    enum Texture {
        TEX_LEFT_ARW,
        TEX_RIGHT_ARW,
        TEX_LEFT_ARW_L,
        TEX_RIGHT_ARW_L,
        TEX_MINUS,
        TEX_PLUS,
        TEX_MINUS_L,
        TEX_PLUS_L,
        TEX_MARKER_LEFT,
        TEX_MARKER_CENTER,
        TEX_MARKER_RIGHT,
        TEX_TRACK_BAR,
        TEX_NOTES,
        TEX_TOUCH
    };
    static void DrawImage(Graphics& g, float x, float y, int texture);
    static void DrawScaledImage(Graphics& g, float x, float y, float w, float h, int texture);
    // The position of the thumb of a scroll bar. Empty if everything fits.
    struct Thumb {
        int top, length;
    };
    static std::optional<Thumb> DrawVerticalScroll(Graphics& g, int x, int y, int w, int h,
                                                   int value, int maximum, int largeChange,
                                                   bool touch, int type);

    // ---- Values of the top form
    static int Get(int type);
    static void Set(int value, const TouchComponent* region);
    static void Set(int type, int number, const TouchComponent* region);
    static bool HasTouchValue(int value) { return TouchValueTypeOf(value) != 0; }

  private:
    GameView();
    struct Area {
        int x, y, w, h;
    };
    struct Delayed {
        int id, x, y, w, h, value;
        TouchOption option;
    };
    struct Paint {
        int x, y, w, h;
        float scale;
    };
    TouchComponent* Add(Graphics* g, int id, Area area, int value, TouchOption option);
    void DrawWidget(Graphics& g, int id, Area& area, int value, TouchOption& option);
    void DrawScrollBarWidget(Graphics& g, int id, Area& area, int value, TouchOption& option);
    void DrawDecorations(Graphics& g, const Area& area, const Area& glowing, int id, int value,
                         const TouchOption& option);
    void ShareSpace(TouchComponent& region);
    void ExtendListEdges();
    void DrawMarkers(Graphics& g);

    bool Marks(const TouchComponent& region);
    void OnTouchPage(const TouchEvent& e);
    void OnTouchSelect(const TouchEvent& e, bool marks);
    void OnTouchListRepeat(const TouchEvent& e);
    void OnTouchKey(const TouchEvent& e);
    void OnTouchArrowPress(const TouchEvent& e);
    void OnTouchPlusMinus(const TouchEvent& e);
    void OnTouchButton(const TouchEvent& e);
    void OnTouchVScrollBar(const TouchEvent& e);
    void OnTouchVScrollButton(const TouchEvent& e);
    void OnTouchUnMarker(const TouchEvent& e);
    void AddEffect(const TouchEvent& e, int texture, float speed = 0);
    void AddButtonEffect(const TouchComponent& region);

    std::optional<int64_t> markComponentKey_;
    int markComponentFrame_ = 0;
    bool addScrollMargin_ = false;
    std::optional<Area> list_;
    int loopFrame_ = 0;
    std::vector<Delayed> delayTouches_;
    std::vector<Rect> worldButtons_, newWorldButtons_;
    std::vector<Paint> markers_;
    Font font_;
};

}  // namespace game
