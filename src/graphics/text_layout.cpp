/*
 * Lays out tagged text and draws as much of it as is already typed. SetText replaces words,
 * translates and shrinks the letters until they fit; Frame then moves position_ on with time, and
 * Draw spends the shown characters block by block. The static Draw and StringWidthF go through
 * FindLayout, which stores finished layouts with their whole text shown. Icons, replaced words and
 * stored layouts are shared by all objects.
 */
#include "graphics/text_layout.h"

#include <algorithm>
#include <charconv>
#include <list>

#include "base/config.h"
#include "base/list_util.h"
#include "base/profiler.h"
#include "base/string_util.h"
#include "base/text.h"
#include "graphics/graphics.h"
#include "graphics/image.h"
#include "graphics/renderer.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"
#include "graphics/text_format.h"
#include "graphics/text_state.h"
#include "language/language.h"

namespace morvo {

namespace {

bool renderRectVisible = false;
std::vector<std::pair<std::string, std::string>>& ReplaceWords() {
    static std::vector<std::pair<std::string, std::string>> words;
    return words;
}

// Removes all tags <name=...> and </name> with these names.
std::string RemoveTags(std::string_view text, std::initializer_list<std::string_view> names) {
    std::string result;
    while (!text.empty()) {
        size_t length = 0;
        if (text[0] == '<') {
            // Without a '>' this reaches to the end of the text. The size check below then fails,
            // and the '<' stays as an ordinary letter. For "<co=FF0000>" it holds 9 bytes, so 11
            // are skipped.
            std::string_view inside = text.substr(1, text.find('>') - 1);
            std::string_view name = inside.substr(inside.starts_with('/'));
            name = name.substr(0, name.find('='));
            if (inside.size() + 1 < text.size() && Contains(names, name))
                length = inside.size() + 2;
        }
        if (!length) result += text[0], length = 1;
        text.remove_prefix(length);
    }
    return result;
}

// Without tags and line breaks
std::string ToLine(std::string_view text) {
    // <br> has to become a line break first, because RemoveTag drops it without a space: "a<br>b"
    // would turn into "ab" instead of "a b".
    std::string line = TextLayout::RemoveTag(StringUtil::Replace(text, "<br>", "\n"));
    std::replace(line.begin(), line.end(), '\n', ' ');
    return line;
}

int ToNumber(const std::string& text, int otherwise) {
    int value = otherwise;
    std::from_chars(text.data(), text.data() + text.size(), value);
    return value;
}

// The settings of a context for a text at (x, y). They end with this object, also after an
// exception.
class Drawing {
  public:
    // Takes x and y by reference: with a local matrix they become 0, because the origin itself
    // moves to the text. The caller must draw with the changed values.
    Drawing(Graphics& g, float& x, float& y) : g_(g), color_(g.GetColor()) {
        if (g.CheckLocalMatrix()) {  // matrices work around the position of the whole text
            g.BeginLocalCoordination(std::exchange(x, 0.f), std::exchange(y, 0.f));
            local_ = true;
        }
        g.BeginState();
    }
    // Ends things in the reverse order of the constructor, so the state closes within the local
    // coordinates in which it began.
    ~Drawing() {
        g_.EndState();
        if (local_) g_.EndLocalCoordination();
        g_.SetColor(color_);
    }

