/*
 * Keeps one SQLite connection and runs SQL on it. Ask gets a compiled statement from the cache in
 * Prepare, binds the values by place, and lets Run copy out the rows and reset the statement for
 * its next use. A Transaction holds the mutex from BEGIN until it ends; Ask itself takes no lock,
 * so threads that share a Database must work inside one. Each run adds its steps to a counter of
 * its thread, which Effort returns.
 */
#include "service/server/database.h"

#include <sqlite3.h>

#include <stdexcept>

namespace service {
namespace {

thread_local int64_t effort = 0;

void Check(sqlite3* database, int result) {
    if (result != SQLITE_OK && result != SQLITE_DONE && result != SQLITE_ROW)
        throw std::runtime_error(std::string("database: ") + sqlite3_errmsg(database));
}

Database::Value ReadColumn(sqlite3_stmt* statement, int column) {
    switch (sqlite3_column_type(statement, column)) {
        case SQLITE_NULL:
            return {};
        case SQLITE_INTEGER:
            return sqlite3_column_int64(statement, column);
        default: {
            // Text, bytes and real numbers all end up here. SQLite returns null for a value of no
            // length, which becomes an empty string.
            auto* bytes = static_cast<const char*>(sqlite3_column_blob(statement, column));
            return std::string(bytes ? bytes : "", size_t(sqlite3_column_bytes(statement, column)));
        }
    }
}

}  // namespace

// A text column also gives 0, even if it holds digits: nothing is parsed.
int64_t Database::Row::Int(size_t column) const {
    auto* number = std::get_if<int64_t>(&values[column]);
    return number ? *number : 0;
}
std::string Database::Row::Text(size_t column) const {
    if (auto* text = std::get_if<std::string>(&values[column])) return *text;
    return Has(column) ? std::to_string(Int(column)) : "";
}

Database::Database(const std::string& file, const char* tables) {
    Check(nullptr, sqlite3_open(file.c_str(), &database_));
    sqlite3_busy_timeout(database_, 5000);  // wait for the other commands of this program
    // The tables need sqlite3_exec, as they may be several statements in one string and Prepare
    // would compile only the first.
    for (const char* sql : {"PRAGMA journal_mode = WAL", "PRAGMA synchronous = FULL", tables})
        Check(database_, sqlite3_exec(database_, sql, nullptr, nullptr, nullptr));
}
Database::~Database() {
    // SQLite does not close a connection that still has statements, so they go first.
    Forget();
    sqlite3_close(database_);
}

void Database::Forget() {
    for (auto& [sql, statement] : statements_) sqlite3_finalize(statement);
    statements_.clear();
}

sqlite3_stmt* Database::Prepare(const std::string& sql) {
    constexpr size_t kMost = 500;  // more than the statements in the code; searches create others
    // Forget finalizes every statement, so a pointer from Prepare must be used up before the next
    // call of Prepare.
    if (statements_.size() >= kMost && !statements_.contains(sql)) Forget();
    // This refers to the slot in the map. If compiling fails it stays null, and the next call
    // tries again.
    sqlite3_stmt*& statement = statements_[sql];
    if (!statement)
        Check(database_,
              sqlite3_prepare_v2(database_, sql.c_str(), int(sql.size()), &statement, nullptr));
    return statement;
}

void Database::Bind(sqlite3_stmt* statement, int place, int64_t value) {
    sqlite3_bind_int64(statement, place, value);
}
void Database::Bind(sqlite3_stmt* statement, int place, std::string_view text) {
    sqlite3_bind_text(statement, place, text.data(), int(text.size()), SQLITE_TRANSIENT);
}
void Database::Bind(sqlite3_stmt* statement, int place, Blob blob) {
    sqlite3_bind_blob(statement, place, blob.bytes.data(), int(blob.bytes.size()),
                      SQLITE_TRANSIENT);
}
void Database::Bind(sqlite3_stmt* statement, int place, const Value& value) {
    if (auto* number = std::get_if<int64_t>(&value))
        Bind(statement, place, *number);
    else if (auto* text = std::get_if<std::string>(&value))
        Bind(statement, place, std::string_view(*text));
    else
        sqlite3_bind_null(statement, place);
}

std::vector<Database::Row> Database::Run(sqlite3_stmt* statement) {
    // Its destructor also runs when Check throws, but only after the error message was read. The 1
    // sets SQLite's step counter back to zero, so that no step is counted twice.
    struct Reset {
        sqlite3_stmt* statement;
        ~Reset() {
            effort += sqlite3_stmt_status(statement, SQLITE_STMTSTATUS_VM_STEP, 1);
            sqlite3_reset(statement);
            sqlite3_clear_bindings(statement);
        }
    } reset{statement};
    std::vector<Row> rows;
    int result = SQLITE_OK;
    while ((result = sqlite3_step(statement)) == SQLITE_ROW) {
        Row& row = rows.emplace_back();
        for (int i = 0; i < sqlite3_column_count(statement); i++)
            row.values.push_back(ReadColumn(statement, i));
    }
    Check(database_, result);
    return rows;
}

int Database::Changed() const { return sqlite3_changes(database_); }
int64_t Database::LastId() const { return sqlite3_last_insert_rowid(database_); }
int64_t Database::Effort() { return effort; }

Database::Transaction::Transaction(Database& database)
    : database_(database), lock_(database.mutex_) {
    database_.Ask("BEGIN IMMEDIATE");  // waits for other processes, as it could only fail later
    changes_ = sqlite3_total_changes(database_.database_);
}
void Database::Transaction::Keep() {
    constexpr int64_t kFlush = 100'000;  // writing to the disk takes time
    // If this throws, isOpen_ is still true and the destructor rolls back.
    database_.Ask("COMMIT");
    if (sqlite3_total_changes(database_.database_) != changes_) effort += kFlush;
    isOpen_ = false;
    lock_.unlock();
}
Database::Transaction::~Transaction() {
    if (!isOpen_) return;
    try {
        // The lock is a member and is released after this body, so other threads wait until the
        // rollback is done.
        database_.Ask("ROLLBACK");
    } catch (const std::exception&) {  // the database has already undone the changes
    }
}

}  // namespace service
