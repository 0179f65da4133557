#include "service/game_data_record.h"

#include <fmt/format.h>

#include "base/errors.h"
#include "base/string_util.h"
#include "base/text.h"
#include "io/compressor.h"
#include "io/stream_util.h"

namespace morvo {
namespace {

constexpr const char* kTable = "t_gamedata";

bool IsNumber(std::string_view text) try {
    return ParseInt(text), true;
} catch (const FormatException&) {
    return false;
}

}  // namespace

GameDataRecord::GameDataRecord(int friendId, int number, std::string_view list, bool insert)
    : friendId(friendId), number(number), insert(insert) {
    AddList(list);
}

// ---- Columns for the request

void GameDataRecord::Add(std::string_view name) {
    for (const Data& data : dataSet)
        if (!data.toset && data.name == name) return;
    dataSet.push_back({.name = std::string(name)});
}
void GameDataRecord::Add(std::string_view name, std::span<const uint8_t> value) {
    Add(name, AsText(value));
}
void GameDataRecord::Add(std::string_view name, std::string_view value) {
    for (Data& data : dataSet)
        if (data.toset && data.name == name) return void(data.value = value);
    dataSet.push_back({.name = std::string(name), .value = value, .toset = true});
}
void GameDataRecord::Add(std::string_view name, int64_t value) { Add(name, std::to_string(value)); }

void GameDataRecord::AddList(std::string_view list) {
    for (const std::string& part : StringUtil::Split(list, ",")) {
        size_t sign = part.find('=');
        if (sign == std::string::npos)
            Add(part);
        else
            Add(Trim(std::string_view(part).substr(0, sign)), part.substr(sign + 1));
    }
}

void GameDataRecord::Acquire(std::string_view name, std::optional<Bytes> value) {
    for (Data& data : dataSet) {
        if (data.toset || data.name != name) continue;
        data.value = value ? std::optional<SecureString>(AsText(*value)) : std::nullopt;
        data.acquired = true;
        return;
    }
}

// ---- Values

const GameDataRecord::Data* GameDataRecord::Find(std::string_view name) const {
    const Data* own = nullptr;
    for (const Data& data : dataSet) {
        if (data.name != name) continue;
        if (data.acquired) return &data;
        if (data.toset && !own) own = &data;
    }
    return own;
}

std::optional<std::string> GameDataRecord::GetString(std::string_view name) const {
    const Data* data = Find(name);
    return data && data->value ? std::optional(data->value->Get()) : std::nullopt;
}
std::optional<Bytes> GameDataRecord::GetData(std::string_view name) const {
    auto text = GetString(name);
    return text ? std::optional(ToBytes(*text)) : std::nullopt;
}
std::optional<int64_t> GameDataRecord::GetValue(std::string_view name) const {
    auto text = GetString(name);
    return text ? std::optional(ParseLong(*text)) : std::nullopt;
}
int32_t GameDataRecord::GetInteger(std::string_view name, int32_t otherwise) const {
    auto text = GetString(name);
    return text ? ParseInt(*text) : otherwise;
}

bool GameDataRecord::TryGetData(std::string_view name, Bytes& to, const Bytes& otherwise) const {
    std::optional<Bytes> value = GetData(name);
    to = value.value_or(otherwise);
    return value.has_value();
}
bool GameDataRecord::TryGetString(std::string_view name, std::string& to,
                                  std::string_view otherwise) const {
    std::optional<std::string> value = GetString(name);
    to = value.value_or(std::string(otherwise));
    return value.has_value();
}
bool GameDataRecord::TryGetInteger(std::string_view name, int32_t& to, int32_t otherwise) const {
    to = otherwise;
    std::optional<std::string> value = GetString(name);
    if (value) to = ParseInt(*value);
    return value.has_value();
}
bool GameDataRecord::TryGetValue(std::string_view name, int64_t& to, int64_t otherwise) const {
    to = otherwise;
    std::optional<int64_t> value = GetValue(name);
    if (value) to = *value;
    return value.has_value();
}

std::vector<std::string> GameDataRecord::GetNames() const {
    std::vector<std::string> names;
    for (const Data& data : dataSet)
        if (std::ranges::find(names, data.name) == names.end()) names.push_back(data.name);
    return names;
}
std::string GameDataRecord::ToString() const {
    std::string text = fmt::format("userId [{}] friendId [{}] number [{}]", int(userId),
                                   int(friendId), int(number));
    for (const Data& data : dataSet)
        text += fmt::format("\n{}:{}:{}", data.toset ? "set" : "get", data.name,
                            data.value ? data.value->Get() : "null");
    return text;
}

// ---- Sending and receiving

GameDataRecord GameDataRecord::Copy(bool toSet) const {
    GameDataRecord copy(friendId, number, "", insert);
    for (const Data& data : dataSet) {
        // "t_user.name" can only be read.
        bool isForeign = data.name.find('.') != std::string::npos;
        if (data.toset == toSet && !(toSet && isForeign)) copy.dataSet.push_back(data);
    }
    return copy;
}

void GameDataRecord::Pack(OutputStream& out) const {
    using namespace StreamUtil;
    WriteInt(out, userId);
    WriteInt(out, friendId);
    WriteInt(out, number);
    WriteInt(out, int(dataSet.size()));
    for (const Data& data : dataSet) {
        WriteString(out, data.name);
        std::optional<Bytes> value;
        if (data.value) value = ToBytes(data.value->Get());
        WriteNullableBytes(out, ToDBValue(kTable, data.name, value));
    }
}

void GameDataRecord::Data::Serialize(OutputStream& out) const {
    StreamUtil::WriteString(out, name);
    StreamUtil::WriteNullableString(out, value ? std::optional(value->Get()) : std::nullopt);
    out.Put(toset);
    out.Put(acquired);
}
void GameDataRecord::Data::Deserialize(InputStream& in) {
    name = StreamUtil::ReadString(in);
    auto bytes = StreamUtil::ReadNullableBytes(in);
    value = bytes ? std::optional<SecureString>(AsText(*bytes)) : std::nullopt;
    toset = in.Get<bool>();
    acquired = in.Get<bool>();
}

void GameDataRecord::Serialize(OutputStream& out) const {
    for (int id : {userId.Get(), friendId.Get(), number.Get()}) out.Put(id);
    out.Put(exist);
    out.Put(int32_t(dataSet.size()));
    for (const Data& data : dataSet) data.Serialize(out);
}
void GameDataRecord::Deserialize(InputStream& in) {
    for (SecureInt* id : {&userId, &friendId, &number}) *id = in.Get<int32_t>();
    exist = in.Get<bool>();
    dataSet = std::vector<Data>(in.CheckCount(in.Get<int32_t>(), 10));
    for (Data& data : dataSet) data.Deserialize(in);
}

// ---- Columns

ColumnType GetColumnType(std::string_view table, std::string_view column) {
    column = Trim(column);
    if (table == "t_user" && column == "name") return ColumnType::Text;
    if (table != kTable) return ColumnType::Unknown;
    for (std::string_view text : {"country", "ins_date", "login", "upload"})
        if (column == text) return ColumnType::Text;
    std::string_view first = column.substr(0, column.find('_'));
    auto isA = [&](char letter, std::string_view word) {
        return first == word ||
               (first.starts_with(letter) && (first.size() == 1 || IsNumber(first.substr(1))));
    };
    if (isA('s', "str")) return ColumnType::Text;
    if (isA('d', "dat")) return ColumnType::Binary;
    return ColumnType::Number;
}

std::optional<Bytes> ToDBValue(std::string_view table, std::string_view name,
                               std::optional<Bytes> value) {
    if (!value) return value;
    switch (GetColumnType(table, name)) {
        case ColumnType::Binary: {
            Bytes packed = Compressor::Compress(*value);
            bool isShorter = !packed.empty() && packed.size() < value->size();
            Bytes& chosen = isShorter ? packed : *value;
            chosen.insert(chosen.begin(), isShorter);
            return chosen;
        }
        case ColumnType::Text: {
            std::string_view trimmed = Trim(AsText(*value));
            if (trimmed == "CURRENT_TIMESTAMP()") return value;
            std::string quoted = "'";
            for (char c : trimmed) quoted += c == '\'' ? "''" : std::string(1, c);
            return ToBytes(quoted + "'");
        }
        default:
            return value;
    }
}

std::optional<Bytes> FromDBValue(std::string_view table, std::string_view name,
                                 std::optional<Bytes> value) {
    if (!value || value->empty() || GetColumnType(table, name) != ColumnType::Binary) return value;
    bool isPacked = value->front() == 1;
    value->erase(value->begin());
    return isPacked ? Compressor::Expand(*value) : value;
}

}  // namespace morvo
