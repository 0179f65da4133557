/*
 * Keeps each plot in step with the chips and people on it. A land chip starts its floor, the last
 * finished floor or wall makes OnChangeMapChip ask for an entrance, and the finished entrance lets
 * SetupHouse furnish the house once. Two flags of the plot carry this progress between the events.
 * The furniture list of the plot is shared by the rest: placing adds to it, removal erases from
 * it, and the choice of the owner's bed and the cleanup after a death go through it. The monthly
 * event uses up material and chooses the bed again.
 */
#include <algorithm>
#include <optional>
#include <utility>
#include <vector>

#include "base/cell_util.h"
#include "base/list_util.h"
#include "base/log.h"
#include "game/ai/ai_system.h"
#include "game/ai/duties.h"
#include "game/ai/route.h"
#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/house_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/economy/warehouse_system.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/construction_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/chip_place_system.h"
#include "game/map/footprint.h"
#include "game/map/land_place_system.h"
#include "game/map/map_system.h"
#include "game/map/path_finding_system.h"
#include "game/town/land_system.h"
#include "game/view/info_system.h"
#include "language/language.h"

// Events on a plot: the house is built and furnished, and its residents die or move out.
namespace game {
namespace {

using Chip = MapChipData;

// Covers the whole rectangle of the plot, not just the cell of the chip that has changed.
void UpdatePaths(const Entity& land) {
    Rect plot = land.land().ToRect();
    land.world().system<PathFindingSystem>().UpdateNodeCost(plot.x, plot.y, plot.width,
                                                            plot.height);
}

// A tap on a message about the house shows all of it.
Location MiddleOf(const LandComponent& plot) {
    // The request for an entrance is added and later dropped by this cell, so both have to use the
    // same formula. A plot 5 wide at xi 10 gives x = 12.
    return {plot.xi + plot.width / 2, plot.yi + plot.height / 2};
}

// A chip that is not alive gives false before its components are read, so results of GetMapChip
// can be passed in directly.
bool IsFurniture(const Entity* chip) {
    return IsAlive(chip) && chip->hasMapChip() &&
           chip->mapChip().GetData().type == Chip::TYPE_FURNITURE;
}

// Judges the kind of bed, not who is using it at the moment; ChooseOwnersBed checks for a free
// place itself.
bool IsOwnersBed(const Chip& chip) {
    const FacilityData& facility = chip.facilityData();
    return chip.category == Chip::CATEGORY_BED && !facility.forAdventurer() &&
           !facility.Check(FacilityData::FLAG_LODGER_ASSIGNABLE | FacilityData::FLAG_GUEST_USABLE);
}

int Softness(const Chip& bed) { return bed.facilityData().GetRecoveryRate(Param::Energy); }

// The owner sleeps in the softest bed that nobody else uses.
void ChooseOwnersBed(const LandComponent& plot) {
    Entity* owner = plot.owner();
    if (!IsAlive(owner)) return;
    // The test in the loop also changes the beds: UnassignStaff takes the owner off, and a result
    // other than -1 means that the place was the owner's and is free again. It stands before the
    // || so that it runs for each such bed; otherwise the owner could end up with two.
    Entities beds;
    for (Entity* e : plot.furnitures)
        if (IsAlive(e) && e->hasFacility() && IsOwnersBed(e->mapChip().GetData()) &&
            (e->facility().UnassignStaff(owner) != -1 || e->facility().HasEmptyStaffSlot()))
            beds.push_back(e);
    // Among equally soft beds the first in the list wins: with 30, 50 and 50 it is the second bed.
    // Without candidates the owner stays without a bed.
    auto softest = std::ranges::max_element(
        beds, {}, [](const Entity* bed) { return Softness(bed->mapChip().GetData()); });
    if (softest != beds.end()) (*softest)->facility().AssignStaff(owner);
}

}  // namespace

// The bed comes as plain data, so the entity that stands for it has to be passed as carried, or it
// would count as its own replacement. An equal is enough: for a bed of softness 50 another of 50
// makes it spare, one of 40 does not.
bool LandSystem::IsSpareBed(const LandComponent& plot, const Chip& bed, const Entity* carried) {
    auto isAsSoft = [&](const Entity* e) {
        if (!IsAlive(e) || e == carried) return false;
        const Chip& other = e->mapChip().GetData();
        return IsOwnersBed(other) && Softness(other) >= Softness(bed);
    };
    return IsOwnersBed(bed) && std::ranges::any_of(plot.furnitures, isAsSoft);
}

// ---- Building the house

void LandSystem::OnPlaceMapChips(const Entities& chips) {
    for (Entity* chip : chips) {
        if (!IsAlive(chip) || !chip->hasMapChip()) continue;
        const Chip& data = chip->mapChip().GetData();
        // A building site has a type of its own; what it will become is found in its construction
        // data.
        bool isSite = chip->hasConstruction();
        if (data.type == Chip::TYPE_ENTRANCE ||
            (isSite && chip->construction().GetData().type == Chip::TYPE_ENTRANCE))
            return OnPlaceEntranceChip(*chip);
        // Goes on to the next line, which skips the chip because it is not furniture.
        if (data.type == Chip::TYPE_LAND) OnPlaceLandChip(*chip);
        if (data.type != Chip::TYPE_FURNITURE) continue;
        // Furniture outside a plot belongs to no house and is not listed.
        Entity* land = GetLandHits(world_, chip->cell());
        if (!land) continue;
        Entities& furnitures = land->land().furnitures;
        // The list must not hold a chip twice, since removal and the choice of a bed go through it
        // entry by entry.
        AddIfNotContains(furnitures, chip);
        // The new bed may be softer than the one that the owner has now.
        if (IsOwnersBed(data)) ChooseOwnersBed(land->land());
    }
}

// Builds the floor of the house for which the plot was given away.
void LandSystem::OnPlaceLandChip(const Entity& chip) {
    // The overrides keep the floor to the one cell of the land chip, whatever unit size the floor
    // chip has.
    const Entity* land = GetLandHits(world_, chip.cell());
    if (!land) return;
    Location at{chip.cell().xi, chip.cell().yi};
    ChipPlaceSystem::PlaceChip(world_,
                               {.xi = at.x,
                                .yi = at.y,
                                .chip = &Data::mapChipData.Get(land->land().houseData().floorId),
                                .range = {at},
                                .constructStart = true,
                                .animation = true,
                                .overrideUnitWidth = 1,
                                .overrideUnitHeight = 1});
}

// When the last floor or wall is finished, the player has to place the entrance.
void LandSystem::OnChangeMapChip(const ChangeMapChipEventArgs& change) {
    // Runs for each finished piece, but only the last one gets past the checks: as long as a site
    // is left in the plot, or an entrance exists, nothing is asked. The flag keeps the message
    // from appearing twice.
    int type = change.chip->mapChip().GetData().type;
    if (type != Chip::TYPE_FLOOR && type != Chip::TYPE_LAND_BOUNDARY) return;
    Entity* land = GetLandHits(world_, change.chip->cell());
    if (!land || land->land().Check(LandComponent::FLAG_PLACE_ENTRANCE) ||
        SearchMapChip(land, Chip::TYPE_CONSTRUCTION, Chip::CATEGORY_CONSTRUCTION) ||
        SearchMapChip(land, Chip::TYPE_ENTRANCE, Chip::CATEGORY_ENTRANCE))
        return;
    land->land().FlagOn(LandComponent::FLAG_PLACE_ENTRANCE);
    InfoSystem::AddPopupAt(world_, Language::LT("玄関のない家があります"), MiddleOf(land->land()));
    UpdatePaths(*land);
}

void LandSystem::OnPlaceEntranceChip(const Entity& chip) {
    Entity* land = GetLandHits(world_, chip.cell());
    if (!land) return;
    LandComponent& plot = land->land();
    // An entrance comes here first as a site and again when it is finished. The site is enough to
    // withdraw the request; the furniture waits for the finished door.
    if (chip.hasConstruction()) {
        plot.FlagOff(LandComponent::FLAG_PLACE_ENTRANCE);
        InfoSystem::DropPopupsAt(world_, MiddleOf(plot));  // "wants a door"
    } else if (!plot.isHouseSetupFinished()) {
        SetupHouse(*land);
        // Without this flag, an entrance that is placed again later would furnish the house a
        // second time.
        plot.FlagOn(LandComponent::FLAG_HOUSE_SETUP_FINISHED);
    }
    UpdatePaths(*land);
}

// The door stands in the fence, so its cell is clamped to the nearest one inside. For a plot of 5
// by 5 at (10, 10) the room covers 11 to 13 both ways, and a door at (14, 12) gives (13, 12).
static std::optional<Location> CellBehindDoor(const Entity& land, const Rect& room) {
    const Entity* door =
        LandSystem::SearchMapChip(&land, Chip::TYPE_ENTRANCE, Chip::CATEGORY_ENTRANCE);
    // An empty room has to be caught here, as std::clamp needs a lower bound that is not above the
    // upper one.
    if (!door || room.width < 1 || room.height < 1) return std::nullopt;
    Location at = At(*door);
    return Location{std::clamp(at.x, room.x, room.Right() - 1),
                    std::clamp(at.y, room.y, room.Bottom() - 1)};
}

// The free cell of the room that is nearest to this one. Right before a bed, high furniture would
// hide the sleeper, so other cells come first.
static std::optional<Location> FreeCellNear(World& world, Location at, const Rect& room) {
    // Looks one cell up in both x and y, the place that furniture on this cell would cover on the
    // screen.
    auto hidesBed = [&](Location cell) {
        const Entity* behind = MapSystem::GetMapChip(world, cell.x - 1, cell.y - 1, true);
        return IsAlive(behind) && behind->mapChip().GetData().category == Chip::CATEGORY_BED;
    };
    std::vector<Location> free = CellUtil::GetRange(room, Direction::DOWN);
    std::erase_if(free, [&](Location cell) {
        return cell == at || IsFurniture(MapSystem::GetMapChip(world, cell.x, cell.y, true));
    });
    // Pairs compare the flag first, so a cell 3 away that hides no bed beats one right beside the
    // door that does. The distance decides only between cells of the same kind.
    auto best = std::ranges::min_element(
        free, {}, [&](Location cell) { return std::pair(hidesBed(cell), Distance(at, cell)); });
    return best == free.end() ? std::nullopt : std::optional(*best);
}

void LandSystem::SetupHouse(Entity& land) {
    World& world = land.world();
    const LandComponent& plot = land.land();
    const HouseData& house = plot.houseData();
    Entity* owner = plot.owner();
    // Places the furniture inside the fence: the bed in the upper corner, the rest along the walls.
    // The till stands in the middle; a room that is too small for that has it diagonally opposite
    // the bed.
    Rect room{plot.xi + 1, plot.yi + 1, plot.width - 2, plot.height - 2};
    std::optional<Location> doorway = CellBehindDoor(land, room);
    Entities furnitures;
    auto placeAt = [&](Location at, int dir, const Chip& chip) {
        ChipPlaceSystem::PlaceChip(world, {.xi = at.x,
                                           .yi = at.y,
                                           .dir = dir,
                                           .chip = &chip,
                                           .constructEnd = true,
                                           .animation = true});
        // The chip is read back from the map, so a placement that left no furniture there adds
        // nothing to the list.
        Entity* placed = MapSystem::GetMapChip(world, at.x, at.y, true);
        if (IsFurniture(placed)) furnitures.push_back(placed);
    };
    // These pieces wait until the others stand, so that FreeCellNear sees which cells are really
    // taken.
    std::vector<std::pair<const Chip*, int>> inDoorway;
    auto place = [&](int chipId, int dir, auto cellFor) {
        // The house has no piece of this kind.
        if (chipId == -1) return;
        const Chip& chip = Data::mapChipData.Get(chipId);
        Location at = cellFor(chip.sizeWidth, chip.sizeHeight);
        // An empty doorway equals no location, so without a door everything is placed directly. It
        // also means that doorway has a value whenever inDoorway has an entry.
        if (at == doorway)
            inDoorway.emplace_back(&chip, dir);
        else
            placeAt(at, dir, chip);
    };
    place(house.bedId, Direction::DOWN, [&](int, int) { return Location{room.x, room.y}; });
    // The width is subtracted so that the piece ends at the wall: with a right edge of 14, one
    // that is 2 wide starts at 12 and covers 12 and 13.
    place(house.studioId, Direction::DOWN, [&](int w, int) {
        return Location{room.Right() - w, room.y};
    });
    place(house.shelfId, Direction::RIGHT, [&](int w, int h) {
        return Location{room.x + 1 - w, room.Bottom() - h};
    });
    place(house.storageId, Direction::DOWN, [&](int w, int h) {
        return Location{room.Right() - w, room.Bottom() - h};
    });
    // The lower limit of 1 keeps the till off the row and column of the bed's corner. In a room of
    // 3 by 3 a till of one cell gets offset 1, the middle; in one of 2 by 2 the half is 0, and the
    // limit moves it to the far corner.
    place(house.regiId, Direction::UP, [&](int w, int h) {
        return Location{room.x + std::max((room.width - w) / 2, 1),
                        room.y + std::max((room.height - h) / 2, 1)};
    });
    // What would stand in the doorway gets a place that is left, if there is one.
    for (auto [chip, dir] : inDoorway)
        placeAt(FreeCellNear(world, *doorway, room).value_or(*doorway), dir, *chip);
    for (Entity* furniture : furnitures) {
        const Chip& chip = furniture->mapChip().GetData();
        if (!furniture->hasFacility()) continue;
        // Pieces whose use count is unlocked by an item start locked.
        if (chip.facilityData().useCountLimitUnlockItemId != -1)
            furniture->facility().FlagOn(FacilityComponent::FLAG_USE_COUNT_LOCK);
    }
    // An owner who is away starts to work on the morning after the return.
    if (!house.Check(HouseData::FLAG_CRAFTABLE) || !IsAlive(owner) || !owner->hasAI() ||
        !Ai::IsFree(*owner, Ai::kToWorkshop))
        return;
    Halt(*owner);
    // Crafting is noted as the priority, while the state that starts now is fetching the material.
    owner->ai().priorityState = HumanComponent::STATE_CRAFTING;
    AISystem::ChangeState(*owner, HumanComponent::STATE_SUPPLY_MATERIAL, 0);
}

// Sleepers are drawn with their bed. So if it goes, they get up and look for it.
static void WakeSleepers(const Entity& bed) {
    // Sleepers are found by their cell, not by their assignment, so the whole footprint has to be
    // searched.
    Rect area = Footprint::Of(bed);
    for (Entity& e : bed.world().GetSubSet(ComponentType::Human))
        if (e.hasAI() && e.ai().state == HumanComponent::STATE_SLEEP &&
            area.Contains(e.cell().xi, e.cell().yi))
            AISystem::ChangeState(e, HumanComponent::STATE_GO_HOME, 0);
}

void LandSystem::OnDestructMapChips(const Entities& chips, bool) {
    for (Entity* chip : chips) {
        if (!IsFurniture(chip)) continue;
        // Comes before the search for the plot, so sleepers also get up from a bed that stands on
        // no plot.
        if (chip->mapChip().GetData().category == Chip::CATEGORY_BED) WakeSleepers(*chip);
        Entity* land = GetLandHits(world_, chip->cell());
        if (!land) continue;
        // Has to happen before the next choice, or the owner could be given the bed that is just
        // going.
        std::erase(land->land().furnitures, chip);
        if (IsOwnersBed(chip->mapChip().GetData())) ChooseOwnersBed(land->land());
        // A piece that is only being moved keeps the people assigned to it.
        if (!chip->hasFacility() || FacilityComponent::Moves(*chip)) continue;
        for (Entity* lodger : chip->facility().EnumerateAssignedStaffs()) LoseBed(*chip, *lodger);
    }
}

// A lodger who loses the bed moves out. Somebody who only sat on it stays.
void LandSystem::LoseBed(const Entity& bed, Entity& e) {
    // The default of -1 covers people who remember no furniture.
    bool sits = e.hasAI() && e.ai().bl.Get(BKL::USE_FURNITURE_ENTITY_ID, -1) == bed.id();
    // Losing any other kind of bed costs nobody the home.
    if (!sits && bed.facility().GetData().Check(FacilityData::FLAG_LODGER_ASSIGNABLE))
        LandPlaceSystem::RemoveLodger(GetLandHits(bed.world(), bed.cell()), &e);
}

// ---- Residents of a house

static std::string TellHomeless(const Entity& lodger) {
    // The message is dropped by its text, so adding and dropping both have to build it here.
    return Language::LT("<0>さんの家がなくなりました", lodger.human().name);
}

// The house disappears when its owner dies; the plot stays and can be given to somebody else.
void LandSystem::OnHumanDied(Entity* human) {
    ResidentComponent* home = human ? human->findResident() : nullptr;
    // The dead person may have lost a home earlier, and that message has no subject any more.
    if (home) InfoSystem::DropPopup(world_, TellHomeless(*human));
    if (!home || !home->isLivingHouse()) return;
    Entity* land = home->land;
    // A copy, because VacateLand comes before the last use of the residents and must not change
    // what is read here.
    LandComponent plot = land->land();
    if (plot.owner() == human) {
        VacateLand(land);
        for (const Entity* lodger : plot.residents)
            if (lodger != human && IsAlive(lodger))
                InfoSystem::AddPopupAt(world_, TellHomeless(*lodger), At(*lodger));
    } else {
        // A lodger may be assigned to more than the bed, so all the furniture is searched.
        for (Entity* furniture : plot.furnitures)
            if (IsAlive(furniture) && furniture->hasFacility())
                furniture->facility().UnassignStaff(human);
        LandPlaceSystem::RemoveLodger(land, human);
    }
    home->land = nullptr;
}

// Work at home uses up the material in the house. A bed that was in use may be free now.
void LandSystem::OnChangeMonth(int, int) {
    for (Entity& land : *subset_) {
        ChooseOwnersBed(land.land());
        Parameter* stock = GetMaterialPlaceParameter(&land);
        int need = land.land().houseData().materialPoint;
        // Material is taken in full or not at all: with a need of 5, a stock of 12 becomes 7 and a
        // stock of 4 stays.
        if (!stock || need <= 0 || stock->value() < need) continue;
        stock->Sub(need);
        WarehouseSystem::UpdateWarehouseMaterialSebLayer(*GetMaterialPlace(&land));
        // The material is used up even without a living owner; the log then has an empty name.
        const Entity* owner = land.land().owner();
        Log::Info(fmt::format("{} 家の資材置き場の資源を消費",
                              IsAlive(owner) ? owner->human().name : ""));
    }
}

}  // namespace game
