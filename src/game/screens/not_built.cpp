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

SubFormRef CreateArenaSelect() { return NotBuilt(__func__); }
SubFormRef CreateArenaHistory(int) { return NotBuilt(__func__); }
SubFormRef CreateArenaResultReward(bool) { return NotBuilt(__func__); }
SubFormRef CreateArenaResultPoint(int) { return NotBuilt(__func__); }
SubFormRef CreateArenaResultRequest() { return NotBuilt(__func__); }
SubFormRef CreateBattleScoreRankingSend() { return NotBuilt(__func__); }
SubFormRef CreateBattleScoreRankingResult() { return NotBuilt(__func__); }
SubFormRef CreateBattleScoreHistory() { return NotBuilt(__func__); }

}  // namespace game
