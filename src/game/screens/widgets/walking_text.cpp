#include "game/screens/widgets/walking_text.h"

#include <algorithm>
#include <cstdlib>
#include <utility>
#include <vector>

#include "app/main_panel.h"
#include "base/text.h"
#include "graphics/graphics.h"
#include "graphics/text_state.h"

namespace game {
namespace {

int WidthOf(const Graphics& g, const std::string& text) {
    return g.StringWidth(text) - 1;  // without the space after the last letter
}

bool IsSeen(Graphics& g, int x, int y) {
    g.ClipRect(x, y, 1, 1, true);
    Rectangle pixel = g.GetClip();
    g.PopClip();
    return pixel.right > pixel.left;
}

void DrawLine(Graphics& g, const std::string& text, const WalkingText& place) {
    constexpr int kRest = 24;  // pause at both ends
    constexpr int kFromLeft = Graphics::ANCHOR_LEFT | Graphics::ANCHOR_MIDDLE;
    int tooLong = WidthOf(g, text) - place.width;
    if (tooLong <= 0) {
        int x = place.fromLeft ? place.x : place.x + (place.width + 1) / 2;
        return g.DrawString(text, x, place.y, place.fromLeft ? kFromLeft : kMiddle, place.color);
    }
    // On the left there is mostly a little more room, but what is on the right is drawn later.
    if (tooLong <= 3 && IsSeen(g, place.x - tooLong, place.y))
        return g.DrawString(text, place.x - tooLong, place.y, kFromLeft, place.color);
    int step = place.frame / 2 % (2 * (tooLong + kRest));
    int back = std::abs(step - tooLong - kRest);
    int gone = std::clamp(tooLong + kRest / 2 - back, 0, tooLong);
    g.ClipRect(place.x, place.y - 7, place.width, 14, true);
    g.DrawString(text, place.x - gone, place.y, kFromLeft, place.color);
    g.PopClip();
}

bool IsHiragana(char32_t c) { return c >= U'ぁ' && c <= U'ん'; }

// Whether a line can break here: after a space, and in Japanese after hiragana. With `anywhere`
// also elsewhere, but not before small kana and similar signs, which belong to the sign before
// them.
bool MayBreak(char32_t before, char32_t after, bool anywhere) {
    constexpr std::u32string_view kBelongsToTheLast = U"ーぁぃぅぇぉっゃゅょァィゥェォッャュョ、。";
    if (before == ' ') return true;
    if (IsHalfWidth(before) || kBelongsToTheLast.find(after) != kBelongsToTheLast.npos)
        return false;
    return anywhere || (IsHiragana(before) && !IsHiragana(after));
}

// Splits a text into two lines of similar width. Halves that are shown one after the other must be
// whole words: half of a Japanese Viking is a king.
std::pair<std::string, std::string> Halves(const Graphics& g, const std::string& text, int width,
                                           bool together) {
    std::pair<std::string, std::string> best{text, ""};
    int widest = WidthOf(g, text);
    std::u32string letters = ToCodePoints(text);
    for (bool anywhere : {false, true}) {
        for (size_t i = 1; i < letters.size(); i++) {
            if (!MayBreak(letters[i - 1], letters[i], anywhere)) continue;
            std::string first(Trim(FromCodePoints(letters.substr(0, i))));
            std::string second = FromCodePoints(letters.substr(i));
            int wider = std::max(WidthOf(g, first), WidthOf(g, second));
            if (wider < widest) best = {first, second}, widest = wider;
        }
        if (widest <= width || !together) break;
    }
    return best;
}

// As many words in each line as fit.
std::vector<std::string> Lines(const Graphics& g, const std::string& text, int width) {
    std::vector<std::string> lines;
    std::u32string letters = ToCodePoints(text);
    size_t begin = 0, end = 0;
    auto line = [&](size_t to) {
        return std::string(Trim(FromCodePoints(letters.substr(begin, to - begin))));
    };
    for (size_t i = 1; i <= letters.size(); i++) {
        if (i < letters.size() && !MayBreak(letters[i - 1], letters[i], true)) continue;
        if (end > begin && WidthOf(g, line(i)) > width) {
            lines.push_back(line(end));
            begin = end;
        }
        end = i;
    }
    lines.push_back(line(end));
    return lines;
}

}  // namespace

void DrawWalkingText(Graphics& g, const std::string& text, const WalkingText& place) {
    constexpr int kTurn = 40;
    auto fits = [&](const std::string& line) { return WidthOf(g, line) <= place.width; };
    // In a row, half of a name would look like a name that is cut off.
    if (fits(text) || place.fromLeft) return DrawLine(g, text, place);
    auto [first, second] = Halves(g, text, place.width, place.lineStep > 0);
    if (second.empty() || (place.lineStep == 0 && !(fits(first) && fits(second))))
        return DrawLine(g, text, place);
    if (text.ends_with(MainPanel::END_MARK)) first += MainPanel::END_MARK;  // a player's own words
    TextScope scope;  // translators see both halves as one text
    scope->whole = text, scope->wholeBegins = true;
    if (place.lineStep == 0) return DrawLine(g, place.frame / kTurn % 2 ? second : first, place);
    std::vector<std::string> lines{first, second};
    if (!fits(first) || !fits(second)) lines = Lines(g, text, place.width);
    size_t pages = (lines.size() + 1) / 2, top = size_t(place.frame / kTurn) % pages * 2;
    WalkingText line = place;
    if (top + 1 == lines.size()) return DrawLine(g, lines[top], line);
    line.y -= place.lineStep / 2;
    DrawLine(g, lines[top], line);
    line.y += place.lineStep;
    DrawLine(g, lines[top + 1], line);
}

}  // namespace game
