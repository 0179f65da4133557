/*
 * Tests how a drawing state and a ShaderBuilder request become a shader name, a shader text, a
 * material and at last pixels. Each test makes a Screen first. Where pixels matter, the test
 * compares the string that Screen::Draw returns, with one letter for each pixel, row by row.
 * Shader names are compared as text, and the shader texts go through a Storage folder to the GL
 * compiler. The last two tests follow materials into a graphics context and into mesh builders.
 */
#include "graphics/material.h"

#include <doctest/doctest.h>

#include <GLES3/gl3.h>

#include "graphics/fixture/screen.h"
#include "graphics/image.h"
#include "graphics/mesh_manager.h"
#include "io/storage.h"
#include "temporary_folder.h"

using namespace morvo;

namespace {

// Red and green are the upper row, blue and white the lower one, so a pixel shows which part of
// the picture was drawn. Each call makes a new image, even though the pixels are equal.
Ref<Image> Flag() {
    auto flag = Image::CreateImage(2, 2, Image::Format::ARGB32);
    flag->SetARGBPixels(0, 0, 2, 2,
                        std::array{ColorOf('r'), ColorOf('g'), ColorOf('b'), ColorOf('w')});
    return flag;
}

}  // namespace

TEST_CASE("the drawing state decides which shader is used") {
    Screen screen(1, 1);
    auto opaque = Flag(), translucent = Flag();
    translucent->SetAlpha(128);
    struct {
        const char* name;
        std::function<void(Graphics&)> state;
        ShaderBuilder::Request request;
    } cases[] = {
        {"Morvo/Unc/Texture-Opaque", {}, {.image = opaque}},
        {"Morvo/Unc/Texture-Trans", {}, {.image = translucent}},
        {"Morvo/Texture-Trans", {}, {.image = opaque, .alpha = 0.5f}},
        {"Morvo/Shape", {}, {}},
        {"Morvo/Shape-Trans", {}, {.alpha = 0.5f}},
        {"Morvo/Texture-Add1-Trans",
         [](Graphics& g) { g.SetRenderMode(Graphics::OP_ADD, 255, 255); },
         {.image = opaque}},
        {"Morvo/Shape-Add2-Trans",
         [](Graphics& g) { g.SetRenderMode(Graphics::OP_ADD, 100, 100); },
         {}},
        {"Morvo/Shape-Sub2-Trans",
         [](Graphics& g) { g.SetRenderMode(Graphics::OP_SUB, 0, 200); },
         {}},
        {"Morvo/Shape", [](Graphics& g) { g.SetRenderMode(Graphics::OP_ADD, 255, 0); }, {}},
        {"Morvo/Unc/ClippedTexture-Opaque",
         [](Graphics& g) { g.SetClipEnable(true); },
         {.image = opaque}},
        {"Morvo/Unc/Texture-TransOT2", {}, {.image = opaque, .opaTransOrder = 2}},
        {"Morvo/Clip/Shape", {}, {.clipRegion = true}},
        {"Morvo/Clear/ColorDepth", {}, {.clearDepth = true, .clearColor = true}},
    };
    auto into = Image::CreateImage(1, 1)->GetGraphics();
    for (const auto& c : cases) {
        CAPTURE(c.name);
        // All cases share one context. Without the reset, the OP_ADD of one case would still be
        // set in the next.
        into->ResetRender();
        // An empty std::function throws when it is called; {} in the table means the plain state
        // after the reset.
        if (c.state) c.state(*into);
        ShaderBuilder builder;
        builder.Init(*into, c.request);
        CHECK(builder.GetName() == c.name);
    }
    // For an image as the target, this request gave Morvo/Unc/Texture-Trans. On the screen the
    // name gets GUI and a clipped texture.
    screen.Draw([&](Graphics& g) {
        ShaderBuilder builder;
        builder.Init(g, {.image = translucent});
        CHECK(builder.GetName() == "Morvo/GUI/Unc/ClippedTexture");
    });
}

