#pragma once

#include <cstdint>
#include <string_view>

namespace morvo {

struct TextFormat;

// How text is set. Widths and heights are game pixels, the same in every window.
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
    float GetWidth() const { return usedSize_ * 0.5f; }
    void SetStyle(int style) { style_ = style; }
    int GetStyle() const { return style_; }
    void SetFace(int face) { face_ = face; }
    int GetFace() const { return face_; }
    float GetOffset() const;

    int StringWidth(std::string_view text) const;
    int StringWidth(const TextFormat* format, std::string_view text) const;
    float StringWidthF(std::string_view text) const;
    float StringWidthF(const TextFormat* format, std::string_view text) const;
    // Of marked-up text.
    int StringWidth2(std::string_view text) const;
    float StringWidthF2(std::string_view text) const;

    bool operator==(const Font& other) const {
        return face_ == other.face_ && size_ == other.size_ && style_ == other.style_;
    }

    // What a language asks of all fonts made afterwards: percent, and pixels downwards.
    static void SetScale(int percent);
    static void SetOffset(float offset);
    // Whether text drawn meanwhile may shrink for languages other than Japanese.
    static void PushLocalizeSetting(bool scale);
    static void PopLocalizeSetting();

  private:
    int size_ = 0, style_ = 0, face_ = FACE_PROPORTIONAL, usedSize_ = 12, fontScale_ = 100;
    bool usePreset_ = true;
};

}  // namespace morvo
