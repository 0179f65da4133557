/*
 * Stores the records of a table in slots indexed by id and moves their changed values to and from
 * the game save. Pack writes a count, then an id, a size and the value bytes for each record;
 * Unpack reads the same layout and uses the size to step over ids it does not know. Pack, Unpack
 * and Forget call the table's writer or reader unchecked, so they are only for tables where
 * isSaved() is true.
 */
#include "game/data/table.h"

#include <algorithm>
#include <stdexcept>

#include "base/errors.h"
#include "game/data/data_cache.h"
#include "game/ecs/save_stream.h"

namespace game {

void BaseTable::Missing(int id) const {
    throw std::out_of_range(fmt::format("the table {} has no record {}", name, id));
}

void BaseTable::Set(List<std::unique_ptr<BaseData>> records) {
    DataCache::Clear();
    int top = 0;
    for (const auto& record : records) top = std::max(top, record->id);
    slots_.clear();
    // Ids serve as indexes and must not be negative. The ids 1, 2 and 5 give six slots, of which
    // 0, 3 and 4 stay null. Pointers to the earlier records are invalid from here on.
    slots_.resize(size_t(top) + 1);
    for (auto& record : records) {
        size_t id = size_t(record->id);
        slots_[id] = std::move(record);
    }
}

void BaseTable::Forget(World& world) {
    for (const auto& record : slots_) {
        if (!record) continue;
        SaveWriter fresh;
        // The values of a newly made record are written out and read into the existing one. This
        // resets just what is saved and keeps the columns and the address of the record.
        write_(*make(), fresh);
        SaveReader in(fresh.bytes(), world);
        record->ResetFound();
        read_(*record, in);
    }
}

std::vector<uint8_t> BaseTable::Pack() const {
    SaveWriter out, values;
    auto present = [](const auto& record) { return record != nullptr; };
    out(int16_t(std::ranges::count_if(slots_, present)));
    for (const auto& record : slots_) {
        if (!record) continue;
        values.Reset();
        write_(*record, values);
        std::span<const uint8_t> bytes = values.bytes();
        // The id and the count above are stored in 16 bits, so neither may exceed 32767.
        out(int16_t(record->id), int(bytes.size()));
        out.Raw(bytes);
    }
    return out.bytes();
}

void BaseTable::Unpack(World& world, std::span<const uint8_t> block, int version) {
    SaveReader in(block, world, version);
    int16_t count = 0;
    in(count);
    while (count-- > 0) {
        int16_t id = 0;
        int size = 0;
        in(id, size);
        // Must come before subspan, which requires a size within the block.
        if (size < 0 || size_t(size) > block.size() - in.position())
            throw std::runtime_error(fmt::format("the saved table {} is cut short", name));
        std::span values = block.subspan(in.position(), size_t(size));
        if (BaseData* record = Find(id)) {
            SaveReader own(values, world, version);
            read_(*record, own);
            // Reading fewer or more bytes than were written means that the reader does not match
            // the saved layout. Records handled before the throw keep their loaded values.
            if (own.position() != values.size())
                throw IllegalFileException(fmt::format("{} {} was misread", name, id));
            record->Deserialized();
        }
        // `own` is a separate reader, so `in` still stands before the values. It has to pass them
        // for known and unknown records alike, or the next id would be read from the middle of
        // this one.
        for (uint8_t byte = 0; size > 0; size--) in(byte);
    }
}

}  // namespace game
