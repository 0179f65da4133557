#pragma once

#include <array>
#include <concepts>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "app/controller_modes.h"
#include "app/keypad.h"
#include "app/touch.h"
#include "host/input.h"

namespace morvo {

class AdMobView;
class Graphics;
class SurfaceManagerBase;

// The screen and its input. Pictures are painted between BeginPaint and EndPaint. Fingers, mouse
// and keys are read here and passed to the surfaces and the keypad.
class Canvas : public ControllerModes {
  public:
    using SoftLabel = std::optional<std::string>;  // null: this key does not exist

    static Canvas& GetInstance();

    SurfaceManagerBase* GetSurfaceManager() const { return surfaceManager_.get(); }
    void SetSurfaceManager(std::unique_ptr<SurfaceManagerBase> manager);

    // ---- Painting
    Graphics* BeginPaint();  // null if a picture is already being painted
    void EndPaint();
    Graphics* GetGraphicsInstance() const { return painting_ ? graphics_.get() : nullptr; }
    void SetBackColor(int32_t argb);
    void SetBackground(int32_t argb) { SetBackColor(argb); }
    int32_t GetBackColor() const { return background_; }
    int GetWidth() const;  // in screen pixels
    int GetHeight() const;
    void SetAspectRatio(int width, int height);  // for pictures with the size of other screens
    void SetAspectRatio() { aspectRatio_.reset(); }
    static bool IsFullscreen();
    static void Fullscreen(bool enable);  // not during screen captures
    static int GetStatusBarHeight();
    static int GetStatusBarPosition();
    // For developers: shows the size of the screen and the state of the controller.
    void DrawDebugInfo(Graphics& g) const;
    static void DrawStringBG(Graphics& g, const std::string& text, int x, int y, int fontSize,
                             int32_t textColor, int32_t bgColor, int anchor);

    // ---- The labels of the four soft keys. New labels are shown at the end of the update.
    enum { SOFT_KEY_1, SOFT_KEY_2, SOFT_KEY_3, SOFT_KEY_4 };
    void SetSoftLabel(SoftLabel left, SoftLabel right, SoftLabel soft3, SoftLabel soft4);
    void SetSoftLabel(int key, SoftLabel label);  // immediately
    void UpdateSoftLabel() { showSoftLabel_ = softLabel_; }
    const SoftLabel& GetSoftLabel(int key) const { return showSoftLabel_.at(key); }
    const SoftLabel& GetSoftLabelL() const { return GetSoftLabel(0); }
    const SoftLabel& GetSoftLabelR() const { return GetSoftLabel(1); }
    // The back key presses the soft key with this label.
    void RegistBackSoftLabel(const std::string& label);
    void RegistMenuSoftLabel(const std::string& label);
    void UnregistBackSoftLabel(const std::string& label);
    void UnregistMenuSoftLabel(const std::string& label);

