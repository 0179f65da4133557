#include "game/data/map_chip_data.h"
#include "game/economy/facility_buttons.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/screens/sub_form.h"
#include "game/town/egg_system.h"
#include "game/town/town_system.h"
#include "game/view/button_ids.h"
#include "ruler.h"

// Eggs find a room, and whoever hatches there goes along against bosses.
namespace game {

bool KeepMonsters(Ruler& ruler) {
    constexpr int kSome = 12, kEgg = 0;
    if (!ruler.town() || !ruler.Seldom(30, kSome)) return false;
    for (Entity& room : ruler.world.GetSubSet(ComponentType::Facility)) {
        if (!room.hasMapChip() || !room.hasCell() || room.hasConstruction() ||
            room.facility().belongTown != ruler.town())
            continue;
        auto button = ButtonOf(room);
        if (button && button->button == ButtonIds::HatchingMonsterEgg) {
            PressFacilityButton(button->button, room);
            ruler.CloseAll();
            ruler.Log("hatches a monster");
            return true;
        }
        if (!button || button->button != ButtonIds::SetMonsterEgg ||
            ruler.world.system<EggSystem>().SearchEggsInWarehouse(ruler.town()).empty())
            continue;
        PressFacilityButton(button->button, room);
        ruler.Press(kEgg);
        ruler.Pick(0);
        ruler.Pick(0);
        ruler.CloseAll();
        ruler.Log("puts an egg into its room");
        return true;
    }
    return !ruler.world.system<EggSystem>().SearchEggsInWarehouse(ruler.town()).empty() &&
           Furnish(ruler, MapChipData::FirstDataCategoryOf(MapChipData::CATEGORY_MONSTER_ROOM));
}

}  // namespace game
