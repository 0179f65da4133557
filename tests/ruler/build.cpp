/*
 * Chooses and places buildings for the ruler's current town, and presses the buttons that appear
 * above finished ones. Build turns the offered chips into weighted wishes through Want, then
 * places the first one that fits, lowest weight first. Raise prepares and starts the next rank of
 * the hall; it refills ruler.missing and ruler.cramped, and Want reads cramped to decide on bigger
 * stores, so Build profits from a Raise that ran before it. Sow and Found handle the first hay
 * field and a new hall apart from the wishes. The functions that return bool answer true when they
 * got something done.
 */
#include <algorithm>
#include <climits>
#include <functional>

#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/rank_data.h"
#include "game/data/terrain_data.h"
#include "game/data/warehouse_data.h"
#include "game/economy/facility_buttons.h"
#include "game/economy/facility_system.h"
#include "game/economy/holdings.h"
#include "game/economy/trade.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/construction_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/map/chip_place_system.h"
#include "game/map/construction_system.h"
#include "game/screens/people/open.h"
#include "game/screens/people/resident_choice.h"
#include "game/town/town_system.h"
#include "game/view/button_ids.h"
#include "language/language.h"
#include "ruler.h"

// What the ruler builds, in which order, and how the buildings are used.
namespace game {
namespace {

using Chip = MapChipData;

bool Offered(const Chip& chip) { return chip.isFound() && chip.Check(Chip::FLAG_PLACABLE); }

// Number in the current town, including building sites.
int Count(Ruler& ruler, const std::function<bool(const Chip&)>& isMeant) {
    const auto& towns = ruler.world.system<TownSystem>();
    int count = 0;
    auto add = [&](const Entity& e, const Chip& data) {
        // The kind is tested first, so the town is only searched for entities that matter. The
        // bool result adds 0 or 1.
        count += isMeant(data) && towns.SearchTown(e.cell().xi, e.cell().yi) == ruler.town();
    };
    // Entities with a construction are left out here because the second loop counts them;
    // otherwise a site could count twice.
    for (const Entity& e : ruler.world.GetSubSet(ComponentType::Facility))
        if (e.hasMapChip() && e.hasCell() && !e.hasConstruction()) add(e, e.mapChip().GetData());
    // Only the parent entity of a site counts, so a site adds one however many entities refer to
    // it.
    for (const Entity& e : ruler.world.GetSubSet(ComponentType::Construction))
        if (e.construction().IsParent(e)) add(e, e.construction().GetData());
    return count;
}

// A monster facility with full recovery does not count, as people need the healing.
bool Heals(const Chip& chip) {
    const FacilityData& facility = chip.facilityData();
    return chip.category == Chip::CATEGORY_FACILITY &&
           facility.Check(FacilityData::FLAG_FULL_RECOVERY_FACILITY) &&
           !facility.Check(FacilityData::FLAG_FOR_MONSTER);
}

// The dataId of a store leads to a warehouse record, which names the material. For a mine, dataId
// is the material itself.
int MaterialOf(const Chip& store) {
    return Data::warehouseData.Get(store.facilityData().dataId).materialType;
}
// How many more stores of a material the town may have.
int FreeStores(Ruler& ruler, int material, int rank) {
    const auto& most = Data::rankData.Get(rank).maxWarehouseNums;
    // A material outside the table has no limit. A negative number also ends up here, since the
    // cast makes it huge.
    if (size_t(material) >= most.size()) return INT_MAX;
    // Building sites count as stores. The result can be zero or less, so callers must test for
    // less than 1 and not for 0.
    return most[size_t(material)] - Count(ruler, [&](const Chip& chip) {
               return chip.category == Chip::CATEGORY_WAREHOUSE && MaterialOf(chip) == material;
           });
}

constexpr int kYoung = 6;  // rank of a town that still needs help
constexpr int kNice = 10;  // for buildings that can wait until everybody has a bed

// The chip points into the game data and is not owned by the wish.
struct Wish {
    const Chip* chip = nullptr;
    int weight = 0;  // the lowest weight is built first
    int width = 1, height = 1;
};

// Multiplying both sides avoids a division, so a limit of 0 does no harm: 0 >= 0 counts as full.
// With a limit of 50, the answer turns true at 40 points.
bool IsNearlyFull(int type) {
    constexpr int kFull = 80;
    int most = AppData::GetMaxPoint(type);
    return AppData::GetPoint(type) * 100 >= most * kFull;
}

// The first item of the category stands for all goods. The result of the search is dereferenced at
// once, so the data must contain such an item.
bool HasRoomForGoods(const Entity* town) {
    constexpr int kSome = 6;
    return AppData::GetRoom(town, *Data::itemData.First([](const ItemData& item) {
               return item.category == ItemData::CATEGORY_ITEM;
           })) >= kSome;
}

// Whether a mine produces a material that is rare in the town.
bool DigsWhatIsScarce(const Chip& chip) {
    if (chip.category != Chip::CATEGORY_MINE) return false;
    int material = chip.facilityData().dataId;
    // Scarce means strictly less than half of the limit: 49 of 100 is scarce, 50 is not. With a
    // limit of 0 nothing is scarce.
    return AppData::GetPoint(material) * 2 < AppData::GetMaxPoint(material);
}

// Whether a ripe field gives this material.
bool Yields(const Chip& field, int type) {
    int kind = field.terrainData().type;
    // Looks through all terrain stages of the same type, because the field's own stage may not
    // give anything yet. The size is compared before the index is used, since the lists may be
    // shorter than the number of materials.
    return Data::terrainData.First([&](const TerrainData& stage) {
        return stage.type == kind && stage.materialPoints.size() > size_t(type) &&
               stage.materialPoints[size_t(type)] > 0;
    });
}

// People who work outside need a gate between two palisades.
bool OpenGate(Ruler& ruler) {
    // Works in two steps over several calls: first a row of three palisades, and in a later call a
    // gate on one of them.
    constexpr int kRow = 3;
    const Chip* gate = Chip::FirstDataCategoryOf(Chip::CATEGORY_BARRIER_ENTRANCE);
    const Chip* fence = Chip::FirstDataCategoryOf(Chip::CATEGORY_BARRIER);
    if (!gate || !fence || !gate->isFound() || !fence->isFound()) return false;
    std::vector<Location> huts, fences;
    for (const Entity& e : ruler.world.GetSubSet(ComponentType::Facility)) {
        if (!e.hasMapChip() || !e.hasCell() || e.facility().belongTown != ruler.town()) continue;
        int category = e.mapChip().GetData().category;
        // One gate is enough for a town, so the search ends here.
        if (category == Chip::CATEGORY_BARRIER_ENTRANCE) return false;
        if (category == Chip::CATEGORY_BARRIER) fences.push_back(At(e));
        if (category == Chip::CATEGORY_EXPEDITION_HUT || category == Chip::CATEGORY_WASTELAND_GUIDE)
            huts.push_back(At(e));
    }
    if (huts.empty()) return false;
    // The gate replaces a palisade. The first palisade where the gate is allowed decides: if the
    // price is too high, the function gives up for now and does not try the others.
    for (Location at : fences)
        if (ChipPlaceSystem::WhyNot(ruler.world, at.x, at.y, Direction::DOWN, gate) ==
            Refusal::None)
            return ruler.Affords(ChipPlaceSystem::GetCosts(1, *gate)) && ruler.Build(*gate, at);
    // A new row is laid only if the town has no palisade at all; otherwise each failed attempt at
    // a gate would add three more.
    return fences.empty() && ruler.Affords(ChipPlaceSystem::GetCosts(kRow, *fence)) &&
           ruler.Place(*fence, kRow);
}

// The next building of this kind, or nothing if the ruler has enough of them.
std::optional<Wish> Want(Ruler& ruler, const Chip& chip, int rank) {
    // Without a special rule below, a town gets one building of each chip, with the weight kNice.
    int have = Count(ruler, [&](const Chip&other) { return other.id == chip.id; }), wanted = 1;
    Wish wish{&chip, kNice};
    switch (chip.category) {
        case Chip::CATEGORY_WAREHOUSE: {
            constexpr int kBlock = 4;
            int material = MaterialOf(chip), free = FreeStores(ruler, material, rank);
            // At the limit for this rank no store is wanted, even if the material overflows.
            if (free < 1) return {};
            // Materials up to MagicStone are judged by how full their limit is, goods by the room
            // left for them.
            bool lasts = material <= Param::MagicStone;
            bool cramped = ruler.cramped.contains(material);  // too little room for a price
            bool full = lasts ? IsNearlyFull(material)
                              : material == Param::Item && !HasRoomForGoods(ruler.town());
            // If there is still room, wanted stays 1, so that the first store of a kind is built
            // in any case.
            if (full || cramped) wanted = have + 1;
            // Wood is most important, and items like planks need a store, too.
            wish.weight = cramped || material == Param::Wood ? 0
                          : material == Param::Item          ? 1
                          : full                             ? 3
                                                             : 4;
            // A block of 2 by 2 uses up four stores of the limit. With a limit of 6 and 2 stores
            // built, 4 are free and the block is allowed; with 3 built, only a single store is.
            if (lasts && rank >= 3 && free >= kBlock) wish.width = wish.height = 2;
            break;
        }
        case Chip::CATEGORY_FACILITY:
            // Other facilities are ornaments and keep the defaults: one of each, with the weight
            // kNice.
            if (!Heals(chip)) break;
            // A second one is wanted from rank 10 on. The weight −1 puts the first one before
            // everything else, even stores for wood.
            wanted = 1 + rank / 10, wish.weight = have ? 4 : -1;  // without it nobody can recover
            break;
        case Chip::CATEGORY_MONSTER_HUT:  // protects the town
        case Chip::CATEGORY_COIN_BOX:
            wish.weight = 3;
            break;
        // With a single town the defaults stay, so one park is still wanted, but late.
        case Chip::CATEGORY_CART_PARK:  // brings a small town the surplus of others
            if (ruler.world.system<TownSystem>().townsCount() > 1)
                wanted = 1 + rank / 10, wish.weight = have ? 4 : 2;
            break;
        case Chip::CATEGORY_EXPEDITION_HUT:
            wanted = 1 + rank / 10, wish.weight = 2;
            break;
        case Chip::CATEGORY_TOWER:
            // A town in ruler.narrow wants one more tower each time, whatever its rank. Otherwise
            // rank 6 allows 1 + 6 / 3 = 3.
            wanted = ruler.narrow.contains(ruler.town()) ? have + 1 : 1 + rank / 3;
            wish.weight = have ? 3 : 1;
            break;
        case Chip::CATEGORY_LAB:
            wanted = 1 + rank / 15, wish.weight = 2;
            break;
        case Chip::CATEGORY_FARM: {
            constexpr int kEnough = 50, kField = 4;
            // Finds the emptiest material among those that this field yields. A material at its
            // limit does not get below 100 and is never chosen.
            int least = 100, scarce = -1;  // percent of the limit
            for (int type = Param::Grass; type <= Param::MagicStone; type++)
                if (int part =
                        AppData::GetPoint(type) * 100 / std::max(AppData::GetMaxPoint(type), 1);
                    Yields(chip, type) && part < least)
                    least = part, scarce = type;
            constexpr int kLittle = 20;
            // Past this line scarce is a real material: had none been found, least would still be
            // 100 and the function would have returned.
            if (least >= (ruler.narrow.contains(ruler.town()) ? kLittle : kEnough)) return {};
            // The town needs one field of each kind. After that, only the sum for each material
            // counts.
            if (have > 0)
                have = Count(ruler, [&](const Chip& other) {
                    // Fields of other kinds count too if they yield the scarce material, so two
                    // similar kinds do not both grow to the full number.
                    return other.category == Chip::CATEGORY_FARM && Yields(other, scarce);
                });
            // The emptier the material and the fewer its fields, the sooner the next one comes. At
            // rank 4 with 30 percent and 5 fields, 8 are wanted and the weight is 1 + 3 + 1 = 5.
            wanted = kField * (1 + rank / 3), wish.weight = 1 + least / 10 + have / kField;
            wish.width = wish.height = 2;
            break;
        }
        case Chip::CATEGORY_MINE:
        case Chip::CATEGORY_STAMINA_PUMP:
            // At rank 8 a town may have 3 mines of a chip whose material is scarce, but only 2 of
            // another. Pumps always use the slower rule.
            wanted = 1 + rank / (DigsWhatIsScarce(chip) ? 4 : 8), wish.weight = 5;
            break;
        case Chip::CATEGORY_PASTURE:
            wish.width = wish.height = 3;
            break;
        case Chip::CATEGORY_ENEMY_GENERATOR:  // a town without fights gets no fame
            if (rank < kYoung) wish.weight = 2;
            break;
        // These are never wishes. Halls come from Found, palisades and gates from OpenGate.
        case Chip::CATEGORY_TOWN_HALL:
        case Chip::CATEGORY_LAND:
        case Chip::CATEGORY_ROAD:
        case Chip::CATEGORY_BARRIER:
        case Chip::CATEGORY_BARRIER_ENTRANCE:
            return {};
        default:
            if (chip.type == Chip::TYPE_COMMAND) return {};
    }
    return have < wanted ? std::optional(wish) : std::nullopt;
}

}  // namespace

// Build drops these wishes as soon as twice their number reaches the number of residents: with 5
// residents, the third ornament is the last.
bool IsOrnament(const Chip& chip) {
    return chip.category == Chip::CATEGORY_FACILITY && !Heals(chip);
}

// A building site is enough for a yes, because Count includes sites.
bool CanGetWell(Ruler& ruler) { return Count(ruler, Heals) > 0; }

// Plots and halls cost hay, which grows on fields. The first field is built before the ruler saves
// for anything else; without it, a town never has enough hay.
bool Sow(Ruler& ruler) {
    constexpr int kSettled = 2;
    if (!ruler.town() || TownSystem::CountResidents(ruler.world, ruler.town()) <= kSettled ||
        !CanGetWell(ruler) || IsNearlyFull(Param::Grass))
        return false;
    auto isHayField = [](const Chip& chip) {
        return chip.category == Chip::CATEGORY_FARM && Yields(chip, Param::Grass);
    };
    // A field that is still a building site counts, so no second one is started meanwhile.
    if (Count(ruler, isHayField) > 0) return false;
    const Chip* field = Data::mapChipData.First([&](const Chip& chip) {
        return isHayField(chip) && Offered(chip) && ChipPlaceSystem::CheckStock(1, chip);
    });
    return field && ruler.Place(*field);
}

bool Found(Ruler& ruler) {
    const Chip* hall = Chip::FirstDataCategoryOf(Chip::CATEGORY_TOWN_HALL);
    // The order matters: hall must be checked for null before the later tests dereference it.
    return !ruler.HasAllHandsFull() && hall && Offered(*hall) &&
           ChipPlaceSystem::CheckStock(1, *hall) && ruler.Place(*hall);
}

// Finds the items that a town needs for its next rank.
static void FindMissing(Ruler& ruler, Entity& hall) {
    // Starts from an empty set, so that calling it again after a purchase drops the items the town
    // now has.
    ruler.missing.clear();
    Entity* town = hall.facility().belongTown;
    for (auto [item, number] :
         hall.facility().GetData().EnumerateLevelupItems(hall.facility().limitLevel()))
        if (AppData::GetHeld(town, Data::itemData.Get(item)) < number) ruler.missing.insert(item);
    if (!ruler.missing.empty()) ruler.needy = town;
}

bool Raise(Ruler& ruler) {
    constexpr int kErrands = 8;
    // Both sets are cleared before the early return. Otherwise Want would go on building stores
    // for the price of another town or an earlier rank.
    ruler.missing.clear();
    ruler.cramped.clear();
    Entity* town = ruler.town();
    Entity* hall = town ? town->town().townhall : nullptr;
    if (!IsAlive(hall) || !TownSystem::CanRankup(town) || TownSystem::IsMaxTownRank(town) ||
        hall->facility().isUpgrading())
        return false;
    std::vector<Cost> costs;
    // The position of an amount in the list is its point type, so zero amounts must be kept. The
    // size is read before the element is added, which gives the first amount type 0.
    for (int amount : hall->facility().GetData().EnumerateLvupCost(hall->facility().limitLevel()))
        costs.push_back({amount, 0, int(costs.size())});
    // A price of 300 with a limit of 200 can never be saved up. Want answers such a material with
    // another store.
    for (const Cost& cost : costs)
        if (cost.Value > AppData::GetMaxPoint(cost.PointType)) ruler.cramped.insert(cost.PointType);
    FindMissing(ruler, *hall);
    for (int item : ruler.missing)
        ruler.report.shortOf[Language::LT(Data::itemData.Get(item).name)]++;
    // The offset keeps these keys apart from those that Tend uses with Seldom.
    if (ruler.talks && ruler.Seldom(200000 + town->town().id, 100)) {
        std::string wants;
        for (const Cost& cost : costs)
            if (cost.Value > 0)
                wants += fmt::format(" {} {}/{}", Param::PicKeys[cost.PointType],
                                     AppData::GetPoint(cost.PointType), cost.Value);
        for (int item : ruler.missing) wants += " " + Language::LT(Data::itemData.Get(item).name);
        ruler.Log(fmt::format("{} could rise for{}", town->town().name, wants));
    }
    bool buys = false;
    // Each purchase may complete an item, so the list is made anew every time. The limit ends the
    // loop if the purchases do not bring the town what it lacks.
    for (int i = 0; i < kErrands && !ruler.missing.empty() && BuyMaterial(ruler); i++) {
        buys = true;
        FindMissing(ruler, *hall);
    }
    // After a purchase the turn is used up, even if nothing is missing any more; the hall then has
    // to wait for a later call. If items are missing and none could be bought, the result is
    // false.
    if (buys || !ruler.missing.empty()) return buys;
    if (!ruler.Affords(costs)) return ruler.SaveFor(costs), false;
    // The button number goes into the upper 16 bits and the town into the lower ones, so the id of
    // the town must fit into 16 bits.
    ruler.TouchButton((ButtonIds::RankTownUp << 16) | town->town().id);
    ruler.Press(0);
    ruler.CloseAll();
    // The state of the hall tells whether the presses worked, not the presses themselves.
    bool begins = hall->facility().isUpgrading();
    ruler.builds |= begins;
    ruler.ExpectScreen();
    ruler.Log(begins ? "raises the hall" : "cannot raise the hall");
    return begins;
}

bool Build(Ruler& ruler) {
    if (!ruler.town() || ruler.HasAllHandsFull()) return false;
    if (OpenGate(ruler)) return true;
    int rank = Param::GetValue(ruler.town(), Param::Rank);
    std::vector<Wish> wishes;
    // Stock is checked before Want, which has to count buildings and is the more expensive test.
    for (const Chip& chip : Data::mapChipData)
        if (Offered(chip) && chip.tab != Chip::TAB_4 && ChipPlaceSystem::CheckStock(1, chip))
            if (auto wish = Want(ruler, chip, rank)) wishes.push_back(*wish);
    // With two or more homeless people everything with the weight kNice waits, and beds get a
    // chance first.
    if (CountHomeless(ruler) > 1)
        std::erase_if(wishes, [](const Wish& w) { return w.weight >= kNice; });
    // In a small town other buildings are more important.
    if (Count(ruler, IsOrnament) * 2 >= TownSystem::CountResidents(ruler.world, ruler.town()))
        std::erase_if(wishes, [](const Wish& w) { return IsOrnament(*w.chip); });
    // The sort is stable, so wishes of equal weight keep the order of the game data and runs stay
    // repeatable.
    std::ranges::stable_sort(wishes, {}, &Wish::weight);
    // If a wish cannot be placed, the next one gets its turn. At most one wish is fulfilled per
    // call.
    for (const Wish& wish : wishes)
        if (ruler.Place(*wish.chip, wish.width, wish.height)) return true;
    return false;
}

// Presses the buttons above buildings: workplaces without people, free beds, and hints.
bool Tend(Ruler& ruler) {
    constexpr int kChoose = 0, kDone = 2, kAtHome = 5, kFewAtHome = 3;
    // Here free is the number of people who can be selected, and strongest is the best evaluation
    // in the town. Both limit who may be given a post below.
    int free = 0, strongest = 0;
    for (Entity* e : ruler.people()) {
        free += CanSelectResident({.mode = 3}, *e);
        strongest = std::max(strongest, ResidentEvaluation(*e));
    }
    for (Entity& e : ruler.world.GetSubSet(ComponentType::Facility)) {
        if (!e.hasMapChip() || !e.hasCell() || e.hasConstruction()) continue;
        auto button = ButtonOf(e);
        if (!button) continue;
        std::string name = Language::LT(e.mapChip().GetData().name);
        Entity* town = e.facility().belongTown;
        // The lists and buttons below depend on the town, so it is switched first. It is not
        // switched back afterwards.
        if (IsAlive(town)) ruler.world.system<TownSystem>().SetCurrentTown(town);
        switch (button->button) {
            case ButtonIds::FacilityHint:
                // Inside this switch, continue moves on to the next building, so a button that
                // leads nowhere does not end the round.
                if (!ruler.Seldom(100000 + e.mapChip().GetData().id, 20)) continue;
                PressFacilityButton(button->button, e);
                ruler.CloseAll();
                return true;
            case ButtonIds::Unassigned: {
                if (e.mapChip().GetData().category == Chip::CATEGORY_CART_PARK) continue;  // Haul
                bool lab = e.mapChip().GetData().category == Chip::CATEGORY_LAB;
                // With 40 people, an ordinary workplace needs more than 40 * 5 / 8 = 25 free ones,
                // a mine for a scarce material more than 15. A lab ignores these numbers.
                int atHome = DigsWhatIsScarce(e.mapChip().GetData()) ? kFewAtHome : kAtHome;
                ResidentListOptions list{.mode = RESIDENT_LIST_MODE_STAFF_SELECT, .facility = &e};
                Entities fit = FindResidents(ruler.world, ruler.town(), list);
                if (fit.empty() || !CanSelectResident(list, *fit[0]) ||
                    (!lab && (free <= std::max(atHome, int(ruler.people().size()) * atHome / 8) ||
                              int(fit.size()) <= atHome)))
                    continue;
                int row = 0;  // the best scholar is first; otherwise the weakest fighter
                // Row 0 was found selectable above, so it is a valid start even if no weaker
                // person turns up.
                if (!lab)
                    for (int i = 0; i < int(fit.size()); i++)
                        if (CanSelectResident(list, *fit[i]) &&
                            ResidentEvaluation(*fit[i]) < ResidentEvaluation(*fit[row]))
                            row = i;
                // A strong fighter should not work on a tower.
                if (!lab && ResidentEvaluation(*fit[row]) * 2 > strongest) continue;
                // The row is an index into the list found above, so the screen must show the same
                // people in the same order.
                PressFacilityButton(button->button, e);
                ruler.Press(kChoose);
                ruler.Pick(row);
                ruler.Press(kDone);
                ruler.CloseAll();
                // If nobody got the post, the round goes on instead of reporting a success.
                if (!e.facility().AnyStaff()) continue;
                ruler.Log("gives somebody a post: " + name);
                return true;
            }
            case ButtonIds::AssignLodger: {
                if (!HasRoomForLodger(e)) continue;
                Entities fit = FindResidents(ruler.world, ruler.town(),
                                             {.mode = RESIDENT_LIST_MODE_LODGER_SELECT});
                if (fit.empty() ||
                    !CanSelectResident({.mode = RESIDENT_LIST_MODE_LODGER_SELECT}, *fit[0]))
                    continue;
                PressFacilityButton(button->button, e);
                ruler.Step();  // creates the list
                ruler.Pick(0);
                ruler.CloseAll();
                if (!e.facility().AnyStaff()) continue;
                ruler.Log("finds somebody a bed");
                return true;
            }
            case ButtonIds::UseCountUnlock: {
                PressFacilityButton(button->button, e);
                // A lock that is still there means the press had no effect, and the next building
                // is tried.
                if (e.facility().isUseCountLocked()) continue;
                return true;
            }
            case ButtonIds::Unlock:
            case ButtonIds::BelongTown:
                PressFacilityButton(button->button, e);
                ruler.Press(0);
                ruler.CloseAll();
                // The same button still being there means that nothing was opened, for example
                // because the choice was refused.
                if (auto now = ButtonOf(e); now && now->button == button->button) continue;
                ruler.Log("opens up: " + name);
                return true;
        }
    }
    return false;
}

}  // namespace game
