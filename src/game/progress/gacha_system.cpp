/*
 * Draws a prize in three steps: a group by the chances of the running lottery, a rank by its
 * rates, then a random prize with that group and rank. GetPossiblePrizeList goes through the same
 * tables without drawing, so CanLot can tell beforehand whether Lot has something to give. The
 * friend lottery passes each draw on to one of the four others, but with its own rank rates. These
 * rules are static and need no system object; the object serves the button in the town, which
 * opens the choice of lotteries.
 */
#include "game/progress/gacha_system.h"

#include <algorithm>

#include "app/touch.h"
#include "base/config.h"
#include "base/deref.h"
#include "base/random.h"
#include "game/common/app_data.h"
#include "game/common/currency.h"
#include "game/data/data.h"
#include "game/data/equip_data.h"
#include "game/data/facility_data.h"
#include "game/data/item_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/economy/holdings.h"
#include "game/economy/valuable_system.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"
#include "game/program/game_save.h"
#include "game/progress/define.h"
#include "game/progress/event_scripts.h"
#include "game/screens/shops/open.h"
#include "game/screens/sub_form.h"
#include "game/view/button_ids.h"
#include "game/view/button_system.h"
#include "game/view/info_system.h"
#include "game/view/number_image.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/touch_kind.h"

namespace game {
namespace {

// A friend draw picks one of these at random. Friend itself must not be listed, or
// GetPossiblePrizeList would call itself without end.
constexpr GachaType kDrawn[] = {GachaType::Job, GachaType::Equip, GachaType::MapChip,
                                GachaType::Item};

struct Lottery {
    int oneCost, tenCost;
    int commonRank;  // used if no rate of a rank hits
    BaseTable* runs;
};
// The type is used as the index without a check, so the rows must keep the order of GachaType, and
// callers make sure first that the lottery exists. The friend row needs no common rank, because
// Lot hands its draws to the other types before a rank is chosen.
const Lottery& LotteryOf(GachaType type) {
    using namespace Define;
    static const Lottery kLotteries[] = {
        {GACHA_JOB_ONE_TIME_COST, GACHA_JOB_TEN_TIMES_COST, GachaPrize::RANK_C,
         &Data::gachaJobData},
        {GACHA_EQUIP_ONE_TIME_COST, GACHA_EQUIP_TEN_TIMES_COST, GachaPrize::RANK_D,
         &Data::gachaEquipData},
        {GACHA_CHIP_ONE_TIME_COST, GACHA_CHIP_TEN_TIMES_COST, GachaPrize::RANK_D,
         &Data::gachaChipData},
        {GACHA_ITEM_ONE_TIME_COST, GACHA_ITEM_TEN_TIMES_COST, GachaPrize::RANK_D,
         &Data::gachaItemData},
        {GACHA_FRIEND_ONE_TIME_COST, GACHA_FRIEND_TEN_TIMES_COST, -1, &Data::gachaFriendData},
    };
    return kLotteries[size_t(type)];
}

constexpr int kFirstRank = GachaPrize::RANK_C;  // the first rate; the last one is for rank S

// Tries the rows in random order, each with its own chance. −1: no row was chosen.
int LotGroup(Ints2 groupRateTable) {
    // The table is passed by value, since shuffling must not change the order in the game data.
    Random::Shuffle(groupRateTable);
    // The chances need not add up to 1000. Two rows of 500 both miss in a quarter of the draws,
    // and the result is then −1.
    for (const Ints& row : groupRateTable)
        if (Random::Hits1000(row[1])) return row[0];
    return -1;
}

// The rates are tried from the lowest rank upwards, and a later one counts only if all before it
// missed. With 100 and 100 the second rank comes in 9% of the draws, not in 10%. Index 0 is
// RANK_C, so the ranks must be consecutive numbers.
int LotRank(const Ints& rates, int otherwise) {
    for (size_t i = 0; i < rates.size(); i++)
        if (Random::Hits1000(rates[i])) return kFirstRank + int(i);
    return otherwise;
}

// The prizes of one lottery, by group and rank.
class Prizes {
  public:
    // Reads the whole table once, so that the many draws of one Lot call need only the short
    // entries. The records must implement IGroup and IRank: a failed cast to a reference throws.
    explicit Prizes(int dataType) : dataType_(dataType) {
        const BaseTable& table = *Data::GetData(dataType);
        // Without a service, no friend's champion comes.
        auto isOfUse = [](const BaseData& record) {
            // The cast gives null for records of the other tables, and these are kept.
            auto* chip = dynamic_cast<const MapChipData*>(&record);
            return Config::INTERNET || !chip || !chip->facilityData().forFriend();
        };
        for (int id = 0; id < table.size(); id++)
            if (const BaseData* record = table.Find(id); record && isOfUse(*record))
                entries_.push_back({dynamic_cast<const IGroup&>(*record).group,
                                    dynamic_cast<const IRank&>(*record).rank, id});
    }
    std::vector<GachaPrize> Of(int group, int rank) const {
        std::vector<GachaPrize> prizes;
        for (const Entry& entry : entries_)
            if (entry.group == group && entry.rank == rank)
                prizes.push_back({dataType_, entry.id, rank});
        return prizes;
    }

