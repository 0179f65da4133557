/*
 * Links the current town with the port nearest to its hall and offers tools to watch the result.
 * OpenHarbour does the main work: it opens and completes the area of the port, hands the port to
 * the town and has PaveWay build the road. OpenHarbourHere adds food on the shelves and moves the
 * camera there. CallShipNow needs a port that is no longer independent, which is what OpenHarbour
 * provides.
 */
#include "base/list_util.h"
#include "game/ai/shop.h"
#include "game/data/data.h"
#include "game/data/data_types.h"
#include "game/data/house_data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/debug/debug_form.h"
#include "game/debug/rows.h"
#include "game/debug/towns.h"
#include "game/ecs/cell_system.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/area_system.h"
#include "game/map/chip_place_system.h"
#include "game/map/map_system.h"
#include "game/map/path_finding_system.h"
#include "game/town/land_system.h"
#include "game/town/town_system.h"
#include "game/town/visitor_system.h"
#include "game/view/camera_scroll_system.h"
#include "game/view/toast.h"

// Prepares what a young town needs for its first guests: a beaten boss, a port and a road.
namespace game {
namespace {

// Places the first chip of a category, but only on terrain or its boundary. This test has to come
// first, because the placing itself is forced. The result tells PaveWay whether a signpost found
// room.
bool Put(World& world, int category, Location at) {
    const Entity* ground = MapSystem::GetMapChip(world, at.x, at.y, true);
    if (!ground || !IsAny(ground->mapChip().GetData().type, int(MapChipData::TYPE_TERRAIN),
                          int(MapChipData::TYPE_TERRAIN_BOUNDARY)))
        return false;
    return ChipPlaceSystem::PlaceChip(world, {.xi = at.x,
                                              .yi = at.y,
                                              .chip = MapChipData::FirstDataCategoryOf(category),
                                              .force = true,
                                              .skipConstruction = true});
}

// Puts cooked food on the tables.
void LayTables(World& world) {
    const ItemData* dish = nullptr;
    // The first cooked item that can also be crafted wins; later matches are ignored.
    for (const ItemData& item : Data::itemData)
        if (!dish && item.Check(ItemData::FLAG_COOKED_GOODS) && item.IsCraftable()) dish = &item;
    if (!dish) return;
    for (const Entity& land : world.GetSubSet(ComponentType::Land)) {
        const HouseData& house = land.land().houseData();
        if (house.craftCategory != HouseData::CRAFT_CATEGORY_ITEM ||
            house.craftType != HouseData::CRAFT_TYPE_FOOD)
            continue;
        // Only shelves without goods get a dish, five pieces each, so a second run does not pile
        // up food. The product becomes a child of its shelf.
        for (Entity* shelf : LandSystem::GetMapChips(land, {MapChipData::CATEGORY_STORE_SHELF}))
            if (!Ai::GoodsOn(*shelf))
                CellSystem::AddChild(
                    shelf, &world.CreateProduct(At(*shelf), DataTypes::Item, dish->id, 5));
    }
}

}  // namespace

// Builds a road with signposts that are near enough to each other.
void PaveWay(World& world, Location from, Location to) {
    constexpr int kBetweenSigns = 8;
    // Starting at the full distance gives the first cell a signpost at once. After a sign the
    // counter is 0, so the next seven cells are skipped and the eighth tries again.
    int since = kBetweenSigns;
    // The loop walks a list of its own, so placing chips cannot change the path under it.
    for (Location at : List<Location>(world.system<PathFindingSystem>().FindPath(from, to))) {
        Put(world, MapChipData::CATEGORY_ROAD, at);
        if (++since < kBetweenSigns) continue;
        // Tries up to three neighbours and stops at the first success, which sets the counter to
        // 0. If none has room, the counter stays high and the next cell of the path tries again.
        for (Location beside : {Location{at.x + 1, at.y}, {at.x, at.y + 1}, {at.x - 1, at.y}})
            if (since > 0 && Put(world, MapChipData::CATEGORY_SIGNBOARD, beside)) since = 0;
    }
}

// Returns the connected port, or null if there is no living town or no port. The search has no
// real limit of distance, so even a far port is taken.
Entity* OpenHarbour(World& world) {
    Entity* town = world.system<TownSystem>().currentTown();
    if (!IsAlive(town)) return nullptr;
    Location hall = At(*town->town().townhall);
    Entity* port = Nearest(world.system<VisitorSystem>().ports(), hall, INT_MAX);
    if (!port) return nullptr;
    Location gate = At(*port);
    auto& areas = world.system<AreaSystem>();
    areas.OpenArea(gate.x, gate.y);
    areas.CompleteArea(areas.AreaIndexOfContains(gate.x, gate.y), nullptr, false);
    // The owner is set before the event goes out, so its receivers already see the new town.
    port->facility().belongTown = town;
    world.Send(EventType::BelongToTown, {port, town});
    // The road begins two cells beside the port: a gate at 30, 12 gives the start 28, 12.
    PaveWay(world, {gate.x - 2, gate.y}, hall);
    return port;
}

void OpenHarbourHere(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    const Entity* port = OpenHarbour(menu.world());
    if (!port) return menu.Message("ﾀｳﾝﾎｰﾙなし");
    LayTables(menu.world());
    menu.Sys<CameraScrollSystem>().StartScrollCamera(At(*port).x, At(*port).y, {}, 0, 1);
    menu.Message("港が街につながりました。");
}

void ShowGuest(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    const Entity* guest = nullptr;
    // The first visitor is only a fallback. Each later one that remembers a land to visit replaces
    // the choice, so of A, B and C with only B on a visit, B is shown.
    for (const Entity& e : menu.world().GetSubSet(ComponentType::Visitor))
        if (!guest || Recall(e, BKL::VISITING_LAND_ENTITY_ID)) guest = &e;
    if (!guest) return Toast::Add("観光客がいません。");
    menu.Sys<CameraScrollSystem>().StartScrollCamera(At(*guest).x, At(*guest).y, {}, 0, 1);
}

void CallShipNow(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    auto& visitors = menu.Sys<VisitorSystem>();
    // One ship is enough: the first port that belongs to a town gets it, and the others are not
    // asked.
    for (const Entity* port : visitors.ports())
        if (!port->facility().isIndependence()) {
            visitors.CallShip(*port);
            return Toast::Add("船が来ます。");
        }
    Toast::Add("街につながった港がありません。");
}

}  // namespace game
