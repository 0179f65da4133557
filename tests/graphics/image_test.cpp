/*
 * Checks Image from single pixels up to its lifetime in memory. Most pictures are one row high and
 * are built from letters by Row; Screen draws them and gives the result back in the same letters,
 * with a dot where nothing was drawn. Expected strings can therefore be read as pixels from left
 * to right. The last two tests change static limits of Image, which small local structs reset in
 * their destructors, even if a test is left early.
 */
#include "graphics/image.h"

#include <doctest/doctest.h>

#include <algorithm>

#include "expected_errors.h"
#include "graphics/fixture/screen.h"

using namespace morvo;

namespace {

// Makes one pixel per letter; a space becomes a fully transparent pixel, which shows as a dot on
// the screen.
Ref<Image> Row(std::string_view letters) {
    auto image = Image::CreateImage(int(letters.size()), 1, Image::Format::ARGB32);
    for (size_t i = 0; i < letters.size(); i++)
        image->SetARGBPixel(int(i), 0, letters[i] == ' ' ? 0 : ColorOf(letters[i]));
    return image;
}

}  // namespace

TEST_CASE("pixels that are written into a picture can be read and are shown") {
    Screen screen(6, 1);
    auto picture = Row("rgb ");
    auto shown = [&] { return screen.Draw([&](Graphics& g) { g.DrawImage(picture, 1, 0); }); };
    CHECK(shown() == ".rgb..");
    picture->SetPixel(0, 0, {0, 0, 1, 1});
    // Colours written as RGB become opaque: the last pixel was transparent and now shows red.
    picture->SetRGBPixels(2, 0, 2, 1, std::array{0xFFFFFF, 0xFF0000});
    CHECK(shown() == ".bgwr.");
    CHECK(picture->GetRGBPixel(3, 0) == Graphics::RED);
    // The area reaches beyond the picture, which is 4 wide, and only pixels 1 to 3 are changed.
    // Reading a pixel as RGB ignores its alpha, so the stored blue is still found.
    picture->Clear(1, 0, 9, 1, 0x000000FF);  // transparent, whatever colour is stored
    CHECK(shown() == ".b....");
    CHECK(picture->GetRGBPixel(1, 0) == Graphics::BLUE);

    // Native pixels have red in the lowest byte. They are not shown until Apply is called, while
    // the other setters above need no such call.
    picture->SetNativePixels(0, 0, 1, 1, std::array{0xFF0000FFu});  // r g b a
    CHECK(shown() == ".b....");
    picture->Apply();
    CHECK(shown() == ".r....");
    // The parts are red, green, blue and alpha, each limited to 0 to 255: 300 becomes 255, -4
    // becomes 0, and 10 is the 0A at the end.
    picture->EraseColor(300, -4, 10, 255);
    CHECK(picture->GetARGBPixel(3, 0) == int32_t(0xFFFF000A));
    // An area of 2 x 2 needs four values, but two are given.
    CHECK_THROWS(picture->SetARGBPixels(0, 0, 2, 2, std::array{0, 0}));
}

TEST_CASE("drawing into a picture changes it, also while the screen is drawn") {
    Screen screen(6, 1);
    auto picture = Row("rgrg");
    CHECK(screen.Draw([&](Graphics& g) {
        auto into = picture->GetGraphics();
        // While the screen is being drawn, pixel 1 turns blue and pixel 3 white in the picture, so
        // "rgrg" becomes "rbrw". The screen's Graphics must stay the current one throughout.
        into->FillRect(1, 0, 1, 1, Graphics::BLUE);
        into->DrawImage(Row("w"), 3, 0);
        CHECK(Graphics::GetCurrent() == &g);
        into.reset();
        g.DrawImage(picture, 0, 0);
    }) == "rbrw..");
    CHECK(picture->GetARGBPixel(1, 0) == Graphics::BLUE);
}

