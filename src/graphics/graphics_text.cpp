/*
 * Draws texts and manages the font, the outline and the layout settings. Plain texts are
 * translated, adapted to the language by LocalFont and end in DrawPlain, which stores a task when
 * the target is a picture and else adds one quad for each visible glyph. Texts with tags or in a
 * box go to TextLayout, which reads the edge colour from the text state. If drawn texts are kept,
 * their visible areas are also noted in a list that all contexts share.
 */
#include <algorithm>
#include <cmath>

#include "base/config.h"
#include "base/text.h"
#include "graphics/balloon.h"
#include "graphics/graphics_state.h"
#include "graphics/hidden_parts.h"
#include "graphics/image.h"
#include "graphics/image_tasks.h"
#include "graphics/renderer.h"
#include "graphics/text_format.h"
#include "graphics/text_layout.h"
#include "host/pixel_font.h"
#include "language/language.h"

namespace morvo {

namespace {

constexpr int kNotTop = Graphics::ANCHOR_MIDDLE | Graphics::ANCHOR_BOTTOM;

// These values are not part of a context. A change is valid for all contexts until the next call
// of a setter.
float outlineWidth = 1;
int outlineQuality = 0, lineSpace = 0;

// Changes the font for one text, as required by the language or by a format.
class LocalFont {
  public:
    // Position and anchor are references, so the caller draws with the changed values after this.
    // The object must live until the text is drawn, because its end restores the font.
    LocalFont(Graphics& g, const TextFormat* format, float& x, float& y, int& anchor) : g_(g) {
        // In Japanese nothing is adapted, and even the format is ignored.
        if (Language::Japanese()) return;
        Font font = g.GetFont();
        int shrunk = font.Localize(format);
        if (format) {
            x = format->x.Apply(x);
            y = format->y.Apply(y);
            anchor = format->GetAnchor(anchor);
        }
        if (!shrunk) return;
        // A smaller font would sit too high in the line. If it shrinks by 4 pixels, a text that is
        // anchored at its top moves down by 2. The other anchors already consider the height, and
        // a format with its own font gets no correction.
        if (!(anchor & kNotTop) && !(format && format->font != -1)) y += float(shrunk) * 0.5f;
        pushed_ = true;
        g.PushFont(font);
        text_->localizes = false;
    }
    ~LocalFont() {
        // Only a font that was pushed here is removed, so the stack of the caller stays balanced
        // on every path.
        if (pushed_) g_.PopFont();
    }

