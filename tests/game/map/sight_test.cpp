/*
 * Checks which cells IsBehindRoof reports as hidden by a building. It asks about the same cells
 * with the building and after its removal, and the difference is what this building hides.
 */
#include "game/map/sight.h"

#include <doctest/doctest.h>

#include "game/ecs/components.h"
#include "game/fixture/first_town.h"
#include "game/fixture/stage.h"
#include "game/map/destruct_system.h"

using namespace game;

TEST_CASE("a building hides only what is behind its picture") {
    Stage stage;  // with pictures
    World& world = Worlds::Instance().Main;
    Build(world, "Town hall");
    struct {
        const char* building;
        std::vector<Location> hidden;  // distances behind its first cell
    } cases[] = {{"Laboratory", {{1, 1}, {2, 2}, {3, 3}, {0, 1}, {1, 0}}},
                 {"Fountain", {{1, 1}, {0, 1}, {1, 0}}},
                 {"Well", {{1, 1}, {0, 1}, {1, 0}}}};
    for (const auto& [building, hidden] : cases) {
        CAPTURE(building);
        const Rect area = Build(world, building).mapChipRect().ToRect();
        auto look = [&] {
            std::vector<Location> found;
            // The distances are subtracted, so {1, 1} means the cell at area.x - 1, area.y - 1.
            // The lists above must keep this order, since vectors are compared element by element.
            for (Location at : {Location{1, 1}, {2, 2}, {3, 3}, {4, 4}, {0, 1}, {1, 0}, {-3, 1}})
                if (IsBehindRoof(world, {area.x - at.x, area.y - at.y, 1, 1})) found.push_back(at);
            return found;
        };
        std::vector<Location> with = look();
        DestructSystem::DestructChip(world, {.xi = area.x, .yi = area.y});
        std::vector<Location> others = look();
        // Cells that are still hidden without the building, for example by the town hall, do not
        // count.
        std::erase_if(with, [&](Location at) { return std::ranges::count(others, at) > 0; });
        CHECK(with == hidden);
    }
}
