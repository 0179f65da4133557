#include "ruler.h"

namespace game {

bool Explore(Ruler&) { return false; }

}  // namespace game
