/*
 * Draws small scenes and compares the pixels with strings, in which a letter stands for one pixel:
 * r, g, b and w for the colours, a point for black, h for half-bright white and m for blue and red
 * together. The table of looks pairs drawing functions with their expected pictures, and one test
 * hands each pair to CheckLook. The other tests follow a state over several drawings: depth and
 * sections, static layers of offscreens, recovery after errors, pictures that leave memory,
 * unchanged frames and the log. Where a test has a Screen, it comes first, because it creates the
 * renderer.
 */
#include <doctest/doctest.h>

#include <functional>

#include "base/log.h"
#include "base/log_details.h"
#include "expected_errors.h"
#include "graphics/fixture/look.h"
#include "graphics/fixture/screen.h"
#include "graphics/graphics.h"
#include "graphics/image.h"
#include "graphics/material.h"
#include "graphics/mesh_manager.h"
#include "graphics/mesh_record.h"
#include "graphics/offscreen.h"
#include "graphics/render_contents.h"
#include "graphics/renderer.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"
#include "graphics/text_layout.h"
#include "graphics/transform.h"
#include "language/language.h"

using namespace morvo;

namespace {

// The left half is red and blue, the right half green and white.
Ref<Image> Flag() {
    // Made at the first use and then shared by the looks, so a look must not change it. One that
    // needs other settings makes its own picture with Letters.
    static auto flag = Letters(4,
                               "rrgg"
                               "bbww");
    return flag;
}

// The pictures are 8 pixels wide and 6 high, written row by row.
const Look looks[] = {
    {"a filled area and an outline with both its ends",
     [](Graphics& g) {
         g.FillRect(0, 0, 2, 2, Graphics::RED);
         // DrawRect includes its far edge: from 3 with width 3 it covers the four columns 3 to 6.
         // DrawRect2 stays within its size, so 2 x 2 below is a full block.
         g.DrawRect(3, 1, 3, 3, Graphics::WHITE);
         g.DrawRect2(0, 3, 2, 2, Graphics::BLUE);
     },
     "rr......"
     "rr.wwww."
     "...w..w."
     "bb.w..w."
     "bb.wwww."
     "........"},
    {"a translucent outline without width is drawn once",
     [](Graphics& g) { g.DrawRect(1, 1, 0, 3, Graphics::GetColorOfRGB(255, 255, 255, 128)); },
     "........"
     ".h......"
     ".h......"
     ".h......"
     ".h......"
     "........"},
    {"a thin line has both its ends, whichever comes first",
     [](Graphics& g) {
         g.DrawLine(1, 1, 4, 1, 1, Graphics::RED);
         g.DrawLine(4, 3, 1, 3, 1, Graphics::BLUE);
         // A line of width 2 lies on both sides of x = 6, in columns 5 and 6. Unlike the thin
         // lines it stops before its end, so row 5 stays empty.
         g.DrawLine(6, 0, 6, 5, 2, Graphics::WHITE);
     },
     ".....ww."
     ".rrrrww."
     ".....ww."
     ".bbbbww."
     ".....ww."
     "........"},
    {"a picture, a part of it, and both mirrored",
     [](Graphics& g) {
         g.DrawImage(Flag(), 0, 0);
         // The last four numbers choose the part of the picture: 2 x 2 pixels from column 2, which
         // is the green and white half.
         g.DrawImage(Flag(), 6, 0, 2, 0, 2, 2);
         g.SetFlipMode(Graphics::FLIP_HORIZONTAL);
         g.DrawImage(Flag(), 0, 3);
         // The new mode replaces the horizontal one. If both were added, the flag would be
         // mirrored in both directions.
         g.SetFlipMode(Graphics::FLIP_VERTICAL);
         g.DrawImage(Flag(), 4, 3);
     },
     "rrgg..gg"
     "bbww..ww"
     "........"
     "ggrrbbww"
     "wwbbrrgg"
     "........"},
    {"mirrored and enlarged, a picture keeps its place",
     [](Graphics& g) {
         g.SetFlipMode(Graphics::FLIP_HORIZONTAL);
         // The part from column 1 is "rg" over "bw". Only its contents are mirrored, to "gr" over
         // "wb"; the enlarged area still begins at (1, 1).
         g.DrawScaledImage(Flag(), 1, 1, 4, 4, 1, 0, 2, 2);
     },
     "........"
     ".ggrr..."
     ".ggrr..."
     ".wwbb..."
     ".wwbb..."
     "........"},
    {"an image clip shows the part that stands there, mirrored too",
     [](Graphics& g) {
         // The clip is column 1 of the screen, not of the picture. The mirrored flag has green and
         // white there, the plain one red and blue.
         g.PushImageClip(1, 0, 1, 6);
         g.DrawImage(Flag(), 0, 0);
         g.SetFlipMode(Graphics::FLIP_HORIZONTAL);
         g.DrawImage(Flag(), 0, 3);
         g.PopImageClip();
     },
     ".r......"
     ".b......"
     "........"
     ".g......"
     ".w......"
     "........"},
    {"a matrix turns each thing about its own place",
     [](Graphics& g) {
         g.PushMatrix(Matrix::Rotate(90, 2, 1));  // about the centre of the flag
         // The centre (2, 1) counts from the place of the flag, so it is (3, 3) on the screen.
         // Turned, the flag covers columns 2 and 3 and rows 1 to 4.
         g.DrawImage(Flag(), 1, 2);
         g.PopMatrix();
         g.PushMatrix(Matrix::Scale(2, 1, 0, 0));
         // The scale works from the left edge of the rectangle, so it covers 5 to 7. Scaled from
         // the origin of the screen, it would begin at 10 and be outside.
         g.FillRect(5, 0, 1, 2, Graphics::RED);
     },
     ".....rr."
     "..br.rr."
     "..br...."
     "..wg...."
     "..wg...."
     "........"},
    {"settings as new do not cut figures",
     [](Graphics& g) {
         g.SetFigureClipBegin(true);
         // Without this, the next rectangle would be taken as a figure of the clip and not be
         // drawn.
         g.ResetRender();
         g.FillRect(1, 0, 2, 1, Graphics::RED);
     },
     ".rr....."
     "........"
     "........"
     "........"
     "........"
     "........"},
    {"a local origin moves what is drawn and what turns it",
     [](Graphics& g) {
         g.PushMatrix(Matrix::Scale(2, 2, 0, 0));
         g.BeginLocalCoordination(1, 1);
         g.FillRect(0, 0, 1, 1, Graphics::RED);
         // Inside a local origin the matrix works about that origin, not about each thing. This
         // one starts at 1 + 1 * 2 = 3, so it touches the red one only at a corner.
         g.FillRect(1, 1, 1, 1, Graphics::BLUE);
         g.EndLocalCoordination();
     },
     "........"
     ".rr....."
     ".rr....."
     "...bb..."
     "...bb..."
     "........"},
    {"scale, origin and render rectangle",
     [](Graphics& g) {
         g.Scale(200);
         g.SetRenderRect(1, 0, 3, 3);
         g.SetOrigin(1, 1);
         // Render rectangle and origin are added before the scale of 200 percent: x = (-1 + 1 + 1)
         // * 2 = 2 and y = (0 + 1) * 2 = 2.
         g.FillRect(-1, 0, 3, 1, Graphics::RED);
     },
     "........"
     "........"
     "..rrrrrr"
     "..rrrrrr"
     "........"
     "........"},
    {"a clip cuts shapes and pictures; a narrower one inside it keeps to both",
     [](Graphics& g) {
         g.SetClipEnable(true);
         g.PushClip(1, 1, 4, 4);
         g.FillRect(0, 0, 8, 6, Graphics::RED);
         // Together with the outer clip this leaves columns 3 and 4 of rows 2 and 3. The blue of
         // the first flag lies left of it and stays hidden.
         g.ClipRect(3, 2, 5, 2, true);
         g.DrawImage(Flag(), 1, 2);
         g.DrawImage(Flag(), 4, 3);
         g.PopClip();
         // ClipRect put a clip on the stack as PushClip did, so two pops are needed before the
         // white pixel outside both can show.
         g.PopClip();
         g.FillRect(7, 5, 1, 1, Graphics::WHITE);
     },
     "........"
     ".rrrr..."
     ".rrgg..."
     ".rrwr..."
     ".rrrr..."
     ".......w"},
    {"half translucent, added, taken away and dimmed",
     [](Graphics& g) {
         g.FillRect(0, 0, 8, 1, Graphics::BLUE);
         g.SetRenderMode(Graphics::OP_ADD, 255, 255);
         g.FillRect(0, 0, 2, 1, Graphics::RED);  // blue + red
         g.SetRenderMode(Graphics::OP_SUB, 255, 255);
         // Blue taken away from blue leaves black.
         g.FillRect(2, 0, 2, 1, Graphics::BLUE);
         g.SetRenderMode(Graphics::OP_ADD, 128);
         g.FillRect(0, 2, 2, 1, Graphics::WHITE);
         g.SetRenderMode(Graphics::OP_REPL, 128);
         g.FillRect(2, 2, 2, 1, Graphics::WHITE);
         // Back to the normal mode, so that the last white is halved by the alpha of its colour
         // alone. The three ways must give the same half-bright white.
         g.SetRenderMode();
         g.FillRect(4, 2, 2, 1, Graphics::GetColorOfRGB(255, 255, 255, 128));
     },
     "mm..bbbb"
     "........"
     "hhhhhh.."
     "........"
     "........"
     "........"},
    {"tints: towards a colour, and lit by it",
     [](Graphics& g) {
         g.PushBlendMode(Graphics::BLEND_COLOR, Graphics::RED);
         // Towards red with full strength, each pixel becomes red, whatever its own colour.
         g.DrawImage(Flag(), 0, 0);
         g.PopBlendMode();
         g.PushBlendMode(Graphics::BLEND_LIGHT, 128, 128, 128, 255);
         // This part of the flag is its two white pixels. Light multiplies, so 128 makes them half
         // bright.
         g.DrawImage(Flag(), 4, 0, 2, 1, 2, 1);
         g.PopBlendMode();
         g.PushBlendMode(Graphics::BLEND_GRAYSCALE, 0);
         // White has no colour to lose, so it stays white.
         g.DrawImage(Flag(), 0, 3, 2, 1, 2, 1);
     },
     "rrrrhh.."
     "rrrr...."
     "........"
     "ww......"
     "........"
     "........"},
    {"matrices taken out and put in between others",
     [](Graphics& g) {
         g.PushMatrix(Matrix::Translate(0, 3));
         g.PushMatrix(Matrix::Scale(2, 1, 0, 0));
         // The last matrix in the list works first: the rectangle is made two wide, then moved 2
         // to the right, then 3 down.
         g.InsertMatrix(1, Matrix::Translate(2, 0));  // after the scale
         g.FillRect(0, 0, 1, 1, Graphics::RED);
         // Index 0 is the move by 3 down, so the blue rectangle has the same columns as the red
         // one but lies in row 0.
         g.RemoveMatrix(0);
         g.FillRect(0, 0, 1, 1, Graphics::BLUE);
         auto [x, y] = std::pair(1.f, 1.f);
         // The point is changed in place: (1, 1) becomes (1 * 2 + 2, 1) = (4, 1). The white pixel,
         // drawn without matrices, shows it one column further.
         g.GetLocalMatrix().MapPoints(x, y);
         g.ClearLocalMatrix();
         g.FillRect(x + 1, y, 1, 1, Graphics::WHITE);
         g.PopMatrix();
     },
     "..bb...."
     ".....w.."
     "........"
     "..rr...."
     "........"
     "........"},
    {"areas by their corners, and one that no origin moves",
     [](Graphics& g) {
         g.SetOrigin(1, 1);
         g.FillRectPoint(0, 0, 2, 1, Graphics::RED);
         // The second corner is not part of the area: from 3 to 6 gives three columns, which the
         // origin moves to 4, 5 and 6.
         g.DrawRectPoint(3, 0, 6, 3, Graphics::BLUE);
         g.SetColor(Graphics::WHITE);
         g.FillClipRect(0, 5, 2, 1);
     },
     "........"
     ".rr.bbb."
     "....b.b."
     "....bbb."
     "........"
     "ww......"},
    {"triangles in colours of their own, turned about a point and tinted",
     [](Graphics& g) {
         // A corner has its place and then its point in the picture, both in pixels. The triangles
         // name corners by index, and the colours are one for each corner.
         Graphics::Corner corners[] = {{0, 0, 0, 0}, {2, 0, 2, 0}, {2, 2, 2, 2}, {0, 2, 0, 2}};
         int triangles[] = {0, 1, 2, 0, 2, 3};
         int32_t red[] = {Graphics::RED, Graphics::RED, Graphics::RED, Graphics::RED};
         g.DrawPolygons(nullptr, corners, triangles, red);
         g.PushMatrix(Matrix::Rotate(180, 0, 0));
         // Half a turn about (3, 2) takes (0, 0) to (6, 4) and (2, 2) to (4, 2), so the square
         // lands in columns 4 and 5 of rows 2 and 3, with blue on top.
         g.DrawPolygons(Flag(), corners, triangles, {}, std::pair(3.f, 2.f));
         g.PopMatrix();
         g.SetOrigin(0, 4);
         g.PushBlendMode(Graphics::BLEND_COLOR, Graphics::BLUE);
         g.DrawPolygons(nullptr, corners, triangles, red);
     },
     "rr......"
     "rr......"
     "....bb.."
     "....rr.."
     "bb......"
     "bb......"},
    {"a smaller screen in the middle of one that is dimmed",
     [](Graphics& g) {
         g.FillRect(0, 0, 8, 2, Graphics::WHITE);
         // The 4 x 2 screen is centred in 8 x 6, so its origin is at (2, 2). What was drawn before
         // is dimmed, what follows is not.
         g.Screen(4, 2);
         g.FillRect(0, 0, 1, 1, Graphics::RED);
     },
     "hhhhhhhh"
     "hhhhhhhh"
     "..r....."
     "........"
     "........"
     "........"},
    {"a quarter of a picture, seen from its middle",
     [](Graphics& g) { g.DrawImageArc(Letters(4, "rrggrrggbbwwbbww"), 1, 1, 0, 90); },
     "........"
     "...gg..."
     "...gg..."
     "........"
     "........"
     "........"},
    {"a picture laid in tiles", [](Graphics& g) { g.DrawImageRepeat(Flag(), 1, 1, 3, 1, 6, 3); },
     "........"
     ".wbbwwb."
     ".grrggr."
     ".wbbwwb."
     "........"
     "........"},
    {"tiles have the picture's own pixels, also if it is usually drawn smaller",
     [](Graphics& g) {
         auto picture = Letters(4, "rgbw");
         picture->SetStandardResolution(2, 1);
         // Tiles take 4 pixels each, although DrawImage would now show the picture 2 wide. The
         // first tile starts at its column 1, so the row begins with g.
         g.DrawImageRepeat(picture, 0, 0, 1, 0, 8, 1);
     },
     "gbwrgbwr"
     "........"
     "........"
     "........"
     "........"
     "........"},
    {"a matrix scales all tiles together",
     [](Graphics& g) {
         g.PushMatrix(Matrix::Scale(1, 2, 0, 0));
         // The area is 3 high and becomes 6. If each tile were scaled about its own place, the
         // tiles would overlap.
         g.DrawImageRepeat(Flag(), 1, 0, 0, 0, 6, 3);
     },
     ".rrggrr."
     ".rrggrr."
     ".bbwwbb."
     ".bbwwbb."
     ".rrggrr."
     ".rrggrr."},
    {"a clip to figures, one of them taken away",
     [](Graphics& g) {
         g.SetClipEnable(true);
         g.FillRect(0, 5, 8, 1, Graphics::BLUE);
         g.SetFigureClipBegin(true);
         // Between begin and end, figures only shape the clip and are not drawn, so this white is
         // never seen.
         g.FillRect(1, 1, 6, 3, Graphics::WHITE);
         // From here on, figures are taken out of the clip: the flag leaves a hole of 4 x 2 in the
         // area.
         g.SetFigureClipMode(false);
         g.DrawImage(Flag(), 2, 1);
         g.SetFigureClipEnd();
         g.FillRect(0, 0, 8, 6, Graphics::RED);
         g.ClearFigureClip();
         g.FillRect(0, 0, 1, 1, Graphics::GREEN);
     },
     "g......."
     ".r....r."
     ".r....r."
     ".rrrrrr."
     "........"
     "bbbbbbbb"},
    {"contents are drawn about their place, tinted and turned as a whole",
     [](Graphics& g) {
         RenderContents flag(
             [](Graphics& g, const RectF& area) {
                 g.FillRect(area.x, area.y, area.width, area.height, Graphics::WHITE);
                 g.FillRect(area.x, area.y, 1, 1, Graphics::GREEN);
             },
             {1, 0, 3, 1}, Graphics::BLEND_LIGHT, Graphics::RED);
         // Red light leaves nothing of the green pixel at column 1, which turns black, and makes
         // the two white ones red.
         flag.Draw(g, 0, 0);
         flag.BlendMode = Graphics::BLEND_NONE;
         g.PushMatrix(Matrix::Rotate(90, 0, 0));
         // A quarter turn puts the contents, 1 to 4 right of their place, 1 to 4 below it: from
         // (6, 1) they fill column 5 from row 2 to row 4.
         flag.Draw(g, 6, 1);
         g.PopMatrix();
     },
     "..rr...."
     "........"
     ".....g.."
     ".....w.."
     ".....w.."
     "........"},
    {"a clear takes no notice of clip and depth",
     [](Graphics& g) {
         g.SetClipEnable(true);
         g.PushClip(1, 1, 2, 2);
         g.SetDepth(5);
         g.GLClear(false, true, false, Graphics::BLUE);
         g.SetDepth(0);
         // The clip is still set, so only 2 x 2 pixels turn red, while the clear reached the whole
         // screen.
         g.FillRect(0, 0, 8, 6, Graphics::RED);
     },
     "bbbbbbbb"
     "brrbbbbb"
     "brrbbbbb"
     "bbbbbbbb"
     "bbbbbbbb"
     "bbbbbbbb"},
    {"what lies outside or has no picture draws nothing",
     [](Graphics& g) {
         g.DrawImage(Flag(), -9, -9);
         // The part begins outside the 4 x 2 flag, so there is nothing to show, although the
         // target is on the screen.
         g.DrawImage(Flag(), 2, 2, 9, 9, 2, 2);
         g.DrawImage(nullptr, 0, 0);
         g.FillRect(3, 3, 0, 5, Graphics::RED);
     },
     "........"
     "........"
     "........"
     "........"
     "........"
     "........"},
};

}  // namespace

