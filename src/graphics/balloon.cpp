/*
 * Lays out one line of text in a frame above a point and paints it. Draw hands the balloon to the
 * Graphics unless that is the GUI. For the GUI, DrawScaled measures the text, derives the frame
 * from it, asks Visible how much may show, and then paints frame, shadow, text and side drawings
 * in this order. The layout is relative to the point, in the balloon's own units, while masks and
 * clips use the caller's coordinates and are converted first.
 */
#include "graphics/balloon.h"

#include <algorithm>

#include "graphics/graphics.h"
#include "graphics/seb.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace morvo {

// Copied into a balloon when it is constructed, so setting it later does not change existing
// balloons. Without a sprite the text is drawn with no frame.
Ref<Seb> Balloon::defaultSeb;

void Balloon::SetText(std::string_view text) { text_ = Language::LT(text); }

void Balloon::SetSpace(int left, int right, int top, int bottom, BalloonRender render) {
    left_ = left, right_ = right, top_ = top, bottom_ = bottom;
    render_ = std::move(render);
}

void Balloon::SetSpace(const Ref<morvo::Seb>& left, int leftFrame, const Ref<morvo::Seb>& right,
                       int rightFrame, int top, int bottom, BalloonRender render) {
    auto room = [](const auto& seb, int frame) {
        return seb ? seb->GetBoundingRect(frame).width + 1 : 0;
    };
    // Captures by value, because the function is kept in render_ and runs after the arguments are
    // gone.
    auto drawBeside = [=](Graphics& g, float y, const RectangleF& leftArea,
                          const RectangleF& rightArea, int frame) {
        auto draw = [&](const auto& seb, int shown, float x) {
            if (!seb) return;
            Rect size = seb->GetBoundingRect(shown);  // centred in the line
            // Negative if the sprite is higher than the line: 9 and 15 give -3, so it sticks out
            // by 3 at the top and at the bottom.
            int down = (g.GetFont().GetHeight() - size.height) / 2;
            seb->Draw(g, x - float(size.x), y + float(down - size.y), shown, -1);
        };
        draw(left, leftFrame, leftArea.left);
        // The extra pixel from room() lies between sprite and text on both sides, hence the + 1
        // here and none on the left.
        draw(right, rightFrame, rightArea.left + 1);
        if (render) render(g, y, leftArea, rightArea, frame);
    };
    SetSpace(room(left, leftFrame), room(right, rightFrame), top, bottom, drawBeside);
}

void Balloon::AddMask(int x, int y, int width, int height) {
    masks_.push_back({x, y, x + width, y + height});
}
void Balloon::SetClip(float x, float y, float width, float height) {
    clip_ = {x, y, x + width, y + height};
    clips_ = true;
}

void Balloon::Draw(Graphics& g, float x, float y) {
    if (!g.IsGUI()) return g.KeepBalloon(*this, x, y);
    DrawScaled(g, x, y, 1, x, y);
    Frame++;
}

void Balloon::DrawRepeat(Graphics& g, float x, float y, int width, int height,
                         const Ref<morvo::Seb>& seb, int frame) {
    auto sprite = seb ? seb->GetSprite(frame, 0) : std::nullopt;
    if (!sprite) return;
    // Takes back the sprite's own shift, so that the copies start exactly at (x, y).
    seb->DrawRepeat(g, x - float(sprite->transX), y - float(sprite->transY), width, height, frame);
}

// The visible part of a balloon over `box`. Areas that must stay visible can cut off one side of
// it. If they would cut off more, the balloon is not drawn.
std::optional<RectangleF> Balloon::Visible(
    RectangleF box, float margin, const std::function<RectangleF(const RectangleF&)>& place) const {
    RectangleF seen{box.left - margin, box.top - margin, box.right + margin, box.bottom + margin};
    auto cut = [](RectangleF& area, const RectangleF& to) {
        area = {std::max(area.left, to.left), std::max(area.top, to.top),
                std::min(area.right, to.right), std::min(area.bottom, to.bottom)};
    };
    if (clips_) cut(seen, place(clip_));
    // From here on `box` is the part of the balloon that is still showing, and the masks are
    // compared with that.
    cut(box, seen);
    for (const Rectangle& area : masks_) {
        RectangleF m =
            place({float(area.left), float(area.top), float(area.right), float(area.bottom)});
        // The names tell where the mask lies as seen from the box. Edges that merely touch count
        // as an overlap.
        bool above = box.top > m.bottom, below = box.bottom < m.top;
        bool before = box.left > m.right, behind = box.right < m.left;
        // The area overlaps the box and can cut off one side of it.
        if (!above && !below && !before && !behind) {
            bool left = m.left <= box.left, right = m.right >= box.right;
            bool top = m.top <= box.top, bottom = m.bottom >= box.bottom;
            // A mask cuts off one side if it reaches past exactly three edges. For a box from 0 to
            // 100 across and 0 to 20 down, a mask from -10 to 110 and -10 to 5 covers all edges
            // but the bottom one, so seen.top becomes 5. With four edges nothing is left, and with
            // fewer than three the rest would not be a rectangle beside the mask.
            if (left + right + top + bottom != 3) return {};
            above = !bottom, below = !top, before = !right, behind = !left;
        }
        // A mask straight beside the box limits the margin too, so that side drawings do not run
        // into it. One that lies diagonally sets two flags and changes nothing.
        if (above + below + before + behind != 1) continue;
        if (above) seen.top = std::max(seen.top, m.bottom);
        if (below) seen.bottom = std::min(seen.bottom, m.top);
        if (before) seen.left = std::max(seen.left, m.right);
        if (behind) seen.right = std::min(seen.right, m.left);
        cut(box, seen);
    }
    return seen;
}

