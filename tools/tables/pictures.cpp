#include <charconv>
#include <fstream>
#include <map>

#include "checks.h"
#include "game/common/resource_sets.h"
#include "game/data/column.h"
#include "game/data/data.h"
#include "sheets.h"

// Checks that every picture in the tables exists.
namespace game {
namespace {

using Text = std::string_view;

// The sprites and pictures of each resource set, from the list of pictures that content/art draws.
// If a sprite has its own picture, both have the same number.
struct Drawn {
    std::map<int, std::vector<std::pair<int, int>>> sprites, pictures;  // ranges of numbers, by set

    explicit Drawn(const std::filesystem::path& list) {
        std::ifstream in(list);
        for (std::string line; std::getline(in, line);) {
            size_t tab = line.find('\t');
            if (line.empty() || line[0] == '#' || tab == line.npos) continue;
            for (int set = 0; set < AppData::RSRES_END; set++)
                if (line.substr(0, tab) == AppData::RSFILENAMES[set])
                    Add(set, Text(line).substr(tab + 1, line.find('\t', tab + 1) - tab - 1));
        }
    }

    void Add(int set, Text ids) {
        bool onlyPicture = !ids.empty() && ids[0] == 'i';
        if (onlyPicture) ids.remove_prefix(1);
        int first = 0, last = 0;
        auto [end, error] = std::from_chars(ids.data(), ids.data() + ids.size(), first);
        if (error != std::errc()) return;
        last = first;
        if (end != ids.data() + ids.size()) std::from_chars(end + 1, ids.data() + ids.size(), last);
        pictures[set].push_back({first, last});
        if (!onlyPicture) sprites[set].push_back({first, last});
    }

    static bool Has(const std::vector<std::pair<int, int>>& ranges, int number) {
        for (auto [first, last] : ranges)
            if (first <= number && number <= last) return true;
        return false;
    }
};

}  // namespace

void CheckPictures(Sheets& sheets, const std::filesystem::path& list) {
    Drawn drawn(list);
    for (const BaseTable* table : Data::Tables())
        for (int id = 0; id < table->size(); id++) {
            const BaseData* record = (*table)[id];
            if (!record || table == &Data::charaData) continue;  // it contains numbers of people
            int set = -1;  // from the last resource column before the picture
            for (const Column& column : table->columns()) {
                Text name = column.name;
                auto* number = std::get_if<int BaseData::*>(&column.field);
                auto* list = std::get_if<Ints BaseData::*>(&column.field);
                bool isSprite = name == "seb" || name == "impactSeb";
                bool isPicture = name == "img" || name == "impactImg" || name.starts_with("imgs") ||
                                 name.starts_with("imgH") || name.starts_with("imgB") ||
                                 name.starts_with("imgF");
                if (number && name.starts_with("res") && name != "researchMax" &&
                    name != "restockCopperCoinCost")
                    set = (*record).**number;
                if (!isSprite && !isPicture) continue;
                for (int value : list ? (*record).**list : Ints{(*record).**number})
                    if (value >= 0 &&
                        !Drawn::Has((isSprite ? drawn.sprites : drawn.pictures)[set], value))
                        sheets.Complain(*table, id, column.name,
                                        fmt::format("{} has no {} {}",
                                                    set >= 0 && set < AppData::RSRES_END
                                                        ? AppData::RSFILENAMES[set]
                                                        : "no set",
                                                    isSprite ? "sprite" : "picture", value));
            }
        }
}

}  // namespace game