TEST_CASE("pictures look the same when drawn directly, in a section and into an offscreen") {
    ExpectedErrors missingPictures;
    for (const Look& look : looks) CheckLook(look);
}

TEST_CASE("the depth decides in a section, and the order of drawing outside of one") {
    Screen screen(4, 1);
    auto draw = [](Graphics& g) {
        // Layers come before depth: red is drawn first and lies in the higher layer, so it covers
        // white with depth 10.
        g.GetMeshManager().SetDepthLayer(1);
        g.FillRect(0, 0, 1, 1, Graphics::RED);
        g.GetMeshManager().SetDepthLayer(0);
        g.GetMeshManager().SetDepth(10);
        g.FillRect(0, 0, 3, 1, Graphics::WHITE);
        g.GetMeshManager().SetDepth(5);
        g.FillRect(0, 0, 4, 1, Graphics::BLUE);
        // With true, even 900 stays behind depth 5: green shows nowhere in the section, but covers
        // everything outside of one.
        g.GetMeshManager().SetDepth(900, true);
        g.FillRect(0, 0, 4, 1, Graphics::GREEN);
    };
    CHECK(screen.Draw(draw) == "gggg");
    CHECK(screen.Draw([&](Graphics& g) {
        g.BeginGLRender(true);
        draw(g);
        g.EndGLRender(false);
    }) == "rwwb");
}

