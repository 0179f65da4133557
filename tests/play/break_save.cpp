// Damages the data of a saved realm, but writes a correct checksum. This simulates a copied file or
// an error of the game.
//     break_save HOW FILE
//     break_save ruler FILE    prints the name of the ruler
#include <algorithm>
#include <cstdio>
#include <string_view>

#include "base/errors.h"
#include "base/safe_file.h"
#include "game/common/save_keys.h"
#include "io/property.h"
#include "io/record_store.h"

using namespace morvo;
using namespace game::AppData;

namespace {

// The first place where these numbers follow each other.
Bytes::iterator Find(Bytes::iterator from, Bytes& world, std::initializer_list<int32_t> numbers) {
    OutputStream wanted;
    for (int32_t number : numbers) wanted.Put(number);
    auto found =
        std::search(from, world.end(), wanted.ToByteArray().begin(), wanted.ToByteArray().end());
    if (found == world.end()) throw IllegalFileException("this realm has another layout");
    return found;
}
Bytes::iterator Map(Bytes& world) {
    return Find(world.begin(), world, {160, 160, 48, 24, 24, 24, 16, 16});
}

struct {
    std::string_view how;
    void (*damage)(Property& save, Bytes& world);
} constexpr kWays[] = {
    {"cut", [](Property&, Bytes& world) { world.resize(world.size() / 2); }},
    {"shifted", [](Property&, Bytes& world) { world.insert(world.end() - 60000, 8, 0); }},
    {"longer", [](Property&, Bytes& world) { world.resize(world.size() + 100); }},
    // Makes the list of territories one cell shorter than the map. The map's own list of cells
    // comes before it.
    {"territory",
     [](Property&, Bytes& world) {
         auto cells = Find(Map(world), world, {160 * 160});
         auto territory = Find(cells + 4, world, {160 * 160});
         territory[2]--, territory[3] = 255;
         world.erase(territory + 4);
     }},
    {"no size", [](Property&, Bytes& world) { Map(world)[4 * 4 + 3] = 0; }},
    {"no area", [](Property&, Bytes& world) { Map(world)[4 * 6 + 3] = 0; }},
    {"huge",
     [](Property&, Bytes& world) {
         auto map = Map(world);
         map[1] = map[5] = 100;
     }},
    {"newer", [](Property& save, Bytes&) { save.ints[SAVEI_SAVEDATA_APPLI_VERSION] = 9999; }},
    {"no tables", [](Property& save, Bytes&) { save.bins[SAVEB_JOB] = Bytes{}; }},
};

}  // namespace

int main(int count, char** arguments) try {
    if (count != 3) return 2;
    std::string_view how = arguments[1];
    std::filesystem::path file = arguments[2];
    Property save;
    save.Load(RecordStore::Unpack(ReadWholeFile(file).value()));
    if (how == "ruler") return std::puts(save.strs[SAVES_NAME].c_str()) < 0;
    auto way = std::ranges::find(kWays, how, [](const auto& w) { return w.how; });
    if (way == std::end(kWays)) return 2;
    way->damage(save, save.bins[SAVEB_WORLD].value());
    WriteFileSafely(file, RecordStore::Pack(save.ToByteArray()));
    return 0;
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
