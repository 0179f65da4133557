/*
 * Answers requests about the rows of players, each known by a friend id and a number. GameData
 * picks the way by mode: a list of numbers, a ranking, a search, or groups of rows to write and
 * read. Numbers and texts are columns of player_rows, while the larger data lies in player_data.
 * Names of columns and signs are compared with fixed lists before they become part of SQL, and
 * values from the request are bound. Search and Rank build their conditions from the same Clause
 * parts, and all but the list of numbers fetch columns through Read and Put.
 */
#include <algorithm>

#include "base/config.h"
#include "base/string_util.h"
#include "base/text.h"
#include "io/stream_util.h"
#include "service/game_data_record.h"
#include "service/server/service.h"

// Rows of players. Each player can read all rows, but write only the own ones.
namespace service {
namespace {

using morvo::StringUtil::Split;

constexpr size_t kLongestValue = 256 * 1024;
constexpr size_t kMostRows = 50, kMostColumns = 20, kMostConditions = 10;

// Only these names can become part of a statement.
constexpr std::string_view kNumbers[] = {"v0", "v1", "v2", "v3", "v4", "is_alive", "reg_friend"};
constexpr std::string_view kTexts[] = {"s0", "s1", "s2"};
constexpr std::string_view kData[] = {"d0", "d1", "d2"};
constexpr std::string_view kKept[] = {"friendid", "number", "country", "upload"};  // by the service
// has_team is in no other list, so it can be searched for, but not be written or read by name.
constexpr std::string_view kFlags[] = {"is_alive", "reg_friend", "has_team"};
constexpr const char* kTeam = "d2";

bool IsOne(std::string_view name, const auto& names) {
    return std::ranges::find(names, name) != std::end(names);
}

// ---- Writing

// "'O''Neil'"
std::string Unquote(std::string_view text) {
    if (text.size() < 2 || text.front() != '\'' || text.back() != '\'')
        throw Refusal{ERROR_PARAM_NG};
    std::string plain;
    // In "'O''Neil'" the quote at 2 moves i to 3, where a second quote must stand, and one of them
    // is added: O'Neil. A quote that meets the closing one, as in "'a''", is refused.
    for (size_t i = 1; i + 1 < text.size(); i++) {
        if (text[i] == '\'' && (++i + 1 >= text.size() || text[i] != '\''))
            throw Refusal{ERROR_PARAM_NG};
        plain += text[i];
    }
    return plain;
}

struct Key {
    int64_t friendId;
    int number;
};

// The sum is made within the statement from the stored value: "v3+1" becomes v3 + 1, and "v3-3" on
// a 2 stops at 0. A plain "7" replaces the number. Without a row, the UPDATE changes nothing.
void WriteNumber(Database& players, const Key& key, const std::string& name,
                 std::string_view value) {
    bool isChange = value.starts_with(name);  // "v3+1"
    if (isChange) value.remove_prefix(name.size());
    if (isChange && !value.starts_with('+') && !value.starts_with('-'))
        throw Refusal{ERROR_PARAM_NG};
    // Games read 32 bits, so a sum stops at their limits. Two devices with copies of a save may
    // both take the same thanks. Then the next thanks must count, too.
    const char* least = name == "v3" ? "0" : "-2147483648";
    players.Ask(fmt::format("UPDATE player_rows SET {} = min(max({}?3, {}), 2147483647) "
                            "WHERE friendid = ?1 AND number = ?2",
                            name, isChange ? name + " + " : "", least),
                key.friendId, key.number, morvo::ParseInt(value));
}

// A helper has a pause after each help, so a second thank-you within a minute must be a repetition.
bool HasThanked(Database& players, const Question& question, int64_t whom) {
    // A repetition leaves the stored time as it is, so it does not lengthen the pause.
    if (players.Find("SELECT 1 FROM thanks WHERE giver = ? AND receiver = ? AND time > ?",
                     question.friendId, whom, question.now - kPause))
        return true;
    players.Ask("DELETE FROM thanks WHERE giver = ? AND time <= ?", question.friendId,
                question.now - kPause);
    players.Ask("REPLACE INTO thanks VALUES (?, ?, ?)", question.friendId, whom, question.now);
    return false;
}

void Write(Service& service, const Question& question, const Key& key, const std::string& name,
           const std::string& value) {
    Database& players = service.players;
    if (value.size() > kLongestValue) throw Refusal{ERROR_PARAM_NG};
    // In the row of another player only the counter of thanks can be changed.
    bool isThanks = (name == "v3" && value == "v3+1") || (name == "is_alive" && value == "1");
    if (key.friendId != question.friendId) {
        if (!isThanks) throw Refusal{ERROR_PARAM_NG};
        // A repeated thank-you is dropped without a refusal, so the rest of the request still gets
        // its answer. is_alive needs no such test, because setting 1 twice changes nothing.
        if (name == "v3" && HasThanked(players, question, key.friendId)) return;
    }
    if (IsOne(name, kNumbers)) {
        WriteNumber(players, key, name, value);
    } else if (IsOne(name, kTexts)) {
        players.Ask(
            fmt::format("UPDATE player_rows SET {} = ?3 WHERE friendid = ?1 AND number = ?2", name),
            key.friendId, key.number, Unquote(value));
    } else if (IsOne(name, kData)) {
        players.Ask("REPLACE INTO player_data VALUES (?, ?, ?, ?)", key.friendId, key.number, name,
                    Blob{value});
        // This must follow each write of the team, because searches look at has_team and not at
        // the data. One byte or none counts as no team.
        if (name == kTeam)
            players.Ask("UPDATE player_rows SET has_team = ?3 WHERE friendid = ?1 AND number = ?2",
                        key.friendId, key.number, value.size() > 1);
    } else {
        throw Refusal{ERROR_PARAM_NG};
    }
}

// An existing row keeps its values and gets only a new time and country, so this can run before
// every write. The numbers 0 to 9 limit a player to ten rows.
void Create(Service& service, const Question& question, const Key& key) {
    if (key.friendId != question.friendId || key.number < 0 || key.number > 9)
        throw Refusal{ERROR_PARAM_NG};
    service.players.Ask(
        "INSERT INTO player_rows (friendid, number, country, upload) SELECT ?1, ?2, country, ?3 "
        "FROM players WHERE friendid = ?1 ON CONFLICT DO UPDATE SET upload = excluded.upload, "
        "country = excluded.country",
        key.friendId, key.number, question.now);
}

// ---- Reading

Database::Value Read(Database& players, const Key& key, const std::string& name) {
    std::optional<Database::Row> row;
    if (name == "t_user.name")
        row = players.Find("SELECT name FROM players WHERE friendid = ?", key.friendId);
    else if (IsOne(name, kData))
        row = players.Find(
            "SELECT value FROM player_data WHERE friendid = ? AND number = ? AND name = ?",
            key.friendId, key.number, name);
    else if (IsOne(name, kNumbers) || IsOne(name, kTexts) || IsOne(name, kKept))
        row = players.Find(
            fmt::format("SELECT {} FROM player_rows WHERE friendid = ? AND number = ?", name),
            key.friendId, key.number);
    else
        throw Refusal{ERROR_PARAM_NG};
    // A missing row or value becomes an empty Value, which Put sends as null.
    return row ? row->values[0] : Database::Value();
}

// Each column is sent once, because a request could contain the name of a long one many times.
void AddColumn(std::vector<std::string>& columns, const std::string& name) {
    if (IsOne(name, columns)) return;
    if (columns.size() == kMostColumns) throw Refusal{ERROR_PARAM_NG};
    columns.push_back(name);
}
std::vector<std::string> ReadColumns(const Question& question) {
    std::vector<std::string> columns;
    auto names = Split(question.Text("get"), ",");
    for (const std::string& name : names) AddColumn(columns, name);
    // Search and rank send values without names, in the order of this list, so a dropped
    // repetition would shift all that follow. It is refused instead.
    if (columns.size() != names.size()) throw Refusal{ERROR_PARAM_NG};
    return columns;
}

// Numbers are sent as text, too. Index 0 is the empty Value, which is written as null and so
// differs from an empty text.
void Put(morvo::OutputStream& out, const Database::Value& value) {
    if (out.Size() > kLongestAnswer) throw Refusal{ERROR_PARAM_NG};
    std::optional<std::string> text;
    if (value.index() != 0) text = Database::Row{{value}}.Text();
    morvo::StreamUtil::WriteNullableString(out, text);
}

// A request contains groups of rows to write and to read. Each row is returned once.
std::string ReadAndWrite(Service& service, const Question& question) {
    morvo::InputStream in(morvo::AsBytes(question.body));
    std::vector<std::pair<Key, std::vector<std::string>>> rows;  // … with the columns to read
    // "set,get" means that a group to write is followed by a group to read in the same body, each
    // with its own count of rows.
    for (const std::string& mode : Split(question.Text("mode"), ",")) {
        if (mode != "set" && mode != "upd" && mode != "get") throw Refusal{ERROR_PARAM_NG};
        for (size_t left = in.CheckCount(in.Get<int32_t>(), 16); left > 0; left--) {
            in.Skip(4);  // a user id, which is not needed
            Key key{in.Get<int32_t>(), in.Get<int32_t>()};
            size_t columns = in.CheckCount(in.Get<int32_t>(), 8);
            auto row = std::ranges::find_if(rows, [&](const auto& row) {
                return row.first.friendId == key.friendId && row.first.number == key.number;
            });
            if (row == rows.end()) {
                if (rows.size() == kMostRows) throw Refusal{ERROR_PARAM_NG};
                // The insert can move the contents of the vector, so row must be taken from its
                // result.
                row = rows.insert(row, {key, {}});
            }
            // Write uses UPDATE for most columns, so the own row must exist first. Rows of others
            // are never created here.
            if (mode != "get" && key.friendId == question.friendId) Create(service, question, key);
            for (; columns > 0; columns--) {
                std::string name = morvo::StreamUtil::ReadString(in);
                // For "get" the value is unused, but it must be read to reach the next name.
                std::string value = ReadText(in);
                if (mode != "get")
                    Write(service, question, key, name, value);
                else
                    AddColumn(row->second, name);
            }
        }
    }
    // This runs after all groups, so a "get" sees what the same request has written. Unknown rows
    // are left out, so the answer can have fewer rows than the request.
    Parts answer;
    for (const auto& [key, names] : rows) {
        if (!service.players.Find("SELECT 1 FROM player_rows WHERE friendid = ? AND number = ?",
                                  key.friendId, key.number))
            continue;
        morvo::OutputStream row;
        row.Put(int32_t(0));
        row.Put(int32_t(key.friendId));
        row.Put(int32_t(key.number));
        row.Put(int32_t(names.size()));
        for (const std::string& name : names) {
            morvo::StreamUtil::WriteString(row, name);
            Put(row, Read(service.players, key, name));
        }
        answer.Add(row.ToString());
    }
    return answer.Text();
}

// ---- Searching

// Part of a statement, and the values that are bound to it.
struct Clause {
    // The number and order of the question marks must match values, since clauses are joined one
    // after another.
    std::string sql;
    std::vector<Database::Value> values = {};
};

// "country!=JP, v4=3" over known columns.
struct Conditions {
    std::vector<Clause> all, home;  // home: only those for the country
};
Conditions ReadConditions(const std::string& text) {
    Conditions conditions;
    auto parts = Split(text, ",", true);
    if (parts.size() > kMostConditions) throw Refusal{ERROR_PARAM_NG};
    for (const std::string& part : parts) {
        // In "country!=JP" at is 7 and end is 9, which gives "country", "!=" and "JP". Without a
        // sign both are the length, and the empty sign is refused.
        size_t at = std::min(part.find_first_of("!<>="), part.size());
        size_t end = std::min(part.find_first_not_of("!<>=", at), part.size());
        std::string name(morvo::Trim(std::string_view(part).substr(0, at)));
        std::string sign = part.substr(at, end - at);
        std::string value(morvo::Trim(std::string_view(part).substr(end)));
        constexpr std::string_view kSigns[] = {"=", "!=", "<>", "<", ">", "<=", ">="};
        if (!IsOne(sign, kSigns)) throw Refusal{ERROR_PARAM_NG};
        // The data itself cannot be searched, so "d2=1" asks for has_team. With another sign or
        // value it is refused.
        if (name == kTeam) name = "has_team";
        if (name == "pid") {
            if (value != std::to_string(morvo::Config::PID)) throw Refusal{ERROR_PARAM_NG};
        } else if (IsOne(name, kFlags) && sign == "=" && value == "1") {
            conditions.all.push_back({name + " = 1"});  // this form matches the index
        } else if (name == "country") {
            // "JP" and "'JP'" both bind JP. The country goes into home, so that Search can leave
            // it out later.
            conditions.home.push_back(
                {"country " + sign + " ?", {value.starts_with('\'') ? Unquote(value) : value}});
        } else if (IsOne(name, kTexts)) {
            conditions.all.push_back({name + " " + sign + " ?", {Unquote(value)}});
        } else if (IsOne(name, kNumbers) || IsOne(name, kKept)) {
            conditions.all.push_back({name + " " + sign + " ?", {morvo::ParseLong(value)}});
        } else {
            throw Refusal{ERROR_PARAM_NG};
        }
    }
    return conditions;
}

// "3,4" asks for 7 players, while "30,40" stops at 50 and a negative sum at 0.
size_t ReadCount(const std::string& text) {
    int64_t count = 0;
    for (const std::string& part : Split(text, ",")) count += morvo::ParseInt(part);
    return size_t(std::clamp<int64_t>(count, 0, kMostRows));
}

// New players come first, within the range and the country. If there are too few, players near the
// range follow, then those of other countries.
class Search {
  public:
    explicit Search(const Question& question)
        : count_(ReadCount(question.Has("count") ? question.Text("count") : "10")) {
        if (question.Has("where")) conditions_ = ReadConditions(question.Text("where"));
        if (!question.Has("value")) return;
        auto value = Split(question.Text("value"), ",");
        if (!IsOne(value[0], kNumbers)) throw Refusal{ERROR_PARAM_NG};
        int64_t low = question.Number("low"), high = question.Number("high");
        // "v1,120" looks around 120, while "v1" alone with low 100 and high 200 looks around 150.
        int64_t middle = value.size() > 1 ? morvo::ParseLong(value[1]) : low + (high - low) / 2;
        range_ = {value[0] + " BETWEEN ? AND ?", {low, high}};
        nearest_ = {"abs(" + value[0] + " - ?), upload DESC", {middle}};
    }

