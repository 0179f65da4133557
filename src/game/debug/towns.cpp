#include "game/debug/towns.h"

#include <span>
#include <string_view>

#include "base/cell_util.h"
#include "base/errors.h"
#include "game/ai/ai_system.h"
#include "game/ai/character_factories.h"
#include "game/data/data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/debug/debug_form.h"
#include "game/debug/rows.h"
#include "game/economy/holdings.h"
#include "game/ecs/components/equip_component.h"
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

// Towns as their streets run: each letter is the upper corner of something.
using Plan = std::span<const std::string_view>;

// A village of twenty
constexpr std::string_view kVillage[] = {
    "G..W..F..K..y..S..A...t.",  //
    "........................",  //
    "========================",  //
    "b....h........=c........",  //
    "...........P..=.....d...",  //
    "..............=.........",  //
    "..............=.........",  //
    "..........C.R.=.........",  //
    "========================",  //
    "e...Tf...t....=g...Ta...",  //
    "....=....=.H..=....=....",  //
    "....=....=....=....=....",  //
    "....=....=....=....=....",  //
    "w....v...======v...w....",  //
    "........................",  //
};
// A cook, who bakes, and a family that likes pies
constexpr std::string_view kBakehouse[] = {
    "b....=.....F.W.",  //
    ".....=..H......",  //
    ".....=.........",  //
    ".....=.........",  //
    ".....=f........",  //
    "t.C..=.........",  //
    "======.........",  //
    ".....=.........",  //
    "===============",  //
};

// By id, as in content/tables/buildings.tsv and furniture.tsv
enum : int {
    kEntrance = 79,
    kHall = 90,
    kSignboard = 93,
    kPath = 100,
    kSmallPlot = 115,
    kPlot = 116,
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
    {'C', kCopperBox},       {'w', kWheat, 4, 2},
    {'v', kCabbages, 3, 2},
};
struct House {
    char letter;
    int house;
    int job, lodger = -1;
    int plot = kSmallPlot;
};
constexpr House kHouses[] = {
    {'a', kCottage, 3, 1},
    {'b', kBakery, 7, -1, kPlot},
    {'c', kWeaponShop, 9, -1, kPlot},
    {'d', kInn, 5},
    {'e', kCottage, 2, 38},
    {'f', kCottage, 13, 43},
    {'g', kCottage, 4, 1},
    {'h', kGeneralStore, 5, -1, kPlot},
};

void Pass(World& world, int updates) {
    for (int i = 0; i < updates; i++) {
        world.Update(0);
        world.LateUpdate();
    }
}
// Sites that are done may begin others.
void Finish(World& world) {
    for (int i = 0; i < 3; i++) {
        world.system<ConstructionSystem>().CompleteAll();
        Pass(world, 21);
    }
}

class Builder {
  public:
    Builder(World& world, Plan plan)
        : world_(world), towns_(world.system<TownSystem>()), plan_(plan) {}

    void Build(char lookAt) {
        if (!FindRoom()) throw MorvoException("there is no room for a town");
        ForEach('H', [&](Location at) { Put({.xi = at.x, .yi = at.y, .chip = &Hall()}); });
        Pass(world_, 1);
        Entity& town = *towns_.currentTown();
        Param::SetValue(&town, Param::Rank, 12, true);
        towns_.OnTerritoryChanged();
        for (const Building& building : kBuildings) Place(building);
        Finish(world_);
        for (int type = Param::Grass; type <= Param::MagicStone; type++)
            AppData::AddPoint(type, 60, &town);
        for (const House& house : kHouses)
            ForEach(house.letter, [&](Location at) { Settle(house, at, town); });
        if (!AppData::Get().frmGame_) return;  // a test without a screen
        ForEach(lookAt, [&](Location at) {
            world_.system<CameraScrollSystem>().StartScrollCamera(at.x + 1, at.y + 1, {}, 0, 1);
        });
    }

  private:
    static const MapChipData& Hall() { return Data::mapChipData.Get(kHall); }