TEST_CASE("the driver accepts every shader that OutputShaders writes") {
    Screen screen(1, 1);
    TemporaryFolder folder;
    // The files listed below must be just those that OutputShaders writes, or the exact count at
    // the end would not hold.
    Storage::Setup(folder.Path());
    using Bits = ShaderBuilder;
    // A material that uses each step of the shader program, with and without a picture.
    ShaderBuilder::Node steps({0, Bits::NAMEBIT_BLEND, Bits::NAMEBIT_ALPHATEST,
                               Bits::NAMEBIT_OPATRANS1, Bits::NAMEBIT_OPATRANS2,
                               Bits::NAMEBIT_CLEAR_COLOR});
    steps.Add({{0, Bits::NAMEBIT_TEXTURE}});
    ShaderBuilder::OutputShaders(steps, Bits::NAMEBIT_GUI);
    int count = 0;
    for (const std::string& file : Storage::GetFiles(Storage::MEDIA_DATAFOLDER)) {
        auto bytes = Storage::Read(Storage::MEDIA_DATAFOLDER, file).value();
        std::string code(bytes.begin(), bytes.end());
        CAPTURE(file);
        CAPTURE(code);
        GLuint shader = glCreateShader(GL_FRAGMENT_SHADER);
        const char* text = code.c_str();
        glShaderSource(shader, 1, &text, nullptr);
        glCompileShader(shader);
        GLint compiled = 0;
        glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
        glDeleteShader(shader);
        CHECK(compiled);
        count++;
    }
    // Six steps, each with and without a texture, make 12 combinations, and one shared shader
    // leaves 11.
    CHECK(count == 11);  // both ways to clear use the same shader
}

TEST_CASE("there is one material for each state and picture, and a graphics context can use it") {
    Screen screen(4, 1);
    MaterialManager& materials = MaterialManager::GetInstance();
    auto flag = Flag();
    Ref<Material> adding;
    screen.Draw([&](Graphics& g) {
        auto plain = materials.GetMaterial(g, {.image = flag});
        CHECK(materials.GetMaterial(g, {.image = flag}) == plain);
        // The new flag has the same pixels but is another image, so it needs another material.
        CHECK(materials.GetMaterial(*plain, Flag()) != plain);
        g.PushRenderQueue(3);
        CHECK(materials.GetMaterial(g, {.image = flag})->RenderQueueOffset == 3);
        g.PopRenderQueue();
        g.SetRenderMode(Graphics::OP_ADD, 255, 255);
        adding = materials.GetMaterial(g, {});
    });
    // Red added to blue gives magenta at x 1. After SetMaterial(nullptr), red replaces the blue at
    // x 2.
    CHECK(screen.Draw([&](Graphics& g) {
        g.FillRect(0, 0, 4, 1, Graphics::BLUE);
        g.SetMaterial(adding);
        g.FillRect(1, 0, 1, 1, Graphics::RED);
        g.SetMaterial(nullptr);
        g.FillRect(2, 0, 1, 1, Graphics::RED);
    }) == "bmrb");

    flag->Dispose();
    materials.RemoveInvalidMaterials();
    CHECK_FALSE(adding->IsDisposed());
    // One call has left this material alone. After 50 more without a draw in between it is
    // disposed, although the test still holds a reference.
    for (int paint = 0; paint < 50; paint++) materials.RemoveInvalidMaterials();
    CHECK(adding->IsDisposed());
}

TEST_CASE("triangles of a MeshBuilder are sorted together with other triangles") {
    Screen screen(4, 3);
    auto flag = Flag();
    auto draw = [&](Graphics& g) {
        auto picture = MaterialManager::GetInstance().GetMaterial(g, {.image = flag});
        auto plain = MaterialManager::GetInstance().GetMaterial(g, {});
        MeshManager& meshes = g.GetMeshManager();
        MeshBuilder &flags = meshes.GetMeshBuilder(picture), &shapes = meshes.GetMeshBuilder(plain);
        meshes.SetDepth(5);
        flags.AddQuad({0, 0, 2, 2}, 0, 0, 1, 1);
        meshes.SetDepth(3);
        shapes.ReadyAddition();
        shapes.AddVertex(1, 0, 0, {1, 0, 0, 1});
        shapes.AddVertex(4, 0, 0, {1, 0, 0, 1});
        shapes.AddVertex(4, 3, 0, {1, 0, 0, 1});
        shapes.AddVertex(1, 3, 0, {1, 0, 0, 1});
        shapes.AddIndicies(std::array{0, 1, 2, 0, 2, 3});
        flags.AddQuad({2, 1, 3, 2}, 0, 0, 0.5f, 0.5f);  // the lower left quarter
        CHECK(shapes.GetTriangleCount() == 2);
        CHECK(flags.GetVertexCount() == 8);
        // There are eight vertices, yet index 4 is refused, so an index is not simply a position
        // in the whole buffer.
        CHECK_THROWS(flags.AddIndex(4), flags.AddIndicies(std::array{4, 4, 4}));
    };
    // Here the depth decides: the flag at depth 5 covers the red shape at depth 3, so green and
    // white stay visible at x 1.
    CHECK(screen.Draw([&](Graphics& g) {
        g.BeginGLRender(true);
        draw(g);
        g.EndGLRender(false);
    }) == "rgrr"
          "bwbr"
          ".rrr");
    // Without BeginGLRender the order of the calls decides: red covers the right half of the flag,
    // and the blue quarter, added last, covers red.
    CHECK(screen.Draw(draw) ==
          "rrrr"
          "brbr"
          ".rrr");
}
