#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "io/secure_value.h"
#include "io/stream.h"

namespace morvo {

// A row of a player in the tables of the service, or a request for it: columns to read and columns
// to write. The name of a column says what it holds: "s1" a text, "d0" bytes, all others a number.
//
//     GameDataRecord row(friendId, 0, "v0,s1=Maude");
//     row = MorvoBase::ConnectGameData(row);
//     if (row.exist) Show(row.GetInteger("v0"));
class GameDataRecord {
  public:
    struct Data {
        std::string name;
        std::optional<SecureString> value;
        bool toset = false;     // to write
        bool acquired = false;  // the value is from the service

        void Serialize(OutputStream& out) const;
        void Deserialize(InputStream& in);
    };

    explicit GameDataRecord(int friendId = -1, int number = 0, std::string_view list = "",
                            bool insert = true);

    void Add(std::string_view name);  // to read
    void Add(std::string_view name, std::span<const uint8_t> value);
    void Add(std::string_view name, std::string_view value);
    void Add(std::string_view name, int64_t value);
    void AddList(std::string_view list);  // "v0,s1=Maude"
    void Acquire(std::string_view name, std::optional<Bytes> value);

    // The value from the service, or else the one to write, if there is one.
    std::optional<Bytes> GetData(std::string_view name) const;
    std::optional<std::string> GetString(std::string_view name) const;
    std::optional<int64_t> GetValue(std::string_view name) const;
    int32_t GetInteger(std::string_view name, int32_t otherwise = INT32_MIN) const;
    bool Contains(std::string_view name) const { return Find(name); }
    // The value. If there is none, false and `otherwise`.
    bool TryGetData(std::string_view name, Bytes& to, const Bytes& otherwise = {}) const;
    bool TryGetString(std::string_view name, std::string& to,
                      std::string_view otherwise = "") const;
    bool TryGetInteger(std::string_view name, int32_t& to, int32_t otherwise = 0) const;
    bool TryGetValue(std::string_view name, int64_t& to, int64_t otherwise = 0) const;
    std::vector<std::string> GetNames() const;  // each name once
    std::string ToString() const;               // for the log

    // A copy for requests. It contains only the columns to write, or only those to read.
    GameDataRecord Copy(bool toSet) const;
    void Pack(OutputStream& out) const;

    void Serialize(OutputStream& out) const;
    void Deserialize(InputStream& in);

    SecureInt userId = -1, friendId = -1, number = 0;
    std::vector<Data> dataSet;
    bool exist = true;   // the service has this row
    bool insert = true;  // the row is new

  private:
    const Data* Find(std::string_view name) const;
};

enum class ColumnType { Unknown = -1, Number, Text, Binary };
ColumnType GetColumnType(std::string_view table, std::string_view column);
// Convert values to the form in which they are sent, and back. Texts are in quotes. Bytes start
// with a mark that tells whether they are compressed.
std::optional<Bytes> ToDBValue(std::string_view table, std::string_view name,
                               std::optional<Bytes> value);
std::optional<Bytes> FromDBValue(std::string_view table, std::string_view name,
                                 std::optional<Bytes> value);

}  // namespace morvo
