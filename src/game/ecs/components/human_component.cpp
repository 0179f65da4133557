#include "game/ecs/components/human_component.h"

#include "game/data/data.h"
#include "game/data/job_data.h"
#include "game/data/job_group_data.h"

namespace game {

const char* const HumanComponent::STATE_NAMES[] = {
    "思考中",     "うろつき中", "採集中",     "運搬中",         "帰宅中",     "工作中",
    "睡眠中",     "探索中",     "帰還中",     "戦闘中",         "ダウン中",   "建築中",
    "救助中",     "見張中",     "輸送中",     "ゲートへ移動中", "街を訪問中", "帰国中",
    "資源補充中", "破壊中",     "動物捕獲中", "採掘中",         "家具利用中", "回復中",
    "農業中",     "宝箱解析中", "レジ待機中", "会計中",         "動物育成中", "研究中",
    "討伐中",     "歓迎中",     "荒地修復中", "偵察中",         "修理中",     "屋外施設利用中",
    "住民消去",   "買い物中",   "調査中",     "収集中",         "遊撃中"};
const char* const HumanComponent::FLAG_NAMES[] = {
    "道がない",   "探索を一周した", "乗馬中",   "汗かき",       "見張り",       "高さ影響なし",
    "荷車",       "捕虜",           "農作業",   "回復する",     "テントを張る", "眠い",
    "討伐",       "派遣休止",       "フレンド", "ダッシュ",     "派遣",         "呼び戻す",
    "お気に入り", "師匠",           "調査",     "常にダッシュ", "遊撃"};
const char* const HumanComponent::FLAG_OMMITS[] = {"道", "探", "馬", "汗", "見", "高", "荷", "捕",
                                                   "農", "回", "テ", "眠", "討", "派", "フ", "ダ",
                                                   "派", "呼", "好", "師", "調", "常", "遊"};

JobData& HumanComponent::job() const { return Data::jobData.Get(jobId); }
JobGroupData* HumanComponent::jobGroup() const { return job().GetJobGroup(); }

}  // namespace game
