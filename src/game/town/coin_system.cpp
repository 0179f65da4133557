#include "game/town/coin_system.h"

#include <algorithm>

#include "base/random.h"
#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/view/number_image.h"
#include "game/view/projection.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"

namespace game {
namespace {

int ParamIdOf(ItemData::CoinType type) { return Param::GoldCoin + int(type); }

bool Fits(const Entity& box, const ItemData& coin) {
    auto type = ItemData::ItemDataToCoinType(coin);
    return type && CoinSystem::GetCoinParamId(box.mapChip().GetData()) == ParamIdOf(*type);
}

Subset& Facilities(World& world) {
    return world.GetSubSet(Filter::And(ComponentType::MapChip, ComponentType::Facility));
}

}  // namespace

int CoinSystem::GetCoinParamId(const MapChipData& chip) {
    if (chip.category != MapChipData::CATEGORY_COIN_BOX) return -1;
    const ItemData* coin = Data::itemData.Find(chip.facilityData().dataId);
    auto type = coin ? ItemData::ItemDataToCoinType(*coin) : std::nullopt;
    return type ? ParamIdOf(*type) : -1;
}

Entities CoinSystem::SearchCoinBoxes(const Entity* town, CoinType type) const {
    Entities boxes;
    if (!town) return boxes;
    for (Entity& e : Facilities(world_))
        if (e.facility().belongTown == town &&
            GetCoinParamId(e.mapChip().GetData()) == ParamIdOf(type))
            boxes.push_back(&e);
    return boxes;
}

int CoinSystem::AddDepositToTown(Entity* town, const ItemData& coin, int value) {
    auto type = ItemData::ItemDataToCoinType(coin);
    Entity* box =
        type ? Random::PickOr<Entities, Entity*>(SearchCoinBoxes(town, *type), nullptr) : nullptr;
    if (!box) return value;
    AddDeposit(*box, coin, value);
    return 0;
}

bool CoinSystem::SubDepositFromTown(Entity* town, const ItemData& coin, int value) {
    auto type = ItemData::ItemDataToCoinType(coin);
    if (!type || !CheckTownDeposit(town, coin, value)) return false;
    for (Entity* box : SearchCoinBoxes(town, *type)) {
        int part = std::min(GetDeposit(*box), value);
        SubDeposit(*box, coin, part);
        value -= part;
    }
    return true;
}

int CoinSystem::GetTownDeposit(const Entity* town, const ItemData& coin) const {
    auto type = ItemData::ItemDataToCoinType(coin);
    if (!type) return 0;
    int sum = 0;
    for (const Entity* box : SearchCoinBoxes(town, *type)) sum += GetDeposit(*box);
    return sum;
}

void CoinSystem::AddDeposit(Entity& box, const ItemData& coin, int value) {
    if (Fits(box, coin)) Param::AddValue(&box, GetCoinParamId(box.mapChip().GetData()), value);
}
void CoinSystem::SubDeposit(Entity& box, const ItemData& coin, int value) {
    if (Fits(box, coin)) Param::SubValue(&box, GetCoinParamId(box.mapChip().GetData()), value);
}
int CoinSystem::GetDeposit(const Entity& box) {
    return box.parameter().GetValueOrDefault(GetCoinParamId(box.mapChip().GetData()), 0);
}

void CoinSystem::DrawDynamic(Graphics& g) {
    for (const Entity& e : Facilities(world_)) {
        if (e.mapChip().GetData().category != MapChipData::CATEGORY_COIN_BOX) continue;
        Pos at = AppData::ToScreenPos(&e, true);
        if (AppData::IsInOffscreen(at.x - 14, at.y - 31, 48, 12))
            DrawNumImage(g, GetDeposit(e), RESCOM_SEB_NUM_S_01, at.x + 14, at.y - 21,
                         {.anchor = Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_BOTTOM});
    }
}

}  // namespace game
