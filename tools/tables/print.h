#pragma once
#include <string>
#include <string_view>

namespace game {
class Sheets;

// Prints one record by key or id, or a whole table, with the words of the sheets and with derived
// values.
int PrintRecords(const Sheets& sheets, std::string_view table, std::string_view record);

// Prints the prices of buildings, goods and people, and the days of the game until they pay for
// themselves.
void PrintBalance(const Sheets& sheets);

std::string ParamName(int id);  // the name of a parameter in the sheets

}  // namespace game