TEST_CASE("a higher render queue covers the others of its layer; SetDepthFront covers all before") {
    Screen screen(4, 1);
    CHECK(screen.Draw([](Graphics& g) {
        g.BeginGLRender(true);
        // Red keeps pixel 0 through its queue, although white comes later with depth 70.
        g.PushRenderQueue(3);
        g.FillRect(0, 0, 1, 1, Graphics::RED);
        g.PopRenderQueue();
        MeshManager& order = g.GetMeshManager();
        order.SetDepth(70);
        g.FillRect(0, 0, 2, 1, Graphics::WHITE);
        order.SetDepth(20);
        // This overrides the 20 set just before: blue covers white, whose depth is 70.
        order.SetDepthFront();
        g.FillRect(1, 0, 2, 1, Graphics::BLUE);
        g.EndGLRender(false);
    }) == "rbb.");
}

TEST_CASE("a section is moved as a whole, except for its texts") {
    Screen screen(4, 1);
    CHECK(screen.Draw([](Graphics& g) {
        g.BeginGLRender(true);
        g.SetGLMatrix(Transform().Translate({2, 0, 0}));
        g.FillRect(0, 0, 1, 1, Graphics::RED);
        g.EndGLRender(false);
        // The matrix belongs to the section that has ended, so blue stays at 0.
        g.FillRect(0, 0, 1, 1, Graphics::BLUE);
    }) == "b.r.");
}

