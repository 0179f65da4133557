/*
 * Draws the keys around and over the game view and turns touches on them into key events. Draw
 * fills the strips beside the view, then adds the keys of the current mode and, with
 * Config::DEBUG, those for developers. DrawKey registers a touch area along with the picture,
 * carrying an id and a key code. OnTouchEvent reads both back: held keys become KeyDown and KeyUp,
 * other keys with a code become a KeyClick, and the rest go to OnDeveloperKey.
 */
#include "game/view/game_pad.h"

#include <array>

#include "app/application.h"
#include "app/form_manager_base.h"
#include "base/clock.h"
#include "base/config.h"
#include "base/string_util.h"
#include "base/text.h"
#include "game/common/app_data.h"
#include "game/common/form_ids.h"
#include "game/common/save_keys.h"
#include "game/common/soft_labels.h"
#include "game/common/system_save.h"
#include "game/program/game_form.h"
#include "game/program/save_recorder.h"
#include "game/view/game_view.h"
#include "game/view/surface_manager.h"
#include "game/view/toast.h"
#include "game/view/touch_effect.h"
#include "graphics/graphics.h"
#include "graphics/image.h"
#include "graphics/text_layout.h"
#include "io/jar_inflater.h"
#include "language/language.h"

namespace game {

namespace {

constexpr int kSheetWidth = 291;  // of the layout; a larger file has the same with more detail
constexpr float kKeyW = 80, kKeyH = 56, kSmallW = 51, kSmallH = 15;
// A rectangle of the sheet in units of the layout. Its size is also the size at which it is drawn,
// unless another width is given.
struct Part {
    int u, v, w, h;
};
constexpr Part kKey{80, 0, 80, 56}, kKeyPressed{160, 0, 80, 56}, kSmall{240, 26, 51, 15},
    kSmallPressed{240, 41, 51, 15}, kCrown[] = {{243, 1, 21, 19}, {268, 1, 20, 19}};

// The order matters: IsSmall takes everything from DEBUG_MENU on as a small key, so a new large
// key belongs before it.
enum PadKey {
    SOFT1,
    SOFT2,
    SOFT3,
    SOFT4,
    WEB,
    DEBUG_MENU,
    SKIP,
    HIT_TEST,
    SLOW,
    HIDE,
    HIGH_SKIP,
    OPTION,
    CAPTCHA,
    PAUSE,
    TEXT_RECT,
    LAYOUT,
    PAD,
    SAVE
};
constexpr int kOptionPages = 2;
constexpr bool IsSmall(int id) { return id >= DEBUG_MENU; }
// These keys act for as long as they are touched, so OnTouchEvent sends them as down and up
// instead of a click.
constexpr bool IsHeld(int id) { return id == SKIP || id == HIGH_SKIP || id == SLOW; }

// Empty until GamePad::Load has found the picture. Until then DrawPart draws nothing, but labels
// and touch areas work.
Ref<Image>& Sheet() {
    static Ref<Image> sheet;
    return sheet;
}

void DrawPart(Graphics& g, float x, float y, const Part& p, float width) {
    const Ref<Image>& sheet = Sheet();
    if (!sheet) return;
    // Whole multiples only: a file 582 wide gives 2, one 500 wide gives 1. Only the source
    // rectangle is multiplied, so the key keeps its size on the screen.
    int finer = std::max(sheet->GetWidth() / kSheetWidth, 1);
    g.DrawScaledImage(sheet, x, y, width, p.h, p.u * finer, p.v * finer, p.w * finer, p.h * finer);
}
void DrawPart(Graphics& g, float x, float y, const Part& p) { DrawPart(g, x, y, p, p.w); }

// Its width depends on the label.
void DrawSmallKey(Graphics& g, float x, float y, float width, const Part& p) {
    // The two ends keep their shape and only the middle is stretched. At a width of 71 the middle,
    // 43 wide in the sheet, is drawn 63 wide.
    constexpr int kEnd = 4;
    DrawPart(g, x, y, {p.u, p.v, kEnd, p.h});
    DrawPart(g, x + kEnd, y, {p.u + kEnd, p.v, p.w - 2 * kEnd, p.h}, width - 2 * kEnd);
    DrawPart(g, x + width - kEnd, y, {p.u + p.w - kEnd, p.v, kEnd, p.h});
}

// "debug|200,0,0|0,0,0,128": the text, its colour, and the colour of a box behind it
struct KeyLabel {
    explicit KeyLabel(const std::string& label) {
        // Parts that are missing keep their defaults: white text and a box of 0, which DrawKey
        // does not draw.
        List<std::string> parts = StringUtil::Split(label, "|");
        text = parts[0];
        if (parts.size() > 1) color = ReadColor(parts[1]);
        if (parts.size() > 2) box = ReadColor(parts[2]);
    }
    // Red, green, blue and an optional alpha, which is 255 if absent. "200,0,0,128" becomes
    // 0x80C80000, and fewer than three numbers give 0.
    static int32_t ReadColor(const std::string& numbers) {
        List<std::string> rgb = StringUtil::Split(numbers, ",");
        if (rgb.size() < 3) return 0;
        int alpha = rgb.size() > 3 ? ParseInt(rgb[3]) : 255;
        return int32_t(uint32_t(alpha) << 24 | uint32_t(ParseInt(rgb[0])) << 16 |
                       uint32_t(ParseInt(rgb[1])) << 8 | uint32_t(ParseInt(rgb[2])));
    }
    std::string text;
    int32_t color = Graphics::WHITE, box = 0;
};

bool IsWebLabel(const Canvas::SoftLabel& label) {
    return label && (*label == AppData::kSoftLabels[AppData::SOFT_SITE] ||
                     ToLower(*label) == "site" || ToLower(*label) == "web");
}

}  // namespace

GamePad& GamePad::GetInstance() {
    static GamePad& pad = *new GamePad;
    return pad;
}

void GamePad::Load(const JarInflater& archive) {
    // If the archive has no such picture, the previous sheet stays.
    if (auto data = archive.GetData("keypad_mini.png")) Sheet() = Image::Create(std::move(*data));
}

// Takes a picture of the whole town, or of the current screen
void GamePad::TakePicture() const {
    if (IsPlainTown())
        AppData::Get().frmGame_->CaptureMode(true, {});
    else
        FormManagerBase::GetInstance()->Capture({}, {}, false);
}

// The town has buttons of its own in the corners.
bool GamePad::IsPlainTown() const {
    // A form on top of the town, or another state of it, ends this. Then the soft keys appear
    // again and a picture shows the current screen only.
    const auto& town = AppData::Get().frmGame_;
    return town && FormManagerBase::GetInstance()->GetTopForm() == town.get() &&
           town->GetState() == GameForm::STATE_MAIN;
}

void GamePad::Draw(Graphics& g) {
    g.SetRenderRect(GetX(), GetY(), GetWidth(), GetHeight());
    // The strips come first, because DrawStrips sets the scale to 100. The scale of the keys has
    // to be set after it.
    DrawStrips(g);
    g.Scale(GetScaleRatio());
    float width = float(GetGameWidth()), height = float(GetGameHeight());
    const GameView& view = GameView::GetInstance();
    if (mode_ == MODE_OVERLAP) DrawSoftKeys(g, width, height);
    // The keys begin at the lower edge of the view, converted to scaled units: at a ratio of 200
    // an edge at 600 becomes 300.
    if (mode_ == MODE_PLAIN)
        DrawPlainKeys(g, width,
                      float(view.GetY() + view.GetHeight() - GetY()) * 100 / GetScaleRatio());
    if (Config::DEBUG && !AppData::IsTopForm(AppData::FORMID_DEBUG)) DrawDeveloperKeys(g);
    g.Scale(100);
    g.ClearRenderRect();
}

// Fills the space above and below the view
void GamePad::DrawStrips(Graphics& g) const {
    constexpr int32_t kStrip = int32_t(0xFF2B211E);
    const GameView& view = GameView::GetInstance();
    int top = view.GetY() - GetY(), foot = top + view.GetHeight();
    g.Scale(100);
    g.FillRect(0, 0, GetWidth(), top, kStrip);
    g.FillRect(0, foot, GetWidth(), GetHeight() - foot, kStrip);
}

void GamePad::DrawPlainKeys(Graphics& g, float width, float top) {
    constexpr float kSide = 5;
    const Canvas& canvas = Canvas::GetInstance();
    auto label = [&](int key) { return canvas.GetSoftLabel(key).value_or(""); };
    float y = top + (Config::DEBUG ? 0 : 4);
    // Only the id differs for a website label. It brings the crown and the long hold, while the
    // key code stays KEY_SOFT1.
    DrawKey(g, kSide, y, IsWebLabel(canvas.GetSoftLabel(0)) ? WEB : SOFT1, KEY_SOFT1, label(0));
    DrawKey(g, width - kSide - kKeyW, y, SOFT2, KEY_SOFT2, label(1));
    // If there are two keys, they share the space. A single key is in the middle.
    bool both = canvas.GetSoftLabel(2) && canvas.GetSoftLabel(3);
    // Takes the middle two of four columns. At a width of 330 these are 80 wide with centres at
    // 125 and 205. With one label both calls give the centre of the pad, and DrawKey skips the key
    // without a label.
    auto place = [&](int column) {
        float middle = both ? GetDivisionArea(kSide, width - kSide, 0, column, 4)[2] : width / 2;
        return middle - kKeyW / 2;
    };
    DrawKey(g, place(1), y, SOFT3, KEY_SOFT3, label(2));
    DrawKey(g, place(2), y, SOFT4, KEY_SOFT4, label(3));
}

std::array<float, 3> GamePad::GetDivisionArea(float left, float right, float padding, int index,
                                              int max) {
    // The result is start, end and centre. From 0 to 100 with a padding of 2 and three columns,
    // each is 32 wide, and index 1 gives 34, 66 and 50. An index beyond the last column is treated
    // as the last.
    if (max <= 1) return {left, right, (left + right) / 2};
    float width = (right - left - float(max - 1) * padding) / float(max);
    float offset = float(std::min(index, max - 1)) * (width + padding);
    // Rounded down to whole pixels. The small addition corrects sums like 2.9999.
    float start = left + float(int(offset + 0.1f)), end = left + float(int(width + offset + 0.1f));
    return {start, end, (start + end) / 2};
}

void GamePad::DrawSoftKeys(Graphics& g, float width, float height) {
    const Canvas& canvas = Canvas::GetInstance();
    auto label = [&](int key) { return canvas.GetSoftLabel(key).value_or(""); };
    float y = height - kKeyH;
    // In the plain town both keys give way to its own buttons, except a website key, which is
    // drawn there too.
    if (IsWebLabel(canvas.GetSoftLabel(0)))
        DrawKey(g, 0, y, WEB, KEY_SOFT1, label(0));
    else if (!IsPlainTown())
        DrawKey(g, 0, y, SOFT1, KEY_SOFT1, label(0));
    if (!IsPlainTown()) DrawKey(g, width - kKeyW, y, SOFT2, KEY_SOFT2, label(1));
}

void GamePad::DrawDeveloperKeys(Graphics& g) {
    struct Key {
        PadKey id;
        int key;
        std::string label;
    };
    std::string page =
        fmt::format("{} / {}|255,255,255|200,0,0,128", optionPage_ + 1, kOptionPages);
    bool paused = FormManagerBase::GetInstance()->IsPause();
    // A key code of 0 sends the tap to OnDeveloperKey, so each such id needs a case there. OPTION
    // ends both pages, otherwise there would be no way to turn them.
    const std::vector<Key> pages[kOptionPages] = {{{DEBUG_MENU, KEY_0, "debug|255,220,120"},
                                                   {HIT_TEST, 0, "hittest"},
                                                   {SLOW, KEY_ASTERISK, "slow"},
                                                   {SKIP, KEY_0 << 4, "skip"},
                                                   {HIGH_SKIP, KEY_0 << 9, "high skip"},
                                                   {HIDE, 0, "hide"},
                                                   {OPTION, 0, page}},
                                                  {{CAPTCHA, 0, "captcha"},
                                                   {TEXT_RECT, 0, "text"},
                                                   {PAUSE, 0, paused ? "play" : "pause"},
                                                   {LAYOUT, 0, "layout"},
                                                   {PAD, 0, "pad"},
                                                   {SAVE, 0, "save"},
                                                   {OPTION, 0, page}}};
    float y = 120;
    for (const Key& key : pages[optionPage_ % kOptionPages]) {
        if (!hide_)
            DrawKey(g, 0, y, key.id, key.key, key.label);
        else if (key.id == HIDE)  // a tap at its place shows them again
            AddTouchComponent(HIDE, 0, int(y), int(kSmallW), int(kSmallH), 0,
                              TouchOption::Create(TouchOption::FLAG_MAX_PRIORITY));
        // Counts hidden keys too, so the area of HIDE stays where the key was, at 220. HIDE is on
        // the first page only, but the page cannot turn while OPTION is hidden as well.
        y += 20;
    }
}

void GamePad::DrawKey(Graphics& g, float x, float y, int id, int key, const std::string& label) {
    // Without a label there is neither a picture nor a touch area.
    if (label.empty()) return;
    bool small = IsSmall(id), pressed = CheckFirstTouch(id);
    KeyLabel words(small ? label : Language::TranslateSoftLabel(label));
    float w = kKeyW, h = kKeyH;
    if (small) {
        g.PushFont(6);
        // The letters are drawn larger by 4/3 further down, so the measured width grows by the
        // same factor. A text 45 wide gives a key of 68, and one 20 wide gets the minimum of 51.
        w = std::max(kSmallW, g.StringWidthF(words.text) * 4 / 3 + 8), h = kSmallH;
        g.PopFont();
        DrawSmallKey(g, x, y, w, pressed ? kSmallPressed : kSmall);
        if (words.box && !pressed) g.FillRect(x + 1, y + 1, w - 3, h - 3, words.box);
    } else {
        DrawPart(g, x, y, pressed ? kKeyPressed : kKey);
    }
    float cx = x + w / 2;
    if (id == WEB) {
        // The two pictures of the crown alternate every 400 ms. The text moves to the right to
        // make room.
        DrawPart(g, cx - 30, y + h / 2 - 10, kCrown[Clock::ElapsedMs() % 800 < 400 ? 0 : 1]);
        cx += 10;
    }
    // A unit here is smaller than in other surfaces. This makes the letters as large as there.
    float scale = g.GetScale();
    // The larger scale would also move the text, so its position is multiplied by 0.75: a centre
    // at 120 is passed as 90 and ends up at 120 again. The old scale must be back before the next
    // key is drawn.
    g.Scale(scale * 4 / 3);
    g.PushFont(small ? 6 : 10);
    g.SetColor(words.color);
    g.DrawPlain(words.text, cx * 0.75f, (y + h / 2 + (pressed ? 1 : 0)) * 0.75f - 1, kMiddle, false,
                0);
    g.PopFont();
    g.Scale(scale);

    // The picture of a large key has an empty border at the top. Touches there belong to the
    // screen.
    constexpr int kRim = 10;
    // A large key at 100 reacts from 110 to 156, its lower edge. A small key at 120 gets one unit
    // more on each side and reacts from 119 to 136.
    int margin = small ? 1 : 0, top = int(y) + (small ? -margin : kRim);
    // The area does not begin at the corner of the picture, so that corner is stored separately.
    // OnTouchEvent places the touch effect by it.
    if (TouchComponent* region = AddTouchComponent(
            id, int(x) - margin, top, int(w) + 2 * margin, int(y + h) + margin - top, key,
            TouchOption::Create(TouchOption::FLAG_MAX_PRIORITY)))
        region->SetPaint(int(x), int(y));
}

void GamePad::OnTouchEvent(const TouchEvent& e) {
    if (!e.component) return;
    Canvas& canvas = Canvas::GetInstance();
    int id = e.component->id, key = e.component->value;
    if (const auto& town = AppData::Get().frmGame_)
        town->touchButton_ = true;  // the tap is not for the land below
    // Both mean that the touch is over. A held key must be released in either case, or it would
    // stay down.
    bool ended = e.type == TouchEvent::TYPE_LOST || e.type == TouchEvent::TYPE_CANCEL;
    if (IsHeld(id)) {
        // When a screen opens, all keys are released, but the finger may still hold this one.
        bool lost = e.type == TouchEvent::TYPE_ON && !canvas.CheckKeyState(key);
        if (e.type == TouchEvent::TYPE_DOWN || (lost && CheckFirstTouch(id)))
            canvas.KeyDown(key, true);
        if (ended) canvas.KeyUp(key);
        // A click must not go on to the code below, which would press the same key once more.
        return;
    }
    // Holding the website key of the title for five seconds opens the support screen.
    if (id == WEB) {
        // A webTouchBegin_ of 0 means that no hold is being timed.
        if (e.type == TouchEvent::TYPE_DOWN) webTouchBegin_ = Clock::ElapsedMs();
        if (ended) webTouchBegin_ = 0;
        if (e.type == TouchEvent::TYPE_ON && webTouchBegin_ &&
            Clock::ElapsedMs() - webTouchBegin_ > 5000 &&
            AppData::IsTopForm(AppData::FORMID_BOOT)) {
            // Cleared first, so that one long hold sends a single KEY_SOFT3 although TYPE_ON
            // events may go on.
            webTouchBegin_ = 0;
            canvas.KeyClick(KEY_SOFT3);
        }
    }
    if (e.type != TouchEvent::TYPE_CLICK) return;
    // The keys of the developers that have a code, such as DEBUG_MENU, are sent like ordinary
    // keys.
    if (key)
        canvas.KeyClick(key);
    else
        OnDeveloperKey(id);
    // Shows the pressed picture at the place of a large key after the click, when DrawKey may
    // already draw it as released.
    if (!IsSmall(id))
        TouchEffectManager::GetInstance().Add(
            {.surface = this,
             .x = float(e.component->paintX),
             .y = float(e.component->paintY),
             .width = kKeyW,
             .height = kKeyH,
             .draw = [](Graphics& g, float x, float y, int) { DrawPart(g, x, y, kKeyPressed); }});
}

void GamePad::OnDeveloperKey(int id) {
    FormManagerBase& forms = *FormManagerBase::GetInstance();
    switch (id) {
        case HIT_TEST:
            visibleTouchRange_ = !visibleTouchRange_;
            break;
        case HIDE:
            hide_ = !hide_;
            break;
        case OPTION:
            optionPage_ = (optionPage_ + 1) % kOptionPages;
            break;
        case CAPTCHA:
            TakePicture();
            break;
        case PAUSE:
            forms.SetPause(!forms.IsPause());
            TouchEffectManager::GetInstance().Clear();
            break;
        case TEXT_RECT:
            TextLayout::SetRenderRectVisible(!TextLayout::GetRenderRectVisible());
            break;
        case LAYOUT:
            SurfaceManager::SetLayoutMode(!SurfaceManager::IsLayoutMode());
            break;
        case PAD:
            // Each tap goes one value down and wraps from MODE_FULL to MODE_OVERLAP. This relies
            // on consecutive values of Mode with MODE_FULL as the lowest, so a new mode has to fit
            // in between.
            mode_ = mode_ == MODE_FULL ? MODE_OVERLAP : Mode(mode_ - 1);
            AppData::Saved(AppData::SYSSAVEI_PADMODE) = mode_;
            AppData::SaveSystemLater();
            break;
        case SAVE:
            SaveRecorder::SaveGame();
            Toast::Add("セーブ開始", Toast::COLOR_AQUA);
            break;
    }
}

}  // namespace game
