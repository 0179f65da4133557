/*
 * Turns a resident into the owner of a special shop. OpenShop walks a fixed list of categories and
 * hands each shop kind that nobody owns yet to Open, until one call gets something done. Open
 * picks a keeper, checks the price and then looks for land. With a vacant plot it moves the keeper
 * out and works through the screens. Without one it can only prepare the ground, by placing a
 * plot, replacing a cottage or clearing the keeper's house, and a later call does the opening. So
 * true means that the town was changed, not that a shop now stands.
 */
#include <algorithm>

#include "base/cell_util.h"
#include "base/coordinate.h"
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
#include "game/map/chip_place_system.h"
#include "game/map/land_place_system.h"
#include "game/screens/people/open.h"
#include "game/screens/people/resident_choice.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/town/land_system.h"
#include "game/town/town_system.h"
#include "game/view/touch_kind.h"
#include "language/language.h"
#include "ruler.h"

// Good equipment is needed for later fights, so people who can make it get a shop before others get
// a house.
namespace game {
namespace {

Entities Plots(Ruler& ruler) {
    Entities plots;
    for (Entity& land : ruler.world.GetSubSet(ComponentType::Land)) plots.push_back(&land);
    return plots;
}

// Finds a person for the shop, if possible one without a house.
Entity* WhoWouldKeep(Ruler& ruler, const HouseData& shop) {
    Entity* best = nullptr;
    for (Entity* e : TownSystem::GetResidents(ruler.world, ruler.town())) {
        const HouseData* home = e->resident().houseData();
        // Owners of another kind of building are never taken, as they would have to give it up.
        // The last condition compares two bools: it holds only if this person has no house and the
        // best so far has one. Among equals the first one found stays.
        if (shop.CheckJob(e->human().job()) &&
            (!home || home->category == HouseData::CATEGORY_PRIVATE_HOUSE) &&
            (!best || (home == nullptr) > (best->resident().houseData() == nullptr)))
            best = e;
    }
    return best;
}

// Removes the person's house, or the bed of a lodger.
void MoveOut(Ruler& ruler, Entity& person) {
    Entity* land = person.resident().land;
    if (!IsAlive(land)) return;
    // An owner loses the whole house. A lodger must leave the house standing for the others, so
    // only the bed and the lodger's entry are released.
    if (land->land().owner() == &person) {
        ruler.world.system<LandSystem>().DestroyLand(land);
        return;
    }
    // The loop runs over a copy of the list, so a change to the furniture cannot disturb it.
    for (Entity* bed : Entities(land->land().furnitures))
        if (IsAlive(bed) && bed->hasFacility()) bed->facility().UnassignStaff(&person);
    LandPlaceSystem::RemoveLodger(land, &person);
}

// In a full town a house is replaced by a smithy, if there is free soil beside it.
bool TearDownCottage(Ruler& ruler, const MapChipData& plot) {
    const auto& soil = ruler.world.system<LandPlaceSystem>();
    for (Entity* land : Plots(ruler)) {
        const HouseData& house = Data::houseData.Get(land->land().houseId);
        // Only a finished, small private house in this town may go, so shops and building sites
        // stay.
        if (!land->land().isHouseSetupFinished() || LandSystem::FindTown(*land) != ruler.town() ||
            house.category != HouseData::CATEGORY_PRIVATE_HOUSE ||
            land->land().size != LandComponent::SIZE_S)
            continue;
        Rect old = land->land().ToRect();
        // The new plot may start at the corner of the cottage or one cell before it on either
        // axis. For a cottage at 5,5 the starts are 5,5, then 5,4, then 4,5 and 4,4.
        for (int dx : {0, -1})
            for (int dy : {0, -1}) {
                Rect wide{old.x + dx, old.y + dy, plot.sizeWidth, plot.sizeHeight};
                // The cottage still stands during this check, so its own cells count as free and
                // only the soil around them is tested.
                if (!std::ranges::all_of(
                        CellUtil::GetRange(wide, Direction::DOWN), [&](Location at) {
                            return old.Contains(at.x, at.y) || soil.CheckPlace(at.x, at.y);
                        }))
                    continue;
                ruler.Log("tears down a cottage to make room for a shop");
                // The house must go before Build, because the new plot covers its cells. The loop
                // over the lands ends here, since its list still holds the destroyed one.
                ruler.world.system<LandSystem>().DestroyLand(land);
                return ruler.Build(plot, {wide.x, wide.y}), true;
            }
    }
    return false;
}

bool Open(Ruler& ruler, const HouseData& shop) {
    constexpr int kOwner = 0;
    Entity* keeper = WhoWouldKeep(ruler, shop);
    if (!keeper) return false;
    Entity* town = ruler.town();
    std::vector<Cost> costs{shop.Costs().begin(), shop.Costs().end()};
    if (ruler.Seldom(60000 + shop.id, 100))
        ruler.Log(fmt::format("would like {} of {} to open a {}{}", keeper->human().name,
                              ruler.town()->town().name, Language::LT(shop.name),
                              ruler.Affords(costs) ? "" : ", and saves for it"));
    // The price is noted as something to save for, and false lets OpenShop go on to the next
    // category.
    if (!ruler.Affords(costs)) return ruler.SaveFor(costs), false;
    bool sells = shop.type == HouseData::TYPE_STORE;
    Entities plots = Plots(ruler);
    // A plot counts only if it is to be given away, has room for this shop and lies in the current
    // town.
    auto vacant = std::ranges::find_if(plots, [&](const Entity* land) {
        return land->land().Check(LandComponent::FLAG_GIVE) && LandSystem::HasRoomFor(land, shop) &&
               LandSystem::FindTown(*land) == town;
    });
    if (vacant == plots.end()) {
        const MapChipData* plot =
            LandPlaceSystem::GetPlotChip(sells ? LandComponent::SIZE_M : LandComponent::SIZE_S);
        if (!plot || !plot->isFound()) return false;
        // A plot placed now is found as vacant by a later call, which then opens the shop.
        if (ruler.Place(*plot)) return true;
        if (!ruler.narrow.contains(town) || ruler.HasAllHandsFull()) return false;
        // Only a store for equipment is worth a cottage. The price of the plot is checked before
        // the house is destroyed, so that the town is not left with neither.
        if (sells)
            return shop.craftCategory == HouseData::CRAFT_CATEGORY_EQUIP &&
                   ruler.Affords(ChipPlaceSystem::GetCosts(1, *plot)) &&
                   TearDownCottage(ruler, *plot);
        if (!LandSystem::IsHouseowner(keeper)) return false;
        MoveOut(ruler, *keeper);  // now the plot is free for another house
        return true;
    }
    // The keeper leaves the old home before the list of people is read, so that list and screen
    // start from the same state.
    MoveOut(ruler, *keeper);
    Entity& land = **vacant;
    // The ruler picks by row number, so this list must have the order of the screen.
    Entities people =
        FindResidents(ruler.world, town, {.mode = RESIDENT_LIST_MODE_LAND_GIVE, .land = &land});
    // In the order of the list: houses for this job come first.
    std::vector<const HouseData*> houses;
    for (const HouseData& house : Data::houseData)
        if (house.isFound()) houses.push_back(&house);
    const JobData& job = keeper->human().job();
    // The job counts 2 and the room 1, so the order is 3, 2, 1, 0. A house for the job that is too
    // large comes before a fitting house for another job. The stable sort keeps the order of the
    // data among equals.
    std::ranges::stable_sort(houses, std::greater(), [&](const HouseData* house) {
        return (house->CheckJob(job) ? 2 : 0) + (LandSystem::HasRoomFor(&land, *house) ? 1 : 0);
    });
    ruler.TouchButton(VALUE_LAND_GIVE | land.land().id);
    ruler.Pick(int(std::ranges::find(people, keeper) - people.begin()));
    ruler.Press(kOwner);
    // The loop ends early if another form has come to the top, so that no tap lands on the wrong
    // list.
    for (int tap = 0; tap < 2 && ruler.top() && ruler.top()->type_ == TYPE_HOUSE_POLICY; tap++)
        ruler.Pick(int(std::ranges::find(houses, &shop) - houses.begin()));  // chosen, then built
    ruler.CloseAll();
    // Success is read from the land itself, not from the taps.
    bool opens = land.land().hasOwner() && land.land().houseId == shop.id;
    ruler.Log(fmt::format("{} {} a {}", opens ? "gives" : "cannot give", keeper->human().name,
                          Language::LT(shop.name)));
    return opens;
}

}  // namespace

bool OpenShop(Ruler& ruler) {
    if (!ruler.town()) return false;
    // The order is the priority: equipment comes before the other kinds, and a category is reached
    // only if nothing could be done for those before it.
    for (int category : {HouseData::CATEGORY_ARMOR, HouseData::CATEGORY_WEAPON,
                         HouseData::CATEGORY_SURVEY, HouseData::CATEGORY_SKILL,
                         HouseData::CATEGORY_RESTAURANT, HouseData::CATEGORY_ACCESSORY}) {
        const HouseData* shop = Data::houseData.First(
            [&](const HouseData& house) { return house.category == category && house.isFound(); });
        Entities plots = Plots(ruler);
        if (shop &&
            std::ranges::none_of(plots,
                                 [&](const Entity* land) {
                                     // The town is not compared, so one owned shop of a kind is
                                     // enough for the whole realm.
                                     return land->land().hasOwner() &&
                                            land->land().houseId == shop->id;
                                 }) &&
            Open(ruler, *shop))
            return true;
    }
    return false;
}

}  // namespace game
