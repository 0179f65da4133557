/*
 * Turns shapes, pictures and letters into coloured quads and collects them until the renderer gets
 * them. A colour and the current modes first become one or two passes; AddRect, AddUpright and
 * AddPolygon then place the corners, clip them and write four vertices for each pass. The quads
 * wait in the list of a mesh manager or in the text list until CloseSection appends them to the
 * buffer, and SendNow hands that buffer to the renderer for the current target.
 */
#include "graphics/graphics_state.h"

#include <algorithm>

#include "graphics/color_f.h"
#include "graphics/hidden_parts.h"
#include "graphics/image.h"
#include "graphics/picture_codec.h"
#include "graphics/renderer.h"

namespace morvo {

namespace {

// `painted` is already multiplied with its alpha and has red and blue swapped, while `argb` is a
// plain colour. So only the alpha of `argb` is multiplied in: half transparent white with half
// transparent white gives a quarter in all four channels.
uint32_t MultiplyColors(uint32_t painted, int32_t argb) {
    ColorF a = ArgbToColor(int32_t(SwapRedAndBlue(painted))), b = ArgbToColor(argb);
    return Pack(a.r * b.r * b.a, a.g * b.g * b.a, a.b * b.b * b.a, a.a * b.a);
}

// The result contains s parts of 255 of the source and d parts of the target. The colours are
// multiplied with their alpha. So a single step can fade the target and add the source.
Graphics::State::Passes MakePasses(ColorF c, uint32_t mix,
                                   const Graphics::State::RenderMode& mode) {
    // `fade` is the alpha with which an opaque colour leaves dst parts of the target. With dst 255
    // it is 0, and the source is purely added.
    float s = float(mode.src) / 255, fade = 1 - float(mode.dst) / 255;
    auto over = [&](float strength, float cover) {
        float k = c.a * strength;
        return Graphics::State::Pass{Pack(c.r * k, c.g * k, c.b * k, c.a * cover), mix,
                                     Gpu::Blend::Over};
    };
    auto subtract = [&] {
        auto pass = over(s, s);
        pass.blend = Gpu::Blend::Subtract;
        return pass;
    };
    // Here the alpha does not depend on src, which only darkens the source: OP_REPL with src 51
    // paints an opaque colour at a fifth of its brightness.
    if (mode.IsReplace() || (mode.op != Graphics::OP_ADD && mode.op != Graphics::OP_SUB))
        return {{over(s, 1)}, 1};
    bool mixing = mode.src + mode.dst == 255;
    if (mode.op == Graphics::OP_ADD)
        return {{mixing ? over(s, s) : over(s, std::max(fade, 0.f))}, 1};
    if (mixing || mode.dst >= 255) return {{subtract()}, mode.src > 0 ? 1 : 0};
    // The first quad has no colour and only fades the target, the second subtracts the source, so
    // their order matters. With src 0 there is nothing to subtract and only the fade remains.
    return {{over(0, fade), subtract()}, mode.src > 0 ? 2 : 1};
}

}  // namespace

Graphics::State::State() : mesh(&GetMesh(0)) {}

// Id 3 in an empty list makes four entries, and only the last is filled. The managers are held by
// pointers, so `mesh` stays valid when the list grows.
MeshManager& Graphics::State::GetMesh(int id) {
    if (id < 0) throw std::out_of_range(fmt::format("mesh manager {}", id));
    if (size_t(id) >= meshes.size()) meshes.resize(size_t(id) + 1);
    if (!meshes[size_t(id)]) meshes[size_t(id)] = std::make_unique<MeshManager>(*this);
    return *meshes[size_t(id)];
}

void Graphics::State::UpdateWorld() {
    if (levels.empty() && frames.empty()) transform = {};
    // `scale` is a percentage: with scale 200, renderX 10 and origin.x 5, worldX becomes 20. The
    // results are stored, so this must run again after a change of the scale, the offset or the
    // origin.
    worldScale = scale / 100;
    worldX = renderX + worldScale * origin.x;
    worldY = renderY + worldScale * origin.y;
}

void Graphics::State::SetClipArea(const Area& area) {
    clip = area;
    // The conversion cuts off the fraction. The small addition keeps an edge at 9.995, which is 10
    // with a rounding error, from becoming 9.
    clipRegion = {int(area.x + 0.01f), int(area.y + 0.01f), int(area.x + area.w + 0.01f),
                  int(area.y + area.h + 0.01f)};
}

ColorF Graphics::State::Tint(ColorF c) const {
    if (blendMode.mode != BLEND_COLOR) return c;
    ColorF tint = ArgbToColor(blendMode.color);
    // The alpha of the tint is its strength: red 0.2 with a tint of 1.0 and alpha 0.5 becomes 0.6.
    // The alpha of `c` stays.
    c.r += (tint.r - c.r) * tint.a;
    c.g += (tint.g - c.g) * tint.a;
    c.b += (tint.b - c.b) * tint.a;
    return c;
}

Graphics::State::Passes Graphics::State::ShapePasses(int32_t argb, bool tints) const {
    ColorF c = ArgbToColor(argb), tint = ArgbToColor(blendMode.color);
    // The steps of a clip figure come before the material and all modes, because then only the
    // coverage of the shape counts and its colour must not matter.
    if (figureClip.step == FigureClip::Cutting)
        return {{{Pack(c.a, c.a, c.a, c.a), 0, Gpu::Blend::Erase}}, 1};
    if (figureClip.step == FigureClip::Covering)
        return {{{Pack(0, 0, 0, c.a), 0, Gpu::Blend::Over}}, 1};
    if (material) return ForcedPasses(c);
    if (tints) c = Tint(c);
    if (blendMode.mode == BLEND_LIGHT)
        c = {c.r * tint.r * tint.a, c.g * tint.g * tint.a, c.b * tint.b * tint.a, c.a};
    return MakePasses(c, 0, renderMode);
}

// Needs a material, which the callers check. The material decides colour, mix and blending, so the
// render mode and the blend mode have no effect.
Graphics::State::Passes Graphics::State::ForcedPasses(const ColorF& color) const {
    Gpu::Vertex painted = material->Paint(color);
    return {{{painted.color, painted.mix, material->GetShader()->GetBlend()}}, 1};
}

Graphics::State::Passes Graphics::State::TextPasses(int32_t argb) {
    // The modes are replaced directly and not with their setters, because these would drop
    // `imagePasses`. The cached passes stay valid, since both modes are restored before the
    // return.
    BlendMode tint = std::exchange(blendMode, {});
    RenderMode mode = renderMode;
    // Letters are never added to the picture below. They are half transparent in that mode, and
    // else opaque.
    if (mode.op == OP_ADD) renderMode.dst = 255 - std::min(mode.src, 255);
    if (mode.op == OP_SUB) renderMode = {};
    Passes passes = ShapePasses(argb);
    blendMode = tint, renderMode = mode;
    return passes;
}

const Graphics::State::Passes& Graphics::State::ImagePasses() {
    // The cache does not know what it was made from. Whoever changes the material or the step of
    // the clip figure must reset it too, as the setters of the modes do.
    if (imagePasses) return *imagePasses;
    if (figureClip.step == FigureClip::Cutting || figureClip.step == FigureClip::Covering)
        return imagePasses.emplace(ShapePasses(WHITE));
    if (material) return imagePasses.emplace(ForcedPasses({1, 1, 1, 1}));
    ColorF c{1, 1, 1, 1}, tint = ArgbToColor(blendMode.color);
    if (blendMode.mode == BLEND_LIGHT) c = {tint.r * tint.a, tint.g * tint.a, tint.b * tint.a, 1};
    // ShapePasses can tint its colour at once, but the colours of a picture are not known here. So
    // the tint travels with the vertices, with its strength as alpha.
    uint32_t mix = blendMode.mode == BLEND_COLOR ? Pack(tint.r, tint.g, tint.b, tint.a) : 0;
    return imagePasses.emplace(MakePasses(c, mix, renderMode));
}

Gpu::Vertex* Graphics::State::AddQuad(const TextureRegion& region, const Pass& pass, bool scissor,
                                      bool isText) {
    Gpu::Batch batch{.texture = region.texture, .blend = pass.blend, .smooth = region.smooth};
    // These limits are part of the batch, so they are set only for a quad that really needs them.
    if (scissor) {
        batch.left = clipRegion.left, batch.top = clipRegion.top;
        batch.right = clipRegion.right, batch.bottom = clipRegion.bottom;
    }
    // Texts of a section wait in their own list and need no depth. Outside a section they share
    // the list of the mesh, where all quads have the order 0.
    QuadList& list = IsSection() && isText ? texts : mesh->quads;
    Gpu::Vertex* vertex = list.Add(batch, isText ? 0 : GetOrder(*mesh, renderQueue));
    for (int i = 0; i < 4; i++) {
        vertex[i].layer = float(region.layer);
        vertex[i].color = pass.color;
        vertex[i].mix = pass.mix;
    }
    return vertex;
}

void Graphics::State::AddRect(Point anchor, const Area& area, const TextureRegion& region,
                              const Area& uv, const Passes& passes) {
    if (transform.turned) {
        float right = area.x + area.w, bottom = area.y + area.h;
        Point corners[4] = {Map(anchor, {area.x, area.y}), Map(anchor, {right, area.y}),
                            Map(anchor, {right, bottom}), Map(anchor, {area.x, bottom})};
        Point texels[4] = {
            {uv.x, uv.y}, {uv.x + uv.w, uv.y}, {uv.x + uv.w, uv.y + uv.h}, {uv.x, uv.y + uv.h}};
        AddPolygon(corners, region, texels, passes);
        return;
    }
    float left = worldX + worldScale * area.x, top = worldY + worldScale * area.y;
    AddUpright(left, top, left + worldScale * area.w, top + worldScale * area.h, region, uv,
               passes);
}

void Graphics::State::AddUpright(float left, float top, float right, float bottom,
                                 const TextureRegion& region, const Area& uv, const Passes& passes,
                                 bool isText) {
    float u0 = region.x + uv.x, v0 = region.y + uv.y, u1 = u0 + uv.w, v1 = v0 + uv.h;
    // A negative size means a mirrored picture. The texels are swapped together with the edges, so
    // it stays mirrored while the cut below can rely on from < to.
    if (left > right) std::swap(left, right), std::swap(u0, u1);
    if (top > bottom) std::swap(top, bottom), std::swap(v0, v1);
    if (clipEnable || isText) {
        // The quad is cut here, because a clip on the GPU would need a new batch.
        auto cut = [](float& from, float& to, float& t0, float& t1, int low, int high) {
            // Texels for one pixel. A quad from 90 to 110 with texels 0 to 10 and a limit of 100
            // has the step 0.5 and ends at texel 5. An empty quad divides by zero, but the result
            // is then false and the quad is dropped.
            float step = (t1 - t0) / (to - from);
            if (to > float(high)) t1 -= (to - float(high)) * step, to = float(high);
            if (from < float(low)) t0 += (float(low) - from) * step, from = float(low);
            return from < to;
        };
        if (!cut(left, right, u0, u1, clipRegion.left, clipRegion.right) ||
            !cut(top, bottom, v0, v1, clipRegion.top, clipRegion.bottom))
            return;
    }
    // Anything less than one opaque pass leaves some of the target visible, so it must not count
    // as a cover for earlier texts.
    bool isOpaque = passes.count == 1 && passes.pass[0].color >> 24 == 255 &&
                    passes.pass[0].blend == Gpu::Blend::Over;
    if (keepsDrawnTexts && isGui && !isText && isOpaque)
        HiddenParts::AddPicture({left, top, right, bottom}, IsSection());
    for (int i = 0; i < passes.count; i++) {
        Gpu::Vertex* vertex = AddQuad(region, passes.pass[i], false, isText);
        vertex[0].x = left, vertex[0].y = top, vertex[0].u = u0, vertex[0].v = v0;
        vertex[1].x = right, vertex[1].y = top, vertex[1].u = u1, vertex[1].v = v0;
        vertex[2].x = right, vertex[2].y = bottom, vertex[2].u = u1, vertex[2].v = v1;
        vertex[3].x = left, vertex[3].y = bottom, vertex[3].u = u0, vertex[3].v = v1;
    }
}

void Graphics::State::AddPolygon(const Point (&corners)[4], const TextureRegion& region,
                                 const Point (&uv)[4], const Passes& passes,
                                 const int32_t* colors) {
    bool scissor = false;
    if (clipEnable) {
        auto [minX, maxX] = std::minmax({corners[0].x, corners[1].x, corners[2].x, corners[3].x});
        auto [minY, maxY] = std::minmax({corners[0].y, corners[1].y, corners[2].y, corners[3].y});
        if (maxX <= float(clipRegion.left) || minX >= float(clipRegion.right) ||
            maxY <= float(clipRegion.top) || minY >= float(clipRegion.bottom))
            return;
        // Turned corners cannot be cut like upright ones. With a clip from 0 to 100, a shape from
        // 20 to 80 needs no scissor, but one from 20 to 120 does.
        scissor = minX < float(clipRegion.left) || maxX > float(clipRegion.right) ||
                  minY < float(clipRegion.top) || maxY > float(clipRegion.bottom);
    }
    for (int i = 0; i < passes.count; i++) {
        Gpu::Vertex* vertex = AddQuad(region, passes.pass[i], scissor, false);
        for (int c = 0; c < 4; c++) {
            vertex[c].x = corners[c].x, vertex[c].y = corners[c].y;
            vertex[c].u = region.x + uv[c].x, vertex[c].v = region.y + uv[c].y;
            if (colors) vertex[c].color = MultiplyColors(passes.pass[i].color, colors[c]);
        }
    }
}

void Graphics::State::FillPolygon(Point anchor, const Point (&corners)[4]) {
    Point mapped[4], uv[4];
    // All corners use the same texel of the white region, so only the vertex colour is visible.
    for (int i = 0; i < 4; i++) mapped[i] = Map(anchor, corners[i]), uv[i] = {1, 1};
    AddPolygon(mapped, Renderer::Get().pages.White(), uv, ShapePasses(color));
}

void Graphics::State::Clear(int32_t argb) {
    uint32_t cleared = MultiplyAlpha(SwapRedAndBlue(uint32_t(argb)));
    Renderer& renderer = Renderer::Get();
    if (!isGui) {  // its layers are drawn at the end of the paint
        renderer.gpu.SetTarget(target);
        renderer.gpu.Clear(cleared);
        return;
    }
    // Everything collected so far would be covered, so it is dropped together with the notes about
    // its texts.
    buffer.Clear(), texts.Clear(), drawnTexts.clear();
    HiddenParts::Clear();
    for (auto& layer : meshes)
        if (layer) layer->quads.Clear();
    bool clips = std::exchange(clipEnable, false);
    // An opaque colour replaces everything in both modes. With this mode it can be in the same
    // batch as the next drawings.
    auto blend = cleared >> 24 == 255 ? Gpu::Blend::Over : Gpu::Blend::Replace;
    AddUpright(0, 0, width, height, renderer.pages.White(), {1, 1, 0, 0},
               {{{cleared, 0, blend}}, 1});
    clipEnable = clips;
    // The quad goes to the buffer at once and not with its mesh. Otherwise the depth order or a
    // manager with a lower id could put other things below it.
    buffer.Append(mesh->quads);
    mesh->quads.Clear();
}

// First the things that are sorted by depth, then the texts in the order of their calls.
void Graphics::State::CloseSection() {
    if (isGui) HiddenParts::CloseSection();
    // Vertices before this index belong to closed sections or to Clear, and the matrix must not
    // move them.
    size_t first = buffer.vertices.size();
    for (auto& layer : meshes) {
        if (!layer) continue;
        layer->EndMesh();
        buffer.Append(layer->quads);
        layer->BeginMesh();
    }
    if (glMatrix)
        for (size_t i = first; i < buffer.vertices.size(); i++)
            glMatrix->TransVectorXY(buffer.vertices[i].x, buffer.vertices[i].y);
    // The texts are added after the matrix was applied, so it does not move them.
    buffer.Append(texts);
    texts.Clear();
}

void Graphics::State::FillPicture() {
    // The collected quads must reach the target before its pixels are read. Both `picture` and
    // `pictureTarget` must be set; afterwards both are empty.
    SendNow();
    auto drawn = Image::FromTexture(*pictureTarget);
    auto into = std::exchange(picture, nullptr);
    into->SetNativePixels(0, 0, width, height, drawn->GetNativePixels(0, 0, width, height));
    into->Apply();
    pictureTarget.reset();
}

void Graphics::State::SendNow() {
    CloseSection();
    Renderer::Get().Send(target, buffer);
    buffer.Clear();
}

}  // namespace morvo
