/*
 * Settles people in the realm's towns and looks after them: new residents, plots, doors, houses,
 * beds, gear and meals. House, Hire and Care stop after the first thing that works and return true
 * for it. Hiring and giving land go through the real menus: a button is touched, rows are picked
 * by position, the screens are closed, and then the world is read to see whether it worked. So the
 * lists built here must have the same order as those on the screens. House and Hire depend on each
 * other, because Hire waits while a bigger town has homeless people.
 */
#include <algorithm>
#include <climits>
#include <tuple>

#include "app/keypad.h"
#include "base/cell_util.h"
#include "base/coordinate.h"
#include "game/combat/exp_system.h"
#include "game/common/app_data.h"
#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/house_data.h"
#include "game/data/item_data.h"
#include "game/data/item_group_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/skill_data.h"
#include "game/economy/facility_buttons.h"
#include "game/economy/gear.h"
#include "game/economy/holdings.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/map/chip_place_system.h"
#include "game/map/construction_system.h"
#include "game/map/land_place_system.h"
#include "game/program/game_save.h"
#include "game/progress/event_scripts.h"
#include "game/screens/people/open.h"
#include "game/screens/people/resident_choice.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/town/land_system.h"
#include "game/town/town_system.h"
#include "game/view/button_ids.h"
#include "game/view/menu_system.h"
#include "game/view/touch_kind.h"
#include "language/language.h"
#include "ruler.h"

