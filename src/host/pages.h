#pragma once

#include <cstddef>

// Memory straight from the system, for what the heap cannot do. Its pages have different sizes, but
// kUnit bytes are whole pages on every machine.
namespace morvo::Pages {

constexpr size_t kUnit = 16384;

// Zeros. Only addresses at first: each page takes memory when it is first used.
void* Reserve(size_t size);
void* ReserveShared(size_t size);  // the same, for Show

// Gives back the memory at `at`. From now on its addresses show what lies at `shared`.
void Show(void* shared, size_t size, void* at);

// Fewer and larger pages, where the system has them: for what is visited all the time.
void PreferLarge(void* at, size_t size);

// The heap keeps some megabytes that are free: a save and a load need them each time, and new pages
// cost more than what is done with them. To be called before all else.
void KeepFreed();

}  // namespace morvo::Pages
