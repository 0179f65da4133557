/*
 * Builds whole towns on the live map by running the game's own placement rules and updates instead
 * of loading a saved state. BuildTown picks a plan by name, and a Builder reads the letters of its
 * rows as cells: first the hall, then buildings and shops, then houses with their people, and last
 * the staff. Building sites are completed between these stages, because later ones need the
 * results of earlier ones. The Prepare functions then change the realm around the towns. A refused
 * placement throws, unless the plan is marked as rough.
 */
#include "game/debug/towns.h"

#include <string_view>

#include "base/cell_util.h"
#include "base/errors.h"
#include "game/ai/ai_system.h"
#include "game/ai/character_factories.h"
#include "game/common/app_data.h"
#include "game/common/save_keys.h"
#include "game/data/data.h"
#include "game/data/event_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/research_data.h"
#include "game/data/tutorial_data.h"
#include "game/debug/debug_form.h"
#include "game/debug/rows.h"
#include "game/debug/town_plans.h"
#include "game/economy/holdings.h"
#include "game/economy/research_system.h"
#include "game/ecs/components/equip_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/area_system.h"
#include "game/map/chip_place_system.h"
#include "game/map/chip_replace_system.h"
#include "game/map/construction_system.h"
#include "game/map/land_place_system.h"
#include "game/map/map_system.h"
#include "game/program/game_form.h"
#include "game/progress/tutorial_system.h"
#include "game/town/land_system.h"
#include "game/town/town_rank.h"
#include "game/town/town_system.h"
#include "game/view/camera_scroll_system.h"
#include "game/view/draw_list.h"
#include "game/view/projection.h"
#include "game/view/touched_building.h"

namespace game {
namespace {

using namespace town_plans;

// Advances the world without a frame being shown. Each update is followed by its late update, in
// the same order every time.
void Pass(World& world, int updates) {
    for (int i = 0; i < updates; i++) {
        world.Update(0);
        world.LateUpdate();
        AppData::ClearZSortObjects();  // nothing is drawn meanwhile, so the list would grow
    }
}
// Runs several times, because a finished site can start others.
void Finish(World& world) {
    // One call makes 3 rounds of 21 updates, 63 in all. What starts during the last round is not
    // completed by this call.
    for (int i = 0; i < 3; i++) {
        world.system<ConstructionSystem>().CompleteAll();
        Pass(world, 21);
    }
}

// Does the same as a player with touches. If the rules refuse something, the plan is wrong.
class Builder {
  public:
    Builder(World& world, const Plan& plan)
        : world_(world), towns_(world.system<TownSystem>()), plan_(plan) {}

