// Converts the plan of the island, content/map/island.txt.
//     island pack PLAN DATA          writes DATA/map.dat; needs the packed tables in DATA
//     island picture PLAN OUT.png    draws the whole island as the game shows it
#include <atomic>
#include <cstdio>
#include <filesystem>
#include <fstream>

#include "base/text.h"
#include "game/data/data.h"
#include "game/map/terrain.h"
#include "host/png.h"
#include "io/encrypter.h"
#include "io/jar_inflater.h"

namespace fs = std::filesystem;
using namespace game;

namespace {

// The letter stands for a cell in the plan, the type is what ReadPlan stores for it, and the
// colour, as 0xRRGGBB, is used by Picture alone.
struct Land {
    char letter;
    int type;
    uint32_t color;
};
// Not constant, because ReadChip appends the chips that a plan defines. Find takes the first
// match, so a chip line cannot redefine a letter of this list.
std::vector<Land> lands = {
    {'~', Terrain::TYPE_WATER, 0x46a8ad},          {'.', Terrain::TYPE_GROUND, 0x7ab056},
    {'g', Terrain::TYPE_GRASS, 0x5f9a51},          {'s', Terrain::TYPE_SAND, 0xf7e5b8},
    {'r', Terrain::TYPE_ROCK, 0x938896},           {'v', Terrain::TYPE_VOLCANO, 0xad4a45},
    {'n', Terrain::TYPE_SNOW, 0xf3edda},           {'m', Terrain::TYPE_SWAMP, 0x437f55},
    {'G', Terrain::TYPE_GRASSLAND_SOIL, 0xa5cb5c}, {'S', Terrain::TYPE_DESERT_SOIL, 0xebca8e},
    {'R', Terrain::TYPE_ROCKY_SOIL, 0xbdb2ad},     {'V', Terrain::TYPE_VOLCANO_SOIL, 0x73304a},
    {'N', Terrain::TYPE_SNOW_SOIL, 0xddd5c4},      {'M', Terrain::TYPE_SWAMP_SOIL, 0xcf9d60},
};
constexpr int kSize = 160;

// The member pointer picks the field to search: the letter when reading a plan, the type when
// drawing. The result points into the vector and is valid until ReadChip appends again.
const Land* Find(auto value, auto Land::*member) {
    const auto land = std::ranges::find(lands, value, member);
    return land == lands.end() ? nullptr : &*land;
}

// "chip = 100 e0b070 …": a letter, the number of its map chip, and its colour in the picture.
bool ReadChip(const std::string& line) {
    char letter = 0;
    int id = 0;
    unsigned color = 0;
    // All three values must be read, or the line is treated as a row of the plan. The example
    // above yields '=', 100 and 0xe0b070.
    if (std::sscanf(line.c_str(), "chip %c %d %x", &letter, &id, &color) != 3) return false;
    lands.push_back({letter, Terrain::CHIP + id, color});
    return true;
}

// Translates each row as soon as it is read, so a chip line has to stand above the first row that
// uses its letter. The result is indexed as plan[y][x].
Lands ReadPlan(const fs::path& path) {
    std::ifstream in(path);
    if (!in) throw std::runtime_error("cannot read " + path.string());
    Lands plan;
    std::string line;
    for (int number = 1; std::getline(in, line); number++) {
        // Skipped lines still raise the number, so messages give the true line of the file.
        if (line.empty() || line[0] == '#' || ReadChip(line)) continue;
        const auto fault = [&](const std::string& what) {
            throw std::runtime_error(fmt::format("{}:{}: {}", path.string(), number, what));
        };
        // The size is in bytes, so a cell has to be a single-byte character, and a carriage return
        // left at the end would make 161 cells.
        if (line.size() != kSize)
            fault(fmt::format("{} cells, where a row has {}", line.size(), kSize));
        auto& row = plan.emplace_back();
        for (char letter : line) {
            const Land* land = Find(letter, &Land::letter);
            // The row holds the cells before this one, so its size plus 1 is the column counted
            // from 1. fault throws, so land is not null below.
            if (!land) fault(fmt::format("'{}' in column {} is no land", letter, row.size() + 1));
            row.push_back(land->type);
        }
    }
    if (plan.size() != kSize)
        throw std::runtime_error(
            fmt::format("{}: {} rows, where there must be {}", path.string(), plan.size(), kSize));
    return plan;
}

void Write(const fs::path& path, const morvo::Bytes& bytes) {
    std::ofstream out(path, std::ios::binary);
    out << morvo::AsText(bytes);
    // Flushing first brings out errors of data still in the buffer. A file that did not open fails
    // here too.
    if (!out.flush()) throw std::runtime_error("cannot write " + path.string());
}

void LoadTables(const fs::path& data) {
    std::ifstream in(data / "xls.dat", std::ios::binary);
    morvo::Bytes bytes{std::istreambuf_iterator<char>(in), {}};
    morvo::Encrypter::Decode(bytes);
    std::atomic<int> count = 0;
    Data::Load(morvo::JarInflater(std::move(bytes)), count);
}

void Pack(const Lands& plan, const fs::path& data) {
    // Fills the shared tables before the terrain is laid; Picture works without them.
    LoadTables(data);
    morvo::Bytes archive =
        morvo::PackArchive({{"map_160_160.map", WriteMapData(LayTerrain(plan))}});
    morvo::Encrypter::Encode(archive);
    Write(data / "map.dat", archive);
}

// Swaps red and blue and makes the pixel opaque: 0x46a8ad becomes 0xffada846, which a
// little-endian machine stores as 46 a8 ad ff.
uint32_t Pixel(uint32_t rgb) {  // the bytes are red, green, blue, alpha
    return 0xff000000 | (rgb & 0xff) << 16 | (rgb & 0xff00) | rgb >> 16;
}

// Each cell is a rhombus of 6 × 3 pixels.
void Picture(const Lands& plan, const fs::path& path) {
    constexpr int step = 3;
    morvo::Pixels picture{kSize * 2 * step, kSize * step, {}};
    // Pixels outside the island keep this colour.
    picture.data.assign(size_t(picture.width) * size_t(picture.height), Pixel(0x264d7a));
    for (int y = 0; y < picture.height; y++)
        for (int x = 0; x < picture.width; x++) {
            // Turns a pixel back into its cell. Cell 0, 0 is at the top in the middle, x runs down
            // to the right and y down to the left; y is doubled because a cell is twice as wide as
            // high. Pixel 483, 2 has across 3 and down 4, so xi is 7 / 6 = 1 and yi is 1 / 6 = 0.
            const int across = x - kSize * step, down = 2 * y;
            const int xi = (down + across) / (2 * step), yi = (down - across) / (2 * step);
            // The sums are tested before division because integers round towards zero: -5 / 6 is 0
            // and would pass as a cell on the edge.
            if (down + across < 0 || down < across || xi >= kSize || yi >= kSize) continue;
            // Always finds a land, since the types in a plan were taken from this list. If two
            // letters share a type, the first one gives the colour.
            const Land* land = Find(plan[yi][xi], &Land::type);
            picture.data[y * picture.width + x] = Pixel(land->color);
        }
    Write(path, morvo::EncodePng(picture));
}

}  // namespace

int main(int argc, char** argv) try {
    // Any other number of arguments leaves the command empty, so argv[2] and argv[3] are read only
    // when they exist.
    const std::string_view command = argc == 4 ? argv[1] : "";
    if (command == "pack")
        Pack(ReadPlan(argv[2]), argv[3]);
    else if (command == "picture")
        Picture(ReadPlan(argv[2]), argv[3]);
    else
        return std::fputs("usage: island pack PLAN DATA | island picture PLAN OUT.png\n", stderr),
               2;
    return 0;
} catch (const std::exception& error) {
    return std::fprintf(stderr, "%s\n", error.what()), 1;
}
