/*
 * Breaks a text with tags into blocks that each have one font, colour, border and blink value, and
 * gives them positions in a box. Layout goes through the code points once: tags change the current
 * style, while letters and pictures are appended to the open line and move pen_. EndLine fixes the
 * horizontal places when a line is full or ends, and PlaceVertically moves all blocks at the end.
 * PictureWidth measures icons from the Pictograph table, both for placing them and for deciding
 * whether a word fits.
 */
#include "graphics/text_blocks.h"

#include <algorithm>
#include <array>
#include <charconv>

#include "base/rect.h"
#include "base/string_util.h"
#include "base/text.h"
#include "graphics/graphics.h"
#include "graphics/seb.h"
#include "language/language.h"

namespace morvo {

namespace {

// The order must match kTags, because TakeTag uses the index of the matching text as the tag.
// NoTag is also the size of that table.
enum Tag {
    Color,
    ColorEnd,
    Size,
    SizeEnd,
    Style,
    StyleEnd,
    Blink,
    BlinkEnd,
    Place,
    Picture,
    Border,
    BorderEnd,
    NoTag
};
constexpr std::array<std::u32string_view, NoTag> kTags = {U"<co=", U"</co>", U"<si=", U"</si>",
                                                          U"<st=", U"</st>", U"<bl=", U"</bl>",
                                                          U"<po=", U"<pic=", U"<bo=", U"</bo>"};
constexpr size_t kLongestTag = 32;

// Whether it is an accent for the letter before it
bool IsCombining(char32_t c) {
    return (c >= 0x300 && c <= 0x36F) || (c >= 0x1AB0 && c <= 0x1AFF) ||
           (c >= 0x1DC0 && c <= 0x1DFF) || (c >= 0x20D0 && c <= 0x20FF) ||
           (c >= 0xFE20 && c <= 0xFE2F) || c == 0x3099 || c == 0x309A;
}

// Texts can come from outside, so very large numbers are limited.
int ToNumber(std::string_view text, int base = 10) {
    // Text that is not entirely a number gives 0, and so does an empty one: "12px" is 0. "1000" is
    // limited to 999, but a number too large for an int also gives 0.
    int largest = base == 16 ? 0xFFFFFF : 999;
    int value = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, base);
    bool whole = error == std::errc() && end == text.data() + text.size();
    return whole ? std::clamp(value, -largest, largest) : 0;
}

// "RRGGBB" or "r,g,b"
int32_t ToColor(const std::string& text) {
    int bits = ToNumber(text, 16);
    if (text.find(',') != text.npos) {
        auto parts = StringUtil::Split(text, ",");
        // Missing parts become empty and count as 0. "255,128,0" gives the same colour as
        // "FF8000".
        parts.resize(3);
        bits = ToNumber(parts[0]) << 16 | ToNumber(parts[1]) << 8 | ToNumber(parts[2]);
    }
    return int32_t(0xFF000000u | uint32_t(bits));
}

float PictureWidth(const std::vector<std::string>& arguments, const Font& font) {
    // The caller must make sure that there is at least one argument. An unknown name takes no
    // room.
    auto found = Pictograph::All().find(arguments[0]);
    if (found == Pictograph::All().end()) return 0;
    const Pictograph& picture = found->second;
    if (picture.seb->GetMaxFrame() < 1) return 0;
    auto given = [&](size_t i) { return arguments.size() > i && !arguments[i].empty(); };
    int frame = picture.frame;
    // A frame of -1 measures the area of the whole animation instead of a single frame, so the
    // width does not depend on the frame shown.
    if (given(1)) frame = arguments[1] == "∞" ? -1 : ToNumber(arguments[1]);
    Rect area =
        frame == -1
            ? picture.seb->GetBoundingRect()
            : picture.seb->GetBoundingRect(std::clamp(frame, 0, picture.seb->GetMaxFrame() - 1));
    // The right edge counts, not the width of the area, so empty space to the left of the picture
    // is included.
    float right = float(area.x + area.width), bottom = float(area.y + area.height);
    picture.transform.MapPoints(right, bottom);
    int offset = given(3) ? ToNumber(arguments[3]) : picture.x;
    // Sizes are meant for a font height of 12. Margin 1, offset 0 and a right edge of 14.3 give 1
    // + 15 = 16, and a font height of 24 doubles this to 32. The 0.01 keeps a rounding error just
    // below a whole number from costing a pixel.
    return float(
        int(float(picture.margin + offset + int(right + 0.9f)) * (float(font.GetHeight()) / 12) +
            0.01f));
}

// Serves for a single Run, which moves the result out. It keeps references to the font and the
// box, so both must outlive it.
class Layout {
  public:
    Layout(const Font& font, int32_t color, const TextBox& box, MeasureCharacter measure)
        : box_(box),
          measure_(measure),
          base_(font),
          baseColor_(color),
          font_(font),
          color_(color),
          lineHeight_(font.GetHeight()),
          anchor_(box.anchor) {}

