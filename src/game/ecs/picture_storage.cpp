#include "game/ecs/picture_storage.h"

#include <sys/mman.h>

#include <cstdint>
#include <memory>
#include <new>
#include <utility>

#include "game/ecs/entity.h"

namespace game {
namespace {

constexpr size_t kBlock = 16384;  // whole pages on every machine

struct Block {
    static constexpr size_t kPlaces = kBlock / sizeof(Entity) - 1;

    alignas(sizeof(Entity)) size_t living;  // and one more while it is being filled
    alignas(sizeof(Entity)) char places[kPlaces][sizeof(Entity)];
};
static_assert(sizeof(Block) == kBlock);

void* Map(void* at, size_t size, int flags) {
    void* memory =
        mmap(at, size, PROT_READ | PROT_WRITE, MAP_ANONYMOUS | MAP_NORESERVE | flags, -1, 0);
    if (memory == MAP_FAILED) throw std::bad_alloc();
    return memory;
}

Block* NewBlock() {
    constexpr size_t kRegion = 4096 * kBlock;  // addresses; memory comes with the first use
    static uintptr_t next = 0, end = 0;
    if (next == end) {
        void* region = Map(nullptr, kRegion + kBlock, MAP_PRIVATE);
        next = (reinterpret_cast<uintptr_t>(region) | (kBlock - 1)) + 1;
        end = next + kRegion;
    }
    auto* block = reinterpret_cast<Block*>(std::exchange(next, next + kBlock));
    block->living = 1;
    return block;
}

void Fill(void* memory, size_t size, const Entity& entity) {
    std::uninitialized_fill_n(static_cast<Entity*>(memory), size / sizeof(Entity), entity);
}

// Neighbouring blocks show neighbouring pages, so that the system keeps them as one mapping.
void GiveBack(Block* block) {
    constexpr size_t kShown = 16 * kBlock;
    static char* shown = nullptr;
    Entity destroyed = *reinterpret_cast<Entity*>(block->places[0]);
    if (!shown) {
        shown = static_cast<char*>(Map(nullptr, kShown, MAP_SHARED));
        Fill(shown, kShown, destroyed);
    }
    char* part = shown + reinterpret_cast<uintptr_t>(block) % kShown;
    if (mremap(part, 0, kBlock, MREMAP_MAYMOVE | MREMAP_FIXED, block) == MAP_FAILED)
        Fill(Map(block, kBlock, MAP_PRIVATE | MAP_FIXED), kBlock, destroyed);
}

}  // namespace

void* PictureStorage::Take() {
    static Block* block = NewBlock();
    static size_t used = 0;
    if (used == Block::kPlaces) {
        Block* full = std::exchange(block, NewBlock());
        Leave(full->places[0]);
        used = 0;
    }
    block->living++;
    return block->places[used++];
}

void PictureStorage::Leave(void* entity) {
    auto* block = reinterpret_cast<Block*>(reinterpret_cast<uintptr_t>(entity) & -kBlock);
    if (--block->living == 0) GiveBack(block);
}

}  // namespace game