TEST_CASE("people are drawn behind, beside and in front of the houses of the static layer") {
    Screen screen(6, 1);
    int houses = 0, personDepth = 0;
    Ref<MeshRecord> house;
    // The first function draws the people at each Render. The second draws the static layer, which
    // is then kept, so its counter must stay at 1 until the layer is asked for again.
    auto town = Offscreen::CreateOffscreen(
        [&](Graphics& g, Offscreen& o) {
            o.Clear(Graphics::BLACK);
            g.GetMeshManager().SetDepth(personDepth);
            g.FillRect(2, 0, 2, 1, Graphics::RED);
            return true;
        },
        [&](Graphics& g, Offscreen&) {
            houses++;
            g.GetMeshManager().SetDepth(0);
            g.FillRect(0, 0, 6, 1, Graphics::GREEN);
            g.GetMeshManager().SetDepth(20);
            // The record begins after the ground, so deleting it takes away the house alone.
            g.BeginMeshRecord();
            g.FillRect(3, 0, 2, 1, Graphics::BLUE);
            house = g.EndMeshRecord();
            return true;
        },
        [] {
            return Offscreen::Layout{6, 1};
        });
    auto look = [&](int depth) {
        personDepth = depth;
        town->Render();
        return screen.Draw([&](Graphics& g) { g.DrawImage(town->GetImage(), 0, 0); });
    };
    // Depth 10 lies between the ground at 0 and the house at 20: the person covers pixel 2, but
    // the house covers the person at pixel 3.
    CHECK(look(10) == "ggrbbg");
    CHECK(look(30) == "ggrrbg");
    town->SetStaticsTransform(-2, 0, 0, 1, 1);  // the ground scrolls, the person does not
    // The house has moved from 3 and 4 to 1 and 2, so now it hides the left half of the person.
    // The ground ends at 4.
    CHECK(look(10) == "gbbr..");
    CHECK(house->Delete());  // only this house is removed from the layer
    CHECK(look(10) == "ggrr..");
    CHECK(houses == 1);
    auto old = house;
    town->RenderStatics();
    // RenderStatics builds the layer anew. The old record belongs to things that are gone, so
    // there is nothing to delete.
    CHECK_FALSE(old->Delete());
    CHECK(look(10) == "gbbr..");
}