  private:
    Graphics& g_;
    int32_t color_;
    bool local_ = false;
};

}  // namespace

TextLayout::TextLayout() : TextLayout(!Language::Japanese(), true) {}
TextLayout::TextLayout(bool autoScale, bool localizeFontEnable)
    : color_(Graphics::BLACK), autoScale_(autoScale), localizeFont_(localizeFontEnable) {
    box_.lineSpace = Graphics::GetLineSpace();
}

// The result depends on the settings at this moment, and typing starts again. Example for the
// larger start size: if Font(100) is 80 high, a font of 20 becomes 25 and then 31 before it is
// localized.
void TextLayout::SetText(std::string_view text) {
    // Stored with replaced words but not translated; Draw looks up the translation again when it
    // needs the whole line.
    text_ = Replace(text);
    Reset();
    // Copies, so that shrinking and cutting do not change the settings for the next SetText. Only
    // a larger height is written back.
    Font font = font_;
    TextBox box = box_;
    // A language can have smaller letters, so that labels fit. Texts that can have several lines
    // start with larger letters and shrink only as much as necessary.
    if (int percent = Font(100).GetHeight(); box.multiLine && percent > 0 && percent != 100)
        font.SetSize(font.GetHeight() * 100 / percent * 100 / percent, false);
    if (localizeFont_) font.Localize(nullptr);
    std::string_view translated = Language::Find(text_);
    auto layOut = [&] { laidOut_ = LayOutText(translated, font, color_, box); };
    layOut();
    // Makes the letters smaller until the text fits its box. If that is not enough, the text is cut
    // off, or the box gets larger.
    auto fits = [&] {
        // Several lines may be up to one pixel too high, while a single line is only checked for
        // its width.
        if (box.multiLine) return laidOut_.Height() <= box.height + 1;
        return box.width <= 0 || laidOut_.width <= box.width;
    };
    // Without a height nothing shrinks, even if the box has a width.
    if (autoScale_ && box.height > 0) {
        while (!fits() && font.Shrink()) layOut();
        if (box.multiLine && laidOut_.Height() > box.height) {
            // Also reached by a text that passed with the extra pixel: 40.5 in a box of 40 makes
            // the box 40.5 high. box_ changes too, because Draw clips and hides blocks with it. To
            // get the old height back, call SetSize before the next SetText.
            box_.height = box.height = laidOut_.Height();
            layOut();
        } else if (!fits()) {
            // Only single lines get here, since a text with several lines that is low enough for
            // the box also fits.
            box.cuts = true;
            layOut();
        }
    }
    length_ = laidOut_.Length();
}

int TextLayout::GetRenderingFontSize() const {
    return laidOut_.blocks.empty() ? -1 : laidOut_.blocks[0].font.GetHeight();
}

// Counts a block with its full height as soon as one of its characters is shown. With two blocks
// of 5 characters and 6 shown, both count.
int TextLayout::GetNextHeight() const {
    int shown = position_ / 1000;
    float bottom = 0;
    for (const TextBlock& block : laidOut_.blocks) {
        if (shown <= 0) break;
        shown -= block.length;
        if (block.length) bottom = std::max(bottom, block.y + float(block.font.GetHeight()));
    }
    return int(bottom);
}

int TextLayout::GetLineHeight() const {
    return laidOut_.blocks.empty() ? font_.GetHeight() : laidOut_.blocks[0].font.GetHeight();
}

void TextLayout::SetTextCheckSize(int size) {
    if (Config::DEBUG) textCheckSize_ = size;
}

// --- Typing

void TextLayout::SetSpeed(int speed) { speed_ = Language::Japanese() ? speed : speed * 3 / 2; }

void TextLayout::Frame() {
    int64_t now = Renderer::Now();
    if (beginTime_ < 0) beginTime_ = now - 50;  // the first character appears immediately
    // At speed 1000 each 50 ms add 1000, which is one character. The lower limit keeps letters
    // visible after Flush or when the speed drops. It cannot exceed the upper one, because SetText
    // puts position_ back to 0 whenever the length changes.
    position_ =
        int(std::clamp<int64_t>((now - beginTime_) * speed_ / 50, position_, length_ * 1000));
    // One cycle has 2 * blink calls: with 30, the block is visible for counts 0 to 29 and hidden
    // for 30 to 59.
    for (TextBlock& block : laidOut_.blocks)
        if (block.blink > 0) block.blinkCount = (block.blinkCount + 1) % (2 * block.blink);
}

void TextLayout::Flush() { position_ = length_ * 1000; }
// -1 makes the next Frame take its own time as the beginning.
void TextLayout::Reset() { position_ = 0, beginTime_ = -1; }

// --- Drawing

void TextLayout::Draw(Graphics& g, float x, float y, int scrollV) {
    auto sample = Profiler::BeginSample("TextLayout");
    // Counts an update once, however often the text is drawn in it, so that icons do not play
    // faster.
    if (int64_t now = Seb::GetUpdates(); now != lastUpdate_) lastUpdate_ = now, updates_++;
    // Can set x and y to 0, so it must come before everything that uses them.
    Drawing drawing(g, x, y);
    bool bounded = box_.width != -1 && box_.height != -1;
    if (renderRectVisible && bounded)
        g.DrawRect2(x - 2, y - 2, box_.width + 4, box_.height + 4, Graphics::LIME);
    // If 16 was wanted and 12 is drawn, a check size of 14 or -1 gives a frame, but 10 does not.
    int wanted = font_.GetHeight(), drawn = GetRenderingFontSize();
    if (textCheckSize_ && autoScale_ && bounded && drawn >= 0 && drawn < wanted &&
        drawn < (textCheckSize_ == -1 ? wanted : textCheckSize_))
        for (float edge : {2.f, 3.f})
            g.DrawRect2(x - edge, y - edge, box_.width + 2 * edge, box_.height + 2 * edge,
                        Graphics::RED);
    if (laidOut_.overflows && bounded)
        g.ClipRect(x, y, box_.width, box_.height + (Language::Japanese() ? 0 : 2), true);
    int shown = position_ / 1000;
    TextScope scope;
    // The blocks are only pieces of the text, so the scope gets the whole line, while typing just
    // its visible beginning.
    if (Graphics::KeepsDrawnTexts()) {
        scope->whole = ToLine(Language::Find(text_));
        if (!IsEnd()) scope->whole = FirstCodePoints(scope->whole, shown);
        scope->wholeBegins = true;
    }
    for (const TextBlock& block : laidOut_.blocks) {
        if (shown <= 0) break;
        // Scrolling moves the block but not the box, which is why y is passed twice. The rest of
        // `shown` is left for the next blocks.
        shown -= DrawBlock(g, block, x, y - float(scrollV), y, shown);
    }
}

// Returns the characters it used up, also for a hidden block; otherwise blinking or scrolling
// would let later blocks show more letters than have been typed.
int TextLayout::DrawBlock(Graphics& g, const TextBlock& block, float x, float y, float boxY,
                          int shown) {
    int length = std::min(shown, block.length);
    float top = y + block.y, bottom = top + float(block.font.GetHeight());
    bool hidden = block.blink > 0 && block.blinkCount >= block.blink;
    // Leaves out blocks that are completely above or below the box; those partly inside are still
    // drawn.
    if (box_.height != -1) hidden |= bottom < boxY || top > boxY + box_.height;
    if (hidden || !length) return length;
    if (!block.picture.empty()) {
        DrawPicture(g, block, x + block.x, top);
        return length;
    }
    std::string_view text = block.text;
    // Counts characters and not bytes, so a UTF-8 character is not cut in half.
    if (length < block.length) text = FirstCodePoints(text, length);
    // The block's own outline goes before that of the current text state. If both have none, the
    // value is still kNoBorder, because the two constants are equal.
    int32_t border = block.border != TextBlock::kNoBorder ? block.border : TextState::Now().edge;
    g.PushFont(block.font);
    g.SetColor(block.color);
    g.DrawPlain(text, x + block.x, top, kTopLeft, border != TextBlock::kNoBorder, border);
    g.PopFont();
    return length;
}

void TextLayout::DrawPicture(Graphics& g, const TextBlock& block, float x, float y) {
    auto found = Pictograph::All().find(block.picture[0]);
    // Nothing is drawn then, but DrawBlock still counts the icon as one character.
    if (found == Pictograph::All().end() || !IsPictographVisible()) return;
    const Pictograph& picture = found->second;
    Seb& seb = *picture.seb;
    ResourceManager* set = seb.GetManager();
    if (!set || seb.GetMaxFrame() < 1) return;
    // Argument i of the tag, where 0 is the key. A missing or empty one takes the value of the
    // icon, "∞" gives -1, and anything that is not a number gives 0.
    auto given = [&](size_t i, int otherwise) {
        if (block.picture.size() <= i || block.picture[i].empty()) return otherwise;
        return block.picture[i] == "∞" ? -1 : ToNumber(block.picture[i], 0);
    };
    int frame = given(1, picture.frame), wait = std::max(1, given(2, picture.wait));
    // With 4 frames and a wait of 3, update 7 shows frame 2, and update 12 starts again at frame
    // 0.
    if (frame == -1) frame = updates_ / wait;
    frame %= seb.GetMaxFrame();
    x += float(given(3, picture.x)), y += float(given(4, picture.y));
    // Sprites have their own size at 12 pixels: with letters of 24, one that is 16 wide is drawn
    // 32 wide. The 0.01 below keeps a product just under a whole number from losing a pixel.
    float m = float(block.font.GetHeight()) / 12;
    bool transformed = !picture.transform.IsIdentity();
    if (transformed) g.PushMatrix(picture.transform);
    for (int layer = 0; layer < seb.GetLayersNum(); layer++) {
        auto s = seb.GetSprite(frame, layer);
        if (!s || s->texId < 0) continue;
        // Set for this layer alone and taken back after it, so the next layer starts without it.
        if (s->blend) PushBlend(g, *s);
        g.DrawScaledImage(set->GetImage(s->texId), x + m * float(s->transX),
                          y + m * float(s->transY), int(m * float(s->w) + 0.01f),
                          int(m * float(s->h) + 0.01f), s->u, s->v, s->w, s->h);
        if (s->blend) g.PopRenderMode();
    }
    if (transformed) g.PopMatrix();
}

// --- Stored layouts

struct TextLayout::Cached {
    std::string text;
    // Compared first, so that the texts themselves are compared only when all else is equal.
    size_t hash = 0;
    // The size that was asked for. SetText can enlarge the box of the layout, so that one would
    // not be found again.
    float w = 0, h = 0;
    int32_t color = 0;
    int lineSpace = 0, anchor = 0, size = 0, style = 0;
    int lastUse = 0;
    TextLayout layout;
};

namespace {
size_t usualCacheSize = 20;
// A list, because the addresses of layouts must not change when others are added or removed.
template <class Cached>
std::list<Cached>& Cache() {
    // The type is a template parameter because Cached is private in TextLayout and cannot be named
    // here.
    static std::list<Cached> cache;
    return cache;
}
}  // namespace

void TextLayout::ClearCache() { Cache<Cached>().clear(); }
void TextLayout::SetCacheSize(int size) {
    ClearCache();
    // Not a strict limit: even with 0, FindLayout adds an entry, since the layout needs a place.
    usualCacheSize = size_t(std::max(size, 0));
}

// The reference is valid until its entry is reused or the cache is cleared, so use it at once and
// do not store it.
TextLayout& TextLayout::FindLayout(std::string_view text, float w, float h, int32_t color,
                                   int lineSpace, int anchor, const Font& font) {
    int now = Renderer::Get().frame;
    size_t hash = std::hash<std::string_view>()(text);
    auto& cache = Cache<Cached>();
    Cached* oldest = nullptr;
    for (Cached& c : cache) {
        if (c.hash == hash && c.w == w && c.h == h && c.color == color &&
            c.lineSpace == lineSpace && c.anchor == anchor && c.size == font.GetSize() &&
            c.style == font.GetStyle() && c.text == text) {
            c.lastUse = now;
            return c.layout;
        }
        // Finds the entry unused for longest. In frame 100 with a full cache, one last used in
        // frame 98 is overwritten, but one from frame 99 stays and the list grows.
        if (!oldest || c.lastUse < oldest->lastUse) oldest = &c;
    }
    // Layouts that were drawn in this frame or the last one are not removed, even if the cache has
    // to grow.
    if (cache.size() < usualCacheSize || !oldest || oldest->lastUse >= now - 1)
        oldest = &cache.emplace_back();
    *oldest = {std::string(text),
               hash,
               w,
               h,
               color,
               lineSpace,
               anchor,
               font.GetSize(),
               font.GetStyle(),
               now,
               TextLayout(true, true)};
    TextLayout& layout = oldest->layout;
    layout.SetSize(w, h);
    layout.SetColor(color);
    layout.SetLineSpace(lineSpace);
    layout.SetAnchor(anchor);
    // A line space of 0 or less asks for a single line; StringWidthF relies on this.
    layout.SetMultiLine(lineSpace > 0);
    layout.SetFont(font);
    layout.SetText(text);
    // Must follow SetText, which hides all letters again.
    layout.Flush();
    return layout;
}

void TextLayout::Draw(Graphics& g, std::string_view text, float x, float y, int32_t color,
                      int anchor) {
    Draw(nullptr, g, text, x, y, -1, -1, color, Graphics::GetLineSpace(), anchor);
}
void TextLayout::Draw(Graphics& g, std::string_view text, float x, float y, float w, float h,
                      int32_t color, int lineSpace, int anchor) {
    Draw(nullptr, g, text, x, y, w, h, color, lineSpace, anchor);
}
void TextLayout::Draw(const TextFormat* format, Graphics& g, std::string_view text, float x,
                      float y, float w, float h, int32_t color, int lineSpace, int anchor) {
    Font font = g.GetFont();
    if (anchor == 0) anchor = Graphics::ANCHOR_LEFT | Graphics::ANCHOR_TOP;
    int shrunk = font.Localize(format);
    if (format && !Language::Japanese()) {
        // Whole pixels; the 0.01 lets a result such as 32.999 become 33 and not 32.
        x = float(int(format->x.Apply(x) + 0.01f));
        y = float(int(format->y.Apply(y) + 0.01f));
        anchor = format->GetAnchor(anchor);
    }
    // Lives until the end of the function, so it covers both the layout in FindLayout and the
    // drawing.
    TextScope scope;
    scope->hangs = !(anchor & (Graphics::ANCHOR_MIDDLE | Graphics::ANCHOR_BOTTOM));
    if (shrunk) {
        scope->localizes = false;  // must not happen twice
        // Moves smaller letters down by half of the lost height, by 2 for 4, to keep them centred
        // in the line. This is left out if the format sets a size itself.
        if (scope->hangs && (!format || format->font == -1)) y += float(shrunk) * 0.5f;
    }
    FindLayout(text, w, h, color, lineSpace, anchor, font).Draw(g, x, y);
}

float TextLayout::StringWidthF(const TextFormat* format, const Font& font, std::string_view text) {
    Font local = font;
    // Optional, because the state changes only if the font was localized here, but it must then
    // last until the layout is made.
    std::optional<TextScope> scope;
    if (local.Localize(format)) scope.emplace(), (*scope)->localizes = false;
    return FindLayout(text, -1, -1, Graphics::BLACK, 0, kTopLeft, local).laidOut_.width;
}

// --- Icons and words

Pictograph* TextLayout::GetPictograph(std::string_view key) {
    // The pointer stays valid until this icon is removed, as adding others does not move the
    // entries of a map.
    auto found = Pictograph::All().find(key);
    return found == Pictograph::All().end() ? nullptr : &found->second;
}
void TextLayout::AddPictograph(const std::string& key, const Ref<Seb>& seb, int frame, int wait,
                               int x, int y, int margin) {
    // An existing icon with this key is overwritten, and its transform is reset.
    Pictograph::All()[key] = {seb, frame, std::max(wait, 1), x, y, margin, Matrix()};
}
void TextLayout::SetPictographVisible(bool on) { TextState::Now().pictographs = on; }
bool TextLayout::IsPictographVisible() { return TextState::Now().pictographs; }

void TextLayout::SetReplaceWord(const std::string& from, const std::string& to) {
    // Stored layouts are found by the text before replacement, so they would go on showing the old
    // words.
    ClearCache();
    for (auto& [word, replacement] : ReplaceWords())
        if (word == from) {
            replacement = to;
            return;
        }
    // An empty word would be found at every position, and Replace would never end.
    if (!from.empty()) ReplaceWords().emplace_back(from, to);
}

std::string TextLayout::Replace(std::string_view text) {
    std::string result(text);
    // Goes on behind each replacement, so "a" to "aa" ends. The pairs run in the order they were
    // added, and later ones also see earlier results: with A to B and then B to C, A becomes C.
    for (const auto& [word, replacement] : ReplaceWords())
        for (size_t at = 0; (at = result.find(word, at)) != result.npos; at += replacement.size())
            result.replace(at, word.size(), replacement);
    return result;
}

std::string TextLayout::RemoveTag(std::string_view text) {
    return RemoveTags(text, {"co", "si", "st", "bl", "po", "pic", "bo", "br"});
}
std::string TextLayout::RemoveColorTag(std::string_view text) { return RemoveTags(text, {"co"}); }
std::string TextLayout::RemovePositionTag(std::string_view text) {
    return RemoveTags(text, {"po"});
}

void TextLayout::SetRenderRectVisible(bool on) { renderRectVisible = on; }
bool TextLayout::GetRenderRectVisible() { return renderRectVisible; }

}  // namespace morvo
