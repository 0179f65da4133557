/*
 * Marks a record as found, and drops "new" once seen.
 */
#include "game/data/base_data.h"

namespace game {

void BaseData::Find(bool isNew) {
    state_ = STATE_FOUND;
    new_ = isNew;
}

void BaseData::ClearNew() {
    if (seen_) new_ = seen_ = false;
}

}  // namespace game
