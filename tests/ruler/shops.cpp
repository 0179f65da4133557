#include <algorithm>

#include "game/data/data.h"
#include "game/data/house_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/map/land_place_system.h"
#include "game/screens/people/resident_choice.h"
#include "game/screens/screen_table.h"
#include "game/screens/sub_form.h"
#include "game/town/land_system.h"
#include "game/town/town_system.h"
#include "game/view/touch_kind.h"
#include "language/language.h"
#include "ruler.h"

// Later fights are won with good gear: whoever can make it gets a shop before a cottage.
namespace game {
namespace {

Entities Plots(Ruler& ruler) {
    Entities plots;
    for (Entity& land : ruler.world.GetSubSet(ComponentType::Land)) plots.push_back(&land);
    return plots;
}

// Somebody of the town, without a home if there is one.
Entity* WhoWouldKeep(Ruler& ruler, const HouseData& shop) {
    Entity* best = nullptr;
    for (Entity* e : TownSystem::GetResidents(ruler.world, ruler.town())) {
        const HouseData* home = e->resident().houseData();
        if (shop.CheckJob(e->human().job()) &&
            (!home || home->category == HouseData::CATEGORY_PRIVATE_HOUSE) &&
            (!best || (home == nullptr) > (best->resident().houseData() == nullptr)))
            best = e;
    }
    return best;
}

// What the board of his cottage does, or the one of the bed that he was lent.
void MoveOut(Ruler& ruler, Entity& person) {
    Entity* land = person.resident().land;
    if (!IsAlive(land)) return;
    if (land->land().owner() == &person) {
        ruler.world.system<LandSystem>().DestroyLand(land);
        return;
    }
    for (Entity* bed : Entities(land->land().furnitures))
        if (IsAlive(bed) && bed->hasFacility()) bed->facility().UnassignStaff(&person);
}

bool Open(Ruler& ruler, const HouseData& shop) {
    constexpr int kOwner = 0;
    Entity* keeper = WhoWouldKeep(ruler, shop);
    if (!keeper) return false;
    Entity* town = ruler.town();
    std::vector<Cost> costs{shop.Costs().begin(), shop.Costs().end()};
    if (ruler.Seldom(60000 + shop.id, 100))
        ruler.Log(fmt::format("would like {} of {} to open a {}", keeper->human().name,
                              ruler.town()->town().name, Language::LT(shop.name)));
    if (!ruler.Affords(costs)) return ruler.SaveFor(costs), false;
    Entities plots = Plots(ruler);
    auto vacant = std::ranges::find_if(plots, [&](const Entity* land) {
        return land->land().Check(LandComponent::FLAG_GIVE) && LandSystem::HasRoomFor(land, shop) &&
               LandSystem::FindTown(*land) == town;
    });
    if (vacant == plots.end()) {
        bool sells = shop.type == HouseData::TYPE_STORE;
        const MapChipData* plot =
            LandPlaceSystem::GetPlotChip(sells ? LandComponent::SIZE_M : LandComponent::SIZE_S);
        return plot && plot->isFound() && ruler.Place(*plot);
    }
    MoveOut(ruler, *keeper);
    Entity& land = **vacant;
    Entities people =
        FindResidents(ruler.world, town, {.mode = RESIDENT_LIST_MODE_LAND_GIVE, .land = &land});
    // As the list shows them: those that suit him come first.
    std::vector<const HouseData*> houses;
    for (const HouseData& house : Data::houseData)
        if (house.isFound()) houses.push_back(&house);
    const JobData& job = keeper->human().job();
    std::ranges::stable_sort(houses, std::greater(), [&](const HouseData* house) {
        return (house->CheckJob(job) ? 2 : 0) + (LandSystem::HasRoomFor(&land, *house) ? 1 : 0);
    });
    ruler.TouchButton(VALUE_LAND_GIVE | land.land().id);
    ruler.Pick(int(std::ranges::find(people, keeper) - people.begin()));
    ruler.Press(kOwner);
    for (int tap = 0; tap < 2 && ruler.top() && ruler.top()->type_ == TYPE_HOUSE_POLICY; tap++)
        ruler.Pick(int(std::ranges::find(houses, &shop) - houses.begin()));  // chosen, then built
    ruler.CloseAll();
    bool opens = land.land().hasOwner() && land.land().houseId == shop.id;
    ruler.Log(fmt::format("{} {} a {}", opens ? "gives" : "cannot give", keeper->human().name,
                          Language::LT(shop.name)));
    return opens;
}

}  // namespace

bool OpenShop(Ruler& ruler) {
    if (!ruler.town()) return false;
    for (int category : {HouseData::CATEGORY_ARMOR, HouseData::CATEGORY_WEAPON,
                         HouseData::CATEGORY_SURVEY, HouseData::CATEGORY_SKILL,
                         HouseData::CATEGORY_RESTAURANT, HouseData::CATEGORY_ACCESSORY}) {
        const HouseData* shop = Data::houseData.First(
            [&](const HouseData& house) { return house.category == category && house.isFound(); });
        Entities plots = Plots(ruler);
        if (shop &&
            std::ranges::none_of(plots,
                                 [&](const Entity* land) {
                                     return land->land().hasOwner() &&
                                            land->land().houseId == shop->id;
                                 }) &&
            Open(ruler, *shop))
            return true;
    }
    return false;
}

}  // namespace game
