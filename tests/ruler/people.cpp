#include "game/data/data.h"
#include "game/data/house_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/main/app_data.h"
#include "game/map/chip_place_system.h"
#include "game/map/construction_system.h"
#include "game/progress/event_scripts.h"
#include "game/screens/screen_table.h"
#include "game/screens/sub_form.h"
#include "game/town/land_system.h"
#include "game/town/town_system.h"
#include "game/view/button_ids.h"
#include "game/view/touch_kind.h"
#include "ruler.h"

// Who comes, where he lives, and what he gets.
namespace game {

bool House(Ruler& ruler) { return false; }

bool Hire(Ruler& ruler) {
    Entity* town = ruler.town();
    if (!town || !ruler.world.system<TownSystem>().GetHallButtons(*town).invite ||
        TownSystem::IsResidentsFull(ruler.world, town))
        return false;
    bool anybody = false;
    for (const JobData& job : Data::jobData)
        anybody |= !job.isKing() && job.type == JobData::TYPE_RESIDENT && job.isFound() &&
                   !job.isUnreleased() && job.stock() > 0;
    if (!anybody) {
        ruler.report.shortOf["applicants"]++;
        return false;
    }
    int before = TownSystem::CountResidents(ruler.world, town);
    ruler.TouchButton((ButtonIds::AddResident << 16) | town->town().id);
    constexpr int kMeet = 2, kHire = 1;  // the first of the list can come
    if (ruler.top() && ruler.top()->type_ == TYPE_NEW_RESIDENT_SELECT) ruler.Press(kMeet);
    if (ruler.top() && ruler.top()->type_ == TYPE_NEW_RESIDENT) ruler.Press(kHire);
    ruler.CloseAll();
    return TownSystem::CountResidents(ruler.world, town) > before;
}

bool Care(Ruler&) { return false; }

}  // namespace game
