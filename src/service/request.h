#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "io/stream.h"

namespace morvo {

// Who asks. Workers take it as it stands when their question leaves.
struct Identity {
    std::string host;                         // ends with "/"; empty: there is no service
    int appliVersion = 0, latestVersion = 0;  // ours, and the newest there is; 0: nobody said
    std::string userId, friendId;             // empty: not known there yet
    std::string secret;                       // goes with every question, never into an address
    bool isLoggedIn = false;
};

// "&key=value", or nothing without a value.
std::string MakeQuery(std::string_view key, std::string_view value);
std::string MakeQuery(std::string_view key, int64_t value);

// Tells one thing from all others: so many random bytes, in hexadecimal digits.
std::string NewNumber(int bytes = 8);

// The whole address of a request like "friend/friend_search.php?friendid=7". What it asks, and who,
// stands scrambled in it, with a checksum of that and one of the body.
std::string MakeUrl(const Identity& who, std::string_view cgi,
                    const std::optional<Bytes>& send = std::nullopt);

}  // namespace morvo