    // The order matters: the hall yields the town to which everything else belongs, houses bring
    // the residents, and only residents can be appointed to posts.
    void Build() {
        corner_ = plan_.corner ? *plan_.corner : FindRoom();
        ForEach('H', [&](Location at) { Put({.xi = at.x, .yi = at.y, .chip = &Hall()}); });
        // The town is looked up only after an update has followed the placing of the hall. The
        // newest town is expected at the end of the list.
        Pass(world_, 1);
        Entity& town = *towns_.towns().back();
        towns_.SetCurrentTown(&town);
        while (Param::GetValue(&town, Param::Rank) < plan_.rank) RaiseRank(town);
        // Overwrites the saved best rank instead of taking the larger one, so a plan with a lower
        // rank also lowers it.
        AppData::Saved(AppData::SAVEI_BEST_TOWN_RANK) = plan_.rank;
        for (const Building& building : kBuildings) {
            Place(building);
            // What follows a watchtower in kBuildings is placed only once the tower is finished,
            // so the order of that table counts.
            if (building.chip == kWatchtower) Finish(world_);
        }
        Finish(world_);
        // The first town moves shops that already stand on the map to its own cells. With more
        // towns, each builds a chip of its own instead, since the existing shops are there only
        // once.
        for (const auto& [letter, shop, elsewhere] : kShops)
            towns_.towns().size() == 1 ? ForEach(letter, [&](Location at) { TakeIn(shop, at); })
                                       : Place({letter, elsewhere});
        Finish(world_);
        // Both ends of the range are included, so the town gets 60 points of each type from Grass
        // to MagicStone.
        for (int type = Param::Grass; type <= Param::MagicStone; type++)
            AppData::AddPoint(type, 60, &town);
        for (const House& house : kHouses)
            ForEach(house.letter, [&](Location at) { Settle(house, at, town); });
        // Lodgers come before the posts, so that they can be appointed as well.
        TakeInLodgers(town);
        for (const Post& post : kPosts) Appoint(post, town);
        for (TutorialData& step : Data::tutorialData)  // the guide is not needed
            world_.system<TutorialSystem>().CompleteTutorial(step);
        for (int store : {EVENT_GRASS_WAREHOUSE_COMPLETE, EVENT_WOOD_WAREHOUSE_COMPLETE,
                          EVENT_FOOD_WAREHOUSE_COMPLETE, EVENT_IRON_WAREHOUSE_COMPLETE,
                          EVENT_MAGIC_WAREHOUSE_COMPLETE, EVENT_STAMINA_WAREHOUSE_COMPLETE})
            Data::eventData.Get(store).AddExeCount(1);  // it needs no explanation, either
        for (Research& research : world_.system<ResearchSystem>().researches())
            if (ResearchSystem::IsFindable(research)) research.data()->Find(true);
        if (!AppData::Get().frmGame_) return;  // for tests without a screen
        // Scrolls to the cell one right of and one below the mark. A lookAt that occurs nowhere in
        // the plan leaves the camera alone.
        ForEach(plan_.lookAt, [&](Location at) {
            world_.system<CameraScrollSystem>().StartScrollCamera(at.x + 1, at.y + 1, {}, 0, 1);
        });
    }

  private:
    static const MapChipData& Hall() { return Data::mapChipData.Get(kHall); }

    // Finds a place for a town hall far from the sea.
    Location FindRoom() {
        // Tries the corners row by row and keeps the first that fits. The width is that of the
        // first row, and a plan of 10 by 10 cells is tried from 112 to 147 in both directions.
        const MapComponent& map = world_.map();
        int width = int(plan_.rows[0].size()), height = int(plan_.rows.size());
        for (int y = 112; y + height < 158; y++)
            for (int x = 112; x + width < 158; x++) {
                bool fits = true;
                for (int i = 0; fits && i < width * height; i++) {
                    // Turns the running number into a row and a column: with a width of 10, cell
                    // 23 is row 2, column 3.
                    const Entity* chip = map.mapChips[y + i / width][x + i % width];
                    fits = IsAlive(chip) &&
                           chip->mapChip().GetData().category != MapChipData::CATEGORY_WATER;
                }
                // Must be set before the test of the hall, because ForEach adds it to each
                // position. A corner that fails is overwritten by the next attempt.
                corner_ = {x, y};
                if (!fits) continue;
                ForEach('H', [&](Location at) {
                    fits = ChipPlaceSystem::CheckPlace(world_, at.x, at.y, 0, &Hall());
                });
                if (fits) return corner_;
            }
        throw MorvoException("there is no room for a town");
    }

    // Visits the matching cells from top to bottom and from left to right, in map coordinates.
    // With the corner at 126, 108, a letter in row 2, column 3 is visited as 129, 110.
    void ForEach(char letter, auto&& visit) const {
        for (int y = 0; y < int(plan_.rows.size()); y++)
            for (int x = 0; x < int(plan_.rows[y].size()); x++)
                if (plan_.rows[y][x] == letter) visit(Location{corner_.x + x, corner_.y + y});
    }

    // PlaceChip runs only if WhyNot has no objection. A rough plan passes over a refusal silently;
    // otherwise the exception names the cell relative to the corner, so it can be found in the
    // plan.
    void Put(const ChipPlaceSystem::Placing& placing) {
        auto why =
            ChipPlaceSystem::WhyNot(world_, placing.xi, placing.yi, placing.dir, placing.chip);
        if ((why != Refusal::None || !ChipPlaceSystem::PlaceChip(world_, placing)) &&
            !plan_.isRough)
            throw MorvoException(fmt::format("the town has no room for '{}' at {}, {}: {}",
                                             placing.chip->name, placing.xi - corner_.x,
                                             placing.yi - corner_.y, int(why)));
    }

