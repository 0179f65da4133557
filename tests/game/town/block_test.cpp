// Stores and pastures that stand together form a block; barriers connect to their neighbours.
#include <map>

#include "game/data/map_chip_data.h"
#include "game/ecs/components.h"
#include "game/fixture/first_town.h"
#include "game/map/destruct_system.h"
#include "game/town/block_system.h"

using namespace game;

namespace {

// A letter for each cell: w timber store, f larder, b barrier, anything else stays as it is.
struct Ground : FirstTown {
    static constexpr Location kCorner{130, 138};

    Ground() : FirstTown(0) {
        ChipPlaceSystem::PlaceChip(world, {.xi = 135, .yi = 135, .chip = &Chip("タウンホール")});
    }
    void Build(std::string_view plan) {
        Location at = kCorner;
        for (char c : plan) {
            const MapChipData* chip = c == 'w'   ? &Chip("木の倉")
                                      : c == 'f' ? &Chip("食糧庫")
                                      : c == 'b' ? &Chip("丸太の防壁")
                                                 : nullptr;
            if (chip)
                ChipPlaceSystem::PlaceChip(
                    world, {.xi = at.x, .yi = at.y, .chip = chip, .range = {at}, .force = true});
            c == '\n' ? (at = {kCorner.x, at.y + 1}) : (at.x++, at);
        }
    }
    Entity* At(int column, int row) {
        return MapSystem::GetMapChip(world, kCorner.x + column, kCorner.y + row, true);
    }
    // The same plan with the number of the block on each cell.
    std::string Blocks(int columns, int rows) {
        std::map<const Entity*, char> names;
        std::string plan;
        for (int row = 0; row < rows; row++, plan += '\n')
            for (int column = 0; column < columns; column++) {
                const Entity* block =
                    world.system<BlockSystem>().SearchBlockContains(At(column, row));
                plan += block ? names.emplace(block, char('1' + names.size())).first->second : '.';
            }
        return plan;
    }
};

}  // namespace

TEST_CASE("neighbouring stores of the same kind form a block") {
    Ground ground;
    World& world = ground.world;
    ground.Build(
        "ww.w\n"
        ".ff.\n"
        "w.w.\n");
    CHECK(ground.Blocks(4, 3) ==
          "11.2\n"
          ".33.\n"
          "4.5.\n");
    int town = ground.town().town().id;
    auto& blocks = world.system<BlockSystem>();
    size_t stores = blocks.SearchBlocksByCategory(town, MapChipData::CATEGORY_WAREHOUSE).size();

    // A new store between two blocks belongs to the first one; the blocks are not joined.
    ground.Build("..w.\n");
    CHECK(ground.Blocks(4, 1) == "1112\n");
    // A block stays one block when its middle is removed. It ends with its last store.
    DestructSystem::DestructChip(*ground.At(1, 0), false, false, false);
    CHECK(ground.Blocks(4, 1) == "1.12\n");
    DestructSystem::DestructChip(*ground.At(3, 0), false, false, false);
    CHECK(ground.Blocks(4, 1) == "1.1.\n");
    CHECK(blocks.SearchBlocksByCategory(town, MapChipData::CATEGORY_WAREHOUSE).size() ==
          stores - 1);

    ground.Load(ground.Save());
    CHECK(ground.Blocks(4, 3) ==
          "1.1.\n"
          ".22.\n"
          "3.4.\n");
}

TEST_CASE("barriers connect to neighbouring barriers") {
    Ground ground;
    auto joins = [&](int column, int row) {
        for (const Entity* child : ground.At(column, row)->cell().children)
            if (child->hasSeb() && child->seb().res == AppData::RSRES_WALL)
                return child->seb().frame;
        return -1;
    };
    constexpr int kUp = 1, kRight = 2, kDown = 4, kLeft = 8;
    ground.Build("bbb\n");
    CHECK(joins(0, 0) == kRight);
    CHECK(joins(1, 0) == (kLeft | kRight));
    CHECK(joins(2, 0) == kLeft);
    ground.Build("\n.b\n");
    CHECK(joins(1, 0) == (kLeft | kRight | kDown));
    CHECK(joins(1, 1) == kUp);
}