    LaidOutText Run(std::string_view source) {
        Prepare(source);
        for (size_t i = 0; i < text_.size(); i++) {
            if (text_[i] == '<') {
                size_t end = text_.find('>', i);
                if (end != text_.npos) {
                    if (end - i > kLongestTag) continue;
                    // Something in angle brackets that is no known tag is drawn as text. After a
                    // known tag, the loop goes on behind its '>'.
                    if (TakeTag(text_.substr(i, end - i + 1), i)) {
                        i = end;
                        continue;
                    }
                }
            }
            PutCharacter(i);
        }
        EndLine();
        PlaceVertically();
        return std::move(result_);
    }

  private:
    void Prepare(std::string_view source) {
        std::string text(source);
        for (size_t at = 0; (at = text.find("<br>", at)) != text.npos;) text.replace(at, 4, "\n");
        text_ = ToCodePoints(text);
        japaneseStyle_ = Language::IsJapaneseStyleTextLayout();
        // Without any space in the text there are no words to keep together, and lines break
        // between any two characters.
        wholeWords_ = !japaneseStyle_ && box_.multiLine && text_.find(' ') != text_.npos;
    }

    bool IsBounded() const { return box_.width != -1; }

    static std::string GetArgument(const std::u32string& tag) {
        std::string argument;
        if (size_t equals = tag.find('='); equals != tag.npos)
            for (char32_t c : tag.substr(equals + 1, tag.size() - equals - 2))
                AppendCodePoint(argument, c);
        return argument;
    }

    bool TakeTag(const std::u32string& candidate, size_t i) {
        int tag = 0;
        while (tag < NoTag && !candidate.starts_with(kTags[tag])) tag++;
        if (tag == NoTag) return false;
        std::string argument = GetArgument(candidate);
        // A block has only one style, so the next letter must start a new one.
        newBlock_ = true;
        switch (tag) {
            case Color:
                color_ = ToColor(argument);
                break;
            case ColorEnd:
                color_ = baseColor_;
                break;
            case Size:
                font_.SetSize(ToNumber(argument), true);
                // The line grows to its tallest font and does not shrink again before EndLine.
                lineHeight_ = std::max(lineHeight_, font_.GetHeight());
                break;
            case SizeEnd: {  // back to the size before, which may be reduced
                // Copying base_ replaces the style too, so a style that is still open is saved and
                // set again.
                int style = font_.GetStyle();
                font_ = base_;
                font_.SetStyle(style);
                lineHeight_ = std::max(lineHeight_, font_.GetHeight());
                break;
            }
            case Style:
                font_.SetStyle(ToNumber(argument));
                break;
            case StyleEnd:
                font_.SetStyle(base_.GetStyle());
                break;
            case Blink:
                blink_ = ToNumber(argument);
                break;
            case BlinkEnd:
                blink_ = 0;
                break;
            case Place:
                SetPlace(argument);
                break;
            case Border:
                border_ = ToColor(argument);
                break;
            case BorderEnd:
                border_ = TextBlock::kNoBorder;
                break;
            case Picture:
                PutPicture(StringUtil::Split(argument, ","), i);
                break;
        }
        return true;
    }

    void SetPlace(const std::string& letters) {
        auto has = [&](char letter) { return letters.find(letter) != letters.npos; };
        // Replaces only the bits under the mask, so horizontal and vertical letters are
        // independent. EndLine reads the horizontal part for each line, but PlaceVertically reads
        // the vertical part once, so the last vertical letter counts for all blocks.
        auto set = [&](int mask, int value) { anchor_ = (anchor_ & ~mask) | value; };
        if (has('r'))
            set(0x07, Graphics::ANCHOR_RIGHT);
        else if (has('c'))
            set(0x07, Graphics::ANCHOR_CENTER);
        else if (has('l'))
            set(0x07, Graphics::ANCHOR_LEFT);
        if (has('b'))
            set(0x70, Graphics::ANCHOR_BOTTOM);
        else if (has('m'))
            set(0x70, Graphics::ANCHOR_MIDDLE);
        else if (has('t'))
            set(0x70, Graphics::ANCHOR_TOP);
        // The open line and those after it are counted from the top again.
        top_ = 0;
    }

    void PutPicture(std::vector<std::string> arguments, size_t i) {
        if (arguments.empty()) return;
        float width = PictureWidth(arguments, font_);
        bool overflows = IsBounded() && pen_ + width > box_.width && box_.multiLine;
        // Only one of the two cases may end the line, or an empty line would appear. BreaksBefore
        // also measures the letters that follow the icon, so it can ask for a break where the icon
        // alone would fit.
        if (BreaksBefore(i))
            DropSpaceBeforeWord(), EndLine();
        else if (overflows)
            EndLine();
        TextBlock& block = AddBlock();
        block.picture = std::move(arguments);
        block.border = TextBlock::kNoBorder;
        block.width = width;
        // A picture counts as one character, even if its width is 0.
        block.length = 1;
        Advance(width);
        // Keeps the letters that follow out of the block of the picture.
        newBlock_ = true;
    }