    // Each pass only fills what the earlier ones left: with a count of 10, 4 players in the range
    // and 3 more in the country leave room for 3 from elsewhere. found_ is not cleared, so a
    // Search is meant for one run.
    std::vector<Key> Run(Database& players) {
        Clause newest{"upload DESC"};
        Add(players, {range_, conditions_.home}, newest);
        // Without a range, this pass would repeat the first one, and nearest_ would be empty.
        if (!range_.values.empty()) Add(players, {{"1"}, conditions_.home}, nearest_);
        Add(players, {{"1"}, {}}, range_.values.empty() ? newest : nearest_);
        return found_;
    }

  private:
    struct Region {
        Clause range;
        std::vector<Clause> home;
    };
    void Add(Database& players, const Region& region, const Clause& order) {
        if (found_.size() >= count_) return;
        Clause all = {"SELECT friendid, number FROM player_rows WHERE "};
        // Text and values grow together, so that each question mark meets its own value.
        auto add = [&](std::string_view before, const Clause& clause) {
            all.sql += std::string(before) + clause.sql;
            all.values.insert(all.values.end(), clause.values.begin(), clause.values.end());
        };
        add("", region.range);
        for (const Clause& condition : conditions_.all) add(" AND ", condition);
        for (const Clause& condition : region.home) add(" AND ", condition);
        add(" ORDER BY ", order);
        // A wider pass meets the players found before again. With a count of 10 and 4 found, it
        // asks for 14 rows.
        add(" LIMIT ", {"?", {int64_t(count_ + found_.size())}});
        for (const Database::Row& row : players.Ask(all.sql, all.values)) {
            Key key{row.Int(0), int(row.Int(1))};
            // Only the friend id is compared, because a player can have several rows. The first
            // one in the order counts.
            bool isNew = std::ranges::none_of(
                found_, [&](const Key& other) { return other.friendId == key.friendId; });
            if (isNew && found_.size() < count_) found_.push_back(key);
        }
    }

