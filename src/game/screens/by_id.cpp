/*
 * Opens a screen from nothing but its type number. The number is looked up in a fixed table of
 * factory functions, and the matching factory builds the screen.
 */
#include "game/screens/open.h"
#include "game/screens/screen_table.h"
#include "game/screens/sub_form.h"

// Menus name a screen by its number. Screens that need more than that are not to be had this way.
namespace game {

SubFormRef CreateById(int type) {
    // `create` is a plain function pointer without parameters, so a factory that takes arguments
    // does not fit in a row, even if they all have defaults.
    constexpr struct {
        int type;
        SubFormRef (*create)();
    } kScreens[] = {
        {TYPE_CONFIG, CreateConfig},
        {TYPE_MANUAL, CreateManual},
        {TYPE_SAVE, CreateSave},
        {TYPE_BUILD, CreateBuild},
        {TYPE_MENU, CreateMenu},
        {TYPE_OSTREL_INFO, CreateOstrelInfo},
        {TYPE_HIGHSCORE_RESIGSTER, CreateHighscoreRegister},
        {TYPE_TROPHY, CreateTrophy},
        {TYPE_MISSION_SELECT, CreateMissionSelect},
        {TYPE_VALUABLE_LIST, CreateValuableListShop},
        {TYPE_EXIT, CreateExit},
        {TYPE_BATTLE_SCORE_SEND, CreateBattleScoreRankingSend},
        {TYPE_CAMPAIGN, CreateCampaign},
        {TYPE_JOB_SHOP_LIST, CreateJobShopList},
        {TYPE_MATERIAL_SHOP_LIST, CreateMaterialShopList},
        {TYPE_TRIAL_SHOP_SELECT, CreateTrialShopSelect},
        {TYPE_ARENA_SELECT, CreateArenaSelect},
        {TYPE_NAME_CHANGE, CreateNameChange},
        {TYPE_INHERIT_SELECT, CreateInheritSelect},
        {TYPE_COIN_TRADE_SHOP, CreateCoinTradeShop},
        {TYPE_SLOT_HOUSE, CreateSlotHouse},
        {TYPE_EQUIP_EXCHANGE, CreateEquipExchange},
        {TYPE_MONSTER_LIST, CreateMonsterList},
        {TYPE_BUYER_SHOP, CreateBuyerShop},
    };
    // The first row with the number wins, so a second row with the same number would never be
    // used.
    for (const auto& screen : kScreens)
        if (screen.type == type) return screen.create();
    // An unknown number gives null, which callers have to expect.
    return nullptr;
}

}  // namespace game
