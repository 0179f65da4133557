/*
 * Builds the screens for parties, surveys, treasure and campaigns. Each function returns its
 * screen as a SubFormRef, so a caller can open one without knowing the class behind it.
 */
#pragma once
#include <memory>
#include <queue>
#include <string_view>
#include <vector>

#include "game/screens/screen_ref.h"

// Screens for parties, and for what they find.
namespace game {
// Names are enough here for references and shared pointers. A caller that fills the queue for
// CreateTreasureBoxOpen must include the full TreasureResult itself.
class BossConquest;
class Conquest;
struct MonsterData;
struct SurveyResult;
struct TreasureResult;

SubFormRef CreateDeparture(int mode, std::vector<Entity*> residents,
                           std::vector<Entity*> supporters);
SubFormRef CreateBossConquestDeparture(const BossConquest& conquest);
SubFormRef CreateConquestMemberSelect(std::shared_ptr<Conquest> conquest);
SubFormRef CreateEndlessDungeon(Entity* entrance);
SubFormRef CreateGuerrillaDungeon(Entity* entrance);
SubFormRef CreateBossBattleStart(const MonsterData& boss);
SubFormRef CreateTreasureBoxOpen(std::string_view title, std::queue<TreasureResult> results);
SubFormRef CreateSurveySelect(Entity* surveyor, int xi, int yi);
SubFormRef CreateSurveyResult(const SurveyResult& result);
SubFormRef CreateReturnFromSurvey(Entity* surveyor);
SubFormRef CreateCampaign();
SubFormRef CreateCampaignReward(int campaignId);
SubFormRef CreateCampaignDefeatList(int campaignId, int number);  // of one of its targets

}  // namespace game
