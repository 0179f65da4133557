#include <benchmark/benchmark.h>

#include <cstdlib>

#include "host/pages.h"

int main(int count, char** arguments) {
    setenv("CONTENT_DIR", CONTENT, 0);  // like the tests
    morvo::Pages::KeepFreed();          // like the game
    benchmark::Initialize(&count, arguments);
    benchmark::RunSpecifiedBenchmarks();
}
