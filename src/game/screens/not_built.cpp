#include "game/screens/open.h"

#include "game/screens/sub_form.h"
#include "language/language.h"

// Screens that nobody has built yet name themselves and close. Whoever builds one takes its line
// away.
namespace game {
namespace {

SubFormRef NotBuilt(std::string_view factory) {
    return MakeDialog(Language::LT("まだ準備中です。\n鍵を探しています。\n(<0>)", factory));
}

}  // namespace

SubFormRef CreateManual() { return NotBuilt(__func__); }
SubFormRef CreateNameChange() { return NotBuilt(__func__); }
SubFormRef CreateReview() { return NotBuilt(__func__); }
SubFormRef CreateTapjoy(int) { return NotBuilt(__func__); }
SubFormRef CreateOstrelInfo() { return NotBuilt(__func__); }
SubFormRef CreateHighscore(std::vector<int>) { return NotBuilt(__func__); }
SubFormRef CreateHighscoreRegister() { return NotBuilt(__func__); }
SubFormRef CreateCapture(const ItemData*) { return NotBuilt(__func__); }
SubFormRef CreateWorldDomination() { return NotBuilt(__func__); }
SubFormRef CreateTownShop() { return NotBuilt(__func__); }
SubFormRef CreateJobShopList() { return NotBuilt(__func__); }
SubFormRef CreateMaterialShopList() { return NotBuilt(__func__); }
SubFormRef CreateMaterialBuy(int, int) { return NotBuilt(__func__); }
SubFormRef CreateCoinTradeShop() { return NotBuilt(__func__); }
SubFormRef CreateBuyerShop() { return NotBuilt(__func__); }
SubFormRef CreateEquipExchange() { return NotBuilt(__func__); }
SubFormRef CreateGacha(GachaType, int) { return NotBuilt(__func__); }
SubFormRef CreateGachaTypeSelect() { return NotBuilt(__func__); }
SubFormRef CreateGachaCountSelect(GachaType) { return NotBuilt(__func__); }
SubFormRef CreateGachaPrizeList(GachaType) { return NotBuilt(__func__); }
SubFormRef CreateEndlessDungeon(Entity*) { return NotBuilt(__func__); }
SubFormRef CreateGuerrillaDungeon(Entity*, std::shared_ptr<Conquest>) { return NotBuilt(__func__); }
SubFormRef CreateArenaSelect() { return NotBuilt(__func__); }
SubFormRef CreateArenaHistory(int) { return NotBuilt(__func__); }
SubFormRef CreateArenaResultReward(bool) { return NotBuilt(__func__); }
SubFormRef CreateArenaResultPoint(int) { return NotBuilt(__func__); }
SubFormRef CreateArenaResultRequest() { return NotBuilt(__func__); }
SubFormRef CreateBattleScoreRankingSend() { return NotBuilt(__func__); }
SubFormRef CreateBattleScoreRankingResult() { return NotBuilt(__func__); }
SubFormRef CreateBattleScoreHistory() { return NotBuilt(__func__); }
SubFormRef CreateFriendCallSelect(std::shared_ptr<std::vector<int>>, std::shared_ptr<Conquest>) {
    return NotBuilt(__func__);
}
SubFormRef CreateFriendThank(int, Entity*) { return NotBuilt(__func__); }
SubFormRef CreateFriendPresent() { return NotBuilt(__func__); }
SubFormRef CreateFriendBye(int) { return NotBuilt(__func__); }
SubFormRef CreateTrialShopSelect() { return NotBuilt(__func__); }
SubFormRef CreateTrialShopList(int, int) { return NotBuilt(__func__); }

}  // namespace game
