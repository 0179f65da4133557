/*
 * Builds the entities that stand on the map, and the map, camera and areas themselves, by chaining
 * components onto a new entity. For anything on a cell, Place gives position, cell and image
 * first, and the factory then adds sprite, depth and whatever its kind needs. Plain chips and
 * buildings pass through AddExtras, which reads the data record to decide on parameters, mining
 * and a facility. The extra depth orders things that share a cell: a larger value lies further in
 * front.
 */
#include "game/map/chip_factories.h"

#include "game/common/clock.h"
#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/parameter.h"
#include "game/ecs/components/animation_component.h"
#include "game/ecs/components/area_component.h"
#include "game/ecs/components/camera_component.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/depth_component.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/garbage_component.h"
#include "game/ecs/components/image_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/mining_component.h"
#include "game/ecs/components/modify_animation_component.h"
#include "game/ecs/components/ostrel_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/world.h"

namespace game {
namespace {

// Spot supplies x and z from the cell, while the height comes from the caller. The cell is stored
// beside the position, so both must be changed together if the entity moves.
Entity& Place(Entity& entity, const NewChip& chip) {
    Spot at(chip.at);
    return entity.AddPosition({.x = at.x, .y = chip.y, .z = at.z})
        .AddCell({.xi = chip.at.x, .yi = chip.at.y})
        .AddImage({.texIds = {chip.img}, .resIds = {-1}});
}

// Each call makes a new set, so two entities built here do not begin with a common one.
Ref<ParamSet> Share(ParamSet params) { return std::make_shared<ParamSet>(std::move(params)); }

// The staff list has its full length from the start, one slot for each unit of capacity.
FacilityComponent NewFacility(const FacilityData& data) {
    return {.dataId = data.id, .staffs = Entities(size_t(data.capacity))};
}

// Components that the record of a chip or building requires.
void AddExtras(Entity& entity, const MapChipData& data, int limitLevel) {
    if (data.Check(MapChipData::FLAG_PARAMETER))
        entity.AddParameter({.paramSet = Share(CreateParamSet(data, limitLevel))});
    if (data.Check(MapChipData::FLAG_MINING))
        entity.AddMining({.lastUpdateTimeMillis = AppData::GetTimeMillis()});
    // A facility is added last, and just for records that relate to one. Code that needs it must
    // ask hasFacility() first, as CreateBuilding does.
    if (data.relatedDataType != MapChipData::RELATED_DATA_FACILITY) return;
    const FacilityData& facility = data.facilityData();
    // The null record is recognised by its address, not by its contents.
    if (&facility != &FacilityData::nullData() &&
        !facility.Check(FacilityData::FLAG_NO_FACILITY_COMPONENT))
        entity.Addfacility(NewFacility(facility));
}

}  // namespace

void PopUp(Entity& chip, int frame, int length) {
    // An effect that is still running is dropped first, so a second call starts the growth again
    // from scale 0.
    chip.RemoveModifyAnimation();
    chip.AddModifyAnimation({.scaleY = 0, .frame = frame, .maxFrame = length});
}

Entity& World::CreateCamera() {
    Entity& camera = CreateEntity();
    camera.AddPosition({}).AddCamera({}).On(Entity::FLAG_NOT_SERIALIZE);
    return camera;
}

// The cell states lie in one flat list, the chips in one list per row. A map 3 wide and 2 high
// gets 6 states and 2 rows of 3 slots, so a chip is found by row first, then by column. Both
// depend on width and height, which must be set in `measures` beforehand.
Entity& World::CreateMap(const MapComponent& measures) {
    MapComponent map = measures;
    map.modifyStates.resize(size_t(map.width) * size_t(map.height));
    map.mapChips.assign(size_t(map.height), Entities(size_t(map.width)));
    return CreateEntity().AddMap(std::move(map));
}

Entity& World::CreateOstrel() {
    return CreateEntity().AddOstrel({}).AddParameter({.paramSet = Share(CreateOstrelParamSet())});
}

Entity& World::CreateArea(int dataId, int state, int64_t powId) {
    return CreateEntity().AddArea({.dataId = dataId, .state = state, .powId = powId});
}

Entity& World::CreateMapChip(const NewChip& chip) {
    Entity& e =
        Place(CreateEntity(EntityType::MapChip), chip)
            .AddSeb({.res = chip.res, .id = chip.seb, .frame = chip.frame, .layers = {chip.layer}})
            .AddDepth({.extra = chip.extraDepth})
            .AddMapChip({.dataId = chip.dataId});
    // All water shares one animation. Other chips have no animation of their own and do not move.
    if (chip.animation && (chip.seb == 1 || chip.seb == 2)) e.AddSyncAnimation();
    AddExtras(e, Data::mapChipData.Get(chip.dataId), chip.limitLevel);
    return e;
}

// The direction also picks the sprite layer, so the two must stay equal when furniture is turned.
// A facility is added whatever the flags of the record say, unlike in AddExtras.
Entity& World::CreateFurniture(const NewChip& chip) {
    const MapChipData& data = Data::mapChipData.Get(chip.dataId);
    Entity& furniture = Place(CreateEntity(), chip)
                            .AddSeb({.res = chip.res, .id = chip.seb, .layers = {chip.dir}})
                            .AddDepth({.extra = kFurnitureDepth})
                            .AddMapChip({.dataId = chip.dataId})
                            .AddDirection({.dir = chip.dir})
                            .Addfacility(NewFacility(data.facilityData()));
    if (chip.animation) furniture.AddAnimation({});
    // Done here and not through AddExtras, which could add a facility a second time.
    if (data.Check(MapChipData::FLAG_PARAMETER))
        furniture.AddParameter({.paramSet = Share(CreateParamSet(data, chip.limitLevel))});
    return furniture;
}

Entity& World::CreateBuilding(const NewChip& chip) {
    Entity& building = Place(CreateEntity(), chip)
                           .AddSeb({.res = chip.res, .id = chip.seb, .layers = {chip.layer}})
                           .AddDepth({.extra = 20})
                           .AddMapChip({.dataId = chip.dataId})
                           .AddDirection({.dir = chip.dir});
    if (chip.animation) building.AddSyncAnimation();
    const MapChipData& data = Data::mapChipData.Get(chip.dataId);
    AddExtras(building, data, chip.limitLevel);
    // AddExtras may have left the facility out, so its presence is tested before the lock is set.
    if (building.hasFacility() && data.facilityData().Check(FacilityData::FLAG_INIT_LOCK))
        building.facility().FlagOn(FacilityComponent::FLAG_LOCK);
    return building;
}

// Gets no map chip component, so code that asks hasMapChip() passes over it. The same holds for
// walls, barriers and entrance doors below.
Entity& World::CreateNature(const NewChip& chip) {
    Entity& nature = Place(CreateEntity(), chip)
                         .AddSeb({.res = chip.res, .id = chip.seb})
                         .AddDepth({.extra = 30});
    if (chip.animation) nature.AddAnimation({});
    return nature;
}

Entity& World::CreateWall(const NewChip& chip, bool adjustDepth) {
    int depth = 0;
    // Walls on the two near edges, down and right, must cover what stands in the cell, the others
    // must lie behind it. On a map 60 wide a wall at the lower edge gets stepZ + 6000, one at the
    // right edge stepX + 100, and one at a far edge -10. Without adjustDepth it stays 0.
    if (adjustDepth)
        depth = chip.dir == Direction::DOWN    ? map().stepZ + map().width * 100
                : chip.dir == Direction::RIGHT ? map().stepX + 100
                                               : -10;
    return Place(CreateEntity(), chip)
        .AddSeb({.res = chip.res, .id = chip.seb, .layers = {chip.dir}})
        .AddDepth({.extra = depth})
        .AddDirection({.dir = chip.dir});
}

Entity& World::CreateBarrier(const NewChip& chip) {
    return Place(CreateEntity(), chip)
        .AddSeb({.res = chip.res, .id = chip.seb, .frame = chip.frame})
        .AddDepth({.extra = 5});
}

Entity& World::CreateEntranceDoor(const NewChip& chip) {
    // Within a cell a door on a near side (26) lies in front of furniture and buildings (20), and
    // one on a far side (5) behind them.
    bool nearSide = chip.dir == Direction::RIGHT || chip.dir == Direction::DOWN;
    return Place(CreateEntity(), chip)
        .AddSeb({.res = chip.res, .id = chip.seb, .frame = chip.frame, .layers = {chip.layer}})
        .AddDepth({.extra = nearSide ? 26 : 5})
        .AddDirection({.dir = chip.dir});
}

// Returns null if the data holds no chip of the ground category, so the caller has to check. The
// garbage component carries the frame count after which the chip is to go.
Entity* World::CreateDummyGround(Location at, int frameToDestroy) {
    const MapChipData* ground = MapChipData::FirstDataCategoryOf(MapChipData::CATEGORY_GROUND);
    if (!ground) return nullptr;
    return &CreateMapChip({.at = at,
                           .y = float(-ground->height),
                           .res = ground->res,
                           .seb = ground->seb,
                           .img = ground->img,
                           .dataId = ground->id,
                           .extraDepth = -4})  // below the new ground
                .AddGarbage({.frame = frameToDestroy});
}

}  // namespace game
