#include "app/keypad.h"
#include "game/common/app_data.h"
#include "game/common/save_keys.h"
#include "game/data/map_chip_data.h"
#include "game/screens/menus/open.h"
#include "ruler.h"

namespace game {

// The wheel of the lucky hut can be turned for free after some days with the game.
bool TurnWheel(Ruler& ruler) {
    enum { kPlay, kStop };
    constexpr int kTurning = 60, kStopping = 200;
    if (!ruler.town() || AppData::Saved(AppData::SAVEI_SLOT_STOCK_COUNT) < 1 ||
        !ruler.House(MapChipData::CATEGORY_SLOT_HOUSE))
        return false;
    ruler.Open(CreateSlotHouse());
    ruler.Press(kPlay);
    for (int i = 0; i < kTurning; i++) ruler.Step();
    ruler.Press(kStop);
    for (int i = 0; i < kStopping; i++) ruler.Step();
    ruler.Key(KEY_SELECT);  // the prize
    ruler.CloseAll();
    ruler.Log("turns the wheel of the lucky hut");
    return true;
}

}  // namespace game
