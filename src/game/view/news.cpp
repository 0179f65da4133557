/*
 * Counts entries of the game's data tables that are found and still marked as new, for the marks
 * and numbers on menus. Things that can be possessed go through CountOwned, which also asks what
 * the current town of the main world holds. Research subjects and buildings use Count directly,
 * since no stock belongs to them.
 */
#include "game/view/news.h"

#include "game/data/data.h"
#include "game/data/equip_data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/research_data.h"
#include "game/data/skill_data.h"
#include "game/economy/trade.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/town/town_system.h"
#include "game/view/button_ids.h"

namespace game {
namespace {

// Each entry adds 0 or 1. isMeant is asked last, so the costlier check of the stock in CountOwned
// only runs for entries that are found and new.
template <class T, class Test>
int Count(Table<T>& table, Test isMeant) {
    int count = 0;
    for (const T& data : table) count += data.isFound() && data.isNew() && isMeant(data);
    return count;
}

// A thing that was found does not count while the player has none of it.
template <class T, class Test>
int CountOwned(Table<T>& table, Test isMeant) {
    const Entity* town = Worlds::Instance().Main.system<TownSystem>().currentTown();
    return Count(table,
                 [&](const T& data) { return isMeant(data) && AppData::GetHeld(town, data) > 0; });
}

}  // namespace

int CountNews(int subMenuId) {
    switch (subMenuId) {
        case SubMenuIds::GrobalItem:
            return CountOwned(Data::itemData, [](const ItemData& item) {
                return item.category == ItemData::CATEGORY_GLOBAL_ITEM &&
                       item.type == ItemData::TYPE_ITEM;
            });
        case SubMenuIds::ItemBox:
            return CountOwned(Data::itemData, [](const ItemData& item) {
                // Other items of this category are left out, so a new one that is neither food nor
                // a coin item does not raise the number.
                return item.category == ItemData::CATEGORY_ITEM &&
                       (item.IsFood() || item.IsCoinItem());
            });
        case SubMenuIds::Equipment:
            return CountOwned(Data::equipData, [](const EquipData& equip) {
                return !equip.Check(EquipData::FLAG_EMPTY);
            });
        case SubMenuIds::Skill:
            return CountOwned(Data::skillData, [](const SkillData&) { return true; });
        // Other rows of the menu have no news, so callers may pass any id.
        default:
            return 0;
    }
}

bool HasNewSubjects() {
    return Count(Data::researchData, [](const ResearchData&) { return true; }) > 0;
}

int CountNewBuildings() {
    // Map chips that the player cannot place are in the same table and must not count.
    return Count(Data::mapChipData,
                 [](const MapChipData& chip) { return chip.Check(MapChipData::FLAG_PLACABLE); });
}

}  // namespace game
