#include "game/progress/friend_campaign_system.h"

namespace game {

void FriendCampaignSystem::Init(World&) {}

bool FriendCampaignSystem::NeedsUpdate(int) { return false; }

void FriendCampaignSystem::Update(int) {}

bool FriendCampaignSystem::NeedsDraw() { return false; }

void FriendCampaignSystem::Draw(morvo::Graphics&) {}

bool FriendCampaignSystem::NeedsDrawDynamic() { return false; }

void FriendCampaignSystem::DrawDynamic(morvo::Graphics&) {}

}  // namespace game