void Balloon::DrawScaled(Graphics& g, float x, float y, float scale, float fromX,
                         float fromY) const {
    Font font = g.GetFont();
    font.SetSize(FontSize, false);
    int textWidth = font.StringWidth2(text_);
    // Shrink returns false at 10 pixels or less. If the text is still too wide then, the width is
    // capped, so the frame keeps to the limit anyway.
    if (WidthMax > 0) {
        while (textWidth > WidthMax && font.Shrink()) textWidth = font.StringWidth2(text_);
        textWidth = std::min(textWidth, WidthMax);
    }
    int drawn = font.GetLetters().Height();

    auto piece = [&](int frame) { return Seb ? Seb->GetBoundingRect(frame) : Rect(); };
    Rect corner = piece(0), right = piece(2), bottom = piece(6);
    // The middle part is even and narrower than the text, which reaches into the corners by
    // `overhang` on both sides. A width of 40 gives 36 and an overhang of 2, 41 gives 38 and 1.5.
    int inner = std::max(0, (textWidth - 3) / 2 * 2);
    int width = corner.width + inner + right.width + left_ + right_;
    int height = corner.height + bottom.height + top_ + bottom_;
    auto left = float(-width / 2 - 1), top = float(-height - 2);

    constexpr float kAround = 200;  // beside the box, for things drawn beside the text
    float k = g.ZoomForLetters(Scale * scale);
    // With a tail the box reaches down to the point itself, otherwise it ends with the frame, 2
    // units higher.
    RectangleF box{x + left * k, y + top * k, x + (left + float(width)) * k,
                   y - (tail_ ? 0 : 2 * k)};
    auto place = [&](const RectangleF& area) {
        return RectangleF{x + (area.left - fromX) * scale, y + (area.top - fromY) * scale,
                          x + (area.right - fromX) * scale, y + (area.bottom - fromY) * scale};
    };
    // Passed by reference, because a copy would allocate memory.
    auto seen = Visible(box, kAround * k, std::ref(place));
    if (!seen) return;
    // The area is in the coordinates outside the balloon, so it has to be set before the matrix.
    // The calls at the end undo all this in reverse order.
    g.ClipRect(seen->left, seen->top, seen->Width(), seen->Height(), true);
    g.PushMatrix(Matrix::Scale(k, k, 0, 0));
    g.BeginLocalCoordination(x, y);
    g.PushFont(font);
    if (Seb) {
        Seb->DrawRect(g, left, top, width, height, 0);
        if (tail_) Seb->Draw(g, -5, -6, 9, -1);
    }
    float textTop = top + 4 + float(top_);
    float overhang = float(textWidth - inner) / 2;
    float textX = left + float(corner.width + left_) - overhang;
    // Centred in the frame
    float textY = top + float(top_) + float((corner.height + bottom.height - drawn) / 2);
    auto write = [&](std::string_view text, float down, int32_t color) {
        if (WidthMax > 0)
            TextLayout::Draw(g, text, textX, textY + down, textWidth, font.GetHeight(), color, 0,
                             Graphics::ANCHOR_CENTER);
        else
            g.DrawString2(text, textX, textY + down, kTopLeft, color);
    };
    // The shadow is half a pixel of the game high, in whole pixels of the window. So it has the
    // same height wherever the balloon moves, and small windows have none.
    float pixels = std::round(k * g.GetScale() / 100);
    // 1 pixel gives 0 and no shadow, 2 give 1/2, 3 give 1/3. The maximum avoids a division by
    // zero.
    float shadow = std::floor(pixels / 2) / std::max(1.f, pixels);
    if (shadow_ && shadow > 0) {
        TextScope scope;
        scope->pictographs = false;
        // Without the colour tags the shadow has one colour throughout. It comes first, so the
        // text covers it.
        write(TextLayout::RemoveColorTag(text_), shadow, shadowColor_);
    }
    write(text_, 0, TextColor);
    if (render_) {
        float sideTop = top + float(corner.height) - 4;
        float sideBottom = top + float(height - bottom.height) + 5;
        // The left area ends where the text starts, and the right one starts where the text ends:
        // both edges include the overhang.
        float leftX = left + float(corner.width) - overhang;
        float rightX = left + float(width - right.width - right_) + overhang;
        render_(g, textTop, {leftX, sideTop, leftX + float(left_), sideBottom},
                {rightX, sideTop, rightX + float(right_), sideBottom}, Frame);
    }
    g.PopFont();
    g.EndLocalCoordination();
    g.PopMatrix();
    g.PopClip();
}

}  // namespace morvo
