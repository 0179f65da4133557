/*
 * Works out the current campaign from the day number alone: the campaigns follow each other in
 * table order and then start again. Update enters the next one when the day leaves the current
 * range, and Enter settles the previous campaign and decides whether old progress is kept. The
 * static functions find the running campaign through the main world and count its monsters, line
 * by line of clearTerm. The player's own counts are kept in the campaign, and those of friends are
 * summed up on each request.
 */
#include "game/progress/friend_campaign_system.h"

#include <algorithm>
#include <functional>

#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/save_keys.h"
#include "game/data/campaign_data.h"
#include "game/data/data.h"
#include "game/data/script.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/online/game_friend.h"
#include "game/online/my_friend.h"
#include "game/progress/delayed_events.h"
#include "game/progress/event_scripts.h"
#include "game/progress/terms.h"

namespace game {
namespace {

// A line holds the script code, then the monster. GivePrize reads the number to reach from index
// 2.
bool Asks(const Ints& term, int monsterId) {
    return term.size() > 1 && term[0] == Script::FriendMonsterNum && term[1] == monsterId;
}

// A prize that the player has won and not fetched
void GivePrize(CampaignData& campaign) {
    if (campaign.IsRewardGet()) return;
    std::vector<int> friends = FriendCampaignSystem::GetFriendToatlDefeat(campaign);
    // Each line must be reached by the player and his friends together. With 100 to reach, 60 of
    // his own and 40 of theirs are enough.
    for (size_t i = 0; i < campaign.clearTerm.size(); i++)
        if (campaign.defeateCount()[i] + friends[i] < campaign.clearTerm[i][2]) return;
    campaign.ReceiveReward();
    AppData::ExecDelayEvent(campaign.bonusScript);
}

}  // namespace

void FriendCampaignSystem::Init(World&) {
    // If SetEventData finds no campaign, these values stay: there is no current campaign, and the
    // rest time is 0.
    eventId_ = -1;
    startDay_ = endDay_ = 0;
    SetEventData();
}

void FriendCampaignSystem::SetEventData() {
    int today = AppData::GetDayNumber(), cycle = 0;
    for (const CampaignData& campaign : Data::campaignData) cycle += campaign.periodOfTime;
    // Without a valid day the current campaign stays as it is. The check of the cycle also
    // prevents a division by zero below.
    if (today == -1 || cycle < 1) return;
    // The second modulo brings negative days into the range: day −3 in a cycle of 10 gives 7.
    int day = (today % cycle + cycle) % cycle;
    for (CampaignData& campaign : Data::campaignData) {
        // With periods of 3 and 4 days, day 12 is day 5 of the cycle. The first period leaves 2,
        // which is within the second, so that one started on day 10 and ends before day 14.
        if (day < campaign.periodOfTime) return Enter(campaign, today - day);
        day -= campaign.periodOfTime;
    }
}

// A campaign that comes again starts at 0. Only if it is the one before the current one it keeps
// its progress, because then the clock was set back or is right again.
void FriendCampaignSystem::Enter(CampaignData& campaign, int startDay) {
    // Both are references, so the assignments below change the saved values directly.
    int& entered = AppData::Saved(AppData::SAVEI_ENTRY_CAMPAIGN_ID);
    int& before = AppData::Saved(AppData::SAVEI_ENTRY_CAMPAIGN_ID_BACKUP);
    CampaignData* last = Data::campaignData.Find(entered);
    if (last && last != &campaign && AppData::CheckStartFlag(AppData::Campaign)) GivePrize(*last);
    // After a restart within the same campaign nothing changes here. From 3 to 4, with 2 before,
    // campaign 4 is reset and 3 becomes the one before. If the clock then goes back to 3, its
    // progress is kept.
    if (campaign.id != entered) {
        if (campaign.id != before) campaign.ResetData();
        before = entered;
    }
    entered = eventId_ = campaign.id;
    startDay_ = startDay;
    // The first day that no longer belongs to the campaign.
    endDay_ = startDay + campaign.periodOfTime;
}

bool FriendCampaignSystem::NeedsUpdate(int) {
    return enabled() && AppData::CheckStartFlag(AppData::Campaign);
}

void FriendCampaignSystem::Update(int) {
    constexpr int kSeldom = 30;
    int today = AppData::GetDayNumber();
    // While both limits are 0, each day number is outside the range, so a start that failed is
    // tried again here.
    if (today >= endDay_ || today < startDay_) SetEventData();
    // The conditions are checked on every 30th update only, so clearAnnounce_ can be late by some
    // updates.
    if (++loopCounter_ % kSeldom) return;
    const CampaignData* campaign = GetCurrentCampaignData();
    clearAnnounce_ = campaign && !campaign->IsRewardGet() && CheckClear();
}

CampaignData* FriendCampaignSystem::GetCurrentCampaignData() const {
    return eventId_ == -1 ? nullptr : Data::campaignData.Find(eventId_);
}

int64_t FriendCampaignSystem::GetRestCampaignTime() const {
    if (endDay_ == 0) return 0;
    return std::max<int64_t>(AppData::GetDateForDayNumber(endDay_) - AppData::GetTimeSeconds() - 1,
                             0);
}

bool FriendCampaignSystem::CheckClear() const {
    const CampaignData* campaign = GetCurrentCampaignData();
    return campaign && AppData::CheckStartFlag(AppData::Campaign) &&
           AppData::CheckTerm(campaign->clearTerm, true);
}

// ---- Counting the monsters

CampaignData* FriendCampaignSystem::Running() {
    if (!AppData::CheckStartFlag(AppData::Campaign)) return nullptr;
    // The static callers have no system at hand. The result is null if the main world has none.
    const auto* system = Worlds::Instance().Main.findSystem<FriendCampaignSystem>();
    return system ? system->GetCurrentCampaignData() : nullptr;
}

bool FriendCampaignSystem::IsCampaignTargetMonster(int monsterId) {
    const CampaignData* campaign = Running();
    return campaign && std::ranges::any_of(campaign->clearTerm,
                                           [=](const Ints& term) { return Asks(term, monsterId); });
}

void FriendCampaignSystem::AddDefeat(int monsterId, int count) {
    CampaignData* campaign = Running();
    if (!campaign) return;
    // There is no break: if two lines ask for the same monster, both get the count.
    // GetDefeatForMonsterId reports only the first of them.
    for (size_t i = 0; i < campaign->clearTerm.size(); i++)
        if (Asks(campaign->clearTerm[i], monsterId)) campaign->AddDefeatCount(int(i), count);
}

int FriendCampaignSystem::GetDefeatForMonsterId(int monsterId) {
    const CampaignData* campaign = Running();
    if (!campaign) return 0;
    for (size_t i = 0; i < campaign->clearTerm.size(); i++)
        if (Asks(campaign->clearTerm[i], monsterId))
            return campaign->defeateCount()[i] + GetFriendToatlDefeat(*campaign)[i];
    return 0;
}

// Gives one sum per line of clearTerm, in the same order. Friends who take no part add nothing. A
// friend's defeatCount needs at least as many numbers as there are lines, because transform reads
// one for each sum.
std::vector<int> FriendCampaignSystem::GetFriendToatlDefeat(const CampaignData& campaign) {
    std::vector<int> sums(campaign.clearTerm.size());
    for (const Friend& other : MyFriend::GetInstance().friendList())
        if (const auto* part = GameFriendManager::GetInstance().GetPartIn(campaign, other.friendId))
            std::ranges::transform(sums, part->defeatCount, sums.begin(), std::plus());
    return sums;
}

}  // namespace game
