/*
 * The state of the graphics object is checked here: its settings with their stacks, colours,
 * coordinates, clips and depths, and also pictures painted offscreen. Most tests run inside a
 * repaint of a Screen, which provides the Graphics object. A table describes how to read, change,
 * push and pop each setting, so one test can treat them all alike and also notice when one setting
 * disturbs another.
 */
#include <doctest/doctest.h>

#include <functional>

#include "graphics/fixture/screen.h"
#include "graphics/graphics.h"
#include "graphics/mesh_manager.h"
#include "graphics/offscreen.h"

using namespace morvo;

namespace {

// Settings are compared as text, so rectangles need one as well. The last two numbers are edges,
// not sizes.
std::string Text(const Rectangle& r) {
    return fmt::format("{},{},{},{}", r.left, r.top, r.right, r.bottom);
}
std::string Text(const RectangleF& r) {
    return fmt::format("{},{},{},{}", r.left, r.top, r.right, r.bottom);
}

// A setting, and how it is read, changed, pushed and popped.
struct Setting {
    // A new setting needs a change that gives a value different from a fresh one, or the first
    // check of the loop fails.
    const char* name;
    std::function<std::string(const Graphics&)> read;
    std::function<void(Graphics&)> change, push, pop;
    bool belongsToState = true;  // BeginState and EndState include it
};

// Settings with several getters put them all into one text, so a pop that restores just some of
// them is noticed.
const Setting settings[] = {
    {"render mode",
     [](auto& g) {
         return fmt::format("{} {} {}", g.GetRenderModeOperator(), g.GetRenderModeSrcRatio(),
                            g.GetRenderModeDstRatio());
     },
     [](auto& g) { g.SetRenderMode(Graphics::OP_SUB, 9, 8); }, [](auto& g) { g.PushRenderMode(); },
     [](auto& g) { g.PopRenderMode(); }},
    {"blend mode",
     [](auto& g) { return fmt::format("{} {}", g.GetBlendMode(), g.GetBlendColor()); },
     [](auto& g) { g.SetBlendMode(Graphics::BLEND_LIGHT, 255, 0, 0, 255); },
     [](auto& g) { g.PushBlendMode(); }, [](auto& g) { g.PopBlendMode(); }},
    {"origin",
     [](auto& g) {
         return fmt::format("{} {} {} {}", g.GetOriginX(), g.GetOriginY(), g.GetOriginFX(),
                            g.GetOriginFY());
     },
     [](auto& g) { g.SetOrigin(1.5f, -2.5f); }, [](auto& g) { g.PushOrigin(); },
     [](auto& g) { g.PopOrigin(); }},
    {"clip", [](auto& g) { return Text(g.GetClip()); }, [](auto& g) { g.SetClip(1, 2, 3, 4); },
     [](auto& g) { g.PushClip(); }, [](auto& g) { g.PopClip(); }},
    {"clip switch", [](auto& g) { return std::string(g.IsClipEnable() ? "on" : "off"); },
     [](auto& g) { g.SetClipEnable(false); }, [](auto& g) { g.PushClipEnable(); },
     [](auto& g) { g.PopClipEnable(); }},
    {"image clip",
     [](auto& g) {
         // Without an image clip there is nothing to read from, so that case has its own word.
         auto clip = g.GetImageClip();
         return clip ? fmt::format("{} {}", clip->x, clip->width) : "none";
     },
     [](auto& g) { g.SetImageClip(1, 2, 3, 4); }, [](auto& g) { g.PushImageClip(); },
     [](auto& g) { g.PopImageClip(); }},
    {"render queue", [](auto& g) { return fmt::format("{}", g.GetRenderQueue()); },
     [](auto& g) { g.SetRenderQueue(3); }, [](auto& g) { g.PushRenderQueue(); },
     [](auto& g) { g.PopRenderQueue(); }},
    {"font", [](auto& g) { return fmt::format("{}", g.GetFont().GetSize()); },
     [](auto& g) { g.SetFont(Font(24)); }, [](auto& g) { g.PushFont(); },
     [](auto& g) { g.PopFont(); }},
    {"matrix",
     [](auto& g) {
         // The matrix is read through its effect on a point.
         auto [x, y] = g.GetTransPoint(1, 1);
         return fmt::format("{} {} {}", x, y, g.CheckLocalMatrix());
     },
     [](auto& g) { g.SetMatrix(Matrix::Scale(3, 3, 0, 0)); },
     [](auto& g) { g.PushMatrix(Matrix::Translate(2, 2)); }, [](auto& g) { g.PopMatrix(); }},
    {"depth offset", [](auto& g) { return fmt::format("{}", g.GetDepthOffset()); },
     [](auto& g) { g.SetDepthOffset(4); }, [](auto& g) { g.PushDepthOffset(); },
     [](auto& g) { g.PopDepthOffset(); }, false},
};

}  // namespace

