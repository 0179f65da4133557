/*
 * Shows sample interface parts on five pages and lets input change them. OnDraw paints the current
 * page and registers its touch areas while painting; their ids and values come back through
 * OnButton, OnTouch and SetTouchValue. These change plain integer members, which the next drawing
 * reads, so no handler draws by itself. Arrow keys and arrow buttons meet in Change.
 * AddExpectation compares the same integers with the words of a play script, so a script can check
 * what an input did.
 */
#include "game/debug/demo_form.h"

#include <algorithm>

#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/form_ids.h"
#include "game/common/form_manager.h"
#include "game/common/number_text.h"
#include "game/common/resource_sets.h"
#include "game/common/soft_labels.h"
#include "game/common/window_types.h"
#include "game/screens/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/list_box.h"
#include "game/screens/widgets/status.h"
#include "game/view/amount.h"
#include "game/view/game_view.h"
#include "game/view/meters.h"
#include "game/view/number_image.h"
#include "game/view/popup_system.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/toast.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "host/host.h"

namespace game {

namespace {

constexpr int kWidth = 236, kTop = 24;  // of the window; where its content begins
constexpr int kMaxAmount = 9999, kMaxVolume = 5;
constexpr int kListLength = 40;

}  // namespace

DemoForm::DemoForm(int depth) : SubForm({.type = TYPE_DEMO, .left = SOFT_NEXT}), depth_(depth) {}

// The handler answers with an empty text when the value matches, otherwise with the reason why it
// does not.
void DemoForm::AddExpectation() {
    Host::Get().AddExpectation("demo", [](const std::string& wanted) -> std::string {
        // Maps the word in a script to a member. A new value needs only an entry here. The first
        // name that the wanted text starts with wins, so no name may be the beginning of a later
        // one.
        static constexpr struct {
            std::string_view name;
            int DemoForm::*value;
        } kValues[] = {{"page", &DemoForm::page_},     {"amount", &DemoForm::amount_},
                       {"volume", &DemoForm::volume_}, {"chosen", &DemoForm::opened_},
                       {"zoom", &DemoForm::zoom_},     {"pauses", &DemoForm::pauses_}};
        // Looked up at every check instead of captured, because forms come and go. When several
        // demos are stacked, the top one answers.
        const auto* form = dynamic_cast<DemoForm*>(FormManager::GetInstance().GetTopForm());
        if (!form) return "the demo is not on top";
        for (const auto& [name, value] : kValues)
            if (wanted.starts_with(name)) {
                // Name and number are compared as one text. With an amount of 1234, "amount 1234"
                // passes, "amount 1200" gives "it is amount 1234", and "amount 01234" fails too.
                std::string found = fmt::format("{} {}", name, form->*value);
                return found == wanted ? "" : "it is " + found;
            }
        return "the demo has no such value";
    });
}

void DemoForm::OnInit() {
    // Sets that are already loaded are skipped, so stacking more demo forms loads nothing twice.
    for (int set : {AppData::RSRES_COM, AppData::RSRES_COM2, AppData::RSRES_GAME,
                    AppData::RSRES_GAUGE, AppData::RSRES_BUILDING, AppData::RSRES_EFFECT})
        if (!AppData::GetResourceManager(set)) AppData::LoadResource(set);  // over the title
    // Counted from 0, this is the 22, the largest of the sample values.
    graph_.SetHighlightValueIndex(7);
    list_.Show(kListLength);
}

// ---- Keys and touches

void DemoForm::OnUpdate() {
    // On the other pages the frame is reset at every update, so the graph starts anew whenever its
    // page is opened.
    page_ == PAGE_GRAPH ? graph_.Update() : graph_.ResetFrame();
    PopupSystem::GetInstance().Update();
    if (page_ != PAGE_CONTROLS) return;
    if (canvas_->CheckKeyRepeat(KEY_RIGHT)) Change(10);
    if (canvas_->CheckKeyRepeat(KEY_LEFT)) Change(-10);
}

void DemoForm::OnSelect() {
    // Without the page check, a choice on another page could change the marked row.
    if (auto index = list_.chosen(); index && page_ == PAGE_LIST) opened_ = *index;
}

void DemoForm::OnButton(int button) {
    switch (button) {
        case MORE_FORMS:
            Push(std::make_shared<DemoForm>(depth_ + 1));
            break;
        case QUESTION:
            Ask("にしんはいかが?", [] { Toast::Add("にしんが届きました", Toast::COLOR_AQUA); });
            break;
        case TOAST:
            Toast::Add("にしんが届きました", Toast::COLOR_AQUA);
            break;
        case POPUP:
            PopupSystem::GetInstance().CreatePopup(Popup::Type::Assist, RESCOM2_IMG_WREN,
                                                   "にしんが届きました");
            break;
        case QUIT:
            formMan_->ShowTerminationDialog();
            break;
        case HOW_MANY:
            Push(MakeCountDialog("いくつ購入しますか?", "購入\t戻る", 12, 7));
            break;
        default:
            // LESS and MORE end here. Any other button id without a case would lower the amount,
            // so a new button needs its own case.
            Change(button == MORE ? 10 : -10);
    }
}

// Steps stop at the ends instead of being refused: 9995 + 10 gives 9999, and 4 - 10 gives 0.
void DemoForm::Change(int amount) { amount_ = std::clamp(amount_ + amount, 0, kMaxAmount); }

// A slider reads and changes a value of its form.
int DemoForm::GetTouchValue(int type, int index) {
    // VALUE_1 is the type under which DrawControls registers the volume slider. The base class
    // answers for all other types.
    return type == VALUE_1 ? volume_ : SubForm::GetTouchValue(type, index);
}
void DemoForm::SetTouchValue(int type, int value) {
    // The cast to void gives both branches the same type. The value is stored unchecked; its range
    // comes from the number of slider steps in DrawControls.
    type == VALUE_1 ? void(volume_ = value) : SubForm::SetTouchValue(type, value);
}

bool DemoForm::OnTouch(const TouchEvent& e) {
    if (e.component->id != ID_CAMERA) return true;
    switch (e.type) {
        case TouchEvent::TYPE_GRID_DRAG:
            // The offset has no limit. A picture dragged out of its frame is hidden by the
            // clipping in DrawPicture.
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

// ---- Pictures

void DemoForm::OnDraw(Graphics& g) {
    DrawWindow(g, fmt::format("{} {}", AppData::LT("部品見本"), depth_), CLOSE_BUTTON);
    if (page_ == PAGE_CONTROLS)
        DrawControls(g);
    else if (page_ == PAGE_LIST)
        DrawList(g);
    else if (page_ == PAGE_PINCH)
        DrawPicture(g);
    else if (page_ == PAGE_WIDGETS)
        DrawWidgets(g);
    else
        DrawGraph(g);
}

void DemoForm::DrawGraph(Graphics& g) {
    graph_.Draw(g, (kWidth - BarGraph::WIDTH) / 2, kTop + 50);
    DrawButton(g, "お知らせ", 68, kTop + 120, POPUP);
    PopupSystem::GetInstance().Draw(g, GetGameHeight() - 34);  // above the keys
}

void DemoForm::DrawControls(Graphics& g) {
    // An amount between two arrows
    DrawBox(g, 12, kTop, kWidth - 24, 52, {AppData::DEF_COLOR_LIGHT_BROWN, AppData::ColorWhite});
    DrawArrow(g, 50, kTop + 18, false, LESS, loopCounter_);
    DrawArrow(g, kWidth - 50, kTop + 18, true, MORE, loopCounter_);
    DrawNumImage(g, AppData::Comma(amount_), RESCOM_SEB_NUM_BLUE, kWidth / 2, kTop + 14,
                 {.anchor = kMiddle});
    // Whole percent, rounded down: 1234 gives 12, and 9998 still gives 99, so only the maximum
    // fills the meter. Multiplying first keeps the division from yielding 0.
    AppData::DrawHorizontalMeter(g, Sprites(AppData::RSRES_GAUGE), RESGAUGE_SEB_STAMINA, 68,
                                 kTop + 32, amount_ * 100 / kMaxAmount);

    // A slider
    g.SetColor(AppData::DEF_COLOR_BROWN);
    g.DrawString("音量", 20, kTop + 64);
    // The touch area is relative to the window, but the drag range needs the origin added. The six
    // steps stand for the volumes 0 to 5.
    GameView::AddTouch(g, ID_TRACKBAR, 70, kTop + 60, 120, 16, VALUE_1,
                       TouchOption::Drag(70 + g.GetOriginX(), kTop + 60 + g.GetOriginY(), 120, 16,
                                         kMaxVolume + 1, 1));
    DrawNumImage(g, volume_, RESCOM_SEB_NUM_S_01, 206, kTop + 65);

    // Buttons
    constexpr const char* kLabels[] = {"もう1枚", "質問", "お知らせ", "終了"};
    // The order of the labels must follow the enum Button from MORE_FORMS on, since the id is
    // computed from i. They fill two columns: i = 3 is QUIT, at x = 120 in the second row.
    for (int i = 0; i < int(std::size(kLabels)); i++)
        DrawButton(g, kLabels[i], 18 + i % 2 * 102, kTop + 88 + i / 2 * 32, MORE_FORMS + i);
    g.SetColor(AppData::DEF_COLOR_BROWN);
    g.DrawString(AppData::LT("<0>回休みました", pauses_), kWidth / 2, kTop + 162,
                 Graphics::ANCHOR_CENTER);
}

void DemoForm::DrawList(Graphics& g) {
    // The list calls this for its rows and supplies their places. The box has the cell size given
    // to list_ in the header. Icons repeat after six rows: index 5 shows frame 6, index 6 shows
    // frame 1 again.
    list_.Draw(g, 14, kTop + 4, [&](int index, int x, int y) {
        DrawBox(g, x, y, 196, 28, {AppData::DEF_COLOR_LIGHT_BROWN, AppData::DEF_COLOR_LIGHT_BEIGE});
        DrawSprite(g, Sprites(), RESCOM_SEB_POINTS, x + 8, y + 7, {.frame = 1 + index % 6});
        DrawNumImage(g, index + 1, RESCOM_SEB_NUM_BLUE, x + 40, y + 10);
        // opened_ starts at -1, so no row is marked until one has been chosen.
        if (index == opened_)
            g.DrawString("決定", x + 184, y + 9, Graphics::ANCHOR_RIGHT, AppData::DEF_COLOR_BROWN);
    });
}

void DemoForm::DrawPicture(Graphics& g) {
    constexpr int x = 12, y = kTop, w = kWidth - 24, h = 160;
    DrawBox(g, x, y, w, h, {AppData::DEF_COLOR_LIGHT_BROWN, AppData::ColorWhite});
    // Keeps a moved or enlarged picture inside the border. PopClip must follow, or later drawing
    // would be cut to this frame as well.
    g.ClipRect(x + 3, y + 3, w - 6, h - 6, true);
    DrawSprite(g, Sprites(AppData::RSRES_BUILDING), 0, x + w / 2 + pictureX_,
               y + h * 2 / 3 + pictureY_, {.frame = 0, .layer = 0, .scale = zoom_});
    g.PopClip();
    // Covers the whole frame wherever the picture has been dragged. OnTouch recognizes it by
    // ID_CAMERA.
    GameView::AddTouch(g, ID_CAMERA, x, y, w, h, 0, TouchOption::Drag(1, 1));
    DrawNumImage(g, fmt::format("{}%", zoom_), RESCOM_SEB_NUM_S_01, x + w - 8, y + 8,
                 {.anchor = Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_TOP});
}

// Rows, buttons and figures of many screens
void DemoForm::DrawWidgets(Graphics& g) {
    DrawHumanListBox(
        g, 14, kTop + 4,
        {.name = "国王はな子", .rank = 3, .drawFigure = [this](Graphics& box, int x, int y) {
             DrawChara(box, x, y, RESCOM2_SEB_CHARA_TALK_R, loopCounter_, RESCOM2_IMG_WREN);
         }});
    DrawHumanListBox(g, 14, kTop + 50, {.name = "空き", .empty = true});
    // Shares its id with a button on the controls page, so both show the same message without a
    // case of its own.
    DrawButton(g, "<pic=money>決定", 14, kTop + 98, TOAST,
               {.seb = RESCOM_SEB_BUTTON_WIDE, .width = 100});
    DrawButton(g, "決定", 126, kTop + 98, HOW_MANY, {.price = 120, .frame = loopCounter_});
    DrawStaminaBox(g, "25/30", 14, kTop + 130, 78, 24, AppData::Rgb(0xC9, 0xC9, 0xC9),
                   AppData::Rgb(0xF1, 0xF1, 0xF1));
    DrawItemStockAndNum(g, 12, 30, 120, kTop + 142, Graphics::ANCHOR_RIGHT);
    DrawItemStockAndNum(g, 30, 30, 150, kTop + 142, Graphics::ANCHOR_RIGHT);
    DrawCoinDepositBox(g, 14, kTop + 160, "coin_gold", 42);
    DrawFukidashiMini(g, "決定", 190, kTop + 172);
}

}  // namespace game
