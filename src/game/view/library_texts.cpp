#include "game/view/library_texts.h"

#include <array>
#include <cstdlib>

#include "app/main_panel.h"
#include "base/calendar.h"
#include "base/text.h"
#include "game/main/number_text.h"
#include "game/view/number_image.h"

namespace game::Lib {

std::string TimeToString(int64_t seconds) {
    return fmt::format("{:02}:{:02}:{:02}", seconds / 3600, seconds / 60 % 60, seconds % 60);
}

std::string SecondsToString(int64_t seconds) {
    int64_t days = seconds / 86400, hours = seconds / 3600 % 24, minutes = seconds / 60 % 60,
            rest = seconds % 60;
    std::string text;
    if (days > 0) text += AppData::LT("<0>日", days);
    if (hours > 0) text += AppData::LT("<0>時間", hours);
    if (minutes > 0) text += AppData::LT("<0>分", minutes);
    if (rest > 0 || seconds == 0) text += AppData::LT("<0>秒", rest);
    return text;
}

std::string FormatDateString(int64_t ms, std::string_view pattern) {
    JCalendar date(ms, CompatPlugin::GetLocalOffset(ms));
    auto two = [&](JCalendar::Field field, int first = 0) {
        return fmt::format("{:02}", date.Get(field) + first);
    };
    std::array<std::pair<std::string_view, std::string>, 6> fields{{
        {"yyyy", std::to_string(date.Get(JCalendar::YEAR))},
        {"MM", two(JCalendar::MONTH, 1)},
        {"dd", two(JCalendar::DATE)},
        {"HH", two(JCalendar::HOUR_OF_DAY)},
        {"mm", two(JCalendar::MINUTE)},
        {"ss", two(JCalendar::SECOND)},
    }};
    std::string text;
    while (!pattern.empty()) {
        size_t used = 0;
        for (const auto& [name, value] : fields)
            if (pattern.starts_with(name)) {
                text += value;
                used = name.size();
                break;
            }
        if (!used) text += pattern[0], used = 1;
        pattern.remove_prefix(used);
    }
    return text;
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
    return std::string(size_t(std::max(columns - Digit(number), 0)), ' ') + std::to_string(number);
}

int Digit(int value) { return GetFig(value); }

bool IsSimpleChara(char32_t c) { return GetStringLength(FromCodePoints({&c, 1})) == 1; }
int GetStringLength(std::string_view text) { return FepPanel::GetStringLength(text); }

}  // namespace game::Lib