TEST_CASE("each setting can be pushed and popped, and all of them together") {
    Screen(100, 80).Repaint([](Graphics& g) {
        // Joins the readings of all settings, or of those which BeginState and EndState handle.
        auto all = [&](bool ofState) {
            std::string text;
            for (const Setting& setting : settings)
                if (setting.belongsToState || !ofState) text += setting.read(g) + "; ";
            return text;
        };
        std::string asNew = all(false);
        for (const Setting& setting : settings) {
            CAPTURE(setting.name);
            std::string before = setting.read(g);
            setting.push(g);
            setting.change(g);
            // Makes sure that the change has an effect, since otherwise the checks after the pop
            // would prove nothing.
            CHECK(setting.read(g) != before);
            setting.pop(g);
            CHECK(setting.read(g) == before);
            // One pop too many must leave the setting as it is. The matrix is left out of this.
            if (std::string_view(setting.name) != "matrix") setting.pop(g);  // the stack is empty
            CHECK(setting.read(g) == before);
            // The other settings must not have changed either.
            CHECK(all(false) == asNew);
        }
        std::string before = all(true);
        g.BeginState();
        // Two pushes without a pop leave entries on each stack, and EndState has to bring back the
        // old values in spite of them.
        for (const Setting& setting : settings)
            if (setting.belongsToState) setting.push(g), setting.push(g), setting.change(g);
        g.EndState();
        CHECK(all(true) == before);
        // There is no open state any more, and this call must do no harm: the steps after it go on
        // as usual.
        g.EndState();
        // Nothing is popped here. The reset alone has to restore all settings, including the depth
        // offset.
        for (const Setting& setting : settings) setting.push(g), setting.change(g);
        g.ResetRender();
        CHECK(all(false) == asNew);
    });
}

TEST_CASE("a render mode is stored with corrected values") {
    struct {
        // The last number is the target ratio that is read back.
        int op, src, dst, kept;
    } cases[] = {{Graphics::OP_ADD, 128, 128, 127},  // the sum must be 255
                 {Graphics::OP_ADD, 255, 1, 0},
                 {Graphics::OP_ADD, 100, 200, 200},
                 {Graphics::OP_SUB, 128, 128, 128}};
    Screen(8, 6).Repaint([&](Graphics& g) {
        for (const auto& c : cases) {
            // For OP_ADD a sum of 256 loses one from the target ratio, so 128 and 128 become 128
            // and 127. The pair 100 and 200 is kept, and so is 128 and 128 for OP_SUB.
            g.SetRenderMode(c.op, c.src, c.dst);
            CHECK(g.GetRenderModeDstRatio() == c.kept);
        }
        // Without a target ratio OP_ADD takes the rest, 255 - 100 = 155, while OP_SUB takes 255.
        g.SetRenderMode(Graphics::OP_ADD, 100);
        CHECK(g.GetRenderModeDstRatio() == 155);
        g.SetRenderMode(Graphics::OP_SUB, 100);
        CHECK(g.GetRenderModeDstRatio() == 255);
        for (int mode : {4, -1}) CHECK_THROWS(g.SetBlendMode(mode, 0));
    });
}

