/*
 * Draws sprites layer by layer at a scale and an anchor, and builds buttons, figures and speech
 * balloons from them. For each picture DrawSprite asks UpdateImageAnimation, which combines the
 * mark in the set's list with the frame of that set. This frame is the shared counter imageFrame
 * less the start kept in firstFrames, so UpdateImageAnimations has to run once for each step of
 * the animation.
 */
#include "game/view/sprite_drawing.h"

#include <algorithm>
#include <map>

#include "base/deref.h"
#include "game/common/resource_sets.h"
#include "game/view/game_view.h"
#include "game/view/image_animation.h"
#include "game/view/sprites.h"
#include "graphics/easing.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"
#include "graphics/text_layout.h"

namespace game {

namespace {

int imageFrame = 0;  // since the screen opened
constexpr int kStill = -1;
// Maps the id of a set to the value of imageFrame at which its animation began, or to kStill while
// it is stopped. A set without an entry counts from 0.
std::map<int, int> firstFrames;  // for sets that were loaded later or are stopped

// Overshoots and settles: the scale grows from 60 to 110 percent, falls to 95, rises to 106 and
// ends at 100. Each stage subtracts its own first frame, so the last one, with 7 steps from frame
// 11, is done at frame 18.
AnimationTransform PopOut(int f) {
    int scale = f <= 6    ? Graph::Easing(60, 110, 5, f - 2, 80)
                : f <= 8  ? Graph::Easing(110, 95, 2, f - 7, 80)
                : f <= 10 ? Graph::Easing(95, 106, 2, f - 9, 80)
                          : Graph::Easing(106, 100, 7, f - 11, 0);
    return {0, scale};
}

AnimationTransform SwingUpDown(int f) {
    // A cycle of nine frames: for f from 0 to 8, t is 4, 5, 5, 4, 3, 0, 1, 2, 3. The easing turns
    // t into an offset between 0 and 3 pixels.
    int k = (f + 4) % 9, t = k < 6 ? k : 11 - k;
    return {int(Easing::CubicInOut(0, 3, 5, t))};
}

Seb& GetSeb(const ResourceManager& res, int sebId) { return Deref(res.seb[sebId].get()); }

}  // namespace

// The list of a set marks animated pictures: ",a1" pops out, ",a2" swings.
std::optional<AnimationTransform> UpdateImageAnimation(const ResourceManager& set, int imgId) {
    const auto& lines = set.list[ResourceManager::RES_IMAGE];
    if (imgId < 0 || size_t(imgId) >= lines.size()) return {};
    const std::string& line = lines[imgId];
    size_t mark = line.find(",a");
    // Only the first ",a" of the line counts. Without a mark the frame is not looked up at all,
    // and a stopped set gives kStill, too; both end in an empty result, which callers draw
    // unchanged.
    int frame = mark == line.npos ? kStill : AppData::GetImageFrame(set);
    if (frame == kStill) return {};
    if (line.compare(mark, 3, ",a1") == 0) return PopOut(frame);
    if (line.compare(mark, 3, ",a2") == 0) return SwingUpDown(frame);
    return {};
}

void UpdateImageAnimations() { imageFrame++; }
void ResetImageAnimation() {
    imageFrame = 0;
    // The starts belong to the old count and must go with it: a start of 40 with a counter of 0
    // would give frame -40. Stopped sets stay stopped.
    std::erase_if(firstFrames, [](const auto& set) { return set.second != kStill; });
}

int AppData::GetImageFrame(const ResourceManager& set) {
    for (auto [id, first] : firstFrames)
        if (GetResourceManager(id) == &set) return first == kStill ? kStill : imageFrame - first;
    return imageFrame;
}
void AppData::AddImageAnimation(int resId) {
    auto set = firstFrames.find(resId);
    // Restarts only a set that RemoveImageAnimation has stopped. One that is running keeps its
    // start and does not jump back to the first frame.
    if (set != firstFrames.end() && set->second == kStill) set->second = imageFrame;
}
void AppData::RemoveImageAnimation(int resId) {
    if (GetResourceManager(resId)) firstFrames[resId] = kStill;
}
void AppData::ReloadImageAnimation() {
    for (auto& [id, first] : firstFrames)
        if (first == kStill) first = imageFrame;
}

void DrawSprite(Graphics& g, ResourceManager& res, int sebId, float x, float y,
                const SpriteOption& o) {
    Seb& seb = GetSeb(res, sebId);
    // The lower limit of 1 avoids a division by zero for a sprite without frames. Larger frames
    // wrap around: frame 7 of 3 is frame 1.
    int frame = (o.frame < 0 ? seb.GetCurFrame() : o.frame) % std::max(seb.GetMaxFrame(), 1);
    int layers = seb.GetLayersNum();
    int first = o.layer < 0 ? 0 : std::min(o.layer, layers - 1);
    int last = o.layer < 0 ? layers - 1 : first;
    for (int layer = first; layer <= last; layer++) {
        auto s = seb.GetSprite(frame, layer);
        if (!s) continue;
        // Another picture replaces only the texture. Size, offset and source area still come from
        // the sprite, so the picture needs the same arrangement.
        int picture = o.picture >= 0 ? o.picture : s->texId;
        if (picture < 0) continue;
        AnimationTransform t = UpdateImageAnimation(res, picture).value_or(AnimationTransform{});
        if (o.scale == 100 && t.scale == 100) t.y = 0;  // at normal size pictures do not swing
        // Both scales are percentages, so their product is divided by 100 twice: 50 with 110 gives
        // 0.55.
        float scale = float(o.scale * t.scale) / 10000;
        float w = float(s->w) * scale, h = float(s->h) * scale;
        auto [left, top] = Graphics::GetAnchorPositionF(x, y, w, h, o.anchor);
        // A sprite that is already mirrored and is flipped again appears the normal way round. The
        // mode is set back after each layer, because the next one may differ.
        if (s->reverseU != o.flip) g.SetFlipMode(Graphics::FLIP_HORIZONTAL);
        g.DrawScaledImage(res.GetImage(picture), left + float(s->transX) * scale,
                          top + float(s->transY) * scale + float(t.y), w, h, s->u, s->v, s->w,
                          s->h);
        g.SetFlipMode(Graphics::FLIP_NONE);
    }
}

// The frame has to be 0 or more here; −1 does not stand for the current frame.
Rect GetSpriteRect(const ResourceManager& res, int sebId, int frame) {
    const Seb& seb = GetSeb(res, sebId);
    return seb.GetBoundingRect(frame % std::max(seb.GetMaxFrame(), 1));
}

void DrawTouchButton(Graphics& g, ResourceManager& res, int sebId, int x, int y,
                     const ButtonOption& b) {
    Seb& seb = GetSeb(res, sebId);
    int frame =
        (b.sprite.frame < 0 ? seb.GetCurFrame() : b.sprite.frame) % std::max(seb.GetMaxFrame(), 1);
    Rect r = seb.GetBoundingRect(frame);
    int w = r.width * b.sprite.scale / 100, h = r.height * b.sprite.scale / 100;
    auto [left, top] = Graphics::GetAnchorPosition(x, y, w, h, b.sprite.anchor);
    int offsetX = r.x * b.sprite.scale / 100, offsetY = r.y * b.sprite.scale / 100;

    // A button keeps no state of its own, so it finds its touch region again by kind, value and
    // first key. Without keys, kind and value decide alone, and two buttons that share them look
    // pressed together.
    int key = b.touch.keys.empty() ? -1 : b.touch.keys[0];
    bool pressed = GameView::GetInstance().CheckTouch([&](const TouchComponent& region) {
        return region.id == b.kind && region.value == b.value &&
               (key == -1 || (!region.option.keys.empty() && region.option.keys[0] == key));
    });
    SpriteOption sprite = b.sprite;
    sprite.frame = frame;
    // left and top already include the anchor; applying it again would move the sprite twice.
    sprite.anchor = kTopLeft;
    float atX = float(left), atY = float(top);
    if (pressed) {  // smaller, centred and lighter
        sprite.scale = sprite.scale * 9 / 10;
        // Scaling to nine tenths pulls the picture towards its drawing point. A tenth of the
        // distance to the centre is added to make up for it: a picture 40 wide without an offset
        // becomes 36 wide and moves right by 2.
        atX += float(offsetX + w / 2) / 10, atY += float(offsetY + h / 2) / 10;
    }
    if (b.inWorld) {
        Rect part = b.visible.width ? b.visible : Rect{0, 0, w, h};
        g.CoverTexts(left + offsetX + part.x, top + offsetY + part.y, part.width, part.height);
    }
    if (b.dark) g.PushBlendMode(Graphics::BLEND_LIGHT, 128, 128, 128, 255);
    DrawSprite(g, res, sebId, atX, atY, sprite);
    if (b.dark) g.PopBlendMode();
    if (pressed) {
        g.PushRenderMode(Graphics::OP_ADD, 96, 255);
        // The second, additive pass over the same place makes the pressed button lighter.
        DrawSprite(g, res, sebId, atX, atY, sprite);
        g.PopRenderMode();
    }
    // The area uses the size before the press, so it does not shrink under the finger. A button
    // with walks set is registered behind others even if inWorld is set as well.
    left += offsetX, top += offsetY;
    if (b.walks)
        GameView::AddTouchBehind(g, b.kind, left, top, w, h, b.value, b.touch);
    else if (b.inWorld)
        GameView::AddWorldButton(g, b.kind, {left, top, w, h}, b.value, b.touch);
    else
        GameView::AddTouch(g, b.kind, left, top, w, h, b.value, b.touch);
}

void DrawChara(Graphics& g, int x, int y, int sebId, int frame, int picture, int scale) {
    // Draws layer 0 alone, as the other picture would otherwise be put on every layer.
    DrawSprite(g, Sprites(AppData::RSRES_COM2), sebId, x, y,
               {.frame = frame, .layer = 0, .picture = picture, .scale = scale});
}

void DrawFukidashi(Graphics& g, int x, int y, int width, int height, int edge, bool flipEdge) {
    constexpr int kTail = 9;
    ResourceManager& com = Sprites();
    Seb& seb = GetSeb(com, RESCOM_SEB_BALLOON);
    auto piece = [&](int i) { return seb.GetSprite(i, 0).value_or(Sprite{}); };
    // The corners keep their size and the pieces between them are stretched. With corners 5 wide
    // and a width of 60 the middle column is 50 wide. If the balloon is smaller than its corners,
    // that value is negative and the column is skipped below.
    int left = piece(0).w, right = piece(2).w, top = piece(0).h, bottom = piece(6).h;
    const int xs[] = {x, x + left, x + width - right}, ws[] = {left, width - left - right, right};
    const int ys[] = {y, y + top, y + height - bottom}, hs[] = {top, height - top - bottom, bottom};
    for (int i = 0; i < 9; i++) {
        Sprite s = piece(i);
        if (s.texId >= 0 && ws[i % 3] > 0 && hs[i / 3] > 0)
            g.DrawScaledImage(com.GetImage(s.texId), xs[i % 3], ys[i / 3], ws[i % 3], hs[i / 3],
                              s.u, s.v, s.w, s.h);
    }
    // The tail, frame 9 or 10, comes last and its drawing point lies 3 pixels above the lower
    // edge, so that it can cover the border.
    com.DrawSeb(g, x + edge - 9, y + height - 3, RESCOM_SEB_BALLOON, kTail + (flipEdge ? 1 : 0), 0);
}

void DrawFukidashi(Graphics& g, std::string_view text, int32_t color, int x, int y, int width,
                   int height, int edge, int textAnchor, bool flipEdge, int textLeftMargin) {
    DrawFukidashi(g, x, y, width, height, edge, flipEdge);
    TextLayout::Draw(g, text, x + textLeftMargin + 6, y - 1, width - 12, height, color, 4,
                     textAnchor);
}

}  // namespace game
