/*
 * Lets several players talk to one Service directly. Ask builds the address as the client does,
 * takes it apart again and hands it to Service::Answer. Get and Code read the result, and Join,
 * Set and Read build on them. Join must come first, since it supplies the identity that the other
 * calls pass on.
 */
#pragma once
#include <doctest/doctest.h>

#include <optional>
#include <string>

#include "base/string_util.h"
#include "io/stream_util.h"
#include "service/game_data_record.h"
#include "service/request.h"
#include "service/server/moving.h"
#include "temporary_folder.h"

// A service and its players. Requests are passed without a network, and the test sets the clock.
struct Players {
    // Declared before the service, so it exists before the service opens its files and goes only
    // after the service has ended.
    TemporaryFolder folder;
    service::Service service{folder.Path().string()};
    Players() {
        service.isForTests = true;
        for (auto* tables : {&service.players, &service.saves})
            tables->Ask("PRAGMA synchronous = OFF");  // no protection against power failures
    }

    std::string Ask(const morvo::Identity& who, const std::string& cgi,
                    const std::optional<morvo::Bytes>& body = std::nullopt) {
        std::string url = morvo::MakeUrl(who, cgi, body);
        size_t mark = url.find('?');
        std::string sent;
        // The client adds these four bytes to a body, even to an empty one. Without a body nothing
        // is added.
        if (body) sent = std::string(body->begin(), body->end()) + "\x49\x96\x02\xD2";
        return service.Answer(url.substr(0, mark), service::ReadPairs(url.substr(mark + 1)), sent,
                              who.secret);
    }
    // Get returns the answer after "OK", Code the number of the error or 0.
    std::string Get(const morvo::Identity& who, const std::string& cgi,
                    const std::optional<morvo::Bytes>& body = std::nullopt) {
        std::string answer = Ask(who, cgi, body);
        CAPTURE(cgi);
        CAPTURE(answer);
        // Ends the test on an error, so callers can rely on the returned text.
        REQUIRE(answer.starts_with("OK\n"));
        return answer.substr(3);
    }
    int Code(const morvo::Identity& who, const std::string& cgi,
             const std::optional<morvo::Bytes>& body = std::nullopt) {
        std::string answer = Ask(who, cgi, body);
        // "NG\n2\nTea" gives 2, since stoi starts after the three characters and stops at the line
        // break.
        return answer.starts_with("OK") ? 0 : std::stoi(answer.substr(3));
    }
    morvo::Identity Join(const std::string& name, const std::string& country = "JP") {
        morvo::Identity who{.host = "/", .appliVersion = 100};
        std::string answer = Get(who, "login.php" + morvo::MakeQuery("c", country));
        morvo::List<std::string> lines = morvo::StringUtil::Split(answer, "\n");
        who.userId = lines.at(2);
        who.friendId = lines.at(3);
        who.secret = lines.at(5);
        // This request already needs the identity filled in above.
        Get(who, "friend/regist_friend.php" + morvo::MakeQuery("name", name) +
                     morvo::MakeQuery("m", 60));
        return who;
    }

    // ---- Rows
    static morvo::Bytes Body(const morvo::GameDataRecord& row) {
        morvo::OutputStream out;
        out.Put(int32_t(1));
        row.Pack(out);
        return std::move(out).ToByteArray();
    }
    int Set(const morvo::Identity& who, int friendId, const std::string& columns,
            const std::string& more = "") {
        // The extra text goes right after "mode=set", so it has to begin with '&'.
        return Code(who, "gamedata.php?mode=set" + more,
                    Body(morvo::GameDataRecord(friendId, 0, columns)));
    }
    std::string Read(const morvo::Identity& who, const morvo::Identity& whose,
                     const std::string& column) {
        std::string answer = Get(who, "gamedata.php?mode=get",
                                 Body(morvo::GameDataRecord(std::stoi(whose.friendId), 0, column)));
        morvo::Bytes bytes(answer.begin(), answer.end());
        morvo::InputStream in(bytes);
        // Two strings follow these 20 bytes. The first is read only to get past it, and the second
        // is the value.
        in.Skip(4 + 16);
        morvo::StreamUtil::ReadString(in);
        return morvo::StreamUtil::ReadString(in);
    }
};
