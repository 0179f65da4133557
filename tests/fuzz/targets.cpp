#include "fuzz/targets.h"

#include <cstdlib>
#include <stdexcept>

#include "game/data/data.h"
#include "io/compressor.h"
#include "io/encrypter.h"
#include "io/jar_inflater.h"
#include "io/property.h"
#include "io/record_store.h"
#include "io/safe_file.h"

using namespace morvo;

namespace {

using Input = std::span<const uint8_t>;

Bytes ReadContent(const char* name) {
    const char* folder = std::getenv("CONTENT_DIR");
    auto data = ReadWholeFile(std::filesystem::path(folder ? folder : "build/dev/data") / name);
    if (!data)
        throw std::runtime_error("the content is not packed; CONTENT_DIR says where it lies");
    return *data;
}

JarInflater OpenTables() {
    Bytes tables = ReadContent("xls.dat");
    Encrypter::Decode(tables);
    return JarInflater(std::move(tables));
}

void RunArchive(Input input) {
    JarInflater jar(Bytes(input.begin(), input.end()));
    for (const std::string& name : jar.GetFiles()) jar.GetData(name);
}
std::vector<Bytes> ArchiveSeeds() {
    return {PackArchive({}), PackArchive({{"a.png", {1, 2, 3}}, {"en/a.png", {}}, {"b.txt", {9}}})};
}

// The saved tree; the checksum before it would keep everything else out.
void RunRecord(Input input) {
    Property tree;
    tree.Load(input);
    Property again;
    again.Load(tree.ToByteArray());
    if (again.ToByteArray() != tree.ToByteArray()) throw std::logic_error("a record changes");
}
std::vector<Bytes> RecordSeeds() {
    Property tree, child;
    child.ints = {1, -1};
    child.strs = {"日本", ""};
    tree.pros = {child, Property()};
    tree.lngs = {INT64_MIN};
    tree.bins = {Bytes{1, 2}, std::nullopt};
    return {tree.ToByteArray(), Property().ToByteArray()};
}

void RunCompressor(Input input) {
    if (Compressor::Expand(Compressor::Compress(input)) != Bytes(input.begin(), input.end()))
        throw std::logic_error("compressed data changes");
    Compressor::Expand(input);
}
std::vector<Bytes> CompressorSeeds() {
    return {Compressor::Compress(Bytes{1, 2, 3, 4, 5, 1, 1, 1}), Compressor::Compress(Bytes{7})};
}

// The first byte chooses the table.
void RunTable(Input input) {
    if (input.empty()) return;
    auto tables = game::Data::Tables();
    game::Data::Load(*tables[input[0] % tables.size()],
                     {reinterpret_cast<const char*>(input.data()) + 1, input.size() - 1});
}
std::vector<Bytes> TableSeeds() {
    std::vector<Bytes> seeds;
    JarInflater jar = OpenTables();
    auto tables = game::Data::Tables();
    for (size_t i = 0; i < tables.size(); i++) {
        Bytes text = jar.GetData(std::string(tables[i]->name) + ".txt").value_or(Bytes());
        text.resize(std::min<size_t>(text.size(), 2000));  // a few records
        text.insert(text.begin(), uint8_t(i));
        seeds.push_back(std::move(text));
    }
    return seeds;
}

}  // namespace

const std::vector<FuzzTarget> fuzzTargets = {
    {"archive", RunArchive, ArchiveSeeds},
    {"record", RunRecord, RecordSeeds},
    {"compressor", RunCompressor, CompressorSeeds},
    {"table", RunTable, TableSeeds},
};
