/*
 * Checks how Http takes the service's answers apart and how connections end. The first two tests
 * pass bytes straight to Http::ReadReply. The last one needs a real server: a handler holds
 * requests open while a second thread cancels them, and a Host with fixed replies acts as the
 * player who is asked whether to try again.
 */
#include "service/http.h"

#include <doctest/doctest.h>

#include "base/config.h"
#include "base/job.h"
#include "base/text.h"
#include "host/host.h"
#include "service/online_service.h"

using namespace morvo;

TEST_CASE("answers can be read in one or several parts") {
    struct Case {
        std::string_view reply;
        bool check, split;
        std::vector<std::string_view> parts;
    };
    using namespace std::literals;
    // The sv suffix keeps the zero bytes in the texts. With split, a length of four bytes, highest
    // first, precedes each part: 0 0 0 2 gives "ab", 0 0 0 0 an empty part and 0 0 0 1 "c".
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
            // FAIL leaves with an exception of doctest's own, which the handler below does not
            // catch.
            FAIL("taken for an answer");
        } catch (const Http::ConnectionException& error) {
            CHECK(error.code() == c.code);
            CHECK(error.DisplayMessage() == c.text);
        }
    }
    // A length beyond the end of the data.
    CHECK_THROWS_AS(Http::ReadReply(AsBytes("OK|\x7f\xff\xff\xff"sv), true, true), EOFException);
    // Here the length itself is cut off after two of its four bytes.
    CHECK_THROWS_AS(Http::ReadReply(AsBytes("OK|\0\0"sv), true, true), MorvoException);
}

TEST_CASE("a request can be cancelled, and after a connection error the player can try again") {
    struct Player : Host {
        int Dialog(int, const std::string&, const std::string&,
                   const std::vector<std::string>&) override {
            // Yes to the first question and no to the second: a connection that keeps failing is
            // tried twice and then throws.
            return asked++ == 0 ? YES : NO;
        }
        int asked = 0;
    } player;
    OnlineService service;
    std::atomic<bool> arrived = false, isOver = false;
    service.server.Get("/slow", [&](const auto&, auto&) {
        arrived = true;
        while (!isOver) std::this_thread::yield();
    });
    service.server.Get("/no", [](const auto&, auto& reply) {
        reply.set_content("NG\n6\nNo|never", "text/plain");
    });
    if (!service.Listen()) return;
    Jobs::Init();
    Config::INTERNET = true;

    HttpObject line(true);
    CHECK_THROWS(line.Connect({.url = "http://127.0.0.1:1/"}));  // no server there
    CHECK(player.asked == 2);
    CHECK(line.GetErrorCode() == Http::HTTP_NG);
    CHECK(line.PopErrorUrl() == "http://127.0.0.1:1/");
    CHECK(line.GetErrorUrl().empty());
    CHECK_THROWS(line.Connect({.url = service.address + "/no"}));
    CHECK(player.asked == 2);  // the service has answered, so there is no question
    CHECK(line.PopErrorText() == "No<br>never");
    CHECK(line.GetErrorText2() == "NG\n6\nNo|never");
    CHECK(Http::GetErrorCode() == Http::HTTP_OK);  // this connection does not count there

    auto cut = [&](auto request, auto end) {
        // This must come before the thread starts. A value left from the previous cut would let it
        // end the request before the server has it.
        arrived = false;
        std::thread other([&] {
            while (!arrived) std::this_thread::yield();
            end();
        });
        CHECK_THROWS(request());
        other.join();
    };
    Http::Question slow{.url = service.address + "/slow"};
    cut([&] { line.Connect(slow); }, [&] { line.Interrupt(); });
    CHECK(!line.IsConnect());
    cut([&] { Http::Connect(slow); }, Http::Interrupt);
    {
        // While this object is alive, a plain Http::Connect can be cancelled through it.
        ConnectObject own;
        cut([&] { Http::Connect(slow); }, [&] { own.Interrupt(); });
        CHECK(Http::GetErrorUrl() == own.GetErrorUrl());
        Http::SetError(nullptr);
    }
    CHECK(Http::PopErrorCode() == Http::HTTP_NG);
    // Of these two texts, PopErrorText gives the second.
    MorvoException full("cannot write 'preferences': …", "The disk is full");
    Http::SetError(&full);
    CHECK(Http::PopErrorText() == "The disk is full");
    CHECK(player.asked == 2);
    // Releases the handlers of /slow. The destructor of the service joins the server's thread,
    // which waits for them.
    isOver = true;
    Config::INTERNET = false;
    Jobs::Finish();
}
