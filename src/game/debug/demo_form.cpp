#include "game/debug/demo_form.h"

#include <algorithm>

#include "base/deref.h"
#include "game/main/colors.h"
#include "game/main/form_manager.h"
#include "game/main/number_text.h"
#include "game/main/resource_sets.h"
#include "game/main/soft_labels.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/list_box.h"
#include "game/screens/widgets/status.h"
#include "game/view/game_view.h"
#include "game/view/meters.h"
#include "game/view/number_image.h"
#include "game/view/sprite_drawing.h"
#include "game/view/toast.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "host/host.h"

namespace game {

namespace {

constexpr int MIDDLE = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE;
constexpr int WIDTH = 236, TOP = 24;  // of the window; where its content begins
constexpr int GOLD_DIGITS = 52, SMALL_DIGITS = 99, ROW_BUTTON = 147, POINTS = 166;  // of com
constexpr int STAMINA_BAR = 1;                                                      // of gauge
constexpr int MAX_AMOUNT = 9999, MAX_VOLUME = 5;
constexpr int LIST_ROWS = 5, LIST_LENGTH = 40, ROW_HEIGHT = 28;

ResourceManager& Set(AppData::ResourceSet id) { return Deref(AppData::GetResourceManager(id)); }
ResourceManager& Com() { return Set(AppData::RSRES_COM); }

}  // namespace

DemoForm::DemoForm(int depth)
    : MyFormBase(FORMID_DEMO), depth_(depth), list_(1, LIST_ROWS, LIST_LENGTH, ROW_HEIGHT, 2) {}
DemoForm::~DemoForm() = default;

void DemoForm::AddExpectation() {
    Host::Get().AddExpectation("demo", [](const std::string& wanted) -> std::string {
        static constexpr struct {
            std::string_view name;
            int DemoForm::*value;
        } VALUES[] = {{"page", &DemoForm::page_},     {"amount", &DemoForm::amount_},
                      {"volume", &DemoForm::volume_}, {"chosen", &DemoForm::chosen_},
                      {"zoom", &DemoForm::zoom_},     {"pauses", &DemoForm::pauses_}};
        const auto* form = dynamic_cast<DemoForm*>(FormManager::GetInstance().GetTopForm());
        if (!form) return "the demo is not on top";
        for (const auto& [name, value] : VALUES)
            if (wanted.starts_with(name)) {
                std::string found = fmt::format("{} {}", name, form->*value);
                return found == wanted ? "" : "it is " + found;
            }
        return "the demo has no such value";
    });
}

bool DemoForm::Init() {
    MyFormBase::Init();
    for (int set : {AppData::RSRES_COM, AppData::RSRES_COM2, AppData::RSRES_GAUGE,
                    AppData::RSRES_BUILDING, AppData::RSRES_EFFECT})
        if (!AppData::GetResourceManager(set)) AppData::LoadResource(set);  // over the title
    SetSoftLabel(AppData::SOFT_NEXT, AppData::SOFT_MODORU);
    return true;
}

bool DemoForm::ProcessBackKey() { return Pop(); }

// ---- Keys and touches arrive as the same thing

bool DemoForm::Update() {
    MyFormBase::Update();
    frame_++;
    if (AppData::IsPushSoftLabel(AppData::SOFT_MODORU)) return Pop();
    if (AppData::IsPushSoftLabel(AppData::SOFT_NEXT)) page_ = (page_ + 1) % PAGE_END;
    if (page_ == PAGE_LIST) {
        list_.Update();
        if (canvas_->CheckKeyPulse(KEY_SELECT)) chosen_ = list_.GetCursorIndex();
    } else if (page_ == PAGE_CONTROLS) {
        int step = canvas_->CheckKeyRepeat(KEY_RIGHT)  ? 1
                   : canvas_->CheckKeyRepeat(KEY_LEFT) ? -1
                                                       : 0;
        amount_ = std::clamp(amount_ + 10 * step, 0, MAX_AMOUNT);
    }
    return true;
}

int DemoForm::GetTouchValue(int type, int index) {
    if (type == VALUE_SELECT) return list_.GetCursorIndex();
    return type == VALUE_1 ? volume_ : MyFormBase::GetTouchValue(type, index);
}

void DemoForm::SetTouchValue(int type, int value) {
    if (type == VALUE_SELECT)
        list_.SetCursorIndex(value);
    else if (type == VALUE_1)
        volume_ = value;
    else
        MyFormBase::SetTouchValue(type, value);
}

bool DemoForm::OnTouchEvent(const TouchEvent& e) {
    int id = e.component ? e.component->id : -1;
    if (id == ID_BUTTON && e.type == TouchEvent::TYPE_CLICK)
        Press(TouchNumberOf(e.component->value));
    if (id == ID_LIST) list_.OnTouchList(e);
    if (id != ID_CAMERA) return true;
    if (page_ == PAGE_LIST) list_.OnTouchCamera(e);
    if (page_ != PAGE_PINCH) return false;
    switch (e.type) {
        case TouchEvent::TYPE_GRID_DRAG:
            pictureX_ += e.dx, pictureY_ += e.dy;
            break;
        case TouchEvent::TYPE_PINCH_START:
            zoomBefore_ = zoom_;
            break;
        case TouchEvent::TYPE_PINCH:
            zoom_ = std::clamp(zoom_ + e.pinch, 50, 400);
            break;
        default:
            break;
    }
    return false;
}

void DemoForm::Press(int button) {
    switch (button) {
        case BUTTON_FORM:
            FormBase::Push(std::make_shared<DemoForm>(depth_ + 1));
            break;
        case BUTTON_QUESTION:
            Push("にしんはいかが?", "いいえ\tはい");
            break;
        case BUTTON_TOAST:
            Toast::Add("にしんが届きました", Toast::COLOR_AQUA);
            break;
        default:
            formMan_->ShowTerminationDialog();
    }
}

// ---- Pictures

void DemoForm::Draw(Graphics& g) {
    MyFormBase::Draw(g);
    DrawScreenFilter(g, Graphics::BLACK, 64);
    DrawWindow(g, AppData::WINDOW_BASE, fmt::format("{} {}", AppData::LT("部品見本"), depth_), 0,
               255, AppData::WINDOW_FLAG_CANCEL_BUTTON);
    if (page_ == PAGE_CONTROLS)
        DrawControls(g);
    else if (page_ == PAGE_LIST)
        DrawList(g);
    else if (page_ == PAGE_PINCH)
        DrawPicture(g);
    else
        DrawWidgets(g);
    g.SetOrigin(0, 0);
}

void DemoForm::DrawControls(Graphics& g) {
    // An amount between two buttons: kinds, values and keys belong together.
    DrawBox(g, 12, TOP, WIDTH - 24, 52);
    auto key = [](int code) { return TouchOption::Create().Keys({code}).Margin(8, 8, 8, 8); };
    GameView::AddTouch(g, ID_MINUS2, 40, TOP + 4, 20, 20, 0, key(KEY_LEFT));
    GameView::AddTouch(g, ID_PLUS2, WIDTH - 60, TOP + 4, 20, 20, 0, key(KEY_RIGHT));
    DrawNumImage(g, AppData::Comma(amount_), GOLD_DIGITS, WIDTH / 2, TOP + 14, {.anchor = MIDDLE});
    AppData::DrawHorizontalMeter(g, Set(AppData::RSRES_GAUGE), STAMINA_BAR, 68, TOP + 32,
                                 amount_ * 100 / MAX_AMOUNT);

    // A slider
    g.SetColor(AppData::DEF_COLOR_BROWN);
    g.DrawString("音量", 20, TOP + 64);
    GameView::AddTouch(g, ID_TRACKBAR, 70, TOP + 60, 120, 16, VALUE_1,
                       TouchOption::Drag(70 + g.GetOriginX(), TOP + 60 + g.GetOriginY(), 120, 16,
                                         MAX_VOLUME + 1, 1));
    DrawNumImage(g, volume_, SMALL_DIGITS, 206, TOP + 65);

    // Buttons of one sprite: drawn and registered in one go
    constexpr const char* LABELS[] = {"もう1枚", "質問", "お知らせ", "終了"};
    for (int i = 0; i < int(std::size(LABELS)); i++) {
        int x = 20 + i % 2 * 102, y = TOP + 88 + i / 2 * 32;
        DrawTouchButton(g, Com(), ROW_BUTTON, x, y, {.kind = ID_BUTTON, .value = VALUE_BUTTON | i});
        g.DrawString(LABELS[i], float(x + 47), float(y + 11), MIDDLE, AppData::DEF_COLOR_BROWN);
    }
    g.SetColor(AppData::DEF_COLOR_BROWN);
    g.DrawString(AppData::LT("<0>回休みました", pauses_), WIDTH / 2, TOP + 162,
                 Graphics::ANCHOR_CENTER);
}

void DemoForm::DrawList(Graphics& g) {
    constexpr int X = 14, Y = TOP + 4, W = 196;
    list_.DrawScrollBar(g, X + W + 4, Y, true);
    list_.AddAreaTouch(g, X, Y, W);
    list_.ClipRect(g, X, Y, W);
    list_.ForEachVisible(X, Y, [&](int index, int x, int y) {
        DrawBox(g, x, y, W, ROW_HEIGHT);
        if (index == list_.GetCursorIndex())
            g.DrawRect2(float(x), float(y), W, ROW_HEIGHT, AppData::DEF_COLOR_ORANGE);
        DrawSprite(g, Com(), POINTS, float(x + 8), float(y + 7), {.frame = 1 + index % 6});
        DrawNumImage(g, index + 1, GOLD_DIGITS, x + 40, y + 10);
        if (index == chosen_)
            g.DrawString("決定", float(x + W - 12), float(y + 9), Graphics::ANCHOR_RIGHT,
                         AppData::DEF_COLOR_BROWN);
        list_.AddElementTouch(g, x, y, W, Y, index);
    });
    list_.PopClip(g);
}

void DemoForm::DrawPicture(Graphics& g) {
    constexpr int X = 12, Y = TOP, W = WIDTH - 24, H = 160;
    DrawBox(g, X, Y, W, H);
    g.ClipRect(X + 3, Y + 3, W - 6, H - 6, true);
    DrawSprite(g, Set(AppData::RSRES_BUILDING), 0, float(X + W / 2 + pictureX_),
               float(Y + H * 2 / 3 + pictureY_), {.frame = 0, .layer = 0, .scale = zoom_});
    g.PopClip();
    GameView::AddTouch(g, ID_CAMERA, X, Y, W, H, 0, TouchOption::Drag(1, 1));
    DrawNumImage(g, fmt::format("{}%", zoom_), SMALL_DIGITS, X + W - 8, Y + 8,
                 {.anchor = Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_TOP});
}

// Rows, buttons and figures of many screens
void DemoForm::DrawWidgets(Graphics& g) {
    DrawHumanListBox(
        g, 14, TOP + 4,
        {.name = "国王はな子", .rank = 3, .drawFigure = [this](Graphics& box, int x, int y) {
             DrawChara(box, x, y, 38, frame_, 28);
         }});
    DrawHumanListBox(g, 14, TOP + 50, {.name = "空き", .empty = true});
    DrawButton(g, "<pic=money>決定", 14, TOP + 98, 100, ID_KEYCLICK, VALUE_KEY | KEYID_SOFT1);
    DrawCoinButton(g, "決定", 120, 126, TOP + 98, ID_KEYCLICK, VALUE_KEY | KEYID_SOFT1);
    DrawStaminaBox(g, "25/30", 14, TOP + 130, 78, 24, AppData::Rgb(0xC9, 0xC9, 0xC9),
                   AppData::Rgb(0xF1, 0xF1, 0xF1));
    DrawItemStockAndNum(g, 12, 30, 120, TOP + 142, Graphics::ANCHOR_RIGHT);
    DrawItemStockAndNum(g, 30, 30, 150, TOP + 142, Graphics::ANCHOR_RIGHT);
    DrawCoinDepositBox(g, 14, TOP + 160, "coin_gold", 42);
    DrawFukidashiMini(g, "決定", 190, TOP + 172);
}

}  // namespace game
