/*
 * Checks the two parsers that stand between the user and the program: ParseOptions for the command
 * line and ParseScript for scripted input. Good input is compared field by field. Bad input has to
 * raise an OptionError whose text is compared as a whole, so a changed message needs a change in
 * the table as well.
 */
#include <doctest/doctest.h>

#include "host/options.h"
#include "host/scripted/script.h"

using namespace morvo;

TEST_CASE("options are read from the command line") {
    Options options = ParseOptions(
        {"--size", "720x960", "--time", "2030-04-01T09:30", "--seed", "7", "--lang", "ja"});
    CHECK(options.size == Size{720, 960});
    CHECK(options.timeMs == 1901266200000);  // date -u -d 2030-04-01T09:30 +%s
    CHECK(options.seed == 7);
    CHECK(options.language == "ja");
    // A date alone means midnight UTC: one day after the epoch is 24 * 3600 * 1000 ms.
    CHECK(ParseOptions({"--time", "1970-01-02"}).timeMs == 86400000);
}

TEST_CASE("a wrong command line or script causes an error message of one line") {
    struct {
        std::vector<std::string> arguments;
        // Blank lines and comments count as lines, so fly in the fourth line is reported as
        // a.play:4.
        std::string script;
        const char* says;
    } cases[] = {
        {{"--fast"}, "", "unknown option '--fast' (--help lists them)"},
        {{"--data"}, "", "--data needs a value"},
        {{"--data", ""}, "", "--data needs a value"},
        {{"--size", "big"}, "", "'big' is no size like 720x960, at least 120x120"},
        {{"--size", "720x960x2"}, "", "'720x960x2' is no size like 720x960, at least 120x120"},
        {{"--lang", "fr"}, "", "--lang is en or ja, not 'fr'"},
        {{"--seed", "x"}, "", "--seed needs a whole number, not 'x'"},
        {{"--time", "2030-02-30"}, "", "'2030-02-30' is no time like 2030-04-01T09:00"},
        {{}, "wait 1\n\n# a comment\nfly 3", "a.play:4: unknown command 'fly'"},
        {{}, "tap 3", "a.play:1: 'tap' needs X Y"},
        {{}, "focus maybe", "a.play:1: 'focus' needs one of on|off"},
        {{}, "key Anykey", "a.play:1: unknown key 'Anykey'"},
        {{}, "resize 9x9", "a.play:1: '9x9' is no size like 720x960, at least 120x120"},
        {{}, "picture", "a.play:1: 'picture' needs more"},
    };
    for (const auto& c : cases) {
        std::string said;
        try {
            ParseOptions(c.arguments);
            ParseScript("a.play", c.script);
        } catch (const OptionError& error) {
            // If nothing is thrown, said stays empty and matches no case.
            said = error.what();
        }
        CHECK(said == c.says);
    }
}