// New residents, their houses, their equipment and their food.
namespace game {
namespace {

bool IsHomeless(const Entity* e) { return !e->resident().isLivingHouse(); }

// Chooses a house for a person. `row` is its row in the list, which shows matching houses first,
// and before them the house for this job.
const HouseData* HouseFor(Ruler& ruler, const Entity& person, const Entity& land, int& row) {
    // The caller picks `row` on the screen by position, so this list must hold the same houses in
    // the same order. Otherwise another house would be built.
    std::vector<const HouseData*> houses;
    const HouseData* fixed = nullptr;
    const JobData& job = person.human().job();
    for (const HouseData& house : Data::houseData) {
        if (!house.isFound()) continue;
        houses.push_back(&house);
        // The first such house in the data wins. Once it is set, the loop below accepts no other
        // house for this job.
        if (!fixed && house.Check(HouseData::FLAG_FIX_BUILD) && house.CheckJob(job)) fixed = &house;
    }
    // The weights rank the fixed house first, then the job, then the room. A house for the job
    // that is too large gets 2 and still stands before a foreign one that fits and gets 1. The
    // stable sort keeps the order of the data among equals.
    std::ranges::stable_sort(houses, std::greater(), [&](const HouseData* house) {
        return (house == fixed ? 10 : 0) + (house->CheckJob(job) ? 2 : 0) +
               (LandSystem::HasRoomFor(&land, *house) ? 1 : 0);
    });
    const auto& lands = ruler.world.system<LandSystem>();
    const HouseData* best = nullptr;
    // New means a kind of house other than a private one, of which the realm has none yet.
    auto isNew = [&](const HouseData& house) {
        return house.category != HouseData::CATEGORY_PRIVATE_HOUSE &&
               lands.CountHouseOf(house) == 0;
    };
    for (int i = 0; i < int(houses.size()); i++) {
        const HouseData& house = *houses[size_t(i)];
        bool fits = house.CheckJob(job) && LandSystem::HasRoomFor(&land, house) &&
                    (!fixed || fixed == &house) &&
                    ruler.Affords({house.Costs().begin(), house.Costs().end()});
        // The first house that fits is taken, and it is replaced at most once, by the first new
        // one. `row` is written together with `best`, so it means something only if the result is
        // not null.
        if (fits && (!best || (!isNew(*best) && isNew(house)))) best = &house, row = i;
    }
    return best;
}

// Whether there is a shop for the person's job that the realm does not have yet, for instance a
// smithy.
bool WantsShop(Ruler& ruler, const Entity& person) {
    const auto& lands = ruler.world.system<LandSystem>();
    return Data::houseData.First([&](const HouseData& house) {
        return house.isFound() && house.type == HouseData::TYPE_STORE &&
               house.CheckJob(person.human().job()) && lands.CountHouseOf(house) == 0;
    });
}

MapChipData* ShopPlot() { return LandPlaceSystem::GetPlotChip(LandComponent::SIZE_M); }
// If this is true, ShopPlot() can be dereferenced. House relies on that.
bool HasShopPlots() { return ShopPlot() && ShopPlot()->isFound(); }

// A large plot is given to a person who will open a shop, and a small plot to another person.
bool GiveLand(Ruler& ruler, Entity& land) {
    Entity* town = LandSystem::FindTown(land);
    if (!town) return false;
    ruler.world.system<TownSystem>().SetCurrentTown(town);
    // The same options serve for the list and for the check of each person. Unsuitable people are
    // skipped but not removed, because `i` is the row that is picked later.
    ResidentListOptions list{.mode = RESIDENT_LIST_MODE_LAND_GIVE, .land = &land};
    Entities people = FindResidents(ruler.world, town, list);
    bool isSmall = land.land().size == LandComponent::SIZE_S;
    // Two passes: a large plot looks for shopkeepers first and then for the others, a small plot
    // the other way round.
    for (bool opensShop : {!isSmall, isSmall})
        for (int i = 0; i < int(people.size()); i++) {
            // A shopkeeper gets no small plot while large ones can be had, and waits for a large
            // one instead. Towns in `narrow` are the exception.
            if (!CanSelectResident(list, *people[i]) || WantsShop(ruler, *people[i]) != opensShop ||
                (isSmall && opensShop && HasShopPlots() && !ruler.narrow.contains(town)))
                continue;
            int row = 0;
            const HouseData* house = HouseFor(ruler, *people[i], land, row);
            // No house fits or can be paid for, so wood is reported as lacking and the next person
            // is tried.
            if (!house) {
                ruler.Lacks(Param::Wood);
                continue;
            }
            ruler.TouchButton(VALUE_LAND_GIVE | land.land().id);
            ruler.Pick(i);
            ruler.Press(0);
            // The screen is checked before each tap, so that the second one does not land on
            // another screen if the first has already closed this one.
            for (int tap = 0; tap < 2 && ruler.top() && ruler.top()->type_ == TYPE_HOUSE_POLICY;
                 tap++)
                ruler.Pick(row);  // the first tap selects, the second one builds
            ruler.CloseAll();
            // Whether it worked is read from the plot, not from the menus. There is one attempt
            // per call, even if it fails, and House then goes on to the next plot.
            bool given = land.land().hasOwner();
            ruler.Log(fmt::format("{} {} a {}", given ? "gives" : "cannot give",
                                  people[i]->human().name, Language::LT(house->name)));
            return given;
        }
    return false;
}

// Null if the data has no such bed. Furnish accepts null and returns false.
const MapChipData* LodgersBed() {
    return Data::mapChipData.First([](const MapChipData& chip) {
        return chip.category == MapChipData::CATEGORY_BED &&
               chip.facilityData().Check(FacilityData::FLAG_LODGER_ASSIGNABLE);
    });
}

// Whether a finished bed only needs a person.
bool IsBedVacant(Ruler& ruler) {
    for (const Entity& e : ruler.world.GetSubSet(ComponentType::Facility)) {
        if (!e.hasMapChip() || !e.hasCell() || e.hasConstruction()) continue;
        // The bed must offer the button for a lodger, stand in a house with room, and belong to
        // the current town.
        auto button = ButtonOf(e);
        if (button && button->button == ButtonIds::AssignLodger && HasRoomForLodger(e) &&
            ruler.world.system<TownSystem>().SearchTown(At(e).x, At(e).y) == ruler.town())
            return true;
    }
    return false;
}

// Finds a place for the entrance, as near as possible to the middle of the front. The cell before
// the entrance must be free.
Location FindDoor(Ruler& ruler, const LandComponent& plot) {
    Rect land = plot.ToRect();
    // The middle of the bottom row. With x 10 and width 4 this is column 12. It is also the result
    // if no cell outside the plot is free.
    Location front{land.x + land.width / 2, land.Bottom() - 1}, best = front;
    int nearest = INT_MAX;
    for (Location cell : CellUtil::GetRect(land.x, land.y, land.width, land.height, true))
        for (Location side : Direction::OFFSETS) {
            // Only a step that leaves the plot can be the way in. Among cells equally near to the
            // middle the first one stays, because the distance must be smaller.
            Location outside{cell.x + side.x, cell.y + side.y};
            if (!land.Contains(outside.x, outside.y) && ruler.IsFree(outside.x, outside.y) &&
                Distance(cell, front) < nearest)
                nearest = Distance(cell, front), best = cell;
        }
    return best;
}

}  // namespace

// Explorers are not counted, because they can only get a bed after their return.
int CountHomeless(Ruler& ruler) {
    constexpr int kAway = HumanComponent::FLAG_DISPATCH | HumanComponent::FLAG_CONQUEST;
    return int(std::ranges::count_if(
        TownSystem::GetResidents(ruler.world, ruler.town()), [](const Entity* e) {
            // Kings are left out too, so a king without a house does not stop Hire.
            return IsHomeless(e) && !e->human().job().isKing() && !e->human().Check(kAway);
        }));
}

// Places furniture in a corner of a house, so that people can still walk past it.
bool Furnish(Ruler& ruler, const MapChipData* furniture, const Entity* home) {
    // The test for null comes first, so callers can pass the result of a search directly.
    if (!furniture || !furniture->isFound() || !furniture->Check(MapChipData::FLAG_PLACABLE) ||
        !ChipPlaceSystem::CheckStock(1, *furniture) ||
        !ruler.Affords(ChipPlaceSystem::GetCosts(1, *furniture)))
        return false;
    bool isBed = furniture->category == MapChipData::CATEGORY_BED;
    for (Entity& land : ruler.world.GetSubSet(ComponentType::Land)) {
        // Remembers one try per house, kind of furniture and day. The insertion is the last
        // condition, so that houses which are unsuitable anyway are not marked.
        std::array today{land.land().id, furniture->id, Report::Day()};
        if (!land.land().isHouseSetupFinished() || LandSystem::FindTown(land) != ruler.town() ||
            (home && home != &land) || (isBed && land.land().isFull()) ||
            !ruler.furnished.insert(today).second)
            continue;
        Rect house = land.land().ToRect();
        auto isFree = [&](Location at) {
            return house.Contains(at.x, at.y) &&
                   ChipPlaceSystem::WhyNot(ruler.world, at.x, at.y, 0, furniture) == Refusal::None;
        };
        for (Location at : CellUtil::GetRange(house, Direction::DOWN)) {
            // Counts the free neighbours inside the house. In an empty room of 3 by 3 a corner has
            // 2, a cell at the wall 3 and the middle 4, so only the corners pass. A cell with none
            // would be shut in.
            auto ways = std::ranges::count_if(Direction::OFFSETS, [&](Location side) {
                return isFree({at.x + side.x, at.y + side.y});
            });
            if (!isFree(at) || (ways != 1 && ways != 2)) continue;
            bool stands = ruler.Build(*furniture, at);
            // After a success the mark is removed, so the same house can get another piece today.
            // After a failure it stays until the day changes.
            if (stands) ruler.furnished.erase(today);
            return stands;
        }
    }
    return false;
}

bool HasRoomForLodger(const Entity& bed) {
    // A bed that stands on no land has no room for a lodger.
    const Entity* home = LandSystem::GetLandHits(bed.world(), At(bed).x, At(bed).y);
    return home && !home->land().isFull();
}

bool House(Ruler& ruler) {
    if (!ruler.town()) return false;
    Entities vacant;
    for (Entity& land : ruler.world.GetSubSet(ComponentType::Land)) {
        const LandComponent& plot = land.land();
        // Doors are placed in whatever town the plot lies, while plots to give away must be in the
        // current town.
        if (plot.Check(LandComponent::FLAG_PLACE_ENTRANCE) && !ruler.HasAllHandsFull()) {
            Location door = FindDoor(ruler, plot);
            ruler.TouchButton(VALUE_LAND_PLACE_ENTRANCE | plot.id);
            ruler.PointAt(door);
            ruler.Key(KEY_SELECT);
            ruler.CloseAll();
            // The flag disappears when the door stands. If it is still there, the refusal is
            // counted and the search goes on.
            if (!plot.Check(LandComponent::FLAG_PLACE_ENTRANCE)) return true;
            ruler.report.refused["a door"]++;
        }
        if (plot.Check(LandComponent::FLAG_GIVE) && LandSystem::FindTown(land) == ruler.town())
            vacant.push_back(&land);
    }
    for (Entity* land : vacant)
        if (GiveLand(ruler, *land)) return true;
    // Tells whether a plot of this size already waits for an owner, so that no second one is laid
    // out beside it.
    auto isVacant = [&](bool small) {
        return std::ranges::any_of(vacant, [&](const Entity* land) {
            return (land->land().size == LandComponent::SIZE_S) == small;
        });
    };
    int shopkeepers = 0, others = 0;
    // Without plots for shops everybody counts among the others. Unlike CountHomeless, this
    // includes kings and people who are away.
    for (const Entity* e : TownSystem::GetResidents(ruler.world, ruler.town()))
        if (IsHomeless(e)) (HasShopPlots() && WantsShop(ruler, *e) ? shopkeepers : others)++;
    if (shopkeepers + others > 0) ruler.report.shortOf["beds"]++;
    // The id of the town is part of the key, so each town has its own pause between messages.
    if (ruler.talks && ruler.Seldom(400000 + ruler.town()->town().id, 50))
        ruler.Log(
            fmt::format("{} has {} shopkeepers and {} others without a bed, {} plots waiting{}",
                        ruler.town()->town().name, shopkeepers, others, vacant.size(),
                        IsBedVacant(ruler) ? ", a bed free" : ""));
    // A place to recover is more important than houses, except for the first house.
    bool anyHome = ruler.world.system<LandSystem>().landsCount() > 0;
    if (anyHome && !CanGetWell(ruler)) return false;
    // ShopPlot() is not null here, because shopkeepers are counted only if HasShopPlots() is true.
    if (shopkeepers > 0 && !isVacant(false) && ruler.Place(*ShopPlot())) return true;
    // In these towns GiveLand lets shopkeepers have small plots, so they need one like the others.
    if (ruler.narrow.contains(ruler.town())) others += shopkeepers;
    // A small plot or a bed that is still waiting must be used before another is made.
    if (others == 0 || isVacant(true) || IsBedVacant(ruler)) return false;
    // A bed in an existing house is tried before a new plot.
    if (Furnish(ruler, LodgersBed())) return true;
    MapChipData* plot = LandPlaceSystem::GetPlotChip(LandComponent::SIZE_S);
    return plot && ruler.Place(*plot);
}

namespace {

// A fighter with 200 HP, 30 attack and 20 defense gets 100 + 20 + 30 + 20 = 170, and another job
// with the same values gets 70. So a very strong job of another category can still beat a weak
// fighter.
int Fierceness(const JobData& job) {
    constexpr int kTrained = 100;
    return (job.category == JobData::CATEGORY_FIGHTER ? kTrained : 0) +
           job.GetParamInitValue(Param::HP) / 10 + job.GetParamInitValue(Param::Attack) +
           job.GetParamInitValue(Param::Defense);
}

bool Knows(const JobData& job, int skillType) {
    return std::ranges::any_of(job.skills, [&](int id) {
        // Ids without data are passed over.
        const SkillData* skill = Data::skillData.Find(id);
        return skill && skill->type == skillType;
    });
}

bool CanStudy(const JobData& job) { return Knows(job, SkillData::TYPE_RESEARCH); }

// Whether the town has a mine, but nobody with the skill for it.
bool LacksMiner(Ruler& ruler) {
    for (const Entity* e : TownSystem::GetResidents(ruler.world, ruler.town()))
        if (HasSkill(*e, SkillData::TYPE_MINING)) return false;
    // The mine need not be finished, so a miner can be wanted while it is still being built.
    for (const Entity& e : ruler.world.GetSubSet(ComponentType::Facility))
        if (e.hasMapChip() && e.mapChip().GetData().category == MapChipData::CATEGORY_MINE &&
            e.facility().belongTown == ruler.town())
            return true;
    return false;
}

}  // namespace

bool Hire(Ruler& ruler) {
    Entity* town = ruler.town();
    if (!town || !ruler.world.system<TownSystem>().GetHallButtons(*town).invite ||
        TownSystem::IsResidentsFull(ruler.world, town))
        return false;
    // The first people are needed for building. After that everybody needs a bed before others
    // come.
    constexpr int kSome = 6;
    if (TownSystem::CountResidents(ruler.world, town) >= kSome && CountHomeless(ruler) > 0)
        return false;
    // In the order of the list.
    std::vector<const JobData*> jobs;
    for (const JobData& job : Data::jobData)
        if (!job.isKing() && job.type == JobData::TYPE_RESIDENT && !job.isUnreleased())
            jobs.push_back(&job);
    // False sorts before true, so jobs that can be hired come first. Removing the rest below cuts
    // off only the end, and the index in `jobs` stays the row on the screen.
    std::ranges::stable_sort(
        jobs, {}, [](const JobData* job) { return std::pair(job->isUnfound(), job->stock() < 1); });
    std::erase_if(jobs, [](const JobData* job) { return job->isUnfound() || job->stock() < 1; });
    ruler.isLonely = jobs.empty();
    if (jobs.empty()) {
        ruler.report.shortOf["applicants"]++;
        // Nobody can be hired, so a right is bought instead, and its success is the result of this
        // call.
        return BuyRight(ruler);
    }
    // For every twelve people there should be one scholar, and a miner if the mine is not used.
    // Otherwise the ruler takes jobs that are missing, with a high rank first. Every second person
    // is a fighter.
    Entities people = ruler.people();
    bool wantsFighter = people.size() % 2;
    constexpr int kForOneScholar = 12;
    auto scholars = std::ranges::count_if(
        people, [](const Entity* e) { return HasSkill(*e, SkillData::TYPE_RESEARCH); });
    // The division rounds down: up to 11 people one scholar is enough, from 12 on two are needed,
    // and from 24 on three.
    bool studies = int(scholars) > int(people.size()) / kForOneScholar;
    constexpr int kSeldom = 20;
    // No job on offer can study, so now and then the right to one is bought. If that fails,
    // somebody else is hired.
    if (!studies && std::ranges::none_of(jobs, [](const JobData* job) { return CanStudy(*job); }) &&
        ruler.Seldom(14000, kSeldom) && BuyRightTo(ruler, CanStudy))
        return true;
    bool digs = LacksMiner(ruler);
    // The smallest tuple wins, so needed jobs come first and values that should be high are
    // negated. A fighter is chosen by strength and then by how few have the job. The last 0 only
    // gives both tuples the same type.
    auto best = std::ranges::min_element(jobs, {}, [&](const JobData* job) {
        int same = 0;
        for (const Entity* e : people) same += e->human().jobId == job->id;
        bool needed = (!studies && CanStudy(*job)) || (digs && Knows(*job, SkillData::TYPE_MINING));
        return wantsFighter ? std::tuple(!needed, -Fierceness(*job), same, 0)
                            : std::tuple(!needed, same, -job->rank, job->id);
    });
    bool isFirst = town == ruler.world.system<TownSystem>().towns().front();
    int before = TownSystem::CountResidents(ruler.world, town);
    // With room for 10 people and 9 living here, the next one takes the last place. The first town
    // keeps that place for a scholar while one is needed.
    bool last = before + 1 >= TownSystem::GetMaxResidents(town);
    if (!studies && isFirst && last && !CanStudy(**best)) return false;  // waits for a scholar
    // The number of the button stands above the lower 16 bits, and the id of the town is put into
    // them.
    ruler.TouchButton((ButtonIds::AddResident << 16) | town->town().id);
    constexpr int kMeet = 2, kHire = 1;
    // Each screen is checked before its keys are pressed. If one does not open, nothing is pressed
    // there and the count below shows that nobody came.
    if (ruler.top() && ruler.top()->type_ == TYPE_NEW_RESIDENT_SELECT) {
        ruler.Pick(int(best - jobs.begin()));
        ruler.Press(kMeet);
    }
    if (ruler.top() && ruler.top()->type_ == TYPE_NEW_RESIDENT) ruler.Press(kHire);
    ruler.CloseAll();
    bool came = TownSystem::CountResidents(ruler.world, town) > before;
    ruler.Log(fmt::format("{} a {}", came ? "hires" : "cannot hire", Language::LT((*best)->name)));
    return came;
}

namespace {

// Town halls and buildings need this item for new levels.
bool IsForBuilding(const ItemData& item) {
    return Data::itemGroupData.First([&](const ItemGroupData& group) {
        // The rows are nested in groups and ranks, and the first number of a row is the id of the
        // item.
        return std::ranges::any_of(group.items, [&](const auto& rank) {
            return std::ranges::any_of(rank, [&](const Ints& row) { return row[0] == item.id; });
        });
    });
}

}  // namespace

// Gives meals and spare items to the best fighters who can still learn from them. Some of the items
// for buildings are kept.
bool Feed(Ruler& ruler, const Entity* town) {
    constexpr int kKept = 12;
    // Without a town, the people of the ruler are considered together.
    Entities people = town ? TownSystem::GetResidents(ruler.world, town) : ruler.people();
    std::ranges::stable_sort(people, std::greater{},
                             [](Entity* e) { return ResidentEvaluation(*e); });
    for (ItemData& item : Data::itemData) {
        if (!item.isFound() || item.category != ItemData::CATEGORY_ITEM ||
            item.bonusCategory != ItemData::BONUS_CATEGORY_EXP_GET)
            continue;
        int kept = IsForBuilding(item) ? kKept : 0;
        for (Entity* e : people) {
            // The stock belongs to the town where the person lives, so it is read again for each
            // person. Of an item for buildings, 15 pieces leave 3 to eat, and fewer than 12 give a
            // negative number that is skipped below.
            int stock = AppData::GetItemStock(e->resident().town, item) - kept;
            auto abilities = Param::GetMatchsParams(item.bonusType);
            if (stock < 1 || std::ranges::all_of(
                                 abilities, [&](int id) { return ExpSystem::IsParamMax(*e, id); }))
                continue;
            // Works like throwing all of them (ThrowBoard).
            AppData::SubItem(e->resident().town, item, stock);
            // Every ability of the item gets the full amount: 3 pieces worth 5 give 15 to each of
            // them.
            for (int id : abilities) ExpSystem::Learn(*e, id, stock * item.bonusMinValue);
            ruler.Log(
                fmt::format("feeds {} {} {}", e->human().name, stock, Language::LT(item.name)));
            return true;
        }
    }
    return false;
}

// Does nothing until the menu for growing is open. Equipment comes before food, and one change
// ends the call.
bool Care(Ruler& ruler) {
    if (!ruler.town() || !AppData::IsMenuOpen(MenuSystem::MENU_GROW)) return false;
    for (Entity* e : ruler.people())
        if (ChooseEquipment(*e)) return true;
    return Feed(ruler, nullptr);
}

}  // namespace game
