/*
 * Converts a map to bytes and back. The layout is two tables, chips and then heights, each led by
 * its number of rows and each row by its length, while a chip cell starts with the count 5. Both
 * functions must keep the same order of fields.
 */
#include "game/map/map.h"

#include <fmt/format.h>

#include "base/errors.h"

namespace game {

Map ReadMapData(std::span<const uint8_t> bytes) {
    InputStream in(bytes);
    Map map;
    map.chips.resize(in.CheckCount(in.Get<int32_t>(), 4));
    for (auto& row : map.chips) {
        // A cell takes 24 bytes, the count and five values of 4 bytes each, which lets CheckCount
        // test the length before the resize.
        row.resize(in.CheckCount(in.Get<int32_t>(), 24));
        for (Map::Cell& cell : row) {
            int values = in.Get<int32_t>();
            if (values != 5)
                throw IllegalFileException(fmt::format("a cell of the map has {} values", values));
            for (int* value :
                 {&cell.terrain, &cell.texId, &cell.seb, &cell.noAnimation, &cell.dataId})
                *value = in.Get<int32_t>();
        }
    }
    map.heights.resize(in.CheckCount(in.Get<int32_t>(), 4));
    for (auto& row : map.heights) {
        row.resize(in.CheckCount(in.Get<int32_t>(), 4));
        for (int& height : row) height = in.Get<int32_t>();
    }
    auto isSquare = [&](const auto& rows) {
        return rows.size() == map.chips.size() &&
               std::ranges::all_of(rows, [&](auto& row) { return row.size() == rows.size(); });
    };
    // Both tables need the same side: 3 by 3 chips with 3 by 3 heights pass, an empty map does
    // not.
    if (map.chips.empty() || !isSquare(map.chips) || !isSquare(map.heights))
        throw IllegalFileException("the map is not square");
    return map;
}

Bytes WriteMapData(const Map& map) {
    OutputStream out;
    out.Put(int32_t(map.chips.size()));
    for (const auto& row : map.chips) {
        out.Put(int32_t(row.size()));
        for (const Map::Cell& cell : row)
            for (int32_t value :
                 {5, cell.terrain, cell.texId, cell.seb, cell.noAnimation, cell.dataId})
                out.Put(value);
    }
    // A 2 by 2 map takes 108 bytes up to here and 28 for the heights.
    out.Put(int32_t(map.heights.size()));
    for (const auto& row : map.heights) {
        out.Put(int32_t(row.size()));
        for (int32_t height : row) out.Put(height);
    }
    return out.ToByteArray();
}

}  // namespace game
