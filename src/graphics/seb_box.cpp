/*
 * Fills areas with parts of a sprite: one part repeated, stretched or clamped, bars and columns of
 * three parts, and boxes of nine. The bar methods measure three consecutive frames or layers as
 * Piece values and hand them to DrawBar or DrawColumn, which place the middle and then the two
 * ends. The box methods tile the sides and the centre, then leave the top and bottom rows to the
 * bar methods. Tiles end in DrawRepeatLayer or DrawRectLayer, which cut the area into rectangles
 * for DrawPart. LocalPlace must come before the drawing in this chain, because it may set the
 * coordinates to 0.
 */
#include <algorithm>
#include <array>

#include "graphics/graphics.h"
#include "graphics/image.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"

namespace morvo {

namespace {

// Makes matrices turn the whole bar or box around its corner, instead of each part around its own
// position.
class LocalPlace {
  public:
    // Takes x and y by reference: once they are the origin of the local system they become 0 in
    // the caller, so whatever it draws afterwards is relative to the corner. The answer of
    // CheckLocalMatrix is kept, so that the destructor ends only what was begun here.
    LocalPlace(Graphics& g, float& x, float& y) : g_(g), active_(g.CheckLocalMatrix()) {
        if (active_) g.BeginLocalCoordination(x, y), x = y = 0;
    }
    ~LocalPlace() {
        if (active_) g_.EndLocalCoordination();
    }

  private:
    Graphics& g_;
    bool active_;
};

// One of the parts: a frame with all its layers, or one layer of a frame.
struct Piece {
    Seb& seb;
    // Layer −1 stands for the whole frame. DrawBar and DrawColumn tell frames from layers by it.
    int frame, layer;
    Rect rect;
    // 0 means that this axis is not stretched.
    int width = 0, height = 0;  // the height to which it is stretched

