#pragma once

#include <cstdint>
#include <stdexcept>
#include <utility>

// All random numbers of the game. Each call returns the next number of a sequence, so the order of
// the calls matters. Store results in named variables; never use two random numbers as arguments of
// the same call.
namespace morvo::Random {

// Each thread has its own sequence. Without a call of Seed the sequence is different in every run.
void Seed(uint64_t seed);

int Rand();                  // 0 or more
int Rand(int n);             // 0 to n − 1, and 0 for 0
int Rand(int min, int max);  // includes both

bool Hits(int percent);
bool Hits1000(int rate);
bool Hits10000(int rate);

template <class Hit, class Miss>
auto Choose(int percent, Hit hit, Miss miss) {
    return Hits(percent) ? hit : miss;
}

template <class Items>
decltype(auto) Pick(Items&& items) {
    if (std::size(items) == 0) throw std::logic_error("array length is 0.");
    return items[size_t(Rand(int(std::size(items))))];
}

template <class Items, class T = typename Items::value_type>
T PickOr(const Items& items, std::type_identity_t<T> otherwise) {
    return std::size(items) == 0 ? otherwise : T(Pick(items));
}

template <class Items>
void Shuffle(Items& items) {
    for (size_t i = std::size(items); i >= 2; i--) std::swap(items[i - 1], items[Rand(int(i))]);
}

}  // namespace morvo::Random
