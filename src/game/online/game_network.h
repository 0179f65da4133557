#pragma once
#include <optional>

#include "game/main/connect_form.h"

namespace game {
class Entity;

// What the game itself asks of the service: the row in which others see the player, and thanks for
// characters who helped. Questions are put together here and fetched by a worker, see Online().
namespace GameNetwork {

// The player's best town and arena rank; with them whoever is given: the resident who helps
// friends, the state of a campaign, the arena team.
Fetch<bool> UpdateUserGameData(Entity* helperChara, std::optional<Bytes> campaign = {},
                               std::optional<Bytes> team = {});
Fetch<bool> SendCampaignData(int campaignId);
std::string PackDataPvPStringInfo();                                // "win,12|lose,3"
int GetPvPStringInfo(std::string_view info, std::string_view key);  // 0 if it does not say

// One more "thank you" for the owner of a character; asked again after a lost answer, it counts
// once.
Fetch<bool> AddHelperCount(int friendId);
Fetch<int> GetHelperCount();
// Those that came since the last time; they are taken from the row before the player sees them.
Fetch<int> CollectHelperCount();

}  // namespace GameNetwork

}  // namespace game