TEST_CASE("colours as numbers and as ratios") {
    // Each part is limited to 0 to 255, so -5 becomes 0 and 300 becomes 255. The alpha is full if
    // it is not given.
    CHECK(uint32_t(Graphics::GetColorOfRGB(-5, 300, 128)) == 0xFF00FF80);
    CHECK(uint32_t(Graphics::GetColorOfRGB(0, 0, 0, 300)) == 0xFF000000);
    // Ratios are limited too, and then cut down to whole numbers: 0.5 * 255 = 127.5 gives 0x7F.
    CHECK(uint32_t(Graphics::ColorToArgb({1.2f, -0.1f, 0.5f, 1})) == 0xFFFF007F);
    // The alpha of 0 is ignored, and the result is opaque.
    CHECK(uint32_t(Graphics::ColorToRgb({0.5f, 0.5f, 0.5f, 0})) == 0xFF7F7F7F);
    CHECK(Graphics::RgbToColor(0x00FF00) == ColorF{0, 1, 0, 1});
    auto parts = Graphics::GetColorElements(int32_t(0x80010203));
    CHECK(parts.A == 128);
    CHECK(parts.R == 1);
    CHECK(parts.G == 2);
    CHECK(parts.B == 3);
    // Because ratios are cut and not rounded, a number could lose one on the way there and back.
    // It must come back unchanged.
    for (uint32_t color : {0u, 0x80FF0000u, 0x01020304u, 0xFFFFFFFFu})
        CHECK(uint32_t(Graphics::ColorToArgb(Graphics::ArgbToColor(int32_t(color)))) == color);
    Screen(8, 6).Repaint([](Graphics& g) {
        CHECK(g.GetColor() == Graphics::BLACK);
        // The alpha comes last in the call but is the highest byte of the number.
        g.SetColor(1, 2, 3, 4);
        CHECK(g.GetColor() == 0x04010203);
    });
}

TEST_CASE("a box is placed with its anchor at a point") {
    struct {
        int anchor, x, y;
    } cases[] = {{Graphics::ANCHOR_LEFT | Graphics::ANCHOR_TOP, 10, 10},
                 {Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_BOTTOM, 5, 5},
                 {Graphics::ANCHOR_CENTER | Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_MIDDLE, 8, 8},
                 {Graphics::ANCHOR_CENTER, 8, 10}};
    for (const auto& c : cases) {
        // Half of 5 is cut to 2, so the centre gives 10 - 2 = 8. The centre wins over the right
        // side if both are set, and a direction without an anchor keeps its 10.
        CHECK(Graphics::GetAnchorPosition(10, 10, 5, 5, c.anchor) == std::pair(c.x, c.y));
        // The version with fractions gives the same whole numbers, not 7.5.
        CHECK(Graphics::GetAnchorPositionF(10, 10, 5, 5, c.anchor) ==
              std::pair(float(c.x), float(c.y)));
    }
}