TEST_CASE("a picture can be resized with or without a soft filter") {
    auto resized = [](int width, Image::Filter filter) {
        auto picture = Row("wwbb");
        picture->Resize(width, 1, filter);
        return picture->GetRGBPixels(0, 0, width, 1);
    };
    using Pixels = std::vector<int32_t>;
    const int32_t w = Graphics::WHITE, b = Graphics::BLUE;
    CHECK(resized(4, Image::Filter::Bilinear) == Pixels{w, w, b, b});
    // Going from 4 to 3 pixels, the new centres lie at about 0.67, 2 and 3.33 in the old row.
    // Point takes the pixel there: numbers 0, 2 and 3.
    CHECK(resized(3, Image::Filter::Point) == Pixels{w, b, b});
    Pixels soft = resized(3, Image::Filter::Bilinear);
    CHECK(soft[0] == w);
    // The middle centre lies exactly on the border of white and blue, so both count half: red and
    // green fall to 7F and blue stays FF.
    CHECK(soft[1] == int32_t(0xFF7F7FFF));
    CHECK(soft[2] == b);

    auto edge = Row("r ");  // transparent pixels do not make the edge darker
    // Pixel centres are at 0.5 and 1.5, so x = 1 is halfway: alpha is halved but the red stays
    // full. At 0, 0 there is nothing beyond the edge to mix in.
    CHECK(edge->GetARGBPixelBilinear(1, 0.5f) == 0x7FFF0000);
    CHECK(edge->GetARGBPixelBilinear(0, 0) == Graphics::RED);
}

TEST_CASE("the transparency of a picture, and one transparent colour") {
    struct {
        const char* pixels;
        int type;
    } cases[] = {{"rg", Image::ALPHATYPE_OPAQUE}, {"r ", Image::ALPHATYPE_ALPHATEST}};
    // Only opaque pixels give OPAQUE; opaque and fully transparent ones together give ALPHATEST.
    for (const auto& c : cases) CHECK(Row(c.pixels)->GetAlphaType() == c.type);
    auto picture = Row("rg");
    // An opaque pixel beside a partly transparent one gives OPATRANS. The type follows the change
    // of the pixel, although it was not asked for in between.
    picture->SetARGBPixel(0, 0, 0x40FF0000);
    CHECK(picture->GetAlphaType() == Image::ALPHATYPE_OPATRANS);
    // Now no pixel is opaque. 100 is 0x64, the alpha that the green pixel then has.
    picture->SetAlpha(100);
    CHECK(picture->GetAlphaType() == Image::ALPHATYPE_TRANSPARENT);
    CHECK(picture->GetARGBPixel(1, 0) == 0x64008000);
    CHECK(picture->GetAlpha() == 100);

    picture = Row("rgr");
    // All pixels are opaque here, so a type worked out from them would be OPAQUE; the one that was
    // set wins.
    picture->SetAlphaType(Image::ALPHATYPE_TRANSPARENT);  // set by the caller
    CHECK(picture->GetAlphaType() == Image::ALPHATYPE_TRANSPARENT);
    // The alpha of the given colour is dropped. Enabling clears only the alpha of matching pixels
    // and keeps their colour, which is why disabling can bring the red back.
    picture->SetTransparentColor(Graphics::RED);
    CHECK(picture->GetTransparentColor() == 0xFF0000);
    picture->SetTransparentEnabled(true);
    CHECK(picture->GetARGBPixel(2, 0) == 0xFF0000);
    CHECK(picture->GetARGBPixel(1, 0) == Graphics::GREEN);
    picture->SetTransparentEnabled(false);
    CHECK(picture->GetARGBPixel(2, 0) == Graphics::RED);
}

TEST_CASE("a picture can repeat beyond its edges") {
    Screen screen(8, 1);
    auto picture = Row("rgb");
    auto shown = [&](int flip) {
        return screen.Draw([&](Graphics& g) {
            g.SetFlipMode(flip);
            // The source starts at -1 and is 6 wide: with wrapping, pixel -1 is b, then r, g, b,
            // r, g follow. Mirroring reverses this whole row, not each repetition.
            g.DrawImage(picture, 0, 0, -1, 0, 6, 1);
        });
    };
    CHECK(shown(Graphics::FLIP_NONE) != "brgbrg..");
    picture->SetWrapMode(true);
    CHECK(shown(Graphics::FLIP_NONE) == "brgbrg..");
    CHECK(shown(Graphics::FLIP_HORIZONTAL) == "grbgrb..");
}

