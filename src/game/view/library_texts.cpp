/*
 * Turns durations, dates and numbers into texts, partly through the translations and number
 * formats of AppData.
 */
#include "game/view/library_texts.h"

#include "base/calendar.h"
#include "base/string_util.h"
#include "game/common/app_data.h"
#include "game/common/number_text.h"
#include "game/common/save_keys.h"
#include "game/view/number_image.h"
#include "language/language.h"

namespace game::Lib {

std::string TimeToString(int64_t seconds) {
    // Hours don't turn into days: 90000 seconds give "25:00:00".
    return fmt::format("{:02}:{:02}:{:02}", seconds / 3600, seconds / 60 % 60, seconds % 60);
}

std::string SecondsToString(int64_t seconds) {
    int64_t days = seconds / 86400, hours = seconds / 3600 % 24, minutes = seconds / 60 % 60,
            rest = seconds % 60;
    List<std::string> units;
    if (days > 0) units.push_back(AppData::LT("<0>日", days));
    if (hours > 0) units.push_back(AppData::LT("<0>時間", hours));
    if (minutes > 0) units.push_back(AppData::LT("<0>分", minutes));
    // Units of zero are left out, but a duration of 0 still needs one, or the text would be empty.
    if (rest > 0 || seconds == 0) units.push_back(AppData::LT("<0>秒", rest));
    return StringUtil::Join(Language::Japanese() ? "" : " ", units);
}

std::string FormatDateString(int64_t ms, std::string_view pattern) {
    // The offset is asked for this moment, because it can differ between summer and winter.
    return JCalendar(ms, CompatPlugin::GetLocalOffset(ms)).ToString(pattern);
}

std::string YEN(std::string_view unit, int64_t value, bool comma) {
    bool dollars = AppData::Saved(AppData::SYSSAVEI_CURRENCY) == 1;
    std::string number = AppData::Unit(value, comma);
    // This comes before the test for dollars, so the currency setting has no effect on the game's
    // own money.
    if (unit == "万円" || unit == "万") return number + "G";
    if (dollars) {
        // A dollar counts as 100 yen and the rest is dropped: 1234 yen become $12.
        std::string amount = AppData::Unit(value / 100, comma);
        return unit == "円" || unit == "\\" ? "$" + amount : amount + std::string(unit);
    }
    if (!Language::Japanese() && (unit == "円" || unit == "\\")) return "¥" + number;
    return AppData::YEN(unit, value, comma);
}

std::string NumToPic(int value, std::string_view picHeader) {
    std::string text;
    for (char c : std::to_string(value)) text += fmt::format("<pic={}_{}>", picHeader, c);
    return text;
}

std::string ConvertToPointNumberStr(int64_t hundredths) {
    return fmt::format("{:03}", hundredths).insert(1, ".");
}

std::string GetRightAlingNumString(int number, int columns) {
    // Numbers are aligned to the right by default, with spaces in front.
    return fmt::format("{:{}}", number, columns);
}

int Digit(int value) { return GetFig(value); }

}  // namespace game::Lib
