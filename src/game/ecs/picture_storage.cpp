#include "game/ecs/picture_storage.h"

#include <cstdint>
#include <memory>
#include <utility>

#include "game/ecs/entity.h"
#include "host/pages.h"

namespace game {
namespace {

constexpr size_t kBlock = Pages::kUnit;

struct Block {
    static constexpr size_t kPlaces = kBlock / sizeof(Entity) - 1;

    alignas(sizeof(Entity)) size_t living;  // plus one while the block is being filled
    alignas(sizeof(Entity)) char places[kPlaces][sizeof(Entity)];
};
static_assert(sizeof(Block) == kBlock);

Block* NewBlock() {
    constexpr size_t kRegion = 4096 * kBlock;  // addresses; memory is used at the first write
    static uintptr_t next = 0, end = 0;
    if (next == end) {
        void* region = Pages::Reserve(kRegion + kBlock);
        next = (reinterpret_cast<uintptr_t>(region) | (kBlock - 1)) + 1;
        end = next + kRegion;
    }
    auto* block = reinterpret_cast<Block*>(std::exchange(next, next + kBlock));
    block->living = 1;
    return block;
}

// Blocks that follow each other show pages that follow each other. So the system can keep them as
// one mapping.
void GiveBack(Block* block) {
    constexpr size_t kShown = 16 * kBlock;
    static char* shown = nullptr;
    if (!shown) {
        shown = static_cast<char*>(Pages::ReserveShared(kShown));
        std::uninitialized_fill_n(reinterpret_cast<Entity*>(shown), kShown / sizeof(Entity),
                                  *reinterpret_cast<Entity*>(block->places[0]));
    }
    Pages::Show(shown + reinterpret_cast<uintptr_t>(block) % kShown, kBlock, block);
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