    void Place(const Building& building) {
        ForEach(building.letter, [&](Location at) {
            ChipPlaceSystem::Placing placing{
                .xi = at.x, .yi = at.y, .chip = &Data::mapChipData.Get(building.chip)};
            // A building one cell wide keeps the default range of Placing, whatever its height.
            if (building.width > 1)
                placing.range = CellUtil::GetRange(at.x, at.y, building.width, building.height,
                                                   Direction::DOWN);
            Put(placing);
        });
    }

    // Moves the first facility with this id and does nothing if there is none. The source is set
    // just for the move and cleared afterwards, so that later placements do not carry it along.
    void TakeIn(int shop, Location at) {
        auto& carrier = world_.system<ChipReplaceSystem>();
        for (Entity& building : world_.GetSubSet(ComponentType::Facility))
            if (building.mapChip().dataId == shop) {
                carrier.SetSrcFacility(&building);
                carrier.PlaceChip(at);
                return carrier.SetSrcFacility(nullptr);
            }
    }

    // Job 0 is the ruler: a town that already has a king gets him back instead of a second one.
    // Everyone else is created anew, with the weapon and shield of the job.
    Entity& Invite(int job, Location at, Entity& town) {
        for (Entity* resident : TownSystem::GetResidents(world_, &town))
            if (job == 0 && resident->human().job().isKing()) return *resident;
        // Gender alternates 0, 1, 0, 1 over the people created by this builder. A king who is
        // reused does not count.
        Entity& e =
            *world_.CreateHuman({.job = job, .at = at, .gender = people_++ % 2, .town = &town});
        const JobData& trade = Data::jobData.Get(job);
        e.equip().SetEquipData(EquipComponent::SLOT_WEAPON, trade.weapon, false);
        e.equip().SetEquipData(EquipComponent::SLOT_SHIELD, trade.shield, false);
        // Comes after both slots are filled, so that it sees the final equipment.
        AISystem::ShowWornEquipment(e);
        return e.AddResident({.town = &town});
    }

    // The first job in the list is the owner's and the others lodge with him, so the list must not
    // be empty.
    void Settle(const House& house, Location at, Entity& town) {
        const MapChipData& plot = Data::mapChipData.Get(house.plot);
        // Lets a rough plan leave out the house, where BuildHouse would throw for a cell outside
        // the towns or on a building.
        if (plan_.isRough && !IsDry({at.x, at.y, plot.sizeWidth, plot.sizeHeight})) return;
        // The people appear just below the plot: for one 5 cells high at 10, 20 that is 11, 25.
        Location street{at.x + 1, at.y + plot.sizeHeight};
        Entity& land = BuildHouse(world_, {.at = at,
                                           .plot = house.plot,
                                           .house = house.house,
                                           .owner = Invite(house.jobs[0], street, town)});
        for (size_t i = 1; i < house.jobs.size(); i++)
            GiveBed(land, Invite(house.jobs[i], street, town));
    }
    // Every cell needs a live chip of plain ground inside the territory of some town. One bad cell
    // rules out the plot.
    bool IsDry(const Rect& plot) const {
        return std::ranges::all_of(CellUtil::GetRange(plot, Direction::DOWN), [&](Location at) {
            const Entity* chip = MapSystem::GetMapChip(world_, at.x, at.y, true);
            if (!IsAlive(chip) || !towns_.SearchTown(at.x, at.y)) return false;
            const MapChipData& ground = chip->mapChip().GetData();
            return ground.category != MapChipData::CATEGORY_WATER &&
                   (ground.type == MapChipData::TYPE_TERRAIN ||
                    ground.type == MapChipData::TYPE_TERRAIN_BOUNDARY);
        });
    }