  private:
    struct Entry {
        int group, rank, id;
    };
    int dataType_;
    std::vector<Entry> entries_;
};

// A friend draw takes the groups from the lottery that was picked, but the rank rates from the
// friend lottery. So both must be running.
const Ints& RankRates(const BaseGacha& running, bool isFriendGacha) {
    return isFriendGacha ? Deref(GachaSystem::GetDuringGachaData(GachaType::Friend)).RankRates()
                         : running.RankRates();
}

std::optional<GachaPrize> LotPrize(const Prizes& from, int commonRank, const BaseGacha& running,
                                   bool isFriendGacha) {
    // If no group hits, an ordinary draw gets a second chance in the extra table, where the rank
    // is fixed at S. A friend draw doesn't. The result is empty if no group was found or if the
    // group has no prize of the chosen rank; Lot then tries again.
    int group = LotGroup(running.GroupRateTable()), rank = -1;
    if (group == -1 && !isFriendGacha) {
        group = LotGroup(running.GroupSRankExtraRateTable());
        rank = GachaPrize::RANK_S;
    }
    if (group == -1) return std::nullopt;
    if (rank == -1) rank = LotRank(RankRates(running, isFriendGacha), commonRank);
    std::vector<GachaPrize> prizes = from.Of(group, rank);
    if (prizes.empty()) return std::nullopt;
    return Random::Pick(prizes);
}

}  // namespace

// ---- The rules

const std::map<GachaType, std::vector<int>> GachaSystem::GachaTypePrizeTable = {
    {GachaType::Job, {DataTypes::Job}},
    {GachaType::Equip, {DataTypes::Equip}},
    {GachaType::MapChip, {DataTypes::MapChip}},
    {GachaType::Item, {DataTypes::Item}},
    {GachaType::Friend, {DataTypes::Job, DataTypes::Equip, DataTypes::MapChip, DataTypes::Item}},
};

// The keys of the prize table decide which numbers are valid. GetGachaDataArray uses the same
// test, and most functions below rely on it.
GachaType GachaSystem::DataTypeToGachaType(int type) {
    return GachaType(GachaTypePrizeTable.contains(GachaType(type)) ? type : -1);
}
BaseTable* GachaSystem::GetGachaDataArray(GachaType type) {
    return GachaTypePrizeTable.contains(type) ? LotteryOf(type).runs : nullptr;
}

int GachaSystem::GetBaseCoinCost(GachaType type, int count) {
    if (!GetGachaDataArray(type)) return 0;
    // Each count other than Ten has the price of a single draw.
    return count == Ten ? LotteryOf(type).tenCost : LotteryOf(type).oneCost;
}
int GachaSystem::GetCoinCost(GachaType type, int count) {
    return AppData::DiscountCoinCost(GetBaseCoinCost(type, count));
}

int GachaSystem::DataTypeToGachaCurrency(GachaType type) {
    if (!GetGachaDataArray(type)) return -1;
    return type == GachaType::Friend ? AppData::CURRENCY_TICKET : AppData::CURRENCY_COIN;
}

std::span<const GachaSystem::LotCount> GachaSystem::DataTypeToGachaLotCount(GachaType type) {
    static constexpr LotCount kCounts[] = {One, Ten};
    if (!GetGachaDataArray(type)) return {};
    // The friend lottery offers only the first entry, One. The array is static because the
    // returned span points into it.
    return std::span(kCounts).first(type == GachaType::Friend ? 1 : 2);
}

BaseGacha* GachaSystem::GetDuringGachaData(GachaType type) {
    const BaseTable* runs = GetGachaDataArray(type);
    // Goes backwards, so the highest id wins if two runs overlap. For an unknown type the loop
    // starts at −1 and ends at once. Ids without a record are skipped.
    for (int id = runs ? runs->size() - 1 : -1; id >= 0; id--)
        if (auto* run = dynamic_cast<BaseGacha*>(runs->Find(id)); run && run->IsDuring())
            return run;
    return nullptr;
}

std::string GachaSystem::GetGachaExplainText(GachaType type) {
    const BaseGacha* running = GetDuringGachaData(type);
    return running ? running->explain : "---";
}

bool GachaSystem::CanLot(GachaType type) {
    if (type != GachaType::Friend) return !GetPossiblePrizeList(type).empty();
    // Lot picks one of the four at random, so a single one without prizes is enough to refuse the
    // draw.
    return GetDuringGachaData(type) && std::ranges::all_of(kDrawn, [](GachaType drawn) {
               return !GetPossiblePrizeList(drawn, true).empty();
           });
}

std::vector<GachaPrize> GachaSystem::Lot(GachaType type, int count, bool isFriendGacha) {
    constexpr int kPatience = 1000;
    std::vector<GachaPrize> prizes;
    if (type == GachaType::Friend) {
        while (int(prizes.size()) < count)
            prizes.push_back(Lot(Random::Pick(kDrawn), 1, true).at(0));
        return prizes;
    }
    const BaseGacha& running = Deref(GetDuringGachaData(type));
    const Lottery& lottery = LotteryOf(type);
    Prizes from(GachaTypePrizeTable.at(type).front());
    // A miss doesn't shorten the result; the draw is repeated. The counter starts anew after each
    // prize. At the 1000th miss in a row the prize comes from the list of all possible ones,
    // regardless of the rates, which ends the loop. That list must not be empty, which is why
    // CanLot comes first.
    for (int misses = 0; int(prizes.size()) < count;) {
        auto prize = LotPrize(from, lottery.commonRank, running, isFriendGacha);
        if (!prize && ++misses < kPatience) continue;
        if (!prize)  // the tables have almost no prizes for these rates
            prize = Random::Pick(GetPossiblePrizeList(type, isFriendGacha));
        prizes.push_back(*prize);
        misses = 0;
    }
    return prizes;
}

std::vector<GachaPrize> GachaSystem::GetPossiblePrizeList(GachaType type, bool isFriendGacha) {
    std::vector<GachaPrize> prizes;
    auto add = [&](const std::vector<GachaPrize>& more) {
        prizes.insert(prizes.end(), more.begin(), more.end());
    };
    if (type == GachaType::Friend) {
        for (GachaType drawn : kDrawn) add(GetPossiblePrizeList(drawn, true));
        return prizes;
    }
    const BaseGacha* running = GetDuringGachaData(type);
    if (!running) return prizes;
    Prizes from(GachaTypePrizeTable.at(type).front());
    const Ints& rankRates = RankRates(*running, isFriendGacha);
    // Rows and rates of 0 can't hit, so their prizes are left out.
    for (const Ints& row : running->GroupRateTable()) {
        if (row[1] <= 0) continue;
        // RANK_D has no rate of its own. It is what LotRank returns when all rates miss, so it is
        // added separately. For jobs the common rank is RANK_C, which has a rate.
        if (type != GachaType::Job) add(from.Of(row[0], GachaPrize::RANK_D));
        for (size_t i = 0; i < rankRates.size(); i++)
            if (rankRates[i] > 0) add(from.Of(row[0], kFirstRank + int(i)));
    }
    // As in LotPrize, the extra table doesn't count for friend draws.
    if (!isFriendGacha)
        for (const Ints& row : running->GroupSRankExtraRateTable())
            if (row[1] > 0) add(from.Of(row[0], GachaPrize::RANK_S));
    return prizes;
}

int GachaSystem::GetPrizeEarnNum(const GachaPrize& prize) {
    return prize.DataType == DataTypes::MapChip ? Data::mapChipData.Get(prize.DataId).gachaEarnNum
                                                : 1;
}

// ---- The button

void GachaSystem::Init(World& world) {
    world.AddEventHandler<&GachaSystem::OnButtonTouch>(EventType::ButtonTouch, this);
}

bool GachaSystem::NeedsDraw() { return enabled() && AppData::IsTopFormGame(); }

void GachaSystem::Draw(Graphics& g) {
    if (!AppData::CheckStartFlag(AppData::GachaStart)) return;
    const auto& bars = world().system<InfoSystem>();
    constexpr int kSize = 33;
    int top = bars.GetTopY();
    DrawTouchButton(g, Sprites(AppData::RSRES_GAME), RESGAME_SEB_GACHA_BUTTON_X4, 1, top - kSize,
                    {.kind = ID_BUTTON,
                     .value = VALUE_UI_BUTTON | ButtonIds::Gacha,
                     .sprite = {.frame = 0, .scale = 25},
                     .touch = bars.LiftedTouch({}, {1, top - kSize, kSize, kSize})});
    if (!AppData::IsPriorityDrawing()) return;
    // The number of single job draws that the player can pay for: 1200 coins at a price of 500
    // show 2.
    if (int draws = AppData::GetCoin() / GetCoinCost(GachaType::Job, One); draws > 0)
        DrawNumberCircle(g, 7, top - 7, draws, 0, 50);
    int tickets = 0;
    // Friend must stay the last value of the type, or the tickets of later ones would be missing
    // from the sum.
    for (int type = 0; type <= int(GachaType::Friend); type++)
        tickets += AppData::GetGachaTicketsNum(type);
    if (tickets > 0) DrawNumberCircle(g, 27, top - 7, tickets, 1, 50);
}

void GachaSystem::OnButtonTouch(const TouchEvent& e, Entity*) {
    // The value must be composed as in Draw, or the click isn't recognised.
    if (ButtonSystem::GetClicked(e) == (VALUE_UI_BUTTON | ButtonIds::Gacha))
        AppData::Push(CreateGachaTypeSelect());
}

}  // namespace game
