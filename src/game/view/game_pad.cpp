#include "game/view/game_pad.h"

#include <array>

#include "app/application.h"
#include "app/form_manager_base.h"
#include "base/clock.h"
#include "base/config.h"
#include "base/log.h"
#include "base/numbers.h"
#include "game/common/app_data.h"
#include "game/common/form_ids.h"
#include "game/common/soft_labels.h"
#include "game/program/game_form.h"
#include "game/view/touch_effect.h"
#include "graphics/graphics.h"
#include "graphics/image.h"
#include "graphics/text_layout.h"
#include "io/jar_inflater.h"
#include "language/language.h"

namespace game {

namespace {

constexpr int kSheetWidth = 291;  // of the layout; a larger file holds the same, finer
constexpr float kKeyW = 80, kKeyH = 56, kSmallW = 51, kSmallH = 15;
struct Part {
    int u, v, w, h;
};
constexpr Part kKey{80, 0, 80, 56}, kKeyPressed{160, 0, 80, 56}, kSmall{240, 26, 51, 15},
    kSmallPressed{240, 41, 51, 15}, kCrown[] = {{243, 1, 21, 19}, {268, 1, 20, 19}};

enum PadKey {
    SOFT1,
    SOFT2,
    WEB,
    DEBUG_MENU,
    SKIP,
    HIT_TEST,
    SLOW,
    HIDE,
    HIGH_SKIP,
    CAPTCHA,
    PAUSE,
    TEXT_RECT
};
constexpr bool IsSmall(int id) { return id >= DEBUG_MENU; }
constexpr bool IsHeld(int id) { return id == SKIP || id == HIGH_SKIP || id == SLOW; }

Ref<Image>& Sheet() {
    static Ref<Image> sheet;
    return sheet;
}

void DrawPart(Graphics& g, float x, float y, const Part& p, float width) {
    const Ref<Image>& sheet = Sheet();
    if (!sheet) return;
    int finer = std::max(sheet->GetWidth() / kSheetWidth, 1);
    g.DrawScaledImage(sheet, x, y, width, p.h, p.u * finer, p.v * finer, p.w * finer, p.h * finer);
}
void DrawPart(Graphics& g, float x, float y, const Part& p) { DrawPart(g, x, y, p, p.w); }

// As wide as its label needs.
void DrawSmallKey(Graphics& g, float x, float y, float width, const Part& p) {
    constexpr int kEnd = 4;
    DrawPart(g, x, y, {p.u, p.v, kEnd, p.h});
    DrawPart(g, x + kEnd, y, {p.u + kEnd, p.v, p.w - 2 * kEnd, p.h}, width - 2 * kEnd);
    DrawPart(g, x + width - kEnd, y, {p.u + p.w - kEnd, p.v, kEnd, p.h});
}

bool IsWebLabel(const Canvas::SoftLabel& label) {
    return label && (*label == AppData::kSoftLabels[AppData::SOFT_SITE] || *label == "site" ||
                     *label == "web");
}

}  // namespace

GamePad& GamePad::GetInstance() {
    static GamePad& pad = *new GamePad;
    return pad;
}

void GamePad::Load(const JarInflater& archive) {
    if (auto data = archive.GetData("keypad_mini.png")) Sheet() = Image::Create(std::move(*data));
}

// Of the whole town, or of the screen as it is
void GamePad::TakePicture() const {
    if (IsPlainTown())
        AppData::Get().frmGame_->CaptureMode(true, {});
    else
        FormManagerBase::GetInstance()->Capture({}, {}, false);
}

// The town itself needs its corners.
bool GamePad::IsPlainTown() const {
    const auto& town = AppData::Get().frmGame_;
    return town && FormManagerBase::GetInstance()->GetTopForm() == town.get() &&
           town->GetState() == GameForm::STATE_MAIN;
}

void GamePad::Draw(Graphics& g) {
    g.SetRenderRect(GetX(), GetY(), GetWidth(), GetHeight());
    g.Scale(GetScaleRatio());
    float width = float(GetGameWidth()), height = float(GetGameHeight());
    DrawSoftKeys(g, width, height);
    if (Config::DEBUG && !AppData::IsTopForm(AppData::FORMID_DEBUG)) DrawDeveloperKeys(g);
    g.Scale(100);
    g.ClearRenderRect();
}

void GamePad::DrawSoftKeys(Graphics& g, float width, float height) {
    const Canvas& canvas = Canvas::GetInstance();
    auto label = [&](int key) { return canvas.GetSoftLabel(key).value_or(""); };
    float y = height - kKeyH;
    if (IsWebLabel(canvas.GetSoftLabel(0)))
        DrawKey(g, 0, y, WEB, KEY_SOFT1, label(0));
    else if (!IsPlainTown())
        DrawKey(g, 0, y, SOFT1, KEY_SOFT1, label(0));
    if (!IsPlainTown()) DrawKey(g, width - kKeyW, y, SOFT2, KEY_SOFT2, label(1));
}

void GamePad::DrawDeveloperKeys(Graphics& g) {
    constexpr struct {
        PadKey id;
        int key;
        const char* label;
    } KEYS[] = {{DEBUG_MENU, KEY_0, "debug"},
                {HIT_TEST, 0, "hittest"},
                {SLOW, KEY_ASTERISK, "slow"},
                {SKIP, KEY_0 << 4, "skip"},
                {HIGH_SKIP, KEY_0 << 9, "high skip"},
                {HIDE, 0, "hide"},
                {CAPTCHA, 0, "captcha"},
                {TEXT_RECT, 0, "text"},
                {PAUSE, 0, "pause"}};
    float y = 120;
    for (const auto& key : KEYS) {
        if (key.id >= CAPTCHA && !visibleTouchRange_) break;  // shown with the touch regions only
        if (!hide_)
            DrawKey(g, 0, y, key.id, key.key, key.label);
        else if (key.id == HIDE)  // a tap where it was brings them back
            AddTouchComponent(HIDE, 0, int(y), int(kSmallW), int(kSmallH), 0,
                              TouchOption::Create(TouchOption::FLAG_MAX_PRIORITY));
        y += 20;
    }
}

void GamePad::DrawKey(Graphics& g, float x, float y, int id, int key, const std::string& label) {
    if (label.empty()) return;
    bool small = IsSmall(id), pressed = CheckFirstTouch(id);
    float w = kKeyW, h = kKeyH;
    if (small) {
        g.PushFont(6);
        w = std::max(kSmallW, g.StringWidthF(label) * 4 / 3 + 8), h = kSmallH;
        g.PopFont();
        DrawSmallKey(g, x, y, w, pressed ? kSmallPressed : kSmall);
    } else {
        DrawPart(g, x, y, pressed ? kKeyPressed : kKey);
    }
    float cx = x + w / 2;
    if (id == WEB) {
        DrawPart(g, cx - 30, y + h / 2 - 10, kCrown[Clock::ElapsedMs() % 800 < 400 ? 0 : 1]);
        cx += 10;
    }
    // Letters are as large as everywhere else: three quarters more units.
    float scale = g.GetScale();
    g.Scale(scale * 4 / 3);
    g.PushFont(small ? 6 : 10);
    g.SetColor(Graphics::WHITE);
    std::string text = small ? label : Language::TranslateSoftLabel(label);
    g.DrawPlain(text, cx * 0.75f, (y + h / 2 + (pressed ? 1 : 0)) * 0.75f - 1, kMiddle, false, 0);
    g.PopFont();
    g.Scale(scale);

    // The picture of a large key begins with an empty rim: what is seen there belongs to the
    // screen.
    constexpr int kRim = 10;
    int margin = small ? 1 : 0, top = int(y) + (small ? -margin : kRim);
    if (TouchComponent* region = AddTouchComponent(
            id, int(x) - margin, top, int(w) + 2 * margin, int(y + h) + margin - top, key,
            TouchOption::Create(TouchOption::FLAG_MAX_PRIORITY)))
        region->SetPaint(int(x), int(y));
}

void GamePad::OnTouchEvent(const TouchEvent& e) {
    if (!e.component) return;
    Canvas& canvas = Canvas::GetInstance();
    int id = e.component->id, key = e.component->value;
    bool ended = e.type == TouchEvent::TYPE_LOST || e.type == TouchEvent::TYPE_CANCEL;
    if (IsHeld(id)) {
        // A screen that opens meanwhile lets go of all keys, but not of the finger.
        bool lost = e.type == TouchEvent::TYPE_ON && !canvas.CheckKeyState(key);
        if (e.type == TouchEvent::TYPE_DOWN || (lost && CheckFirstTouch(id)))
            canvas.KeyDown(key, true);
        if (ended) canvas.KeyUp(key);
        return;
    }
    // Who holds the site key of the title for five seconds gets to the support.
    if (id == WEB) {
        if (e.type == TouchEvent::TYPE_DOWN) webTouchBegin_ = Clock::ElapsedMs();
        if (ended) webTouchBegin_ = 0;
        if (e.type == TouchEvent::TYPE_ON && webTouchBegin_ &&
            Clock::ElapsedMs() - webTouchBegin_ > 5000 &&
            AppData::IsTopForm(AppData::FORMID_BOOT)) {
            webTouchBegin_ = 0;
            canvas.KeyClick(KEY_SOFT3);
        }
    }
    if (e.type != TouchEvent::TYPE_CLICK) return;
    FormManagerBase& forms = *FormManagerBase::GetInstance();
    if (id == HIT_TEST)
        visibleTouchRange_ = !visibleTouchRange_;
    else if (id == HIDE)
        hide_ = !hide_;
    else if (id == CAPTCHA)
        TakePicture();
    else if (id == PAUSE)
        forms.SetPause(!forms.IsPause());
    else if (id == TEXT_RECT)
        TextLayout::SetRenderRectVisible(!TextLayout::GetRenderRectVisible());
    else
        canvas.KeyClick(key);
    if (!IsSmall(id))
        TouchEffectManager::GetInstance().Add(
            {.surface = this,
             .x = float(e.component->paintX),
             .y = float(e.component->paintY),
             .width = kKeyW,
             .height = kKeyH,
             .draw = [](Graphics& g, float x, float y, float) { DrawPart(g, x, y, kKeyPressed); }});
}

}  // namespace game
