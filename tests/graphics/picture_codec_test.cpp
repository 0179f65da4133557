/*
 * Feeds short handmade headers to the functions that find the format, size, alpha type and colour
 * table of a picture without decoding it. The test data is put together with operator+, so a case
 * can add just the bytes that matter to it.
 */
#include "graphics/picture_codec.h"

#include <doctest/doctest.h>

#include <string>

#include "graphics/image.h"

using namespace morvo;

namespace {

using Bytes = std::vector<uint8_t>;

// The left side is taken by value, so the shared constants stay as they are.
Bytes operator+(Bytes a, const Bytes& b) {
    a.insert(a.end(), b.begin(), b.end());
    return a;
}

// Headers that were written by hand; none of these pictures has pixels.
const Bytes kGif = {'G', 'I', 'F', '8', '9', 'a', 0x40, 0x01, 0x20, 0x00};  // 320 x 32
// PNG stores the high byte first: 1 * 256 + 44 = 300. The header stops before the colour type,
// which the cases add.
const Bytes kPng = {0x89, 'P', 'N', 'G', 13, 10, 26, 10, 0, 0, 0, 13, 'I',
                    'H',  'D', 'R', 0,   0,  1,  44, 0,  0, 0, 7, 8};  // 300 x 7
// The length 4 of the first segment includes its own two bytes. In the frame header the height
// comes before the width.
const Bytes kJpeg = {0xFF, 0xD8, 0xFF, 0xE0, 0,  4, 1, 2,  // a segment that must be skipped
                     0xFF, 0xFF, 0xC2, 0,    11, 8, 0, 9, 1, 0, 3, 0};  // padding, then 256 x 9

}  // namespace

TEST_CASE("type and size are read from the header of a picture") {
    struct {
        Bytes file;
        std::string format;
        int width, height, alpha;
    } cases[] = {
        {kGif, "gif", 320, 32, Image::ALPHATYPE_ALPHATEST},
        {kPng + Bytes{2}, "png", 300, 7, Image::ALPHATYPE_OPAQUE},
        {kPng + Bytes{3}, "png", 300, 7, Image::ALPHATYPE_ALPHATEST},
        {kPng + Bytes{6}, "png", 300, 7, -1},
        {kJpeg, "jpg", 256, 9, Image::ALPHATYPE_OPAQUE},
        {{'B', 'M', 1, 2, 3, 4, 5, 6}, "", 0, 0, -1},
        {{}, "", 0, 0, -1},
    };
    for (const auto& c : cases) {
        CAPTURE(c.format);
        // An unknown format gives null, which must not reach the std::string constructor.
        const char* format = GetFileFormat(c.file);
        CHECK((format ? format : std::string()) == c.format);
        AreaSize size = GetAreaSize(c.file);
        CHECK(size.width == c.width);
        CHECK(size.height == c.height);
        CHECK(GetAlphaType(c.file) == c.alpha);
    }
    // Nine bytes end before the size is complete in all three formats. That throws, while an
    // unknown format gives 0 x 0.
    for (const Bytes& whole : {kGif, kPng, kJpeg})
        CHECK_THROWS(GetAreaSize(Bytes(whole.begin(), whole.begin() + 9)));
}

TEST_CASE("the colours of a GIF are found and replaced") {
    const Bytes two = {1, 1, 1, 2, 2, 2};
    // One colour table for all pictures, or one for the first picture after an extension.
    Bytes global = kGif + Bytes{0x80, 0, 0} + two;
    // The high bit of 0x80 says that a colour table follows, and its low three bits, here 0, mean
    // two colours.
    Bytes local =
        kGif + Bytes{0, 0, 0, 0x21, 0xF9, 1, 7, 0, 0x2C, 0, 0, 0, 0, 1, 0, 1, 0, 0x80} + two;
    for (Bytes& file : std::array{std::ref(global), std::ref(local)}) {
        PaletteInfo palette = GetPaletteInfo(file);
        CHECK(palette.colors == 2);
        CHECK(palette.offset == file.size() - two.size());
        auto colors = [&] { return Bytes(file.end() - 6, file.end()); };
        // Writing starts at entry 1 of the table with colour 2 of the new data, so 9, 9, 9 lands
        // in the second place.
        OverwritePaletteData(file, Bytes{7, 7, 7, 8, 8, 8, 9, 9, 9}, 1, 2);
        CHECK(colors() == Bytes{1, 1, 1, 9, 9, 9});
        // The last argument limits the copy to one colour, so 8, 8, 8 is not written.
        OverwritePaletteData(file, Bytes{7, 7, 7, 8, 8, 8}, 0, 0, 1);
        CHECK(colors() == Bytes{7, 7, 7, 9, 9, 9});
        OverwritePaletteData(file, Bytes{5, 5, 5}, 2);  // beyond the end of the table
        CHECK(colors() == Bytes{7, 7, 7, 9, 9, 9});
    }
    CHECK(GetPaletteInfo(kPng).colors == 0);
    CHECK(GetPaletteInfo(kGif + Bytes{0, 0, 0, 0x3B}).colors == 0);
}
