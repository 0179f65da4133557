#pragma once

#include <array>
#include <optional>
#include <vector>

#include "host/input.h"

namespace morvo {

class Graphics;

// The mode of a game controller: its stick moves the selection, or a cursor on the screen. A host
// with a controller sets the pointers. Without one the stick stays in the middle.
class ControllerModes {
  public:
    enum {
        CONTROLLER_TYPE_JOYSTICK,
        CONTROLLER_TYPE_REMOTECONTROLLER,
        CONTROLLER_TYPE_SCREENCURSOR,
        CONTROLLER_TYPE_MAX
    };
    static constexpr const char* CONTROLLER_TYPE_NAMES[] = {"JoyStick", "RemoteController",
                                                            "ScreenCusror"};
    enum {
        JOYSTICK_INDEX_A,
        JOYSTICK_INDEX_B,
        JOYSTICK_INDEX_X,
        JOYSTICK_INDEX_Y,
        JOYSTICK_INDEX_StickL,
        JOYSTICK_INDEX_StickR,
        JOYSTICK_INDEX_L,
        JOYSTICK_INDEX_R,
        JOYSTICK_INDEX_ZL,
        JOYSTICK_INDEX_ZR,
        JOYSTICK_INDEX_Plus,
        JOYSTICK_INDEX_Minus,
        JOYSTICK_INDEX_Left,
        JOYSTICK_INDEX_Up,
        JOYSTICK_INDEX_Right,
        JOYSTICK_INDEX_Down,
        JOYSTICK_INDEX_StickLLeft,
        JOYSTICK_INDEX_StickLUp,
        JOYSTICK_INDEX_StickLRight,
        JOYSTICK_INDEX_StickLDown,
        JOYSTICK_INDEX_StickRLeft,
        JOYSTICK_INDEX_StickRUp,
        JOYSTICK_INDEX_StickRRight,
        JOYSTICK_INDEX_StickRDown,
        JOYSTICK_INDEX_LeftSL,
        JOYSTICK_INDEX_LeftSR,
        JOYSTICK_INDEX_RightSL,
        JOYSTICK_INDEX_RightSR,
        JOYSTICK_INDEX_MAX
    };
    static constexpr int SIDE_LIMIT = 8;  // between the cursor and the edge of the screen

    void ChangeControllerType();  // changes to the next mode
    int GetControllerType() const { return type_; }
    bool IsJoystick() const { return type_ == CONTROLLER_TYPE_JOYSTICK; }
    bool IsRemocon() const { return type_ == CONTROLLER_TYPE_REMOTECONTROLLER; }
    bool IsScreenCursor() const { return type_ == CONTROLLER_TYPE_SCREENCURSOR; }
    bool IsPointingMode() const { return !IsJoystick(); }

    struct Stick {
        float x = 0, y = 0, strength = 0;
    };
    void InitJoystick();
    void SetJoystickAsobi(float strength) { deadZone_ = strength; }  // weaker movements are ignored
    void SetJoystickPointer(Stick stick) { stick_ = stick; }
    std::optional<Stick> GetJoystickPointer() const;  // empty while it is in the middle
    static Key GetJoystick2Keycode(int index);        // the key for a button

    // Marks on the screen that show the button for a function.
    struct ButtonDraw {
        int button, registerID;
        bool disp;
        int x, y, life;
    };
    void SetJoystickButtonDraw(int button, int x, int y, int registerID);
    void ResetJoystickButtonDraw();  // hides them until they are set again
    void RaiseJoystickButtonDraw();
    const std::vector<ButtonDraw>& GetJoystickButtonDraw() const { return buttons_; }

    using Place = std::array<float, 2>;
    void InitScreenCursor();
    void SetScreenPointer(float x, float y);
    void SetScreenCursor(float x, float y);  // stays inside the screen
    void JumpScreenCursor(float x, float y);
    std::optional<Place> GetScreenCursor() const;  // empty if the stick moves the selection
    void DrawScreenCursor(Graphics& g);            // for one more frame

  private:
    int type_ = CONTROLLER_TYPE_JOYSTICK;
    float deadZone_ = 0.1f;
    Stick stick_;
    std::vector<ButtonDraw> buttons_;
    Place pointer_{}, cursor_{};
    int resumptionFrame_ = 0, drawFrame_ = 0;
};

}  // namespace morvo
