// Compares a million draws with probabilities that are computed from the rules.
#include <doctest/doctest.h>

#include <cmath>
#include <map>
#include <numeric>
#include <set>

#include "base/config.h"
#include "game/data/equip_data.h"
#include "game/data/item_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/fixture/realm.h"
#include "game/progress/gacha_system.h"

using namespace game;

namespace {

// The rows are tried in random order, and the first success counts. So the probability of a row is
// its own rate times the probability that all rows before it fail, as an average over all orders.
std::map<int, double> ChanceOfGroups(const Ints2& rows, double& none) {
    // The result maps a group to its average chance, with rates in thousandths. For two groups
    // with a rate of 500 each, the first in order gets 0.5 and the second 0.5 * 0.5 = 0.25. Over
    // both orders each group has 0.375, and none is 0.25, so everything adds up to 1.
    std::map<int, double> chance;
    std::vector<int> order(rows.size());
    // next_permutation reports the end when it wraps round to the ascending order, so the loop has
    // to start there to visit all orders.
    std::iota(order.begin(), order.end(), 0);
    int orders = 0;
    none = 1;
    for (const Ints& row : rows) none *= 1 - row[1] / 1000.0;
    do {
        double left = 1;
        for (int i : order) {
            // Rows that name the same group add up in one entry.
            chance[rows[i][0]] += left * rows[i][1] / 1000.0;
            left *= 1 - rows[i][1] / 1000.0;
        }
        orders++;
    } while (std::ranges::next_permutation(order).found);
    for (auto& [group, sum] : chance) sum /= orders;
    return chance;
}

using Chances = std::map<int, double>;  // by id of the record

// Models one draw: a group is chosen first, then a rank within the group, then a record of both.
// Rates in ranks are thousandths for four ranks from RANK_C upwards, so ranks needs at least four
// entries. What they leave over goes to the rank common.
template <class Record>
Chances ChanceOfPrizes(Table<Record>& table, const BaseGacha& run, const Ints& ranks, int common,
                       bool extra) {
    Chances chance;
    // Splits a part equally among the records of a group and rank. If there are none, the part is
    // dropped here, and the division by sum at the end spreads it over the other prizes.
    auto share = [&](int group, int rank, double part) {
        std::vector<int> ids;
        for (const Record& record : table)
            if (record.group == group && record.rank == rank) ids.push_back(record.id);
        for (int id : ids) chance[id] += part / double(ids.size());
    };
    double none, noneOfExtra;
    for (auto [group, part] : ChanceOfGroups(run.GroupRateTable(), none)) {
        // Ranks are tried one after the other, each with what the ones before it left. With rates
        // of 100 and 200, the first gets 0.1 and the second 0.9 * 0.2 = 0.18 of the group.
        double left = part;
        for (int i = 0; i < 4; i++) {
            share(group, GachaPrize::RANK_C + i, left * ranks[i] / 1000.0);
            left *= 1 - ranks[i] / 1000.0;
        }
        // For jobs common is RANK_C, which already had a share in the loop. Its records then hold
        // the sum of both parts.
        share(group, common, left);
    }
    // The extra table is reached only if all rows of the first one fail, hence the factor none.
    // The extra prizes have RANK_S without a further choice of rank. noneOfExtra only fills the
    // parameter.
    if (extra)
        for (auto [group, part] : ChanceOfGroups(run.GroupSRankExtraRateTable(), noneOfExtra))
            share(group, GachaPrize::RANK_S, none * part);
    double sum = 0;  // a draw without a prize is repeated
    for (auto [id, part] : chance) sum += part;
    // With a sum of 0.8, a part of 0.2 becomes 0.25, the chance among the draws that do give a
    // prize.
    for (auto& [id, part] : chance) part /= sum;
    return chance;
}

// Checks both directions: nothing is drawn that the model does not know, and prizes that were not
// drawn count as 0. The limit is five standard deviations, plus 1 for very rare prizes. A chance
// of 0.01 in 100'000 draws expects 1000 with a sigma of about 31.5, so about 158 more or less is
// accepted.
void Compare(const std::map<int, int>& drawn, const Chances& chances, int draws) {
    for (auto [id, num] : drawn) CHECK(chances.contains(id));
    for (auto [id, chance] : chances) {
        double expected = chance * draws, sigma = std::sqrt(expected * (1 - chance));
        CAPTURE(id);
        auto found = drawn.find(id);
        CHECK(std::abs((found == drawn.end() ? 0 : found->second) - expected) <= 5 * sigma + 1);
    }
}

}  // namespace