TEST_CASE("a layer accepts new things after others were deleted from it") {
    QuadList layer;
    auto build = [&](float x) {
        layer.BeginRecord();
        // The x of the first corner serves as a mark, by which each thing is recognized after the
        // list was packed.
        layer.Add({}, 0)->x = x;
        return layer.EndRecord();
    };
    auto house = build(1), tree = build(2);
    house->Delete();
    // This closes the gap that the house left, so the tree moves to its place in the list.
    layer.RemoveDeleted();
    auto well = build(3);
    REQUIRE(layer.Items().size() == 2);
    CHECK(layer.Corners(layer.Items()[0])->x == 2);
    CHECK(layer.Corners(layer.Items()[1])->x == 3);
    // The well was recorded after the list was packed. Its record must point to the new place;
    // otherwise this would remove the tree or nothing.
    well->Delete();
    layer.RemoveDeleted();
    REQUIRE(layer.Items().size() == 1);
    CHECK(layer.Corners(layer.Items()[0])->x == 2);
}

TEST_CASE("static layers can be extended, drawn again and moved one by one") {
    Screen screen(6, 1);
    // Gives a function that draws one pixel. It captures by value, because it is called after this
    // one has returned.
    auto at = [](int x, int32_t color, int depth = 0) {
        return [=](Graphics& g, Offscreen&) {
            g.GetMeshManager().SetDepth(depth);
            g.FillRect(float(x), 0, 1, 1, color);
            return true;
        };
    };
    int grounds = 0;
    auto town = Offscreen::CreateOffscreen(
        [](Graphics&, Offscreen& o) {
            o.Clear(Graphics::BLACK);
            return true;
        },
        [&](Graphics& g, Offscreen&) {
            grounds++;
            g.GetMeshManager().SetDepth(5);
            g.FillRect(0, 0, 4, 1, Graphics::GREEN);
            return true;
        },
        [] {
            return Offscreen::Layout{6, 1};
        });
    auto look = [&] {
        town->Render();
        return screen.Draw([&](Graphics& g) { g.DrawImage(town->GetImage(), 0, 0); });
    };
    // This comes before the first Render. The ground must still be drawn, and only once, as the
    // counter shows.
    town->RenderAlterStatics(at(1, Graphics::BLUE, 9));
    town->RenderAlterStatics(at(2, Graphics::BLUE, 1));  // behind the ground
    CHECK(look() == "gbgg..");
    CHECK(grounds == 1);

    // Many houses are added and removed. The tower stays, so its record must stay valid.
    Ref<MeshRecord> tower, house;
    // The house of the last round is deleted each time, so one remains: round 39 puts it at 39 % 4
    // = 3. The tower comes in round 3 and has to survive the 36 rounds after it.
    for (int i = 0; i < 40; i++) {
        town->RenderAlterStatics([&](Graphics& g, Offscreen& o) {
            if (house) house->Delete();
            g.BeginMeshRecord();
            at(i % 4, Graphics::RED, 9)(g, o);
            house = g.EndMeshRecord();
            if (i != 3) return true;
            g.BeginMeshRecord();
            at(5, Graphics::WHITE, 9)(g, o);
            tower = g.EndMeshRecord();
            return true;
        });
    }
    CHECK(look() == "gbgr.w");
    // A combined record deletes the things of both at once.
    CHECK(MeshRecord::Combine(house, tower)->Delete());
    CHECK(look() == "gbgg..");

    town->RenderMultiStatics(
        1, [&](Graphics& g, Offscreen& o, int) { return at(0, Graphics::WHITE, 7)(g, o); });
    town->SetMultiStaticsTransform(1, 3, 0, 0, 1, 1);
    // The white pixel has moved from 0 to 3, where its depth 7 is above the ground at 5. At 1 it
    // is hidden by blue with depth 9.
    CHECK(look() == "gbgw..");
    town->SetMultiStaticsTransform(1, 1, 0, 0, 1, 1);
    CHECK(look() == "gbgg..");  // behind the thing at the same place
    town->RenderMultiStatics(
        1, [&](Graphics& g, Offscreen& o, int) { return at(1, Graphics::RED, 7)(g, o); });
    // Drawing the layer again replaces its contents but keeps its transform: the red pixel at 1
    // moves by 1 and shows at 2.
    CHECK(look() == "gbrg..");
    CHECK(grounds == 1);
}

