#include "print.h"

#include "sheets.h"

namespace game {

int PrintRecords(const Sheets&, std::string_view, std::string_view) { return 0; }

void PrintBalance() {}

}  // namespace game
