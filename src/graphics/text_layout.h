#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "base/ref.h"
#include "graphics/font.h"

namespace morvo {

class Graphics;
class Seb;
struct TextFormat;

// Text with tags: <co=RRGGBB> colour, <si=N> size, <st=N> style, <bl=N> blinking, <po=X,Y> place,
// <pic=KEY> picture, <bo=RRGGBB> edge, <br> new line. It wraps in a box and types itself out:
// nothing shows before Frame or Flush.
class TextLayout {
  public:
    TextLayout();
    TextLayout(bool autoScale, bool localizeFontEnable);
    ~TextLayout();

    // Settings; they count from the next SetText on.
    void SetSize(float width, float height);  // -1: no limit
    void SetFont(const Font& font);
    void SetFontSize(int size);
    void SetColor(int32_t color);
    void SetAnchor(int anchor);
    void SetLineSpace(int pixels);

    void SetText(std::string_view text);
    const std::string& GetText() const;
    int GetHeight() const;
    int GetTextWidth() const;
    int GetLineHeight() const;

    void SetSpeed(int speed);
    int GetSpeed() const;
    void Frame();
    void Flush();
    void Reset();
    bool IsEnd() const;
    void Draw(Graphics& g, float x, float y, int scrollV = 0);
    void Dispose();

    // Lays out and draws in one go; the last layouts are kept.
    static void Draw(Graphics& g, std::string_view text, float x, float y, int32_t color,
                     int anchor);
    static void Draw(Graphics& g, std::string_view text, float x, float y, float w, float h,
                     int32_t color, int lineSpace, int anchor);
    static void Draw(const TextFormat* format, Graphics& g, std::string_view text, float x, float y,
                     float w, float h, int32_t color, int lineSpace, int anchor);
    static int StringWidth(const Font& font, std::string_view text);
    static void ClearCache();

    // The pictures of <pic=KEY>; a frame of -1 plays them all, `wait` updates for each.
    static void AddPictograph(const std::string& key, const Ref<Seb>& seb, int frame, int wait,
                              int x, int y, int margin);
    static void ClearPictographs();
    static void SetReplaceWord(const std::string& from, const std::string& to);
    static std::string RemoveTag(std::string_view text);
    static void SetRenderRectVisible(bool on);
    static bool GetRenderRectVisible();

  private:
    struct State;
    std::unique_ptr<State> state_;
};

}  // namespace morvo