    // Fills the town up to the number of people in the plan. If the houses already brought enough,
    // nobody is added.
    void TakeInLodgers(Entity& town) {
        constexpr int kRuler = 0;
        Entities homes;
        for (Entity& land : world_.GetSubSet(ComponentType::Land))
            if (LandSystem::FindTown(land) == &town) homes.push_back(&land);
        if (homes.empty()) return;  // a rough plan may have found no room for any
        // The counter goes round the homes and the jobs separately: with 3 homes and 5 jobs, step
        // 4 takes home 1 and job 4. A skipped ruler uses up a step too. The loop relies on each
        // guest being counted as a resident of the town.
        for (int i = 0; TownSystem::CountResidents(world_, &town) < plan_.people; i++) {
            Entity& home = *homes[i % homes.size()];
            const LandComponent& plot = home.land();
            const JobData& job = *Data::jobData[i % Data::jobData.size()];
            if (job.id == kRuler) continue;
            Entity& guest = Invite(job.id, {plot.xi + 1, plot.yi + plot.height}, town);
            // With a full plot the guest still stays a resident of the town, but gets no bed or
            // place here.
            if (!plot.isFull()) GiveBed(home, guest);
        }
    }
    // Looks for the first cell that accepts a bed, leaving out the rim of the plot: for 5 by 4
    // cells at 10, 20 it tries x from 11 to 13 and y from 21 to 22.
    void GiveBed(Entity& land, Entity& lodger) {
        const LandComponent& plot = land.land();
        const MapChipData& bed = Data::mapChipData.Get(kLodgersBed);
        for (int y = plot.yi + 1; y < plot.yi + plot.height - 1; y++)
            for (int x = plot.xi + 1; x < plot.xi + plot.width - 1; x++) {
                if (!ChipPlaceSystem::CheckPlace(world_, x, y, Direction::DOWN, &bed)) continue;
                Put({.xi = x, .yi = y, .dir = Direction::DOWN, .chip = &bed});
                // The chip at this cell is the new bed only after Put, so the lodger cannot be
                // assigned earlier.
                MapSystem::GetMapChip(world_, x, y, true)->facility().AssignStaff(&lodger);
                return LandPlaceSystem::AddLodger(&land, &lodger);
            }
        // No cell was free: the person lodges here all the same, without a bed of their own.
        LandPlaceSystem::AddLodger(&land, &lodger);
    }

    // Fills one slot per call, so a building with several workers needs several entries in kPosts.
    // If a building finds no free resident with the job, the next one is tried; if none fits, the
    // post stays empty without an error.
    void Appoint(const Post& post, Entity& town) {
        for (Entity& building : world_.GetSubSet(ComponentType::Facility)) {
            FacilityComponent& facility = building.facility();
            if (facility.dataId != post.chip || facility.belongTown != &town ||
                !facility.HasEmptyStaffSlot())
                continue;
            for (Entity* resident : TownSystem::GetResidents(world_, &town))
                if (resident->human().jobId == post.job && resident->human().staffId == -1)
                    return TownSystem::AttachStaff(building, resident,
                                                   facility.GetEmptyStaffIndex());
        }
    }

