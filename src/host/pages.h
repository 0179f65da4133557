#pragma once

#include <cstddef>

// Memory directly from the system, for things that the heap cannot do. The size of pages depends on
// the machine, but kUnit is always a multiple of it.
namespace morvo::Pages {

constexpr size_t kUnit = 16384;

// Memory filled with zeros. At first only the addresses are reserved; each page uses memory after
// its first use.
void* Reserve(size_t size);
void* ReserveShared(size_t size);  // the same, for Show

// Releases the memory at `at`. After that, its addresses show the contents of `shared`.
void Show(void* shared, size_t size, void* at);

// Asks for larger pages, if the system has them. For memory that is used all the time.
void PreferLarge(void* at, size_t size);

// Makes the heap keep some free megabytes. Saving and loading need them each time, and new pages
// from the system would take longer than the work itself. Call it before everything else.
void KeepFreed();

}  // namespace morvo::Pages
