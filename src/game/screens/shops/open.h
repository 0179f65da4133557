#pragma once
#include <memory>
#include <vector>

#include "game/screens/screen_ref.h"

// Screens for items, shops and the lottery.
namespace game {
struct ApplyTask;
enum class GachaType;

enum ItemBoxTab {
    ITEM_BOX_TAB_GENERAL_ITEM,
    ITEM_BOX_TAB_ITEM,
    ITEM_BOX_TAB_EQUIP,
    ITEM_BOX_TAB_SKILL,
    ITEM_BOX_TAB_END,
};
enum ItemBoxMode {
    ITEM_BOX_MODE_NORMAL,       // to look at things, use them or give them to residents
    ITEM_BOX_MODE_EQUIP,        // the result is a piece for `equipSlot`
    ITEM_BOX_MODE_BLACK_SMITH,  // a piece for the smithy
    ITEM_BOX_MODE_EGG_HATCH,    // food for the egg `who`, added to `feed`
};
struct ItemBoxOptions {
    int tab = ITEM_BOX_TAB_GENERAL_ITEM, mode = ITEM_BOX_MODE_NORMAL;
    Entity* who = nullptr;  // the person or egg that gets it
    int equipSlot = -1;     // … and the slot for it
    FeedList feed = {};     // chosen before
    bool townSwitch = true;
};
SubFormRef CreateItemBox(ItemBoxOptions options = {});
SubFormRef CreateShopSelect();
SubFormRef CreateTownShop();
SubFormRef CreateJobShopList();
SubFormRef CreateMaterialShopList();
SubFormRef CreateMaterialBuy(int itemId, int num);
SubFormRef CreateCoinTradeShop();
SubFormRef CreateBuyerShop();
SubFormRef CreateEquipExchange();
SubFormRef CreateValuableListMenu();
SubFormRef CreateValuableListShop();
SubFormRef CreateValuableConfirm(int id);
SubFormRef CreateGacha(GachaType type, int count);
SubFormRef CreateGachaResult();  // empty: the draw shows its own prizes
SubFormRef CreateGachaTypeSelect();
SubFormRef CreateGachaCountSelect(GachaType type);
SubFormRef CreateGachaPrizeList(GachaType type);
SubFormRef CreateDeliveryNotice(std::vector<std::shared_ptr<ApplyTask>> delivery);

}  // namespace game
