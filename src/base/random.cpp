/*
 * Draws from one Mersenne Twister per thread; ranges and chances are built on the same Rand().
 */
#include "base/random.h"

#include <random>

#include "base/numbers.h"

namespace morvo::Random {
namespace {

std::mt19937& Engine() {
    thread_local std::mt19937 engine(std::random_device{}());
    return engine;
}

}  // namespace

void Seed(uint64_t seed) { Engine().seed(uint32_t(seed ^ seed >> 32)); }

int Rand() { return int((Engine()() >> 1) % 0x7FFFFFFF); }
// For 0 no number is drawn, so the sequence does not advance.
int Rand(int n) { return n == 0 ? 0 : Rand() % n; }
// Rand(3, 5) takes the remainder by 3 and adds 3.
int Rand(int min, int max) { return min + Mod(Rand(), max - min + 1); }

bool Hits(int percent) { return Rand(100) < percent; }
bool Hits1000(int rate) { return Rand(1000) < rate; }
bool Hits10000(int rate) { return Rand(10000) < rate; }

}  // namespace morvo::Random
