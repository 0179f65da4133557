#pragma once

#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

namespace service {

// For columns that hold bytes, not text.
struct Blob {
    std::string_view bytes;
};

// One database file. All statements are written in the code; values from outside are only bound to
// them. Each statement is prepared once.
class Database {
  public:
    using Value = std::variant<std::monostate, int64_t, std::string>;  // none, a number, or bytes
    struct Row {
        std::vector<Value> values;

        int64_t Int(size_t column = 0) const;  // 0 if there is none
        std::string Text(size_t column = 0) const;
        bool Has(size_t column = 0) const { return values[column].index() != 0; }
    };

    Database(const std::string& file, const char* tables);
    ~Database();
    Database(const Database&) = delete;

    // The last parameter can be a list of values.
    template <class... Values>
    std::vector<Row> Ask(const std::string& sql, const Values&... values) {
        sqlite3_stmt* statement = Prepare(sql);
        int place = 0;
        (Bind(statement, ++place, values), ...);
        return Run(statement);
    }
    // The first row, if there is one.
    template <class... Values>
    std::optional<Row> Find(const std::string& sql, const Values&... values) {
        std::vector<Row> rows = Ask(sql, values...);
        return rows.empty() ? std::nullopt : std::optional(std::move(rows[0]));
    }
    int Changed() const;  // number of rows changed by the last statement
    int64_t LastId() const;
    static int64_t Effort();  // of all statements of this thread; a million takes about 30 ms

    // A transaction. Without Keep all changes are undone. Kept changes are safe after a power
    // failure. Other threads wait until it ends.
    class Transaction {
      public:
        explicit Transaction(Database& database);
        ~Transaction();
        void Keep();

      private:
        Database& database_;
        std::unique_lock<std::mutex> lock_;
        int changes_ = 0;  // before this one
        bool isOpen_ = true;
    };

  private:
    sqlite3_stmt* Prepare(const std::string& sql);
    void Forget();
    void Bind(sqlite3_stmt* statement, int place, int64_t value);
    void Bind(sqlite3_stmt* statement, int place, int value) {
        Bind(statement, place, int64_t(value));
    }
    void Bind(sqlite3_stmt* statement, int place, std::string_view text);
    void Bind(sqlite3_stmt* statement, int place, const std::string& text) {
        Bind(statement, place, std::string_view(text));
    }
    void Bind(sqlite3_stmt* statement, int place, const char* text) {
        Bind(statement, place, std::string_view(text));
    }
    void Bind(sqlite3_stmt* statement, int place, Blob blob);
    void Bind(sqlite3_stmt* statement, int place, const Value& value);
    void Bind(sqlite3_stmt* statement, int place, const std::vector<Value>& values) {
        for (const Value& value : values) Bind(statement, place++, value);
    }
    std::vector<Row> Run(sqlite3_stmt* statement);

    sqlite3* database_ = nullptr;
    std::map<std::string, sqlite3_stmt*> statements_;
    std::mutex mutex_;
};

}  // namespace service
