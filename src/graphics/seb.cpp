/*
 * Reads a sprite file and works out which sprite each layer shows in a given frame. The
 * constructor decodes the key frames of the layers, computes the bounds of all frames with
 * GetSprite, and then takes pixel bounds from the rest of the file if there are some. The result
 * lies in Frames, which copies share, while mirroring and the current frame belong to each Seb.
 * Nothing is stored mirrored: GetSprite and Mirror work it out for each answer, from the flip
 * flags and from frame numbers of kMirrored and above.
 */
#include "graphics/seb.h"

#include <algorithm>
#include <stdexcept>

#include "graphics/image.h"
#include "graphics/resource_manager.h"
#include "io/stream.h"

namespace morvo {

// The contents of the file. All copies of a sprite share them.
struct Seb::Frames {
    struct Layer {
        // Must be in ascending order of frameNo, because GetSprite finds its place by binary
        // search.
        std::vector<Sprite> keys;
    };
    int count = 0;
    std::vector<Layer> layers;
    std::vector<Rect> bounds, pixelBounds;
    Rect bound;
};

namespace {

int32_t ToColor(int a, int r, int g, int b) {
    return int32_t(uint32_t(a & 255) << 24 |
                   uint32_t((r & 255) << 16 | (g & 255) << 8 | (b & 255)));
}

bool IsShape(int texId) { return texId <= -2 && texId >= -6; }

Sprite ReadOldKey(InputStream& in) {
    Sprite key;
    key.frameNo = in.Get<int16_t>(), key.texId = in.Get<int16_t>();
    key.u = in.Get<int16_t>(), key.v = in.Get<int16_t>(), key.w = in.Get<int16_t>(),
    key.h = in.Get<int16_t>();
    key.transX = in.Get<int16_t>(), key.transY = in.Get<int16_t>();
    // For a picture these are the two mirror flags. Otherwise they hold blend and colour byte by
    // byte: a = 0x4012 and b = 0x3456 give blend 2 and the colour 0x80123456.
    int a = in.Get<int16_t>(), b = in.Get<int16_t>();
    key.color = -1;
    if (key.texId >= 0) {
        key.reverseU = a != 0, key.reverseV = b != 0;
    } else {
        int kind = a >> 8 & 255;
        key.blend = kind == 0x80 ? 3 : kind == 0x40 ? 2 : kind == 0x20 ? 1 : 0;
        key.color = ToColor(key.blend ? 0x80 : 0xFF, a, b >> 8, b);
    }
    return key;
}

// The fields present depend on texId and blend, so one wrong test shifts everything after it. The
// shortest key has 13 bytes, the number the constructor passes to CheckCount.
Sprite ReadKey(InputStream& in) {
    Sprite key;
    key.frameNo = in.Get<int16_t>(), key.texId = in.Get<int16_t>();
    key.transX = in.Get<int16_t>(), key.transY = in.Get<int16_t>();
    key.blend = in.Get<uint8_t>();
    if ((key.texId >= 0 && key.blend) || IsShape(key.texId)) {
        int a = in.Get<uint8_t>(), r = in.Get<uint8_t>(), g = in.Get<uint8_t>(),
            b = in.Get<uint8_t>();
        key.color = ToColor(a, r, g, b);
    }
    if (key.texId >= 0 || key.texId == Seb::TEXID_HIDELINE)
        key.u = in.Get<int16_t>(), key.v = in.Get<int16_t>();
    key.w = in.Get<int16_t>(), key.h = in.Get<int16_t>();
    if (key.texId >= 0) {
        int mirror = in.Get<uint8_t>();
        key.reverseU = mirror & 1, key.reverseV = mirror & 2;
    }
    // An opaque colour needs no blending.
    if (key.blend == 1 && uint32_t(key.color) >= 0xFF000000) key.blend = 0;
    return key;
}

struct Union {
    int left = INT_MAX, top = INT_MAX, right = INT_MIN, bottom = INT_MIN;
    void Add(const Rect& r) {
        left = std::min(left, r.x), right = std::max(right, r.x + r.width);
        top = std::min(top, r.y), bottom = std::max(bottom, r.y + r.height);
    }
    Rect Get() const {
        return left == INT_MAX ? Rect{} : Rect{left, top, right - left, bottom - top};
    }
};

// Mirrors a start position at 0: place 2 with extent 10 covers 2 to 12 and becomes -12. An odd
// extent is rounded down to even, so 3 with 15 gives -17. Applying it twice gives the old place
// again.
int MirrorPlace(int place, int extent) { return -extent / 2 * 2 - place; }

}  // namespace

Seb::Seb(std::span<const uint8_t> data) {
    auto frames = std::make_shared<Frames>();
    InputStream in(data);
    // A first byte of 0 or more is the high byte of the layer count in the old format. A negative
    // one only marks the new format, and the count follows it.
    int first = in.Get<int8_t>();
    bool old = first >= 0;
    int layers = old ? first << 8 | in.Get<uint8_t>() : in.Get<int16_t>();
    frames->count = in.Get<int16_t>();
    // Every layer needs at least the two bytes of its key count, so a file with fewer is rejected
    // before the loop.
    if (layers < 0 || size_t(layers) * 2 > in.Available() || frames->count < 0)
        throw std::runtime_error(
            fmt::format("sprite set: {} layers, {} frames", layers, frames->count));
    for (int layer = 0; layer < layers; layer++) {
        auto& keys = frames->layers.emplace_back().keys;
        size_t count = in.CheckCount(in.Get<int16_t>(), old ? 20 : 13);
        if (old) in.Get<int16_t>();
        while (count-- > 0) keys.push_back(old ? ReadOldKey(in) : ReadKey(in));
    }
    // GetSprite reads frames_, so it must be set before the bounds are computed.
    frames_ = frames;

    Union all;
    for (int frame = 0; frame < frames->count; frame++) {
        Union bound;
        for (int layer = 0; layer < layers; layer++)
            if (auto sprite = GetSprite(frame, layer);
                sprite && sprite->texId != TEXID_NONE && sprite->texId > TEXID_HIDELINE)
                bound.Add({sprite->transX, sprite->transY, sprite->w, sprite->h});
        frames->bounds.push_back(bound.Get());
        all.Add(bound.Get());
    }
    frames->bound = all.Get();

    while (in.Available() >= 4) {
        InputStream chunk(in.Take(in.CheckCount(in.Get<int32_t>())));
        if (chunk.Available() < 6 || chunk.Get<int32_t>() != 0x52454354) continue;  // "RECT"
        size_t count = chunk.CheckCount(chunk.Get<int16_t>(), 8);
        // Starting from a copy, frames without a rectangle of their own keep their bounds: with 3
        // rectangles for 5 frames, frames 3 and 4 do. Surplus rectangles are ignored.
        frames->pixelBounds = frames->bounds;
        for (size_t i = 0; i < std::min(count, frames->pixelBounds.size()); i++) {
            Rect& rect = frames->pixelBounds[i];
            rect.x = chunk.Get<int16_t>(), rect.y = chunk.Get<int16_t>();
            rect.width = chunk.Get<int16_t>(), rect.height = chunk.Get<int16_t>();
        }
    }
}

// The flip flags, the manager and the current frame are not taken over; LoadSeb in the manager
// sets what it needs afterwards.
Seb::Seb(const Ref<Seb>& other) : frames_(other->frames_), name_(other->name_) {}

void Seb::Dispose() {
    // Copies may share the frames, so they are replaced and not emptied. GetLayersNum and
    // GetMaxFrame give 0 afterwards instead of following a null pointer.
    frames_ = std::make_shared<Frames>();
    currentFrame_ = 0;
}

int Seb::GetLayersNum() const { return int(frames_->layers.size()); }
int Seb::GetMaxFrame() const { return frames_->count; }

// A layer shows something only from its first key to its last. Between two keys everything comes
// from the earlier one except the position, which moves evenly towards the later one.
std::optional<Sprite> Seb::GetSprite(int frame, int layer) const {
    if (layer < 0 || layer >= GetLayersNum())
        throw std::out_of_range(fmt::format("{}: layer {} of {}", name_, layer, GetLayersNum()));
    const auto& keys = frames_->layers[layer].keys;
    int at = frame % kMirrored;
    auto next = std::partition_point(keys.begin(), keys.end(),
                                     [&](const Sprite& key) { return key.frameNo < at; });
    if (next == keys.end() || (next->frameNo != at && next == keys.begin())) return {};
    Sprite sprite = *next;
    if (next->frameNo != at) {
        const Sprite& last = *(next - 1);
        int span = next->frameNo - last.frameNo, done = at - last.frameNo;
        // Calculated in 4096ths: from 0 to 10 over 3 frames a step is 40960 / 3 = 13653, which
        // gives 3 after one frame and 6 after two. span cannot be 0, since the frame lies strictly
        // between the two keys.
        auto move = [&](int from, int to) {
            return from + done * ((to - from) * 4096 / span) / 4096;
        };
        sprite = last;
        sprite.frameNo = at;
        sprite.transX = move(last.transX, next->transX);
        sprite.transY = move(last.transY, next->transY);
    }
    bool line = sprite.texId == TEXID_HIDELINE;
    // A mirrored frame number on a flipped sprite cancels out. For TEXID_HIDELINE u and w are
    // distances from transX, so all three just change sign.
    if (flipU_ != (frame >= kMirrored)) {
        sprite.reverseU = !sprite.reverseU;
        sprite.transX = line ? -sprite.transX : MirrorPlace(sprite.transX, sprite.w);
        if (line) sprite.u = -sprite.u, sprite.w = -sprite.w;
    }
    if (flipV_) {
        sprite.reverseV = !sprite.reverseV;
        sprite.transY = line ? -sprite.transY : MirrorPlace(sprite.transY, sprite.h);
        if (line) sprite.v = -sprite.v, sprite.h = -sprite.h;
    }
    return sprite;
}

std::vector<std::optional<Sprite>> Seb::GetSprites(int frame) const {
    std::vector<std::optional<Sprite>> sprites;
    for (int layer = 0; layer < GetLayersNum(); layer++) sprites.push_back(GetSprite(frame, layer));
    return sprites;
}

bool Seb::CheckEmpty(int frame) const {
    for (int layer = 0; layer < GetLayersNum(); layer++) {
        auto s = GetSprite(frame % kMirrored, layer);
        // One size other than 0 is enough, since a horizontal or vertical line has a 0 in the
        // other.
        if (s && (s->texId >= 0 || (s->texId <= TEXID_FRECT && s->texId >= TEXID_LINE)) &&
            (s->w || s->h))
            return false;
    }
    return true;
}

Rect Seb::Mirror(Rect rect, int frame) const {
    if (flipU_ != (frame >= kMirrored)) rect.x = MirrorPlace(rect.x, rect.width);
    if (flipV_) rect.y = MirrorPlace(rect.y, rect.height);
    return rect;
}

Rect Seb::GetBoundingRect() const { return Mirror(frames_->bound, 0); }

Rect Seb::GetBoundingRect(int frame) const {
    size_t at = size_t(frame % kMirrored);
    if (at >= frames_->bounds.size())
        throw std::out_of_range(fmt::format("{}: frame {} of {}", name_, frame, GetMaxFrame()));
    return Mirror(frames_->bounds[at], frame);
}

Rect Seb::GetBRect(int frame, int layer) const {
    auto sprite = GetSprite(frame, layer);
    return sprite ? Rect{sprite->transX, sprite->transY, sprite->w, sprite->h} : Rect{};
}

Rect Seb::GetPixelRect() const {
    // Rectangles without area are left out; otherwise empty frames, which lie at 0, 0, would
    // stretch the union to the origin.
    Union all;
    for (const Rect& rect : frames_->pixelBounds.empty() ? frames_->bounds : frames_->pixelBounds)
        if (rect.width && rect.height) all.Add(rect);
    return Mirror(all.Get(), 0);
}
Rect Seb::GetPixelRect(int frame) const {
    size_t at = size_t(frame % kMirrored);
    if (at >= frames_->pixelBounds.size()) return GetBoundingRect(frame);
    return Mirror(frames_->pixelBounds[at], frame);
}

int32_t Seb::GetPixel(int frame, int layer, int x, int y) const {
    auto sprite = GetSprite(frame, layer);
    if (!sprite || sprite->texId < 0 || !manager_) return 0;
    return manager_->GetImage(sprite->texId)->GetARGBPixel(x + sprite->u, y + sprite->v);
}

void Seb::Frame() {
    if (!autoAnimation_ && GetMaxFrame() > 0) currentFrame_ = (currentFrame_ + 1) % GetMaxFrame();
}

// Splits the layers into runs with a common depth. A layer with TEXID_HIDELINE or TEXID_HIDERECT
// ends the run before it and describes the depth of the layers after it; layers before the first
// such marker get defaultDepth. A frame number out of range gives an empty result.
std::vector<DepthInfo> Seb::GetDepthInfo(int frame, int scale, int defaultDepth,
                                         int ignoreDepth) const {
    int at = frame % kMirrored;
    if (at < 0 || at >= GetMaxFrame()) return {};
    auto sprites = GetSprites(at);
    std::vector<DepthInfo> groups;
    DepthInfo open{.depth = defaultDepth * scale};
    int start = 0, layers = int(sprites.size());
    auto close = [&](int end) {
        if (end <= start) return;
        Union bound;
        for (int i = start; i < end; i++)
            if (const auto& s = sprites[i];
                s && (s->texId >= 0 || (s->texId <= TEXID_FRECT && s->texId >= TEXID_LINE)))
                bound.Add({s->transX, s->transY, s->w, s->h});
        open.start = start, open.length = end - start;
        open.bound = bound.Get();
        if (bound.left != INT_MAX) open.bound.width++, open.bound.height++;
        groups.push_back(open);
    };
    for (int i = 0; i < layers; i++) {
        Sprite s = sprites[i].value_or(Sprite());
        if (s.texId == TEXID_HIDELINE) {
            close(i);
            open = {.depth = defaultDepth * scale};
            for (auto [dx, dy] : {std::pair(s.u, s.v), std::pair(s.w, s.h)})
                if (dx || dy)
                    open.depthLines.insert(
                        open.depthLines.end(),
                        {s.transX, s.transY * scale, s.transX + dx, (s.transY + dy) * scale});
            if (open.depthLines.empty()) open.depthLines.resize(4);
            open.depth = open.depthLines[0];
            for (size_t x = 2; x < open.depthLines.size(); x += 2)
                open.depth = std::min(open.depth, open.depthLines[x]);
            start = i + 1;
        } else if (s.texId == TEXID_HIDERECT) {
            close(i);
            // The depth is transY if the rectangle is one high, otherwise h. If it equals
            // ignoreDepth, defaultDepth takes its place and isDefaultDepth records that.
            int depth = s.h == 1 ? s.transY : s.h;
            bool ignored = depth == ignoreDepth;
            open = {.depth = (ignored ? defaultDepth : depth) * scale,
                    .x = s.transX + s.w / 2,
                    .y = s.transY + s.h - 1,
                    .isDefaultDepth = ignored};
            start = i + 1;
        } else if (i == start && s.texId < 0 && (s.texId == TEXID_NONE || s.texId < TEXID_LINE)) {
            // Empty layers are cut off only at the head of a run. Further in they stay, because
            // start and length describe an unbroken range.
            start = i + 1;
        }
    }
    close(layers);
    return groups;
}

}  // namespace morvo
