/*
 * Sprite sets are built here as bytes in memory, loaded into Seb objects and drawn on a small
 * screen, whose pixels are compared with pictures made of letters. MakeSeb writes the bytes, and
 * Set joins the result with a manager that holds a small source picture. The later tests also ask
 * a set for its bounds, pixels, flips and depths. Seb numbers in calls to the manager are places
 * in its list of sets, so a test fills that list before it draws through the manager.
 */
#include "graphics/seb.h"

#include <doctest/doctest.h>

#include <functional>

#include "graphics/fixture/look.h"
#include "graphics/fixture/screen.h"
#include "graphics/graphics.h"
#include "graphics/image.h"
#include "graphics/resource_manager.h"
#include "io/stream.h"

using namespace morvo;

namespace {

// The only piece of a layer, from the first frame to the last.
struct Piece {
    // The tests name these fields in designated initializers, which C++ accepts only in the order
    // of declaration. Moving a field breaks them. For a picture, u and v are the corner of the
    // part that is shown. For a hidden line they lead from x, y to a second point.
    int texId = 0, x = 0, y = 0, u = 0, v = 0, w = 0, h = 0, blend = 0;
    uint32_t color = 0;
};

// Writes one layer for each piece, with two key frames that hold the same values, at frame 0 and
// at frame frames - 1. The piece therefore stays the same for the whole time. The order and width
// of the fields must match what the Seb constructor reads, because the bytes carry no field names.
Ref<Seb> MakeSeb(const std::vector<Piece>& layers, int frames = 2) {
    OutputStream out;
    out.Put<uint8_t>(0xFF);
    // The counts and all coordinates are cut to 16 bits, so larger numbers in a test would arrive
    // changed.
    out.Put<int16_t>(int16_t(layers.size()));
    out.Put<int16_t>(int16_t(frames));
    for (const Piece& p : layers) {
        out.Put<int16_t>(2);
        for (int frame : {0, frames - 1}) {
            for (int value : {frame, p.texId, p.x, p.y}) out.Put<int16_t>(int16_t(value));
            out.Put<uint8_t>(uint8_t(p.blend));
            // Which fields follow depends on the kind of piece. A picture has a colour only if it
            // is blended, while the ids from -6 to -2 have one in any case. Leaving a field out or
            // adding one would shift everything after it.
            if ((p.texId >= 0 && p.blend) || (p.texId <= -2 && p.texId >= -6))
                out.Put<uint32_t>(p.color);
            // Pictures and hidden lines both need a second pair of coordinates. The other kinds go
            // straight on to their size.
            if (p.texId >= 0 || p.texId == Seb::TEXID_HIDELINE)
                for (int value : {p.u, p.v}) out.Put<int16_t>(int16_t(value));
            for (int value : {p.w, p.h}) out.Put<int16_t>(int16_t(value));
            // One more byte ends the entry of a picture; the other kinds do not have it.
            if (p.texId >= 0) out.Put<uint8_t>(0);
        }
    }
    return std::make_shared<Seb>(out.ToByteArray());
}

// A set with the picture "rgb / bwr". Its sprites show parts of this picture.
struct Set {
    Set() { manager.img = {Letters(3, "rgbbwr")}; }
    Ref<Seb> Make(const std::vector<Piece>& layers, int frames = 2) {
        auto seb = MakeSeb(layers, frames);
        // The Seb keeps the address of this manager, so the Set must live as long as its sprites
        // are drawn and must not be moved in the meantime.
        seb->SetManager(&manager);
        return seb;
    }
    // Each expected picture is one string of 6 rows with 8 letters.
    Screen screen{8, 6};
    ResourceManager manager;
};

}  // namespace

