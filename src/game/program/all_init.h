#pragma once

namespace game::AppData {

void AllInit();  // a town form without a realm, and nothing left to tell of the last one

}  // namespace game::AppData
