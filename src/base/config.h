#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <variant>

namespace morvo {

// The settings of this build with their default values. They are changed by the game at its start
// (Create), by the developers' menu, and by the program itself.
struct Config {
    enum { APPLITYPE_DOCOMO, APPLITYPE_SOFTBANK, APPLITYPE_ANDROID, APPLITYPE_IPHONE };
    enum { BUILDTYPE_NORMAL, BUILDTYPE_AMAZON, BUILDTYPE_AU, BUILDTYPE_SUGO };
    enum { KEYPAD_STANDARD, KEYPAD_PS4 };

    static inline int BUILD_TYPE = BUILDTYPE_NORMAL;  // the store
    static inline int APPLI_VERSION = 100;
    static inline int LANGUAGE = 0;  // Japanese, unless the player can choose a language
    static inline int AD_SIZE = 0;
    static inline int AD_LOCATION = 1;
    static inline int KeypadMode = KEYPAD_STANDARD;
    static inline int REGIST_WAIT = 30;
    static inline std::string AD_UNIT_ID;   // for the advertisement; there is no provider
    static inline std::string ROOT_FOLDER;  // prefix for the names of saved values
    static inline std::string APPLI_NAME = "Ostrel_ja";
    static inline std::string OUTPUT_CSV_NAME = "Ostrel";
    static inline std::string PID_NAME = "cGlk";
    static inline std::string UID;

    static inline bool TRANSLATE = true;
    static inline bool USE_HEAP_STORAGE = true;
    static inline bool FAST_LOADER = true;
    static inline bool POST_MARK = true;
    static inline bool USE_MEMORY = true;
    static inline bool USE_MEXA_UNIT1 = true;
    static inline bool FAST_BRIGHTNESS = true;
    static inline bool LOG_COMPRESS = true;  // with PRINT: logs how long packing took
    static inline bool LOG_TAPJOY = true;
    static inline bool LOG_STORE = true;
    static inline bool TRACE_URL = true;

    static inline bool PTW = false;
    static inline bool KIT_EDITOR = false;
    static inline bool COUNT_ENABLE = false;     // counts drawing operations, see below
    static inline bool USE_UNUSE_CHECK = false;  // logs pictures that were released too early
    static inline bool LOCALIZE_FONT_SCALE = false;
    static inline bool LOWDEPTH_TEST = false;
    static inline bool LANDSCAPE_GAME = false;
    static inline bool MULTI_USER_ENABLE = false;
    static inline bool SAVEDATA_LOCALIZE = false;
    static inline bool MULTIPLE_PACKAGE = false;
    static inline bool FRAMEWORK = false;
    static inline bool ICLOUD = false;
    static inline bool NUMPADCONTROL = false;
    static inline bool MU_VC_APPEND_JA = false;
    static inline bool REGIST_ENABLE = false;

    // ---- For developers
    static inline bool SHOW_DEBUG = false;
    static inline bool MUTE_SE = false;
    static inline bool FPS_UNLIMITED = false;
    static inline bool DEBUG_SLOW = false;
    static inline bool DEBUG_FAST = false;
    static inline bool DEBUG_UID = false;
    static inline bool DEBUG_SEND_SC = false;
    static inline bool DEBUG_CMD_DEV = false;
    static inline bool DEBUG_MONEYUP = false;
    static inline bool SHOW_FPS = false;
    static inline bool SHOW_MEM = false;
    static inline bool SHOW_GUIDEPOINT = false;
    static inline bool DEV_MODE = false;

    // ---- Enabled by --dev
    static inline bool DEBUG = false;
    static inline bool DEBUG_CMD = false;  // the developer menu can be opened
    static inline bool PRINT = false;      // enables the log

    static inline int APPLI_TYPE = APPLITYPE_ANDROID;  // the developer menu can change it
    static inline bool FULLSCREEN = false;
    static inline bool ADMOB_ENABLE = true;

    // ---- The service of the game; without an address the game is offline
    static inline bool INTERNET = false;
    static inline int PID = 25;
    static inline std::string CGI_COMMON_QUERY;
    static inline std::string PORTAL_SITE;  // "https://…", without "/" at the end

    // ---- Addresses on the portal; empty without a portal
    static inline std::string URL_SITE, URL_PACKAGE, URL_DATA, URL_PHP, URL_SP, URL_REGIST,
        URL_RANKING, URL_REGIST_SCORE, URL_GET_SCORE, URL_VERSIONUP;
    static inline std::string NUMB_SERVER, MORVO_ACOUNT_SERVER;  // accounts: scripts, pages
    static inline std::string ANALYTICS_SERVER, ANALYTICS_ID;  // the service that counts page views
    static inline std::string URL_INSTALL_LIST;  // the list of our other games; there is none yet
    static inline std::string URL_APP_STORE;     // for phones; the game is in no such store
    // The page for Japanese chats. It does not exist yet.
    static inline std::string URL_CHAT;
    static void Init();  // sets the addresses above; call it after a change of language, too

    // ---- Drawing operations since the start of the paint, if COUNT_ENABLE is on
    static inline int drawImageCount_ = 0, drawStringCount_ = 0, drawShapeCount_ = 0;
    static inline int drawImageArea_ = 0, drawSourceImageArea_ = 0;  // pixels
    static inline int createImageArea_ = 0;  // … of all pictures that were created
    static inline int checkCount_ = 0;       // paints
    static void BeginCounts();

    // Sets settings by their names here. Unknown names are ignored, and APPLI_TYPE never changes.
    // For a game inside another game (`isRoot` is false) the settings for developers do not change
    // either.
    using Value = std::variant<bool, int, std::string>;
    static void Create(const std::map<std::string, Value>& settings, bool isRoot = true);

    static std::string GetPlatform();  // the model of this machine
    static bool CheckVRAM();           // whether it has little memory for pictures
    // Reads a line "key = value" from "config.inf" in the folder of a developer's machine.
    static inline std::string CONFIG_FOLDER;
    static std::optional<std::string> GetConfigValue(std::string_view key);

    // Keys for archives, saves, values in addresses of the service, and data for our other games.
    // They make the data unreadable for people, but they are no protection.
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

    // Converts old file names to those of the content: ".gif" to ".png", ".mld" to ".ogg".
    static std::string ConvertExtension(std::string_view file);
};

}  // namespace morvo