TEST_CASE("a piece can fill an area in several ways") {
    Set set;
    // The piece shows the whole picture of 3 x 2 pixels at the drawing point.
    auto seb = set.Make({{.w = 3, .h = 2}});
    using W = Seb::WrapModes;
    auto wrapped = [&](float w, float h, W across, W down) {
        // The inner function copies its values, since the parameters of the outer one are gone
        // when the drawing happens.
        return [=](Graphics& g) { seb->DrawRect(g, 0, 0, w, h, 0, across, down); };
    };
    // The piece is 3 wide, so tiles over a width of 7 give rgb, rgb and a cut r. A height of -1
    // stands for the piece's own height. DrawRatio with 200 and 50 percent fills 6 x 1 pixels with
    // tiles, whereas the wrap mode Ratio stretches. Magnify to 2 x 4 doubles the rows, but cuts
    // the width after 2 pixels, because 2 is less than 3. Clamp to 5 x 4 repeats the last column
    // and row to fill the rest.
    const Look looks[] = {
        {"in tiles, the last ones cut", [&](Graphics& g) { seb->DrawRepeat(g, 0, 0, 7, 3, 0); },
         "rgbrgbr."
         "bwrbwrb."
         "rgbrgbr."
         "........"
         "........"
         "........"},
        {"in tiles of one row", [&](Graphics& g) { seb->DrawRepeatLayer(g, 1, 0, 5, -1, 0, 0); },
         ".rgbrg.."
         ".bwrbw.."
         "........"
         "........"
         "........"
         "........"},
        {"so many percent of its size", [&](Graphics& g) { seb->DrawRatio(g, 0, 0, 200, 50, 0); },
         "rgbrgb.."
         "........"
         "........"
         "........"
         "........"
         "........"},
        {"nothing of it", [&](Graphics& g) { seb->DrawRatioLayer(g, 0, 0, 200, 0, 0, 0); },
         "........"
         "........"
         "........"
         "........"
         "........"
         "........"},
        {"repeated as a wrap mode", wrapped(4, 3, W::Repeat, W::Repeat),
         "rgbr...."
         "bwrb...."
         "rgbr...."
         "........"
         "........"
         "........"},
        {"stretched as a whole", wrapped(6, 4, W::Scale, W::Scale),
         "rrggbb.."
         "rrggbb.."
         "bbwwrr.."
         "bbwwrr.."
         "........"
         "........"},
        {"magnified, but never made smaller", wrapped(2, 4, W::Magnify, W::Magnify),
         "rg......"
         "rg......"
         "bw......"
         "bw......"
         "........"
         "........"},
        {"magnified by percent", wrapped(200, -1, W::Ratio, W::Ratio),
         "rrggbb.."
         "bbwwrr.."
         "........"
         "........"
         "........"
         "........"},
        {"its last row and column go on", wrapped(5, 4, W::Clamp, W::Clamp),
         "rgbbb..."
         "bwrrr..."
         "bwrrr..."
         "bwrrr..."
         "........"
         "........"},
    };
    for (const Look& look : looks) CheckLook(look);
}

