// Creates goods that lie on the ground.
#include <algorithm>

#include "base/random.h"
#include "game/common/resource_sets.h"
#include "game/data/collection_data.h"
#include "game/data/data.h"
#include "game/data/egg_data.h"
#include "game/data/equip_data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/material_data.h"
#include "game/data/monster_data.h"
#include "game/data/parameter.h"
#include "game/data/skill_data.h"
#include "game/data/treasure_data.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/depth_component.h"
#include "game/ecs/components/egg_component.h"
#include "game/ecs/components/gatherable_component.h"
#include "game/ecs/components/image_component.h"
#include "game/ecs/components/material_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/product_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/components/speed_component.h"
#include "game/ecs/components/stock_component.h"
#include "game/ecs/components/treasure_component.h"
#include "game/ecs/world.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"

namespace game {
using namespace AppData;
namespace {

// Adds what all goods here have in common and returns the entity, so that the callers can chain
// their own components. The cell is derived from the same spot as the position, which keeps the
// two in agreement.
Entity& Lay(Entity& goods, Spot at) {
    Location cell = at.cell();
    return goods.AddPosition({.x = at.x, .y = at.y, .z = at.z})
        .AddSpeed({})
        .AddCell({.xi = cell.x, .yi = cell.y})
        .AddDepth({.extra = 25});
}
// Names only a texture and its resource set, without a cut-out. Product icons need one and build
// their component themselves.
ImageComponent Picture(int image, int set) { return {.texIds = {image}, .resIds = {set}}; }

// The place of an icon in the sheets of icons.
struct Icon {
    // `u` and `v` count icons, not pixels; CreateProduct multiplies them by the size. The defaults
    // are also the answer for goods without an icon.
    int sheet = -2, u = 0, v = 0, width = 16, height = 16;
};
Icon IconOf(int sheet, const auto& data) { return {sheet, data.iconU, data.iconV}; }

Icon EquipIcon(const EquipData& equip) {
    // The type is asked before the category, so a shield gets the sheet for shields whatever its
    // category is. The weapon sheet is for what remains in the weapon category, and anything else
    // gets the same sheet value as an empty Icon.
    int sheet = equip.type == EquipData::TYPE_ACCESSORY        ? 171
                : equip.type == EquipData::TYPE_BODY           ? 172
                : equip.type == EquipData::TYPE_HEAD           ? 173
                : equip.type == EquipData::TYPE_SHIELD         ? 175
                : equip.category == EquipData::CATEGORY_WEAPON ? 177
                                                               : -2;
    return IconOf(sheet, equip);
}

Icon CollectionIcon(const CollectionData& collection) {
    const ResourceManager* set = GetResourceManager(RSRES_COM);
    // The resource set may not be loaded, the index may lie outside its list, and the entry itself
    // may be null. Each case must be ruled out before the sprite is read; all of them lead to the
    // default icon.
    bool known = set && collection.seb >= 0 && collection.seb < int(set->seb.size()) &&
                 set->seb[collection.seb];
    auto sprite = known ? set->seb[collection.seb]->GetSprite(0, 0) : std::nullopt;
    if (!sprite) return {};
    // Sheet and size come from the sprite, so collection icons need not be 16 by 16 like the
    // others.
    return {sprite->texId, collection.iconU, collection.iconV, sprite->w, sprite->h};
}

// The id is looked up in the table that belongs to the data type, so the two must match. A type
// without a case gives the default icon instead of an error.
Icon FindIcon(int dataType, int id) {
    switch (dataType) {
        case DataTypes::Skill:
            return IconOf(176, Data::skillData.Get(id));
        case DataTypes::Equip:
            return EquipIcon(Data::equipData.Get(id));
        case DataTypes::MapChip:
            return IconOf(291, Data::mapChipData.Get(id));
        case DataTypes::Item:
            return IconOf(174, Data::itemData.Get(id));
        case DataTypes::Collection:
            return CollectionIcon(Data::collectionData.Get(id));
        default:
            return {};
    }
}

}  // namespace

// The drop image and the animation are both taken from the material set. The amount lies in the
// stock component, so one entity stands for the whole pile, and the gatherable component lets
// somebody reserve it.
Entity& World::CreateMaterial(Spot at, int dataId, int num) {
    const MaterialData& data = Data::materialData.Get(dataId);
    return Lay(CreateEntity(), at)
        .AddImage(Picture(data.GetDropImgId(), RSRES_MATERIAL))
        .AddSeb({.res = RSRES_MATERIAL, .id = data.seb})
        .AddMaterial({.dataId = dataId})
        .AddGatherable({})
        .AddStock({.num = num});
}

Entity& World::CreateProduct(Spot at, int dataType, int dataId, int stockNum) {
    Icon icon = FindIcon(dataType, dataId);
    return Lay(CreateEntity(), at)
        .AddSeb({.res = RSRES_COM, .id = 269})
        .AddImage({.texIds = {icon.sheet},
                   .resIds = {RSRES_COM},
                   .texUList = {icon.width * icon.u},
                   .texVList = {icon.height * icon.v},
                   .texWList = {icon.width},
                   .texHList = {icon.height}})
        .AddStock({.num = stockNum, .anchor = Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_BOTTOM})
        .AddProduct({.dataType = dataType, .dataId = dataId});
}

Entity& World::CreateTreasure(Spot at, int dataId) {
    const TreasureData& data = Data::treasureData.Get(dataId);
    Entity& chest = Lay(CreateEntity(), at)
                        .AddSeb({.res = RSRES_MATERIAL})
                        .AddImage(Picture(data.img, data.res))
                        .AddTreasure({.dataId = dataId, .isOpenable = !data.isSpecial()});
    // A special chest is marked as not openable and gets no gatherable component either, so nobody
    // can reserve it as they would other goods. Both depend on isSpecial() and have to stay in
    // step.
    if (!data.isSpecial()) chest.AddGatherable({});
    return chest;
}

Entity& World::CreateEgg(Spot at, int dataId, int monsterDataId, int monsterLevel) {
    const EggData& data = Data::eggData.Get(dataId);
    // Two random draws spread the rank around a tenth of the monster's level. Level 50 with 100
    // percent and a divisor of 10 gives rank 5, with 120 and 8 it gives 7. Level 3 with 80 and 8
    // comes to 0 in whole numbers, which the clamp lifts to 1.
    int percent = Random::Rand(80, 120);
    int divisor = Random::Rand(8, 12);
    int rank = std::clamp(monsterLevel * percent / 100 / divisor, 1, 99);
    // The upper end is half the rank, rounded down: rank 5 allows up to 2. For rank 1 the half is
    // 0, so the inner max keeps the range from being turned around.
    int level = std::min(Random::Rand(1, std::max(1, rank / 2)), 99);
    // The egg component stores dataId, rank and level but not the monster; its id is used only to
    // build the parameter set. Each egg gets a set of its own.
    return Lay(CreateEntity(), at)
        .AddSeb({.res = RSRES_MATERIAL})
        .AddImage(Picture(data.img, data.res))
        .AddEgg({.dataId = dataId, .rank = rank, .level = level})
        .AddGatherable({})
        .AddParameter({.paramSet = std::make_shared<ParamSet>(
                           CreateEggParamSet(Data::monsterData.Get(monsterDataId)))});
}

}  // namespace game
