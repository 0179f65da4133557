/*
 * Reads the command line into an Options object and stops at the first bad argument with an
 * OptionError whose text is meant for the user. ParseOptions walks through the arguments once, and
 * its helper value() moves the same index on, so a value is never read as an option. If an option
 * is repeated, the last value counts.
 */
#include "host/options.h"

#include <chrono>
#include <cstdio>

#include "base/errors.h"
#include "base/text.h"
#include "host/http.h"

namespace morvo {

Size ParseSize(const std::string& text) {
    int width = 0, height = 0, end = 0;
    // %n stores how many characters were read. For "720x960p" that is 7 of 8, so the text is
    // refused. Four digits at most are read per number, so "12345x600" fails at the missing x.
    if (std::sscanf(text.c_str(), "%4dx%4d%n", &width, &height, &end) != 2 ||
        size_t(end) != text.size() || width < 120 || height < 120 || width > 8192 || height > 8192)
        throw OptionError("'" + text + "' is no size like 720x960, at least 120x120");
    return {width, height};
}

static int64_t ParseTime(const std::string& text) {
    namespace chrono = std::chrono;
    int year = 0, month = 0, day = 0, hour = 0, minute = 0, end = 0;
    // The first %n covers a date alone, the second one a date with time. "2030-04-01" reads 3
    // numbers and means midnight; "2030-04-01T09" reads 4 and is refused.
    int read = std::sscanf(text.c_str(), "%4d-%2d-%2d%nT%2d:%2d%n", &year, &month, &day, &end,
                           &hour, &minute, &end);
    chrono::year_month_day date{chrono::year(year), chrono::month(unsigned(month)),
                                chrono::day(unsigned(day))};
    // date.ok() refuses days that the calendar lacks, such as 2030-02-30.
    if ((read != 3 && read != 5) || size_t(end) != text.size() || !date.ok() || year < 1970 ||
        hour < 0 || hour > 23 || minute < 0 || minute > 59)
        throw OptionError("'" + text + "' is no time like 2030-04-01T09:00");
    // Counted as UTC, without a time zone: 1970-01-02T01:00 gives 90000000.
    chrono::milliseconds time =
        chrono::sys_days(date).time_since_epoch() + chrono::hours(hour) + chrono::minutes(minute);
    return time.count();
}

Options ParseOptions(const std::vector<std::string>& arguments) {
    Options options;
    options.all = arguments;
    for (size_t i = 0; i < arguments.size(); i++) {
        // This reference stays on the option when value() moves i, so the error message names the
        // right one.
        const std::string& name = arguments[i];
        auto value = [&] {
            if (++i == arguments.size() || arguments[i].empty())
                throw OptionError(name + " needs a value");
            return arguments[i];
        };
        if (name == "--content") {
            options.content = value();
        } else if (name == "--data") {
            options.data = value();
        } else if (name == "--play") {
            options.play = value();
        } else if (name == "--meet") {
            options.meet = value();
        } else if (name == "--lang") {
            options.language = value();
            if (options.language != "en" && options.language != "ja")
                throw OptionError("--lang is en or ja, not '" + options.language + "'");
        } else if (name == "--seed") {
            std::string text = value();
            try {
                // Negative numbers are allowed and wrap around: -1 becomes the largest 64-bit
                // seed.
                options.seed = uint64_t(ParseLong(text));
            } catch (const FormatException&) {
                throw OptionError("--seed needs a whole number, not '" + text + "'");
            }
        } else if (name == "--time") {
            options.timeMs = ParseTime(value());
        } else if (name == "--size") {
            options.size = ParseSize(value());
        } else if (name == "--service") {
            options.service = value();
            if (options.service != "none" && !IsPrivateLine(options.service))
                throw OptionError("--service is an address with https://, not '" + options.service +
                                  "'");
        } else if (name == "--dev") {
            options.dev = true;
        } else if (name == "--help") {
            // Only sets a flag. The arguments after it are still checked and can still throw.
            options.help = true;
        } else {
            throw OptionError("unknown option '" + name + "' (--help lists them)");
        }
    }
    return options;
}

}  // namespace morvo