TEST_CASE("pieces with their colours and places") {
    Set set;
    constexpr uint32_t kRed = 0xFFFF0000;
    // A filled area of width 2 covers 2 pixels, but an outline and a line also include their end
    // point. The outline of 2 x 2 covers 3 x 3 pixels, and the line of width 3 covers 4.
    auto shapes = set.Make({{.texId = Seb::TEXID_FRECT, .x = 1, .w = 2, .h = 1, .color = kRed},
                            {.texId = Seb::TEXID_RECT, .x = 4, .w = 2, .h = 2, .color = kRed},
                            {.texId = Seb::TEXID_LINE, .x = 0, .y = 4, .w = 3, .color = kRed}});
    // The frame is 2 x 1 from (2, 1). It is drawn with its centre at a point.
    auto placed = set.Make({{.x = 2, .y = 1, .u = 1, .w = 2, .h = 1}});
    // One pixel for each blend value from 1 to 3. The second and third need something below them
    // to show their effect.
    auto half =
        set.Make({{.texId = Seb::TEXID_FRECT, .w = 1, .h = 1, .blend = 1, .color = 0x80FFFFFF},
                  {.texId = Seb::TEXID_FRECT, .x = 1, .w = 1, .h = 1, .blend = 2, .color = kRed},
                  {.texId = Seb::TEXID_FRECT, .x = 2, .w = 1, .h = 1, .blend = 3, .color = kRed}});
    constexpr int kMiddle = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE;
    const Look looks[] = {
        {"an area, an outline and a line", [&](Graphics& g) { shapes->Draw(g, 0, 0); },
         ".rr.rrr."
         "....r.r."
         "....rrr."
         "........"
         "rrrr...."
         "........"},
        {"one layer", [&](Graphics& g) { shapes->Draw(g, 0, 0, 0, 0); },
         ".rr....."
         "........"
         "........"
         "........"
         "........"
         "........"},
        {"by an anchor",
         [&](Graphics& g) {
             // The anchor works on the frame's bounds, so its place (2, 1) is taken off again.
             // With the centre at (1, 0), the 2 pixels start at 0.
             placed->DrawAnchor(g, 1, 0, kMiddle);
             placed->DrawAnchor(g, 8, 5, 0, Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_TOP);
             placed->DrawAnchor(g, 3, 3, 1, 0, 0);  // without an anchor, from the drawing point
         },
         "gb......"
         "........"
         "........"
         "........"
         ".....gb."
         "......gb"},
        {"mixed, added and taken away",
         [&](Graphics& g) {
             // Red added to blue gives fuchsia, and red taken from fuchsia leaves blue.
             g.FillRect(1, 0, 1, 1, Graphics::BLUE);
             g.FillRect(2, 0, 1, 1, Graphics::FUCHSIA);
             half->Draw(g, 0, 0);
         },
         "hmb....."
         "........"
         "........"
         "........"
         "........"
         "........"},
        {"other pictures in the place of its own",
         [&](Graphics& g) {
             // Every pixel of this picture is white, so white in the result proves that it was
             // used and not the manager's own. The last call brings no picture and shows "gb"
             // again.
             auto white = Letters(3, "wwwwww");
             placed->DrawFrame(g, 0, 0, {white}, 0, -1);
             placed->DrawFrame(g, 0, 1, set.manager.img, {{0, white}}, 0, -1);
             placed->Draw(g, 0, 2, {white}, 0);
             set.manager.DrawSebImg(g, 0, 3, 0, 0, 0);
         },
         "........"
         "..ww...."
         "..ww...."
         "..ww...."
         "..gb...."
         "........"},
        {"at another size",
         [&](Graphics& g) {
             // The scale applies to the place as well as the size. At 200 percent the frame from
             // (2, 1) with 2 x 1 pixels lands at (4, 2) with 4 x 2.
             set.manager.DrawSebScale(g, 0, 0, 0, 0, 200);
             set.manager.DrawSebScaleLine(g, 0, 4, 0, 0, 0, 50);
         },
         "........"
         "........"
         "....ggbb"
         "....ggbb"
         "........"
         "........"},
        {"from its set, by an anchor",
         [&](Graphics& g) {
             // The frame ends at (8, 6), so its 2 x 1 pixels start at (6, 5).
             set.manager.DrawSebAnchor(g, 8, 6, 0,
                                       Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_BOTTOM);
             set.manager.DrawSebAnchor(g, 4, 3, 0, 0, kMiddle);
             set.manager.DrawSebAnchor(g, 0, 0, 0, 0, 0,
                                       Graphics::ANCHOR_LEFT | Graphics::ANCHOR_TOP);
         },
         "gb......"
         "........"
         "........"
         "...gb..."
         "........"
         "......gb"},
    };
    // The drawing functions above refer to the set and run only in the loop below, so it is enough
    // to fill the list here. Number 0 is now the placed frame.
    set.manager.seb = {placed};
    for (const Look& look : looks) CheckLook(look);
}

