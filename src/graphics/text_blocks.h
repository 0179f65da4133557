#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "base/ref.h"
#include "graphics/anchor.h"
#include "graphics/font.h"
#include "graphics/matrix.h"
#include "graphics/text_state.h"

namespace morvo {

class Seb;

// An icon in texts: <pic=KEY>.
struct Pictograph {
    Ref<Seb> seb;
    int frame = 0;                 // −1: plays all frames
    int wait = 1;                  // number of draws for each frame
    int x = 0, y = 0, margin = 0;  // for letters with 12 pixels
    Matrix transform;

    static std::map<std::string, Pictograph, std::less<>>& All();
};

// Letters with the same font and colour, or an icon.
struct TextBlock {
    static constexpr int32_t kNoBorder = TextState::kNoEdge;

    std::string text;
    int length = 0;  // characters; an icon counts as one
    Font font;
    int32_t color = 0, border = kNoBorder;
    int blink = 0, blinkCount = 0;
    float x = 0, y = 0, width = 0;
    std::vector<std::string> picture;  // arguments of the tag
};

struct TextBox {
    float width = -1, height = -1;  // -1: no limit
    int lineSpace = 0, anchor = kTopLeft;
    bool multiLine = true;
    bool hangingPunctuation = false;
    bool cuts = false;  // cuts off the end instead of breaking the line
};

struct LaidOutText {
    std::vector<TextBlock> blocks;
    float width = 0;
    bool overflows = false;  // something is outside of the box

    float Height() const;
    int Length() const;
};

using MeasureCharacter = float (*)(const Font&, char32_t);

// `text` must be translated. In some languages lines break only between words.
LaidOutText LayOutText(std::string_view text, const Font& font, int32_t color, const TextBox& box,
                       MeasureCharacter measure = nullptr);

}  // namespace morvo