TEST_CASE("an offscreen with more pixels than its layout looks the same, only finer") {
    Screen screen(8, 2);
    auto fine = Offscreen::CreateOffscreen(
        [](Graphics& g, Offscreen& o) {
            o.Clear(Graphics::BLACK);
            g.GetMeshManager().SetDepth(9);
            g.FillRect(0, 0, 1, 1, Graphics::RED);
            // What was collected so far is drawn here, so depth is no longer compared with what
            // follows.
            o.Flush();
            g.FillRect(0.5f, 0, 1, 1, Graphics::BLUE);  // above, although its depth is behind
            return true;
        },
        nullptr,
        [] {
            return Offscreen::Layout{4, 1};
        },
        0, 2);
    // The move is in units of the layout, so 1 means two pixels in this offscreen.
    fine->SetDynamicsTransform(1, 0, 0, 1, 1);
    fine->Render();
    CHECK(fine->GetWidth() == 8);
    CHECK(screen.Draw([&](Graphics& g) { g.DrawImage(fine->GetImage(), 0, 0); }).substr(0, 4) !=
          "....");
    // At double scale each pixel of the offscreen shows. Red covers 1 to 2 in the layout, so
    // pixels 2 and 3; blue covers 1.5 to 2.5, so pixels 3 and 4.
    CHECK(screen.Draw([&](Graphics& g) {
        g.Scale(200);
        g.DrawImage(fine->GetImage(), 0, 0);
    }) == "..rbb.....rbb...");
    CHECK(Offscreen::AdjustDensity(1, 1, 3) == 3);
    // A side of 3000 would become 9000 at density 3, so the density is lowered.
    CHECK(Offscreen::AdjustDensity(3000, 20, 3) == 1);
}

TEST_CASE("an offscreen without a size function has the size that was set") {
    Screen screen(4, 1);
    // The rectangle is larger than each size used below, so the red part shows how large the
    // offscreen is.
    auto sign = Offscreen::CreateOffscreen(
        [](Graphics& g, Offscreen&) { return g.FillRect(0, 0, 9, 9, Graphics::RED), true; }, {},
        {});
    auto look = [&] {
        sign->Render();
        return screen.Draw([&](Graphics& g) { g.DrawImage(sign->GetImage(), 0, 0); });
    };
    sign->Render();
    // Render without a size must leave the offscreen empty rather than fail.
    CHECK(sign->IsEmpty());
    CHECK(sign->Resize({2, 1}));
    CHECK(look() == "rr..");
    auto image = sign->GetImage();
    // Resize tells whether it made a new image. The same size keeps the old one unless it is
    // forced, and after Dispose nothing is made.
    CHECK_FALSE(sign->Resize({2, 1}));
    CHECK(sign->GetImage() == image);
    CHECK(sign->Resize({2, 1}, true));
    CHECK(sign->GetImage() != image);
    CHECK(sign->Resize({3, 1}));
    CHECK(look() == "rrr.");
    sign->Dispose();
    CHECK_FALSE(sign->Resize({2, 1}));
}

TEST_CASE("an enlarged offscreen has soft or sharp edges, as its layout says") {
    Screen screen(4, 1);
    auto flag = Offscreen::CreateOffscreen(
        [](Graphics& g, Offscreen&) { return g.DrawImage(Letters(3, "rgb"), 0, 0), true; }, {}, {});
    auto enlarged = [&](Image::Filter filter) {
        flag->Resize({.width = 3, .height = 1, .filter = filter});
        flag->Render();
        return screen.Draw(
            [&](Graphics& g) { g.DrawScaledImage(flag->GetImage(), 0, 0, 4, 1, 0, 0, 3, 1); });
    };
    // The two middle pixels are mixtures, for which there is no letter.
    CHECK(enlarged(Image::Filter::Bilinear) == "r??b");
    // The centres of the four pixels fall at 0.375, 1.125, 1.875 and 2.625 of the picture, so they
    // take its pixels 0, 1, 1 and 2.
    CHECK(enlarged(Image::Filter::Point) == "rggb");
}

TEST_CASE("after an error, a static layer is drawn again with the next picture") {
    Screen screen(6, 1);
    bool broken = true;
    auto town = Offscreen::CreateOffscreen(
        [](Graphics& g, Offscreen&) {
            g.GetMeshManager().SetDepth(10);
            g.FillRect(1, 0, 2, 1, Graphics::GREEN);
            return true;
        },
        [&](Graphics& g, Offscreen&) {
            g.GetMeshManager().SetDepth(20);
            g.FillRect(2, 0, 2, 1, Graphics::BLUE);
            // The error comes between the house and the ground, so the layer is left half drawn.
            if (broken) throw std::runtime_error("a house without a picture");
            g.GetMeshManager().SetDepth(0);
            g.FillRect(0, 0, 6, 1, Graphics::RED);
            return true;
        },
        [] {
            return Offscreen::Layout{6, 1};
        });
    auto look = [&](Graphics& g) {
        // An error while drawing must not leave the Graphics of the offscreen as the current one.
        CHECK(Graphics::GetCurrent() == &g);
        g.DrawImage(town->GetImage(), 0, 0);
    };
    CHECK_THROWS(town->Render());
    // Neither the half layer nor the green person may show after the error.
    CHECK(screen.Draw(look) == "......");
    broken = false;
    town->Render();
    CHECK(screen.Draw(look) == "rgbbrr");
    broken = true;
    screen.Draw([&](Graphics& g) {
        // Here the error happens while the screen itself is being drawn, so its Graphics must be
        // the current one again at once.
        CHECK_THROWS(town->RenderStatics());
        CHECK(Graphics::GetCurrent() == &g);
    });
    broken = false;
    // RenderStatics failed, so this Render has to draw the layer again by itself. The old one is
    // not taken as finished.
    town->Render();
    CHECK(screen.Draw(look) == "rgbbrr");
}

TEST_CASE("letters keep their colour under a tint") {
    Screen screen(8, 12);
    CHECK(screen
              .Draw([](Graphics& g) {
                  g.PushBlendMode(Graphics::BLEND_COLOR, Graphics::RED);
                  // The same tint turns a picture fully red, but white pixels must remain in the
                  // letter.
                  g.DrawString("5", 0, 0, 17, Graphics::WHITE);
              })
              .find('w') != std::string::npos);
}