    size_t count_;
    Conditions conditions_;
    Clause range_ = {"1"}, nearest_;
    std::vector<Key> found_;
};

// ---- Ranking

// The best of all matching players, and the place of one player. Players with equal values have the
// same place.
std::string Rank(Service& service, const Question& question) {
    const std::string &column = question.Text("column"), &order = question.Text("order");
    if (!IsOne(column, kNumbers) || (order != "ASC" && order != "DESC"))
        throw Refusal{ERROR_PARAM_NG};
    Conditions conditions = ReadConditions(question.Has("where") ? question.Text("where") : "");
    conditions.all.insert(conditions.all.end(), conditions.home.begin(), conditions.home.end());
    std::string fits = "1";
    std::vector<Database::Value> values;
    for (const Clause& condition : conditions.all) {
        fits += " AND " + condition.sql;
        values.insert(values.end(), condition.values.begin(), condition.values.end());
    }
    // Places are given in the inner SELECT over all matching rows, before the outer part picks
    // some. With DESC, the values 900, 900 and 800 get the places 1, 1 and 3.
    std::string places = fmt::format(
        "SELECT friendid, number, place FROM (SELECT friendid, number, rank() OVER (ORDER BY {} "
        "{}) AS place FROM player_rows WHERE {}) ",
        column, order, fits);
    std::vector<std::string> columns = ReadColumns(question);
    Parts answer;
    auto add = [&](const std::string& which, int64_t value) {
        std::vector<Database::Value> all = values;
        // The question mark in which comes last in the statement, so its value must come last,
        // too.
        all.emplace_back(value);
        auto rows = service.players.Ask(places + which, all);
        morvo::OutputStream group;
        group.Put(int32_t(rows.size()));
        for (const Database::Row& row : rows) {
            for (size_t i = 0; i < 3; i++) group.Put(int32_t(row.Int(i)));
            for (const std::string& name : columns)
                Put(group, Read(service.players, {row.Int(0), int(row.Int(1))}, name));
        }
        answer.Add(group.ToString());
    };
    add("ORDER BY place, friendid LIMIT ?",
        std::clamp<int64_t>(question.Number("top"), 0, kMostRows));
    // The second group is always sent. Without self it asks for friend id 0, which NewFriendId
    // cannot give, so it has no rows.
    add("WHERE friendid = ?",
        question.Number("self") ? question.Number("friendid", question.friendId) : 0);
    return answer.Text();
}

// Gives a text such as "0,2,5", or an empty one for a player without rows.
std::string Numbers(Service& service, const Question& question) {
    std::string numbers;
    for (const Database::Row& row :
         service.players.Ask("SELECT number FROM player_rows WHERE friendid = ? ORDER BY number",
                             question.friendId))
        numbers += (numbers.empty() ? "" : ",") + std::to_string(row.Int());
    return numbers;
}

std::string GameData(Service& service, const Question& question) {
    if (question.Has("tbname") && question.Text("tbname") != "t_gamedata")
        throw Refusal{ERROR_PARAM_NG};  // there is only one table
    if (question.Text("mode") == "num") return Numbers(service, question);
    if (question.Text("mode") == "rank") return Rank(service, question);
    // Other modes are read as a list by ReadAndWrite, which refuses unknown ones.
    if (question.Text("mode") != "search") return ReadAndWrite(service, question);
    std::vector<std::string> columns = ReadColumns(question);
    Parts answer;
    for (const Key& key : Search(question).Run(service.players)) {
        morvo::OutputStream row;
        row.Put(int32_t(key.friendId));
        row.Put(int32_t(key.number));
        for (const std::string& name : columns) Put(row, Read(service.players, key, name));
        answer.Add(row.ToString());
    }
    return answer.Text();
}

}  // namespace

const Scripts rowScripts = {{"gamedata.php", GameData}};

}  // namespace service
