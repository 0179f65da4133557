#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace morvo {

// The settings of this build. Plain values: constants, and below them the few that change while the
// program runs.
struct Config {
    enum { APPLITYPE_DOCOMO, APPLITYPE_SOFTBANK, APPLITYPE_ANDROID, APPLITYPE_IPHONE };
    enum { BUILDTYPE_NORMAL, BUILDTYPE_AMAZON, BUILDTYPE_AU, BUILDTYPE_SUGO };
    enum { KEYPAD_STANDARD, KEYPAD_PS4 };

    static constexpr int BUILD_TYPE = BUILDTYPE_NORMAL;
    static constexpr int APPLI_VERSION = 100;
    static constexpr int LANGUAGE = 0;  // Japanese, unless the language archive lets one choose
    static constexpr bool TRANSLATE = true;
    static constexpr bool USE_HEAP_STORAGE = true;
    static constexpr bool FAST_LOADER = true;
    static constexpr bool POST_MARK = true;
    static constexpr int AD_SIZE = 0;
    static constexpr int AD_LOCATION = 1;
    static constexpr const char* AD_UNIT_ID = "";  // of the advert strip; there is no provider
    static constexpr int KeypadMode = KEYPAD_STANDARD;
    static constexpr const char* ROOT_FOLDER = "";
    static constexpr const char* APPLI_NAME = "Ostrel_ja";
    static constexpr const char* OUTPUT_CSV_NAME = "Ostrel";

    static constexpr bool PTW = false;
    static constexpr bool KIT_EDITOR = false;
    static constexpr bool COUNT_ENABLE = false;
    static constexpr bool USE_UNUSE_CHECK = false;
    static constexpr bool LOCALIZE_FONT_SCALE = false;
    static constexpr bool LOWDEPTH_TEST = false;
    static constexpr bool LANDSCAPE_GAME = false;
    static constexpr bool MULTI_USER_ENABLE = false;
    static constexpr bool SAVEDATA_LOCALIZE = false;
    static constexpr bool MULTIPLE_PACKAGE = false;
    static constexpr bool FRAMEWORK = false;
    static constexpr bool ICLOUD = false;
    static constexpr bool SHOW_DEBUG = false;
    static constexpr bool MUTE_SE = false;
    static constexpr bool FPS_UNLIMITED = false;
    static constexpr bool DEBUG_SLOW = false;
    static constexpr bool DEBUG_FAST = false;
    static constexpr bool DEV_MODE = false;

    // ---- --dev turns these on
    static inline bool DEBUG = false;
    static inline bool DEBUG_CMD = false;  // the developer menu can be opened
    static inline bool PRINT = false;      // the log is written

    static inline int APPLI_TYPE = APPLITYPE_ANDROID;  // the developer menu switches it
    static inline bool FULLSCREEN = false;
    static inline bool ADMOB_ENABLE = true;

    // ---- The game service; without an address the game is offline
    static inline bool INTERNET = false;
    static inline int PID = 25;
    static inline std::string CGI_COMMON_QUERY;
    static inline std::string PORTAL_SITE;  // "https://…" without "/" at its end

    // ---- Addresses below the portal; empty without one
    static inline std::string URL_SITE, URL_PACKAGE, URL_DATA, URL_PHP, URL_SP, URL_REGIST,
        URL_RANKING, URL_REGIST_SCORE, URL_GET_SCORE;
    static inline std::string NUMB_SERVER, MORVO_ACOUNT_SERVER;  // accounts: scripts, pages
    static inline std::string ANALYTICS_SERVER, ANALYTICS_ID;    // a collector of page views
    static inline std::string URL_INSTALL_LIST;  // list of our other games; there is none yet
    // Where players chat in Japanese; there is no such page yet.
    static inline std::string URL_CHAT;
    static void Init();  // fills in the addresses above; again after a change of language

    // These keys scramble archives and saves, values in addresses of the service, and data for our
    // other games. They only keep curious eyes off and protect nothing.
    static constexpr uint8_t CIPHER_KEY[52] = {
        0x02, 0x53, 0xbd, 0x3f, 0xab, 0x27, 0x1d, 0x02, 0xdd, 0x90, 0xf6, 0x1d, 0x09,
        0xd6, 0x16, 0xd5, 0x4f, 0xa8, 0xf1, 0x5f, 0xcb, 0x5d, 0xdc, 0xc1, 0x78, 0x91,
        0xdb, 0xe3, 0x4d, 0xd6, 0x60, 0xe4, 0x20, 0xbb, 0xc3, 0x5e, 0x16, 0xaa, 0x7a,
        0x46, 0x07, 0x68, 0x99, 0x46, 0x9a, 0x6d, 0xbf, 0xef, 0xff, 0x35, 0x22, 0x8a};
    static constexpr uint8_t QUERY_KEY[3] = {0x5b, 0xd1, 0x36};
    static constexpr uint8_t EXCHANGE_KEY[44] = {  // with our other games
        0x8e, 0x11, 0x7c, 0xe4, 0x29, 0xb6, 0x53, 0x0f, 0xd8, 0x6a, 0x95, 0x3d, 0xc7, 0x42, 0xfb,
        0x18, 0x60, 0xae, 0x07, 0x9b, 0x34, 0xd1, 0x7f, 0xe2, 0x4c, 0x85, 0x1a, 0xf9, 0x56, 0xbd,
        0x23, 0x70, 0xc8, 0x0e, 0x97, 0x6b, 0xdf, 0x31, 0xa4, 0x5d, 0xf2, 0x19, 0x8b, 0x46};

    // Old file names to those of the content: ".gif" becomes ".png", ".mld" becomes ".ogg".
    static std::string ConvertExtension(std::string_view file);
};

}  // namespace morvo