TEST_CASE("places on the screen with origin, scale, render rectangle and matrices") {
    Screen(400, 300).Repaint([](Graphics& g) {
        CHECK(g.IsGUI());
        CHECK(g.GetTargetWidth() == 400);
        CHECK(g.GetTargetHeight() == 300);
        g.Scale(200);
        CHECK(g.GetScale() == 200);
        g.SetRenderRect(5, 10, 100, 50);
        // The rectangle is multiplied by the scale of 200 percent: the left edge is 5 * 2 = 10 and
        // the right one (5 + 100) * 2 = 210.
        CHECK(Text(g.GetClip()) == "10,20,210,120");
        g.SetOrigin(5, 5);
        // The render rectangle, the origin and the point are added before scaling: (5 + 5 + 1) * 2
        // = 22 and (10 + 5 + 1) * 2 = 32.
        CHECK(g.GetTransPoint(1, 1) == std::pair(22.f, 32.f));
        CHECK(Text(g.GetTransRect(0, 0, 10, 1)) == "20,30,40,32");
        // With true the new origin is added to the old one, 5 + 1 = 6. With false it replaces it.
        g.PushOrigin(1, 1, true);
        CHECK(g.GetOriginX() == 6);
        g.PushOrigin(1, 1, false);
        CHECK(g.GetOriginX() == 1);
        g.Scale(150);
        g.SetRenderRect(10, 20, 100, 50);
        CHECK(Text(g.GetClip()) == "15,30,165,105");
        g.ClearRenderRect();
        CHECK(Text(g.GetClip()) == "0,0,400,300");
        g.Scale(100);

        g.PushMatrix(Matrix::Translate(10, 0));
        // A pushed matrix alone does not count as a local coordinate system;
        // BeginLocalCoordination does.
        CHECK_FALSE(g.CheckLocalCoordinate());
        g.BeginLocalCoordination(1, 1);
        CHECK(g.CheckLocalCoordinate());
        g.EndLocalCoordination();
        g.PushMatrix(Matrix::Scale(2, 2, 0, 0));  // applied first
        // The point is first doubled and then moved by 10, so x is 1 * 2 + 10 = 12. The other
        // order would give 22.
        CHECK(g.GetTransPoint(1, 1) == std::pair(12.f, 2.f));
        // GetMatrix returns the last matrix alone, and GetScreenMatrix the product of all of them.
        CHECK(g.GetMatrix().GetValues() == Matrix::Scale(2, 2, 0, 0).GetValues());
        float x = 1, y = 1;
        g.GetScreenMatrix().MapPoints(x, y);
        CHECK(std::pair(x, y) == std::pair(12.f, 2.f));
        CHECK(Text(g.GetTransRect(1, 1, 2, 2)) == "12,2,16,6");
        g.ClearLocalMatrix();

        // If no matrix was pushed, the matrix is valid for all coordinates until an origin or scale
        // is set.
        g.Scale(200);
        g.SetOrigin(3, 4);
        // The usual matrix holds both scale and origin: (1, 1) goes to ((3 + 1) * 2, (4 + 1) * 2)
        // = (8, 10).
        Matrix usual = g.GetMatrix();
        g.SetMatrix(Matrix::Translate(7, 8));
        CHECK(g.GetTransPoint(1, 1) == std::pair(8.f, 9.f));
        g.SetMatrix(usual);
        CHECK(g.GetTransPoint(1, 1) == std::pair(8.f, 10.f));
        g.SetMatrix(Matrix::Translate(7, 8));
        // Setting the origin drops the matrix that was set before, but the scale of 200 percent
        // still applies.
        g.SetOrigin(0, 0);
        CHECK(g.GetTransPoint(1, 1) == std::pair(2.f, 2.f));
    });
}

TEST_CASE("clips can be made smaller, rounded and restored") {
    Screen(400, 300).Repaint([](Graphics& g) {
        g.SetClipEnable(true);
        g.SetClip(10, 10, 100, 100);
        // The new clip is the part that both areas share. The old one, from 10 to 110, is stored
        // on the stack.
        g.ClipRect(50, 50, 100, 100, true);
        CHECK(Text(g.GetClip()) == "50,50,110,110");
        // This call stores nothing, so the single pop below goes back over both of them.
        g.ClipRect(200, 200, 10, 10, false);  // nothing is visible any more
        CHECK(g.GetRenderRect().width == 0);
        g.PopClip();
        CHECK(Text(g.GetClip()) == "10,10,110,110");
        // GetClip cuts the edges 0.995 and 10.995 to whole numbers, but the render rectangle keeps
        // the fraction.
        g.SetClip(0.995f, 0, 10, 10);
        CHECK(Text(g.GetClip()) == "0,0,10,10");
        CHECK(g.GetRenderRect().x == doctest::Approx(0.995));
        g.ClearClip();
        CHECK(Text(g.GetClip()) == "0,0,400,300");
        g.SetImageClip(1, 2, 3, 4);
        g.ClearImageClip();
        CHECK_FALSE(g.GetImageClip());
        CHECK(g.IsLinearFilter());
        g.LinearFilter(false);
        CHECK_FALSE(g.IsLinearFilter());
        CHECK(g.IsRenderGUIMode());
        g.BeginGLRender(false);
        CHECK(g.IsGLRender());
        CHECK_FALSE(g.IsRenderGUIMode());
        g.EndGLRender(true);
    });
}