TEST_CASE("a set returns information about its frames") {
    Set set;
    // The visible piece shows "wr" from the second row of the picture. The hidden one is larger,
    // so it would be noticed if it counted in the bounds.
    Ref<Seb> seb = set.Make({{.x = 2, .y = -1, .u = 1, .v = 1, .w = 2, .h = 1},
                             {.texId = Seb::TEXID_HIDERECT, .w = 4, .h = 5}});
    CHECK(seb->GetManager() == &set.manager);
    CHECK(seb->GetLayersNum() == 2);
    CHECK(seb->GetSprites(0).at(1)->texId == Seb::TEXID_HIDERECT);
    // The hidden piece is left out of the bounds of a frame, but its own rectangle is returned
    // when its layer is asked for, as two lines below.
    CHECK(seb->GetBRect() == Rect{2, -1, 2, 1});
    CHECK(seb->GetBRect(1) == Rect{2, -1, 2, 1});
    CHECK(seb->GetBRect(0, 1) == Rect{0, 0, 4, 5});
    CHECK(seb->GetPixelRect() == Rect{2, -1, 2, 1});
    // Mirrored at the drawing point, the right edge 2 + 2 = 4 becomes the left edge -4.
    CHECK(seb->GetPixelRect(Seb::kMirrored) == Rect{-4, -1, 2, 1});
    CHECK(seb->GetPixel(0, 0, 0, 0) == Graphics::WHITE);
    CHECK(seb->GetPixel(0, 1, 0, 0) == 0);
    CHECK_FALSE(seb->CheckEmpty(0));
    // A frame that has nothing but hidden pieces counts as empty.
    CHECK(set.Make({{.texId = Seb::TEXID_HIDERECT, .w = 4, .h = 5}})->CheckEmpty(0));
    // Half the width and the frame's own left edge are taken off: 0 - 1 - 2 = -3. Without a
    // vertical anchor y stays 0.
    CHECK(seb->GetAnchorPosition(0, 0, 0, Graphics::ANCHOR_CENTER) == std::pair(-3.f, 0.f));

    // The piece lies at y = -1, so drawing at y = 1 brings it into the first row, the first 8
    // letters.
    auto row = [&] {
        return set.screen.Draw([&](Graphics& g) { seb->Draw(g, 0, 1, 0, -1); }).substr(0, 8);
    };
    seb->SetOffset(1, 0);
    CHECK(row() == "...wr...");
    seb->ClearOffset();
    CHECK(row() == "..wr....");

    Seb turned(seb);  // the same frames, but only this one is mirrored
    turned.Reverse(true, true);
    CHECK(turned.IsFlipHorizontal());
    CHECK(turned.IsFlipVertical());
    CHECK_FALSE(seb->IsFlipHorizontal());
    // A frame number from 10000 on means the mirrored frame, so 10003 is frame 3 mirrored.
    CHECK(Seb::IsFlipFrame(10000));
    CHECK_FALSE(Seb::IsFlipFrame(9999));
    CHECK(Seb::GetFlipFrame(10003) == 3);
    CHECK(turned.GetBRect(0) == Rect{-4, 1, 2, 1});
    CHECK(turned.GetSprite(0, 0)->reverseV);
    CHECK_FALSE(seb->GetSprite(0, 0)->reverseU);
    // The current frame belongs to each copy, and so does disposal: the copy keeps its 2 frames
    // after the first one has lost them.
    seb->SetCurFrame(1);
    CHECK(turned.GetCurFrame() == 0);
    // Frame 1 is the last of two, so the next step goes back to 0.
    seb->Frame();
    CHECK(seb->GetCurFrame() == 0);
    seb->Dispose();
    CHECK(seb->GetMaxFrame() == 0);
    CHECK(turned.GetMaxFrame() == 2);
}

