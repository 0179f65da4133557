/*
 * Paints the screen and turns raw input from the host into key presses and touch events. Once per
 * update, DecideKeyState compares the keys held now with those held before, reports the changes
 * through OnKeyDown and OnKeyUp, and then reads the mouse. Fingers arrive separately through
 * OnInputUpdate. Fingers, mouse button and wheel all become a MotionEvent that OnTouchEvent hands
 * to the surfaces, so a surface handles them in the same way. The two input paths share
 * invalidTouch_: OnInputUpdate and ClearKeyBuffer set it to ignore the fingers that are down, and
 * DecideKeyState clears it when none is left. The rest opens links, vibrates, and manages the
 * strip for advertisements.
 */
#include "app/canvas.h"

#include <algorithm>
#include <cctype>

#include "app/adverts.h"
#include "app/application.h"
#include "app/dialog.h"
#include "app/form_manager_base.h"
#include "app/measuring_tool.h"
#include "app/surface_manager_base.h"
#include "base/clock.h"
#include "base/config.h"
#include "base/list_util.h"
#include "base/log.h"
#include "base/numbers.h"
#include "base/text.h"
#include "graphics/graphics.h"
#include "host/host.h"
#include "host/morvo_plugin.h"
#include "language/language.h"

namespace morvo {

Canvas& Canvas::GetInstance() {
    // Never destroyed, because worker threads may use it until the program ends.
    static Canvas& canvas = *new Canvas;
    return canvas;
}

// These labels go through the same lists as later ones, so a game can remove them again with the
// Unregist methods.
Canvas::Canvas() {
    for (const char* label : {"戻る", "Back", "中止", "Cancel"}) RegistBackSoftLabel(label);
    for (const char* label : {"メニュー", "ﾒﾆｭｰ", "Menu"}) RegistMenuSoftLabel(label);
}

// Defined here because the header only declares Graphics, AdMobView and SurfaceManagerBase, and a
// unique_ptr needs the complete type to delete its object.
Canvas::~Canvas() = default;

// Takes ownership and destroys the previous manager, so pointers from an earlier GetSurfaceManager
// become invalid.
void Canvas::SetSurfaceManager(std::unique_ptr<SurfaceManagerBase> manager) {
    surfaceManager_ = std::move(manager);
}

// ---- Painting

Graphics* Canvas::BeginPaint() {
    // A second BeginPaint before EndPaint gets null and leaves the running picture untouched. Its
    // caller must not call EndPaint, which would end the outer picture.
    if (painting_) return nullptr;
    painting_ = true;
    if (!graphics_) graphics_ = std::make_unique<Graphics>();
    graphics_->BeginPaint(GetWidth(), GetHeight());
    // Each picture starts with a default Font, whatever the last one had set.
    graphics_->SetFont(Font());
    return graphics_.get();
}

// Call this after a BeginPaint that did not return null; graphics_ does not exist before the first
// one.
void Canvas::EndPaint() {
    graphics_->EndPaint();
    painting_ = false;
}

void Canvas::SetBackColor(int32_t argb) {
    background_ = argb;
    Graphics::SetBackground(argb);
}

int Canvas::GetWidth() const { return Host::Get().AppSize().width; }

// With an aspect ratio the height follows from the width alone. After SetAspectRatio(480, 800) the
// ratio is about 166.67, so a width of 720 gives 1200. The added 0.01 makes up for a float product
// that ends just below the whole number.
int Canvas::GetHeight() const {
    if (!aspectRatio_) return Host::Get().AppSize().height;
    return ToInt(float(GetWidth()) * *aspectRatio_ / 100 + 0.01f);
}

// Keeps the height as a percentage of the width. The width must not be 0.
void Canvas::SetAspectRatio(int width, int height) {
    aspectRatio_ = float(height) * 100 / float(width);
}

bool Canvas::IsFullscreen() { return MorvoPlugin::IsFullscreen(); }
// During a capture the request is dropped, not postponed, so the caller has to repeat it
// afterwards.
void Canvas::Fullscreen(bool enable) {
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    if (!forms || !forms->IsCapturing()) MorvoPlugin::Fullscreen(enable);
}
int Canvas::GetStatusBarHeight() { return MorvoPlugin::GetStatusBarHeight(); }
int Canvas::GetStatusBarPosition() { return MorvoPlugin::GetStatusBarPosition(); }

// FillRect needs the left edge, so it is worked out here for right-aligned text: x = 712 and a
// width of 200 give 512. The width is measured with the current font, and fontSize only sets the
// height of the box. Set the matching font first, as DrawDebugInfo does.
void Canvas::DrawStringBG(Graphics& g, const std::string& text, int x, int y, int fontSize,
                          int32_t textColor, int32_t bgColor, int anchor) {
    int width = g.StringWidth(text), left = anchor & Graphics::ANCHOR_RIGHT ? x - width : x;
    g.FillRect(left, y + 1, width, fontSize, bgColor);
    g.DrawString(text, float(x), float(y), anchor, textColor);
}

void Canvas::DrawDebugInfo(Graphics& g) const {
    if (!Config::DEBUG) return;
    constexpr int kSize = 36;
    constexpr int32_t kShade = int32_t(0x80000000);
    // The destructor takes the pushed font off again on every way out of the function, including
    // an exception while a line is formatted or drawn.
    struct FontOfOthers {
        Graphics& g;
        ~FontOfOthers() { g.PopFont(); }
    } after{g};
    g.PushFont(kSize);
    Size screen = Host::Get().ScreenSize();
    int x = GetWidth() - 8, y = 112;
    for (const std::string& line : {fmt::format("Screen({},{})", screen.width, screen.height),
                                    std::string(CONTROLLER_TYPE_NAMES[GetControllerType()])}) {
        DrawStringBG(g, line, x, y, kSize, Graphics::WHITE, kShade, Graphics::ANCHOR_RIGHT);
        y += kSize + 2;
    }
}

// Changes only the pending labels. GetSoftLabel and the back key go on using the old ones until
// UpdateSoftLabel copies them.
void Canvas::SetSoftLabel(SoftLabel left, SoftLabel right, SoftLabel soft3, SoftLabel soft4) {
    softLabel_ = {std::move(left), std::move(right), std::move(soft3), std::move(soft4)};
}

// Showing the label copies all four, so labels still pending from the other SetSoftLabel appear as
// well. A key outside 0 to 3 throws std::out_of_range.
void Canvas::SetSoftLabel(int key, SoftLabel label) {
    softLabel_.at(key) = std::move(label);
    UpdateSoftLabel();
}

// ---- Keys

namespace {

// KeyDown, KeyUp and the click methods take bit masks, where −1 would mean all 32 keys at once.
// They test for this value first and do nothing.
constexpr int NONE = -1;  // no key at all
// Values for KeyGroup::bit. Being negative, they have no place in a key mask, so OnKeyDown and
// OnKeyUp send no key bit for them. BACK_KEY may equal NONE because one is a bit number and the
// other a mask.
constexpr int BACK_KEY = -1, MENU_KEY = -2, TRANSLATE_KEY = -3, HOME_KEY = -4;

// Keys with the same function.
struct KeyGroup {
    int bit;  // one of Keys, or one of the above
    // The first key stands for the whole group: it is passed to OnKeyDown, and GroupOf searches
    // for it. Places left open are skipped as Key::None.
    std::array<Key, 4> keys;
};
// The position in this table is the group's bit in heldGroups_, so there is room for 64 groups.
// The first key must differ between groups. Escape, Backspace and M must stay first in theirs,
// because OnKeyDown compares with them.
constexpr KeyGroup KEY_GROUPS[] = {
    {0, {Key::Keypad0, Key::Digit0}},
    {1, {Key::Keypad1, Key::Digit1}},
    {2, {Key::Keypad2, Key::Digit2}},
    {3, {Key::Keypad3, Key::Digit3}},
    {4, {Key::Keypad4, Key::Digit4, Key::LeftControl, Key::RightControl}},
    {5, {Key::Keypad5, Key::Digit5}},
    {6, {Key::Keypad6, Key::Digit6}},
    {7, {Key::Keypad7, Key::Digit7}},
    {8, {Key::Keypad8, Key::Digit8}},
    {9, {Key::Keypad9, Key::Digit9}},
    {10, {Key::Asterisk, Key::KeypadMultiply}},
    {11, {Key::Hash, Key::KeypadDivide}},
    {17, {Key::Up, Key::W}},
    {18, {Key::Right, Key::D}},
    {19, {Key::Down, Key::S}},
    {16, {Key::Left, Key::A}},
    {20, {Key::KeypadEnter, Key::Space, Key::Z, Key::Return}},
    {BACK_KEY, {Key::Escape}},
    {HOME_KEY, {Key::Home}},  // only for surfaces
    {31, {Key::Backspace}},
    {MENU_KEY, {Key::M}},
    {23, {Key::F11}},
    {24, {Key::F12}},
    {TRANSLATE_KEY, {Key::Q}},
    {21, {Key::LeftShift}},
    {22, {Key::RightShift}},
};
// In the other layout the shift keys are soft keys, and the control keys have no function.
bool IsInLayout(Key key) {
    bool isShift = key == Key::LeftShift || key == Key::RightShift;
    bool isControl = key == Key::LeftControl || key == Key::RightControl;
    // The layouts differ only in these two pairs; any other key passes in both.
    return Config::KeypadMode == Config::KEYPAD_STANDARD ? !isShift : !isControl;
}
constexpr bool IsDeveloperKey(Key key) {
    return key == Key::LeftControl || key == Key::RightControl || key == Key::Q;
}

// Stored in lower case because OnKeyDown compares with the shown label in lower case. "Back" and
// "BACK" therefore make one entry, and a single Unregist removes it.
void Regist(std::vector<std::string>& labels, const std::string& label) {
    std::string lower = ToLower(label);
    if (!Contains(labels, lower)) labels.push_back(std::move(lower));
}

}  // namespace

void Canvas::RegistBackSoftLabel(const std::string& label) { Regist(backSoftLabels_, label); }
void Canvas::RegistMenuSoftLabel(const std::string& label) { Regist(menuSoftLabels_, label); }
void Canvas::UnregistBackSoftLabel(const std::string& label) {
    std::erase(backSoftLabels_, ToLower(label));
}
void Canvas::UnregistMenuSoftLabel(const std::string& label) {
    std::erase(menuSoftLabels_, ToLower(label));
}

// Returns a bit number, not the mask that KeyDown takes: Return gives 20, and its mask is 1 << 20.
// The special groups are raised to −1 by std::max, so Q with its −3 counts as having no number.
int Canvas::GetKeyID(Key key) {
    // Some keys only press the first key of their group and have no number of their own.
    bool isControl = key == Key::LeftControl || key == Key::RightControl;
    if ((key >= Key::Digit0 && key <= Key::Digit9) || key == Key::W || key == Key::A ||
        key == Key::S || key == Key::D || (isControl && !IsInLayout(key)))
        return -1;
    for (const KeyGroup& group : KEY_GROUPS)
        if (key != Key::None && std::ranges::count(group.keys, key) > 0)
            return std::max(group.bit, -1);
    return -1;
}

// Unlike Receivers, this leaves out nothing. A component may have been hidden, disabled or covered
// by a modal one since the key went down, and without the release its keypad would keep the key
// pressed.
std::vector<Keypad*> Canvas::AllKeypads() {
    std::vector<Keypad*> all = {&keypad_};
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    for (int i = 0; forms && i < forms->GetFormsNum(); i++)
        for (const Ref<UIComponent>& component : forms->GetForm(i)->GetComponents())
            all.push_back(&component->Keypad);
    return all;
}

// If there are modal components, only the highest one gets the keys.
std::vector<Keypad*> Canvas::Receivers() {
    using Modes = UIComponent::KeyInputModes;
    // Lifts floating components above the layers of the forms: a floating one on layer 3 counts as
    // 1003 and beats an ordinary one on layer 999.
    constexpr int kAboveForms = 1000;
    std::vector<Keypad*> all = {&keypad_};
    Keypad* modal = nullptr;
    int highest = 0;
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    for (int i = 0; forms && i < forms->GetFormsNum(); i++)
        for (const Ref<UIComponent>& component : forms->GetForm(i)->GetComponents()) {
            UIComponent& c = *component;
            // A hidden or disabled component gets no keys and, even if it is modal, does not keep
            // them from others.
            if (!c.GetVisible() || !c.Enable || c.KeyInputMode == Modes::Disable) continue;
            all.push_back(&c.Keypad);
            bool floats = c.DisplayMode == UIComponent::DisplayModes::Float;
            int layer = c.Layer + (floats ? kAboveForms : 0);
            // Only a lower layer is skipped, so of two modal components on the same layer the
            // later one wins.
            if (c.KeyInputMode != Modes::Modal || layer < highest) continue;
            modal = &c.Keypad;
            highest = layer;
        }
    // A modal component also shuts out the keypad of the screen itself.
    return modal ? std::vector{modal} : all;
}

void Canvas::DecideKeyState() {
    if (!IApplication::CheckUiThread())
        return IApplication::RunOnUiThread([this] { DecideKeyState(); }, true);
    Host& host = Host::Get();
    // This has to happen here because OnInputUpdate returns at once when there are no touches.
    if (host.Touches().empty()) invalidTouch_ = false;
    for (size_t i = 0; i < std::size(KEY_GROUPS); i++) {
        const KeyGroup& group = KEY_GROUPS[i];
        // The group is held as long as one of its keys is. With Up down, pressing W as well causes
        // no second press, and the release comes when both are up.
        bool held = std::ranges::any_of(group.keys, [&](Key key) {
            return key != Key::None && IsInLayout(key) && (Config::DEBUG || !IsDeveloperKey(key)) &&
                   host.IsKeyHeld(key);
        });
        // The bit is the index in the table, not the key's own number: the group of Up and W is
        // number 17 for the keypads but uses bit 12 here.
        uint64_t bit = uint64_t(1) << i;
        if (held == bool(heldGroups_ & bit)) continue;
        heldGroups_ ^= bit;
        if (held)
            OnKeyDown(group.keys[0]);
        else
            OnKeyUp(group.keys[0]);
    }
    UpdateMouse();
    // Comes last, after the keys and the mouse have sent their presses for this update.
    CurrentKeypad().DecideKeyState();
}

// The result of the search is not checked, so pass the first key of a group, as DecideKeyState
// does.
static const KeyGroup& GroupOf(Key key) {
    return *std::ranges::find_if(KEY_GROUPS,
                                 [&](const KeyGroup& group) { return group.keys[0] == key; });
}

void Canvas::OnKeyDown(Key key) {
    // Surfaces get the key itself before anything is filtered, even for groups without a bit and
    // for disabled keys.
    if (surfaceManager_) surfaceManager_->OnKeyDown(key, KeyEvent(KeyEvent::ACTION_DOWN, key));
    int bit = GroupOf(key).bit;
    if (bit == TRANSLATE_KEY) Language::SetTranslateEnable(!Language::GetTranslateEnable());
    // Disabling a bit stops the key masks but not the back and menu functions below.
    if (bit >= 0 && !(disableKeyBits_ >> bit & 1)) {
        // Shifted as unsigned because Backspace has bit 31, the sign bit of an int.
        for (Keypad* keypad : Receivers()) keypad->Press(int(uint32_t(1) << bit), true);
        if (surfaceManager_) surfaceManager_->OnKeyDown(int(uint32_t(1) << bit));
    }
    if ((key != Key::Escape && key != Key::Backspace && key != Key::M) ||
        IApplication::GetCurrentApp().IsTermination())
        return;

    // If the screen shows the label "Back", the back key presses that soft key.
    CurrentKeypad().PressBack();
    // The order of registration decides before the position of the soft key. With "Cancel" on the
    // first key and "戻る" on the third, the third is clicked, because "戻る" was registered earlier.
    // Soft keys with a null label are passed over.
    for (const std::string& known : key == Key::M ? menuSoftLabels_ : backSoftLabels_)
        for (int i = 0; i < 4; i++)
            if (const SoftLabel& label = GetSoftLabel(i); label && ToLower(*label) == known)
                return KeyClick(KEY_SOFT1 << i);  // its release would not come
    // Reached when no soft key has a matching label. Escape passes true, Backspace and M pass
    // false.
    if (FormManagerBase* forms = FormManagerBase::GetInstance())
        forms->ProcessBackKey(key == Key::Escape);
}

void Canvas::OnKeyUp(Key key) {
    if (surfaceManager_) surfaceManager_->OnKeyUp(key, KeyEvent(KeyEvent::ACTION_UP, key));
    int bit = GroupOf(key).bit;
    if (bit < 0) return;
    // disableKeyBits_ is not asked here, so a key that was disabled while held is still released.
    for (Keypad* keypad : AllKeypads()) keypad->Release(int(uint32_t(1) << bit));
    if (surfaceManager_) surfaceManager_->OnKeyUp(int(uint32_t(1) << bit));
}

// Unlike a real key, this goes to the current keypad alone, without the search in Receivers, and
// disableKeyBits_ has no effect on it.
void Canvas::KeyDown(int key, bool pulse) {
    if (key == NONE) return;
    CurrentKeypad().Press(key, pulse);
    if (surfaceManager_) surfaceManager_->OnKeyDown(key);
}

void Canvas::KeyUp(int key) {
    if (key == NONE) return;
    CurrentKeypad().Release(key);
    if (surfaceManager_) surfaceManager_->OnKeyUp(key);
}

void Canvas::KeyClick(int key) {
    if (key == NONE) return;
    CurrentKeypad().Click(key);
    if (!surfaceManager_) return;
    // Surfaces get press and release in the same call, so they must not expect an update in
    // between.
    surfaceManager_->OnKeyDown(key);
    surfaceManager_->OnKeyUp(key);
}

void Canvas::KeyClickImmediate(int key) {
    if (key == NONE) return;
    CurrentKeypad().ClickImmediate(key);
    if (!surfaceManager_) return;
    surfaceManager_->OnKeyDown(key);
    surfaceManager_->OnKeyUp(key);
}

void Canvas::ClearKeyBuffer() {
    if (!IApplication::CheckUiThread())
        return IApplication::RunOnUiThread([this] { ClearKeyBuffer(); }, true);
    CurrentKeypad().ClearKeyBuffer();
    if (surfaceManager_)
        for (const auto& surface : surfaceManager_->GetSurfaceList()) surface->ClearTouchEvent();
    // Fingers that are down now stay without effect until all are lifted. If there are none, the
    // next touch counts at once.
    invalidTouch_ = !Host::Get().Touches().empty();
    firstFinger_.reset();
}

// ---- Fingers and mouse

bool Canvas::OnTouchEvent(const MotionEvent& event) {
    if (!surfaceManager_) return true;
    const auto& surfaces = surfaceManager_->GetSurfaceList();
    // From the last surface to the first. Each one gets the event; none can keep it from the
    // others.
    for (size_t i = surfaces.size(); i-- > 0;) surfaces[i]->OnReceiveTouchEvent(event);
    return true;
}

void Canvas::OnInputUpdate() {
    const std::vector<Touch>& touches = Host::Get().Touches();
    if (touches.empty() || invalidTouch_) return;
    // Early events were meant for the program that has started the game.
    if (IApplication::GetCurrentApp().GetTotalFrames() <= 10) return;

    // Developers can cancel a touch by putting three fingers on the screen.
    constexpr size_t kCancelFingers = 3;
    if (Config::DEBUG && touches.size() >= kCancelFingers) {
        invalidTouch_ = true;
        // Surfaces get the cancel only if they had been told of a touch; otherwise the fingers are
        // just ignored.
        if (std::exchange(firstFinger_, std::nullopt))
            OnTouchEvent({.action = MotionEvent::ACTION_CANCEL,
                          .pointers = {{{.x = touches[0].x, .y = touches[0].y}}},
                          .pointerCount = 1});
        return;
    }

    using Phase = Touch::Phase;
    auto ended = [](const Touch& t) {
        return t.phase == Phase::Ended || t.phase == Phase::Cancelled;
    };
    // Only a finger that has just come down can become the first one. One that was already resting
    // on the screen is not picked up in the middle of its movement.
    if (!firstFinger_) {
        for (const Touch& t : touches)
            if (t.phase == Phase::Began) {
                firstFinger_ = t.finger;
                break;
            }
        if (!firstFinger_) return;
    }
    auto first =
        std::ranges::find_if(touches, [&](const Touch& t) { return t.finger == *firstFinger_; });
    if (first == touches.end()) {
        firstFinger_.reset();
        return;
    }

    MotionEvent event;
    auto add = [&](const Touch& t) {
        event.pointers[event.pointerCount++] = {t.x, t.y, t.dx, t.dy, t.dt};
    };
    // Pointer 0 is the first finger in every event, and a second one is added only while it is
    // down. Further fingers are left out.
    add(*first);
    for (const Touch& t : touches)
        if (&t != &*first && !ended(t) && event.pointerCount < 2) add(t);
    // The first finger alone decides the action. When a second one comes or goes, surfaces see a
    // move whose pointerCount changes between 1 and 2.
    switch (first->phase) {
        case Phase::Began:
            event.action = MotionEvent::ACTION_DOWN;
            break;
        case Phase::Ended:
            event.action = MotionEvent::ACTION_UP;
            break;
        case Phase::Cancelled:
            event.action = MotionEvent::ACTION_CANCEL;
            break;
        default:
            event.action = MotionEvent::ACTION_MOVE;
            break;
    }
    // If the first finger goes up while another is down, surfaces still get the ACTION_UP below,
    // but the remaining finger does not take over.
    if (ended(*first)) {
        firstFinger_.reset();
        if (touches.size() > 1) invalidTouch_ = true;  // ends the pinch when all fingers are up
    }
    OnTouchEvent(event);
}

void Canvas::UpdateMouse() {
    Mouse now = Host::Get().GetMouse();
    // The measuring tool sees the mouse first, and when it returns true, no events are made from
    // this state.
    if (surfaceManager_ && !surfaceManager_->GetSurfaceList().empty() &&
        MeasuringTool::Update(now, *surfaceManager_->GetSurfaceList()[0]))
        return;
    bool held = !mouse_.IsEmpty();
    float dx = now.x - mouse_.GetX(), dy = now.y - mouse_.GetY();
    if (now.left) {
        EndWheelPinch();
        // Movements too small to count leave mouse_ as it is. The distance is measured from the
        // last position sent, so slow movements add up until they are reported.
        if (held && ToInt(dx) == 0 && ToInt(dy) == 0) return;
        mouse_ = {.action = held ? MotionEvent::ACTION_MOVE : MotionEvent::ACTION_DOWN,
                  .pointers = {{{.x = now.x,
                                 .y = now.y,
                                 .dx = held ? dx : 0,
                                 .dy = held ? dy : 0,
                                 .dt = held ? 0.05f : 0}}},
                  .pointerCount = 1,
                  .isMousePointer = true};
        return void(OnTouchEvent(mouse_));
    }
    if (held) {
        // mouse_ is emptied before the surfaces get the event. The release carries the final
        // position but no movement.
        MotionEvent up = std::exchange(mouse_, {});
        up.action = MotionEvent::ACTION_UP;
        up.pointers[0] = {.x = now.x, .y = now.y};
        return void(OnTouchEvent(up));
    }
    UpdateWheel(now.x, now.y, now.wheel);
}

// The mouse wheel works like a pinch: one finger is at the pointer, the other one far to its right.
// When they meet, a new pinch begins, so that the wheel reaches the end of every list.
void Canvas::UpdateWheel(float x, float y, float wheel) {
    constexpr float DISTANCE = 500, STEP = 20;
    constexpr int REST_MS = 500;
    int64_t time = Clock::ElapsedMs();
    if (wheel != 0) {
        // Example with the pointer at x = 100: the far finger starts at 600 and moves 20 per wheel
        // unit. After 25 units down it is at 100. One more would put it at 80, so the pinch ends,
        // a new one starts at 600, and this unit moves it to 580.
        if (wheelPinch_.pointers[1].x + wheel * STEP < x) EndWheelPinch();
        if (wheelPinch_.IsEmpty()) {
            wheelPinch_ = {.action = MotionEvent::ACTION_MOVE,
                           .pointers = {{{.x = x, .y = y}, {.x = x + DISTANCE, .y = y}}},
                           .pointerCount = 2,
                           .isMousePointer = true};
            // The starting distance is sent first, so that surfaces can compare the following
            // event with it.
            OnTouchEvent(wheelPinch_);
        }
        float& other = wheelPinch_.pointers[1].x;
        other = std::max(other + wheel * STEP, x);
        // Each turn of the wheel restarts the pause; after 500 ms without one the pinch is
        // cancelled.
        wheelTime_ = time;
        OnTouchEvent(wheelPinch_);
    } else if (time - wheelTime_ >= REST_MS) {
        EndWheelPinch();
    }
}

void Canvas::EndWheelPinch() {
    if (wheelPinch_.IsEmpty()) return;
    wheelPinch_.action = MotionEvent::ACTION_CANCEL;
    // std::exchange empties wheelPinch_ before the surfaces hear of it, so a nested call finds
    // nothing left to end.
    OnTouchEvent(std::exchange(wheelPinch_, {}));
}

// ---- Leaving the game

namespace {

// The package in a link to a phone's store; empty: it is another link.
std::string StorePackage(const std::string& url) {
    constexpr std::string_view kStore = "market://details?";
    size_t at = url.find(kStore);
    if (at == std::string::npos) return "";
    size_t id = url.find("id=", at + kStore.size());
    if (id == std::string::npos) return "";
    // The name ends at the first character that cannot belong to it: "id=abc.def&x=1" gives
    // "abc.def".
    std::string package = url.substr(id + 3);
    auto end = std::ranges::find_if_not(
        package, [](unsigned char c) { return std::isalnum(c) || c == '_' || c == '.'; });
    return {package.begin(), end};
}

}  // namespace

bool Canvas::OpenBrowser(const std::string& link) {
    if (!IApplication::CheckUiThread()) {
        bool isOpen = false;
        // The lambda writes to a local variable, so this call has to wait until it has run.
        IApplication::RunOnUiThread([&] { isOpen = OpenBrowser(link); }, true);
        return isOpen;
    }
    std::string url = link;
    // If findStorePage is not set, the package stays empty and the link is opened unchanged.
    std::string package = findStorePage ? StorePackage(url) : "";
    if (Config::APPLI_TYPE == Config::APPLITYPE_IPHONE && !package.empty()) {
        url = findStorePage(package);
        if (url.empty()) {
            if (!Config::DEBUG) return false;
            Dialog dialog(Dialog::DIALOG_ERROR, "OpenBrowser");
            dialog.SetText(
                fmt::format("ﾊﾟｯｹｰｼﾞ「{}」からAppleIdへの変換に失敗しました。\n"
                            "共有DBに登録されているか確認してください。",
                            package));
            dialog.Show();
            return false;
        }
    }
    // The forms and the frame counter are told before the browser is started, so they also record
    // an attempt that fails.
    if (FormManagerBase* forms = FormManagerBase::GetInstance())
        forms->ProcessEvent({AppEvent::Browser, url});
    lastOpenBrowserFrame_ = IApplication::GetCurrentApp().GetTotalFrames();
    std::string address = url;
    std::string language =
        (url.find('?') == std::string::npos ? "?_lh=" : "&_lh=") + Language::GetLanguageCode();
    // The parameter must stand before the fragment: with the code "ja", "page?a=1#top" becomes
    // "page?a=1&_lh=ja#top". Without a '#', rfind returns npos, and std::min turns that into the
    // end of the text.
    address.insert(std::min(address.rfind('#'), address.size()), language);
    if (Host::Get().OpenUrl(address)) return true;
    Log::Info("ブラウザの起動に失敗しました。" + url);
    return false;
}

// The pattern begins with a pause, so a pause of 0 makes the vibration start at once.
void Canvas::Vibrator(int64_t ms) { Vibrator({0, ms}); }
void Canvas::Vibrator(const std::vector<int64_t>& pattern) { Host::Get().Vibrate(pattern); }
bool Canvas::UpdateAdMobView() {
    if (updateAdMobViewRun_ || !IApplication::GetReadyAd()) return false;
    // Nothing to do: the strip exists exactly when it is wanted.
    if (Config::ADMOB_ENABLE == (admobView_ != nullptr)) return false;
    // Keeps further calls from posting a second job before this one has run.
    updateAdMobViewRun_ = true;
    Jobs::Post([this] {
        // The setting is read again when the job runs, so a change made in the meantime counts.
        admobView_ = Config::ADMOB_ENABLE ? std::make_unique<AdMobView>() : nullptr;
        if (admobView_ && !admobView_->Exists()) admobView_ = nullptr;  // there is no provider
        updateAdMobViewRun_ = false;
    });
    return true;
}
std::string Canvas::ImeOnBlock(const std::string& text, int displayMode, int inputMode) {
    std::string typed;
    // Waits for the UI thread, because the lambda fills a local variable that is returned next.
    IApplication::RunOnUiThread(
        [&] { typed = MorvoPlugin::ImeOnBlock(text, displayMode, inputMode); }, true);
    return typed;
}

}  // namespace morvo
