#include "game/debug/towns.h"

#include "base/cell_util.h"
#include "base/errors.h"
#include "game/ai/character_factories.h"
#include "game/data/data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/debug/debug_form.h"
#include "game/debug/rows.h"
#include "game/economy/holdings.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/world.h"
#include "game/main/app_data.h"
#include "game/main/direction.h"
#include "game/map/chip_place_system.h"
#include "game/map/construction_system.h"
#include "game/map/land_place_system.h"
#include "game/map/map_system.h"
#include "game/town/land_system.h"
#include "game/town/town_system.h"
#include "game/view/camera_scroll_system.h"

namespace game {
namespace {

// A village of twenty between the river and the sea, as its streets run: each letter is the upper
// corner of something.
constexpr const char* kVillage[] = {
    "..........................",  //
    "....=G.W.+F.K...+.........",  //
    "....=....+......+c........",  //
    "....=b...:*::::*:.........",  //
    "....=....:::O.:::.........",  //
    "....=....:~:..:~:.........",  //
    "....=....:M.::M.:.....N.V.",  //
    "=====+++++..::..++++++....",  //
    "e...=h...+......+d...=l...",  //
    "....=....+%.H..%+....=....",  //
    "....=....+%....%+....=....",  //
    "....T....+......+....=....",  //
    ".=.o=%=P.+......+R=%T=.=I.",  //
    ".===+++++++++++++++++====.",  //
    "..p.=w...=.Y.%...j....m...",  //
    "....=....=................",  //
    "....=....=................",  //
    "....=....=^...............",  //
    "====T=====............====",  //
    "...==k....................",  //
    "a...=.....E...............",  //
    "....=.....................",  //
    "....=.....................",  //
    "..........................",  //
};
constexpr int kWidth = 26, kHeight = int(std::size(kVillage));
constexpr Location kCorner{130, 112};

// By id, as in content/tables/buildings.tsv and furniture.tsv
enum : int {
    kEntrance = 79,
    kHall = 90,
    kSignpost = 93,
    kDirtPath = 100,
    kCobbles = 102,
    kFlagstones = 105,
    kSmallPlot = 115,
    kPlot = 116,
    kLargePlot = 117,
    kWheat = 125,
    kHayStore = 142,
    kTimberStore = 143,
    kLarder = 144,
    kChestYard = 148,
    kGoodsYard = 149,
    kWatchtower = 160,
    kFeedingTable = 167,
    kMine = 168,
    kSpring = 173,
    kCopperBox = 210,
    kPasture = 213,
    kFountain = 260,
    kWell = 262,
    kBench = 263,
    kStreetLamp = 264,
    kFlowerBed = 265,
    kWindmill = 266,
    kLighthouse = 267,
    kHerringStall = 270,
    kBeehives = 272,
    kCampfire = 275,
    kLodgersBed = 306,
};
enum : int { kCottage = 0, kWeaponShop = 2, kGeneralStore = 4, kJoiner = 5, kInn = 7, kBakery = 8 };

// In this order: towers bring land with them, and whatever needs bare ground comes before the
// paths.
struct Building {
    char letter;
    int chip;
    int width = 1, height = 1;  // of a field or a store
};
constexpr Building kBuildings[] = {
    {'T', kWatchtower},   {'G', kHayStore, 2, 2},  {'W', kTimberStore, 2, 2},
    {'F', kLarder, 2, 2}, {'K', kGoodsYard, 3, 2}, {'Y', kChestYard, 2, 2},
    {'V', kMine},         {'P', kSpring},          {'C', kCopperBox},
    {'R', kSignpost},     {'w', kWheat, 4, 4},     {'p', kPasture, 2, 4},
    {'E', kFeedingTable}, {'O', kFountain},        {'M', kHerringStall},
    {'N', kWindmill},     {'I', kLighthouse},      {'o', kWell},
    {'~', kBench},        {'*', kStreetLamp},      {'%', kFlowerBed},
    {'&', kBeehives},     {'^', kCampfire},        {'=', kDirtPath},
    {'+', kCobbles},      {':', kFlagstones},
};
struct House {
    char letter;
    int house;
    std::vector<int> jobs;  // of the owner, then of those who live with him
    int plot = kSmallPlot;
};
const House kHouses[] = {
    {'b', kBakery, {7}},
    {'c', kWeaponShop, {9, 4}, kPlot},
    {'d', kInn, {40}},
    {'h', kGeneralStore, {5}},
    {'l', kJoiner, {3}},
    {'a', kCottage, {2, 38}},
    {'e', kCottage, {13, 43}},
    {'m', kCottage, {12, 44}},
    {'j', kCottage, {42, 42, 46}, kPlot},
    {'k', kCottage, {1, 3, 45, 47}, kLargePlot},
};
struct Post {
    int chip, job;
};
constexpr Post kPosts[] = {{kWatchtower, 13}, {kWatchtower, 43}, {kMine, 42}, {kMine, 42}};

// Does what touches do, one after the other. What the rules refuse is a mistake in the plan.
class Builder {
  public:
    explicit Builder(World& world) : world_(world), towns_(world.system<TownSystem>()) {}

