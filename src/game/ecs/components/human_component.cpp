/*
 * Supplies the texts for a person's flags and finds the job record by jobId, through which the job
 * group is reached.
 */
#include "game/ecs/components/human_component.h"

#include "game/data/data.h"
#include "game/data/job_data.h"
#include "game/data/job_group_data.h"

namespace game {

// Bit 14 has no constant in Flag, but its entry keeps the later names in place: FLAG_DASH, 0x8000,
// is bit 15.
const char* const HumanComponent::FLAG_NAMES[] = {
    "道がない",   "探索を一周した", "乗馬中",   "汗かき",       "見張り",       "高さ影響なし",
    "荷車",       "捕虜",           "農作業",   "回復する",     "テントを張る", "眠い",
    "討伐",       "派遣休止",       "フレンド", "ダッシュ",     "派遣",         "呼び戻す",
    "お気に入り", "師匠",           "調査",     "常にダッシュ", "遊撃"};
// Same order as FLAG_NAMES. Bits 13 and 16 share a character.
const char* const HumanComponent::FLAG_OMMITS[] = {"道", "探", "馬", "汗", "見", "高", "荷", "捕",
                                                   "農", "回", "テ", "眠", "討", "派", "フ", "ダ",
                                                   "派", "呼", "好", "師", "調", "常", "遊"};

JobData& HumanComponent::job() const { return Data::jobData.Get(jobId); }
JobGroupData* HumanComponent::jobGroup() const { return job().GetJobGroup(); }

}  // namespace game