    World& world_;
    TownSystem& towns_;
    // Only a reference: the plan has to outlive the builder.
    const Plan& plan_;
    // Map cell of the plan's first row and column. It must be set before ForEach is called.
    Location corner_;
    int people_ = 0;
};

}  // namespace

// Checks the whole plot before it places anything, so an exception leaves no half-built house.
// Each cell must lie in a town, have a chip, and hold neither a building nor another plot.
Entity& BuildHouse(World& world, const NewHouse& house) {
    const MapChipData& plot = Data::mapChipData.Get(house.plot);
    auto [x, y] = house.at;
    for (auto [xi, yi] :
         CellUtil::GetRange(x, y, plot.sizeWidth, plot.sizeHeight, Direction::DOWN)) {
        const Entity* there = MapSystem::GetMapChip(world, xi, yi, true);
        if (!world.system<TownSystem>().SearchTown(xi, yi) || !there ||
            there->mapChip().GetData().type == MapChipData::TYPE_BUILDING ||
            LandSystem::GetLandHits(world, xi, yi))
            throw MorvoException(fmt::format("there is no room for a house at {}, {}", xi, yi));
    }
    Entity& land = world.system<LandPlaceSystem>().Place(plot, x, y, false);
    // House and owner are set before construction starts, and Finish then completes it at once.
    LandSystem::SetHouseId(&land, house.house);
    LandPlaceSystem::AttachOwner(world, &land, &house.owner);
    LandPlaceSystem::StartLandConstruction(world, land);
    Finish(world);
    // The entrance goes into the finished house, in the middle of the bottom row: at x 10, a width
    // of 5 gives 12 and a width of 4 gives 11. It starts as a site of its own, hence the second
    // Finish.
    ChipPlaceSystem::PlaceChip(world, {.xi = x + (plot.sizeWidth - 1) / 2,
                                       .yi = y + plot.sizeHeight - 1,
                                       .dir = Direction::DOWN,
                                       .chip = &Data::mapChipData.Get(kEntrance),
                                       .constructStart = true});
    Finish(world);
    return land;
}

// Finds the nearest free place to the cursor. The paving around the hall must not cover things of
// another town.
static bool FoundHere(World& world) {
    constexpr int kReach = 20;
    auto [x, y] = TouchedCell(world, GameForm::GetCursor());
    const MapChipData& hall = *MapChipData::FirstDataCategoryOf(MapChipData::CATEGORY_TOWN_HALL);
    const auto& towns = world.system<TownSystem>();
    // Tests the area of the hall plus one cell on each side, which must not touch the territory of
    // any town.
    auto isFree = [&](Location at) {
        return std::ranges::none_of(
            CellUtil::GetRect(at.x - 1, at.y - 1, hall.sizeWidth + 2, hall.sizeHeight + 2, false),
            [&](Location cell) { return towns.IsTownTerritory(cell.x, cell.y); });
    };
    // Searches squares that grow around the cursor: reach 0 is the cell itself, reach 2 a square
    // of 5 by 5. The last reach is 19, and inner cells are simply tried again.
    for (int reach = 0; reach < kReach; reach++)
        for (Location cell :
             CellUtil::GetRect(x - reach, y - reach, 2 * reach + 1, 2 * reach + 1, false))
            if (isFree(cell) &&
                ChipPlaceSystem::PlaceChip(world, {.xi = cell.x, .yi = cell.y, .chip = &hall}))
                return true;
    return false;
}

// False comes only from an unknown name or a hall without a place. The larger plans throw if they
// do not fit.
bool BuildTown(World& world, std::string_view name) {
    if (name == "hall") return FoundHere(world);
    if (name == "village") {
        Builder(world, kVillage).Build();
        // Needs the current town, which Build has set before.
        OpenHarbour(world);
        auto& areas = world.system<AreaSystem>();  // the mist over the square
        areas.OpenArea(136, 104);
        areas.CompleteArea(areas.AreaIndexOfContains(136, 104), nullptr, false);
    } else if (name == "frontier") {
        Builder(world, kVillage).Build();
        PrepareFrontier(world);
    } else if (name == "granny") {
        Builder(world, kVillage).Build();
        PrepareSeventhLamp(world);
    } else if (name == "city") {
        PrepareIsland(world);
        constexpr Location kFirst{126, 108};
        // Each copy of the plan gets a fixed corner, so FindRoom is not used. Only the first keeps
        // its mark for the camera, but every Build makes its own town the current one, so after
        // the loop that is the town at 18, 125.
        for (Location corner : {kFirst, {97, 64}, {58, 99}, {25, 68}, {18, 125}}) {
            Plan plan = kCity;
            plan.corner = corner;
            if (corner != kFirst) plan.lookAt = '\0';
            Builder(world, plan).Build();
        }
        PrepareLastDays(world);
    } else if (name == "bakehouse") {
        Builder(world, kBakehouse).Build();
    } else if (name == "academy") {
        Builder(world, kAcademy).Build();
    } else {
        return false;
    }
    return true;
}

void BuildVillageHere(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    // The result needs no test: the name is known, and a failure throws before the message.
    BuildTown(menu.world(), "village");
    menu.Message("村ができました。");
}

}  // namespace game
