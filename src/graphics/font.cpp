/*
 * Measures text and picks the pixel letters for a requested size. SetSize turns the request into
 * used pixels with the language's percentage, and GetLetters finds the letters for these, on which
 * the widths are based. Localize can reduce the size further for other languages, depending on the
 * text state, a lock and the configuration. The percentage, the offset, the stack of settings and
 * the lock are shared by all fonts.
 */
#include "graphics/font.h"

#include <algorithm>
#include <vector>

#include "base/config.h"
#include "base/text.h"
#include "graphics/graphics.h"
#include "graphics/text_format.h"
#include "graphics/text_layout.h"
#include "graphics/text_state.h"
#include "host/pixel_font.h"
#include "language/language.h"

namespace morvo {

namespace {

int fontScale = 100;
float fontOffset = 0;
std::vector<std::optional<bool>> localizeSettings;
bool localizeLocked = false;

}  // namespace

Font::Font() { SetSize(SIZE_SMALL, true); }

void Font::SetSize(int size, bool usePreset) {
    constexpr int kPresets[] = {12, 24, 30};
    size_ = size;
    // The percentage is applied here, so a font keeps its pixels when SetScale is called later. 12
    // at 80% gives 9.
    usedSize_ = (usePreset && size >= 0 && size < 3 ? kPresets[size] : size) * fontScale / 100;
}

void Font::Draw(Graphics& g, std::string_view text, float x, float y) const {
    g.PushFont(*this);
    g.DrawString(text, x, y);
    g.PopFont();
}

float Font::GetOffset() const { return fontOffset * float(fontScale) / 100; }
// Estimates the size before scaling and halves the difference: 9 pixels at 80% give (11 - 9) / 2 =
// 1.
int Font::GetInset() const { return (usedSize_ * 100 / fontScale - usedSize_) / 2; }

Font::Letters Font::GetLetters() const {
    Letters best{};
    int height = 0;
    // Tries the full size, then half of it doubled, and so on: for 24 pixels 24 and 2 x 12, but
    // not 3 x 8. The first pass always runs, so small sizes get letters too.
    for (int multiple = 1; multiple == 1 || usedSize_ / multiple >= 10; multiple++) {
        // Sizes below 10 pixels have only small capital letters. They are used only if nothing else
        // fits, and never because a language pack makes letters smaller: they are as wide.
        int size = usedSize_ / multiple;
        // The size before the language's percentage, rounded up: 9 at 80% gives 12.
        int asked = (size * 100 + fontScale - 1) / fontScale;
        if (size < 10 && std::max(size, asked) >= 8) size = 10;
        const PixelFont& font = PixelFont::Get(size, style_ == STYLE_BOLD);
        // If heights are equal, the smaller multiple stays, which has the finer letters.
        if (font.Size() * multiple <= height) continue;
        height = font.Size() * multiple;
        // Letters of 10 in a line of 9 start at -1, because the shift rounds down where a division
        // would give 0.
        best = {&font, multiple, (usedSize_ - height) >> 1};
    }
    return best;
}

int Font::Letters::Height() const { return font->Size() * multiple; }
bool Font::Shrink() {
    if (usedSize_ <= 10) return false;
    // Changes size_ too, because operator== does not look at usedSize_.
    size_ = --usedSize_;
    return true;
}

float Font::CharWidth(char32_t character) const {
    Letters letters = GetLetters();
    return float(letters.font->Find(character).advance * letters.multiple);
}

float Font::PlainWidth(std::string_view text) const {
    Letters letters = GetLetters();
    int widest = 0;
    // A line break resets `width`, while `widest` keeps the maximum so far. Empty text gives 0.
    for (int width = 0; !text.empty(); widest = std::max(widest, width))
        if (char32_t character = NextCodePoint(text); character == '\n')
            width = 0;
        else
            width += letters.font->Find(character).advance;
    return float(widest * letters.multiple);
}

float Font::StringWidthF(const TextFormat* format, std::string_view text) const {
    std::string_view translated = Language::Find(text);
    if (Graphics::PeekAutoTextLayout() && translated.find('<') != text.npos)
        return TextLayout::StringWidthF(format, *this, translated);
    // Works on a copy, so measuring leaves this font's size alone.
    Font font = *this;
    font.Localize(format);
    return font.PlainWidth(translated);
}
int Font::StringWidth(const TextFormat* format, std::string_view text) const {
    // The addend keeps a sum like 11.995 from being cut to 11.
    return int(StringWidthF(format, text) + 0.01f);
}
float Font::StringWidthF2(const TextFormat* format, std::string_view text) const {
    return TextLayout::StringWidthF(format, *this, text);
}
int Font::StringWidth2(const TextFormat* format, std::string_view text) const {
    return int(StringWidthF2(format, text) + 0.01f);
}

int Font::Localize(const TextFormat* format) {
    int old = usedSize_;
    if (Language::Japanese()) return 0;
    if (format && format->font != -1)
        SetSize(format->font, true);
    else if (IsNeedLocalizeScale())
        SetSize(GetLocalizeScale(), true);
    // Negative if the format asks for a larger font.
    return old - usedSize_;
}

// At least 1, because GetInset and GetLetters divide by it.
void Font::SetScale(int percent) { fontScale = std::max(1, percent); }
void Font::SetOffset(float offset) { fontOffset = offset; }
void Font::PushLocalizeSetting(bool scale) {
    // The stack keeps the previous value, which may be unset and then means the configured
    // default. Push and pop have to happen in the same text state.
    localizeSettings.push_back(std::exchange(TextState::Now().localizes, scale));
}
void Font::PopLocalizeSetting() {
    if (localizeSettings.empty()) return;
    TextState::Now().localizes = localizeSettings.back();
    localizeSettings.pop_back();
}
void Font::ClearLocalizeSettings() { localizeSettings.clear(), localizeLocked = false; }
void Font::LockLocalizeSetting() { localizeLocked = true; }
void Font::UnlockLocalizeSetting() { localizeLocked = false; }
// Sizes above 5 give at least 5 in GetLocalizeScale, so Localize never hits the preset numbers 0
// to 2 by accident.
bool Font::IsNeedLocalizeScale() const {
    return !localizeLocked && TextState::Now().localizes.value_or(Config::LOCALIZE_FONT_SCALE) &&
           usedSize_ > 5 && !Language::Japanese();
}

}  // namespace morvo
