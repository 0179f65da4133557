#include "ruler.h"

namespace game {

bool Collect(Ruler&) { return false; }

}  // namespace game
