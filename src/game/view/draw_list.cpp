/*
 * Keeps one list of sprite orders for each sort type and paints them later. The insert functions
 * only append; numbers and gauges are first broken up into plain sprite orders. Drawing walks a
 * list and hands the layer and depth of an object to the mesh manager before its draw calls, so
 * the order on screen comes from there. Drawing does not empty a list: without a call of
 * ClearZSortObjects the same objects are painted again next time. The lists and the recorded
 * highest layers are shared by the whole program.
 */
#include "game/view/draw_list.h"

#include <algorithm>
#include <array>
#include <vector>

#include "base/config.h"
#include "base/log.h"
#include "base/text.h"
#include "game/common/resource_sets.h"
#include "graphics/graphics.h"
#include "graphics/mesh_manager.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"

namespace game::AppData {

namespace {

// A depth of 320,000 becomes layer 2 with depth 20,000 inside it.
constexpr int LAYER_DEPTH = 150'000;  // depths in one layer of the drawing context

std::array<std::vector<ZSortObject>, ZSOP_TYPE_END> lists;
int maxDepthLayers[ZSOP_TYPE_END] = {};

// The thousands choose the mode and the rest is the strength: 2128 subtracts with weights 128 and
// 127. The strength has to stay within 0 to 255, or the second weight turns negative. The caller
// pops the mode.
void PushStrength(Graphics& g, int alpha) {
    int strength = alpha % 1000;
    switch (alpha / 1000) {
        case 1:
            return g.PushRenderMode(Graphics::OP_ADD, strength, 255 - strength);
        case 2:
            return g.PushRenderMode(Graphics::OP_SUB, strength, 255 - strength);
        case 3:
            return g.PushRenderMode(Graphics::OP_ADD, strength, 255);
        default:
            return g.PushRenderMode(Graphics::OP_REPL, strength, 0);
    }
}

// An object whose set, seb, sprite or picture cannot be found is skipped before anything is
// pushed, so the early returns leave the state of the context as it was.
void DrawObject(Graphics& g, const ZSortObject& o) {
    ResourceManager* res = GetResourceManager(o.res);
    if (!res || size_t(o.seb) >= res->seb.size() || !res->seb[o.seb]) return;
    const Seb& seb = *res->seb[o.seb];
    // Frames wrap, so callers may pass a running counter: frame 7 of 5 shows frame 2. The lower
    // bound of 1 avoids a division by zero for a seb without frames.
    auto sprite = seb.GetSprite(o.frame % std::max(seb.GetMaxFrame(), 1), o.layer);
    if (!sprite || (sprite->texId < 0 && o.img < 0)) return;
    // imgRes counts only together with img. A sprite without a texture of its own can still be
    // drawn if img names one.
    ResourceManager* pictures = o.imgRes >= 0 && o.img >= 0 ? GetResourceManager(o.imgRes) : res;
    int picture = o.img >= 0 ? o.img : sprite->texId;
    if (!pictures || size_t(picture) >= pictures->img.size()) {
        if (Config::DEBUG)
            Log::Info(fmt::format("res = {}, img = {}, seb = {}, layer = {}", o.res, picture, o.seb,
                                  o.layer));
        return;
    }
    auto or_ = [](int value, int otherwise) { return value == -1 ? otherwise : value; };
    int sx = or_(o.sx, sprite->u), sy = or_(o.sy, sprite->v);
    int sw = or_(o.sw, sprite->w), sh = or_(o.sh, sprite->h);
    int w = or_(o.w, sprite->w), h = or_(o.h, sprite->h);
    if (sw <= 0 || sh <= 0 || w <= 0 || h <= 0) return;

    if (o.alpha != 255) PushStrength(g, o.alpha);
    if (o.color != -1) g.PushBlendMode(Graphics::BLEND_LIGHT, o.color);
    if (o.angle) g.PushMatrix(Matrix::Rotate(o.angle, -sprite->transX, -sprite->transY));
    int flip = (sprite->reverseU ? Graphics::FLIP_HORIZONTAL : 0) |
               (sprite->reverseV ? Graphics::FLIP_VERTICAL : 0);
    if (flip) g.SetFlipMode(flip);
    auto x = float(o.x + sprite->transX), y = float(o.y + sprite->transY);
    const Ref<Image>& image = pictures->GetImage(picture);
    if (w == sw && h == sh)
        g.DrawImage(image, x, y, sx, sy, w, h);
    else
        g.DrawScaledImage(image, x, y, w, h, sx, sy, sw, sh);
    // The states are undone in the reverse order of the pushes. The flip mode is set, not stacked,
    // so it goes back to none by hand.
    if (flip) g.SetFlipMode(Graphics::FLIP_NONE);
    if (o.angle) g.PopMatrix();
    if (o.color != -1) g.PopBlendMode();
    if (o.alpha != 255) g.PopRenderMode();
}

}  // namespace

void InsertZSortObject(const ZSortObject& object, ZSortType type) { lists[type].push_back(object); }

void ClearZSortObjects() {
    for (auto& list : lists) list.clear();
}

void Zsort() {
    for (int type = 0; type < ZSOP_TYPE_END; type++) Zsort(ZSortType(type));
}
void Zsort(ZSortType type) { std::ranges::stable_sort(lists[type], {}, &ZSortObject::depth); }

// Each type keeps the value of its own last drawing, so a type that was not drawn this time still
// counts.
int GetMaxDepthLayer() { return *std::ranges::max_element(maxDepthLayers); }

void DrawZSortObjects(Graphics& g, ZSortType type, int baseDepthLayer) {
    MeshManager& order = g.GetMeshManager();
    int& maxDepthLayer = maxDepthLayers[type];
    // An empty list thus reports the base layer itself.
    maxDepthLayer = baseDepthLayer;
    for (const ZSortObject& object : lists[type]) {
        // Negative depths are raised to 0, because their remainder would be negative too.
        int depth = std::max(object.depth, 0), layer = depth / LAYER_DEPTH + baseDepthLayer;
        order.SetDepthLayer(layer);
        order.SetDepth(depth % LAYER_DEPTH);
        maxDepthLayer = std::max(maxDepthLayer, layer);
        DrawObject(g, object);
    }
}

// The seb must exist in the set, and the text may hold only digits and the characters listed
// below: anything else falls into the default case and gives a frame outside 0 to 9.
void InsertZSortNum(int res, int seb, int x, int y, int depth, std::string_view text, int anchor) {
    const ResourceManager* set = GetResourceManager(res);
    if (!set) return;
    auto frameOf = [](char32_t c) {
        switch (c) {
            case '%':
                return 23;
            case '+':
                return 14;
            case ',':
                return 11;
            case U'万':
                return 12;
            case U'人':
                return 20;
            default:
                return int(c - '0');
        }
    };
    // A comma takes no room and is drawn 2 pixels to the left, between its neighbours, so "1,000"
    // is as wide as "1000".
    auto widthOf = [&](char32_t c) {
        auto sprite = set->seb[seb]->GetSprite(frameOf(c), 0);
        return c == ',' || !sprite ? 0 : sprite->w;
    };
    std::u32string characters = ToCodePoints(text);
    int width = 0;
    for (char32_t c : characters) width += widthOf(c);
    x = Graphics::GetAnchorPosition(x, 0, width, 0, anchor & 7).first;
    for (char32_t c : characters) {
        InsertZSortObject({.res = res,
                           .seb = seb,
                           .x = c == ',' ? x - 2 : x,
                           .y = y,
                           .depth = depth,
                           .frame = frameOf(c)});
        x += widthOf(c);
    }
}

// Layer 0 of the seb is the frame and layer 1 the filling. Without a filling nothing is inserted,
// not even the frame.
void InsertZSortGauge(int res, int seb, int x, int y, int depth, int rate, bool horizontal) {
    const ResourceManager* set = GetResourceManager(res);
    auto fill = set ? set->seb[seb]->GetSprite(0, 1) : std::nullopt;
    if (!fill) return;
    InsertZSortObject({.res = res, .seb = seb, .x = x, .y = y, .depth = depth, .img = 0});
    int full = horizontal ? fill->w : fill->h;
    // A positive rate shows at least one pixel: 1 percent of 40 pixels rounds down to 0 and
    // becomes 1. A length of 0 is later skipped by DrawObject.
    int length = rate > 0 ? std::max(std::min(rate, 100) * full / 100, 1) : 0;
    ZSortObject object{.res = res,
                       .seb = seb,
                       .x = x,
                       .y = y,
                       .depth = depth + 1,
                       .layer = 1,
                       .img = 0,
                       .sx = fill->u,
                       .sy = fill->v,
                       .sw = fill->w,
                       .sh = fill->h};
    if (horizontal) {
        object.sw = length;
    } else {
        // An upright gauge keeps its lower end in place: with 10 of 40 pixels, source and target
        // both start 30 lower.
        object.sh = length;
        object.sy += full - length, object.y += full - length;
    }
    object.w = object.sw, object.h = object.sh;
    InsertZSortObject(object);
}

}  // namespace game::AppData
