/*
 * Holds the functions of the plugin that do more than hand a call to the host: they add the folder
 * of the application to keys, put dates into file names, treat empty permission names, search the
 * install referrer and draw texts into pictures. They keep no state except languageChoice, which
 * carries the answer from StartLanguagePanel to GetLanguagePanelResult. GetAdHeight also serves
 * GetScaleRatio, which passes the height of the advert strip to the host.
 */
#include "host/morvo_plugin.h"

#include "base/calendar.h"
#include "base/log.h"
#include "base/string_util.h"
#include "base/text.h"
#include "host/pixel_font.h"

namespace morvo::MorvoPlugin {

void Init(int language, bool log) { Host::Get().Start(language, log); }

void LogAndroidOnly(const std::string& text) {
    if (Config::APPLI_TYPE == Config::APPLITYPE_ANDROID) Log::Info(text);
}

std::string GetReleaseNumber() {
    std::string number = GetRelease();
    // "12-beta" becomes "12". A release without digits or points, such as "S", leaves nothing and
    // gets the fallback, so callers always have text to work with.
    std::erase_if(number, [](char c) { return c != '.' && (c < '0' || c > '9'); });
    return number.empty() ? "7.0" : number;
}

void Fullscreen(bool enable) {
    // With Config::FULLSCREEN set, the request is ignored, also one to leave the full screen.
    if (!Config::FULLSCREEN) Host::Get().SetFullscreen(enable);
}

float GetScaleRatio(int width, int height) {
    return Host::Get().ScaleRatio(width, height, AdMobPlugin::GetAdHeight(Config::AD_SIZE));
}

bool SetClockTime(int64_t time, int precision) { return Host::Get().SetClock(time, precision); }

// ---- Data, files, pictures

void PutPreference(const std::string& key, std::span<const uint8_t> data) {
    // The three functions for single entries put the same folder before the key, and
    // GetPreferenceKeys takes it off again. Its results can therefore be passed back to them
    // unchanged.
    Host::Get().PutBytes(Config::ROOT_FOLDER + key, data);
}
std::optional<std::vector<uint8_t>> GetPreference(const std::string& key) {
    return Host::Get().GetBytes(Config::ROOT_FOLDER + key);
}
void RemovePreference(const std::string& key) {
    Host::Get().RemoveBytes(Config::ROOT_FOLDER + key);
}

// Only the keys of this application. A slash in a key means the folder of another application.
std::vector<std::string> GetPreferenceKeys() {
    std::vector<std::string> keys;
    std::string root = Config::ROOT_FOLDER;
    for (const std::string& key : Host::Get().ByteKeys())
        if (root.empty() ? key.find('/') == key.npos : key.starts_with(root))
            keys.push_back(key.substr(root.size()));
    return keys;
}

static std::string DatedName(std::string file) {
    int64_t now = Host::Get().WallMs();
    std::string date =
        JCalendar(now, CompatPlugin::GetLocalOffset(now)).ToString("yyyyMMdd-HHmmss");
    // A name without a point is taken as a bare file type: "png" becomes something like
    // "20300401-090000.png", in local time. Other names change only where they contain {date}.
    if (file.find('.') == file.npos) file = date + "." + file;
    return StringUtil::Replace(file, "{date}", date);
}
std::optional<std::string> SaveToSd(const std::string& file, std::span<const uint8_t> data) {
    return Host::Get().StorePicture(DatedName(file), data, false);
}
std::optional<std::string> SaveToTmpCaptureDirectory(const std::string& file,
                                                     std::span<const uint8_t> data) {
    return Host::Get().StorePicture(DatedName(file), data, true);
}

// ---- Panels

int ShowDialog(int type, const std::string& title, const std::string& msg,
               const std::string& buttons) {
    // The comma always separates, so a caption cannot contain one.
    return Host::Get().Dialog(type, title, msg, StringUtil::Split(buttons, ","));
}
Host::InputResult ShowFepPanel(const std::string& title, const std::string& text, int mode,
                               const std::string& positive, const std::string& negative,
                               int maxLength) {
    return Host::Get().AskInput({title, text, mode, positive, negative, maxLength});
}
void StartFepPanel(const std::string& title, const std::string& text, int mode,
                   const std::string& positive, const std::string& negative, int maxLength) {
    Host::Get().OpenInput({title, text, mode, positive, negative, maxLength});
}

static Host::LanguageChoice languageChoice;
void StartLanguagePanel(const std::vector<std::string>& languages, int, const std::string&, int) {
    // PickLanguage returns the choice itself, so the result is there when this function returns.
    // It stays until the next call; the other three arguments have no effect.
    languageChoice = Host::Get().PickLanguage(languages);
}
Host::LanguageChoice GetLanguagePanelResult() { return languageChoice; }

// ---- Notifications and permissions

void SendNotification(int64_t delay, const std::string& text, const std::string& option) {
    // The host gets a point in time, not a delay: 60000 means one minute from now.
    Host::Get().Notify(Host::Get().WallMs() + delay, text, option);
}
void CancelNotifications(bool notify, bool alarm) {
    if (notify || alarm) Host::Get().CancelNotes(notify, alarm);
}
bool HasPermission(const std::string& name) {
    // An empty name stands for no permission needed. It counts as granted here, and the two
    // functions below neither ask the host about it nor request it.
    return name.empty() || Host::Get().HasPermission(name);
}
bool CheckPermissionConfirmAfter(const std::string& name) {
    return !name.empty() && Host::Get().AsksAgain(name);
}
void RequestPermission(const std::string& name) {
    if (!name.empty()) Host::Get().RequestPermission(name);
}

// ---- Other programs

bool LaunchApplication(const std::string& id, const std::string& args, bool notInstalledMarket) {
    bool started = Host::Get().StartApp(id, args);
    // The result stays false when the market page is opened, because the application itself has
    // not started.
    if (!started && notInstalledMarket) Host::Get().OpenUrl("market://details?id=" + id);
    return started;
}

std::optional<std::string> GetInstallReferrer() { return Host::Get().Referrer(); }
std::optional<std::string> GetInstallReferrer(const std::string& key) {
    std::optional<std::string> referrer = GetInstallReferrer();
    std::string_view rest = referrer ? *referrer : std::string_view();
    // For "a=1&b=2" and the key "b", the first round compares "a" and cuts the text to "b=2"; the
    // second returns "2". The first match wins, and the value is returned as it stands, without
    // decoding. A key with nothing after "=" gives an empty text, a missing key gives nullopt.
    for (size_t equals; (equals = rest.find('=')) != rest.npos;) {
        size_t end = std::min(rest.find('&', equals), rest.size());
        if (Trim(rest.substr(0, equals)) == key)
            return std::string(rest.substr(equals + 1, end - equals - 1));
        // The last pair has no "&" behind it, so end + 1 would lie beyond the text without the
        // limit.
        rest.remove_prefix(std::min(end + 1, rest.size()));
    }
    return std::nullopt;
}

// ---- Pictures of texts

SizeF GetFontTextureSize(const std::string& text, int size) {
    const PixelFont& font = PixelFont::Get(size, false);
    int width = 0;
    for (char32_t character : ToCodePoints(text)) width += font.Find(character).advance;
    return {float(width), float(font.Size() + 4)};  // some letters go below the line
}

std::optional<Pixels> MakeFontTexture(const std::string& text, uint32_t color, int size) {
    return MakeFontTextureBold(text, color, size, 0, 0);
}

std::optional<Pixels> MakeFontTextureBold(const std::string& text, uint32_t color, int size,
                                          int outlineWidth, int) {
    if (text.empty()) return std::nullopt;
    const PixelFont& font = PixelFont::Get(size, false);
    SizeF area = GetFontTextureSize(text, size);
    // Each dot of a letter is painted as a square of 2 * edge + 1 pixels, in the same colour as
    // the text: a width of 1 gives 3x3. The picture grows by edge on all sides to hold it.
    int edge = std::clamp(outlineWidth, 0, 8);
    Pixels picture{int(area.width) + 2 * edge + 1, int(area.height) + 2 * edge, {}};
    picture.data.resize(size_t(picture.width * picture.height));
    // Swaps red and blue and keeps alpha and green: 0xFF112233 becomes 0xFF332211. Pixels that are
    // not painted stay 0 and thus transparent.
    uint32_t pixel = (color & 0xFF00FF00) | (color >> 16 & 255) | (color & 255) << 16;
    auto paint = [&](int x, int y) {
        for (int dy = -edge; dy <= edge; dy++)
            for (int dx = -edge; dx <= edge; dx++) {
                int px = x + dx + edge, py = y + dy + edge;
                // A glyph may reach beyond its advance or the line, so dots outside the picture
                // are dropped.
                if (px >= 0 && py >= 0 && px < picture.width && py < picture.height)
                    picture.data[py * picture.width + px] = pixel;
            }
    };
    int left = 0;
    for (char32_t character : ToCodePoints(text)) {
        const PixelFont::Glyph& glyph = font.Find(character);
        for (int y = 0; y < glyph.height; y++)
            for (int x = 0; x < glyph.width; x++)
                if (glyph.rows[y * ((glyph.width + 7) / 8) + x / 8] >> (7 - x % 8) & 1)
                    paint(left + glyph.left + x, glyph.top + y);
        left += glyph.advance;
    }
    return picture;
}

}  // namespace morvo::MorvoPlugin

namespace morvo {

// All strips have the same height. Only the one that adapts to the screen has another; it is known
// after loading.
int AdMobPlugin::GetAdHeight(int adSize) {
    constexpr float kStrip = 50;
    Host& host = Host::Get();
    if (!Config::ADMOB_ENABLE || !host.HasAdverts()) return 0;
    int height =
        adSize == AdSize::SMART_BANNER ? host.BannerHeight() : int(host.Density() * kStrip);
    // Resolution is a percentage. With density 3 the strip is 150 pixels high, and at 50 percent
    // it counts as 75. Both steps round down.
    return height * host.Resolution() / 100;
}

}  // namespace morvo
