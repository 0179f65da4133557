/*
 * Applies named settings to the static fields of Config and derives further values from them.
 * Create looks up the names of a table in the given map and writes the values through pointers.
 * Init then joins portal, game number, query and store into addresses, so it has to run after the
 * fields it reads are set. The remaining functions read a developer's file, restart the drawing
 * counters, check the model name and adapt file names to the platform.
 */
#include "base/config.h"

#include <algorithm>
#include <fstream>

#include <fmt/format.h>

#include "base/hooks.h"
#include "base/string_util.h"
#include "base/text.h"

namespace morvo {
namespace {

// Ties a name to the field it changes. The pointer type held in the variant also fixes which type
// of value Create accepts.
struct Setting {
    const char* name;
    std::variant<bool*, int*, std::string*> value;
    bool isForDevelopers = false;
};
// Only fields listed here can be set by name. The flag marks those that Create skips when isRoot
// is false.
const Setting kSettings[] = {
    {"BUILD_TYPE", &Config::BUILD_TYPE},
    {"APPLI_VERSION", &Config::APPLI_VERSION},
    {"LANGUAGE", &Config::LANGUAGE},
    {"AD_SIZE", &Config::AD_SIZE},
    {"AD_LOCATION", &Config::AD_LOCATION},
    {"KeypadMode", &Config::KeypadMode},
    {"REGIST_WAIT", &Config::REGIST_WAIT},
    {"AD_UNIT_ID", &Config::AD_UNIT_ID, true},
    {"ROOT_FOLDER", &Config::ROOT_FOLDER},
    {"APPLI_NAME", &Config::APPLI_NAME},
    {"OUTPUT_CSV_NAME", &Config::OUTPUT_CSV_NAME},
    {"PID_NAME", &Config::PID_NAME},
    {"UID", &Config::UID},
    {"PID", &Config::PID},
    {"CGI_COMMON_QUERY", &Config::CGI_COMMON_QUERY},
    {"TRANSLATE", &Config::TRANSLATE},
    {"USE_HEAP_STORAGE", &Config::USE_HEAP_STORAGE},
    {"FAST_LOADER", &Config::FAST_LOADER},
    {"POST_MARK", &Config::POST_MARK},
    {"USE_MEMORY", &Config::USE_MEMORY},
    {"USE_MEXA_UNIT1", &Config::USE_MEXA_UNIT1},
    {"FAST_BRIGHTNESS", &Config::FAST_BRIGHTNESS},
    {"LOG_COMPRESS", &Config::LOG_COMPRESS},
    {"LOG_TAPJOY", &Config::LOG_TAPJOY},
    {"LOG_STORE", &Config::LOG_STORE},
    {"TRACE_URL", &Config::TRACE_URL},
    {"PTW", &Config::PTW, true},
    {"KIT_EDITOR", &Config::KIT_EDITOR, true},
    {"COUNT_ENABLE", &Config::COUNT_ENABLE, true},
    {"USE_UNUSE_CHECK", &Config::USE_UNUSE_CHECK, true},
    {"LOCALIZE_FONT_SCALE", &Config::LOCALIZE_FONT_SCALE},
    {"LOWDEPTH_TEST", &Config::LOWDEPTH_TEST},
    {"LANDSCAPE_GAME", &Config::LANDSCAPE_GAME},
    {"MULTI_USER_ENABLE", &Config::MULTI_USER_ENABLE},
    {"SAVEDATA_LOCALIZE", &Config::SAVEDATA_LOCALIZE},
    {"MULTIPLE_PACKAGE", &Config::MULTIPLE_PACKAGE},
    {"FRAMEWORK", &Config::FRAMEWORK},
    {"ICLOUD", &Config::ICLOUD},
    {"NUMPADCONTROL", &Config::NUMPADCONTROL, true},
    {"MU_VC_APPEND_JA", &Config::MU_VC_APPEND_JA, true},
    {"REGIST_ENABLE", &Config::REGIST_ENABLE},
    {"FULLSCREEN", &Config::FULLSCREEN},
    {"ADMOB_ENABLE", &Config::ADMOB_ENABLE},
    {"INTERNET", &Config::INTERNET},
    {"DEBUG", &Config::DEBUG, true},
    {"DEBUG_CMD", &Config::DEBUG_CMD, true},
    {"PRINT", &Config::PRINT, true},
    {"SHOW_DEBUG", &Config::SHOW_DEBUG, true},
    {"MUTE_SE", &Config::MUTE_SE, true},
    {"FPS_UNLIMITED", &Config::FPS_UNLIMITED, true},
    {"DEBUG_SLOW", &Config::DEBUG_SLOW, true},
    {"DEBUG_FAST", &Config::DEBUG_FAST, true},
    {"DEBUG_UID", &Config::DEBUG_UID},
    {"DEBUG_SEND_SC", &Config::DEBUG_SEND_SC, true},
    {"DEBUG_CMD_DEV", &Config::DEBUG_CMD_DEV, true},
    {"DEBUG_MONEYUP", &Config::DEBUG_MONEYUP, true},
    {"SHOW_FPS", &Config::SHOW_FPS, true},
    {"SHOW_MEM", &Config::SHOW_MEM, true},
    {"SHOW_GUIDEPOINT", &Config::SHOW_GUIDEPOINT, true},
    {"DEV_MODE", &Config::DEV_MODE},
};

}  // namespace

void Config::Create(const std::map<std::string, Value>& settings, bool isRoot) {
    // Walks the table, not the map, so a name that is missing from the table is never looked at
    // and a field without a given value keeps its current one.
    for (const Setting& setting : kSettings) {
        auto given = settings.find(setting.name);
        if (given == settings.end() || (setting.isForDevelopers && !isRoot)) continue;
        // A value of another type than the setting is an error in the game's code.
        std::visit(
            [&](auto* to) { *to = std::get<std::remove_pointer_t<decltype(to)>>(given->second); },
            setting.value);
    }
    // The overrides below come after the loop so that they win over a LANGUAGE or KeypadMode from
    // the map. Any other emulation value leaves LANGUAGE as it is.
    if (!KIT_EDITOR) return;
    std::string language = Hooks::preference("BUILD_EMULATION");
    if (language == "mu") LANGUAGE = -1;
    if (language == "ja") LANGUAGE = 0;
    if (language == "en") LANGUAGE = 1;
    if (GetConfigValue("Keypad Mode") == "1") KeypadMode = KEYPAD_PS4;
}

std::optional<std::string> Config::GetConfigValue(std::string_view key) {
    // The file is opened anew on each call. If it can't be opened, the first getline fails and the
    // result is nullopt.
    std::ifstream file(CONFIG_FOLDER + "/config.inf");
    for (std::string line; std::getline(file, line);) {
        size_t equals = line.find('=');
        // Splits at the first equals sign, so "Keypad Mode = 1" matches the key "Keypad Mode" and
        // gives "1".
        if (equals == line.npos || Trim(std::string_view(line).substr(0, equals)) != key) continue;
        std::string value(Trim(std::string_view(line).substr(equals + 1)));
        // Takes unsigned char because std::isalnum is undefined for negative values.
        auto isPlain = [](unsigned char c) { return std::isalnum(c); };
        // An empty value, or one with anything but letters and digits, doesn't end the search; a
        // later line with the same key can still supply it.
        if (!value.empty() && std::ranges::all_of(value, isPlain)) return value;
    }
    return std::nullopt;
}

void Config::BeginCounts() {
    // Runs from 0 to INT32_MAX - 1 and then returns to 0, so the addition can't overflow.
    // createImageArea_ is not reset here because it is a running total.
    checkCount_ = (checkCount_ + 1) % INT32_MAX;
    drawImageCount_ = drawStringCount_ = drawShapeCount_ = 0;
    drawImageArea_ = drawSourceImageArea_ = 0;
}

std::string Config::GetPlatform() { return Hooks::model(); }

bool Config::CheckVRAM() {
    // The search starts at index 1, so "SH" at the very beginning of the name does not count:
    // "XSH1" matches, "SH1" does not. For APPLITYPE_DOCOMO the model isn't asked for at all.
    size_t at = APPLI_TYPE == APPLITYPE_DOCOMO ? std::string::npos : GetPlatform().find("SH", 1);
    return at != std::string::npos;
}

void Config::Init() {
    // Without a portal the addresses keep whatever they held before.
    if (PORTAL_SITE.empty()) return;
    std::string folder = fmt::format("{}/gm{}/", PORTAL_SITE, PID);
    auto script = [&](const char* name) {
        // With PID 25, "save" becomes the portal followed by "/gm25/save.php?", the common query
        // and "&pid=25".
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
    // Only Android has store folders. An Amazon build outside Japanese gets the path
    // "/android/amazon/en/".
    const char* store = !android                         ? ""
                        : BUILD_TYPE == BUILDTYPE_AMAZON ? "amazon/"
                        : BUILD_TYPE == BUILDTYPE_AU     ? "au/"
                                                         : "";
    URL_SITE =
        fmt::format("{}/{}/{}{}?pid={}&from=on50", PORTAL_SITE, android ? "android" : "iphone",
                    store, Hooks::japanese() ? "" : "en/", PID);
}

std::string Config::ConvertExtension(std::string_view file) {
    // This platform keeps the old names. On the others ".gif" becomes ".png", while ".mld" becomes
    // ".spf" for APPLITYPE_SOFTBANK and ".ogg" elsewhere.
    if (APPLI_TYPE == APPLITYPE_DOCOMO) return std::string(file);
    std::string pictures = StringUtil::Replace(file, ".gif", ".png");
    return StringUtil::Replace(pictures, ".mld",
                               APPLI_TYPE == APPLITYPE_SOFTBANK ? ".spf" : ".ogg");
}

}  // namespace morvo
