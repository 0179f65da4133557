#include <benchmark/benchmark.h>

#include <cstdlib>

int main(int count, char** arguments) {
    setenv("CONTENT_DIR", CONTENT, 0);  // as the tests have it
    benchmark::Initialize(&count, arguments);
    benchmark::RunSpecifiedBenchmarks();
}
