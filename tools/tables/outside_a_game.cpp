// The tables are read here without a realm: its clock stands still, its best town has rank 1. The
// game's own functions go before these where they are linked in.
#include "game/main/app_data.h"
#include "game/main/clock.h"
#include "game/main/number_text.h"

namespace game::AppData {

[[gnu::weak]] int32_t& Saved(SaveInt) {
    static int32_t value;
    return value = 1;
}
[[gnu::weak]] bool IsTopForm(int) { return false; }
[[gnu::weak]] int64_t GetTimeMillis() { return 0; }
[[gnu::weak]] int GetRealMonth() { return 1; }
[[gnu::weak]] int GetRealDay() { return 1; }
[[gnu::weak]] int GetHour() { return 12; }
[[gnu::weak]] int GetDayNumber() { return 0; }
[[gnu::weak]] std::string Comma(int64_t value) { return std::to_string(value); }

}  // namespace game::AppData
