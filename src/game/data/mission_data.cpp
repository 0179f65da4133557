/*
 * Runs the changing part of a mission: its goal, its reward and the progress between them. Draw
 * begins a round by fixing goal and reward, SetNowValue then moves progress within that goal, and
 * Complete closes the round and counts it. Goal and reward follow the best town rank at the time
 * of drawing, so a later rank does not change a round in progress.
 */
#include "game/data/mission_data.h"

#include <algorithm>

#include "game/common/app_data.h"
#include "game/common/save_keys.h"
#include "game/data/data.h"
#include "game/data/item_data.h"
#include "game/data/material_data.h"
#include "game/data/monster_data.h"
#include "graphics/graph.h"
#include "language/language.h"

namespace game {

// Passes LT the goal and, for three condition types, a tab and the target's name. A condTarget of
// -1 means any target and gives a general word instead of a table lookup.
std::string MissionData::GetMissionTitle() const {
    std::string arguments = std::to_string(clearBorder_);
    auto target = [&](const auto& table, const char* any) {
        arguments += '\t' + (condTarget == -1 ? std::string(any) : table.Get(condTarget).name);
    };
    if (condType == TYPE_MONSTAER_DEFEAT) target(Data::monsterData, "モンスター");
    if (condType == TYPE_MATERIAL_GET) target(Data::materialData, "資源");
    if (condType == TYPE_ITEM_GET) target(Data::itemData, "ｱｲﾃﾑ");
    return Language::LT(name, arguments);
}

static int ByTownRank(int min, int max) {
    return Graph::Easing(min, max, 99, AppData::Saved(AppData::SAVEI_BEST_TOWN_RANK), 0);
}

int MissionData::LotClearValue() const { return ByTownRank(condValueMin, condValueMax); }
int MissionData::LotRewardAmount() const { return ByTownRank(rewardValueMin, rewardValueMax); }

void MissionData::Draw(bool open) {
    open_ = open;
    complete_ = false;
    clearBorder_ = LotClearValue();
    rewardAmount_ = LotRewardAmount();
    nowValue_ = 0;
}

void MissionData::SetNowValue(int64_t value) {
    // The inner max keeps the upper bound from falling below 0, which std::clamp does not allow.
    nowValue_ = int(std::clamp<int64_t>(value, 0, std::max(clearBorder_, 0)));
}

void MissionData::Complete() {
    // Repeated calls count once per round; Draw clears complete_, so the next round can count
    // again.
    if (!complete_) clearCount_++;
    complete_ = true;
}

void MissionData::NewGame() {
    open_ = complete_ = false;
    clearBorder_ = condValueMax;
    rewardAmount_ = rewardValueMax;
    nowValue_ = 0;
}

}  // namespace game
