/*
 * Asks for a text through the host's input and hands it back once it has passed the checks. With
 * the callback version of Show, Start makes the panel current_, Update notices the end of the
 * input, and OnClosed either opens it again or calls the callback; the waiting Show loops over
 * AskInput instead. Both ways share Request, which offers text_, and Accept, which cleans and
 * checks the text and keeps a refused one in text_ for the next attempt.
 */
#include "app/main_panel.h"

#include <algorithm>

#include "app/dialog.h"
#include "base/config.h"
#include "base/string_util.h"
#include "base/text.h"
#include "graphics/font.h"
#include "host/host.h"
#include "host/pixel_font.h"
#include "language/language.h"

namespace morvo {

bool FepPanel::Update() {
    if (!Host::Get().InputDone()) return false;
    // current_ may be the last owner, so open keeps the panel alive until the end of this method.
    // It is cleared before OnClosed because Start may set it again there.
    Ref<FepPanel> open = std::exchange(current_, nullptr);
    Host::InputResult result = Host::Get().TakeInput();
    text_ = result.text;
    Language::AddPlayerText(text_);
    OnClosed(result.confirmed ? std::optional(result.text) : std::nullopt);
    return true;
}

void FepPanel::Start() {
    current_ = shared_from_this();
    Host::Get().OpenInput(Request());
}

Host::InputRequest FepPanel::Request() const {
    return {.title = title_,
            .text = text_,
            .mode = inputMode_,
            .yes = Language::TranslateSoftLabel(Language::TranslateText("決定")),
            .no = Language::TranslateSoftLabel(Language::TranslateText("戻る")),
            .maxLength = maxLength_};
}

// Removes the marks everywhere, not just at the end.
static std::string WithoutEndMarks(std::string text) {
    std::erase(text, MainPanel::END_MARK);
    return text;
}

Ref<MainPanel> MainPanel::Create(const std::string& label, const std::string& defaultText,
                                 int maxLength, InputMode mode, const std::string& itemName) {
    auto panel = std::make_shared<MainPanel>();
    panel->title_ = Language::TranslateText(label, true);
    panel->originalText_ = defaultText;
    panel->itemName_ = itemName;
    panel->inputMode_ = mode;
    panel->maxLength_ = maxLength;
    panel->endMark_ = mode == KANA;
    panel->trim_ = mode != KANA;
    // Japanese text is measured in columns, so 12 allows 12 narrow or 6 wide letters. In other
    // languages the limit is the drawn width of 12 letters w. GetLength uses the same units.
    panel->limit_ = Language::Japanese()
                        ? maxLength
                        : int(Font().StringWidth(std::string(size_t(maxLength), 'w')));
    // The input shows the text without marks and, outside Japanese, shortened until it fits.
    // originalText_ stays whole, so that Accept can return it if the player changes nothing.
    std::string text = WithoutEndMarks(defaultText);
    while (!Language::Japanese() && panel->GetLength(text) > panel->limit_)
        text = FirstCodePoints(text, CountCodePoints(text) - 1);
    panel->text_ = panel->defaultText_ = text;
    return panel;
}

int MainPanel::GetLength(std::string_view text) const {
    return Language::Japanese() ? CountColumns(text) : int(Font().StringWidth(text));
}

void MainPanel::Show(OnFinishMethod onFinish) {
    onFinish_ = std::move(onFinish);
    Canvas& canvas = Canvas::GetInstance();
    // Saved here and not in Start: when OnClosed starts again after a refusal, the labels are
    // already blank.
    for (int i = 0; i < 4; i++) softLabels_[i] = canvas.GetSoftLabel(i);
    canvas.SetSoftLabel("", "", {}, {});
    canvas.UpdateSoftLabel();
    Start();
}

std::optional<std::string> MainPanel::Check(const std::string& text) const {
    using Language::LT;
    auto refuse = [](std::string_view letters) {  // shows the letters as they were typed
        return StringUtil::Replace(Language::TranslateText("システムの都合上 <0> は使えません"),
                                   "<0>", letters);
    };
    if (text.find("';") != std::string::npos) return refuse("';");
    if (Trim(WithoutEndMarks(text)).empty()) return LT("<0>を入力して下さい", itemName_);
    if (ToCodePoints(text).find_first_of(prohibition_) != std::u32string::npos) {
        std::string list;
        for (char32_t c : prohibition_) {
            if (!list.empty()) list += ' ';
            AppendCodePoint(list, c);
        }
        return refuse(list);
    }
    // A letter that the font does not have cannot be shown in the answer, either.
    const PixelFont& font = *Font().GetLetters().font;
    std::u32string letters = ToCodePoints(WithoutEndMarks(text));
    auto unknown = std::ranges::find_if(letters, [&](char32_t c) { return !font.Has(c); });
    // Counts code points from 1: if the font lacks the third letter, its index 2 becomes 3 in the
    // message.
    if (unknown != letters.end()) return refuse(LT("<0>文字目", unknown - letters.begin() + 1));
    bool trial = Config::DEBUG && inputMode_ == NUMBER;  // developers test large amounts
    if (GetLength(text) > limit_ && !trial) {
        if (!Language::Japanese()) return LT("内容を短くして下さい");
        return inputMode_ == KANA ? LT("全角<0>文字以内にして下さい", maxLength_ / 2)
                                  : LT("<0>文字以内にして下さい", maxLength_);
    }
    return std::nullopt;
}

std::optional<std::string> MainPanel::Show() {
    while (true) {
        Host::InputResult result = Host::Get().AskInput(Request());
        if (!result.confirmed) return std::nullopt;
        Language::AddPlayerText(result.text);
        if (Accept(result.text)) return result.text;
    }
}

// Japanese keyboards can type digits and letters as wide as Japanese ones.
static std::string ToNarrow(std::string_view text) {
    constexpr char32_t kFirst = U'！', kLast = U'～', kSpace = U'\u3000';
    std::u32string letters = ToCodePoints(text);
    // The wide letters have the same order as ASCII, so one distance fits them all: U+FF21, the
    // wide A, becomes 0x41. The wide space lies outside this range.
    for (char32_t& c : letters)
        if (c >= kFirst && c <= kLast)
            c = c - kFirst + U'!';
        else if (c == kSpace)
            c = U' ';
    return FromCodePoints(letters);
}

bool MainPanel::Accept(std::string& text) {
    std::ranges::replace(text, '\n', ' ');
    if (inputMode_ != KANA) {
        // Comes first, so that wide spaces and commas are erased too: a NUMBER typed as １，０００
        // becomes 1,000 and then 1000.
        text = ToNarrow(text);
        std::erase(text, ' ');  // people write long numbers and codes in groups
    }
    if (inputMode_ == NUMBER) std::erase(text, ',');
    if (trim_) text = std::string(Trim(text));
    if (auto problem = Check(text)) {
        Dialog dialog(Dialog::DIALOG_WARNING, "ﾒｯｾｰｼﾞ");
        dialog.SetText(*problem);
        dialog.Show();
        text_ = text;
        return false;
    }
    // An unchanged text returns as it was given, with or without a mark; a changed one gets a
    // mark. Without endMark_ the loop takes the marks off the end in both cases.
    text = text == defaultText_ ? originalText_ : text + END_MARK;
    if (!endMark_)
        while (text.ends_with(END_MARK)) text.pop_back();
    return true;
}

void MainPanel::OnClosed(std::optional<std::string> text) {
    if (text && !Accept(*text)) return Start();
    Canvas& canvas = Canvas::GetInstance();
    canvas.SetSoftLabel(softLabels_[0], softLabels_[1], softLabels_[2], softLabels_[3]);
    canvas.UpdateSoftLabel();
    // onFinish_ is emptied before the call, so that the callback can show this panel again with a
    // new one.
    if (auto finish = std::exchange(onFinish_, nullptr)) finish(std::move(text));
}

}  // namespace morvo
