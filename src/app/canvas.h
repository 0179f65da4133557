#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "app/keypad.h"
#include "app/touch.h"
#include "host/input.h"

namespace morvo {

class Graphics;
class SurfaceManagerBase;

// The screen and its input. Pictures are painted between BeginPaint and EndPaint; fingers, mouse
// and keys are read here and passed to the surfaces and the keypad.
class Canvas {
  public:
    using SoftLabel = std::optional<std::string>;  // null: this key does not exist

    static Canvas& GetInstance();

    SurfaceManagerBase* GetSurfaceManager() const { return surfaceManager_.get(); }
    void SetSurfaceManager(std::unique_ptr<SurfaceManagerBase> manager);

    // ---- Painting
    Graphics* BeginPaint();  // null if a picture is being painted already
    void EndPaint();
    void SetBackColor(int32_t argb);
    int32_t GetBackColor() const { return background_; }
    int GetWidth() const;  // pixels of the screen
    int GetHeight() const;
    void SetAspectRatio(int width, int height);  // to take pictures for other screens
    void SetAspectRatio() { aspectRatio_.reset(); }

    // ---- The labels of the four soft keys. New ones are shown at the end of the update.
    void SetSoftLabel(SoftLabel left, SoftLabel right, SoftLabel soft3, SoftLabel soft4);
    void SetSoftLabel(int key, SoftLabel label);  // at once
    void UpdateSoftLabel() { showSoftLabel_ = softLabel_; }
    const SoftLabel& GetSoftLabel(int key) const { return showSoftLabel_.at(key); }
    // The back key presses the soft key with this label.
    void RegistBackSoftLabel(const std::string& label);
    void RegistMenuSoftLabel(const std::string& label);

    // ---- Keys
    void DecideKeyState();  // once per update
    void ClearKeyBuffer();  // also forgets the fingers that are down
    int GetKeyState() const { return keypad_.GetKeyState(); }
    bool CheckKeyState(int key) const { return keypad_.CheckKeyState(key); }
    bool CheckKeyPulse(int key) { return keypad_.CheckKeyPulse(key); }
    bool GetKeyPulse(int key) { return keypad_.GetKeyPulse(key); }
    bool CheckKeyRepeat(int key) const { return CheckKeyRepeat(key, keyRepeatInterval_); }
    bool CheckKeyRepeat(int key, int interval) const {
        return keypad_.CheckKeyRepeat(key, interval);
    }
    bool CheckKeyDouble(int key) const { return CheckKeyDouble(key, keyDoubleInterval_); }
    bool CheckKeyDouble(int key, int interval) const {
        return keypad_.CheckKeyDouble(key, interval);
    }
    void SetKeyRepeatInterval(int updates) { keyRepeatInterval_ = updates; }
    void SetKeyDoubleInterval(int updates) { keyDoubleInterval_ = updates; }
    void SetDisableKeyBits(int keys) { disableKeyBits_ = keys; }
    void KeyDown(int key, bool pulse = true);  // for the pads on the screen
    void KeyUp(int key);
    void KeyClick(int key);
    void KeyClickImmediate(int key);

    // ---- Fingers
    void OnInputUpdate();  // to be called when one touched, moved or was lifted

    // ---- Leaving the game
    static bool OpenBrowser(const std::string& url);
    static int64_t GetLastOpenBrowserFrame() { return lastOpenBrowserFrame_; }
    static void Vibrator(int64_t ms);

  private:
    Canvas();
    void OnKeyDown(Key key);
    void OnKeyUp(Key key);
    void Send(const MotionEvent& event);
    void UpdateMouse();
    void UpdateWheel(float x, float y, float wheel);

    std::unique_ptr<SurfaceManagerBase> surfaceManager_;
    std::unique_ptr<Graphics> graphics_;
    bool painting_ = false;
    int32_t background_ = int32_t(0xFF000000);
    std::optional<float> aspectRatio_;
    std::array<SoftLabel, 4> softLabel_{"", ""}, showSoftLabel_{"", ""};
    std::vector<std::string> backSoftLabels_, menuSoftLabels_;

    Keypad keypad_;
    int keyRepeatInterval_ = 10, keyDoubleInterval_ = 4, disableKeyBits_ = 0;
    uint64_t heldGroups_ = 0;

    bool invalidTouch_ = false;       // until all fingers have left
    std::optional<int> firstFinger_;  // the one that touches things
    MotionEvent mouse_;               // action DOWN or MOVE while the button is held
    MotionEvent wheelPinch_;
    int64_t wheelTime_ = 0;
    static inline int64_t lastOpenBrowserFrame_ = -1;
};

}  // namespace morvo
