#pragma once
#include <cstdint>

#include "game/data/base_data.h"

// Conditions written in the tables: an event fires, a trophy is won, a topic is found when all its
// lines hold. Each line is a code of Script::Type and its operands.
namespace game::AppData {

struct TermProgress {
    int64_t value = 0, target = 0;  // of the last line looked at; 0 of 0 for a yes-or-no line
};

// While one of these lives, each thing is counted once for all that ask in this update of the world
// or before the next one. What the player looks at is counted anew.
struct TermPass {
    explicit TermPass(bool anew = false);
    ~TermPass();
};

bool CheckTerm(int eventId);  // an event that is due: never one without lines
bool CheckTerm(const Ints2& script, bool allowNoTerm);
bool CheckTermProgress(const Ints2& script, TermProgress& progress, bool allowNoTerm);
bool CheckTerm(const Ints& line, TermProgress& progress);
// Takes the amounts that a script asks for; the caller has checked that it holds.
void ConsumeScript(const Ints2& script);
bool Compare(int64_t value, int64_t target, int comparer);

}  // namespace game::AppData