    // Dry, far from the sea, and where a hall may stand.
    bool FindRoom() {
        const MapComponent& map = world_.map();
        int width = int(plan_[0].size()), height = int(plan_.size());
        for (int y = 112; y + height < 158; y++)
            for (int x = 112; x + width < 158; x++) {
                bool fits = true;
                for (int i = 0; fits && i < width * height; i++) {
                    const Entity* chip = map.mapChips[y + i / width][x + i % width];
                    fits = IsAlive(chip) &&
                           chip->mapChip().GetData().category != MapChipData::CATEGORY_WATER;
                }
                corner_ = {x, y};
                if (!fits) continue;
                ForEach('H', [&](Location at) {
                    fits = ChipPlaceSystem::CheckPlace(world_, at.x, at.y, 0, &Hall());
                });
                if (fits) return true;
            }
        return false;
    }

    void ForEach(char letter, auto&& visit) const {
        for (int y = 0; y < int(plan_.size()); y++)
            for (int x = 0; x < int(plan_[y].size()); x++)
                if (plan_[y][x] == letter) visit(Location{corner_.x + x, corner_.y + y});
    }

    bool Put(const ChipPlaceSystem::Placing& placing) {
        return ChipPlaceSystem::PlaceChip(world_, placing);
    }

    void Place(const Building& building) {
        ForEach(building.letter, [&](Location at) {
            Put({.xi = at.x,
                 .yi = at.y,
                 .chip = &Data::mapChipData.Get(building.chip),
                 .range = CellUtil::GetRange(at.x, at.y, building.width, building.height,
                                             Direction::DOWN),
                 .constructEnd = true});
        });
    }

    Entity& Invite(int job, Location at, Entity& town) {
        Entity& e =
            *world_.CreateHuman({.job = job, .at = at, .gender = people_++ % 2, .town = &town});
        const JobData& trade = Data::jobData.Get(job);
        e.equip().SetEquipData(EquipComponent::SLOT_WEAPON, trade.weapon, false);
        e.equip().SetEquipData(EquipComponent::SLOT_SHIELD, trade.shield, false);
        AISystem::ShowWornEquipment(e);
        return e.AddResident({.town = &town});
    }

    void Settle(const House& house, Location at, Entity& town) {
        Location street{at.x + 1, at.y + Data::mapChipData.Get(house.plot).sizeHeight};
        Entity& land = BuildHouse(world_, {.at = at,
                                           .plot = house.plot,
                                           .house = house.house,
                                           .owner = Invite(house.job, street, town)});
        if (house.lodger != -1 && !land.land().isFull())
            LandPlaceSystem::AddLodger(&land, &Invite(house.lodger, street, town));
    }

    World& world_;
    TownSystem& towns_;
    Plan plan_;
    Location corner_;
    int people_ = 0;
};

}  // namespace

Entity& BuildHouse(World& world, const NewHouse& house) {
    const MapChipData& plot = Data::mapChipData.Get(house.plot);
    auto [x, y] = house.at;
    for (auto [xi, yi] : CellUtil::GetRange(x, y, plot.sizeWidth, plot.sizeHeight, Direction::DOWN))
        if (!world.system<TownSystem>().SearchTown(xi, yi))
            throw MorvoException(fmt::format("the town does not reach to {}, {}", xi, yi));
    Entity& land = world.system<LandPlaceSystem>().Place(plot, x, y, false);
    LandSystem::SetHouseId(&land, house.house);
    LandPlaceSystem::AttachOwner(world, &land, &house.owner);
    LandPlaceSystem::StartLandConstruction(world, land);
    Finish(world);
    ChipPlaceSystem::PlaceChip(world, {.xi = x + (plot.sizeWidth - 1) / 2,
                                       .yi = y + plot.sizeHeight - 1,
                                       .dir = Direction::DOWN,
                                       .chip = &Data::mapChipData.Get(kEntrance),
                                       .constructStart = true});
    Finish(world);
    return land;
}

bool BuildTown(World& world, std::string_view name) {
    if (name == "village")
        Builder(world, kVillage).Build('H');
    else if (name == "bakehouse")
        Builder(world, kBakehouse).Build('b');
    else
        return false;
    return true;
}

void BuildVillageHere(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    BuildTown(menu.world(), "village");
    menu.Message("村ができました。");
}

}  // namespace game