    void BuildVillage() {
        constexpr int kRank = 14;  // room for twenty and one
        Location hall = PlaceOf('H');
        Put({.xi = hall.x, .yi = hall.y, .chip = &Data::mapChipData.Get(kHall)});
        Pass(1);
        Entity& town = *towns_.currentTown();
        Param::SetValue(&town, Param::Rank, kRank, true);
        towns_.OnTerritoryChanged();
        for (const Building& building : kBuildings) {
            Place(building);
            if (building.chip == kWatchtower) Finish();
        }
        Finish();
        for (const House& house : kHouses) Settle(house, town);
        for (const Post& post : kPosts) Appoint(post, town);
        for (int type = Param::Grass; type <= Param::MagicStone; type++)
            AppData::AddPoint(type, 60, &town);
        Location square = PlaceOf('O');
        if (AppData::Get().frmGame_)
            world_.system<CameraScrollSystem>().StartScrollCamera(square.x, square.y, {}, 0, 1);
    }

  private:
    Location PlaceOf(char letter) const {
        for (int y = 0; y < kHeight; y++)
            for (int x = 0; x < kWidth; x++)
                if (kVillage[y][x] == letter) return {kCorner.x + x, kCorner.y + y};
        throw MorvoException("the plan lacks a letter");
    }

    void Put(const ChipPlaceSystem::Placing& placing) {
        auto why =
            ChipPlaceSystem::WhyNot(world_, placing.xi, placing.yi, placing.dir, placing.chip);
        if (why != Refusal::None || !ChipPlaceSystem::PlaceChip(world_, placing))
            throw MorvoException(fmt::format("the village has no room for '{}' at {}, {}: {}",
                                             placing.chip->name, placing.xi - kCorner.x,
                                             placing.yi - kCorner.y, int(why)));
    }
    void Pass(int updates) {
        for (int i = 0; i < updates; i++) {
            world_.Update(0);
            world_.LateUpdate();
        }
    }
    // Sites that are done may begin others.
    void Finish() {
        for (int i = 0; i < 3; i++) {
            world_.system<ConstructionSystem>().CompleteAll();
            Pass(21);
        }
    }

    void Place(const Building& building) {
        for (int y = 0; y < kHeight; y++)
            for (int x = 0; x < kWidth; x++) {
                if (kVillage[y][x] != building.letter) continue;
                Location at{kCorner.x + x, kCorner.y + y};
                ChipPlaceSystem::Placing placing{
                    .xi = at.x, .yi = at.y, .chip = &Data::mapChipData.Get(building.chip)};
                if (building.width > 1)
                    placing.range = CellUtil::GetRange(at.x, at.y, building.width, building.height,
                                                       Direction::DOWN);
                Put(placing);
            }
    }

    Entity& Invite(int job, Location at, Entity& town) {
        Entity& e =
            *world_.CreateHuman({.job = job, .at = at, .gender = people_++ % 2, .town = &town});
        return e.AddResident({.town = &town});
    }

    void Settle(const House& house, Entity& town) {
        Location at = PlaceOf(house.letter);
        Entity& land = world_.system<LandPlaceSystem>().Place(Data::mapChipData.Get(house.plot),
                                                              at.x, at.y, false);
        const LandComponent& plot = land.land();
        LandSystem::SetHouseId(&land, house.house);
        Location street{at.x + 1, at.y + plot.height};
        LandPlaceSystem::AttachOwner(world_, &land, &Invite(house.jobs[0], street, town));
        LandPlaceSystem::StartLandConstruction(world_, land);
        Finish();
        Put({.xi = at.x + 1,
             .yi = at.y + plot.height - 1,
             .dir = Direction::DOWN,
             .chip = &Data::mapChipData.Get(kEntrance),
             .constructStart = true});
        Finish();
        for (size_t i = 1; i < house.jobs.size(); i++)
            GiveBed(land, Invite(house.jobs[i], street, town));
    }
    void GiveBed(Entity& land, Entity& lodger) {
        const LandComponent& plot = land.land();
        const MapChipData& bed = Data::mapChipData.Get(kLodgersBed);
        for (int y = plot.yi + 1; y < plot.yi + plot.height - 1; y++)
            for (int x = plot.xi + 1; x < plot.xi + plot.width - 1; x++) {
                if (!ChipPlaceSystem::CheckPlace(world_, x, y, Direction::DOWN, &bed)) continue;
                Put({.xi = x, .yi = y, .dir = Direction::DOWN, .chip = &bed});
                MapSystem::GetMapChip(world_, x, y, true)->facility().AssignStaff(&lodger);
                return LandPlaceSystem::AddLodger(&land, &lodger);
            }
        LandPlaceSystem::AddLodger(&land, &lodger);
    }

    void Appoint(const Post& post, Entity& town) {
        for (Entity& building : world_.GetSubSet(ComponentType::Facility)) {
            if (building.facility().dataId != post.chip || !building.facility().HasEmptyStaffSlot())
                continue;
            for (Entity* resident : TownSystem::GetResidents(world_, &town))
                if (resident->human().jobId == post.job && resident->human().staffId == -1)
                    return TownSystem::AttachStaff(building, resident,
                                                   building.facility().GetEmptyStaffIndex());
        }
    }

    World& world_;
    TownSystem& towns_;
    int people_ = 0;
};

}  // namespace

bool BuildTown(World& world, std::string_view name) {
    if (name != "village") return false;
    Builder(world).BuildVillage();
    return true;
}

void BuildVillageHere(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    BuildTown(menu.world(), "village");
    menu.Message("村ができました。");
}

}  // namespace game
