/*
 * Builds the map and then the systems of a new world, and sets the saved cursor to its first
 * territory.
 */
#include "game/main/realm.h"

#include "game/ecs/systems.h"
#include "game/ecs/world.h"
#include "game/main/app_data.h"
#include "game/main/save_keys.h"

namespace game {

void CreateRealm(World& world, int size) {
    constexpr int kCell = 24, kArea = 16;
    constexpr int kFirstTerritory = 40;  // cells from the southern corner
    world.CreateOstrel();
    world.CreateMap(size, size, 2 * kCell, kCell, kCell, kCell, kArea, kArea);
    Systems::CreateSystems(world);
    AppData::Saved(AppData::SAVEI_CURSOR_X) = 0;
    // A size of 100 gives 24 * (100 - 40) = 1440.
    AppData::Saved(AppData::SAVEI_CURSOR_Y) = kCell * (size - kFirstTerritory);
}

}  // namespace game
