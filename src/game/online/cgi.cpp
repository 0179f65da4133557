/*
 * Builds the addresses of single scripts, most of them with the version of the save data, and
 * sends a few requests itself. The functions ending in URL only put text together, while the
 * others connect and wait for the answer.
 */
#include "game/online/cgi.h"

#include "base/clock_time.h"
#include "base/config.h"
#include "base/log.h"
#include "base/text.h"
#include "game/ecs/save_version.h"
#include "service/http.h"
#include "service/request.h"

namespace game::AppData {
namespace {

std::string Version() { return fmt::format("&ver={}", LAST_SAVEDATA_VERSION); }

}  // namespace

std::string CgiRegistURL(std::string_view cm, std::string_view r) {
    return Config::URL_REGIST + Version() + MakeQuery("cm", cm) + MakeQuery("r", r);
}
morvo::Bytes CgiRegist(std::string_view cm, std::string_view r) {
    return Http::Connect({.url = CgiRegistURL(cm, r)}).at(0);
}
std::string CgiRegistScoreURL(std::string_view m, std::string_view s, std::string_view r) {
    return Config::URL_REGIST_SCORE + Version() + MakeQuery("m", m) + MakeQuery("s", s) +
           MakeQuery("r", r);
}
std::string CgiRankingURL(std::string_view m, std::string_view r, std::string_view p) {
    return Config::URL_RANKING + Version() + MakeQuery("m", m) + MakeQuery("r", r) +
           MakeQuery("p", p);
}

// The try covers the whole function, so a failed connection, an empty reply and an unreadable
// number all end in the log. The clock is set last, after everything else has succeeded.
void FetchServerTime(std::string_view server) try {
    auto reply =
        Http::Connect({.url = fmt::format("{}/android/gm{}/cgi/get_time.php", server, Config::PID),
                       .check = false});
    std::string text(reply.at(0).begin(), reply.at(0).end());
    // Only the first line counts; without a line break the whole text is taken. The server sends
    // seconds and the clock takes milliseconds, so 1,700,000,000 becomes 1,700,000,000,000.
    int64_t seconds = ParseLong(Trim(text.substr(0, text.find('\n'))));
    ClockTime::SetTime(seconds * 1000);
} catch (const std::exception& error) {
    Log::Info("server time", error);
}

std::vector<morvo::Bytes> PhpDlFile(std::string_view folder, std::string_view file) {
    // The slash belongs to the folder: "a" and "b" give "a/b.dat", an empty folder gives "b.dat".
    std::string path = folder.empty() ? "" : std::string(folder) + "/";
    return Http::Connect({.url = fmt::format("{}{}{}.dat", Config::URL_DATA, path, file),
                          .check = false,
                          .split = true});
}

}  // namespace game::AppData
