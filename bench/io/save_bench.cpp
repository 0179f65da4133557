/*
 * Measures how fast a town of 12800 records becomes the bytes of a save, and how fast it is read
 * back. The records pass through StreamUtil, Property and RecordStore, and in the reverse order
 * when they are loaded. Two more benchmarks encode a long list of numbers, once with WriteArray
 * and once byte by byte.
 */
#include <benchmark/benchmark.h>

#include <cstring>

#include "io/property.h"
#include "io/record_store.h"
#include "io/stream_util.h"

using namespace morvo;

namespace {

// About 1.5 MB of data like the save of a large realm: many small records of numbers, lists and
// short texts.
struct Resident {
    int32_t id = 0;
    int16_t level = 3, cellX = 80, cellY = 81;
    int64_t money = 1000;
    std::string name = "Ostrelia";
    List<int> parameters = List<int>(20, 7);
    bool alive = true;

    // The order and the types of these writes are the format. Deserialize has to repeat them
    // exactly, or all later fields shift.
    void Serialize(OutputStream& out) const {
        using namespace StreamUtil;
        WriteInt(out, id);
        WriteShort(out, level), WriteShort(out, cellX), WriteShort(out, cellY);
        WriteLong(out, money);
        WriteString(out, name);
        WriteArray(out, parameters);
        WriteBoolean(out, alive);
    }
    void Deserialize(InputStream& in) {
        using namespace StreamUtil;
        id = ReadInt(in);
        // The comma operator runs the reads from left to right, as the format needs.
        level = ReadShort(in), cellX = ReadShort(in), cellY = ReadShort(in);
        money = ReadLong(in);
        name = ReadString(in);
        parameters = ReadArray<List<int>>(in);
        alive = ReadBoolean(in);
    }
    bool operator==(const Resident&) const = default;
};

List<Resident> MakeTown() {
    List<Resident> town(12800);
    // Different ids make each record unique, so the comparison in DecodeSave also notices records
    // in the wrong order.
    for (size_t i = 0; i < town.size(); i++) town[i].id = int32_t(i);
    return town;
}

Bytes Encode(const List<Resident>& town) {
    OutputStream out;
    StreamUtil::WriteArray(out, town);
    return std::move(out).ToByteArray();
}

// Converts the data to the bytes of a save file, and back.
void EncodeSave(benchmark::State& state) {
    List<Resident> town = MakeTown();
    size_t size = 0;
    for (auto _ : state) {
        Property save;
        save.bins = {Encode(town)};
        size = RecordStore::Pack(save.ToByteArray()).size();
        benchmark::DoNotOptimize(size);
    }
    state.counters["bytes"] = double(size);
}
BENCHMARK(EncodeSave)->Unit(benchmark::kMillisecond);

void DecodeSave(benchmark::State& state) {
    List<Resident> town = MakeTown();
    Property save;
    save.bins = {Encode(town)};
    Bytes file = RecordStore::Pack(save.ToByteArray());
    for (auto _ : state) {
        Property loaded;
        loaded.Load(RecordStore::Unpack(file));
        // The bytes are moved out of the Property, which is possible because each round loads a
        // new one. The comparison below is part of the measured time.
        InputStream in(std::move(*loaded.bins[0]));
        if (StreamUtil::ReadArray<List<Resident>>(in) != town) state.SkipWithError("not the same");
    }
}
BENCHMARK(DecodeSave)->Unit(benchmark::kMillisecond);

// Only the encoding. The simple version writes each byte of a number with a separate call.
void EncodeNumbers(benchmark::State& state) {
    // 375000 numbers of four bytes are 1.5 million bytes, about the size of the save above.
    List<int> numbers(375000, 123456);
    for (auto _ : state) {
        OutputStream out;
        StreamUtil::WriteArray(out, numbers);
        benchmark::DoNotOptimize(out.Size());
    }
}
BENCHMARK(EncodeNumbers)->Unit(benchmark::kMillisecond);

void EncodeNumbersPlain(benchmark::State& state) {
    List<int> numbers(375000, 123456);
    auto write = [&] {
        OutputStream out;
        // The count comes first, then each number from its highest byte to its lowest: 123456
        // becomes 00 01 E2 40.
        StreamUtil::WriteInt(out, int(numbers.size()));
        for (int number : numbers)
            for (int shift : {24, 16, 8, 0}) out.Write(number >> shift);
        return std::move(out).ToByteArray();
    };
    OutputStream ours;
    StreamUtil::WriteArray(ours, numbers);
    // Both versions must give the same bytes, otherwise their times would not be comparable. This
    // runs before the timed loop.
    if (write() != ours.ToByteArray()) return state.SkipWithError("not the same bytes");
    for (auto _ : state) benchmark::DoNotOptimize(write());
}
BENCHMARK(EncodeNumbersPlain)->Unit(benchmark::kMillisecond);

}  // namespace