TEST_CASE("letters are translucent also if other things are added or subtracted") {
    Screen screen(8, 12);
    auto letter = [&](int op, int src) {
        return screen.Draw([&](Graphics& g) {
            g.FillRect(0, 0, 8, 12, Graphics::BLUE);
            g.SetRenderMode(op, src, 255);
            // The colours are chosen to show the difference: adding black to blue would leave
            // blue, and taking red from blue would too. Black or red pixels appear only if the
            // letter is laid over the ground.
            g.DrawString("5", 0, 0, 17, op == Graphics::OP_ADD ? Graphics::BLACK : Graphics::RED);
        });
    };
    CHECK(letter(Graphics::OP_ADD, 255).find('.') != std::string::npos);
    CHECK(letter(Graphics::OP_SUB, 255).find('r') != std::string::npos);
}

TEST_CASE("an error in one text does not change the next texts") {
    Screen screen(60, 12);
    Language::Set(Language::ENGLISH);
    auto red = [&](const std::function<void(Graphics&)>& draw) {
        auto pixels = screen.Pixels(draw);
        // Only full red counts. Red is the lowest byte of a pixel here and alpha the highest.
        return std::count(pixels.begin(), pixels.end(), 0xFF0000FFu);
    };
    // One layer, one frame, and a picture that is missing in its set.
    constexpr uint8_t kSet[] = {0, 1, 0, 1, 0, 1, 0, 0, 0, 0, 0, 0, 0, 0,
                                0, 0, 0, 8, 0, 8, 0, 0, 0, 0, 0, 0, 0, 0};
    ResourceManager lacking;
    auto coin = std::make_shared<Seb>(kSet);
    coin->SetManager(&lacking);
    TextLayout::AddPictograph("coin", coin, 0, 1, 0, 0, 0);
    // Shows first that a red text gives red pixels; without it, the zero counts below would prove
    // nothing.
    CHECK(red([](Graphics& g) { g.DrawStringBold2("5", 2, 0, Graphics::RED); }) > 0);
    CHECK(red([](Graphics& g) {
              CHECK_THROWS(g.DrawStringBold2("<pic=coin>", 2, 0, Graphics::RED));
              // This text names no colour. Red pixels would mean that the colour of the failed
              // text was left behind.
              g.DrawString2("5", 2, 0);
          }) == 0);
    screen.Draw([](Graphics& g) {
        g.PushMatrix(Matrix::Scale(2, 2, 0, 0));
        // Puts the settings that a text may change into one string, so that a single comparison
        // covers them.
        auto settings = [&] {
            auto clip = g.GetClip();
            return fmt::format("{} {} {} {} {}", clip.right, g.GetFont().GetSize(),
                               g.GetRenderModeSrcRatio(), g.GetTransPoint(1, 1).first,
                               g.GetColor());
        };
        std::string before = settings();
        // The size is changed to 24 before the missing picture raises the error, so the old font
        // has to be restored on the way out.
        CHECK_THROWS(TextLayout::Draw(g, "<si=24>5<pic=coin>", 2, 0, 9, 9, 7, 1, kTopLeft));
        CHECK(settings() == before);
    });
    CHECK(red([](Graphics& g) {
              // Nothing switches this on again here. The next picture has to begin with visible
              // pictographs by itself.
              TextLayout::SetPictographVisible(false);
              g.DrawString2("5", 2, 0);
          }) == 0);
    screen.Draw([](Graphics&) { CHECK(TextLayout::IsPictographVisible()); });
    // Pictographs are registered for all texts, but the manager that the coin points to ends with
    // this test.
    TextLayout::RemovePictograph("coin");
}

TEST_CASE("pictures without alpha are never transparent, and offscreens change only by drawing") {
    Screen screen(4, 1);
    auto shown = [&](const Ref<Image>& image) {
        return screen.Draw([&](Graphics& g) {
            g.FillRect(0, 0, 4, 1, Graphics::WHITE);
            g.DrawImage(image, 1, 0);
        });
    };
    auto background = Image::CreateImage(2, 1, Image::Format::RGB24);
    CHECK(shown(background) == "w..w");
    // The alpha given here is zero, yet the blue must cover the white ground, because the format
    // has no alpha.
    background->Clear(0x000000FF);
    CHECK(shown(background) == "wbbw");
    Offscreen::Render(background, [](Graphics& g, Offscreen&) {
        g.FillRect(0, 0, 1, 1, Graphics::RED);
        return true;
    });
    // The second pixel is black and not blue, so drawing into the picture starts from an empty
    // one.
    CHECK(shown(background) == "wr.w");

    auto offscreen = Offscreen::CreateOffscreen(nullptr, nullptr, [] {
        return Offscreen::Layout{2, 1};
    });
    offscreen->Render();
    CHECK_THROWS(offscreen->GetImage()->Clear(-1));
    CHECK_THROWS(offscreen->GetImage()->SetARGBPixels(0, 0, 1, 1, std::array{-1}));
}

TEST_CASE("a picture that is stored in blocks is drawn completely") {
    Screen screen(4, 1);
    // Two blocks of 2 x 1. Each of them shows the pixels at the place of the other one.
    constexpr uint8_t kBlocks[] = {2, 1,    2,    1,                                   //
                                   1, 0xFF, 0xFF, 0, 0, 0, 0, 0, 2, 0, 0, 0, 2, 0, 1,  //
                                   1, 0xFF, 0xFF, 0, 0, 0, 0, 0, 0, 0, 0, 0, 2, 0, 1};
    auto picture = Letters(4, "rrgg");
    CHECK_FALSE(picture->HasOptimize());
    picture->LoadOptimize(kBlocks, {});
    CHECK(picture->HasOptimize());
    auto shown = [&] { return screen.Draw([&](Graphics& g) { g.DrawImage(picture, 0, 0); }); };
    // The swapped halves prove that the blocks are used and not the stored pixels in their own
    // order.
    CHECK(shown() == "ggrr");
    picture->SetStandardResolution(2, 1);
    // With half the standard width, the blocks shrink together with the picture.
    CHECK(shown() == "gr..");
}