TEST_CASE("a picture that is stored in parts is mirrored and cut as a whole") {
    Screen screen(6, 1);
    // The same picture in two blocks of 2 x 1, and as the only area of a sprite set.
    constexpr uint8_t kBlocks[] = {2, 1,    2,    1,                                   //
                                   1, 0xFF, 0xFF, 0, 0, 0, 0, 0, 0, 0, 0, 0, 2, 0, 1,  //
                                   1, 0xFF, 0xFF, 0, 0, 0, 0, 0, 2, 0, 0, 0, 2, 0, 1};
    constexpr uint8_t kArea[] = {0xFF, 1,    2, 0, 0, 4, 1,                       //
                                 0xFF, 0xFF, 0, 0, 0, 0, 0, 0, 0, 0, 0, 2, 0, 1,  //
                                 0xFF, 0xFF, 0, 2, 0, 0, 0, 2, 0, 0, 0, 2, 0, 1};
    // Mirroring each part in its place would give "grwb"; the parts must also change places to
    // give "wbgr". The clip keeps screen columns 2 and 3, which hold g and b, or b and g when
    // mirrored.
    struct {
        int flip;
        bool clips;
        const char* whole;
        const char* area;
    } cases[] = {{Graphics::FLIP_NONE, false, ".rgbw.", ".rgbw."},
                 {Graphics::FLIP_HORIZONTAL, false, ".wbgr.", ".wbgr."},
                 {Graphics::FLIP_ROTATE, false, ".wbgr.", ".wbgr."},
                 {Graphics::FLIP_NONE, true, "..gb..", "..gb.."},
                 {Graphics::FLIP_HORIZONTAL, true, "..bg..", "..bg.."}};
    for (const auto& c : cases) {
        CAPTURE(c.flip);
        CAPTURE(c.clips);
        auto shown = [&](std::span<const uint8_t> pieces, bool whole) {
            auto picture = Row("rgbw");
            picture->LoadOptimize(pieces, {});
            return screen.Draw([&](Graphics& g) {
                g.SetFlipMode(c.flip);
                if (c.clips) g.SetImageClip(2, 0, 2, 1);
                // The blocks are drawn through the call for a whole picture, the area through the
                // call with a source rectangle.
                if (whole)
                    g.DrawImage(picture, 1, 0);
                else
                    g.DrawImage(picture, 1, 0, 0, 0, 4, 1);
            });
        };
        CHECK(shown(kBlocks, true) == c.whole);
        CHECK(shown(kArea, false) == c.area);
    }
    auto picture = Row("rgbw");
    picture->LoadOptimize(kBlocks, {});
    // Mirroring by a matrix instead of a flip mode must also make the blocks change places.
    CHECK(screen.Draw([&](Graphics& g) {
        g.PushMatrix(Matrix::Scale(-1, 1, 2, 0));
        g.DrawImage(picture, 1, 0);
    }) == ".wbgr.");
}

TEST_CASE("an asynchronous picture is empty until it is loaded, and stays empty after an error") {
    Screen screen(3, 1);
    ExpectedErrors errors;
    auto later = Image::CreateAsyncImage([] { return Row("rgb"); });
    auto never = Image::CreateAsyncImage([]() -> Ref<Image> { throw std::runtime_error("no"); });
    auto shown = [&](const Ref<Image>& image) {
        return screen.Draw([&](Graphics& g) { g.DrawImage(image, 0, 0); });
    };
    // The first drawing still finds the picture empty, and the next one shows it. An exception in
    // the loader does not reach the drawing code.
    CHECK(shown(later) == "...");
    CHECK(shown(later) == "rgb");
    CHECK(shown(never) == "...");
    CHECK(std::ranges::count(Image::All(), later.get()) == 1);
    // Dispose takes the picture out of the list at once, although a reference to it is still held.
    later->Dispose();
    CHECK(std::ranges::count(Image::All(), later.get()) == 0);
}

TEST_CASE("a touch area of a picture is at the place where the picture is shown") {
    Screen screen(40, 20);
    std::vector<std::pair<float, float>> ways;
    auto picture = Row("rgbrgb");
    // The task runs once for each drawing and gets the place of the whole picture's corner. For a
    // part that starts at column 4 and is drawn at x = 2, this is 2 - 4 = -2.
    picture->AddTouchTask([&](float right, float down) { ways.emplace_back(right, down); });
    screen.Draw([&](Graphics& g) {
        g.DrawImage(picture, 10, 5);
        g.DrawImage(picture, 2, 3, 4, 0, 2, 1);  // a part of the picture
    });
    CHECK(ways == std::vector<std::pair<float, float>>{{10, 5}, {-2, 3}});
}

TEST_CASE("a picture can be saved as a file, and read and written as bytes") {
    Screen screen(4, 1);
    auto picture = Row("rg b");
    auto copy = Image::Load(picture->EncodeToPNG());
    CHECK(copy->GetARGBPixels(0, 0, 4, 1) == picture->GetARGBPixels(0, 0, 4, 1));
    CHECK(copy->GetNativePixels(0, 0, 1, 1) == std::vector<uint32_t>{0xFF0000FF});
    CHECK(copy->GetPixels(3, 0, 1, 1) == std::vector<ColorF>{{0, 0, 1, 1}});
    // Reading outside the picture gives an empty colour and does not throw.
    CHECK(copy->GetPixel(9, 9) == ColorF{});
    copy->SetPixels(0, 0, 1, 1, std::array{ColorF{0, 0, 1, 1}});
    CHECK(copy->GetRGBPixel(0, 0) == Graphics::BLUE);
    copy->SetRGBPixel(0, 0, 0xFF0000);
    // This is the centre of the first pixel, so its green neighbour adds nothing.
    CHECK(copy->GetRGBPixelBilinear(0.5f, 0.5f) == Graphics::RED);
    CHECK_THROWS(Image::Load(std::array<uint8_t, 3>{1, 2, 3}));
}

