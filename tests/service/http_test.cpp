#include "service/http.h"

#include <doctest/doctest.h>

#include "base/text.h"

using namespace morvo;

TEST_CASE("answers, whole and in parts") {
    struct Case {
        std::string_view reply;
        bool check, split;
        std::vector<std::string_view> parts;
    };
    using namespace std::literals;
    for (const Case& c : std::initializer_list<Case>{
             {"OK\n7"sv, true, false, {"7"}},
             {"OK"sv, true, false, {""}},
             {"OK"sv, true, true, {}},
             {"anything"sv, false, false, {"anything"}},
             {"OK|\0\0\0\2ab\0\0\0\0\0\0\0\1c"sv, true, true, {"ab", "", "c"}},
         }) {
        CAPTURE(c.reply);
        std::vector<Bytes> parts = Http::ReadReply(AsBytes(c.reply), c.check, c.split);
        REQUIRE(parts.size() == c.parts.size());
        for (size_t i = 0; i < parts.size(); i++) CHECK(AsText(parts[i]) == c.parts[i]);
    }
}

TEST_CASE("damaged answers are refused") {
    struct Case {
        std::string_view reply;
        int code;
        std::string_view text;
    };
    using namespace std::literals;
    for (const Case& c : std::initializer_list<Case>{
             {"NG\n2\nBack at noon|or so"sv, ErrorCode::ERROR_MAINTENANCE, "Back at noon<br>or so"},
             {"NG\n200"sv, ErrorCode::ERROR_FRIEND_FULL,
              "通信を許可し電波状況<br>を確認して下さい"},
             {"<html>\nlog in here"sv, Http::HTTP_NG, "ml) log in here"},
             {"O"sv, Http::HTTP_NG, "通信を許可し電波状況<br>を確認して下さい"},
         }) {
        CAPTURE(c.reply);
        try {
            Http::ReadReply(AsBytes(c.reply), true, false);
            FAIL("taken for an answer");
        } catch (const Http::ConnectionException& error) {
            CHECK(error.code() == c.code);
            CHECK(error.DisplayMessage() == c.text);
        }
    }
    // Lengths beyond the end
    CHECK_THROWS_AS(Http::ReadReply(AsBytes("OK|\x7f\xff\xff\xff"sv), true, true), EOFException);
    CHECK_THROWS_AS(Http::ReadReply(AsBytes("OK|\0\0"sv), true, true), MorvoException);
}
