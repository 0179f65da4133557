// Converts the M+ bitmap fonts to one C++ file, which becomes part of the program.
//
//     font FOLDER_OF_PCF_FILES OUTPUT.cpp
//
// The data of a font contains its size and then one record for each character in ascending order:
// code (2 bytes), advance, width, height, left, top, and the rows with (width + 7) / 8 bytes each.
// Code 0 marks the end.
#include <ft2build.h>
#include <iconv.h>

#include <cstdio>
#include <cstdlib>
#include <map>
#include <string>
#include <vector>
#include FT_FREETYPE_H

namespace {

[[noreturn]] void Fail(const std::string& what) {
    std::fprintf(stderr, "font: %s\n", what.c_str());
    std::exit(1);
}

struct Glyph {
    int advance = 0, left = 0, top = 0;  // top is the distance from the top of the line
    std::vector<std::string> rows;       // '#' is a pixel
    int Width() const { return rows.empty() ? 0 : int(rows[0].size()); }
};
using Font = std::map<int, Glyph>;

struct Source {
    FT_Library library{};
    std::string folder;

    // Calls add(code in the file, glyph) for each glyph of the file.
    template <class Add>
    void Read(const std::string& name, Add add) const {
        FT_Face face{};
        std::string path = folder + "/mplus_" + name + ".pcf.gz";
        if (FT_New_Face(library, path.c_str(), 0, &face)) Fail("cannot read " + path);
        if (!face->charmap) FT_Set_Charmap(face, face->charmaps[0]);
        FT_Select_Size(face, 0);
        int ascent = int(face->size->metrics.ascender / 64);
        FT_UInt index = 0;
        for (FT_ULong code = FT_Get_First_Char(face, &index); index;
             code = FT_Get_Next_Char(face, code, &index)) {
            FT_Load_Glyph(face, index, FT_LOAD_RENDER | FT_LOAD_MONOCHROME);
            const FT_GlyphSlot slot = face->glyph;
            const FT_Bitmap& bitmap = slot->bitmap;
            Glyph glyph{int(slot->metrics.horiAdvance / 64),
                        slot->bitmap_left,
                        ascent - slot->bitmap_top,
                        {}};
            for (unsigned y = 0; y < bitmap.rows; y++) {
                std::string row;
                for (unsigned x = 0; x < bitmap.width; x++)
                    row += bitmap.buffer[int(y) * bitmap.pitch + int(x / 8)] >> (7 - x % 8) & 1
                               ? '#'
                               : '.';
                glyph.rows.push_back(row);
            }
            add(int(code), glyph);
        }
        FT_Done_Face(face);
    }
};

// Removes the empty border, because most glyphs are stored with the size of a whole cell.
void Trim(Glyph& glyph) {
    auto& rows = glyph.rows;
    auto empty = [](const std::string& row) { return row.find('#') == std::string::npos; };
    while (!rows.empty() && empty(rows.back())) rows.pop_back();
    while (!rows.empty() && empty(rows.front())) rows.erase(rows.begin()), glyph.top++;
    if (rows.empty()) return;
    size_t first = rows[0].size(), last = 0;
    for (const std::string& row : rows)
        if (!empty(row)) {
            first = std::min(first, row.find('#'));
            last = std::max(last, row.rfind('#'));
        }
    for (std::string& row : rows) row = row.substr(first, last - first + 1);
    glyph.left += int(first);
}

int FromEucJp(int jis) {
    static iconv_t converter = iconv_open("UTF-16LE", "EUC-JP");
    char in[2] = {char(jis >> 8 | 0x80), char(jis | 0x80)};
    unsigned char out[4] = {};
    char *from = in, *to = reinterpret_cast<char*>(out);
    size_t inLeft = 2, outLeft = 4;
    if (iconv(converter, &from, &inLeft, &to, &outLeft) == size_t(-1) || outLeft != 2) return 0;
    return out[0] | out[1] << 8;
}

int FromLatin9(int code) {
    switch (code) {
        case 0xA4:
            return 0x20AC;
        case 0xA6:
            return 0x160;
        case 0xA8:
            return 0x161;
        case 0xB4:
            return 0x17D;
        case 0xB8:
            return 0x17E;
        case 0xBC:
            return 0x152;
        case 0xBD:
            return 0x153;
        case 0xBE:
            return 0x178;
        default:
            return code;
    }
}

Glyph Word(const Font& font, const char* letters) {
    Glyph word;
    word.top = 99;
    int bottom = 0;
    for (const char* c = letters; *c; c++) {
        const Glyph& part = font.at(*c);
        word.top = std::min(word.top, part.top);
        bottom = std::max(bottom, part.top + int(part.rows.size()));
    }
    word.rows.resize(size_t(bottom - word.top));
    for (const char* c = letters; *c; c++) {
        const Glyph& part = font.at(*c);
        word.advance += part.advance;
        for (std::string& row : word.rows) row.resize(size_t(word.advance), '.');
        for (size_t y = 0; y < part.rows.size(); y++)
            word.rows[y + size_t(part.top - word.top)].replace(
                size_t(word.advance - part.advance + part.left), part.rows[y].size(), part.rows[y]);
    }
    return word;
}

// Adds characters that the game's texts use but the fonts do not have.
void AddMissing(Font& font, const Font& small, int size) {
    static constexpr int sameLook[][2] = {
        {0xFF5E, 0x301C}, {0xFF0D, 0x2212}, {0x2225, 0x2016}, {0x2014, 0x2015}, {0xFFE0, 0xA2},
        {0xFFE1, 0xA3},   {0xFFE2, 0xAC},   {0x2013, '-'},    {0x2018, '\''},   {0x2019, '\''},
        {0x201C, '"'},    {0x201D, '"'},    {0xA0, ' '},      {0x3000, ' '}};
    for (auto [code, like] : sameLook)
        if (auto found = font.find(like); found != font.end()) font[code] = found->second;
    font[0x3000].advance = size;

    static constexpr const char* roman[] = {"I",  "II",  "III",  "IV", "V",
                                            "VI", "VII", "VIII", "IX", "X"};
    for (int i = 0; i < 10; i++) font[0x2160 + i] = Word(font, roman[i]);
    for (int digit = 1; digit <= 9; digit++) {
        Glyph sign{size,
                   0,
                   size - 10,
                   {".#######.", "#.......#", "#.......#", "#.......#", "#.......#", "#.......#",
                    "#.......#", "#.......#", ".#######."}};
        const Glyph& inner = small.at('0' + digit);
        for (size_t y = 0; y < inner.rows.size(); y++)
            sign.rows[y + 2].replace(size_t(9 - inner.Width()) / 2, inner.rows[y].size(),
                                     inner.rows[y]);
        font[0x2460 + digit - 1] = sign;
    }
    font[0x2665] = {size,
                    0,
                    size - 9,
                    {".##...##.", "####.####", "#########", "#########", ".#######.", "..#####..",
                     "...###...", "....#...."}};
}

Font Load(const Source& source, const Font& small, int size, const char* weight) {
    std::string style = std::to_string(size) + weight;
    Font font;
    source.Read("j" + style, [&](int code, const Glyph& glyph) {
        if (int character = FromEucJp(code)) font[character] = glyph;
    });
    source.Read("h" + style + "-jisx0201", [&](int code, const Glyph& glyph) {
        if (code > 0xA0) font[0xFF61 + code - 0xA1] = glyph;
    });
    source.Read("h" + style + "-euro", [&](int code, const Glyph& glyph) {
        if (code >= 0x20 && code != 0x7F) font[FromLatin9(code)] = glyph;
    });
    for (auto& [code, glyph] : font) Trim(glyph);
    AddMissing(font, small, size);
    return font;
}

void Write(FILE* file, int size, const Font& font) {
    std::fprintf(file, "    \"");
    auto put = [file](int byte) { std::fprintf(file, "\\%03o", unsigned(byte & 255)); };
    put(size);
    for (const auto& [code, glyph] : font) {
        for (int value : {code, code >> 8, glyph.advance, glyph.Width(), int(glyph.rows.size()),
                          glyph.left, glyph.top})
            put(value);
        for (const std::string& row : glyph.rows)
            for (size_t x = 0; x < row.size(); x += 8) {
                int bits = 0;
                for (size_t i = x; i < x + 8; i++)
                    bits = bits * 2 + (i < row.size() && row[i] == '#');
                put(bits);
            }
    }
    std::fprintf(file, "\\000\\000\",\n");
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 3) Fail("folder of the fonts and output file are missing");
    Source source{{}, arguments[1]};
    FT_Init_FreeType(&source.library);

    Font small;  // only capitals, for the smallest labels
    source.Read("q06r-euro", [&](int code, const Glyph& glyph) {
        if (code >= 0x20 && code != 0x7F) small[FromLatin9(code)] = glyph;
    });
    for (auto& [code, glyph] : small) {
        Trim(glyph);
        glyph.top -= 3;  // its line is as high as that of size 10
    }

    std::vector<Font> fonts;
    for (int size : {10, 12})
        for (const char* weight : {"r", "b"}) fonts.push_back(Load(source, small, size, weight));
    FT_Done_FreeType(source.library);

    FILE* file = std::fopen(arguments[2], "w");
    if (!file) Fail(std::string("cannot write ") + arguments[2]);
    std::fprintf(file,
                 "namespace morvo {\nextern const char* const pixelFontData[5];\n"
                 "const char* const pixelFontData[5] = {\n");
    Write(file, 6, small);
    for (size_t i = 0; i < fonts.size(); i++) Write(file, i < 2 ? 10 : 12, fonts[i]);
    std::fprintf(file, "};\n}  // namespace morvo\n");
    if (std::fclose(file)) Fail(std::string("cannot write ") + arguments[2]);
}
