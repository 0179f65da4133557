/*
 * Computes prices, titles, match points and progress for several small data tables, and updates
 * their counters. Counters such as stock and purchases live in the table rows next to the columns,
 * so a change is seen by everyone who uses the same row.
 */
#include <algorithm>
#include <climits>
#include <cstdlib>

#include "base/config.h"
#include "base/random.h"
#include "game/common/clock.h"
#include "game/data/balloon_data.h"
#include "game/data/campaign_data.h"
#include "game/data/collection_data.h"
#include "game/data/data.h"
#include "game/data/data_cache.h"
#include "game/data/event_data.h"
#include "game/data/exchange_data.h"
#include "game/data/item_data.h"
#include "game/data/material_shop_data.h"
#include "game/data/monster_data.h"
#include "game/data/pvp_battle_data.h"
#include "game/data/slot_data.h"
#include "game/ecs/save_stream.h"
#include "graphics/graph.h"

// Functions of the smaller tables.
namespace game {

bool BalloonData::CheckFlag(BalloonFlags situation) const {
    int64_t bits = int64_t(situation);
    // Situations above INT_MAX are tested by their upper half in flag2: bit 33 becomes bit 1, the
    // value 2. The cast keeps a negative flag2 from being widened with ones above bit 31.
    return bits <= INT_MAX ? (bits & flag) != 0 : (bits >> 32 & uint32_t(flag2)) != 0;
}

BalloonData* BalloonData::GetRandData(BalloonFlags situation) {
    return Random::PickOr<List<BalloonData*>, BalloonData*>(DataCache::linesFor(situation),
                                                            nullptr);
}

MonsterData* CampaignData::GetDefeatTarget(int num) const {
    return Data::monsterData[clearTerm[num][1]];
}

std::vector<uint8_t> CampaignData::GetSendByteData() const {
    SaveWriter out;
    // The number of counters goes first, with 16 bits, so that a reader knows how many values
    // follow.
    out(AppData::GetDayNumber(), id, int16_t(defeateCount_.size()));
    for (int count : defeateCount_) out(count);
    return {out.bytes().begin(), out.bytes().end()};
}

void CampaignData::ResetData() {
    // One counter for each row of clearTerm, at the same index.
    defeateCount_.assign(clearTerm.size(), 0);
    rewardGet_ = false;
}

void CollectionData::AddStock(int value) {
    stock_ = std::min(stock_ + value, maxStock());
    if (isUnfound()) Find(true);
}
void CollectionData::SubStock(int value) { stock_ = std::max(stock_ - value, 0); }

void EventData::AddExeCount(int num) {
    // The sum is made with 64 bits, since an int could overflow before the limit is applied.
    execNum_ = int(std::min<int64_t>(int64_t(execNum_) + num, INT_MAX));
}
void EventData::SubExeCount(int num) {
    if (Config::DEBUG) execNum_ = std::max(execNum_ - num, 0);
}

void ExchangeData::NewGame() {
    exchangedCount_ = 0;
    if (Check(FLAG_INIT_FIND)) Find(true);
}

int MaterialShopData::GetPrice(int coinType) const {
    // The price depends on the purchases so far and is found in copper first; the other coins are
    // exchanged from it.
    int price = Graph::Easing(priceMin, priceMax, saleEnableCount, purchaseCount_, 0);
    switch (coinType) {
        case ItemData::Gold:
            return ItemData::ExchangeGoldCoin(ItemData::Copper, price, true);
        case ItemData::Silver:
            return ItemData::ExchangeSilverCoin(ItemData::Copper, price, true);
        default:
            return price;
    }
}

PvPBattleData* PvPBattleData::GetData(int rank) { return Data::pvPBattleData[rank]; }
int PvPBattleData::Known(int rank) {
    // The inner max keeps the upper bound at 1 or more, because std::clamp needs bounds that are
    // not reversed.
    return std::clamp(rank, 1, std::max(Data::pvPBattleData.size() - 1, 1));
}

int PvPBattleData::GetExp(bool win, int myrank, int tagetrank) {
    const PvPBattleData& mine = Data::pvPBattleData.Get(myrank);
    // Two points for each rank that the opponent is higher, up to 25. Rank 10 against rank 15
    // gives 10, so a win earns 10 more and a defeat costs 10 less. The limits below keep a win
    // from costing points and a defeat from earning them.
    int bonus = std::clamp(2 * (tagetrank - myrank), 0, 25);
    return win ? std::max(bonus + mine.plusPointBase, 0) : std::min(bonus - mine.minusPointBase, 0);
}

int PvPBattleData::GetRate(int rank, int point) {
    const PvPBattleData& data = Data::pvPBattleData.Get(rank);
    int border = point < 0 ? data.levelDownBorder : data.levelUpBorder;
    // 30 points with a border of 120 give 25 percent. A border of 0 gives 0 instead of a division
    // by zero.
    return border != 0 ? point * 100 / border : 0;
}

std::string SlotData::GetSlotTitle() const {
    if (execScript.empty() || execScript[0].size() < 2) return name;
    std::string title = name, amount = std::to_string(std::abs(execScript[0].back()));
    // Replaces each marker by the last number of the first command without its sign, so -500 is
    // shown as 500. The digits contain no marker, so the loop ends.
    for (size_t at; (at = title.find("<0>")) != title.npos;) title.replace(at, 3, amount);
    return title;
}

}  // namespace game
