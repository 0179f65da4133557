/*
 * Builds the address of a request to the service from a script name, its arguments and the
 * sender's identity. MakeUrl splits off the arguments, adds the standard ones, encodes them and
 * appends checksums. AddressOf finds the place of the script, and MakeQuery writes single
 * arguments.
 */
#include "service/request.h"

#include <fmt/format.h>

#include <regex>

#include "base/config.h"
#include "base/hooks.h"
#include "base/string_util.h"
#include "base/text.h"
#include "base/url.h"
#include "host/host.h"
#include "io/checksum.h"
#include "io/encrypter.h"

namespace morvo {
namespace {

constexpr int kLogLevel = 222;  // everything; for the log of the service

// The name "friend_get" of "friend/friend_get.php"
std::string_view NameOf(std::string_view script) {
    // If neither ending is there, both searches give npos, the path stays as long as the script,
    // and the script is returned unchanged with its folders.
    std::string_view path = script.substr(0, std::min(script.find(".php"), script.find(".cgi")));
    return path.size() == script.size() ? script : path.substr(path.rfind('/') + 1);
}

}  // namespace

std::string MakeQuery(std::string_view key, std::string_view value) {
    // A value that has nothing but this mark counts as empty, so the argument is left out.
    std::string plain = StringUtil::Replace(value, "\b", "");  // it marks the end of names
    return plain.empty() ? "" : fmt::format("&{}={}", key, URLEncoder::Encode(plain));
}
std::string MakeQuery(std::string_view key, int64_t value) {
    return MakeQuery(key, std::to_string(value));
}

std::string NewNumber(int bytes) {
    std::string number;
    for (char byte : Host::Get().RandomBytes(bytes)) number += fmt::format("{:02x}", uint8_t(byte));
    return number;
}

// The address of a script. It is in the folder of this game in the service, unless the script
// contains another place.
static std::string AddressOf(const Identity& who, const std::string& script) {
    static const std::regex placed("/gm[0-9]+/cgi/");
    bool isWhole = script.starts_with("http://") || script.starts_with("https://");
    if (isWhole) return script;
    if (std::regex_search(script, placed)) return who.host + script;
    return fmt::format("{}android/gm{}/cgi/{}", who.host, Config::PID, script);
}

std::string MakeUrl(const Identity& who, std::string_view cgi, const std::optional<Bytes>& send) {
    // Without arguments the mark is npos, which is beyond the end, so the query starts empty.
    size_t mark = std::min(cgi.find('?'), cgi.find('&'));
    std::string_view script = cgi.substr(0, mark);
    std::string query;
    if (mark < cgi.size()) query = "&" + std::string(cgi.substr(mark + 1));
    // Arguments of the caller win over the standard ones. The "&" in the search keeps "&server=3"
    // from being taken for "ver".
    auto add = [&](std::string_view key, std::string_view value) {
        if (query.find(fmt::format("&{}=", key)) == std::string::npos)
            query += MakeQuery(key, value);
    };
    std::string package = Host::Get().PackageName();
    add("pid", std::to_string(Config::PID));
    add("ver", std::to_string(who.appliVersion));
    add("userid", who.userId);
    add("pkg", package);

    // "a.php?&x=1" would give "&&x=1". Pairs are merged, and the first "&" is dropped.
    Bytes hidden = ToBytes(std::string_view(StringUtil::Replace(query, "&&", "&")).substr(1));
    Encrypter::Encode(hidden, Config::QUERY_KEY);
    std::string text = Base64::Encode(hidden);
    // The checksum belongs to the Base64 text before the URL encoding.
    std::string url = fmt::format("{}?_1={}&_2={}", AddressOf(who, std::string(script)),
                                  URLEncoder::Encode(text), MD5::GetValue(AsBytes(text)));
    if (send) url += "&_3=" + MD5::GetValue(*send);
    auto level = who.logLevels.find(NameOf(script));
    return url + fmt::format("&hl={}&log={}&pkg={}", Hooks::japanese() ? "ja" : "en",
                             level == who.logLevels.end() ? kLogLevel : level->second, package);
}

}  // namespace morvo
