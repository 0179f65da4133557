#pragma once
#include <cstdint>

#include "game/data/base_data.h"

// Conditions in the data tables, for instance of events, trophies and research. A condition is met
// when all its lines are true. Each line is a code of Script::Type and its operands.
namespace game::AppData {

struct TermProgress {
    int64_t value = 0, target = 0;  // of the last line checked; both 0 for a yes-or-no line
};

// While one of these exists, each value is counted only once for all conditions that are checked
// between two updates of the world. With `anew` the values are counted again, for screens that the
// player looks at.
struct TermPass {
    explicit TermPass(bool anew = false);
    ~TermPass();
};

bool CheckTerm(int eventId);  // false for events without conditions
bool CheckTerm(const Ints2& script, bool allowNoTerm);
bool CheckTermProgress(const Ints2& script, TermProgress& progress, bool allowNoTerm);
bool CheckTerm(const Ints& line, TermProgress& progress);
// Takes the amounts that a script asks for. Call CheckTerm first.
void ConsumeScript(const Ints2& script);
bool Compare(int64_t value, int64_t target, int comparer);

}  // namespace game::AppData
