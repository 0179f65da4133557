#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/screens/screen_ref.h"

// Screens for other players and the service.
namespace game {
class Conquest;
struct Friend;

SubFormRef CreateArenaSelect();
SubFormRef CreateRandomArena();              // against the opponent on the island
SubFormRef CreateTargetArena(int friendId);  // against one from the history
SubFormRef CreateArenaHistory(int page);
SubFormRef CreateArenaResultReward(bool won);
SubFormRef CreateArenaResultPoint(int won);
SubFormRef CreateArenaResultPointSrever(int winCount, int loseCount);  // after attacks by others
SubFormRef CreateArenaResultRequest();
SubFormRef CreateBattleScoreRankingSend();
SubFormRef CreateBattleScoreRankingResult();
SubFormRef CreateBattleScoreHistory();
SubFormRef CreateFriendCallSelect(std::shared_ptr<std::vector<int>> friends,
                                  std::shared_ptr<Conquest> conquest);
SubFormRef CreateFriendThank(int friendId, Entity* town);
SubFormRef CreateFriendPresent(int count);  // thanks from friends
void CheckCreateFriendPresent();            // asks the service for them
void ShowFriendPresent();                   // shows them, if any have arrived
SubFormRef CreateFriendBye(int friendId, const Entity* guest = nullptr);
SubFormRef CreateTrialShopSelect();
SubFormRef CreateTrialShopList(int count, int cost);
SubFormRef CreateFriendMenu();
SubFormRef CreateFriendList();
SubFormRef CreateFriendRequests();
SubFormRef CreateFriendSearch();
SubFormRef CreateFriendInvite(Entity* bed);           // to stay at an inn
SubFormRef CreateFriendApply(const Friend& other);    // sends a friend request
SubFormRef CreateFriendApprove(const Friend& other);  // accepts the request of another player
SubFormRef CreateFriendRefuse(const Friend& other);   // … or refuses it, or ends a friendship
SubFormRef CreateNickname(std::function<SubFormRef()> next = {});
SubFormRef CreateMigration();
SubFormRef CreateSupport();
SubFormRef CreateErrorReport(std::string error);  // after a fault that ends the game
SubFormRef CreateBootReport(std::string error);   // … or that prevents its start

}  // namespace game
