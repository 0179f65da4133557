#pragma once
#include "game/data/column.h"
#include "game/data/script.h"

// What stands after the code of a script line. Reader, checker and printer follow it.
namespace game {

// Other than a data type, whose record is meant.
enum Operand : int { AnyNumber = -1, Comparer = -2, PointType = -3, MenuNumber = -4 };

// Empty for codes that need nothing; null where the code has no meaning there.
const Ints* OperandsOf(Meaning::Kind kind, int code);

inline constexpr std::string_view kComparers[] = {">", ">=", "<=", "<", "=", "!="};

}  // namespace game
