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

// The master data: 49 tables, read once at boot, alive for the whole process: Data::skillData,
// Data::jobData and so on. To use the records of a table, include its own header, too.
struct Data {
    static constexpr int num = 49;

#define X(name, accessor, ...) static Table<name##Data> accessor;
    GAME_TABLES(X)
#undef X

    // All tables in the order in which they are loaded.
    static std::span<BaseTable* const> Tables();
    // The table of a data-type code; null for any other number.
    static BaseTable* GetData(int dataType);

    // Reads the 49 entries of an archive and counts each table that is done. The error of a wrong
    // cell names its table, line and column.
    static void Load(const JarInflater& jar, std::atomic<int>& count);
    // One table from its text, a record a line.
    static void Load(BaseTable& table, std::string_view text);

    // Every record takes the values of a new game.
    static void InitAllData();
};

}  // namespace game
