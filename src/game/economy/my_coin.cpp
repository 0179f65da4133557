/*
 * Keeps the diamonds as a list of sets, with a log of the changes. AddCoin and UseCoin change the
 * sets and then call AddLog, which reads the new balance itself; a negative amount in one becomes
 * a positive one in the other. LoadGame replaces both lists from a save and then calls
 * UpdateExpiration, which marks the sets that are too old. Marked or empty sets stay in the list
 * but no longer count. The free set must stay at index 0, since the code takes front() without a
 * test.
 */
#include "game/economy/my_coin.h"

#include <algorithm>
#include <limits>

#include "base/calendar.h"
#include "base/clock_time.h"
#include "base/config.h"
#include "base/errors.h"
#include "base/log.h"
#include "io/stream_util.h"
#include "language/language.h"

namespace game {
namespace {

constexpr int64_t kDayMillis = 86'400'000;

int64_t LocalMidnight(int64_t time) {
    JCalendar day(time);
    day.Set(day.Get(JCalendar::YEAR), day.Get(JCalendar::MONTH), day.Get(JCalendar::DATE), 0, 0);
    return day.GetTimeInMillis() / 1000 * 1000;
}

// Limits a 64-bit result to the range from 0 to 2147483647. Callers negate in 64 bits first: the
// smallest int becomes 2147483648, which does not fit in an int, and is cut to 2147483647 here.
int Saturated(int64_t value) {
    return int(std::clamp<int64_t>(value, 0, std::numeric_limits<int32_t>::max()));
}

}  // namespace

MyCoin& MyCoin::GetInstance() {
    constexpr int kHalfAYear = 180;
    // Decided at the first call and then fixed until the program ends: a later change of language
    // does not alter the expiry.
    bool expires = Config::APPLI_TYPE == Config::APPLITYPE_ANDROID && Language::Japanese();
    static MyCoin coin(expires ? kHalfAYear : -1);
    return coin;
}

MyCoin::MyCoin(int expireDays) : expireDays_(expireDays) { NewGame(); }

void MyCoin::NewGame() {
    sets_.assign(1, CoinSet{.PurchaseTime = ClockTime::GetTime()});
    log_.clear();
}

void MyCoin::AddCoin(int num, int logType, const Product* product) {
    if (num == 0) return;
    if (num < 0) return UseCoin(Saturated(-int64_t(num)), logType);
    int before = GetCoin();
    if (product) {
        CoinSet set{.ItemId = product->id,
                    .OrderId = product->orderId,
                    .Num = num,
                    .PurchaseTime = ClockTime::GetTime()};
        // Other products keep the −1 of a new set and so do not expire.
        if (product->consumable) set.RemainDays = expireDays_;
        sets_.push_back(std::move(set));
    } else {
        SecureInt& free = sets_.front().Num;
        free = Saturated(int64_t(free) + num);
    }
    AddLog(logType, before);
}

void MyCoin::UseCoin(int num, int logType) {
    if (num == 0) return;
    if (num < 0) return AddCoin(Saturated(-int64_t(num)), logType);
    int before = GetCoin();
    // With 5 bought and 10 free diamonds, a price of 12 takes 5 from the purchase and 7 from the
    // free set, which leaves 3. A price of 20 takes all 15 and stops at the break, because
    // SetToSpend then returns the empty free set.
    while (num > 0) {
        CoinSet& set = SetToSpend();
        int amount = std::min<int>(set.Num, num);
        if (amount < 1) break;
        set.Num -= amount;
        num -= amount;
    }
    AddLog(logType, before);
}

// Bought sets are spent first, beginning with the one that expires first. The free set is spent
// last.
MyCoin::CoinSet& MyCoin::SetToSpend() {
    CoinSet* choice = nullptr;
    for (CoinSet& set : std::span(sets_).subspan(1)) {
        if (set.Expiration || set.Num < 1) continue;
        if (!choice || (set.RemainDays != -1 && set.RemainDays < choice->RemainDays)) choice = &set;
    }
    return choice ? *choice : sets_.front();
}

int MyCoin::GetCoin() const {
    // Summed in 64 bits, as several sets together can exceed an int.
    int64_t sum = 0;
    for (const CoinSet& set : sets_)
        if (!set.Expiration) sum += set.Num;
    return Saturated(sum);
}

void MyCoin::AddLog(int type, int before) {
    if (type == LOGTYPE_NONE) return;
    log_.push_back({.Type = type,
                    .Before = before,
                    .After = GetCoin(),
                    .Time = ClockTime::GetTime(),
                    .Params = std::vector<int>()});
}

void MyCoin::UpdateExpiration() {
    if (expireDays_ == -1) return;
    int64_t today = LocalMidnight(ClockTime::GetTime());
    for (CoinSet& set : sets_) {
        if (set.Expiration || set.Num <= 0 || set.RemainDays <= 0) continue;
        int64_t days = (today - LocalMidnight(set.PurchaseTime)) / kDayMillis;
        // Counted from the purchase at each call, so calls can be repeated. With 180 days, a
        // difference of 3 gives 177; a difference of 200 gives −20, which becomes 0 and marks the
        // set. If the clock was set back, the value is held at 180.
        set.RemainDays = std::clamp<int64_t>(expireDays_ - days, 0, expireDays_);
        set.Expiration = set.RemainDays == 0;
    }
}

void MyCoin::CoinSet::Serialize(OutputStream& out) const {
    // This order is the save format: Deserialize must read the same fields in the same order and
    // width.
    StreamUtil::WriteInt(out, ItemId);
    StreamUtil::WriteInt(out, Num);
    StreamUtil::WriteLong(out, PurchaseTime);
    StreamUtil::WriteLong(out, RemainDays);
    StreamUtil::WriteBoolean(out, Expiration);
    StreamUtil::WriteNullableString(out, OrderId);
}
void MyCoin::CoinSet::Deserialize(InputStream& in) {
    ItemId = StreamUtil::ReadInt(in);
    Num = StreamUtil::ReadInt(in);
    PurchaseTime = StreamUtil::ReadLong(in);
    RemainDays = StreamUtil::ReadLong(in);
    Expiration = StreamUtil::ReadBoolean(in);
    OrderId = StreamUtil::ReadNullableString(in);
}

void MyCoin::CoinLogRecord::Serialize(OutputStream& out) const {
    StreamUtil::WriteInt(out, Type);
    StreamUtil::WriteInt(out, Before);
    StreamUtil::WriteInt(out, After);
    StreamUtil::WriteLong(out, Time);
    // −1 tells a record without a list from one whose list is empty.
    StreamUtil::WriteInt(out, Params ? int(Params->size()) : -1);
    if (Params)
        for (int param : *Params) StreamUtil::WriteInt(out, param);
}
void MyCoin::CoinLogRecord::Deserialize(InputStream& in) {
    Type = StreamUtil::ReadInt(in);
    Before = StreamUtil::ReadInt(in);
    After = StreamUtil::ReadInt(in);
    Time = StreamUtil::ReadLong(in);
    Params.reset();
    if (int count = StreamUtil::ReadInt(in); count >= 0) {
        Params.emplace(in.CheckCount(count, 4));
        for (int& param : *Params) param = StreamUtil::ReadInt(in);
    }
}

namespace {

// The number of records; then each record after a byte that says that it exists.
template <class T>
void WriteRecords(OutputStream& out, const std::vector<T>& records) {
    StreamUtil::WriteInt(out, int(records.size()));
    for (const T& record : records) {
        StreamUtil::WriteBoolean(out, true);
        record.Serialize(out);
    }
}
template <class T>
std::vector<T> ReadRecords(InputStream& in) {
    // A negative count is taken as 0. A record whose byte is false keeps its default values but
    // still takes up its place in the list.
    std::vector<T> records(in.CheckCount(std::max(StreamUtil::ReadInt(in), 0)));
    for (T& record : records)
        if (StreamUtil::ReadBoolean(in)) record.Deserialize(in);
    return records;
}

}  // namespace

morvo::Bytes MyCoin::WriteGame() const {
    OutputStream out;
    StreamUtil::WriteInt(out, 0);  // version
    WriteRecords(out, sets_);
    StreamUtil::WriteInt(out, 0);  // reserved records
    WriteRecords(out, log_);
    return std::move(out).ToByteArray();
}

void MyCoin::LoadGame(std::span<const uint8_t> data) {
    try {
        Read(data);
    } catch (const std::exception& error) {
        // Without DEBUG the error goes to the caller, and neither NewGame nor UpdateExpiration
        // runs.
        if (!Config::DEBUG) throw;
        Log::Info(fmt::format("the currency starts again: {}", error.what()));
        NewGame();
    }
    UpdateExpiration();
}

void MyCoin::Read(std::span<const uint8_t> data) {
    InputStream in(data);
    StreamUtil::ReadInt(in);
    auto sets = ReadRecords<CoinSet>(in);
    // The free set must exist. Reserved records have no reader here, so a count other than 0 is
    // refused: the log after them could not be found.
    if (sets.empty() || StreamUtil::ReadInt(in) != 0)
        throw IllegalFileException("the currency of this save cannot be read");
    // Both lists are read before either member changes, so an error here leaves the old balance
    // and the old log as they were.
    log_ = ReadRecords<CoinLogRecord>(in);
    sets_ = std::move(sets);
}

}  // namespace game
