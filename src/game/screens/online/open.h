#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/screens/screen_ref.h"

// Other players and the service.
namespace game {
class Conquest;
struct Friend;

SubFormRef CreateArenaSelect();
SubFormRef CreateRandomArena();              // against whoever stands on the island
SubFormRef CreateTargetArena(int friendId);  // … whom one remembers
SubFormRef CreateArenaHistory(int page);
SubFormRef CreateArenaResultReward(bool won);
SubFormRef CreateArenaResultPoint(int won);
SubFormRef CreateArenaResultPointSrever(int winCount, int loseCount);  // of attacks by others
SubFormRef CreateArenaResultRequest();
SubFormRef CreateBattleScoreRankingSend();
SubFormRef CreateBattleScoreRankingResult();
SubFormRef CreateBattleScoreHistory();
SubFormRef CreateFriendCallSelect(std::shared_ptr<std::vector<int>> friends,
                                  std::shared_ptr<Conquest> conquest);
SubFormRef CreateFriendThank(int friendId, Entity* town);
SubFormRef CreateFriendPresent(int count);  // thanks that have come
void CheckCreateFriendPresent();            // asks for them, and shows them if there are any
SubFormRef CreateFriendBye(int friendId);
SubFormRef CreateTrialShopSelect();
SubFormRef CreateTrialShopList(int count, int cost);
SubFormRef CreateFriendMenu();
SubFormRef CreateFriendList();
SubFormRef CreateFriendRequests();
SubFormRef CreateFriendSearch();
SubFormRef CreateFriendInvite(Entity* bed);           // to stay at an inn
SubFormRef CreateFriendApply(const Friend& other);    // asks for friendship
SubFormRef CreateFriendApprove(const Friend& other);  // … which the other has asked for
SubFormRef CreateFriendRefuse(const Friend& other);   // … or ends it
SubFormRef CreateNickname(std::function<SubFormRef()> next = {});
SubFormRef CreateMigration();
SubFormRef CreateSupport();
SubFormRef CreateErrorReport(std::string error);  // the last screen of a game that has failed
SubFormRef CreateBootReport(std::string error);   // … and of one that could not begin

}  // namespace game