TEST_CASE("a picture is loaded again after it was removed from memory") {
    Screen screen(4, 2);
    // The flag is made from PNG data, from which it can be decoded again; its pixels alone would
    // be lost.
    auto flag = Image::Create(Letters(4, "rrggbbww")->EncodeToPNG());
    auto other = Letters(4, "wwwwwwww");
    flag->SetExpiration(true, 2);
    auto show = [&](const Ref<Image>& image) {
        return screen.Draw([&](Graphics& g) { g.DrawImage(image, 0, 0); });
    };
    CHECK(show(flag) == "rrggbbww");
    // Frames in which the flag is not drawn, so that it expires.
    for (int frame = 0; frame < 5; frame++) screen.Draw([](Graphics&) {});
    CHECK(show(other) == "wwwwwwww");  // uses the place of the flag
    CHECK(show(flag) == "rrggbbww");
}

TEST_CASE("a static layer keeps the pictures that it shows, however they were drawn") {
    Screen screen(4, 1);
    using Way = std::function<void(Graphics&, const Ref<Image>&)>;
    const Graphics::Corner corners[] = {{0, 0, 0, 0}, {4, 0, 4, 0}, {4, 1, 4, 1}, {0, 1, 0, 1}};
    const int triangles[] = {0, 1, 2, 0, 2, 3};
    // Each way reaches the mesh by another call, the last one by the mesh builder itself. All have
    // to make the layer hold on to the picture.
    for (const Way& way : {
             Way([](Graphics&g, auto&image) { g.DrawImage(image, 0, 0); }),
             Way([&](Graphics&g, auto&image) { g.DrawPolygons(image, corners, triangles); }),
             Way([](Graphics&g, auto&image) { g.DrawImageArc(image, 0, 0, 0, 360); }),
             Way([](Graphics&g, auto&image) {
                 auto material = MaterialManager::GetInstance().GetMaterial(g, {.image = image});
                 g.GetMeshManager().GetMeshBuilder(material).AddQuad({0, 0, 4, 1}, 0, 0, 1, 1);
             }),
         }) {
        screen.Draw([](Graphics&) {});  // frees the places of the last case
        auto flag = Letters(4, "rgbw");
        auto layer = Offscreen::CreateOffscreen(
            {}, [&](Graphics& g, Offscreen&) { return way(g, flag), true; },
            [] {
                return Offscreen::Layout{4, 1};
            });
        auto look = [&] {
            layer->Render();
            return screen.Draw([&](Graphics& g) { g.DrawImage(layer->GetImage(), 0, 0); });
        };
        CHECK(look() == "rgbw");
        // The layer is now the only one that still needs the pixels. The empty frame after it
        // gives the renderer the chance to free their place.
        flag->Dispose();
        screen.Draw([](Graphics&) {});
        auto other = Letters(4, "mmmm");
        other->Use();  // uses the place of the flag
        // The layer is not built anew, so it still refers to the old place. If that had been given
        // away, "mmmm" would appear.
        CHECK(look() == "rgbw");
    }
}

TEST_CASE("a frame without changes is not drawn again") {
    Screen screen(8, 8);  // creates the renderer
    Gpu& gpu = Renderer::Get().gpu;
    // A Graphics of its own, so that isDrawn controls the whole frame from BeginPaint to EndFrame.
    Graphics g;
    auto picture = Image::CreateImage(4, 4);
    auto isDrawn = [&](float x) {
        uint64_t before = gpu.changes;
        g.BeginPaint(64, 64, 0);
        g.DrawImage(picture, x, 0);
        g.EndPaint();
        Renderer::Get().EndFrame();
        return gpu.changes != before;
    };
    // The result is not checked: this frame only gives the next one something to be compared with.
    isDrawn(0);
    CHECK(isDrawn(1));
    CHECK_FALSE(isDrawn(1));
    CHECK(isDrawn(2));
    // The calls of the next frame are the same as before, so the change in the picture itself must
    // cause the drawing.
    picture->SetARGBPixels(0, 0, 1, 1, std::array{-1});
    CHECK(isDrawn(2));
    CHECK_FALSE(isDrawn(2));
}

TEST_CASE("the log of a frame counts each picture, and starts again after it was read") {
    Screen screen(8, 2);
    auto flag = Letters(4, "rrggbbww"), other = Letters(1, "w");
    flag->SetName("flag.png");
    auto draw = [&] {
        screen.Repaint([&](Graphics& g) {
            g.DrawImage(flag, 0, 0);
            g.DrawImage(flag, 4, 0);
            // This lies outside the 8 x 2 screen but is counted all the same. The picture has no
            // name, so it is listed under an empty one.
            g.DrawImage(other, 9, 9);
        });
    };
    // Drawn before the log starts, so it must not appear in the counts.
    draw();
    Log::StartLogDrawCall();
    draw();
    CHECK(Log::EndLogDrawCall() == std::map<std::string, int>{{"", 1}, {"flag.png", 2}});
    // The log has ended, so this frame leaves nothing to read.
    draw();
    CHECK(Log::EndLogDrawCall().empty());

    Log::StartLogMesh();
    screen.Repaint([&](Graphics& g) {
        g.SetOrigin(1, 0);
        g.DrawImage(flag, 2, 1);
    });
    auto meshes = Log::EndLogMesh();
    REQUIRE(meshes.size() == 1);
    CHECK(meshes[0].Image == "flag.png");
    // The log has the place after the origin was added: 2 + 1 = 3.
    CHECK(meshes[0].X == 3);
    CHECK(meshes[0].Y == 1);
}