TEST_CASE("depths can be scaled and moved to the front, and a flush draws all earlier things") {
    Screen screen(4, 1);
    CHECK(screen.Draw([](Graphics& g) {
        g.BeginGLRender(false);
        MeshManager& meshes = g.GetMeshManager();
        g.SetDepth(3);
        // The depth in the mesh manager may be in another unit, so the test compares such values
        // with each other and not with 3.
        int depth = meshes.GetDepth();
        g.SetDepthScale(200);
        g.SetDepth(3);
        CHECK(meshes.GetDepth() == 2 * depth);
        g.SetDepthScale(100);
        g.PushDepthOffset(2);
        g.SetDepth(1);
        // The offset is added to the depth, and 1 + 2 gives the same as 3 did.
        CHECK(meshes.GetDepth() == depth);
        g.PopDepthOffset();
        meshes.SetDepthLayer(2);
        CHECK(meshes.GetDepthLayer() == 2);
        // The layer counts before the depth, so this pixel stays in front of the red area, which
        // has depth 9 but layer 0.
        g.FillRect(0, 0, 1, 1, Graphics::WHITE);
        meshes.SetDepthLayer(0);
        g.SetDepth(9);
        g.FillRect(0, 0, 3, 1, Graphics::RED);
        g.SetDepth(5);
        // Moves the next area in front of all that was drawn in this layer, so green covers the
        // red with depth 9 although its own depth was set to 5.
        meshes.SetDepthFront();
        g.FillRect(1, 0, 1, 1, Graphics::GREEN);
        // After the flush depths start afresh. Blue with depth 0 covers the third red pixel.
        g.FlushGLRender(true);
        g.SetDepth(0);
        g.FillRect(2, 0, 2, 1, Graphics::BLUE);
        g.EndGLRender(false);
    }) == "wgbb");
    // Each manager is drawn as a whole, and higher numbers are drawn over lower ones.
    CHECK(screen.Draw([](Graphics& g) {
        g.BeginGLRender(false);
        g.SetCurrentMeshManager(1);
        g.SetDepth(0);
        // Both areas cover the second pixel. Red wins there through its manager, despite its lower
        // depth.
        g.FillRect(0, 0, 2, 1, Graphics::RED);
        g.SetCurrentMeshManager(0);
        g.SetDepth(9);
        g.FillRect(1, 0, 2, 1, Graphics::BLUE);
        g.EndGLRender(false);
    }) == "rrb.");
    // The back lies one below the smallest depth, so nothing with a valid depth can be behind it.
    CHECK(MeshManager::GetDepthMin() == MeshManager::GetDepthBack() + 1);
    CHECK(MeshManager::GetDepthMax() == -MeshManager::GetDepthBack());
}

TEST_CASE("an offscreen returns information about itself") {
    Screen screen(8, 2);
    int painted = 0;
    auto picture = Offscreen::CreateOffscreen(
        [&](Graphics& g, Offscreen&) {
            CHECK(Offscreen::IsRendering());
            CHECK_FALSE(g.IsGUI());
            g.FillRect(1, 0, 2, 2, Graphics::WHITE);
            // True is returned the first time and false after that. The blur must still appear
            // when the painter has returned false.
            return painted++ == 0;
        },
        nullptr,
        [] {
            return Offscreen::Layout{4, 2};
        },
        0, 2);
    // Creating it paints nothing; the first RenderAll does.
    CHECK(picture->IsEmpty());
    CHECK(picture->GetDensity() == 2);
    Offscreen::RenderAll();
    CHECK_FALSE(picture->IsEmpty());
    CHECK_FALSE(Offscreen::IsRendering());
    auto shown = [&] {
        // The picture has a density of 2 but is shown in the size of its layout, so 4 letters are
        // enough for its first row.
        return screen.Draw([&](Graphics& g) { g.DrawImage(picture->GetImage(), 0, 0); })
            .substr(0, 4);
    };
    CHECK(shown() == ".ww.");
    picture->SetBlur(1, 1);
    picture->SetBlur(true);
    CHECK(picture->GetBlur());
    Offscreen::RenderAll();  // the same picture, but blurred
    CHECK(painted == 2);
    CHECK(shown() != ".ww.");
    auto pixels = [&] { return picture->GetImage()->GetARGBPixels(0, 0, 4, 2); };
    // Rendering again must not blur the picture again and again. Its pixels have to be the same
    // after the blur was switched off and on.
    for (int i = 0; i < 3; i++) Offscreen::RenderAll();
    auto blurred = pixels();
    for (bool on : {false, true}) {  // each screen over another one switches it again
        picture->SetBlur(on);
        Offscreen::RenderAll();
    }
    CHECK(pixels() == blurred);
    Offscreen::DisposeAll();
    // The image may still be drawn after disposal, but shows nothing.
    CHECK(picture->IsEmpty());
    CHECK(shown() == "....");
}
