#include "ruler.h"

namespace game {

bool Fight(Ruler&) { return false; }

}  // namespace game
