/*
 * Gives checks of the tables one way to report: the tests pass their findings to Wrong or Missing,
 * which word them and hand them to the Sheets. A derived class has to keep that object alive,
 * since only a reference is held.
 */
#pragma once
#include "game/data/data.h"
#include "sheets.h"

// The base class of all checks of the tables, with functions that report errors.
namespace game {

class Checker {
  public:
    explicit Checker(Sheets& sheets) : sheets_(sheets) {}

  protected:
    void Wrong(const BaseTable& table, int id, std::string_view column, std::string_view text) {
        sheets_.Complain(table, id, column, text);
    }
    void Missing(const BaseTable& table, std::string_view what) {
        sheets_.Complain(fmt::format("{}: there has to be {}", table.name, what));
    }
    void Exists(const BaseTable& table, int id, std::string_view column, int dataType, int to) {
        const BaseTable& other = *Data::GetData(dataType);
        // An id of -1 means that nothing is referred to, so it passes.
        if (to != -1 && !other.Find(to))
            Wrong(table, id, column, fmt::format("there is no {} {}", other.name, to));
    }
    // Both ends are included, and the first gap ends the search, so a call reports at most one
    // record.
    void EveryId(const BaseTable& table, int first, int last) {
        for (int id = first; id <= last; id++)
            if (!table.Find(id)) return Missing(table, fmt::format("a record {}", id));
    }
    template <class T, class Test>
    void Some(const Table<T>& table, std::string_view what, Test test) {
        // An empty table has no match either and is reported.
        for (const T& record : table)
            if (test(record)) return;
        Missing(table, what);
    }

    Sheets& sheets_;
};

}  // namespace game
