#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/ref.h"
#include "graphics/font.h"
#include "graphics/text_blocks.h"

namespace morvo {

class Graphics;
class Seb;
struct TextFormat;

// Text with tags in a box: <co=RRGGBB> colour, <si=N> size, <st=N> style, <bl=N> blinking,
// <bo=RRGGBB> outline, each ended by </..>, <pic=KEY> icon, <po=lcrtmb> position, <br> new line.
// The text appears letter by letter: before Frame or Flush nothing is visible.
class TextLayout {
  public:
    TextLayout();
    TextLayout(bool autoScale, bool localizeFontEnable);

    // Settings. They are used from the next SetText on.
    void SetSize(float width, float height) { box_.width = width, box_.height = height; }
    void SetFont(const Font& font) { font_ = font; }
    const Font& GetFont() const { return font_; }
    void SetFontSize(int size) { font_.SetSize(size, true); }
    void SetColor(int32_t color) { color_ = color; }
    int32_t GetColor() const { return color_; }
    void SetAnchor(int anchor) { box_.anchor = anchor; }
    int GetAnchor() const { return box_.anchor; }
    void SetLineSpace(int pixels) { box_.lineSpace = pixels; }
    int GetLineSpace() const { return box_.lineSpace; }
    void SetMultiLine(bool on) { box_.multiLine = on; }
    void SetTextFormat(bool on) { box_.hangingPunctuation = on; }
    void SetLocalizeFontEnable(bool on) { localizeFont_ = on; }
    // For developers: draws a red frame around texts whose letters had to be smaller than this
    // size. −1: smaller than requested; 0: no frames.
    void SetTextCheckSize(int size);

    void SetText(std::string_view text);
    const std::string& GetText() const { return text_; }
    int GetHeight() const { return int(laidOut_.Height() + 0.9f); }
    int GetTextWidth() const { return int(laidOut_.width + 0.9f); }
    float GetTextWidthF() const { return laidOut_.width; }
    int GetRenderingWidth() const { return int(box_.width); }  // width of the box; −1: no limit
    int GetRenderingHeight() const { return int(box_.height); }
    float GetRenderingWidthF() const { return box_.width; }
    float GetRenderingHeightF() const { return box_.height; }
    int GetRenderingFontSize() const;  // after shrinking; −1: there is no text
    int GetNextHeight() const;         // height of the visible part
    int GetLineHeight() const;
    int GetLineStep() const { return GetLineHeight() + box_.lineSpace; }

    void SetSpeed(int speed);  // 1000 means 20 characters per second; in English half as many again
    int GetSpeed() const { return speed_; }
    void Frame();  // once per update
    void Flush();  // shows the whole text
    void Reset();  // starts again letter by letter
    bool IsEnd() const { return position_ >= length_ * 1000; }
    void Draw(Graphics& g, float x, float y, int scrollV = 0);
    void Dispose() { *this = TextLayout(); }

    // Creates the layout and draws it in one call. The last layouts are stored.
    static void Draw(Graphics& g, std::string_view text, float x, float y, int32_t color,
                     int anchor);
    static void Draw(Graphics& g, std::string_view text, float x, float y, float w, float h,
                     int32_t color, int lineSpace, int anchor);
    static void Draw(const TextFormat* format, Graphics& g, std::string_view text, float x, float y,
                     float w, float h, int32_t color, int lineSpace, int anchor);
    static float StringWidthF(const TextFormat* format, const Font& font, std::string_view text);
    static int StringWidth(const Font& font, std::string_view text) {
        return int(StringWidthF(nullptr, font, text) + 0.01f);
    }
    static void ClearCache();
    static void SetCacheSize(int size);  // number of stored layouts

    // Adds an icon for <pic=KEY>. Frame −1 plays all frames; `wait` is the number of draws for
    // each.
    static void AddPictograph(const std::string& key, const Ref<Seb>& seb, int frame, int wait,
                              int x, int y, int margin);
    static Pictograph* GetPictograph(std::string_view key);  // or null
    static void RemovePictograph(const std::string& key) { Pictograph::All().erase(key); }
    static void ClearPictographs() { Pictograph::All().clear(); }
    static void SetPictographVisible(bool on);
    static bool IsPictographVisible();

    static void SetReplaceWord(const std::string& from, const std::string& to);
    static std::string Replace(std::string_view text);
    static std::string RemoveTag(std::string_view text);
    static std::string RemoveColorTag(std::string_view text);
    static std::string RemovePositionTag(std::string_view text);
    static void SetRenderRectVisible(bool on);  // frames around all text boxes, to find errors
    static bool GetRenderRectVisible();

  private:
    struct Cached;
    static TextLayout& FindLayout(std::string_view text, float w, float h, int32_t color,
                                  int lineSpace, int anchor, const Font& font);

    int DrawBlock(Graphics& g, const TextBlock& block, float x, float y, float boxY, int shown);
    void DrawPicture(Graphics& g, const TextBlock& block, float x, float y);

    std::string text_;
    Font font_;
    int32_t color_;
    TextBox box_;
    LaidOutText laidOut_;
    bool autoScale_, localizeFont_;
    int length_ = 0, position_ = 0, speed_ = 1000;  // in 1/1000 of a character; speed: per 50 ms
    int64_t beginTime_ = -1;
    int textCheckSize_ = 0;
    int updates_ = -1;         // number of updates in which it was visible
    int64_t lastUpdate_ = -1;  // … and the last one of these
};

}  // namespace morvo
