/*
 * Turns the rate columns of a lottery into number rows and tells whether its period includes a
 * date. NewGame parses text in one common format. The job table stores grids, so its getters write
 * them out as that text first, and both kinds share one parser.
 */
#include "game/data/gacha_data.h"

#include <stdexcept>

#include "base/text.h"
#include "game/common/clock.h"
#include "game/data/string_array_stream.h"

namespace game {
namespace {

// "1,300<br>2,500"
Ints2 ParseRates(std::string_view text) {
    Ints2 rows;
    for (StringArrayStream lines(text, "<br>"); lines.position() < lines.size();) {
        std::string line = lines.GetString();
        StringArrayStream numbers(Trim(line), ",");
        Ints row;
        while (numbers.position() < numbers.size()) row.push_back(numbers.GetInt());
        // Fewer than two numbers stop the loading with an exception. Further numbers on a line are
        // kept in the row.
        if (row.size() < 2)
            throw std::invalid_argument(fmt::format("'{}' is no prize group and its chance", line));
        rows.push_back(row);
    }
    return rows;
}

std::string WriteRates(const Ints3& grids) {
    // Only the first grid counts, and there must be one. For the extra rates, NewGame reads this
    // mark as no rows.
    if (grids[0].empty()) return "n/a";
    std::string text;
    for (const Ints& row : grids[0])
        text += fmt::format("{}{},{}", text.empty() ? "" : "<br>\n", row[0], row[1]);
    return text;
}

}  // namespace

void BaseGacha::NewGame() {
    groupRateTable_ = ParseRates(GetGroupRateTableString());
    std::string extra = GetGroupSRankExtraRateString();
    groupSRankExtraRateTable_ = Trim(extra) == "n/a" ? Ints2() : ParseRates(extra);
}

bool BaseGacha::IsDuring() const {
    return IsDuring(AppData::GetRealMonth(), AppData::GetRealDay());
}

bool BaseGacha::IsDuring(int month, int day) const {
    // Both end days are included. A period within one month can't run through a new year.
    if (startMonth == finishMonth)
        return month == startMonth && startDate <= day && day <= finishDate;
    if (month == startMonth) return day >= startDate;
    if (month == finishMonth) return day <= finishDate;
    if (startMonth < finishMonth) return startMonth < month && month < finishMonth;
    // From month 11 to month 2, month 12 passes the first test and month 1 the second, while month
    // 5 fails both.
    return month > startMonth || month < finishMonth;  // the period includes the end of the year
}

std::string GachaJobData::GetGroupRateTableString() const { return WriteRates(groupRateTable); }
std::string GachaJobData::GetGroupSRankExtraRateString() const {
    return WriteRates(groupSRankExtraRate);
}

}  // namespace game
