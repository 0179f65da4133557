/*
 * Gathers what the town has waiting: energy from pumps, trophy prizes and errands. Collect always
 * begins with the pumps and then makes at most one visit, to the trophies or, failing that, to the
 * errands.
 */
#include "app/keypad.h"
#include "game/data/data.h"
#include "game/data/map_chip_data.h"
#include "game/data/mission_data.h"
#include "game/data/param.h"
#include "game/economy/holdings.h"
#include "game/economy/stamina_system.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/progress/event_scripts.h"
#include "game/progress/mission_system.h"
#include "game/progress/trophy_system.h"
#include "game/screens/menus/open.h"
#include "game/view/button_ids.h"
#include "ruler.h"

// Collects energy and prizes, and starts errands.
namespace game {
namespace {

// Collecting energy does not count as an action.
void CollectEnergy(Ruler& ruler) {
    constexpr int kEnough = 80;
    for (Entity& pump : ruler.world.GetSubSet(ComponentType::Mining)) {
        // The level is tested again before each pump, because the last one may have raised it.
        // With a maximum of 50, collecting goes on at 40 and stops at 41.
        if (AppData::GetStamina() * 100 > AppData::GetMaxStamina() * kEnough) return;
        if (!pump.hasMapChip() || !StaminaSystem::CheckStaminaStock(pump)) continue;
        // The upper bits of the button number hold the kind of button, and the lower 16 bits hold
        // the key of the cell.
        ruler.TouchButton((ButtonIds::CollectStamina << 16) |
                          ruler.world.map().GetCellKey(pump.cell().xi, pump.cell().yi));
    }
}

// Starts the first open errand.
bool TakeErrand(Ruler& ruler) {
    if (!ruler.House(MapChipData::CATEGORY_MISSION)) return false;
    // This may be null if no errand is running. It is compared again at the end to see whether the
    // new errand was accepted.
    const MissionData* now = MissionSystem::challengingMissionData();
    constexpr int kWhile = 20;
    if (!ruler.Seldom(1, kWhile)) return false;
    int row = 0;
    for (const MissionData& mission : Data::missionData) {
        if (!mission.IsOpen()) continue;
        if (!mission.IsComplete() && &mission != now) {
            ruler.Open(CreateMissionSelect());  // this also gives the prize of the last errand
            ruler.Pick(row);
            ruler.Pick(row);
            ruler.CloseAll();
            return MissionSystem::challengingMissionData() != now;
        }
        // Completed errands and the running one are not chosen, but they take up a row in the
        // list, so they must be counted. Closed ones have no row.
        row++;
    }
    return false;
}

}  // namespace

bool Collect(Ruler& ruler) {
    CollectEnergy(ruler);
    // Trophies are counted only after the first visit.
    bool isNew = !AppData::CheckStartFlag(AppData::TropyStart);
    // Seldom is asked last, so it is not used up when there is nothing to fetch.
    if (ruler.House(MapChipData::CATEGORY_TROPHY) &&
        (isNew || ruler.world.system<TrophySystem>().ReceivableCount() > 0) &&
        ruler.Seldom(0, 20)) {
        ruler.Open(CreateTrophy());
        ruler.Key(KEY_SOFT1);
        ruler.CloseAll();
        return true;
    }
    return TakeErrand(ruler);
}

}  // namespace game
