#include <benchmark/benchmark.h>

#include <cstdlib>

#include "host/pages.h"

int main(int count, char** arguments) {
    setenv("CONTENT_DIR", CONTENT, 0);  // as the tests have it
    morvo::Pages::KeepFreed();          // as the game does
    benchmark::Initialize(&count, arguments);
    benchmark::RunSpecifiedBenchmarks();
}