TEST_CASE("hidden pieces divide a set into parts with different depths") {
    Set set;
    auto area = [](int x, uint32_t color) {
        return Piece{.texId = Seb::TEXID_FRECT, .x = x, .w = 2, .h = 1, .color = color};
    };
    constexpr uint32_t kRed = 0xFFFF0000, kBlue = 0xFF0000FF;
    // Each hidden piece starts a new part and gives it a depth. The visible layers 0, 2 and 4
    // therefore end up in three parts. A rectangle gives one depth, a line gives points with a
    // depth each.
    Ref<Seb> seb =
        set.Make({area(0, kRed),
                  {.texId = Seb::TEXID_HIDERECT, .x = 2, .y = 40, .w = 4, .h = 1},
                  area(1, kBlue),
                  {.texId = Seb::TEXID_HIDELINE, .x = 3, .y = 9, .u = -1, .v = 2, .w = 4},
                  area(4, kRed)});
    // The second argument is the depth scale and the third the default depth, so the first part
    // has 2 * 7 = 14 and the second 2 * 40 = 80.
    auto groups = seb->GetDepthInfo(0, 2, 7, 5);
    REQUIRE(groups.size() == 3);
    CHECK(groups[0].depth == 14);
    CHECK(groups[0].isDefaultDepth);
    CHECK(groups[0].bound == Rect{0, 0, 3, 2});
    CHECK(groups[1].depth == 80);
    CHECK(groups[1].x == 4);
    CHECK(groups[1].y == 40);
    CHECK(groups[1].start == 2);
    CHECK(groups[1].length == 1);
    // Pairs of x and scaled depth. The line starts at (3, 9) and goes by (-1, 2) to (2, 11), then
    // from the start again by 4 to (7, 9). With the scale 2 the depths are 18, 22, 18 and 18.
    CHECK(groups[2].depthLines == std::vector{3, 18, 2, 22, 3, 18, 7, 18});
    CHECK(groups[2].depth == 2);
    CHECK(seb->GetDepthInfo(0, 1, 7, 40)[1].depth == 7);  // 40 means that there is no depth
    // The set has the frames 0 and 1, so frame 2 has no parts.
    CHECK(seb->GetDepthInfo(2).empty());

    // There is a wall at depth 20 between the two parts.
    set.manager.seb = {seb};
    auto look = [&](std::function<void(Graphics&)> draw) {
        return set.screen
            .Draw([&](Graphics& g) {
                // The wall is drawn last. Pieces can be seen in front of it only through a greater
                // depth than 20, not through the order of drawing.
                g.BeginGLRender(false);
                draw(g);
                g.SetDepth(20);
                g.FillRect(0, 0, 4, 1, Graphics::WHITE);
                g.EndGLRender(false);
            })
            .substr(0, 6);
    };
    // The first red piece has depth 0 and is hidden by the wall, while the blue one with depth 40
    // is before it. The last piece lies beyond the wall's 4 pixels.
    CHECK(look([&](Graphics& g) { seb->Render(g, 0, 0, 0, 0); }) == "wbbwrr");
    CHECK(look([&](Graphics& g) { seb->Render(g, 0, 0, 30, 0); }) == "rbbwrr");
    CHECK(look([&](Graphics& g) { seb->Render(g, 0, 0, 0, 0, seb->GetDepthInfo(0)[1]); }) ==
          "wbbw..");
    CHECK(look([&](Graphics& g) { seb->RenderLayer(g, 0, 0, 21, 0, 0); }) == "rrww..");
    CHECK(look([&](Graphics& g) { set.manager.RenderSeb(g, 0, 0, 0, 0, 0); }) == "wbbwrr");
    CHECK(look([&](Graphics& g) { set.manager.RenderSeb(g, 0, 0, 0, 0); }) == "wbbwrr");
    CHECK(look([&](Graphics& g) { seb->RenderAnchor(g, 6, 0, 0, 0, Graphics::ANCHOR_RIGHT); }) ==
          "wbbwrr");
    CHECK(look([&](Graphics& g) {
              set.manager.RenderSebAnchor(g, 0, 0, 21, 0, 0, 0, Graphics::ANCHOR_LEFT);
          }) == "rrww..");
    // The default depth is shared by all sets. It has to go back to 0 at the end, or later drawing
    // without a depth would start from 21.
    Seb::SetDefaultDepth(21);
    CHECK(look([&](Graphics& g) { set.manager.RenderSebAnchor(g, 0, 0, 0, 0, 0); }) == "rbbwrr");
    Seb::SetDefaultDepth(0);
}