TEST_CASE("a picture that is not drawn for some time is removed from memory") {
    Screen screen(4, 1);
    struct Usual {
        ~Usual() { Image::SetSourceImageValidateFrames(0); }
    } restored;
    std::vector<uint8_t> file = Row("rgbw")->EncodeToPNG();
    int decoded = 0;
    // Counts how often a source is asked for its bytes, which happens on the first drawing and
    // after each removal.
    auto load = [&] { return decoded++, file; };
    auto usual = Image::Create(file), kept = Image::Create(file), patient = Image::Create(file);
    for (auto& picture : {usual, kept, patient}) picture->SetSource(load);
    kept->SetExpiration(false);
    patient->SetExpiration(true, 5);
    CHECK_FALSE(kept->IsExpiration());
    CHECK(patient->IsExpiration());
    auto made = Row("rgbw"), lent = Row("rgbw"), changed = Image::Create(file);
    changed->SetRGBPixel(0, 0, Graphics::BLUE);
    lent->SetExpiration(true);
    // The pause is a number of frames in which no picture is drawn.
    auto draw = [&](int pause) {  // returns how many pictures were decoded
        for (int i = 0; i < pause; i++) screen.Repaint([](Graphics&) {});
        decoded = 0;
        screen.Repaint([&](Graphics& g) {
            for (auto& picture : {usual, kept, patient, made, lent, changed})
                g.DrawImage(picture, 0, 0);
        });
        return decoded;
    };
    CHECK(draw(0) == 3);
    // The general limit is still 0, which means none, so `usual` stays after 9 frames while
    // `patient` passes its 5.
    CHECK(draw(9) == 1);  // `patient` has its own time limit
    Image::SetSourceImageValidateFrames(2);
    // A limit of 2 allows 2 empty frames; with 3, `usual` is loaded again but `patient` is not.
    // After 9 both are, and `kept` never is.
    CHECK(draw(2) == 0);
    CHECK(draw(3) == 1);
    CHECK(draw(9) == 2);
    // Without a source a picture stays by default; `lent` was explicitly allowed to expire.
    CHECK_FALSE(made->IsDisposed());
    CHECK(lent->IsDisposed());  // it has no source to load it from again
    CHECK(changed->GetRGBPixel(0, 0) == Graphics::BLUE);
}

TEST_CASE("the number of pictures in memory can be limited") {
    Screen screen(4, 1);
    struct Limits {
        ~Limits() { Image::SetSourceImageMaxCount(0), Image::SetSourceImageMaxPixels(0); }
    } restored;
    std::vector<uint8_t> file = Row("rgbw")->EncodeToPNG();
    int decoded = 0;
    List<Ref<Image>> pictures(4);
    for (auto& picture : pictures) {
        picture = Image::Create(file);
        picture->SetSource([&] { return decoded++, file; });
    }
    auto showAllTwice = [&] {
        // Starts each round with no picture loaded, so the count does not depend on the round
        // before.
        for (auto& picture : pictures) picture->Unuse();
        decoded = 0;
        for (int i = 0; i < 8; i++)
            CHECK(screen.Draw([&](Graphics& g) { g.DrawImage(pictures[size_t(i) % 4], 0, 0); }) ==
                  "rgbw");
        return decoded;
    };
    CHECK(showAllTwice() == 4);
    Image::SetSourceImageMaxCount(2);
    // With room for 2 of 4 pictures shown in turn, each is gone again before its next turn, so all
    // 8 drawings decode.
    CHECK(showAllTwice() == 8);
    Image::SetSourceImageMaxCount(0);
    // Each picture has 4 x 1 pixels: three need 12, and a fourth would make 16. A limit of 16
    // holds all four, so the second pass decodes nothing.
    Image::SetSourceImageMaxPixels(15);  // three of them
    CHECK(showAllTwice() == 8);
    Image::SetSourceImageMaxPixels(16);
    CHECK(showAllTwice() == 4);
}
