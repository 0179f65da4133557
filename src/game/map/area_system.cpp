#include "game/map/area_system.h"

#include <algorithm>
#include <cmath>

#include "base/deref.h"
#include "game/data/area_data.h"
#include "game/data/data.h"
#include "game/data/data_cache.h"
#include "game/data/facility_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/ecs/components/area_component.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/color_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/projectile_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/world.h"
#include "game/view/effect_factories.h"

namespace game {

int AreaSystem::areaRowsNum() const { return int(world_.map().areas.size()); }

int AreaSystem::areaColsNum() const {
    const auto& areas = world_.map().areas;
    return areas.empty() ? 0 : int(areas[0].size());
}

Index AreaSystem::AreaIndexOfContains(int xi, int yi) const {
    const MapComponent& map = world_.map();
    if (xi < 0 || yi < 0) return {-1, -1};
    return {xi / map.areaWidth, yi / map.areaHeight};
}

Location AreaSystem::AreaIndexToLocation(Index index) const {
    const MapComponent& map = world_.map();
    return {index.x * map.areaWidth, index.y * map.areaHeight};
}

bool AreaSystem::IsOutOfAreaRange(Index index) const {
    return index.x < 0 || index.y < 0 || index.x >= areaColsNum() || index.y >= areaRowsNum();
}

Entity* AreaSystem::GetArea(Index index) const {
    return IsOutOfAreaRange(index) ? nullptr : world_.map().areas[index.y][index.x];
}

Entity* AreaSystem::GetArea(const AreaData& data) const {
    for (const Entities& row : world_.map().areas)
        for (Entity* area : row)
            if (IsAlive(area) && area->area().dataId == data.id) return area;
    return nullptr;
}

std::optional<Index> AreaSystem::GetAreaIndex(const Entity* area) const {
    if (!IsAlive(area)) return {};
    for (int y = 0; y < areaRowsNum(); y++)
        for (int x = 0; x < areaColsNum(); x++)
            if (GetArea(Index{x, y}) == area) return Index{x, y};
    return {};
}

int AreaSystem::GetAreaState(const Entity* area) {
    return IsAlive(area) ? area->area().state : int(AreaData::STATE_CLOSED);
}

void AreaSystem::SetAreaState(int state, Entity* area) {
    if (IsAlive(area)) area->area().state = state;
}

int AreaSystem::CountAreaStateOf(int state) const {
    int count = 0;
    for (const Entities& row : world_.map().areas)
        count +=
            int(std::ranges::count(row, state, [](Entity* area) { return GetAreaState(area); }));
    return count;
}

int AreaSystem::CountExploredArea() const {
    int fromTheStart = 0;
    for (const AreaData& data : Data::areaData)
        fromTheStart += data.initState == AreaData::STATE_EXPLORED;
    return std::max(CountAreaStateOf(AreaData::STATE_EXPLORED) - fromTheStart, 0);
}

int AreaSystem::CalcPeaceRate() const {
    return areasNum() ? CountAreaStateOf(AreaData::STATE_EXPLORED) * 10000 / areasNum() : 0;
}

int AreaSystem::GetPeaceRaiseRatePerArea() const { return areasNum() ? 10000 / areasNum() : 0; }

void AreaSystem::AddParameterToHideSmoke(Entity& hideSmoke) const {
    if (hideSmoke.hasParameter()) return;
    const MapChipData& smoke = Deref(DataCache::hideData());
    hideSmoke.AddParameter({.paramSet = std::make_shared<ParamSet>(CreateParamSet(smoke, 0))});
    const Entity* area = GetArea(hideSmoke.cell().xi, hideSmoke.cell().yi);
    int areaLevel = IsAlive(area) ? area->area().GetData().level : 1;
    int level = std::clamp(1 + (areaLevel - 1) * 99 / 499, 1, 100);
    if (Parameter* hp = hideSmoke.parameter().Get(Param::HP)) {
        int max = smoke.facilityData().GetMaxHp(level, 0);
        hp->Set(max, max, true);
    }
}

bool AreaSystem::CompleteArea(Index, Entity*, bool) { return false; }

void AreaSystem::LaunchTownExpStar(World& world, Location cell, int exp, Entity& resident) {
    constexpr int kStar = 39, kFrames = 40, kGlow = 3255;
    const Entity* town = resident.resident().town;
    if (!IsAlive(town) || !IsAlive(town->town().townhall)) return;
    const PositionComponent& hall = town->town().townhall->position();
    Vector3 start = Spot(cell), end{hall.x, hall.y, hall.z};
    float way = std::hypot(end.x - start.x, end.y - start.y, end.z - start.z);
    world
        .CreateEffect({.at = start,
                       .value1 = exp,
                       .seb = kStar,
                       .depth = true,
                       .anim = true,
                       .maxFrame = kFrames + 2})
        .AddProjectile({.start = start,
                        .end = end,
                        .speed = int(way / kFrames),
                        .maxHeight = int(way / 2),
                        .maxFrame = kFrames,
                        .parent = &resident})
        .AddColor({255, 255, 255, kGlow});
}

}  // namespace game