    static Piece OfFrame(Seb& seb, int frame) { return {seb, frame, -1, seb.GetBRect(frame)}; }
    static Piece OfLayer(Seb& seb, int frame, int layer) {
        return {seb, frame, layer, seb.GetBRect(frame, layer)};
    }
    int Right() const { return rect.x + rect.width; }
    int Bottom() const { return rect.y + rect.height; }
    // Unstretched parts take the normal way, which shows all layers of a frame. Stretched ones are
    // scaled from their own size.
    void Draw(Graphics& g, float x, float y) const {
        if (!this->width && !this->height) return seb.Draw(g, x, y, frame, layer);
        Stretch(g, x, y, rect.width, rect.height, Seb::WrapModes::Scale);
    }
    // A stretched axis ignores the size passed here and scales the part to its own width or
    // height; the other axis follows `along`. The passed size still decides whether anything is
    // drawn, so a middle part of length 0 disappears. Of a whole frame, only layer 0 is used.
    void Stretch(Graphics& g, float x, float y, int length, int depth, Seb::WrapModes along) const {
        if (length && depth)
            seb.DrawRectLayer(g, x, y, float(width ? width : length),
                              float(height ? height : depth), frame, std::max(layer, 0),
                              width ? Seb::WrapModes::Scale : along,
                              height ? Seb::WrapModes::Scale : along);
    }
    // −1 asks for the part's own size and 0 draws nothing. Callers must not pass a negative
    // remainder, because −1 would show a full tile instead of none.
    void Tile(Graphics& g, float x, float y, int width, int height) const {
        if (this->width || this->height)
            return Stretch(g, x, y, width, height, Seb::WrapModes::Repeat);
        if (width && height && width >= -1 && height >= -1)
            seb.DrawRepeatLayer(g, x, y, width, height, frame, std::max(layer, 0));
    }
};

// Draws a part of a picture, or a plain colour, in an area.
void DrawPart(Graphics& g, const Ref<Image>& image, const Sprite& s, float x, float y, float w,
              float h, int u, int v, int uw, int vh) {
    if (w <= 0 || h <= 0) return;
    // Outlines, lines and hidden shapes match neither branch and are not drawn. A plain colour is
    // made opaque.
    if (s.texId >= 0)
        g.DrawScaledImage(image, x, y, w, h, u, v, uw, vh);
    else if (s.texId == Seb::TEXID_FRECT)
        g.FillRect(x, y, w, h, s.color | int32_t(0xFF000000));
}

// Left end, middle and right end of a bar or a column, from consecutive frames or layers.
using Bar = std::array<Piece, 3>;

Bar BarOfFrames(Seb& seb, int head) {
    return {Piece::OfFrame(seb, head), Piece::OfFrame(seb, head + 1),
            Piece::OfFrame(seb, head + 2)};
}
Bar BarOfLayers(Seb& seb, int frame, int head) {
    return {Piece::OfLayer(seb, frame, head), Piece::OfLayer(seb, frame, head + 1),
            Piece::OfLayer(seb, frame, head + 2)};
}
// Stretched to this height; −1 means the height of the middle part.
Bar WithHeight(Bar bar, int height) {
    // −1 reads the rect of the middle part, which this loop leaves alone. If the result is 0, the
    // parts stay unstretched.
    for (Piece& piece : bar) piece.height = height == -1 ? bar[1].rect.height : height;
    return bar;
}
Bar WithWidth(Bar bar, int width) {
    for (Piece& piece : bar) piece.width = width == -1 ? bar[1].rect.width : width;
    return bar;
}

// A head that starts left of its drawing point marks an outside border; otherwise `width` is the
// whole length including both ends. The middle is drawn first, so that the ends cover it where
// they overlap.
void DrawBar(Graphics& g, float x, float y, int width, const Bar& bar) {
    const auto& [head, middle, tail] = bar;
    bool layers = head.layer >= 0, outside = head.rect.x < 0;
    // Layers have their own positions in the sprite.
    auto own = [&](int offset) { return float(layers ? offset : 0); };
    float left = x, right = x + float(width);
    int length = width;
    if (outside) {
        // For layers, the tail's left edge goes to x + width and the middle gets the full width.
        // Frames keep their offsets, so the middle fills the gap between the ends: with a head at
        // −8 that is 10 wide, a tail at −2 and width 100, it starts at 2 and is 96 long, up to the
        // tail at 98.
        if (layers)
            right -= float(tail.rect.x);
        else
            length = tail.rect.x + width - head.Right();
        middle.Tile(g, x + float(head.Right()), y - own(middle.rect.y), std::max(length, 0), -1);
    } else {
        // The ends are not squeezed. Width 100 with ends of 10 and 12 leaves 78 for the middle and
        // puts the tail at 88; width 15 is raised to 22, which leaves no middle.
        width = std::max(width, head.rect.width + tail.rect.width);
        length = width - head.rect.width - tail.rect.width;
        left -= own(head.rect.x);
        right = x + float(width - tail.rect.width) - own(tail.rect.x);
        middle.Tile(g, x + float(head.rect.width) - own(middle.rect.x), y - own(middle.rect.y),
                    length, -1);
    }
    head.Draw(g, left, y - own(head.rect.y));
    tail.Draw(g, right, y - own(tail.rect.y));
}

// The same as DrawBar along y: here the y of the head decides whether the border is outside.
void DrawColumn(Graphics& g, float x, float y, int height, const Bar& bar) {
    const auto& [head, middle, tail] = bar;
    bool layers = head.layer >= 0, outside = head.rect.y < 0;
    auto own = [&](int offset) { return float(layers ? offset : 0); };
    float bottom = y + float(height);
    if (outside) {
        int length = layers ? height : tail.rect.y + height - head.Bottom();
        if (layers) bottom -= float(tail.rect.y);
        // In a short column the gap between the ends can be negative. Without the limit of 0, a
        // gap of −1 would ask Tile for the part's own height.
        middle.Tile(g, x - own(middle.rect.x), y + float(head.Bottom()), -1, std::max(length, 0));
    } else {
        height = std::max(height, head.rect.height + tail.rect.height);
        bottom = y + float(height - tail.rect.height) - own(tail.rect.y);
        middle.Tile(g, x, y + float(head.rect.height) - own(middle.rect.y), -1,
                    height - head.rect.height - tail.rect.height);
    }
    // With an outside border, layers lose their own x and line up at x, while the head keeps the
    // negative y that puts it above the corner. Otherwise it is the other way round.
    head.Draw(g, x - (outside ? own(head.rect.x) : 0), y - (outside ? 0 : own(head.rect.y)));
    tail.Draw(g, x - (outside ? own(tail.rect.x) : 0), bottom);
}

}  // namespace

// Only layer 0 of the frame is repeated.
void Seb::DrawRepeat(Graphics& g, float x, float y, int width, int height, int frame) {
    DrawRepeatLayer(g, x, y, width, height, frame, 0);
}

// Tiles keep their natural size, and the last column and row are cut, not scaled. A part 32 wide
// in a width of 80 gives tiles at 0, 32 and 64, the last one 16 wide.
void Seb::DrawRepeatLayer(Graphics& g, float x, float y, int width, int height, int frame,
                          int layer) {
    auto s = GetSprite(Wrap(frame), layer);
    // With a size of 0 the loops below would never advance.
    if (!s || s->w < 1 || s->h < 1) return;
    if (width == -1) width = s->w;
    if (height == -1) height = s->h;
    LocalPlace place(g, x, y);
    Ref<Image> image = s->texId >= 0 && manager_ ? manager_->GetImage(s->texId) : nullptr;
    for (int row = 0; row < height; row += s->h)
        for (int column = 0; column < width; column += s->w) {
            int w = std::min(s->w, width - column), h = std::min(s->h, height - row);
            DrawPart(g, image, *s, x + float(column + s->transX), y + float(row + s->transY), w, h,
                     s->u, s->v, w, h);
        }
}

void Seb::DrawRatio(Graphics& g, float x, float y, float widthRatio, float heightRatio, int frame) {
    for (int layer = 0; layer < GetLayersNum(); layer++)
        DrawRatioLayer(g, x, y, widthRatio, heightRatio, frame, layer);
}
// Ratios are percentages, and the part is repeated, not scaled: 40 wide at 150 gives 60, a full
// tile and one cut to 20. Fractions are dropped, so 10 wide at 5 draws nothing.
void Seb::DrawRatioLayer(Graphics& g, float x, float y, float widthRatio, float heightRatio,
                         int frame, int layer) {
    auto s = GetSprite(Wrap(frame), layer);
    if (s && widthRatio > 0 && heightRatio > 0)
        DrawRepeatLayer(g, x, y, int(float(s->w) * widthRatio / 100),
                        int(float(s->h) * heightRatio / 100), frame, layer);
}

void Seb::DrawRect(Graphics& g, float x, float y, float width, float height, int frame,
                   WrapModes horizontal, WrapModes vertical) {
    DrawRectLayer(g, x, y, width, height, frame, 0, horizontal, vertical);
}

void Seb::DrawRectLayer(Graphics& g, float x, float y, float width, float height, int frame,
                        int layer, WrapModes horizontal, WrapModes vertical) {
    auto s = GetSprite(Wrap(frame), layer);
    if (!s || s->w < 1 || s->h < 1) return;
    // Cuts an area along one axis. Each cut has the matching range of the part
    struct Cut {
        float at, size;
        // Counted in pixels of the part, while `at` and `size` belong to the drawn area.
        int from, length;
    };
    auto cuts = [](float size, int piece, WrapModes mode) {
        // The percentage is converted first. A negative value is left alone, so that −1 still
        // means the part's own size in the next line.
        if (mode == WrapModes::Ratio && size >= 0) size = float(piece) * size / 100;
        if (size == -1) size = float(piece);
        std::vector<Cut> result;
        float shown = std::min(size, float(piece));
        if (mode == WrapModes::Repeat)
            for (float at = 0; at < size; at += float(piece)) {
                // The small addition keeps a width such as 15.9999 from losing its last pixel when
                // it is truncated.
                float part = std::min(size - at, float(piece));
                result.push_back({at, part, 0, int(part + 0.001f)});
            }
        else if (mode == WrapModes::Clamp) {
            result.push_back({0, shown, 0, int(shown + 0.001f)});
            // The last pixel fills the rest: a part of 40 in a size of 100 is shown unscaled, then
            // its pixel 39 is stretched over 60.
            if (size > shown) result.push_back({shown, size - shown, piece - 1, 1});
        } else {
            // Scale always uses the whole part. Magnify and Ratio only enlarge: a part of 40 is
            // stretched to a size of 60, but at 25 just its first 25 pixels appear, unscaled.
            result.push_back({0, size, 0, mode == WrapModes::Scale ? piece : int(shown + 0.001f)});
        }
        return result;
    };
    LocalPlace place(g, x, y);
    Ref<Image> image = s->texId >= 0 && manager_ ? manager_->GetImage(s->texId) : nullptr;
    // The axes are independent and may have different modes, so the columns are cut once and
    // combined with each row.
    auto columns = cuts(width, s->w, horizontal);
    for (const Cut& row : cuts(height, s->h, vertical))
        for (const Cut& column : columns)
            DrawPart(g, image, *s, x + column.at + float(s->transX), y + row.at + float(s->transY),
                     column.size, row.size, s->u + column.from, s->v + row.from, column.length,
                     row.length);
}

// Here and in the methods below, `place` must exist before x and y are passed on. Its destructor
// ends the local coordination after the last part, even if Wrap throws.
void Seb::DrawHorizontal(Graphics& g, float x, float y, int width, int head) {
    LocalPlace place(g, x, y);
    DrawBar(g, x, y, width, BarOfFrames(*this, head));
}
void Seb::DrawHorizontalLayer(Graphics& g, float x, float y, int width, int frame, int headLayer) {
    LocalPlace place(g, x, y);
    DrawBar(g, x, y, width, BarOfLayers(*this, frame, headLayer));
}
void Seb::DrawVertical(Graphics& g, float x, float y, int height, int head) {
    LocalPlace place(g, x, y);
    DrawColumn(g, x, y, height, BarOfFrames(*this, head));
}
void Seb::DrawVerticalLayer(Graphics& g, float x, float y, int height, int frame, int headLayer) {
    LocalPlace place(g, x, y);
    DrawColumn(g, x, y, height, BarOfLayers(*this, frame, headLayer));
}

// Unless the resulting height is 0, the ends are scaled, too, so only layer 0 of each frame
// appears.
void Seb::DrawHorizontalRect(Graphics& g, float x, float y, int width, int height, int head) {
    LocalPlace place(g, x, y);
    DrawBar(g, x, y, width, WithHeight(BarOfFrames(*this, head), height));
}
void Seb::DrawHorizontalRectLayer(Graphics& g, float x, float y, int width, int height, int frame,
                                  int headLayer) {
    LocalPlace place(g, x, y);
    DrawBar(g, x, y, width, WithHeight(BarOfLayers(*this, frame, headLayer), height));
}
void Seb::DrawVerticalRect(Graphics& g, float x, float y, int width, int height, int head) {
    LocalPlace place(g, x, y);
    DrawColumn(g, x, y, height, WithWidth(BarOfFrames(*this, head), width));
}
void Seb::DrawVerticalRectLayer(Graphics& g, float x, float y, int width, int height, int frame,
                                int headLayer) {
    LocalPlace place(g, x, y);
    DrawColumn(g, x, y, height, WithWidth(BarOfLayers(*this, frame, headLayer), width));
}

// The nine frames are rows of three from `head`: 0 to 2 are the top row, 3 to 5 the left side,
// centre and right side, 6 to 8 the bottom row.
void Seb::DrawRect(Graphics& g, float x, float y, int width, int height, int head) {
    LocalPlace place(g, x, y);
    auto piece = [&](int i) { return Piece::OfFrame(*this, head + i); };
    Piece corner = piece(0), right = piece(2), bottom = piece(6);
    if (corner.rect.x < 0) {
        // The gap between the top and bottom rows. A corner at −8 that is 10 high, a bottom row at
        // −2 and height 50 give 46, from 2 to 48.
        int sides = bottom.rect.y - corner.Bottom() + height;
        if (sides > 0) {
            piece(3).Tile(g, x, y + float(corner.Bottom()), -1, sides);
            piece(4).Tile(g, x, y, width, height);
            piece(5).Tile(g, x + float(width), y + float(right.Bottom()), -1, sides);
        }
        // The rows come last and cover the sides where they overlap. Frames bring their own y, so
        // the top row needs no correction.
        DrawHorizontal(g, x, y, width, head);
        DrawHorizontal(g, x, y + float(height), width, head + 6);
        return;
    }
    width = std::max(width, corner.rect.width + right.rect.width);
    height = std::max(height, corner.rect.height + bottom.rect.height);
    // Neither inner size can be negative after the minimum above, so Tile does not mistake a
    // remainder for −1.
    int innerW = width - corner.rect.width - right.rect.width;
    int innerH = height - corner.rect.height - bottom.rect.height;
    if (innerW > 0 && innerH > 0) {
        piece(3).Tile(g, x, y + float(corner.rect.height), -1, innerH);
        piece(4).Tile(g, x + float(corner.rect.width), y + float(corner.rect.height), innerW,
                      innerH);
        piece(5).Tile(g, x + float(width - right.rect.width), y + float(right.rect.height), -1,
                      innerH);
    }
    DrawHorizontal(g, x, y, width, head);
    DrawHorizontal(g, x, y + float(height - bottom.rect.height), width, head + 6);
}

void Seb::DrawRectLayer(Graphics& g, float x, float y, int width, int height, int frame,
                        int headLayer) {
    LocalPlace place(g, x, y);
    auto piece = [&](int i) { return Piece::OfLayer(*this, frame, headLayer + i); };
    Piece corner = piece(0), right = piece(2), rightSide = piece(5), bottom = piece(6);
    if (corner.rect.x < 0) {
        if (height > 0) {
            piece(3).Tile(g, x, y + float(corner.Bottom()), -1, height);
            piece(4).Tile(g, x, y, width, height);
            // Subtracts the x of the upper right corner, as DrawBar does for that corner, so both
            // line up if the two layers have the same x.
            rightSide.Tile(g, x + float(width - right.rect.x), y + float(right.Bottom()), -1,
                           height);
        }
        // DrawBar removes the own y of layers, so the top row is moved here: with a corner at −8
        // it starts 8 above y.
        DrawHorizontalLayer(g, x, y + float(corner.rect.y), width, frame, headLayer);
        DrawHorizontalLayer(g, x, y + float(height), width, frame, headLayer + 6);
        return;
    }
    width = std::max(width, corner.rect.width + right.rect.width);
    height = std::max(height, corner.rect.height + bottom.rect.height);
    int innerW = width - corner.rect.width - right.rect.width;
    int innerH = height - corner.rect.height - bottom.rect.height;
    if (innerW > 0 && innerH > 0) {
        // Here the parts fill the box. Their positions in the sprite do not matter.
        auto tile = [&](const Piece& part, int left, int top, int w) {
            // Tile adds the part's own position again, so it is subtracted first. For left 10 and
            // a layer at 20, x − 10 is passed and the part appears at x + 10.
            part.Tile(g, x + float(left - part.rect.x), y + float(top - part.rect.y), w, innerH);
        };
        tile(piece(3), 0, corner.rect.height, -1);
        tile(piece(4), corner.rect.width, corner.rect.height, innerW);
        tile(rightSide, width - right.rect.width, right.rect.height, -1);
    }
    // Gets the enlarged width, so that the rows end where the right side does.
    DrawHorizontalLayer(g, x, y, width, frame, headLayer);
    DrawHorizontalLayer(g, x, y + float(height - bottom.rect.height), width, frame, headLayer + 6);
}

}  // namespace morvo
