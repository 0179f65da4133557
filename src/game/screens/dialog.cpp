/*
 * Draws dialogs with a message and a row of buttons and passes the player's choice on. Buttons,
 * select and back lead to Answer(), which stores the result, calls the callback and closes the
 * dialog. Subclasses replace DrawMessage() to put a number or jumping people into the message
 * area. CountDialog also catches its two arrows before they reach Answer().
 */
#include "game/screens/dialog.h"

#include "base/string_util.h"
#include "base/text.h"
#include "game/common/colors.h"
#include "game/common/soft_labels.h"
#include "game/screens/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/widgets/buttons.h"
#include "game/view/game_view.h"
#include "game/view/number_image.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

constexpr int kButtonStep = 116, kButtonY = 114;

// "<pic=money>120 Buy" is a button with a price.
std::optional<int> TakePrice(std::string& text) {
    constexpr std::string_view kTag = "<pic=money>";
    std::optional<int> price;
    // Removes each tag together with its number, and the first number becomes the price:
    // "<pic=money>120 Buy" gives 120 and leaves " Buy". A tag without digits stays in the text.
    for (size_t at = 0; (at = text.find(kTag, at)) != std::string::npos;) {
        size_t digits = text.find_first_not_of(' ', at + kTag.size());
        size_t end =
            digits == std::string::npos ? digits : text.find_first_not_of("0123456789", digits);
        if (end == std::string::npos) end = text.size();
        if (digits >= end) {
            // Steps over the tag that stays, or find() would return it again forever.
            at += kTag.size();
            continue;
        }
        if (!price) price = ParseInt(std::string_view(text).substr(digits, end - digits));
        text.erase(at, end - at);
    }
    return price;
}

}  // namespace

Dialog::Dialog(std::string_view text, std::string_view buttons, DialogResultMethod method,
               const DialogOptions& options)
    : SubForm({.type = TYPE_DIALOG, .offsetY = 13, .window = WINDOW_DIALOG, .layer = LAYER_NOTICE}),
      title_(options.title),
      text_(text),
      buttons_(StringUtil::Split(buttons, "\t")),
      method_(std::move(method)),
      select_(options.defaultSelect),
      softLabelLeft_(options.softLabelLeft),
      onSoftLabelLeft_(options.onSoftLabelLeft),
      toRead_(options.toRead) {}

void Dialog::OnInit() {
    if (toRead_ > 0) IgnoreTouches(toRead_);
    if (softLabelLeft_ != -1) SetSoftLabel(softLabelLeft_, AppData::SOFT_MODORU);
}

// A dialog whose only button is "OK" closes after a tap anywhere.
bool Dialog::TouchAnywhere() const {
    return buttons_.size() == 1 && Language::LT(buttons_[0]) == Language::LT("了解");
}

void Dialog::OnTurn(int step) {
    // At least 1, so that % never divides by zero. Adding `count` keeps a step back from going
    // negative: from button 0 of 3, step −1 gives (0 − 1 + 3) % 3 = 2.
    int count = std::max(int(buttons_.size()), 1);
    select_ = (select_ + step + count) % count;
    byKeys_ = true;
}

void Dialog::OnLabel() {
    if (onSoftLabelLeft_) onSoftLabelLeft_();
}

void Dialog::Answer(int button) {
    result_ = button;
    // The callback is taken out first, so it runs once at most. It runs before Pop(), when
    // `result_` is already set.
    if (auto method = std::exchange(method_, nullptr)) method(button);
    Pop();
}

void Dialog::OnDraw(Graphics& g) {
    DrawWindow(g, title_, CLOSE_BUTTON);
    DrawMessage(g);
    int n = int(buttons_.size());
    // The step includes a gap of 18, which the last button does not need: two buttons take 2 · 116
    // − 18 = 214, the width of the message box.
    int x = (winW_ - kButtonStep * n + 18) / 2;
    for (int i = 0; i < n; i++, x += kButtonStep) {
        std::string text = buttons_[i];
        // TakePrice() cuts the tag out of a copy, since `buttons_` is needed whole for the next
        // drawing. −1 stands for no price.
        int price = TakePrice(text).value_or(-1);
        DrawButton(g, text, x, kButtonY, i, {.price = price, .frame = loopCounter_});
        if (byKeys_ && i == select_) {
            Rect button = GetSpriteRect(Sprites(), RESCOM_SEB_BUTTON_00);
            DrawCursorRect(g, x - 1, kButtonY - 1, button.width + 2, button.height + 2,
                           loopCounter_);
        }
    }
    if (TouchAnywhere()) GameView::AddTouch(ID_DLGCMD);
}

void Dialog::DrawMessage(Graphics& g) { DrawMessageBox(g, text_); }

