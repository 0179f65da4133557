/*
 * Turns requests to draw pictures into textured quads and polygons that are added to the shared
 * state_. Calls for rectangles build a Bitmap and meet in DrawPart, which cuts it to the image
 * clip and hands it to DrawPieces or straight to DrawBitmap. DrawPieces ends in DrawBitmap too,
 * once for each visible piece, and DrawBitmap passes areas beyond the edges of a repeating picture
 * to DrawTiles, which calls it back tile by tile. DrawPolygons and DrawImageArc add their polygons
 * directly, so neither the image clip nor the flip mode is applied here. Changes to matrix, clip,
 * font, flip mode and render queue must be undone in reverse order.
 */
#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "base/config.h"
#include "base/log.h"
#include "base/log_details.h"
#include "base/profiler.h"
#include "graphics/balloon.h"
#include "graphics/graph.h"
#include "graphics/graphics_state.h"
#include "graphics/image.h"
#include "graphics/image_pieces.h"
#include "graphics/image_tasks.h"
#include "graphics/renderer.h"

namespace morvo {

// A part of a picture and its target. Matrices turn it around the anchor.
struct Graphics::Bitmap {
    State::Point anchor;
    // `from` is in units of the standard size until DrawPart; for DrawPieces it is converted to
    // pixels of the blocks.
    State::Area to, from;
    // Must be declared after `from`, because its default copies it. Callers that leave it out get
    // the uncut source.
    State::Area asked = from;  // before an image clip
};

namespace {

using Area = Graphics::State::Area;
using Point = Graphics::State::Point;

// Cuts the range [to, to + size) to the clip, and the visible part of the source in the same way.
// For a mirrored picture the opposite part of the source remains.
bool CutToClip(float& to, float& size, float& from, float& fromSize, float clip, float clipSize,
               bool mirrored) {
    // With to 10, size 20, from 0, fromSize 40 and a clip from 15 to 115, the visible range is 15
    // to 30 and the scale is 2. Five units are cut at the left, so the source becomes 10 to 40.
    // Mirrored, nothing is cut from the source start and it becomes 0 to 30.
    float left = std::max(to, clip), right = std::min(to + size, clip + clipSize);
    // An empty or negative size ends here, before the division by it.
    if (right <= left || size == 0) return false;
    float scale = fromSize / size, cut = mirrored ? to + size - right : left - to;
    from += cut * scale;
    fromSize = (right - left) * scale;
    to = left;
    size = right - left;
    return true;
}

// The size at which the whole picture is drawn has a certain number of pixels. This returns how
// many pixels of the blocks there are for each of them.
Point PiecesScale(const ImagePieces& pieces, int standardWidth, int standardHeight) {
    // 200 pixels of blocks at a standard width of 100 give 2. If either number is missing, the
    // scale is 1, so callers can divide by it.
    auto scale = [](int all, int standard) {
        return all > 0 && standard > 0 ? float(all) / float(standard) : 1;
    };
    return {scale(pieces.Width(), standardWidth), scale(pieces.Height(), standardHeight)};
}

}  // namespace

void Graphics::DrawImage(const Ref<Image>& image, float x, float y) {
    // The null case is passed on because DrawScaledImage reports it.
    if (!image) return DrawScaledImage(image, x, y, 0, 0, 0, 0, 0, 0);
    if (auto* pieces = image->GetPieces()) {
        auto [kx, ky] = PiecesScale(*pieces, image->standardWidth_, image->standardHeight_);
        int width = int(float(pieces->Width()) / kx), height = int(float(pieces->Height()) / ky);
        int flip = state_->flipMode < FLIP_ROTATE_LEFT ? state_->flipMode : FLIP_NONE;
        for (const auto& b : pieces->Grid()) {
            // Both edges of a block are rounded down and the width is their difference, so
            // neighbours meet without a gap. At a scale of 1.5, blocks at 0 and 64 with a width of
            // 64 cover 0 to 42 and 42 to 85.
            int left = int(float(b.x) / kx), top = int(float(b.y) / ky);
            int w = int(float(b.x + b.w) / kx) - left, h = int(float(b.y + b.h) / ky) - top;
            // Only the place of the block is mirrored here. Its content is mirrored later by
            // DrawPieces, because flipMode stays set. In a width of 100, a block at 0 that is 42
            // wide moves to 58.
            int right = flip & FLIP_HORIZONTAL ? width - left - w : left;
            int down = flip & FLIP_VERTICAL ? height - top - h : top;
            DrawPart(*image, {{x, y},
                              {x + float(right), y + float(down), float(w), float(h)},
                              {float(left), float(top), float(w), float(h)}});
        }
        return;
    }
    image->CheckUse();
    int w = image->StandardWidth(), h = image->StandardHeight();
    DrawScaledImage(image, x, y, w, h, 0, 0, w, h);
}

void Graphics::DrawImage(const Ref<Image>& image, float dx, float dy, int sx, int sy, int w,
                         int h) {
    // The target has the size of the source, so nothing is scaled.
    DrawScaledImage(image, dx, dy, w, h, sx, sy, w, h);
}

void Graphics::DrawScaledImage(const Ref<Image>& image, float dx, float dy, float w, float h,
                               int sx, int sy, int sw, int sh) {
    if (!image) return ReportOnce("[drawImage] image=null");
    // The upper left corner of the target is the anchor. A flip does not move it.
    DrawPart(*image, {{dx, dy}, {dx, dy, w, h}, {float(sx), float(sy), float(sw), float(sh)}});
}

// Draws only what is inside the image clip.
void Graphics::DrawPart(Image& image, Bitmap bitmap) {
    // These names refer to the by-value parameter, so cutting does not reach the caller. CutToClip
    // changes `to` and `from`, while `asked` keeps the area from before.
    auto& [anchor, to, from, asked] = bitmap;
    State& s = *state_;
    if (s.imageClip) {
        const auto& clip = *s.imageClip;
        // NaN in the clip leaves this axis uncut, and the other axis can still be limited.
        if (!std::isnan(clip.x + clip.w) &&
            !CutToClip(to.x, to.w, from.x, from.w, clip.x, clip.w, s.flipMode & FLIP_HORIZONTAL))
            return;
        if (!std::isnan(clip.y + clip.h) &&
            !CutToClip(to.y, to.h, from.y, from.h, clip.y, clip.h, s.flipMode & FLIP_VERTICAL))
            return;
    }
    if (auto* pieces = image.GetPieces()) {
        // `from` is in units of the standard size, but the blocks are found by their own pixels.
        // `to` needs no conversion, since DrawPieces derives its scale from both.
        auto [kx, ky] = PiecesScale(*pieces, image.standardWidth_, image.standardHeight_);
        DrawPieces(image, {anchor,
                           to,
                           {from.x * kx, from.y * ky, from.w * kx, from.h * ky},
                           {asked.x * kx, asked.y * ky, asked.w * kx, asked.h * ky}});
    } else
        DrawBitmap(image, bitmap);
}

// Repeats a picture beyond its edges until the area is full.
void Graphics::DrawTiles(Image& image, const Bitmap& bitmap) {
    const auto& [anchor, to, from, asked] = bitmap;
    float w = float(image.StandardWidth()), h = float(image.StandardHeight());
    float kx = to.w / from.w, ky = to.h / from.h, endX = from.x + from.w, endY = from.y + from.h;
    // Starts at the tile border at or before the source. With a tile width of 32 and a source from
    // -10 to 40, the tiles start at -32, 0 and 32 and show the parts -10 to 0, 0 to 32 and 32 to
    // 40.
    for (float v = std::floor(from.y / h) * h; v < endY; v += h)
        for (float u = std::floor(from.x / w) * w; u < endX; u += w) {
            float left = std::max(u, from.x), right = std::min(u + w, endX);
            float top = std::max(v, from.y), bottom = std::min(v + h, endY);
            bool mirrorX = state_->flipMode & FLIP_HORIZONTAL;
            bool mirrorY = state_->flipMode & FLIP_VERTICAL;
            // The source is taken relative to its tile, so -10 to 0 becomes 22 to 32 and
            // DrawBitmap can draw it directly. When mirrored, the place is measured from the far
            // end: the last tile comes first, and DrawBitmap mirrors the content of each.
            DrawBitmap(image, {anchor,
                               {to.x + kx * (mirrorX ? endX - right : left - from.x),
                                to.y + ky * (mirrorY ? endY - bottom : top - from.y),
                                kx * (right - left), ky * (bottom - top)},
                               {left - u, top - v, right - left, bottom - top}});
        }
}

void Graphics::DrawBitmap(Image& picture, const Bitmap& bitmap) {
    auto sample = Profiler::BeginSample("DrawImage");
    State& s = *state_;
    const auto& [anchor, to, from, asked] = bitmap;
    picture.CheckUse();
    // This leaves before the counters and lastUse_, since each tile comes through here again and
    // does that itself.
    if (picture.repeats_ && picture.region_ &&
        (from.x < 0 || from.y < 0 || from.x + from.w > float(picture.StandardWidth()) ||
         from.y + from.h > float(picture.StandardHeight())))
        return DrawTiles(picture, bitmap);
    // The picture of an offscreen is never converted to grey, because it can change at any time.
    bool gray = s.blendMode.mode == BLEND_GRAYSCALE && !picture.isTarget_;
    // From here on `image` supplies the texture and its size, while `picture` still supplies the
    // name, the render queue, the tasks and the time of last use.
    Image& image = gray ? picture.Grayscale() : picture;
    if (!image.region_) return;
    const TextureRegion& region = *image.region_;
    float width = float(image.width_), height = float(image.height_);
    // Pixels per unit of the standard size: a picture of 200 pixels with a standard width of 100
    // gives 2, so a source at 10 starts at pixel 20.
    float kx = width / float(image.StandardWidth()), ky = height / float(image.StandardHeight());
    Area shown{from.x * kx, from.y * ky, from.w * kx, from.h * ky};
    float left = std::max(shown.x, 0.f), top = std::max(shown.y, 0.f);
    // The width must be computed before x is replaced, because it needs the old right edge. With x
    // -5 and w 20 the right edge is 15, so w becomes 15 and x becomes 0.
    shown.w = std::min(shown.x + shown.w, width) - left, shown.x = left;
    shown.h = std::min(shown.y + shown.h, height) - top, shown.y = top;
    // A source wholly outside the picture draws nothing, is not counted and does not renew
    // lastUse_.
    if (shown.w <= 0 || shown.h <= 0) return;

    if (Config::COUNT_ENABLE) {
        Config::drawImageCount_++;
        Config::drawImageArea_ += int(from.w * from.h);
        // The source area counts once per frame for each picture. This works only while lastUse_
        // still has its old value, so it is set after this check.
        if (picture.lastUse_ != Renderer::Get().frame)
            Config::drawSourceImageArea_ += picture.width_ * picture.height_;
    }
    picture.lastUse_ = Renderer::Get().frame;
    if (Log::IsLoggingDrawCall) Log::AddLogDrawCall(picture.GetName());
    if (Log::IsLoggingMesh) {
        Point corner = s.Map(anchor, {to.x, to.y});
        Log::AddLogMesh(picture.GetName(), corner.x, corner.y, float(s.mesh->GetDepth()));
    }
    if (s.keepsPictures) s.mesh->quads.Hold(image.region_);
    // The offset is relative to the queue already set and holds for this one quad. It is taken
    // back before DrawTasks, whose texts and balloons use the queue of the caller.
    s.renderQueue += picture.RenderQueue;
    if (s.flipMode == FLIP_ROTATE_LEFT || s.flipMode == FLIP_ROTATE_RIGHT) {
        // Matrices work relative to the anchor, so the centre of the target is given that way. An
        // anchor at 100 and a target at 120 with a width of 40 give 40.
        PushMatrix(Matrix::Rotate(-90, to.x - anchor.x + to.w / 2, to.y - anchor.y + to.h / 2));
        s.AddRect(anchor, to, region, shown, s.ImagePasses());
        PopMatrix();
    } else {
        // Starts at the far edge and reads backwards: x 20 and w 30 become x 50 and w -30. The
        // target stays as it is.
        if (s.flipMode & FLIP_HORIZONTAL) shown.x += shown.w, shown.w = -shown.w;
        if (s.flipMode & FLIP_VERTICAL) shown.y += shown.h, shown.h = -shown.h;
        s.AddRect(anchor, to, region, shown, s.ImagePasses());
    }
    s.renderQueue -= picture.RenderQueue;
    // The tasks get the uncut source in pixels instead of `shown`, so that their positions map to
    // the target by the same origin.
    if (s.isGui && picture.tasks_)
        DrawTasks(*picture.tasks_,
                  {anchor, to, {from.x * kx, from.y * ky, from.w * kx, from.h * ky}});
}

// Texts and balloons that were drawn into a picture are drawn together with the picture. They stay
// sharp: the largest letters that fit are used.
void Graphics::DrawTasks(const ImageTasks& tasks, const Bitmap& bitmap) {
    const auto& [anchor, to, from, asked] = bitmap;
    // One factor for both directions keeps the proportions of the letters. A target stretched 2
    // times in width and 3 times in height uses 2.
    float k = std::min(to.w / from.w, to.h / from.h);
    ClipRect(to.x, to.y, to.w, to.h, true);
    TextScope text;
    text->localizes = false;
    // Each text sets its own colour, so the colour of the caller is kept here and set again before
    // the balloons.
    int32_t color = state_->color;
    PushFont();
    float step = state_->worldScale;
    bool wholeLetters = k * step >= State::kNearlyOne;
    // For whole letters the font itself grows, and the zoom only undoes the world scale. Otherwise
    // the font keeps its size and is shrunk by k.
    float zoom = wholeLetters ? 1 / step : k;
    for (const auto& task : tasks.Texts()) {
        Font font = task.font;
        float room = 0;  // that larger letters would need
        if (wholeLetters) {
            // With k 1.5, a world scale of 2 and a height of 10 the size is 30, which a zoom of
            // 0.5 brings to 15, the same as 1.5 times 10. The small addition keeps 29.999 from
            // being cut to 29.
            font.SetSize(int(k * step * float(font.GetLetters().Height()) + 0.01f), false);
            // Letters of a whole size rarely have exactly the scaled width. If 60 is expected and
            // the letters take 56, room is 4: a text at the left starts 2 further right, one at
            // the right ends 2 further left. Centred text already shares the difference.
            room = k * task.font.PlainWidth(task.text) - zoom * font.PlainWidth(task.text);
            if (task.anchor & ANCHOR_CENTER) room = 0;
            if (task.anchor & ANCHOR_RIGHT) room = -room;
        }
        SetFont(font);
        SetColor(task.color);
        text->hangs = task.hangs;
        text->whole = task.whole;
        text->wholeBegins |= task.wholeBegins;
        // The horizontal limits of the text are in pixels of the picture. They are cut to the
        // visible source before k maps them to the target.
        float left = std::max(task.left, from.x), right = std::min(task.right, from.x + from.w);
        ClipRect(to.x + k * (left - from.x), to.y, k * (right - left), to.h, true);
        PushMatrix(Matrix::Scale(zoom, zoom, 0, 0));
        // The text is drawn at 0, 0 of these local coordinates, so the zoom changes the size of
        // the letters but not their place.
        BeginLocalCoordination(to.x + k * (task.x - from.x) + room / 2,
                               to.y + k * (task.y - from.y));
        DrawPlain(task.text, 0, 0, task.anchor, task.edge, task.edgeColor);
        EndLocalCoordination();
        PopMatrix();
        PopClip();
    }
    text->whole.clear();
    PopFont();
    SetColor(color);
    for (const auto& task : tasks.Balloons())
        task.balloon.DrawScaled(*this, to.x + k * (task.x - from.x), to.y + k * (task.y - from.y),
                                k, task.x, task.y);
    PopClip();
    for (const auto& regist : tasks.Touches()) regist(to.x - from.x, to.y - from.y);
}

// Draws a picture that consists of parts of itself or of other pictures.
void Graphics::DrawPieces(Image& image, const Bitmap& bitmap) {
    const auto& [anchor, to, from, asked] = bitmap;
    // Needs a picture that has pieces; DrawPart checks this before it calls.
    const ImagePieces& pieces = *image.GetPieces();
    float kx = to.w / from.w, ky = to.h / from.h;
    // Without this reset DrawBitmap would flip each piece again in its own place. The old mode
    // returns at the end.
    int flip = std::exchange(state_->flipMode, FLIP_NONE);
    if (flip) {  // mirrors all parts together
        float px = to.x - anchor.x + to.w / 2, py = to.y - anchor.y + to.h / 2;
        PushMatrix(flip >= FLIP_ROTATE_LEFT ? Matrix::Rotate(-90, px, py)
                                            : Matrix::Scale(flip & FLIP_HORIZONTAL ? -1 : 1,
                                                            flip & FLIP_VERTICAL ? -1 : 1, px, py));
    }
    // The search gets the area from before the image clip, and the cutting below uses `from`.
    // Pieces that lie wholly in the cut part are skipped there.
    for (const auto& block : pieces.Find(asked.x, asked.y, asked.w, asked.h))
        for (const auto& piece : block.pieces) {
            // The part of the block inside the requested area
            float x = from.x - block.x, y = from.y - block.y;
            // All four edges are relative to the block. For a block at 64 and a source from 70 to
            // 90 the range is 6 to 26. A piece from 0 to 16 with srcX 32 leaves 6 to 16 and reads
            // its source from 38.
            float left = std::max(x, float(piece.x)), top = std::max(y, float(piece.y));
            float right = std::min(x + from.w, float(piece.x + piece.w));
            float bottom = std::min(y + from.h, float(piece.y + piece.h));
            if (right <= left || bottom <= top) continue;
            Image* source = pieces.Source(piece.picture);
            // A piece without a source picture takes its pixels from this picture's own texture.
            // DrawBitmap does not look at pieces, so this cannot lead back here.
            if (!source) source = &image;
            // Blocks use the pixels of the picture. The size at which it is drawn as a whole does
            // not matter.
            float ux = source->width_ ? float(source->StandardWidth()) / float(source->width_) : 1;
            // DrawBitmap multiplies by pixels per standard unit, and this factor cancels that. 100
            // pixels with a standard height of 50 give 0.5 here and 2 there. A picture without
            // height gets 1 to avoid dividing by zero.
            float uy =
                source->height_ ? float(source->StandardHeight()) / float(source->height_) : 1;
            // Every piece keeps the anchor of the whole picture, so the matrices turn all of them
            // around the same point.
            DrawBitmap(*source, {anchor,
                                 {to.x + kx * (left - x), to.y + ky * (top - y),
                                  kx * (right - left), ky * (bottom - top)},
                                 {ux * (float(piece.srcX) + left - float(piece.x)),
                                  uy * (float(piece.srcY) + top - float(piece.y)),
                                  ux * (right - left), uy * (bottom - top)}});
        }
    if (flip) PopMatrix();
    state_->flipMode = flip;
}

void Graphics::DrawImageRepeat(const Ref<Image>& image, float x, float y, int sx, int sy, int w,
                               int h) {
    if (!image) return ReportOnce("[drawImage] image=null");
    image->CheckUse();
    int width = image->GetWidth(), height = image->GetHeight();
    // An empty picture would make wrap divide by zero.
    if (width < 1 || height < 1) return;
    // All numbers are its own pixels, also if the whole picture is drawn in another size.
    float kx = float(image->StandardWidth()) / float(width);
    float ky = float(image->StandardHeight()) / float(height);
    // The remainder of a negative number is negative in C++, so the size is added: -3 in a width
    // of 10 becomes 7.
    auto wrap = [](int value, int size) { return (value % size + size) % size; };
    for (int row = 0; row < h;) {
        int v = wrap(sy + row, height), rows = std::min(height - v, h - row);
        for (int column = 0; column < w;) {
            // Each strip ends at the edge of the picture or of the area. With sx -10, a width of
            // 32 and w 50 the strips are 10, 32 and 8 wide. A strip has at least one column, so
            // the loop advances.
            int u = wrap(sx + column, width), columns = std::min(width - u, w - column);
            DrawPart(*image,
                     {{x, y},
                      {x + float(column), y + float(row), float(columns), float(rows)},
                      {kx * float(u), ky * float(v), kx * float(columns), ky * float(rows)}});
            column += columns;
        }
        row += rows;
    }
}

void Graphics::DrawPolygons(const Ref<Image>& image, std::span<const Corner> corners,
                            std::span<const int> indices, std::span<const int32_t> colors,
                            std::optional<std::pair<float, float>> pivot) {
    auto sample = Profiler::BeginSample("DrawPolygons");
    if (corners.empty()) return;
    if (image) image->CheckUse();
    // A picture without a texture draws nothing, and the dereference below relies on this.
    if (image && !image->region_) return;
    State& s = *state_;
    if (image) {
        image->lastUse_ = Renderer::Get().frame;
        if (s.keepsPictures) s.mesh->quads.Hold(image->region_);
    }
    const TextureRegion& region = image ? *image->region_ : Renderer::Get().pages.White();
    // Pictures and plain shapes have different passes. With colours for the corners the pass is
    // white, so that the current colour enters only through s.Tint below.
    auto passes = image            ? s.ImagePasses()
                  : colors.empty() ? s.ShapePasses(s.color)
                                   : s.ShapePasses(WHITE, false);  // each corner has its own tint
    int queue = image ? image->RenderQueue : 0;
    Point anchor{corners[0].x, corners[0].y};  // matrices work around the upper left corner
    for (const Corner& c : corners) anchor = {std::min(anchor.x, c.x), std::min(anchor.y, c.y)};
    if (pivot) anchor = {pivot->first, pivot->second};
    // Indices are checked only against the corners, so there must be at least as many colours.
    // Surplus colours are ignored.
    if (!colors.empty() && colors.size() < corners.size())
        throw std::invalid_argument(
            fmt::format("{} colors of {} corners", colors.size(), corners.size()));
    // One or two indices left over at the end are ignored.
    for (size_t i = 0; i + 2 < indices.size(); i += 3) {
        Point mapped[4], uv[4];
        int32_t tints[4] = {};
        for (size_t k = 0; k < 4; k++) {
            // AddPolygon takes four corners, so the third one is used twice. A negative index
            // turns into a huge number and fails the check below.
            size_t index = size_t(indices[i + std::min(k, size_t(2))]);
            // Triangles before the bad one have already been added. The render queue is still
            // unchanged at this point, so the exception leaves it right.
            if (index >= corners.size())
                throw std::out_of_range(fmt::format("corner {} of {}", index, corners.size()));
            const Corner& corner = corners[index];
            mapped[k] = s.Map(anchor, {corner.x, corner.y});
            uv[k] = image ? Point{corner.u, corner.v} : Point{1, 1};
            if (colors.empty()) continue;
            // Without a picture the current state tints each colour here; with one, the colours
            // are passed on as given.
            tints[k] = image ? colors[index] : ColorToArgb(s.Tint(ArgbToColor(colors[index])));
        }
        s.renderQueue += queue;
        s.AddPolygon(mapped, region, uv, passes, colors.empty() ? nullptr : tints);
        s.renderQueue -= queue;
    }
}

void Graphics::DrawImageArc(const Ref<Image>& image, float x, float y, float startAngle,
                            float arcAngle) {
    if (!image) return ReportOnce("[drawImage] image=null");
    image->CheckUse();
    DrawImageArc(image, x, y, 0, 0, image->GetWidth(), image->GetHeight(), startAngle, arcAngle);
}

void Graphics::DrawImageArc(const Ref<Image>& image, float x, float y, int sx, int sy, int w, int h,
                            float startAngle, float arcAngle) {
    if (!image) return ReportOnce("[drawImage] image=null");
    image->CheckUse();
    if (!image->region_ || w < 1 || h < 1) return;
    // A negative arc becomes a positive one with the same ends: start 30 and arc -90 become -60
    // and 90.
    if (arcAngle < 0) startAngle += arcAngle, arcAngle = -arcAngle;
    arcAngle = std::min(arcAngle, 360.f);
    if (arcAngle < 0.1f) return;
    // The point where a ray from the centre meets the edge, relative to the centre
    float halfW = float(w) / 2, halfH = float(h) / 2;
    auto onEdge = [&](float angle) {
        float c = FastMath::Cos(angle), s = -FastMath::Sin(angle);
        // The nearer of the vertical and the horizontal edge limits the ray. For half sizes 40 and
        // 30, angle 0 meets the edge at 40, 0 and angle 90 at 0, -30, since y grows downwards. The
        // lower bound avoids dividing by zero on the axes.
        float k =
            std::min(halfW / std::max(std::abs(c), 1e-6f), halfH / std::max(std::abs(s), 1e-6f));
        return Point{c * k, s * k};
    };
    State& s = *state_;
    image->lastUse_ = Renderer::Get().frame;
    if (s.keepsPictures) s.mesh->quads.Hold(image->region_);
    float corner = FastMath::Atan(halfH / halfW);  // angle of the upper right corner
    float from = startAngle, end = startAngle + arcAngle;
    while (from < end) {
        float to = end;
        // Looks for the next corner of the rectangle after `from`, also for negative angles and
        // past 360. Each slice thus ends on one straight edge: in a square, 0 to 90 is cut at 45.
        // The 0.01 keeps rounding from finding the corner just reached again.
        for (float turn = 360 * std::floor(from / 360); turn <= from + 360; turn += 360)
            for (float angle : {corner, 180 - corner, 180 + corner, 360 - corner})
                if (turn + angle > from + 0.01f) to = std::min(to, turn + angle);
        Point around[4] = {{0, 0}, onEdge(from), onEdge(to), onEdge(to)}, corners[4], uv[4];
        for (int i = 0; i < 4; i++) {
            // The source and the target use the same offset from their centres, so the picture is
            // cut but not scaled.
            uv[i] = {float(sx) + halfW + around[i].x, float(sy) + halfH + around[i].y};
            corners[i] = s.Map({x, y}, {x + halfW + around[i].x, y + halfH + around[i].y});
        }
        s.renderQueue += image->RenderQueue;
        s.AddPolygon(corners, *image->region_, uv, s.ImagePasses());
        s.renderQueue -= image->RenderQueue;
        from = to;
    }
}

}  // namespace morvo
