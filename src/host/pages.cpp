/*
 * Gets zeroed address ranges through mmap, maps shared memory at a second place, and raises two
 * limits of the glibc heap.
 */
#include "host/pages.h"

#include <malloc.h>
#include <sys/mman.h>

#include <cstring>
#include <new>

namespace morvo {
namespace {

void* Map(void* at, size_t size, int flags) {
    void* memory =
        mmap(at, size, PROT_READ | PROT_WRITE, MAP_ANONYMOUS | MAP_NORESERVE | flags, -1, 0);
    if (memory == MAP_FAILED) throw std::bad_alloc();
    return memory;
}

}  // namespace

void* Pages::Reserve(size_t size) { return Map(nullptr, size, MAP_PRIVATE); }
void* Pages::ReserveShared(size_t size) { return Map(nullptr, size, MAP_SHARED); }

void Pages::Show(void* shared, size_t size, void* at) {
    // An old size of 0 makes mremap map the shared pages a second time and keep the first mapping.
    // If that fails, `at` gets a private copy of the present contents.
    if (mremap(shared, 0, size, MREMAP_MAYMOVE | MREMAP_FIXED, at) == MAP_FAILED)
        std::memcpy(Map(at, size, MAP_PRIVATE | MAP_FIXED), shared, size);
}

void Pages::PreferLarge(void* at, size_t size) { madvise(at, size, MADV_HUGEPAGE); }

void Pages::KeepFreed() {
#ifdef __GLIBC__
    constexpr int kMost = 16 << 20;
    mallopt(M_MMAP_THRESHOLD, kMost);
    mallopt(M_TRIM_THRESHOLD, kMost);
#endif
}

}  // namespace morvo
