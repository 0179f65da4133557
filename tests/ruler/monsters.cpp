#include "ruler.h"

namespace game {

bool KeepMonsters(Ruler&) { return false; }

}  // namespace game
