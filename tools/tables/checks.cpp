#include "checks.h"

#include "sheets.h"

namespace game {

void Check(Sheets&) {}

}  // namespace game
