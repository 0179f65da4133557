#include "base/list_util.h"
#include "game/ai/senses.h"
#include "game/data/map_chip_data.h"
#include "game/debug/debug_form.h"
#include "game/debug/rows.h"
#include "game/debug/towns.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"
#include "game/map/area_system.h"
#include "game/map/chip_place_system.h"
#include "game/map/map_system.h"
#include "game/map/path_finding_system.h"
#include "game/town/town_system.h"
#include "game/town/visitor_system.h"
#include "game/view/camera_scroll_system.h"
#include "game/view/toast.h"

// What stands between a young town and its first guests: a boss, a gate and a way.
namespace game {
namespace {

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

// A road, and signposts that can be seen from each other.
void PaveWay(World& world, Location from, Location to) {
    constexpr int kBetweenSigns = 8;
    int since = kBetweenSigns;
    for (Location at : List<Location>(world.system<PathFindingSystem>().FindPath(from, to))) {
        Put(world, MapChipData::CATEGORY_ROAD, at);
        if (++since < kBetweenSigns) continue;
        for (Location beside : {Location{at.x + 1, at.y}, {at.x, at.y + 1}, {at.x - 1, at.y}})
            if (since > 0 && Put(world, MapChipData::CATEGORY_SIGNBOARD, beside)) since = 0;
    }
}

}  // namespace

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
    port->facility().belongTown = town;
    world.Send(EventType::BelongToTown, {port, town});
    PaveWay(world, {gate.x - 2, gate.y}, hall);
    return port;
}

void OpenHarbourHere(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    const Entity* port = OpenHarbour(menu.world());
    if (!port) return menu.Message("ﾀｳﾝﾎｰﾙなし");
    menu.Sys<CameraScrollSystem>().StartScrollCamera(At(*port).x, At(*port).y, {}, 0, 1);
    menu.Message("港が街につながりました。");
}

void CallShipNow(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    auto& visitors = menu.Sys<VisitorSystem>();
    for (const Entity* port : visitors.ports())
        if (!port->facility().isIndependence()) {
            visitors.CallShip(*port);
            return Toast::Add("船が来ます。");
        }
    Toast::Add("街につながった港がありません。");
}

}  // namespace game
