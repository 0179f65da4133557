#include "base/config.h"

#include <fmt/format.h>

#include "base/hooks.h"
#include "base/string_util.h"

namespace morvo {

void Config::Init() {
    if (PORTAL_SITE.empty()) return;
    std::string folder = fmt::format("{}/gm{}/", PORTAL_SITE, PID);
    auto script = [&](const char* name) {
        return fmt::format("{}{}.php?{}&pid={}", folder, name, CGI_COMMON_QUERY, PID);
    };
    URL_PACKAGE = folder + APPLI_NAME + ".jar";
    URL_DATA = folder + "data/";
    URL_PHP = folder + "php/";
    URL_SP = script("save");
    URL_REGIST = script("regist");
    URL_RANKING = script("ranking");
    URL_REGIST_SCORE = script("regist_score");
    URL_GET_SCORE = script("get_score");
    NUMB_SERVER = PORTAL_SITE + "/ncmb/";
    MORVO_ACOUNT_SERVER = PORTAL_SITE + "/web/";

    bool android = APPLI_TYPE == APPLITYPE_ANDROID;
    const char* store = !android                         ? ""
                        : BUILD_TYPE == BUILDTYPE_AMAZON ? "amazon/"
                        : BUILD_TYPE == BUILDTYPE_AU     ? "au/"
                                                         : "";
    URL_SITE =
        fmt::format("{}/{}/{}{}?pid={}&from=on50", PORTAL_SITE, android ? "android" : "iphone",
                    store, Hooks::japanese() ? "" : "en/", PID);
}

std::string Config::ConvertExtension(std::string_view file) {
    return StringUtil::Replace(StringUtil::Replace(file, ".gif", ".png"), ".mld", ".ogg");
}

}  // namespace morvo
