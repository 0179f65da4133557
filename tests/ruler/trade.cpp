#include "ruler.h"

namespace game {

bool Trade(Ruler&) { return false; }

}  // namespace game
