#pragma once

#include <cstdint>
#include <string_view>

namespace morvo {

class Graphics;
class PixelFont;
struct TextFormat;

// The font for texts. Widths and heights are in game pixels and do not depend on the window. The
// letters come from the pixel font: from the largest available size that is not larger than the
// requested one, or from an integer multiple of a size.
class Font {
  public:
    enum { SIZE_SMALL, SIZE_MEDIUM, SIZE_LARGE };
    enum { STYLE_PLAIN, STYLE_BOLD, STYLE_ITALIC };
    enum { FACE_SYSTEM, FACE_MONOSPACE, FACE_PROPORTIONAL };

    Font();
    explicit Font(int size) : Font() { SetSize(size, true); }

    // With usePreset the sizes 0 to 2 mean 12, 24 and 30 pixels.
    void SetSize(int size, bool usePreset);
    int GetSize() const { return size_; }
    int GetHeight() const { return usedSize_; }
    float GetWidth() const { return float(usedSize_) * 0.5f; }
    void SetStyle(int style) { style_ = style; }
    int GetStyle() const { return style_; }
    void SetFace(int face) { face_ = face; }
    int GetFace() const { return face_; }
    float GetOffset() const;  // downwards, for texts with their anchor at the top
    // The same for letters that the language made smaller: they stay in the middle of their line.
    int GetInset() const;

    // The width of the translated text. With automatic layout, tags are not counted.
    int StringWidth(std::string_view text) const { return StringWidth(nullptr, text); }
    int StringWidth(const TextFormat* format, std::string_view text) const;
    float StringWidthF(std::string_view text) const { return StringWidthF(nullptr, text); }
    float StringWidthF(const TextFormat* format, std::string_view text) const;
    // For texts with tags
    int StringWidth2(std::string_view text) const { return StringWidth2(nullptr, text); }
    int StringWidth2(const TextFormat* format, std::string_view text) const;
    float StringWidthF2(std::string_view text) const { return StringWidthF2(nullptr, text); }
    float StringWidthF2(const TextFormat* format, std::string_view text) const;
    // Without translation and tags. For several lines, the widest one.
    float PlainWidth(std::string_view text) const;
    float CharWidth(char32_t character) const;
    void Draw(Graphics& g, std::string_view text, float x, float y) const;

    bool operator==(const Font& other) const {
        return face_ == other.face_ && size_ == other.size_ && style_ == other.style_;
    }

    struct Letters {
        const PixelFont* font;
        int multiple;
        int top;  // distance between the top of the line and that of the letters
        int Height() const;
    };
    Letters GetLetters() const;
    // Changes to the next smaller size. False at 10 pixels: smaller sizes have only capital
    // letters, which are not narrower.
    bool Shrink();

    // The language sets these for all fonts that are created later: the size in percent, and by how
    // many pixels letters are moved down.
    static void SetScale(int percent);
    static void SetOffset(float offset);
    // Whether texts can shrink for languages other than Japanese. Valid until the pop.
    static void PushLocalizeSetting(bool scale);
    static void PopLocalizeSetting();
    static void ClearLocalizeSettings();
    static void LockLocalizeSetting();  // nothing shrinks until it is unlocked
    static void UnlockLocalizeSetting();
    bool IsNeedLocalizeScale() const;
    int GetLocalizeScale() const { return int(float(usedSize_) * 0.83f + 0.1f); }
    // Uses the size in the format, or the smaller size for other languages. Returns by how much the
    // font became smaller.
    int Localize(const TextFormat* format);

  private:
    int size_ = 0, style_ = 0, face_ = FACE_PROPORTIONAL, usedSize_ = 12;
};

}  // namespace morvo
