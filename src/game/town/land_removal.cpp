/*
 * Words the question that comes before a plot is cleared and opens the dialog that does it on a
 * yes. AskToClear begins with the house of a living owner, then adds what is lost for good and
 * which lodgers lose their homes. Furniture and used material are mentioned only if neither of
 * these applies.
 */
#include "game/town/land_removal.h"

#include <algorithm>

#include "game/data/facility_data.h"
#include "game/data/house_data.h"
#include "game/data/map_chip_data.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/map/destruct_system.h"
#include "game/screens/open.h"
#include "game/screens/sub_form.h"
#include "language/language.h"

namespace game {

// Names only the first loss in the order of the furniture; an empty string means that nothing is
// lost.
std::string LostWithHouse(const Entity& land) {
    for (const Entity* thing : land.land().furnitures)
        if (std::string lost = IsAlive(thing) ? DestructSystem::LostWith(*thing) : "";
            !lost.empty())
            return lost;
    return "";
}

// One lodger is named together with the bed. From two on, the text of the last one is dropped and
// only their number is told.
std::string LostByLodgers(const Entity& land) {
    int lodgers = 0;
    std::string lost;
    for (const Entity* bed : land.land().furnitures) {
        if (!IsAlive(bed) || !bed->hasFacility() ||
            !bed->facility().GetData().Check(FacilityData::FLAG_LODGER_ASSIGNABLE))
            continue;
        for (const Entity* lodger : bed->facility().EnumerateAssignedStaffs()) {
            if (lodger == land.land().owner()) continue;  // may sleep there, too
            lodgers++;
            lost = Language::LT("<0>さんの<1>もなくなります", lodger->human().name,
                                Language::LT(bed->mapChip().GetData().name));
        }
    }
    return lodgers > 1 ? Language::LT("下宿人<0>人の住まいもなくなります", lodgers) : lost;
}

std::string AskToClear(const Entity& land) {
    const LandComponent& plot = land.land();
    std::string question = Language::LT("土地を撤去しますか?");
    if (plot.isHouseSetupFinished() && IsAlive(plot.owner()))
        question += "<br>" + Language::LT("<0>さんの<1>もなくなります", plot.owner()->human().name,
                                          Language::LT(plot.houseData().name));
    std::string lost = LostWithHouse(land), homes = LostByLodgers(land);
    if (!lost.empty()) question += "<br>" + Language::LT("<0>は戻ってきません", lost);
    if (!homes.empty()) question += "<br>" + homes;
    // There is room for four lines. What is lost matters more than what is put away.
    if (!lost.empty() || !homes.empty()) return question;
    // The furniture left at this point is just put away, so a count is enough. A plot with neither
    // furniture nor a finished house gets the note about the material instead.
    if (auto things = std::ranges::count_if(plot.furnitures, IsAlive); things > 0)
        question += "<br>" + Language::LT("家具<0>個は片付けます", int(things));
    else if (!plot.isHouseSetupFinished())
        question += "<br>" + Language::LT("使った材料は戻ってきません");
    return question;
}

SubFormRef MakeClearDialog(const Entity& land, std::function<void()> clear) {
    return MakeDialog(AskToClear(land), "いいえ\tはい",
                      [clear = std::move(clear)](int answer) {
                          // Answers count from 0 in the order of the labels, so 1 is the yes.
                          if (answer == 1) clear();
                      },
                      {.toRead = 700});
}

}  // namespace game
