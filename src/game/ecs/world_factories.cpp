// How things of the map are made; people and monsters are in character_factories.cpp.
#include "base/random.h"
#include "game/data/balloon_data.h"
#include "game/data/collection_data.h"
#include "game/data/data.h"
#include "game/data/egg_data.h"
#include "game/data/equip_data.h"
#include "game/data/facility_data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/material_data.h"
#include "game/data/monster_data.h"
#include "game/data/parameter.h"
#include "game/data/skill_data.h"
#include "game/data/treasure_data.h"
#include "game/ecs/components.h"
#include "game/ecs/world.h"
#include "game/main/clock.h"
#include "game/main/resource_sets.h"
#include "game/view/effect_ids.h"
#include "game/view/fukidashi_system.h"
#include "game/view/gauge_system.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"

namespace game {
using namespace AppData;
namespace {

// Shared by materials, eggs and those treasures that can be opened.
constexpr int kLifeOnGround = 12000;  // updates until something that lies about is gone

// Turns a cell into a place: xi runs along x and yi along z, while y is the height and is taken as
// it is. With steps of 24, cell (3, 2) gives x = 72 and z = 48.
PositionComponent OnGrid(int xi, int yi, float y, int stepX, int stepZ) {
    return {.x = float(xi * stepX), .y = y, .z = float(yi * stepZ)};
}
// The way back from a place to its cell, with the steps of the map: x = 80 and a step of 24 give
// cell 3. The fraction is cut off before the division, and both steps must not be 0.
CellComponent CellAt(float x, float z, const MapComponent& map) {
    return {.xi = int(x) / map.stepX, .yi = int(z) / map.stepZ};
}
// The two lists belong together by index: entry 0 names the image and the resource set that it
// comes from. Callers that leave out the set get -1.
ImageComponent Picture(int image, int set = -1) { return {.texIds = {image}, .resIds = {set}}; }

// The set is moved into shared memory, so copies of the reference all point to the same
// parameters.
Ref<ParamSet> Share(ParamSet params) { return std::make_shared<ParamSet>(std::move(params)); }

// Creates the staff list at its full size, one entry per unit of capacity. The capacity must not
// be negative, because the conversion to size_t would make a huge number of it.
FacilityComponent NewFacility(const FacilityData& data) {
    return {.dataId = data.id, .staffs = Entities(size_t(data.capacity))};
}

// Returns null if the set is not there, the id is outside its list or the entry is empty, so
// callers must test the result. The id is compared with 0 before it serves as an index, which
// makes -1 a valid way to ask for nothing.
const Seb* FindSeb(int res, int id) {
    const ResourceManager* set = GetResourceManager(res);
    return set && id >= 0 && id < int(set->seb.size()) ? set->seb[id].get() : nullptr;
}

// What the record of a chip or building asks for besides its looks.
void AddExtras(Entity& entity, const MapChipData& data, int limitLevel) {
    // The limit level matters only here; for a record without this flag its value has no effect.
    if (data.Check(MapChipData::FLAG_PARAMETER))
        entity.AddParameter({.paramSet = Share(CreateParamSet(data, limitLevel))});
    // The time of creation is the starting value, so the first difference is measured from now and
    // not from 0.
    if (data.Check(MapChipData::FLAG_MINING))
        entity.AddMining({.lastUpdateTimeMillis = GetTimeMillis()});
    // This ends the function for everything that has no facility. An extra that does not depend on
    // one must be added above this line.
    if (data.relatedDataType != MapChipData::RELATED_DATA_FACILITY) return;
    // A missing facility is a shared null record and not a null pointer, so the address tells
    // whether there is one. A real record can still refuse the component by its flag. That is why
    // callers have to ask hasFacility() before they use facility().
    const FacilityData& facility = data.facilityData();
    if (&facility != &FacilityData::nullData() &&
        !facility.Check(FacilityData::FLAG_NO_FACILITY_COMPONENT))
        entity.Addfacility(NewFacility(facility));
}

}  // namespace

// World::camera() searches for an entity with both a position and a camera component, so the empty
// position is needed for the camera to be found.
Entity& World::CreateCamera() {
    Entity& camera = CreateEntity();
    camera.AddPosition({}).AddCamera({}).On(Entity::FLAG_NOT_SERIALIZE);
    return camera;
}

// Makes the empty grid at its final size. The chips are stored by row, mapChips[yi][xi], while the
// states are one flat list: a map 40 wide and 30 high gets 30 rows of 40 entries and 1200 states.
// Both factors become size_t before the multiplication, so the product is not limited to the range
// of int.
Entity& World::CreateMap(int width, int height, int sizeW, int sizeH, int stepX, int stepZ,
                         int areaWidth, int areaHeight) {
    return CreateEntity().AddMap(
        {.width = width,
         .height = height,
         .sizeW = sizeW,
         .sizeH = sizeH,
         .stepX = stepX,
         .stepZ = stepZ,
         .areaWidth = areaWidth,
         .areaHeight = areaHeight,
         .modifyStates = List<ModifyState>(size_t(width) * size_t(height)),
         .mapChips = List<Entities>(size_t(height), Entities(size_t(width)))});
}

// The only factory here that asks for an entity type of its own; the others take the default. The
// place is computed from the cell, so position and cell agree as long as the caller passes the
// steps of the map. The depth comes from the caller, since ground and things on it use the same
// function.
Entity& World::CreateMapChip(int xi, int yi, int y, int res, int sebId, int sebLayer, int frame,
                             int texId, int stepX, int stepZ, bool animation, int dataId,
                             int extraDepth, int limitLevel) {
    Entity& chip = CreateEntity(EntityType::MapChip)
                       .AddPosition(OnGrid(xi, yi, float(y), stepX, stepZ))
                       .AddCell({.xi = xi, .yi = yi})
                       .AddSeb({.res = res, .id = sebId, .frame = frame, .layers = {sebLayer}})
                       .AddImage(Picture(texId))
                       .AddDepth({.extra = extraDepth})
                       .AddMapChip({.dataId = dataId});
    // Water moves as one; a chip cannot hold an animation of its own, so all else stands still.
    if (animation && (sebId == 1 || sebId == 2)) chip.AddSyncAnimation();
    // Comes after the basic components, and may add parameters, mining and a facility, depending
    // on the record.
    AddExtras(chip, Data::mapChipData.Get(dataId), limitLevel);
    return chip;
}

// The direction is used three times: as the layer of the sprite, for the depth and as a component.
// Directions 0 and 3 get depth 5, the others 20. Code that turns a piece of furniture later must
// keep all three in step.
Entity& World::CreateFurniture(int xi, int yi, int y, int res, int sebId, int texId, int stepX,
                               int stepZ, bool animation, int dataId, int dir, int limitLevel) {
    const MapChipData& data = Data::mapChipData.Get(dataId);
    // The facility is added without the tests of AddExtras, so furniture made here has this
    // component whatever its record says.
    Entity& furniture = CreateEntity()
                            .AddPosition(OnGrid(xi, yi, float(y), stepX, stepZ))
                            .AddCell({.xi = xi, .yi = yi})
                            .AddSeb({.res = res, .id = sebId, .layers = {dir}})
                            .AddImage(Picture(texId))
                            .AddDepth({.extra = dir == 0 || dir == 3 ? 5 : 20})
                            .AddMapChip({.dataId = dataId})
                            .AddDirection({.dir = dir})
                            .Addfacility(NewFacility(data.facilityData()));
    // Furniture gets an animation of its own, whereas chips and buildings get the synchronous one.
    if (animation) furniture.AddAnimation({});
    if (data.Check(MapChipData::FLAG_PARAMETER))
        furniture.AddParameter({.paramSet = Share(CreateParamSet(data, limitLevel))});
    return furniture;
}

// The height is a float here, unlike in the other grid factories, so a plant can stand between two
// whole heights. It has no chip component and reads no record.
Entity& World::CreateNature(int xi, int yi, float y, int res, int sebId, int texId, int stepX,
                            int stepZ, bool animation) {
    Entity& nature = CreateEntity()
                         .AddPosition(OnGrid(xi, yi, y, stepX, stepZ))
                         .AddCell({.xi = xi, .yi = yi})
                         .AddSeb({.res = res, .id = sebId})
                         .AddImage(Picture(texId))
                         .AddDepth({.extra = 30});
    if (animation) nature.AddAnimation({});
    return nature;
}

Entity& World::CreateWall(int xi, int yi, int y, int res, int sebId, int texId, int stepX,
                          int stepZ, int dir, bool adjustDepth) {
    // Without adjustDepth the depth stays 0 and no map is needed. With it, direction 2 asks map()
    // for the width, which throws if the world has no map. Directions other than 1 and 2 get -10.
    int depth = 0;
    if (adjustDepth) depth = dir == 2 ? stepZ + map().width * 100 : dir == 1 ? stepX + 100 : -10;
    return CreateEntity()
        .AddPosition(OnGrid(xi, yi, float(y), stepX, stepZ))
        .AddCell({.xi = xi, .yi = yi})
        .AddSeb({.res = res, .id = sebId, .layers = {dir}})
        .AddImage(Picture(texId))
        .AddDepth({.extra = depth})
        .AddDirection({.dir = dir});
}

// Has neither a direction nor a chip component, so the frame alone selects the look and the depth
// is the same for every barrier.
Entity& World::CreateBarrier(int xi, int yi, int y, int res, int sebId, int frame, int texId,
                             int stepX, int stepZ) {
    return CreateEntity()
        .AddPosition(OnGrid(xi, yi, float(y), stepX, stepZ))
        .AddCell({.xi = xi, .yi = yi})
        .AddSeb({.res = res, .id = sebId, .frame = frame})
        .AddImage(Picture(texId))
        .AddDepth({.extra = 5});
}

// The direction changes the depth, 26 for 1 and 2 and 5 for the rest, but not the sprite: the
// caller has to pass the frame that fits the direction.
Entity& World::CreateEntranceDoor(int xi, int yi, int y, int res, int sebId, int frame, int texId,
                                  int stepX, int stepZ, int dir) {
    return CreateEntity()
        .AddPosition(OnGrid(xi, yi, float(y), stepX, stepZ))
        .AddCell({.xi = xi, .yi = yi})
        .AddSeb({.res = res, .id = sebId, .frame = frame})
        .AddImage(Picture(texId))
        .AddDepth({.extra = dir == 1 || dir == 2 ? 26 : 5})
        .AddDirection({.dir = dir});
}

// Unlike with furniture, the layer of the sprite and the direction are separate arguments, and the
// depth is 20 for every direction.
Entity& World::CreateBuilding(int xi, int yi, int y, int res, int sebId, int sebLayer, int texId,
                              int stepX, int stepZ, bool animation, int dataId, int dir,
                              int limitLevel) {
    Entity& building = CreateEntity()
                           .AddPosition(OnGrid(xi, yi, float(y), stepX, stepZ))
                           .AddCell({.xi = xi, .yi = yi})
                           .AddSeb({.res = res, .id = sebId, .layers = {sebLayer}})
                           .AddImage(Picture(texId))
                           .AddDepth({.extra = 20})
                           .AddMapChip({.dataId = dataId})
                           .AddDirection({.dir = dir});
    if (animation) building.AddSyncAnimation();
    const MapChipData& data = Data::mapChipData.Get(dataId);
    // Must run before the lock is set, because the facility component is created in there.
    AddExtras(building, data, limitLevel);
    // The order of the two tests matters: AddExtras may have left out the facility, and then there
    // is nothing to lock.
    if (building.hasFacility() && data.facilityData().Check(FacilityData::FLAG_INIT_LOCK))
        building.facility().FlagOn(FacilityComponent::FLAG_LOCK);
    return building;
}

// Places the button at x and y and leaves z at its default. The parent and the offsets are only
// stored in the component; the position here does not include them.
Entity& World::CreateButton(int x, int y, int res, int sebId, int frame, int id, int value,
                            bool dynamic, bool autoDestroy, int scale, std::string text,
                            int textOffsetX, int textOffsetY, Entity* parent, int offsetX,
                            int offsetY, bool uniqueValue) {
    // The old button has to go before the new one exists, or the search could find the new one.
    // With uniqueValue on every call for a value, there is at most one such button, so the first
    // match is enough.
    if (uniqueValue)
        for (Entity& other : GetSubSet(ComponentType::Button))
            if (other.button().value == value) {
                other.Destroy();
                // Leaves the loop at once, so it does not continue through a subset from which an
                // entity was just destroyed.
                break;
            }
    return CreateEntity()
        .AddPosition({.x = float(x), .y = float(y)})
        .AddSeb({.res = res, .id = sebId, .frame = frame})
        .AddButton({.id = id,
                    .value = value,
                    .dynamic = dynamic,
                    .autoDestroy = autoDestroy,
                    .scale = scale,
                    .text = std::move(text),
                    .textOffsetX = textOffsetX,
                    .textOffsetY = textOffsetY,
                    .parent = parent,
                    .offsetX = offsetX,
                    .offsetY = offsetY});
}

// The type is used as an index into the table of offsets without a test, so it must be one of its
// rows. The balloon keeps a pointer to its target and not a copy of its place.
Entity& World::CreateFukidashi(Entity& target, int fukiType, BalloonFlags flag, int maxFrame) {
    // There may be no line for this flag; the balloon is then still made, with dataId 0.
    const BalloonData* line = BalloonData::GetRandData(flag);
    const int(&offset)[3] = FukidashiComponent::DEFUALT_OFFSET[fukiType];
    Entity& balloon = CreateEntity()
                          .AddFukidashi({.dataId = line ? line->id : 0,
                                         .type = fukiType,
                                         .frameMax = maxFrame,
                                         .offX = offset[0],
                                         .offY = offset[1],
                                         .offZ = offset[2],
                                         .parent = &target})
                          .AddPosition({})
                          .AddSeb({.res = -1, .id = 3});
    // Comes last because it works on the finished balloon, whose position is still empty up to
    // here.
    FukidashiSystem::updateDispInfo(balloon);
    return balloon;
}

// The target must have a cell component, which is copied once at creation. The gauge type is an
// index into the table of offsets and must be valid. The depth of 10000 is far above the 5 to 40
// that most things in this file get.
Entity& World::CreateGauge(Entity& target, int gaugeType, int fromPt, int toPt, int maxPt,
                           int imgId, int maxFrame, int flag, int option, int option2) {
    const int(&offset)[3] = GaugeComponent::DEFUALT_OFFSET[gaugeType];
    Entity& gauge = CreateEntity()
                        .AddGauge({.gaugeType = gaugeType,
                                   .fromPt = fromPt,
                                   .toPt = toPt,
                                   .maxPt = maxPt,
                                   .frameMax = maxFrame,
                                   .offX = offset[0],
                                   .offY = offset[1],
                                   .offZ = offset[2],
                                   .flag = flag,
                                   .option = option,
                                   .option2 = option2,
                                   .parent = &target})
                        .AddPosition({})
                        .AddSeb({.res = RSRES_GAUGE})
                        .AddImage({.texIds = {imgId},
                                   .resIds = {RSRES_GAUGE},
                                   .texUList = {0, 0},
                                   .texVList = {0, 0},
                                   .texWList = {0, 0},
                                   .texHList = {0, 0}})
                        .AddCell({.xi = target.cell().xi, .yi = target.cell().yi})
                        .AddDepth({.extra = 10000});
    GaugeSystem::updateDispInfo(gauge);
    return gauge;
}

// Returns null if no record has the ground category. Otherwise it needs a map, since map() throws
// without one. The height is chosen so that y plus the height of the ground is always 1: a ground
// of height 5 is placed at y = -4. The depth of -1 is just below that of a chip with 0, and the
// garbage component carries the given number of frames.
Entity* World::CreateDummyGround(int xi, int yi, int frameToDestroy) {
    const MapChipData* ground = MapChipData::FirstDataCategoryOf(MapChipData::CATEGORY_GROUND);
    if (!ground) return nullptr;
    return &CreateMapChip(xi, yi, 1 - ground->height, ground->res, ground->seb, 0, 0, ground->img,
                          map().stepX, map().stepZ, false, ground->id, -1, 0)
                .AddGarbage({.frame = frameToDestroy});
}

// The cell is computed with a fixed step of 24, so no map is needed: x = 50 gives cell 2. The
// number of pieces goes into the stock component, so one entity stands for the whole heap.
Entity& World::CreateMaterial(float x, float y, float z, int dataId, int num) {
    const MaterialData& data = Data::materialData.Get(dataId);
    return CreateEntity()
        .AddPosition({.x = x, .y = y, .z = z})
        .AddCell({.xi = int(x) / 24, .yi = int(z) / 24})
        .AddDepth({.extra = 25})
        .AddImage(Picture(data.GetDropImgId(), RSRES_MATERIAL))
        .AddSeb({.res = RSRES_MATERIAL, .id = data.seb})
        .AddSpeed({})
        .AddMaterial({.dataId = dataId})
        .AddGatherable({.lifeFrame = kLifeOnGround})
        .AddStock({.num = num});
}

// The optional parts depend on the arguments: a cell and a depth only with depth, an image only if
// imgId is not -1, and an end only without loop. Code that handles effects must therefore not
// expect these components on all of them.
Entity& World::CreateEffect(float x, float y, float z, int type, int value1, int res, int sebId,
                            bool depth, bool loop, int maxFrame, int frame, Entity* parent,
                            int imgId, bool anim, int value2, int scale) {
    // A maxFrame of 0 means the length of the animation. A sprite with 12 frames gives 11, the
    // number of its last frame when counted from 0. If the sprite is not found it stays 0. A
    // length given by the caller is kept.
    if (maxFrame == 0 && !loop) {
        const Seb* seb = FindSeb(res, sebId);
        maxFrame = seb ? seb->GetMaxFrame() - 1 : 0;
    }
    Entity& effect = CreateEntity()
                         .AddEffect({.type = type,
                                     .value1 = value1,
                                     .value2 = value2,
                                     .depth = depth,
                                     .frame = frame,
                                     .maxFrame = maxFrame,
                                     .parent = parent,
                                     .scale = scale})
                         .AddPosition({.x = x, .y = y, .z = z})
                         .AddSpeed({})
                         .AddSeb({.res = res, .id = sebId, .frame = frame});
    if (depth) effect.AddCell({.xi = int(x) / 24, .yi = int(z) / 24}).AddDepth({.extra = 40});
    // Uses the length computed above, so the effect component and the garbage component agree. A
    // looping effect gets no garbage component and has to be removed by other code.
    if (!loop) effect.AddGarbage({.frame = maxFrame});
    if (imgId != -1) effect.AddImage(Picture(imgId, res));
    if (anim) effect.AddAnimation({});
    return effect;
}

// The short form for common effects. The id serves twice: it is translated into the sprite id and
// is also the image id. The maxFrame of 0 lets the long form take the length from the sprite,
// unless the effect loops.
Entity& World::CreateEffect(float x, float y, float z, int effectId, bool loop, int scale) {
    return CreateEffect(x, y, z, EffectComponent::TYPE_NORMAL, 0, RSRES_EFFECT,
                        EffectIds::SebId(effectId), true, loop, 0, 0, nullptr, effectId, true, 0,
                        scale);
}

// The parent must have a position, a cell and a depth. The gadget starts at the place of its
// parent, keeps the offsets apart from it and gets a depth 10 higher: a parent with 25 gives 35.
Entity& World::CreateGadget(Entity& parent, int res, int sebId, int frame, bool anim, float offsetX,
                            float offsetY, float offsetZ) {
    // A reference that is read after CreateEntity(), so making an entity must not move the
    // components of existing ones.
    const PositionComponent& at = parent.position();
    Entity& gadget = CreateEntity()
                         .AddPosition({.x = at.x,
                                       .y = at.y,
                                       .z = at.z,
                                       .offsetX = offsetX,
                                       .offsetY = offsetY,
                                       .offsetZ = offsetZ,
                                       .parent = &parent})
                         .AddSpeed({})
                         .AddCell({.xi = parent.cell().xi, .yi = parent.cell().yi})
                         .AddDepth({.extra = parent.depth().extra + 10})
                         .AddSeb({.res = res, .id = sebId, .frame = frame});
    if (anim) gadget.AddAnimation({});
    return gadget;
}

// World::ostrelEntity() finds it by its component and takes one entity, so a world should get this
// only once.
Entity& World::CreateOstrel() {
    return CreateEntity().AddOstrel({}).AddParameter({.paramSet = Share(CreateOstrelParamSet())});
}

Entity& World::CreateProduct(float x, float y, float z, int dataType, int dataId, int stockNum) {
    // The sheet of icons that has it, and its place there.
    int image = -2, u = 0, v = 0, width = 16, height = 16;
    // Stores the place as column and row in the sheet. The multiplication by the size waits until
    // the end, because a collection sets its own width and height after this call.
    auto icon = [&](int sheet, const auto& data) {
        image = sheet;
        u = data.iconU;
        v = data.iconV;
    };
    // A data type without a case keeps image -2 and place 0, and the product is still created.
    switch (dataType) {
        case DataTypes::Skill:
            icon(176, Data::skillData.Get(dataId));
            break;
        case DataTypes::Equip: {
            const EquipData& equip = Data::equipData.Get(dataId);
            bool isWeapon = equip.category == EquipData::CATEGORY_WEAPON;
            // The type is tested before the category, so the sheet for weapons is used only if
            // none of the four types fits.
            icon(equip.type == EquipData::TYPE_ACCESSORY ? 171
                 : equip.type == EquipData::TYPE_BODY    ? 172
                 : equip.type == EquipData::TYPE_HEAD    ? 173
                 : equip.type == EquipData::TYPE_SHIELD  ? 175
                 : isWeapon                              ? 177
                                                         : -2,
                 equip);
            break;
        }
        case DataTypes::MapChip:
            icon(291, Data::mapChipData.Get(dataId));
            break;
        case DataTypes::Item:
            icon(174, Data::itemData.Get(dataId));
            break;
        case DataTypes::Collection: {
            const CollectionData& collection = Data::collectionData.Get(dataId);
            // The sheet and the size of the icon come from the first sprite. If there is none, the
            // image stays -2.
            const Seb* seb = FindSeb(RSRES_COM, collection.seb);
            if (auto sprite = seb ? seb->GetSprite(0, 0) : std::nullopt) {
                icon(sprite->texId, collection);
                width = sprite->w;
                height = sprite->h;
            }
            break;
        }
    }
    return CreateEntity()
        .AddPosition({.x = x, .y = y, .z = z})
        .AddSpeed({})
        .AddCell(CellAt(x, z, map()))
        .AddDepth({.extra = 25})
        .AddSeb({.res = RSRES_COM, .id = 269})
        .AddImage({.texIds = {image},
                   .resIds = {RSRES_COM},
                   .texUList = {width * u},
                   .texVList = {height * v},
                   .texWList = {width},
                   .texHList = {height}})
        .AddStock({.num = stockNum, .anchor = 68})
        .AddProduct({.dataType = dataType, .dataId = dataId});
}

// A special treasure cannot be opened and gets no gatherable component, so the life on the ground
// does not apply to it.
Entity& World::CreateTreasure(float x, float y, float z, int dataId) {
    const TreasureData& data = Data::treasureData.Get(dataId);
    Entity& chest = CreateEntity()
                        .AddPosition({.x = x, .y = y, .z = z})
                        .AddSpeed({})
                        .AddCell(CellAt(x, z, map()))
                        .AddDepth({.extra = 25})
                        .AddSeb({.res = RSRES_MATERIAL})
                        .AddImage(Picture(data.img, data.res))
                        .AddTreasure({.dataId = dataId, .isOpenable = !data.isSpecial()});
    if (!data.isSpecial()) chest.AddGatherable({.lifeFrame = kLifeOnGround});
    return chest;
}

// Has no position, cell or image: an area is found by its component and not by a place.
Entity& World::CreateArea(int dataId, int state, int64_t powId) {
    return CreateEntity().AddArea({.dataId = dataId, .state = state, .powId = powId});
}

// Needs a map, because the cell is computed from its steps. The speed starts empty, so the caller
// has to set the flight.
Entity& World::CreateProjectile(float x, float y, float z, int sebId, int imgId) {
    return CreateEntity()
        .AddPosition({.x = x, .y = y, .z = z})
        .AddCell(CellAt(x, z, map()))
        .AddSpeed({})
        .AddSeb({.res = RSRES_EFFECT, .id = sebId})
        .AddImage(Picture(imgId))
        .AddDepth({});
}

// The attack stores only the id of the skill, so its values are looked up later through the
// record.
Entity& World::CreateProjectile(float x, float y, float z, const SkillData& skill) {
    return CreateProjectile(x, y, z, skill.seb, skill.img).AddAttack({.skillDataId = skill.id});
}

Entity& World::CreateEgg(float x, float y, float z, int dataId, int monsterDataId,
                         int monsterLevel) {
    const EggData& data = Data::eggData.Get(dataId);
    // Two separate statements keep the order of the random numbers fixed; within one expression
    // the compiler could choose it.
    int percent = Random::Rand(80, 120);
    int divisor = Random::Rand(8, 12);
    // Whole numbers throughout: level 50 with 110 percent gives 55, and a divisor of 10 makes rank
    // 5. Low levels would give 0, which the clamp raises to 1.
    int rank = std::clamp(monsterLevel * percent / 100 / divisor, 1, 99);
    // The level goes up to about half the rank: rank 5 asks for a number from 1 to 2. The inner
    // max keeps the upper bound at 1 for rank 1, where the half is 0.
    int level = std::min(Random::Rand(1, std::max(1, rank / 2)), 99);
    // The looks come from the record of the egg, but the parameters from that of the monster, so
    // both ids must fit together.
    return CreateEntity()
        .AddPosition({.x = x, .y = y, .z = z})
        .AddSpeed({})
        .AddCell(CellAt(x, z, map()))
        .AddDepth({.extra = 25})
        .AddSeb({.res = RSRES_MATERIAL})
        .AddImage(Picture(data.img, data.res))
        .AddEgg({.dataId = dataId, .rank = rank, .level = level})
        .AddGatherable({.lifeFrame = kLifeOnGround})
        .AddParameter({.paramSet = Share(CreateEggParamSet(Data::monsterData.Get(monsterDataId)))});
}

}  // namespace game
