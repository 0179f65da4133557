#pragma once
#include <atomic>
#include <span>
#include <string_view>

#include "game/data/data_types.h"
#include "game/data/table.h"

namespace morvo {
class JarInflater;
}

namespace game {

#define X(name, ...) struct name##Data;
GAME_TABLES(X)
#undef X

// The master data: 49 tables, for instance Data::skillData and Data::jobData. They are read once at
// the start and exist until the program ends. To use the records of a table, include its own
// header, too.
struct Data {
    static constexpr int num = 49;

#define X(name, accessor, ...) static Table<name##Data> accessor;
    GAME_TABLES(X)
#undef X

    // All tables in the order in which they are loaded.
    static std::span<BaseTable* const> Tables();
    // The table with this data-type code, or null.
    static BaseTable* GetData(int dataType);

    // Reads all 49 tables from an archive. `count` increases after each table. If a cell is wrong,
    // the error names its table, line and column.
    static void Load(const JarInflater& jar, std::atomic<int>& count);
    // Reads one table from a text with one record per line.
    static void Load(BaseTable& table, std::string_view text);

    // Sets the values of a new game in all records.
    static void InitAllData();
};

}  // namespace game
