#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "io/stream.h"

namespace morvo {

// Who sends a request. Never changed, only replaced as a whole, since workers read it.
struct Identity {
    std::string host;                         // ends with "/"; empty: there is no service
    int appliVersion = 0, latestVersion = 0;  // ours, and the newest there is; 0: unknown
    std::string userId, friendId;             // empty: not known there yet
    std::string secret;                       // sent with every request, but never in an address
    bool isLoggedIn = false;
    int packageId = -1;                  // what the service calls this package; −1: unknown
    std::vector<std::string> arguments;  // that the service wants the game to know
    std::map<std::string, int, std::less<>> logLevels;  // of scripts, see MorvoBase::SetLogLevel
};

// "&key=value", or nothing without a value.
std::string MakeQuery(std::string_view key, std::string_view value);
std::string MakeQuery(std::string_view key, int64_t value);

// A number that is unique: so many random bytes, in hexadecimal digits.
std::string NewNumber(int bytes = 8);

// The whole address of a request like "friend/friend_search.php?friendid=7". Its arguments and the
// identity are scrambled; a checksum of them and one of the body are added.
std::string MakeUrl(const Identity& who, std::string_view cgi,
                    const std::optional<Bytes>& send = std::nullopt);

}  // namespace morvo
