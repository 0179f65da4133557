#include "game/debug/towns.h"

#include <optional>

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
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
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

// A village of twenty, as its streets run: each letter is the upper corner of something.
constexpr const char* kVillage[] = {
    "G..W..F..K..y..S..A.B.t.",  //
    "........................",  //
    "========================",  //
    "a...tb...=....=c...td...",  //
    "....=....=.P..=....=....",  //
    "....=....=....=....=....",  //
    "....T....=..R.=....T....",  //
    "========================",  //
    "e...tf...=....=g...th...",  //
    "....=....=.H..=....=....",  //
    "....=....=....=....=....",  //
    "....=....=....=....=....",  //
    "========================",  //
    "w....v...t....Tw....v...",  //
    "........................",  //
};
constexpr int kWidth = 24, kHeight = int(std::size(kVillage));

// By id, as in content/tables/buildings.tsv and furniture.tsv
enum : int {
    kEntrance = 79,
    kHall = 90,
    kSignboard = 93,
    kPath = 100,
    kSmallPlot = 115,
    kWheat = 125,
    kCabbages = 126,
    kHayStore = 142,
    kTimberStore = 143,
    kLarder = 144,
    kChestYard = 148,
    kGoodsYard = 149,
    kWatchtower = 160,
    kStable = 161,
    kCartPark = 162,
    kSpring = 173,
    kTorch = 209,
    kCopperBox = 210,
};
enum : int { kCottage = 0, kWeaponShop = 2, kGeneralStore = 4, kInn = 7, kBakery = 8 };

struct Building {
    char letter;
    int chip;
    int width = 1, height = 1;  // of a field or a store
};
constexpr Building kBuildings[] = {
    {'T', kWatchtower},      {'=', kPath},
    {'G', kHayStore, 2, 2},  {'W', kTimberStore, 2, 2},
    {'F', kLarder, 2, 2},    {'K', kGoodsYard, 3, 2},
    {'y', kChestYard, 2, 2}, {'S', kStable},
    {'A', kCartPark},        {'P', kSpring},
    {'R', kSignboard},       {'t', kTorch},
    {'B', kCopperBox},       {'w', kWheat, 4, 2},
    {'v', kCabbages, 3, 2},
};
struct House {
    char letter;
    int house;
    int job, lodger = -1;
};
constexpr House kHouses[] = {
    {'a', kCottage, 3, 1},  {'b', kBakery, 7},       {'c', kWeaponShop, 9}, {'d', kInn, 5},
    {'e', kCottage, 2, 38}, {'f', kCottage, 13, 43}, {'g', kCottage, 4, 1}, {'h', kGeneralStore, 5},
};

class Builder {
  public:
    explicit Builder(World& world) : world_(world), towns_(world.system<TownSystem>()) {}

    void BuildVillage() {
        std::optional<Location> corner = FindRoom();
        if (!corner) throw MorvoException("there is no room for a village");
        corner_ = *corner;
        auto [x, y] = PlaceOf('H');
        if (!Put({.xi = x, .yi = y, .chip = &Data::mapChipData.Get(kHall)}))
            throw MorvoException("the village has no hall");
        Pass(1);
        Entity& town = *towns_.currentTown();
        Param::SetValue(&town, Param::Rank, 12, true);
        towns_.OnTerritoryChanged();
        for (const Building& building : kBuildings) Place(building);
        Finish();
        for (const House& house : kHouses) Settle(house, town);
        if (AppData::Get().frmGame_)
            world_.system<CameraScrollSystem>().StartScrollCamera(x, y, {}, 0, 1);
        for (int type = Param::Grass; type <= Param::MagicStone; type++)
            AppData::AddPoint(type, 60, &town);
    }

  private:
    // Dry, and far from the sea.
    std::optional<Location> FindRoom() const {
        const MapComponent& map = world_.map();
        for (int y = 112; y + kHeight < 158; y++)
            for (int x = 112; x + kWidth < 158; x++) {
                bool dry = true;
                for (int i = 0; dry && i < kWidth * kHeight; i++) {
                    const Entity* chip = map.mapChips[y + i / kWidth][x + i % kWidth];
                    dry = IsAlive(chip) &&
                          chip->mapChip().GetData().category != MapChipData::CATEGORY_WATER;
                }
                if (dry) return Location{x, y};
            }
        return std::nullopt;
    }

    Location PlaceOf(char letter) const {
        for (int y = 0; y < kHeight; y++)
            for (int x = 0; x < kWidth; x++)
                if (kVillage[y][x] == letter) return {corner_.x + x, corner_.y + y};
        throw MorvoException("the plan lacks a letter");
    }

    bool Put(const ChipPlaceSystem::Placing& placing) {
        return ChipPlaceSystem::PlaceChip(world_, placing);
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
                Location at{corner_.x + x, corner_.y + y};
                Put({.xi = at.x,
                     .yi = at.y,
                     .chip = &Data::mapChipData.Get(building.chip),
                     .range = CellUtil::GetRange(at.x, at.y, building.width, building.height,
                                                 Direction::DOWN),
                     .constructEnd = true});
            }
    }

    Entity& Invite(int job, Location at, Entity& town) {
        Entity& e =
            *world_.CreateHuman({.job = job, .at = at, .gender = people_++ % 2, .town = &town});
        return e.AddResident({.town = &town});
    }

    void Settle(const House& house, Entity& town) {
        Location at = PlaceOf(house.letter);
        Entity& land = world_.system<LandPlaceSystem>().Place(Data::mapChipData.Get(kSmallPlot),
                                                              at.x, at.y, false);
        LandSystem::SetHouseId(&land, house.house);
        Location street{at.x + 1, at.y + 4};
        LandPlaceSystem::AttachOwner(world_, &land, &Invite(house.job, street, town));
        LandPlaceSystem::StartLandConstruction(world_, land);
        Finish();
        Put({.xi = at.x + 1,
             .yi = at.y + 3,
             .dir = Direction::DOWN,
             .chip = &Data::mapChipData.Get(kEntrance),
             .constructStart = true});
        Finish();
        if (house.lodger != -1 && !land.land().isFull())
            LandPlaceSystem::AddLodger(&land, &Invite(house.lodger, street, town));
    }

    World& world_;
    TownSystem& towns_;
    Location corner_;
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