    void PutCharacter(size_t i) {
        char32_t c = text_[i];
        // So "\r\n" makes one line break.
        if (c == '\r') return;
        float advance = c == '\n' ? 0 : Measure(c);
        bool overflows = IsBounded() && box_.multiLine && pen_ + advance > box_.width;
        bool hangs = overflows && box_.hangingPunctuation && (c == U'、' || c == U'。');
        bool ends = c == '\n' || (overflows && !hangs);
        // A space must not ask BreaksBefore, since the question uses up wordStarts_, which is
        // meant for the first letter of the word.
        if (c != ' ' && BreaksBefore(i)) DropSpaceBeforeWord(), ends = true;
        if (c == ' ' && !japaneseStyle_) {
            wordStarts_ = true;
            if (ends) advance = 0;  // a space at the end of a line is not drawn
        }
        if (c == '\n') wordStarts_ = true;
        // The line ends before `c` is added, so a letter that did not fit opens the next line.
        if (ends) EndLine();
        // Line breaks and dropped spaces leave here. Accents may have no width of their own, but
        // they must stay with their letter.
        if (advance <= 0 && !IsCombining(c)) return;
        if (newBlock_) AddBlock(), newBlock_ = false;
        TextBlock& block = result_.blocks.back();
        AppendCodePoint(block.text, c);
        block.length++;
        // With a box 100 wide, pen_ at 95 and a mark 12 wide, only 5 are counted. pen_ stops at
        // 100, so the line does not count as too long and CutLine leaves it alone.
        if (hangs) advance = std::max(box_.width - pen_, 0.f);  // goes beyond the edge of the box
        block.width += advance;
        Advance(advance);
    }

    float Measure(char32_t c) const { return Measure(font_, c); }
    float Measure(const Font& font, char32_t c) const {
        return measure_ ? measure_(font, c) : font.CharWidth(c);
    }

    // Whether a word starts here that does not fit into the rest of the line. Icons belong to the
    // word beside them, so that a price stays with its coin.
    bool BreaksBefore(size_t i) {
        // The flag is used up, so each word is tested once, at its start. A word longer than a
        // whole line is then broken between letters by PutCharacter.
        if (!wholeWords_ || !std::exchange(wordStarts_, false)) return false;
        float word = WordWidth(i);
        if (word <= 0 || !IsBounded() || pen_ + word <= box_.width) return false;
        // If the very first word is wider than the box, whole words are given up for the entire
        // text.
        if (i == 0) wholeWords_ = false;
        return i > 0 && pen_ > 0;  // a word that fits into no line must not leave an empty line
    }

    // The width up to the next space or line break, with icons but without other tags
    float WordWidth(size_t i) const {
        float width = 0;
        for (; i < text_.size() && text_[i] != ' ' && text_[i] != '\n'; i++) {
            size_t end = text_[i] == '<' ? text_.find('>', i) : text_.npos;
            if (end == text_.npos || end - i > kLongestTag) {
                // Letters are measured with the current font, even if a tag inside the word
                // changes the size.
                width += Measure(text_[i]);
                continue;
            }
            std::u32string tag = text_.substr(i, end - i + 1);
            if (tag.starts_with(kTags[Picture]))
                if (auto arguments = StringUtil::Split(GetArgument(tag), ","); !arguments.empty())
                    width += PictureWidth(arguments, font_);
            i = end;
        }
        return width;
    }

    // The reference is valid only until the next block is added, because the list may move.
    TextBlock& AddBlock() {
        TextBlock& block = result_.blocks.emplace_back();
        block.font = font_;
        block.color = color_;
        block.border = border_;
        block.blink = blink_;
        return block;
    }

    void Advance(float width) { pen_ += width; }

    // Returns the width of the space that was taken off the end.
    float DropLastSpace(TextBlock& block) const {
        if (!block.text.ends_with(' ')) return 0;
        // Measured with the font of the block, as a tag may have changed font_ since then.
        float width = Measure(block.font, ' ');
        block.text.pop_back();
        block.width -= width;
        block.length--;
        return width;
    }

    // Needs a block on the open line. BreaksBefore guarantees this by asking for a break only if
    // pen_ is above 0.
    void DropSpaceBeforeWord() { pen_ -= DropLastSpace(result_.blocks.back()); }

