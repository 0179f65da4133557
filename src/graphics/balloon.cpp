#include "graphics/balloon.h"

#include <algorithm>

#include "graphics/graphics.h"
#include "graphics/seb.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace morvo {

Ref<Seb> Balloon::defaultSeb;

void Balloon::SetText(std::string_view text) { text_ = Language::LT(text); }

void Balloon::SetSpace(int left, int right, int top, int bottom, BalloonRender render) {
    left_ = left, right_ = right, top_ = top, bottom_ = bottom;
    render_ = std::move(render);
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

void Balloon::DrawScaled(Graphics& g, float x, float y, float scale, float fromX,
                         float fromY) const {
    auto place = [&](const auto& area) {
        return RectangleF{
            x + (float(area.left) - fromX) * scale, y + (float(area.top) - fromY) * scale,
            x + (float(area.right) - fromX) * scale, y + (float(area.bottom) - fromY) * scale};
    };
    g.PushClip();
    if (clips_) {
        RectangleF clip = place(clip_);
        g.ClipRect(clip.left, clip.top, clip.Width(), clip.Height(), false);
    }
    g.PushMatrix(Matrix::Scale(Scale * scale, Scale * scale, 0, 0));
    g.BeginLocalCoordination(x, y);
    Font font = g.GetFont();
    font.SetSize(FontSize, false);
    int textWidth = font.StringWidth2(text_);
    if (WidthMax > 0) {
        while (textWidth > WidthMax && font.Shrink()) textWidth = font.StringWidth2(text_);
        textWidth = std::min(textWidth, WidthMax);
    }
    g.PushFont(font);
    int drawn = font.GetLetters().Height();

    auto piece = [&](int frame) { return Seb ? Seb->GetBoundingRect(frame) : Rect(); };
    Rect corner = piece(0), right = piece(2), bottom = piece(6);
    int inner = std::max(0, (textWidth - 3) / 2 * 2);
    int width = corner.width + inner + right.width + left_ + right_;
    int height = corner.height + bottom.height + top_ + bottom_;
    auto left = float(-width / 2 - 1), top = float(-height - 2);

    bool hidden = false;
    float k = Scale * scale;
    RectangleF box{x + left * k, y + top * k, x + (left + float(width)) * k, y};
    for (const Rectangle& mask : masks_) {
        RectangleF m = place(mask);
        hidden |=
            m.left < box.right && box.left < m.right && m.top < box.bottom && box.top < m.bottom;
    }
    if (!hidden) {
        if (Seb) {
            Seb->DrawRect(g, left, top, width, height, 0);
            if (tail_) Seb->Draw(g, -5, -6, 9, -1);
        }
        float textTop = top + 4 + float(top_);
        float overhang = float(textWidth - inner) / 2;
        float textX = left + float(corner.width + left_) - overhang;
        // In the middle of the frame
        float textY = top + float(top_) + float((corner.height + bottom.height - drawn) / 2);
        auto write = [&](std::string_view text, float down, int32_t color) {
            float room = WidthMax > 0 ? float(textWidth) : -1;
            float high = WidthMax > 0 ? float(font.GetHeight()) : -1;
            TextLayout::Draw(g, text, textX, textY + down, room, high, color, 0, 17);
        };
        if (shadow_) {
            TextScope scope;
            scope->pictographs = false;
            write(TextLayout::RemoveColorTag(text_), 1, shadowColor_);
        }
        write(text_, 0, TextColor);
        if (render_) {
            float sideTop = top + float(corner.height) - 4;
            float sideBottom = top + float(height - bottom.height) + 5;
            float leftX = left + float(corner.width) - overhang;
            float rightX = left + float(width - right.width - right_) + overhang;
            render_(g, textTop, {leftX, sideTop, leftX + float(left_), sideBottom},
                    {rightX, sideTop, rightX + float(right_), sideBottom}, Frame);
        }
    }
    g.PopFont();
    g.EndLocalCoordination();
    g.PopMatrix();
    g.PopClip();
}

}  // namespace morvo