TEST_CASE("a million draws match the rates of the tables") {
    Realm realm(7);
    Config::INTERNET = true;  // else some prizes are of no use, and left out
    // Counts by id alone. That is enough because each of these lotteries is compared with a single
    // table of records.
    auto draw = [](GachaType type, int draws) {
        std::map<int, int> drawn;
        for (const GachaPrize& prize : GachaSystem::Lot(type, draws)) drawn[prize.DataId]++;
        return drawn;
    };
    auto run = [](GachaType type) -> const BaseGacha& {
        return *GachaSystem::GetDuringGachaData(type);
    };
    const BaseGacha &jobs = run(GachaType::Job), &gear = run(GachaType::Equip),
                    &chips = run(GachaType::MapChip), &goods = run(GachaType::Item);
    // 700'000 and three times 100'000 make up the million.
    constexpr int kMany = 700'000, kSome = 100'000;
    Compare(draw(GachaType::Job, kMany),
            ChanceOfPrizes(Data::jobData, jobs, jobs.RankRates(), GachaPrize::RANK_C, true), kMany);
    Compare(draw(GachaType::Equip, kSome),
            ChanceOfPrizes(Data::equipData, gear, gear.RankRates(), GachaPrize::RANK_D, true),
            kSome);
    Compare(draw(GachaType::MapChip, kSome),
            ChanceOfPrizes(Data::mapChipData, chips, chips.RankRates(), GachaPrize::RANK_D, true),
            kSome);
    Compare(draw(GachaType::Item, kSome),
            ChanceOfPrizes(Data::itemData, goods, goods.RankRates(), GachaPrize::RANK_D, true),
            kSome);
}

TEST_CASE(
    "a friend's parcel contains one of four kinds, with rates of its own and no extra chance") {
    Realm realm(8);
    // Each kind is expected 5000 times with a standard deviation of about 61, so the limit of 400
    // below is more than six of them.
    constexpr int kDraws = 20'000;
    std::map<int, int> kinds, people;
    for (const GachaPrize& prize : GachaSystem::Lot(GachaType::Friend, kDraws)) {
        kinds[prize.DataType]++;
        if (prize.DataType == DataTypes::Job) people[prize.DataId]++;
    }
    CHECK(kinds.size() == 4);
    for (auto [kind, num] : kinds) CHECK(std::abs(num - kDraws / 4) < 400);
    // The groups come from the job lottery, but the rates of the ranks from the friend lottery.
    // Only the draws that gave a job are compared, so their number replaces kDraws.
    const BaseGacha& jobs = *GachaSystem::GetDuringGachaData(GachaType::Job);
    const Ints& ranks = GachaSystem::GetDuringGachaData(GachaType::Friend)->RankRates();
    Compare(people, ChanceOfPrizes(Data::jobData, jobs, ranks, GachaPrize::RANK_C, false),
            kinds[DataTypes::Job]);
}

TEST_CASE("each lottery has a number and draws from its own tables") {
    Realm realm;
    for (int number = 0; number < 5; number++) {
        CAPTURE(number);
        GachaType type = GachaSystem::DataTypeToGachaType(number);
        CHECK(int(type) == number);
        const BaseGacha* run = GachaSystem::GetDuringGachaData(type);
        REQUIRE(run);
        // Finding the same address by id proves that the current run belongs to the array of its
        // own type.
        CHECK(GachaSystem::GetGachaDataArray(type)->Find(run->id) == run);
        std::set<int> drawn;
        for (const GachaPrize& prize : GachaSystem::GetPossiblePrizeList(type))
            drawn.insert(prize.DataType);
        const auto& tables = GachaSystem::GachaTypePrizeTable.at(type);
        // Comparing sets finds a kind that is missing as well as one that is too many.
        CHECK(drawn == std::set(tables.begin(), tables.end()));
    }
    // These are the numbers next to the valid range of 0 to 4. For them each query has a harmless
    // answer: null, a dash text, a cost of 1 or an empty list.
    for (int number : {-1, 5}) {
        CHECK(int(GachaSystem::DataTypeToGachaType(number)) == -1);
        CHECK(GachaSystem::GetGachaDataArray(GachaType(number)) == nullptr);
        CHECK(GachaSystem::GetDuringGachaData(GachaType(number)) == nullptr);
        CHECK(GachaSystem::GetGachaExplainText(GachaType(number)) == "---");
        CHECK(GachaSystem::GetCoinCost(GachaType(number), 10) == 1);
        CHECK(GachaSystem::DataTypeToGachaLotCount(GachaType(number)).empty());
    }
}

TEST_CASE("the list of prizes is complete, and a lottery without a period or prizes is closed") {
    Realm realm;
    for (GachaType type : {GachaType::Job, GachaType::Equip, GachaType::MapChip, GachaType::Item}) {
        auto listed = GachaSystem::GetPossiblePrizeList(type);
        for (const GachaPrize& prize : GachaSystem::Lot(type, 200))
            CHECK(std::ranges::count(listed, prize) > 0);
    }
    // Checked before the job runs are changed, so that the refusal below can only come from that
    // change.
    CHECK(GachaSystem::CanLot(GachaType::Friend));
    // Month 13 does not occur, so no job run is current. The friend lottery closes too, though its
    // own data is untouched.
    for (BaseGacha& run : Data::gachaJobData) run.startMonth = run.finishMonth = 13;
    CHECK(GachaSystem::GetGachaExplainText(GachaType::Job) == "---");
    CHECK_FALSE(GachaSystem::CanLot(GachaType::Job));
    CHECK_FALSE(GachaSystem::CanLot(GachaType::Friend));
}
