#include "ruler.h"

namespace game {

bool Study(Ruler&) { return false; }

}  // namespace game
