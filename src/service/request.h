#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "io/stream.h"

namespace morvo {

// The sender of a request. The object never changes; it is only replaced as a whole, because worker
// threads read it.
struct Identity {
    std::string host;                         // ends with "/"; empty: there is no service
    int appliVersion = 0, latestVersion = 0;  // of this program, and the newest one; 0: unknown
    std::string userId, friendId;             // empty: not registered yet
    std::string secret;                       // sent with every request, but never in an address
    bool isLoggedIn = false;
    int packageId = -1;                  // number of this package in the service; −1: unknown
    std::vector<std::string> arguments;  // messages of the service for the game
    std::map<std::string, int, std::less<>> logLevels;  // for scripts, see MorvoBase::SetLogLevel
};

// "&key=value", or an empty text if there is no value.
std::string MakeQuery(std::string_view key, std::string_view value);
std::string MakeQuery(std::string_view key, int64_t value);

// A unique number: random bytes as hexadecimal digits.
std::string NewNumber(int bytes = 8);

// The full address of a request like "friend/friend_search.php?friendid=7". Its arguments and the
// identity are scrambled. Checksums of these and of the body are added.
std::string MakeUrl(const Identity& who, std::string_view cgi,
                    const std::optional<Bytes>& send = std::nullopt);

}  // namespace morvo
