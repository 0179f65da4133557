/*
 * Gives towns goods on demand: points, stamina, tickets and coins go straight through AppData,
 * while products, chests, eggs and materials are put on the map. The map tools share two walkers,
 * one for the bare terrain cells of each town and one for a spot near each town hall. A walker
 * passes each spot to a callback that creates the entity, and Appear adds the animation and smoke.
 * Functions that take Keys change nothing until their key is set; those that take an id or an
 * index act at once.
 */
#include "game/debug/goods_rows.h"

#include "base/random.h"
#include "game/common/number_text.h"
#include "game/data/data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/material_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/script.h"
#include "game/data/treasure_data.h"
#include "game/debug/debug_form.h"
#include "game/economy/holdings.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/gatherable_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/modify_animation_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/subset.h"
#include "game/map/map_system.h"
#include "game/progress/event_scripts.h"
#include "game/screens/sub_form.h"
#include "game/screens/town/open.h"
#include "game/town/coin_system.h"
#include "game/town/town_system.h"
#include "game/view/effect_factories.h"
#include "game/view/effect_ids.h"
#include "game/view/toast.h"

namespace game {
namespace {

using enum ModifyAnimationComponent::Type;

// Starts a 20-frame animation and puts smoke at the same x and z. The height of the smoke is fixed
// at 10, whatever the height of the entity.
void Appear(Entity& thing, ModifyAnimationComponent::Type how) {
    thing.AddModifyAnimation({.type = how, .maxFrame = 20});
    const PositionComponent& at = thing.position();
    thing.world().CreateEffect({at.x, 10, at.z}, EffectIds::SMOKE);
}

// Calls `create` for each cell whose map chip is terrain or terrain boundary, so cells with any
// other chip type are left out. It does not look at what already lies on a cell, and the callback
// has to call Appear itself.
template <class Create>
void CreateEntitiesInTown(World& world, Create create) {
    for (Entity& e : world.GetSubSet(ComponentType::Town)) {
        const TownComponent& town = e.town();
        // One counter walks the rectangle row by row: in a town 5 cells wide, i = 7 gives the cell
        // xi + 2, yi + 1.
        for (int i = 0; i < town.width * town.height; i++) {
            Location at{town.xi + i % town.width, town.yi + i / town.width};
            const Entity* chip = MapSystem::GetMapChip(world, at.x, at.y, true);
            if (!chip || !chip->hasMapChip()) continue;
            int type = chip->mapChip().GetData().type;
            if (type == MapChipData::TYPE_TERRAIN || type == MapChipData::TYPE_TERRAIN_BOUNDARY)
                create(Spot(at));
        }
    }
}

// Unlike the walker above, this one calls Appear itself, so `create` must return a reference to
// the new entity. Each town needs its townhall set, since the pointer is followed directly. A hall
// at 10, 20 gives the spot 13, 22.
template <class Create>
void CreateBeforeTownHalls(World& world, Create create) {
    for (Entity& town : world.GetSubSet(ComponentType::Town)) {
        const CellComponent& hall = town.town().townhall->cell();
        Appear(create(Spot(Location{hall.xi + 3, hall.yi + 2})), Jump);
    }
}

// Collects the ids of the records that pass the test, in table order. TownItem depends on this
// order, because its index counts along this list.
template <class Test>
List<int> Ids(const auto& table, Test test) {
    List<int> ids;
    for (const auto& record : table)
        if (test(record)) ids.push_back(record.id);
    return ids;
}

bool IsOfTowns(const ItemData& item) { return item.category == ItemData::CATEGORY_ITEM; }
bool NeedsTown(const ItemData& item) { return item.IsRequiredSelectTownWhenGet(); }

// Kind and amount are drawn anew for each cell, so neighbours differ. An empty list ends it early,
// as there would be nothing to pick from.
void ScatterProducts(World& world, const List<int>& ids, int most) {
    if (ids.empty()) return;
    CreateEntitiesInTown(world, [&](Spot at) {
        int id = Random::Pick(ids), num = Random::Rand(1, most);
        Appear(world.CreateProduct(at, DataTypes::Item, id, num).AddGatherable({}), Pop);
    });
}

// The coin type is the index into the table, so the order here must follow the enum. The table
// holds functions, so the item is looked up at each call; callers check the result for null.
ItemData* CoinOf(ItemData::CoinType type) {
    constexpr ItemData* (*kCoins[])() = {ItemData::GoldCoinItem, ItemData::SilverCoinItem,
                                         ItemData::CopperCoinItem};
    return kCoins[type]();
}

}  // namespace

void FillPoints(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    // The loop includes both ends, so each number from Grass to MagicStone has to be a point type.
    // AddPoint gets the whole maximum, not the gap up to it.
    for (Entity& town : menu.world().GetSubSet(ComponentType::Town))
        for (int type = Param::Grass; type <= Param::MagicStone; type++)
            AppData::AddPoint(type, AppData::GetMaxPoint(type, &town), &town);
    menu.Message("各街のポイントが\n最大になりました。");
}

// Before the first town exists this does nothing and shows no message.
void FillStamina(DebugForm& menu, const Keys& keys) {
    if (!keys.decide || menu.Sys<TownSystem>().townsCount() < 1) return;
    AppData::AddStamina(AppData::GetMaxStamina());
    menu.Message("スタミナが\n最大になりました。");
}

void AddTickets(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    // Ticket types count up from 0, and the first one without data ends the loop. A gap in the
    // numbers would hide all tickets behind it.
    for (int type = 0; ItemData* ticket = AppData::GetTicketData(type); type++)
        ticket->AddStock(10);
    menu.Message("全てのガチャチケットが増加しました。");
}

// Takes a tenth of the current HP, not of the maximum, so repeated use goes 100, 90, 81. Entities
// with parameters but no HP are skipped. The product comes before the division, since 90 / 100
// alone is 0 in whole numbers.
void WearFacilities(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    for (Entity& e :
         menu.world().GetSubSet(Filter::And(ComponentType::Facility, ComponentType::Parameter)))
        if (Parameter* hp = Param::Get(&e, Param::HP))
            hp->Set(hp->value() * 90 / 100, hp->maxValue(), false);
    Toast::Add("全施設壊れかけました");
}

void ScatterTreasures(DebugForm& menu, const Keys& keys) {
    // Special chests are left out of the draw. If no ordinary one exists, the tool ends without a
    // message.
    List<int> ids = Ids(Data::treasureData, [](auto& chest) { return !chest.isSpecial(); });
    if (!keys.decide || ids.empty()) return;
    CreateEntitiesInTown(menu.world(), [&](Spot at) {
        Appear(menu.world().CreateTreasure(at, Random::Pick(ids)), Jump);
    });
    menu.Message("街中に宝箱が出現しました。");
}

// Runs the script command FindResearch, so the subject is found by way of the script code and not
// by changing its state here.
void FindSubject(DebugForm&, int id) { AppData::ExecuteScript(Ints{Script::FindResearch, id}); }

void ScatterItems(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    ScatterProducts(menu.world(), Ids(Data::itemData, IsOfTowns), 3);
    Toast::Add("街中にアイテムが出現しました。");
}

// Works like ScatterItems but with a largest amount of 1, so coins lie singly, while items may
// come in stacks of up to three.
void ScatterCoins(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    ScatterProducts(menu.world(), Ids(Data::itemData, [](auto& i) { return i.IsCoinItem(); }), 1);
    Toast::Add("街中にコインが出現しました。");
}

void ScatterEggs(DebugForm& menu, const Keys& keys) {
    if (!keys.decide || Data::eggData.size() == 0) return;
    CreateEntitiesInTown(menu.world(), [&](Spot at) {
        // The egg is drawn from the size of the table and not through Ids, so egg ids are taken to
        // be row numbers. The check for an empty table above keeps this range from being empty.
        int egg = Random::Rand(Data::eggData.size()), level = Random::Rand(1, 99);
        Appear(menu.world().CreateEgg(at, egg, 0, level), Pop);
    });
    Toast::Add("街中に卵が出現しました。");
}

// All cells get the same material; only the amount is drawn for each one.
void ScatterMaterial(DebugForm& menu, int id) {
    CreateEntitiesInTown(menu.world(), [&](Spot at) {
        Appear(menu.world().CreateMaterial(at, id, Random::Rand(1, 10)), Pop);
    });
    Toast::Add("街中に資源が出現しました。");
}

void DropTreasure(DebugForm& menu, int id) {
    // The return type is spelled out because a lambda would otherwise return the entity by value,
    // and Appear needs the one that is in the world.
    CreateBeforeTownHalls(menu.world(),
                          [&](Spot at) -> Entity& { return menu.world().CreateTreasure(at, id); });
    Toast::Add("タウンホール前に宝箱が出現しました。");
}

void DropEgg(DebugForm& menu, int id) {
    CreateBeforeTownHalls(menu.world(),
                          [&](Spot at) -> Entity& { return menu.world().CreateEgg(at, id, 0, 1); });
    Toast::Add("タウンホール前にタマゴが出現しました。");
}

// Uses the same test as TownItem, so the valid indexes there run from 0 to this count minus 1.
int CountTownItems() { return int(Ids(Data::itemData, NeedsTown).size()); }

ItemData* TownItem(int index) {
    List<int> ids = Ids(Data::itemData, NeedsTown);
    // The cast turns a negative index into a huge number, so one comparison rejects both ends: -1
    // and the count itself give null.
    return size_t(index) < ids.size() ? Data::itemData.Find(ids[index]) : nullptr;
}

void GetTownItem(DebugForm& menu, int index) {
    ItemData* item = TownItem(index);
    auto& towns = menu.Sys<TownSystem>();
    if (!item) return;
    // With several towns the player chooses the target in another form, which gets the item and
    // the amount. Otherwise the item goes to the current town at once, and a result of 0 from
    // AddItem counts as success.
    if (towns.townsCount() > 1)
        menu.Push(CreateItemAddToTownSelect(item, 1));
    else
        Toast::Add(AppData::AddItem(towns.currentTown(), *item, 1) == 0
                       ? "アイテムを 1 個 街へ追加しました。"
                       : "アイテムを追加できませんでした。");
}

void FillLarders(DebugForm& menu, const Keys& keys) {
    constexpr int kMost = 99;
    if (!keys.decide) return;
    // First one of each kind, then the next of each, because stores are small.
    for (int num = 0; num < kMost; num++)
        for (ItemData& item : Data::itemData) {
            // Food is told by its bonus: items of towns that give experience.
            if (!IsOfTowns(item) || item.bonusCategory != ItemData::BONUS_CATEGORY_EXP_GET)
                continue;
            // A kind that the player has not found yet is marked as found before the first piece
            // is stored.
            if (item.isUnfound()) item.Find(true);
            for (Entity& town : menu.world().GetSubSet(ComponentType::Town))
                AppData::AddItem(&town, item, 1);
        }
    menu.Message("食べ物がいっぱいになりました。");
}

// Gives 0 also when there is no current town or no item for this coin type, so the menu can show
// the row at any time.
int CoinsInTown(DebugForm& menu, ItemData::CoinType type) {
    Entity* town = menu.Sys<TownSystem>().currentTown();
    return town && CoinOf(type) ? AppData::GetCoinDeposit(town, *CoinOf(type)) : 0;
}

void ChangeCoins(DebugForm& menu, ItemData::CoinType type, const Keys& keys) {
    constexpr const char* kNoBox[] = {"現在の街に金貨箱がありません",
                                      "現在の街に銀貨箱がありません",
                                      "現在の街に銅貨箱がありません"};
    if (!keys.left && !keys.right) return;
    Entity* town = menu.Sys<TownSystem>().currentTown();
    // kNoBox uses the same index as CoinOf. Without a coin box in the town nothing is changed, and
    // the message names the missing kind. If both keys are set, right wins and 100 coins are
    // added.
    if (!CoinOf(type) || menu.Sys<CoinSystem>().SearchCoinBoxes(town, type).empty())
        Toast::Add(kNoBox[type]);
    else if (keys.right)
        AppData::AddCoinDeposit(town, *CoinOf(type), 100);
    else
        AppData::SubCoinDeposit(town, *CoinOf(type), 100);
}

}  // namespace game
