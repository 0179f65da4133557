#pragma once

#include <cstdint>
#include <string_view>

namespace morvo {

class Graphics;
class PixelFont;
struct TextFormat;

// How text is set. Widths and heights are game pixels, the same in every window: the letters are
// those of the pixel font, in the largest drawn size that is not above the one asked for, or in a
// whole multiple of it.
class Font {
  public:
    enum { SIZE_SMALL, SIZE_MEDIUM, SIZE_LARGE };
    enum { STYLE_PLAIN, STYLE_BOLD, STYLE_ITALIC };
    enum { FACE_SYSTEM, FACE_MONOSPACE, FACE_PROPORTIONAL };

    Font();
    explicit Font(int size) : Font() { SetSize(size, true); }

    // With usePreset the sizes 0 to 2 stand for 12, 24 and 30 pixels.
    void SetSize(int size, bool usePreset);
    int GetSize() const { return size_; }
    int GetHeight() const { return usedSize_; }
    float GetWidth() const { return float(usedSize_) * 0.5f; }
    void SetStyle(int style) { style_ = style; }
    int GetStyle() const { return style_; }
    void SetFace(int face) { face_ = face; }
    int GetFace() const { return face_; }
    float GetOffset() const;  // downwards, for texts that hang from their top

    // Of the translated text; with automatic layout on, tags do not count.
    int StringWidth(std::string_view text) const { return StringWidth(nullptr, text); }
    int StringWidth(const TextFormat* format, std::string_view text) const;
    float StringWidthF(std::string_view text) const { return StringWidthF(nullptr, text); }
    float StringWidthF(const TextFormat* format, std::string_view text) const;
    // Of marked-up text
    int StringWidth2(std::string_view text) const;
    float StringWidthF2(std::string_view text) const;
    // Without translation and tags; of several lines the widest counts
    float PlainWidth(std::string_view text) const;
    float CharWidth(char32_t character) const;
    void Draw(Graphics& g, std::string_view text, float x, float y) const;

    bool operator==(const Font& other) const {
        return face_ == other.face_ && size_ == other.size_ && style_ == other.style_;
    }

    struct Letters {
        const PixelFont* font;
        int multiple;
        int top;  // from the top of the line to that of the letters
        int Height() const;
    };
    Letters GetLetters() const;
    // Takes the next smaller size. False at 10 pixels: below there are only capitals, which are no
    // narrower.
    bool Shrink();

    // Set by the language, for all fonts that are made afterwards: their size in percent, and by
    // how many pixels letters stand lower.
    static void SetScale(int percent);
    static void SetOffset(float offset);
    // Whether texts that are drawn until the pop may shrink for languages other than Japanese.
    static void PushLocalizeSetting(bool scale);
    static void PopLocalizeSetting();
    static void ClearLocalizeSettings();
    static void LockLocalizeSetting();  // none shrinks until it is unlocked
    static void UnlockLocalizeSetting();
    bool IsNeedLocalizeScale() const;
    int GetLocalizeScale() const { return int(float(usedSize_) * 0.83f + 0.1f); }
    // Takes the size of the format, or the smaller one for other languages. Returns by how much it
    // shrank.
    int Localize(const TextFormat* format);

  private:
    int size_ = 0, style_ = 0, face_ = FACE_PROPORTIONAL, usedSize_ = 12;
};

}  // namespace morvo