  private:
    Graphics& g_;
    TextScope text_;
    bool pushed_ = false;
};

}  // namespace

// --- Fonts

const Font& Graphics::GetFont() const { return state_->font; }
void Graphics::SetFont(const Font& font) { state_->font = font; }
void Graphics::PushFont() { state_->fonts.push_back(state_->font); }
void Graphics::PushFont(const Font& font) {
    PushFont();
    SetFont(font);
}
void Graphics::PushFont(int size) {
    PushFont();
    state_->font.SetSize(size, true);
}
void Graphics::PopFont() {
    // A surplus pop changes nothing, and the current font stays.
    if (state_->fonts.empty()) return;
    state_->font = state_->fonts.back();
    state_->fonts.pop_back();
}

int Graphics::StringWidth(std::string_view text) const { return state_->font.StringWidth(text); }
int Graphics::StringWidth(const TextFormat* format, std::string_view text) const {
    return state_->font.StringWidth(format, text);
}
float Graphics::StringWidthF(std::string_view text) const {
    return state_->font.StringWidthF(text);
}
float Graphics::StringWidthF(const TextFormat* format, std::string_view text) const {
    return state_->font.StringWidthF(format, text);
}

TextState TextState::outside;
TextState& TextState::Now() {
    // Without a current context the settings still have a place, so the static functions below
    // work at any time.
    return Graphics::current_ ? Graphics::current_->state_->text : outside;
}

void Graphics::SetAutoTextLayout(bool on) {
    // Sets the value of the current context and the general one. IsAutoTextLayout reads the
    // general one, PeekAutoTextLayout the one that is valid now and that a push can change.
    TextState::outside.autoLayout = TextState::Now().autoLayout = on;
}
bool Graphics::IsAutoTextLayout() { return TextState::outside.autoLayout; }
bool Graphics::PeekAutoTextLayout() { return TextState::Now().autoLayout; }
void Graphics::PushAutoTextLayout(bool on) {
    TextState& now = TextState::Now();
    now.autoLayouts.push_back(std::exchange(now.autoLayout, on));
}
bool Graphics::PopAutoTextLayout() {
    TextState& now = TextState::Now();
    // Without a matching push nothing changes and the general value is returned. Otherwise the
    // result is the value that was valid until this call, not the restored one.
    if (now.autoLayouts.empty()) return IsAutoTextLayout();
    bool before = now.autoLayouts.back();
    now.autoLayouts.pop_back();
    return std::exchange(now.autoLayout, before);
}
void Graphics::SetOutlineWidth(float width) { outlineWidth = width; }
float Graphics::GetOutlineWidth() { return outlineWidth; }
int Graphics::GetOutlineQuality() { return outlineQuality; }
// DrawPlain divides by the quality plus 1, so a negative value must not be stored.
void Graphics::SetOutlineQuality(int quality) { outlineQuality = std::max(quality, 0); }
void Graphics::SetLineSpace(int pixels) { lineSpace = pixels; }
int Graphics::GetLineSpace() { return lineSpace; }

// --- Plain text

void Graphics::DrawString(std::string_view text, float x, float y, int anchor) {
    DrawString(nullptr, text, x, y, anchor);
}
void Graphics::DrawString(std::string_view text, float x, float y, int anchor, int32_t color) {
    DrawString(nullptr, text, x, y, anchor, color);
}
void Graphics::DrawString(const TextFormat* format, std::string_view text, float x, float y,
                          int anchor, int32_t color) {
    int32_t old = std::exchange(state_->color, color);
    DrawString(format, text, x, y, anchor);
    state_->color = old;
}
void Graphics::DrawString(int64_t value, float x, float y, int anchor) {
    // The longest 64 bit number has 20 characters with its sign. No final zero is written, so the
    // length comes from `end`.
    char digits[24];
    auto end = fmt::format_to(digits, "{}", value);
    DrawString(nullptr, std::string_view(digits, size_t(end - digits)), x, y, anchor);
}
void Graphics::DrawChars(std::u32string_view letters, float x, float y, size_t offset,
                         size_t length) {
    // Offset and length count code points, not bytes. A length beyond the end is shortened, but an
    // offset beyond the end throws an exception.
    DrawString(FromCodePoints(letters.substr(offset, length)), x, y);
}
void Graphics::DrawString(const TextFormat* format, std::string_view text, float x, float y,
                          int anchor) {
    // The translation comes first, because the tags and line breaks of the shown text decide how
    // it is drawn.
    text = Language::Find(text);
    // DrawPlain knows no tags and puts lines exactly one font height apart. So tags, and line
    // breaks with additional space, need the layout.
    if ((state_->text.autoLayout && text.find('<') != text.npos) ||
        (lineSpace != 0 && text.find('\n') != text.npos))
        return DrawString2(text, x, y, anchor);
    LocalFont font(*this, format, x, y, anchor);
    DrawPlain(text, x, y, anchor, false, 0);
}

void Graphics::DrawStringBold(std::string_view text, float x, float y, int32_t edgeColor,
                              int anchor) {
    DrawStringBold(nullptr, text, x, y, edgeColor, anchor);
}
void Graphics::DrawStringBold(const TextFormat* format, std::string_view text, float x, float y,
                              int32_t edgeColor, int anchor) {
    text = Language::Find(text);
    if (state_->text.autoLayout && text.find('<') != text.npos)
        return DrawStringBold2(format, text, x, y, edgeColor, anchor);
    LocalFont font(*this, format, x, y, anchor);
    DrawPlain(text, x, y, anchor, true, edgeColor);
}

float Graphics::ZoomForLetters(float zoom) const {
    // Changes the zoom so that letters get an integer scale on the target: with worldScale 2, a
    // zoom of 1.3 would give 2.6, so 1.5 is returned for a scale of 3. Very small letters keep
    // their zoom.
    float step = state_->worldScale, scale = zoom * step;
    return scale < State::kNearlyOne ? zoom : std::max(1.f, std::round(scale)) / step;
}

// Letters are never turned, and their scale is always an integer. Matrices only change their
// position and size. So they stay sharp.
void Graphics::DrawPlain(std::string_view text, float x, float y, int anchor, bool edge,
                         int32_t edgeColor) {
    State& s = *state_;
    if (text.empty()) return;
    if (Config::COUNT_ENABLE) Config::drawStringCount_++;
    // A picture gets no quads here. It stores the text with its position in target pixels and all
    // settings it needs, because these can change before the task is used.
    if (s.image) {
        ImageTasks::Text& task = s.image->Tasks().AddText();
        State::Point place = s.Map({x, y}, {x, y});
        task.text = text;
        task.whole = s.text.whole;
        // Only the first part of a longer text carries this mark, so it is taken away from the
        // state here.
        task.wholeBegins = std::exchange(s.text.wholeBegins, false);
        task.x = place.x, task.y = place.y;
        // At first the text is not limited at the sides. CoverTexts moves these limits when
        // something is drawn over the text.
        task.left = -ImageTasks::kFar, task.right = ImageTasks::kFar;
        task.anchor = anchor;
        task.color = s.color;
        task.edge = edge, task.edgeColor = edgeColor;
        task.hangs = s.text.hangs;
        task.font = s.font;
        // The font gets its size in target pixels: height 12 at scale 1.5 becomes 18. The small
        // addition prevents 17 after a rounding error.
        task.font.SetSize(int(s.LocalScale(x, y) * float(s.font.GetHeight()) + 0.01f), false);
        return;
    }
    Renderer& renderer = Renderer::Get();
    // Only the first text without translation is reported, because a later one must not replace an
    // earlier fault.
    if (renderer.fault.empty() && Language::IsForeign(text))
        renderer.fault = fmt::format("not translated: {}", text);
    Font::Letters letters = s.font.GetLetters();
    State::Point place = s.Map({x, y}, {x, y});
    // `scale` is for the pixels of the stored letters, `unit` for game pixels. With a local scale
    // of 1.3 and a multiple of 2, the product 2.6 becomes 2 and `unit` is 1. A scale of 0.9
    // becomes 1, and below kNearlyOne nothing is rounded.
    float scale = s.LocalScale(x, y) * float(letters.multiple);
    if (scale >= State::kNearlyOne) scale = std::max(1.f, std::floor(scale + 0.01f));
    float unit = scale / float(letters.multiple);  // target pixels for one game pixel
    if (anchor & (ANCHOR_CENTER | ANCHOR_RIGHT)) {
        float width = s.font.PlainWidth(text);
        // Half of the width is rounded down to whole game pixels: a width of 15 moves a centred
        // text by 7 units.
        place.x -= unit * (anchor & ANCHOR_CENTER ? std::floor(width / 2) : width);
    }
    int height = s.font.GetHeight();
    if (anchor & ANCHOR_MIDDLE)
        place.y -= unit * float(height / 2);
    else if (anchor & ANCHOR_BOTTOM)
        place.y -= unit * float(height);
    else if (s.text.hangs)
        place.y += unit * (s.font.GetOffset() + float(s.font.GetInset()));
    // Rounded only after the anchor was applied. With an integer scale the glyphs then begin on
    // whole pixels too, if their measures are integers.
    place.x = std::round(place.x);
    place.y = std::round(place.y + unit * float(letters.top));

    if (State::keepsDrawnTexts) {
        // Each line break makes the noted area one font height taller.
        auto more = std::count(text.begin(), text.end(), '\n');
        s.NoteText(text, {place.x, place.y, place.x + unit * s.font.PlainWidth(text),
                          place.y + unit * float(letters.Height() + int(more) * height)});
    }

    // Draws the whole text once, moved by a distance in target pixels. The edge and the letters
    // use the same steps, so their copies fit together.
    auto put = [&](bool grown, float dx, float dy, const State::Passes& passes) {
        float pen = place.x + dx, down = place.y + dy;
        for (std::string_view rest = text; !rest.empty();) {
            char32_t character = NextCodePoint(rest);
            if (character == '\n') {
                pen = place.x + dx, down += std::round(unit * float(height));
                continue;
            }
            const auto& glyph = renderer.GetGlyph(*letters.font, character, grown);
            // A glyph without a region, such as one that has no pixels, only moves the pen.
            if (glyph.region) {
                const TextureRegion& region = *glyph.region;
                float left = pen + scale * float(glyph.left);
                float top = down + scale * float(glyph.top);
                s.AddUpright(left, top, left + scale * float(region.width),
                             top + scale * float(region.height), region,
                             {0, 0, float(region.width), float(region.height)}, passes, true);
            }
            pen += scale * float(glyph.advance);
        }
    };
    if (edge) {
        State::Passes passes = s.TextPasses(edgeColor);
        // Draws copies around the letter at integer distances. The copies at the first distance are
        // stored as one glyph.
        for (int ring = 1, last = 0; ring <= outlineQuality + 1; ring++) {
            // The rings divide the width evenly and are rounded up: width 3 with quality 1 gives
            // the steps 2 and 3.
            int step = int(std::ceil(float(ring) * outlineWidth / float(outlineQuality + 1)));
            // Different rings can get the same step. Width 1 with quality 2 gives 1 three times,
            // and copies drawn again would make a half transparent edge stronger. A width of 0
            // gives no edge.
            if (step == std::exchange(last, step)) continue;
            float distance = scale * float(step);
            if (step == 1) put(true, 0, 0, passes);
            // The index runs through a grid of 3 by 3 places, and 4 is its centre: 5 is the copy
            // to the right, 7 the one below.
            for (int i = 0; i < 9 && step > 1; i++)
                if (i != 4)
                    put(false, distance * float(i % 3 - 1), distance * float(i / 3 - 1), passes);
        }
    }
    // The letters come last, because the copies of the edge overlap them.
    put(false, 0, 0, s.TextPasses(s.color));
}

// --- The texts of the last paint

std::vector<Graphics::DrawnText> Graphics::State::drawnTexts;
bool Graphics::State::keepsDrawnTexts;

void Graphics::KeepDrawnTexts(bool on) { State::keepsDrawnTexts = on; }
bool Graphics::KeepsDrawnTexts() { return State::keepsDrawnTexts; }
const std::vector<Graphics::DrawnText>& Graphics::GetDrawnTexts() { return State::drawnTexts; }

// Notes a text that DrawPlain does not draw, such as one that is part of a picture. The area is in
// drawing coordinates and is mapped around its own corner.
void Graphics::NoteText(std::string_view text, float x, float y, float width, float height) {
    if (!State::keepsDrawnTexts) return;
    State::Point from = state_->Map({x, y}, {x, y});
    State::Point to = state_->Map({x, y}, {x + width, y + height});
    state_->NoteText(text, {from.x, from.y, to.x, to.y}, true);
}

void Graphics::State::NoteText(std::string_view letters, RectangleF area, bool isPicture) {
    constexpr float kBlank = 2;  // after the last letter
    // Must be computed before the area is limited below. With a right limit of 100, a text that
    // ends at 102 only loses its blank and is complete, but one that ends at 103 is cut.
    bool cut = area.left < float(clipRegion.left) || area.right > float(clipRegion.right) + kBlank;
    area = {std::max(area.left, float(clipRegion.left)), std::max(area.top, float(clipRegion.top)),
            std::min(area.right, float(clipRegion.right)),
            std::min(area.bottom, float(clipRegion.bottom))};
    // A part that is not visible leaves `wholeBegins` unchanged, so the first visible part creates
    // the entry.
    if (area.left >= area.right || area.top >= area.bottom) return;
    // A single text gets its own entry. Of a longer text that is drawn in parts, the first visible
    // part stores all its letters, and the later ones only extend the area.
    if (text.whole.empty()) {
        HiddenParts::AddText(area, isPicture);
        drawnTexts.push_back({std::string(letters), area, cut});
        std::string& line = drawnTexts.back().text;
        std::replace(line.begin(), line.end(), '\n', ' ');
    } else if (std::exchange(text.wholeBegins, false)) {
        HiddenParts::AddText(area, isPicture);
        drawnTexts.push_back({text.whole, area, cut});
    } else {
        // The entry of the first part must still be the last one, so no other text may be noted
        // between the parts.
        RectangleF& all = drawnTexts.back().area;
        all = {std::min(all.left, area.left), std::min(all.top, area.top),
               std::max(all.right, area.right), std::max(all.bottom, area.bottom)};
        HiddenParts::ExtendText(all, area);
    }
}

// --- Texts with tags

void Graphics::DrawString2(std::string_view text, float x, float y, int anchor) {
    DrawString2(nullptr, text, x, y, anchor);
}
void Graphics::DrawString2(std::string_view text, float x, float y, int anchor, int32_t color) {
    DrawString2(nullptr, text, x, y, anchor, color);
}
void Graphics::DrawString2(const TextFormat* format, std::string_view text, float x, float y,
                           int anchor) {
    DrawString2(format, text, x, y, anchor, state_->color);
}
void Graphics::DrawString2(const TextFormat* format, std::string_view text, float x, float y,
                           int anchor, int32_t color) {
    // There is no box here: -1 stands in place of the width and the height that DrawText passes.
    TextLayout::Draw(format, *this, text, x, y, -1, -1, color, lineSpace, anchor);
}

void Graphics::DrawStringBold2(std::string_view text, float x, float y, int32_t edgeColor,
                               int anchor) {
    DrawStringBold2(nullptr, text, x, y, edgeColor, anchor);
}
void Graphics::DrawStringBold2(const TextFormat* format, std::string_view text, float x, float y,
                               int32_t edgeColor, int anchor) {
    // The layout has no parameter for the edge colour, so it is set in the text state. The scope
    // must exist until the drawing is done.
    TextScope scope;
    scope->edge = edgeColor;
    DrawString2(format, text, x, y, anchor);
}

void Graphics::DrawText(std::string_view text, float x, float y, float width, int anchor) {
    DrawText(nullptr, text, x, y, width, anchor);
}
void Graphics::DrawText(const TextFormat* format, std::string_view text, float x, float y,
                        float width, int anchor) {
    // An anchor without any of these bits places the text in the middle of its line. The position
    // of the box still follows the original anchor.
    int inBox = anchor & 0x70 ? anchor : anchor | ANCHOR_MIDDLE;
    LocalFont font(*this, format, x, y, inBox);
    // Read after LocalFont, so the box has the height of the font that is really used.
    int height = state_->font.GetHeight();
    // With ANCHOR_MIDDLE, a height of 20 and y 100, the box goes from 90 to 110 and its middle is
    // at y.
    if (anchor & ANCHOR_MIDDLE)
        y -= float(height / 2);
    else if (anchor & ANCHOR_BOTTOM)
        y -= float(height);
    TextLayout::Draw(*this, text, x, y, width, height, state_->color, lineSpace, inBox);
}
void Graphics::DrawTextBold(std::string_view text, float x, float y, float width, int32_t edgeColor,
                            int anchor) {
    DrawTextBold(nullptr, text, x, y, width, edgeColor, anchor);
}
void Graphics::DrawTextBold(const TextFormat* format, std::string_view text, float x, float y,
                            float width, int32_t edgeColor, int anchor) {
    TextScope scope;
    scope->edge = edgeColor;
    DrawText(format, text, x, y, width, anchor);
}

void Graphics::KeepBalloon(const Balloon& balloon, float x, float y) {
    if (!state_->image) return;
    State::Point place = state_->Map({x, y}, {x, y});
    // The caller keeps its balloon unchanged, since clip and scale are valid only for this
    // picture.
    Balloon copy = balloon;
    if (state_->clipEnable) {
        const State::Area& clip = state_->clip;
        // `clip` is already in target pixels, as SetClipArea shows, but `imageClip` is in drawing
        // coordinates and must be mapped.
        copy.SetClip(clip.x, clip.y, clip.w, clip.h);
    } else if (state_->imageClip) {
        const State::Area& clip = *state_->imageClip;
        RectangleF area = state_->Map(clip);
        copy.SetClip(area.left, area.top, area.Width(), area.Height());
    }
    copy.Scale *= state_->LocalScale(x, y);
    state_->image->Tasks().AddBalloon(copy, place.x, place.y);
}
void Graphics::MaskBalloon(int x, int y, int width, int height) {
    if (state_->image) state_->image->Tasks().MaskBalloons(x, y, width, height);
}

void Graphics::CoverTexts(int x, int y, int width, int height) {
    State::Area area{float(x), float(y), float(width), float(height)};
    if (state_->image) state_->image->Tasks().CoverTexts(state_->Map(area));
}
// Shortens or removes stored texts that a later drawing covers. The area and the positions of the
// texts are both in target pixels.
void ImageTasks::CoverTexts(const RectangleF& area) {
    auto isHidden = [&](Text& t) {
        float width = t.font.PlainWidth(t.text), height = float(t.font.GetHeight());
        auto [x, top] = Graphics::GetAnchorPositionF(t.x, t.y, width, height, t.anchor);
        // A text is still readable if less than half of its height is covered.
        float middle = top + height / 2;
        // A text from 100 to 120 has its middle at 110, so an area that begins at 112 does not
        // change it.
        if (middle >= area.bottom || middle <= area.top) return false;
        float left = std::max(t.left, x), right = std::min(t.right, x + width);
        if (left >= area.right || right <= area.left) return false;
        // A text has only one visible range, so a hole in its middle costs one side. For a text
        // from 0 to 100 and an area from 30 to 50, the right part is longer and `left` becomes 50.
        if (area.left - left > right - area.right)  // the longer part stays
            t.right = area.left;
        else
            t.left = area.right;
        // Nothing is left if the limits meet, as when the area covers the whole width.
        return std::max(t.left, x) >= std::min(t.right, x + width);
    };
    size_t kept = 0;
    // Moves the remaining texts to the front in their old order. The hidden ones end up behind
    // `textCount_` and are no longer counted.
    for (size_t i = 0; i < textCount_; i++)
        if (!isHidden(texts_[i])) std::swap(texts_[kept++], texts_[i]);
    textCount_ = kept;
}

}  // namespace morvo
