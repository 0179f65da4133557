/*
 * Turns the drawing state of a Graphics and a Request into flags, and derives everything else from
 * these flags alone. Init collects them in id_, and ToShader makes a Shader from them and their
 * name. GetBlend and Paint work as a pair: Paint sets light or alpha to 0 where the blending needs
 * it. As GetName and GetCode depend only on the flags, OutputShaders can write shaders without a
 * drawing state by walking a tree of flags.
 */
#include "graphics/shader_builder.h"

#include <algorithm>

#include <fmt/format.h>

#include "graphics/graphics_state.h"
#include "graphics/image.h"
#include "io/storage.h"

namespace morvo {

namespace {

using Bits = ShaderBuilder;

// True if at least one of the bits is set, so NAMEBIT_CLEAR matches each kind of clearing.
bool Has(int id, int bits) { return id & bits; }

// It only adds light and does not cover the target.
bool OnlyAdds(int id) { return Has(id, Bits::NAMEBIT_ADD) && Has(id, Bits::NAMEBIT_INDEX1); }
// It only fades the target and has no colour.
bool OnlyFades(int id) { return Has(id, Bits::NAMEBIT_INDEX2); }

}  // namespace

Gpu::Blend Shader::GetBlend() const {
    if (Has(id_, Bits::NAMEBIT_CLEAR | Bits::NAMEBIT_OPAQUE)) return Gpu::Blend::Replace;
    if (Has(id_, Bits::NAMEBIT_SETCLIP) && !Has(id_, Bits::NAMEBIT_MASKMODE))
        return Gpu::Blend::Erase;
    // A subtracting shader that only fades uses Over: Paint gives it no light, so just target * (1
    // - source alpha) remains.
    return Has(id_, Bits::NAMEBIT_SUB) && !OnlyFades(id_) ? Gpu::Blend::Subtract : Gpu::Blend::Over;
}

uint32_t Shader::Paint(const ColorF& color) const {
    // Over adds the source as it is, so the light is multiplied by alpha here: (1, 0.5, 0, 0.5)
    // becomes (0.5, 0.25, 0, 0.5). With OnlyAdds the last value is 0, which keeps the whole target
    // below the added light.
    auto [r, g, b, a] = color;
    float light = OnlyFades(id_) || Has(id_, Bits::NAMEBIT_SETCLIP) ? 0 : a;
    return Pack(r * light, g * light, b * light, OnlyAdds(id_) ? 0 : a);
}

void ShaderBuilder::Init(const Graphics& g, const Request& request) {
    const Graphics::State& s = *g.state_;
    id_ = (request.clearDepth ? NAMEBIT_CLEAR_DEPTH : 0) |
          (request.clearColor ? NAMEBIT_CLEAR_COLOR : 0) |
          (request.clearStencil ? NAMEBIT_CLEAR_STENCIL : 0);
    if (id_) return;
    bool gui = g.IsRenderGUIMode();
    id_ = (gui ? NAMEBIT_GUI : 0) | (request.image ? NAMEBIT_TEXTURE : 0);
    using Figures = Graphics::State::FigureClip;
    bool cutting = s.figureClip.step == Figures::Cutting;
    bool covering = s.figureClip.step == Figures::Covering;
    // Figures for clipping ignore render mode, colours and alpha. MASKMODE makes GetBlend choose
    // Over instead of Erase.
    if (request.clipRegion || cutting || covering) {
        id_ |= NAMEBIT_SETCLIP | (covering ? NAMEBIT_MASKMODE : 0);
        return;
    }

    auto [op, src, dst] = s.renderMode;
    // This is the same as replacing. As OP_ADD it would be forced to ALPHATYPE_TRANSPARENT below,
    // and an opaque image could not get NAMEBIT_OPAQUE.
    if (op == Graphics::OP_ADD && src >= 255 && dst == 0) op = Graphics::OP_REPL;
    // all_of is true for an empty list, so a request without vertex colours counts as white.
    bool white = std::ranges::all_of(
        request.colors, [](const ColorF& c) { return c.r >= 1 && c.g >= 1 && c.b >= 1; });
    if (s.clipEnable) id_ |= NAMEBIT_USECLIP;
    if (s.blendMode.mode == Graphics::BLEND_COLOR) id_ |= NAMEBIT_BLEND;
    if (op == Graphics::OP_REPL && request.alpha >= 0.99f && request.image && src > 254 &&
        s.blendMode.mode == Graphics::BLEND_NONE && white)
        id_ |= NAMEBIT_UNTICOLOR;

    // Later rules override earlier ones: image, pass, operation, then alpha. An opaque image with
    // alpha 0.5 ends as TRANSPARENT. A shape starts with -1, which matches no type.
    int alphaType = request.image ? request.image->GetAlphaType() : -1;
    if (request.opaTransOrder == 1) alphaType = Image::ALPHATYPE_ALPHATEST;
    if (request.opaTransOrder == 2 || op != Graphics::OP_REPL)
        alphaType = Image::ALPHATYPE_TRANSPARENT;
    // With alpha 0 an opaque image must lose its type, because NAMEBIT_OPAQUE would make GetBlend
    // replace the target.
    if (request.alpha < 0.01f && alphaType == Image::ALPHATYPE_OPAQUE)
        alphaType = Image::ALPHATYPE_ALPHATEST;
    else if (request.alpha >= 0.01f && request.alpha <= 0.99f)
        alphaType = Image::ALPHATYPE_TRANSPARENT;

    if (op == Graphics::OP_REPL) {
        if (alphaType == Image::ALPHATYPE_OPAQUE) id_ |= NAMEBIT_OPAQUE;
    } else {
        bool adds = op == Graphics::OP_ADD;
        // A sum of 255, such as 128 and 127, is tested first and gives INDEX0. Adding with 255 and
        // 255 gives INDEX1, which OnlyAdds looks for. Subtracting with 0 and 128 gives INDEX2,
        // which OnlyFades looks for.
        bool second = adds ? dst == 255 : src >= 1;
        id_ |= adds ? NAMEBIT_ADD : NAMEBIT_SUB;
        id_ |= src + dst == 255 ? NAMEBIT_INDEX0 : second ? NAMEBIT_INDEX1 : NAMEBIT_INDEX2;
    }
    if (gui) return;
    if (alphaType == Image::ALPHATYPE_TRANSPARENT) id_ |= NAMEBIT_TRANSPARENT;
    if (alphaType == Image::ALPHATYPE_ALPHATEST) id_ |= NAMEBIT_ALPHATEST;
    if (request.opaTransOrder == 1) id_ |= NAMEBIT_OPATRANS1;
    if (request.opaTransOrder == 2) id_ |= NAMEBIT_OPATRANS2;
}

Ref<Shader> ShaderBuilder::ToShader() const { return std::make_shared<Shader>(GetName(), id_); }

std::string ShaderBuilder::GetName(int id) {
    struct Word {
        int bits;
        const char* text;
    };
    // Appends words in the order of the list. TEXTURE, ADD, INDEX1 and TRANSPARENT give
    // "Morvo/Texture-Add1-Trans".
    auto join = [&](std::string name, std::initializer_list<Word> words) {
        for (const Word& word : words)
            if (Has(id, word.bits)) name += word.text;
        return name;
    };
    if (Has(id, NAMEBIT_CLEAR))
        return join("Morvo/Clear/", {{NAMEBIT_CLEAR_COLOR, "Color"},
                                     {NAMEBIT_CLEAR_DEPTH, "Depth"},
                                     {NAMEBIT_CLEAR_STENCIL, "Stencil"}});
    std::string name = join("Morvo/", {{NAMEBIT_GUI, "GUI/"}});
    if (Has(id, NAMEBIT_SETCLIP)) name += Has(id, NAMEBIT_MASKMODE) ? "Mask/" : "Clip/";
    name = join(name, {{NAMEBIT_UNTICOLOR, "Unc/"}, {NAMEBIT_USECLIP, "Clipped"}});
    name += Has(id, NAMEBIT_TEXTURE) ? "Texture" : "Shape";
    return join(name, {{NAMEBIT_BLEND, "Blend"},
                       {NAMEBIT_ADD, "-Add"},
                       {NAMEBIT_SUB, "-Sub"},
                       {NAMEBIT_INDEX0, "0"},
                       {NAMEBIT_INDEX1, "1"},
                       {NAMEBIT_INDEX2, "2"},
                       {NAMEBIT_OPAQUE, "-Opaque"},
                       {NAMEBIT_TRANSPARENT, "-Trans"},
                       {NAMEBIT_ALPHATEST, "-Alpha"},
                       {NAMEBIT_OPATRANS1, "OT1"},
                       {NAMEBIT_OPATRANS2, "OT2"}});
}

std::string ShaderBuilder::GetCode(int id) {
    // Indexed by the number of the Gpu::Blend value, so the order must match that enum.
    constexpr const char* kBlends[] = {"source + target * (1 - source alpha)",
                                       "target - source; alpha as if it covered", "source",
                                       "target * (1 - source alpha)"};
    bool texture = Has(id, NAMEBIT_TEXTURE) && !Has(id, NAMEBIT_CLEAR);
    bool blend = texture && Has(id, NAMEBIT_BLEND);
    std::string code = "#version 300 es\n";
    code += fmt::format("// {}: {}\n", GetName(id), kBlends[int(Shader({}, id).GetBlend())]);
    code += "precision highp float;\nprecision highp int;\n";
    if (texture)
        code +=
            "precision highp sampler2DArray;\nuniform sampler2DArray picture;\nin vec2 at;\n"
            "flat in int layer;\n";
    if (blend) code += "flat in vec4 towards;\n";
    code += "in vec4 tint;\nout vec4 result;\nvoid main() {\n";
    code += texture ? "\tvec4 c = texelFetch(picture, ivec3(ivec2(at), layer), 0);\n"
                    : "\tvec4 c = vec4(1.0);\n";
    // `towards` is scaled by the alpha of the texel, so a fully transparent texel receives no
    // colour from it.
    if (blend) code += "\tc.rgb += (towards.rgb * c.a - c.rgb) * towards.a;\n";
    code += "\tresult = c * tint;\n";
    // The two passes divide the pixels at 0.99 without overlap. They come before ALPHATEST, which
    // Init can set together with OPATRANS1 and whose lower limit would let pixels of the other
    // pass through.
    if (Has(id, NAMEBIT_OPATRANS1))
        code += "\tif (result.a <= 0.99) discard;\n";
    else if (Has(id, NAMEBIT_OPATRANS2))
        code += "\tif (result.a > 0.99) discard;\n";
    else if (Has(id, NAMEBIT_ALPHATEST | NAMEBIT_SETCLIP))
        code += "\tif (result.a < 0.01) discard;\n";
    return code + "}";
}

void ShaderBuilder::OutputShaders() {
    std::vector<int> clears = {NAMEBIT_CLEAR_COLOR, NAMEBIT_CLEAR_DEPTH, NAMEBIT_CLEAR_STENCIL};
    std::vector<int> order = {0, NAMEBIT_OPATRANS1, NAMEBIT_OPATRANS2};
    std::vector<int> alpha = {0, NAMEBIT_TRANSPARENT, NAMEBIT_ALPHATEST};
    Node root;
    // Three equal levels joined by OR give every combination: Color, Color, Depth is Color with
    // Depth, and three times Color is Color alone.
    root.Add(clears).Add(clears).Add(clears);
    for (int gui : {int(NAMEBIT_GUI), 0}) {
        Node& sort = root.Add({{gui}}).Add({{0, NAMEBIT_TEXTURE}});
        sort.Add({{NAMEBIT_SETCLIP}}).Add({{0, NAMEBIT_MASKMODE}});
        Node& drawn = sort.Add({{0, NAMEBIT_USECLIP}}).Add({{0, NAMEBIT_BLEND, NAMEBIT_UNTICOLOR}});
        Node& mixed = drawn.Add({{NAMEBIT_ADD, NAMEBIT_SUB}})
                          .Add({{NAMEBIT_INDEX0, NAMEBIT_INDEX1, NAMEBIT_INDEX2}});
        // Add may move the children of a node, so `mixed` must be complete before `drawn` gets
        // another child.
        if (!gui) mixed.Add(alpha).Add(order);
        Node& plain = drawn.Add({{NAMEBIT_OPAQUE, 0}});
        if (!gui) plain.Add(alpha).Add(order);
    }
    OutputShaders(root, 0);
}

void ShaderBuilder::OutputShaders(const Node& node, int flag) {
    for (int f : node.Flags) {
        for (const Node& child : node.Nodes) OutputShaders(child, flag | f);
        if (!node.Nodes.empty()) continue;
        std::string code = GetCode(flag | f);
        Storage::Write(Storage::MEDIA_DATAFOLDER, "shader/" + GetName(flag | f) + ".shader",
                       std::vector<uint8_t>(code.begin(), code.end()));
    }
}

ShaderManager& ShaderManager::GetInstance() {
    static ShaderManager manager;
    return manager;
}

Ref<Shader> ShaderManager::Find(std::string_view name) const {
    auto found = shaders_.find(name);
    return found == shaders_.end() ? nullptr : found->second;
}

}  // namespace morvo