    // Ends a line that is too long with "…".
    void CutLine() {
        pen_ = 0;
        for (size_t i = lineStart_; i < result_.blocks.size(); i++) {
            TextBlock& block = result_.blocks[i];
            // Each block must leave room for "…" behind it. With a box 100 wide, "…" 10 wide and
            // blocks of 60 and 50, the first fits into 90. The second has 100 - 60 - 10 = 30, so
            // it is cut to at most 30 and "…" follows.
            float room = box_.width - pen_ - Measure(block.font, U'…');
            if (block.width > room) {
                // The text of a picture block is empty, so a picture that does not fit is replaced
                // by "…" alone.
                std::u32string letters = ToCodePoints(block.text);
                block.picture.clear();
                block.text.clear();
                block.width = 0;
                block.length = 0;
                auto put = [&](char32_t c) {
                    AppendCodePoint(block.text, c);
                    block.width += Measure(block.font, c);
                    block.length++;
                };
                for (char32_t c : letters) {
                    if (block.width + Measure(block.font, c) > room) break;
                    put(c);
                }
                DropLastSpace(block);
                put(U'…');
                // Drops the rest of the line, which also ends the loop. The list never grows here,
                // so `block` stays valid.
                result_.blocks.resize(i + 1);
            }
            pen_ += block.width;
        }
    }

    void EndLine() {
        // Cutting changes pen_, so it must come before the width and the alignment are computed.
        if (box_.cuts && IsBounded() && pen_ > box_.width) CutLine();
        result_.width = std::max(result_.width, pen_);
        float x = 0, room = IsBounded() ? box_.width : 0;
        if (anchor_ & Graphics::ANCHOR_CENTER)
            x = std::floor((room - pen_) / 2);
        else if (anchor_ & Graphics::ANCHOR_RIGHT)
            x = room - pen_;
        for (; lineStart_ < result_.blocks.size(); lineStart_++) {
            TextBlock& block = result_.blocks[lineStart_];
            block.x = x;
            // Smaller fonts are centred in the line: height 12 in a line of 24 moves down by 6.
            block.y = float(top_ + (lineHeight_ - block.font.GetHeight()) / 2);
            x += block.width;
        }
        // Without lineSpace, so the gap after the last line does not count when the text is placed
        // vertically.
        bottom_ = top_ + lineHeight_;
        top_ += lineHeight_ + box_.lineSpace;
        lineHeight_ = font_.GetHeight();
        pen_ = 0;
        newBlock_ = true;
    }

    void PlaceVertically() {
        bool bounded = box_.height != -1;
        // For a box 100 high and text that ends at 40, the middle gives 30 and the bottom 60.
        // Without a height the offset is negative, and the text moves up from the anchor point.
        float room = (bounded ? box_.height : 0) - float(bottom_), offset = 0;
        if (anchor_ & Graphics::ANCHOR_MIDDLE)
            offset = std::floor(room / 2);
        else if (anchor_ & Graphics::ANCHOR_BOTTOM)
            offset = room;
        // Text that is higher than the box starts at its top edge instead of above it.
        if (bounded) offset = std::max(offset, 0.f);
        for (TextBlock& block : result_.blocks) {
            block.y += offset;
            // The height is checked only if the box also has a width.
            if (IsBounded() && (block.x + block.width > box_.width ||
                                (bounded && block.y + float(block.font.GetHeight()) > box_.height)))
                result_.overflows = true;
        }
    }

    const TextBox& box_;
    MeasureCharacter measure_;
    const Font& base_;
    const int32_t baseColor_;

    std::u32string text_;
    bool japaneseStyle_ = false, wholeWords_ = false, wordStarts_ = true;

    Font font_;
    int32_t color_, border_ = TextBlock::kNoBorder;
    // top_ is where the open line starts, and bottom_ is where the last finished line ended.
    int blink_ = 0, lineHeight_, anchor_, top_ = 0, bottom_ = 0;
    float pen_ = 0;
    // Index of the first block of the open line; the blocks before it already have their places.
    size_t lineStart_ = 0;
    bool newBlock_ = true;
    LaidOutText result_;
};

}  // namespace

std::map<std::string, Pictograph, std::less<>>& Pictograph::All() {
    static std::map<std::string, Pictograph, std::less<>> all;
    return all;
}

float LaidOutText::Height() const {
    float bottom = 0;
    for (const TextBlock& block : blocks)
        if (block.length) bottom = std::max(bottom, block.y + float(block.font.GetHeight()));
    return bottom;
}

int LaidOutText::Length() const {
    int length = 0;
    for (const TextBlock& block : blocks) length += block.length;
    return length;
}

LaidOutText LayOutText(std::string_view text, const Font& font, int32_t color, const TextBox& box,
                       MeasureCharacter measure) {
    // Without this check, EndLine would give even an empty text the height of one line.
    if (text.empty()) return {};
    return Layout(font, color, box, measure).Run(text);
}

}  // namespace morvo