// ---- Dialogs that ask for a number

CountDialog::CountDialog(std::string_view text, std::string_view buttons, int maxCount,
                         int unitPrice)
    : Dialog(text, buttons, {}, {}), maxCount_(std::max(maxCount, 1)), unitPrice_(unitPrice) {}

// Counts from 0 for the % and then from 1 again, so the number wraps at both ends. With a maximum
// of 5, one more than 5 is (4 + 1 + 5) % 5 + 1 = 1, and one fewer than 1 is 5.
void CountDialog::Change(int step) { count_ = (count_ - 1 + step + maxCount_) % maxCount_ + 1; }

void CountDialog::OnButton(int button) {
    // The arrows use 10 and 11, above the indexes of the real buttons, so both kinds can share
    // this function.
    if (button == MORE || button == FEWER)
        Change(button == MORE ? 1 : -1);
    else
        Answer(button);
}

void CountDialog::OnUpdate() {
    if (canvas_->CheckKeyRepeat(KEY_UP)) Change(1);
    if (canvas_->CheckKeyRepeat(KEY_DOWN)) Change(-1);
}

void CountDialog::DrawMessage(Graphics& g) {
    constexpr int y = 86;
    // The two line breaks lift the centred text to make room for the number below it.
    DrawMessageBox(g, Language::LT(text_) + "<br><br>");
    // With a price the number moves 40 to the left, and the total stands on its right: 3 pieces at
    // 50 show 150.
    int x = unitPrice_ ? winW_ / 2 - 40 : winW_ / 2;
    DrawArrow(g, x - 34, y, false, FEWER, loopCounter_);
    DrawArrow(g, x + 34, y, true, MORE, loopCounter_);
    DrawNumImage(g, count_, RESCOM_SEB_NUM_BLUE, x, y, {.anchor = kMiddle});
    if (unitPrice_)
        TextLayout::Draw(g, fmt::format("<pic=coin_copper> {}", count_ * unitPrice_),
                         winW_ / 2 + 24, y - 8, 70, 16, AppData::ColorBlack, 0,
                         Graphics::ANCHOR_MIDDLE);
}

// ---- Coins

namespace {

class GetCoinDialog final : public Dialog {
  public:
    // The only button is the one that TouchAnywhere() looks for, so a tap anywhere closes this
    // dialog.
    explicit GetCoinDialog(int coins)
        : Dialog(Language::LT("コイン <0>枚 手に入れた！", coins), "了解", {}, {}) {}

  private:
    void DrawMessage(Graphics& g) override {
        constexpr int x = 8, y = 33;
        DrawMessageBox(g, text_);
        DrawSprite(g, Sprites(), RESCOM_SEB_COIN_MINI, x + 107, y + 20, {.anchor = kMiddle});
        DrawChara(g, x + 15, y + 66, RESCOM2_SEB_CHARA_JUMP, loopCounter_, RESCOM2_IMG_TOWNSMAN);
        DrawChara(g, x + 199, y + 66, RESCOM2_SEB_CHARA_JUMP, loopCounter_, RESCOM2_IMG_WREN);
    }
};

}  // namespace

SubFormRef MakeGetCoinDialog(int coins) { return std::make_shared<GetCoinDialog>(coins); }

void DialogBuildInvestRender(Graphics& g, int x, int y, int frame) {
    DrawChara(g, x + 18, y + 71, RESCOM2_SEB_CHARA_TALK_R, frame, RESCOM2_IMG_TOWNSMAN);
    DrawChara(g, x + 194, y + 71, RESCOM2_SEB_CHARA_TALK_L, frame, RESCOM2_IMG_TOWNSMAN);
}

void DrawMessageBox(Graphics& g, std::string_view text) {
    constexpr int x = 8, y = 33, width = 214, height = 75;
    DrawBox(g, x, y, width, height,
            {AppData::Rgb(0xC5, 0xCD, 0xDB), AppData::Rgb(0xF5, 0xFB, 0xF7)});
    g.PushFont(12);
    // The text goes through LT() here, so callers can pass an untranslated key.
    TextLayout::Draw(g, Language::LT(text), x + 4, y, width - 8, height,
                     AppData::Rgb(0x28, 0x28, 0x28), 6, kMiddle);
    g.PopFont();
}

SubFormRef MakeDialog(std::string_view text, std::string_view buttons, DialogResultMethod method,
                      const DialogOptions& options) {
    return std::make_shared<Dialog>(text, buttons, std::move(method), options);
}

SubFormRef MakeCountDialog(std::string_view text, std::string_view buttons, int maxCount,
                           int unitPrice) {
    return std::make_shared<CountDialog>(text, buttons, maxCount, unitPrice);
}

}  // namespace game
