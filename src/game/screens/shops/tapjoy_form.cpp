/*
 * Runs a form in one of two modes. For the offer wall and videos it shows a loading banner,
 * requests the content once and closes when the offer state is Failed or None. For a diamond
 * balance or a currency sale it draws a report that unfolds with frame_ and waits for the select
 * key; confirming it gives the diamonds or opens the offer wall. The static functions all open the
 * form through Open, which refuses a second form of the same type.
 */
#include "game/screens/shops/tapjoy_form.h"

#include <algorithm>

#include "app/canvas.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/form_manager.h"
#include "game/common/loading_banner.h"
#include "game/common/soft_labels.h"
#include "game/common/sound.h"
#include "game/progress/my_tapjoy.h"
#include "game/screens/open.h"
#include "game/screens/sub_form.h"
#include "game/view/game_view.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"
#include "graphics/text_layout.h"
#include "host/morvo_plugin.h"
#include "io/asset_reader.h"
#include "language/language.h"

namespace game {
namespace {

constexpr int MAKET_ITEM_GET_END_FRAME = 25;   // the text appears …
constexpr int MAKET_ITEM_GET_END_FRAME2 = 50;  // … and can be confirmed
constexpr int SE_GET = AppData::RESSOUND_SND_JINGLE_HAPPY;

// These values are passed to DrawSeb as sprite numbers, so their order has to match the archive.
enum {  // sprites of "billing.dat"
    RESBILLING_OWNER_L,
    RESBILLING_OWNER_R,
    RESBILLING_TICKET,
    RESBILLING_TALK_ASSIST00R,
    RESBILLING_TALK_ASSIST01R,
    RESBILLING_FOUNDATION,
    RESBILLING_JUMP_ASSIST00,
    RESBILLING_JUMP_ASSIST01,
    RESBILLING_GET,
    RESBILLING_EFFECT00,
};

}  // namespace

TapjoyForm::TapjoyForm(Type type, std::string text)
    : MyFormBase(FORMID_TAPJOY), type_(type), text_(std::move(text)) {}
// Defined here and not in the header, because the unique_ptr to LoadingBanner needs the complete
// type to destroy it.
TapjoyForm::~TapjoyForm() = default;

// ---- Opening

bool TapjoyForm::AlreadyTapjoyForm(Type type) {
    const FormManager& forms = FormManager::GetInstance();
    // The cast gives null for other kinds of form, which are skipped. Only an equal type counts,
    // so a report and the offer wall may be open at the same time.
    for (int i = 0; i < forms.GetFormsNum(); i++)
        if (auto* form = dynamic_cast<TapjoyForm*>(forms.GetForm(i)); form && form->type_ == type)
            return true;
    return false;
}

bool TapjoyForm::Open(Type type, std::string text) {
    return !AlreadyTapjoyForm(type) &&
           AppData::Push(std::make_shared<TapjoyForm>(type, std::move(text)));
}

void TapjoyForm::ShowOfferwall() {
    // While the restriction applies, a dialog explains how to lift it and no offer wall is opened.
    if (!MorvoPlugin::IsTapjoyRestriction()) return void(Open(TYPE_OFFERWALL));
    AppData::Push(
        MakeDialog("Tapjoyの機能をご利用する際には\n"
                   "追跡型広告制限を解除し、アプリを再起動してください。\n"
                   "設定アプリ > プライバシー > 広告 > 追跡型広告制限"));
}

void TapjoyForm::ShowCurrencySale(std::string_view value) {
    // Keeps what follows the first underscore: "currencysale_A_B" gives "A_B". Without an
    // underscore the text is empty, and the report then shows its headline alone.
    size_t at = value.find('_');
    Open(TYPE_CURRENCYSALE, at == value.npos ? "" : std::string(value.substr(at + 1)));
}

bool TapjoyForm::AcquireBalance() {
    // The result is also false if there is a balance but its report is already open.
    return MyTapjoy::GetInstance().GetBalance() > 0 && Open(TYPE_GET_TAP_JOY);
}

// ---- The form

bool TapjoyForm::Init() {
    MyFormBase::Init();
    SetSoftLabel(AppData::SOFT_NONE, AppData::SOFT_NONE);
    // The balance is noted once, so the number on the screen is the number given at the end, even
    // if the balance changes in between.
    balance_ = MyTapjoy::GetInstance().GetBalance();
    if (type_ == TYPE_GET_TAP_JOY && balance_ < 1) return Pop();
    // Either the banner or the pictures are created, not both, and Draw takes an existing banner
    // as the sign for waiting. If the archive can't be read, pictures_ stays null and the report
    // appears with its text but without these sprites.
    if (!IsReport()) {
        banner_ = std::make_unique<LoadingBanner>();
    } else if (auto archive = AssetReader::GetData("billing.dat")) {
        pictures_ = std::make_shared<ResourceManager>();
        pictures_->Load(std::move(*archive));
    }
    return true;
}

bool TapjoyForm::Update() {
    MyFormBase::Update();
    return IsReport() ? UpdateReport() : WaitForContent();
}

bool TapjoyForm::WaitForContent() {
    banner_->Update();
    MyTapjoy& tapjoy = MyTapjoy::GetInstance();
    // std::exchange returns the old value and sets the flag, so the content is requested on the
    // first update only.
    if (!std::exchange(hasAsked_, true)) {
        if (type_ == TYPE_OFFERWALL) tapjoy.ShowOffers();
        if (type_ == TYPE_MOVIEAD) tapjoy.ShowMovie();
        if (type_ == TYPE_FREEMOVIE) tapjoy.ShowFreeMovie();
    }
    // The state is read after the request, because None also ends the wait and closes the form.
    Tapjoy::OfferState state = tapjoy.GetOfferState();
    if (state == Tapjoy::OfferState::Failed) Push("通信に失敗しました");
    bool isOver = state == Tapjoy::OfferState::Failed || state == Tapjoy::OfferState::None;
    return !isOver || Pop();
}

bool TapjoyForm::UpdateReport() {
    // The jingle starts twice, on the first update and again four updates later.
    if (frame_ == 0 || frame_ == 4) AppData::PlaySe(SE_GET);
    frame_++;
    if (frame_ >= MAKET_ITEM_GET_END_FRAME2) Sprites().seb[RESCOM_SEB_PUSH]->Frame();
    if (!canvas_->CheckKeyPulse(KEY_SELECT)) return true;
    // A press during the animation only jumps to its end; it takes another press to confirm.
    if (frame_ < MAKET_ITEM_GET_END_FRAME2) {
        frame_ = MAKET_ITEM_GET_END_FRAME2;
        return true;
    }
    // The diamonds are given only on confirmation. The sale's form is still open when it calls
    // ShowOfferwall, which works because AlreadyTapjoyForm compares types.
    if (type_ == TYPE_GET_TAP_JOY)
        MyTapjoy::GetInstance().GiveBalance(balance_);
    else
        ShowOfferwall();
    return Pop();
}

// The back key confirms a report. Offers and videos have a close button of their own.
bool TapjoyForm::ProcessBackKey() {
    // The key becomes a click on select, which UpdateReport reads, so going back also skips the
    // animation first and confirms afterwards.
    if (IsReport()) Canvas::GetInstance().KeyClick(KEY_SELECT);
    return true;
}

void TapjoyForm::Draw(Graphics& g) {
    MyFormBase::Draw(g);
    if (banner_) return banner_->Draw(g, LoadingBanner::DISP_TYPE_LOAD);
    g.PushOrigin(0, 0, false);
    DrawReport(g);
    g.PopOrigin();
    // Only reports get here, so the touch area does not exist while the banner is shown.
    GameView::AddTouch(ID_DLGCMD);
}

void TapjoyForm::DrawReport(Graphics& g) const {
    using AppData::Rgb;
    constexpr int kLeft = 8, kTop = 26, kWidth = 214, kHeight = 110, kLower = 13;
    constexpr int kText = Rgb(55, 55, 55);
    DrawWindow(g, AppData::WINDOW_DIALOG, "報告", kLower);
    DrawBox(g, kLeft, kTop, kWidth, kHeight, {Rgb(0xD1, 0x98, 0x5C), Rgb(0xFC, 0xF4, 0xC8)});
    // Positions are relative to the corner of the box, and without pictures nothing is drawn.
    auto draw = [&](int sprite, int x, int y, int frame) {
        if (pictures_) pictures_->DrawSeb(g, kLeft + x, kTop + y, sprite, frame);
    };
    draw(RESBILLING_FOUNDATION, 4, 6, 0);
    // Frames 4 to 19 give pictures 0 to 3, each held for four frames.
    if (frame_ >= 4 && frame_ < 20) draw(RESBILLING_EFFECT00, 32, 23, (frame_ - 4) / 4);
    draw(RESBILLING_JUMP_ASSIST01, 46, 70, std::max(frame_ - 20, 0));
    draw(RESBILLING_GET, 44, 18, 0);

    // The text unrolls from its upper edge.
    auto unroll = [&](const std::string& text, int y, int height, int shown) {
        constexpr int kX = kLeft + 90, kW = kWidth - 94;
        // The text is laid out at its full height and only the clip grows, so lines do not move
        // while they appear. The clamp handles the negative values before the start.
        g.PushClip(kX, y, kW, std::clamp(shown, 0, height));
        TextLayout::Draw(g, text, kX, y, kW, height, kText, 2, kMiddle);
        g.PopClip();
    };
    if (type_ == TYPE_GET_TAP_JOY) {
        draw(RESBILLING_TICKET, 24, 15, 0);
        // The frame is capped at 10, after which the offset no longer changes. The clip hides the
        // part of the text that is still outside its column.
        int slide = Graph::Easing(-80, 0, 10, std::min(frame_, 10), -80);
        g.PushClip(kLeft + 90, kTop + 16, kWidth - 94, 16);
        g.DrawString(Language::LT("ダイヤ") + " " + Language::LT("<0>個", balance_),
                     kLeft + 150 + slide, kTop + 16, Graphics::ANCHOR_CENTER, Rgb(0, 128, 255));
        g.PopClip();
        // One more pixel row shows per frame: none at frame 25 and all 34 at frame 59.
        unroll(Language::LT("アイテムが無事に<br>届きました"), kTop + 41, 34,
               frame_ - MAKET_ITEM_GET_END_FRAME);
    } else {
        std::string news = Language::LT("カレンシーセールが\n始まりました！");
        // Two more pixel rows show per frame, starting after frame 10 and reaching all 68 at frame
        // 44.
        unroll(text_.empty() ? news : news + "\n\n" + text_, kTop + 9, 68, 2 * frame_ - 20);
    }
    // The rest is shown only once a press would confirm the report.
    if (frame_ < MAKET_ITEM_GET_END_FRAME2) return;
    if (type_ == TYPE_CURRENCYSALE) {
        DrawBox(g, 0, 150, 230, 24, {Rgb(0xD1, 0x98, 0x5C), Rgb(0xFC, 0xF4, 0xC8)});
        g.PushFont(10);
        g.DrawString("この後、オファーウォールが表示されるよ", 115, 162, kMiddle, Graphics::BLACK);
        g.PopFont();
    }
    Sprites().DrawSeb(g, 210, 124, RESCOM_SEB_PUSH);
}

}  // namespace game
