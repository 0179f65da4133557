#include <algorithm>
#include <array>

#include "base/config.h"
#include "base/errors.h"
#include "base/log.h"
#include "base/string_util.h"
#include "base/text.h"
#include "io/stream_util.h"
#include "service/http.h"
#include "service/morvo_base.h"

// The functions of MorvoBase that write, read and search the rows of players.
namespace morvo {
namespace {

constexpr const char* kTable = "t_gamedata";

// The body of a request: rows to create, to change and to read, in this order.
std::pair<std::string, Bytes> Question(const std::vector<GameDataRecord>& rows) {
    std::vector<const GameDataRecord*> sorted;
    for (const GameDataRecord& row : rows) sorted.push_back(&row);
    std::ranges::stable_sort(sorted, {}, [](const GameDataRecord* row) {
        return int64_t(row->friendId) * 1000 + row->number;
    });
    std::array<std::vector<GameDataRecord>, 3> groups;
    for (const GameDataRecord* row : sorted) {
        GameDataRecord written = row->Copy(true), read = row->Copy(false);
        if (!written.dataSet.empty()) groups[row->insert ? 0 : 1].push_back(std::move(written));
        if (!read.dataSet.empty()) groups[2].push_back(std::move(read));
    }
    std::string mode;
    OutputStream body;
    for (size_t i = 0; i < groups.size(); i++) {
        if (groups[i].empty()) continue;
        mode += (mode.empty() ? "" : ",") + std::string(std::array{"set", "upd", "get"}[i]);
        body.Put(int32_t(groups[i].size()));
        for (const GameDataRecord& row : groups[i]) row.Pack(body);
    }
    return {mode, std::move(body).ToByteArray()};
}

// A damaged value counts as missing, so that the other players can still be shown.
std::optional<Bytes> Unpack(const std::string& name, std::optional<Bytes> value) try {
    return FromDBValue(kTable, name, std::move(value));
} catch (const MorvoException& error) {
    Log::Info("damaged: " + name, error);
    return std::nullopt;
}

void FillIn(std::vector<GameDataRecord>& rows, const Bytes& part) {
    InputStream in(part);
    in.Get<int32_t>();  // a user id, which is not needed
    int friendId = in.Get<int32_t>(), number = in.Get<int32_t>();
    auto row = std::ranges::find_if(rows, [&](const GameDataRecord& row) {
        return row.friendId == friendId && row.number == number;
    });
    if (row == rows.end())
        throw Http::ConnectionException(Http::HTTP_NG, "the service answers for somebody else");
    row->exist = true;
    for (int columns = in.Get<int32_t>(); columns > 0; columns--) {
        std::string name = StreamUtil::ReadString(in);
        row->Acquire(name, Unpack(name, StreamUtil::ReadNullableBytes(in)));
    }
}

// Texts in conditions are in quotes, too.
std::string Conditions(std::string_view where) {
    std::string result;
    for (std::string condition : StringUtil::Split(where, ",")) {
        for (std::string_view sign : {"<=>", "<>", "!=", "="}) {
            size_t at = condition.find(sign), value = at + sign.size();
            if (at == std::string::npos || at == 0 || value >= condition.size()) continue;
            std::string column = condition.substr(0, at);
            if (GetColumnType(kTable, column) != ColumnType::Text) continue;
            Bytes text(condition.begin() + std::ptrdiff_t(value), condition.end());
            text = ToDBValue(kTable, column, text).value_or(Bytes());
            condition = column + std::string(sign) + std::string(text.begin(), text.end());
            break;
        }
        result += (result.empty() ? "" : ",") + condition;
    }
    return result;
}

void ReadColumns(InputStream& in, GameDataRecord& row, const List<std::string>& columns) {
    for (const std::string& column : columns) {
        row.Add(column);
        row.Acquire(column, StreamUtil::ReadNullableBytes(in));
    }
}

}  // namespace

std::vector<GameDataRecord> MorvoBase::ConnectGameData(const std::vector<GameDataRecord>& rows,
                                                       const std::string& once,
                                                       const std::string& tbname) {
    auto [mode, body] = Question(rows);
    if (mode.empty() || OfflineMode()) return rows;
    std::string cgi = "gamedata.php" + MakeQuery("mode", mode) + MakeQuery("tbname", tbname);
    std::vector<Bytes> reply =
        once.empty() ? Connect(cgi, body, true) : ConnectOnce(once, cgi, body, true);
    std::vector<GameDataRecord> result = rows;
    for (GameDataRecord& row : result) row.exist = false;
    for (const Bytes& part : reply)
        if (!part.empty()) FillIn(result, part);
    return result;
}
GameDataRecord MorvoBase::ConnectGameData(const GameDataRecord& row, const std::string& once,
                                          const std::string& tbname) {
    return ConnectGameData(std::vector{row}, once, tbname).at(0);
}

std::vector<GameDataRecord> MorvoBase::ConnectGameDataSearch(const Search& search) {
    if (OfflineMode()) return {};
    std::string where = search.where.empty()
                            ? fmt::format("pid={},is_alive=1,reg_friend=1", Config::PID)
                            : Conditions(search.where);
    List<std::string> columns = StringUtil::Split(search.get, ",");
    std::string cgi = "gamedata.php" + MakeQuery("tbname", search.tbname) +
                      MakeQuery("mode", "search") +
                      MakeQuery("get", StringUtil::Join(",", columns)) + MakeQuery("where", where) +
                      MakeQuery("order", search.order);
    if (!search.column.empty()) {
        std::optional<int64_t> value = search.value;
        bool startsInTheMiddle = search.logic == 1 || search.logic == 2;
        if (!value && startsInTheMiddle && search.high > search.low)
            value = search.low + (search.high - search.low) / 2;
        cgi += MakeQuery("value", search.column + (value ? fmt::format(",{}", *value) : "")) +
               MakeQuery("low", search.low) + MakeQuery("high", search.high);
    }
    cgi += MakeQuery("count", search.count) + MakeQuery("logic", std::max(search.logic, 0));

    std::vector<GameDataRecord> rows;
    for (const Bytes& part : Connect(cgi, std::nullopt, true)) {
        InputStream in(part);
        GameDataRecord& row = rows.emplace_back(in.Get<int32_t>());
        row.number = in.Get<int32_t>();
        ReadColumns(in, row, columns);
    }
    return rows;
}

std::array<std::vector<GameDataRecord>, 2> MorvoBase::ConnectGameDataRanking(
    const Ranking& ranking) {
    std::array<std::vector<GameDataRecord>, 2> groups;
    if (OfflineMode()) return groups;
    std::string where = ranking.where.empty() ? fmt::format("pid={},is_alive=1", Config::PID)
                                              : Conditions(ranking.where);
    List<std::string> columns = StringUtil::Split(ranking.get, ",");
    std::vector<Bytes> reply =
        Connect("gamedata.php" + MakeQuery("tbname", ranking.tbname) + MakeQuery("mode", "rank") +
                    MakeQuery("friendid", ranking.friendId) +
                    MakeQuery("get", StringUtil::Join(",", columns)) + MakeQuery("where", where) +
                    MakeQuery("column", ranking.column) + MakeQuery("top", ranking.top) +
                    MakeQuery("self", ranking.self) + MakeQuery("order", ranking.order),
                std::nullopt, true);
    if (reply.size() > groups.size())
        throw Http::ConnectionException(Http::HTTP_NG, "a ranking of too many parts");
    for (size_t i = 0; i < reply.size(); i++) {
        InputStream in(reply[i]);
        for (size_t left = in.CheckCount(in.Get<int32_t>(), 12); left > 0; left--) {
            GameDataRecord& row = groups[i].emplace_back(in.Get<int32_t>());
            row.number = in.Get<int32_t>();
            row.Add("_rank", int64_t(in.Get<int32_t>()));
            ReadColumns(in, row, columns);
        }
    }
    return groups;
}

std::vector<int> MorvoBase::ConnectGameDataNumbers(const std::string& tbname) {
    std::vector<int> numbers;
    if (OfflineMode()) return numbers;
    std::string text =
        ConnectText("gamedata.php" + MakeQuery("mode", "num") + MakeQuery("tbname", tbname));
    for (const std::string& number : StringUtil::Split(text, ","))
        numbers.push_back(ParseInt(number));
    return numbers;
}

std::string MorvoBase::ConnectRegistScore(int list, int64_t score, const std::string& r,
                                          const std::string& all) {
    return ConnectText("regist_score.php" + MakeQuery("m", list) + MakeQuery("s", score) +
                       MakeQuery("r", r) + MakeQuery("all", all));
}
std::string MorvoBase::ConnectRanking(int list, int period, int page) {
    return ConnectText("ranking.php" + MakeQuery("m", list) + MakeQuery("r", period) +
                       MakeQuery("p", page));
}

}  // namespace morvo
