#pragma once
#include "game/data/column.h"
#include "game/data/script.h"

// The values that follow the code of a script line. The reader, the checks and the printer use
// them.
namespace game {

// These types are not data types. A data type means the id of one of its records.
enum Operand : int { AnyNumber = -1, Comparer = -2, PointType = -3, MenuNumber = -4 };

// Empty if the code needs no values; null if the code is not allowed there.
const Ints* OperandsOf(Meaning::Kind kind, int code);

inline constexpr std::string_view kComparers[] = {">", ">=", "<=", "<", "=", "!="};

}  // namespace game
