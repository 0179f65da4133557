#pragma once
#include <string>
#include <string_view>

namespace game {
class Sheets;

// One record by key or id, or all of a table, in the words of the sheets, with derived values.
int PrintRecords(const Sheets& sheets, std::string_view table, std::string_view record);

// For buildings, goods and people: what they cost, and in how many days of the game they pay.
void PrintBalance(const Sheets& sheets);

std::string ParamName(int id);  // as the sheets call a parameter

}  // namespace game