    // ---- Keys
    void DecideKeyState();  // once per update
    void ClearKeyBuffer();  // also ignores fingers that are down
    // The keypad for the functions below. While a component is updated, it is that of the
    // component.
    Keypad& CurrentKeypad() { return currentKeypad_ ? *currentKeypad_ : keypad_; }
    const Keypad& CurrentKeypad() const { return currentKeypad_ ? *currentKeypad_ : keypad_; }
    void SetCurrentKeypad(Keypad* keypad) { currentKeypad_ = keypad; }  // null: that of the screen
    int GetKeyState() const { return CurrentKeypad().GetKeyState(); }
    int GetKeypadState() const { return CurrentKeypad().GetKeypadState(); }
    bool CheckKeyState(int key) const { return CurrentKeypad().CheckKeyState(key); }
    bool CheckKeyPulse(int key) { return CurrentKeypad().CheckKeyPulse(key); }
    bool GetKeyPulse(int key) { return CurrentKeypad().GetKeyPulse(key); }
    bool CheckKeyRepeat(int key) const { return CheckKeyRepeat(key, keyRepeatInterval_); }
    bool CheckKeyRepeat(int key, int interval) const {
        return CurrentKeypad().CheckKeyRepeat(key, interval);
    }
    bool CheckKeyDouble(int key) const { return CheckKeyDouble(key, keyDoubleInterval_); }
    bool CheckKeyDouble(int key, int interval) const {
        return CurrentKeypad().CheckKeyDouble(key, interval);
    }
    void SetKeyRepeatInterval(int updates) { keyRepeatInterval_ = updates; }
    void SetKeyDoubleInterval(int updates) { keyDoubleInterval_ = updates; }
    int GetKeyRepeatInterval() const { return keyRepeatInterval_; }
    int GetKeyDoubleInterval() const { return keyDoubleInterval_; }
    void SetDisableKeyBits(int keys) { disableKeyBits_ = keys; }
    static int GetKeyID(Key key);              // returns a KeyId; −1: there is none for this key
    void KeyDown(int key, bool pulse = true);  // for the pads on the screen
    void KeyUp(int key);
    void KeyClick(int key);
    void KeyClickImmediate(int key);

    // ---- Fingers
    void OnInputUpdate();  // call it when a finger was pressed, moved or released
    // Sends an action to all surfaces. For code with a pointer of its own. Always returns true.
    bool OnTouchEvent(const MotionEvent& event);

    // ---- Leaving the game
    static bool OpenBrowser(const std::string& url);
    static int64_t GetLastOpenBrowserFrame() { return lastOpenBrowserFrame_; }
    static void Vibrator(std::same_as<bool> auto flag) {
        if (flag) Vibrator(int64_t(100));
    }
    static void Vibrator(int64_t ms);
    static void Vibrator(const std::vector<int64_t>& pattern);  // pause, vibration, pause … in ms
    // Creates or removes the strip for advertisements, according to Config::ADMOB_ENABLE. Returns
    // whether something has to change; this happens a moment later.
    bool UpdateAdMobView();
    AdMobView* GetAdMobView() const { return admobView_.get(); }
    // Asks for a text with several lines and waits for it.
    static std::string ImeOnBlock(const std::string& text, int displayMode, int inputMode);
    // Returns the page of another phone's store for the game with this package name. Empty: there
    // is none. The library that knows our other games sets this function.
    static inline std::function<std::string(const std::string& package)> findStorePage;

  private:
    Canvas();
    ~Canvas();
    std::vector<Keypad*> Receivers();   // these get keys that are pressed now
    std::vector<Keypad*> AllKeypads();  // … and that are released
    void OnKeyDown(Key key);
    void OnKeyUp(Key key);
    void UpdateMouse();
    void UpdateWheel(float x, float y, float wheel);
    void EndWheelPinch();

    std::unique_ptr<SurfaceManagerBase> surfaceManager_;
    std::unique_ptr<Graphics> graphics_;
    bool painting_ = false;
    int32_t background_ = int32_t(0xFF000000);
    std::optional<float> aspectRatio_;
    std::array<SoftLabel, 4> softLabel_{"", ""}, showSoftLabel_{"", ""};
    std::vector<std::string> backSoftLabels_, menuSoftLabels_;

    Keypad keypad_;
    Keypad* currentKeypad_ = nullptr;
    int keyRepeatInterval_ = 10, keyDoubleInterval_ = 4, disableKeyBits_ = 0;
    uint64_t heldGroups_ = 0;

    bool invalidTouch_ = false;       // until all fingers are up
    std::optional<int> firstFinger_;  // only this one touches things
    MotionEvent mouse_;               // action DOWN or MOVE while the button is held
    MotionEvent wheelPinch_;
    int64_t wheelTime_ = 0;
    std::unique_ptr<AdMobView> admobView_;
    bool updateAdMobViewRun_ = false;
    static inline int64_t lastOpenBrowserFrame_ = -1;
};

}  // namespace morvo
