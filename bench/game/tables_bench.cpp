/*
 * Times the way from the archive's bytes to the loaded tables; the file is read once before the
 * loop, so the disk does not count.
 */
#include <benchmark/benchmark.h>

#include <filesystem>

#include "base/safe_file.h"
#include "game/data/data.h"
#include "io/encrypter.h"
#include "io/jar_inflater.h"

// Loads all tables from their archive, as the game does at its start.
static void LoadTables(benchmark::State& state) {
    auto file = morvo::ReadWholeFile(std::filesystem::path(std::getenv("CONTENT_DIR")) /
                                     "English.lproj/xls.dat");
    if (!file) return state.SkipWithError("no tables: build the content first");
    for (auto _ : state) {
        // Each iteration needs its own copy, because the bytes are decoded in place and then moved
        // away.
        morvo::Bytes archive = *file;
        morvo::Encrypter::Decode(archive);
        std::atomic<int> count = 0;
        game::Data::Load(morvo::JarInflater(std::move(archive)), count);
    }
}
BENCHMARK(LoadTables)->Unit(benchmark::kMillisecond);
