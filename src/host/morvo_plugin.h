/*
 * Offers the device, screen, storage, panels, notifications and adverts to the game as free
 * functions, nearly all of which pass their arguments to the one object behind Host::Get().
 * Functions with a fixed answer or an empty body keep the game's calls valid where the host has
 * nothing to do. Some tasks take several calls: text input is started, polled and then fetched,
 * and an advert is created first and then addressed by its handle.
 */
#pragma once

#include <algorithm>

#include "base/config.h"
#include "base/rect.h"
#include "host/host.h"
#include "host/offers.h"
#include "host/png.h"

// The functions of the host with the names of the game's framework. Most of them only call the
// host.
namespace morvo::MorvoPlugin {

// ---- Start and device
void Init(int language, bool log);
inline void Finish() { Host::Get().Finish(); }
// The second argument is accepted but has no effect.
inline void ShowToast(const std::string& text, int = 0) { Host::Get().Toast(text); }
void LogAndroidOnly(const std::string& text);
inline int GetSDK() { return Host::Get().SdkLevel(); }
// The text as the host gives it, which may contain letters. Use GetReleaseNumber where a number is
// to be parsed.
inline std::string GetRelease() { return Host::Get().OsRelease(); }
std::string GetReleaseNumber();  // digits and points only
inline std::string GetModel() { return Host::Get().Model(); }
inline std::string GetPackageName() { return Host::Get().PackageName(); }
inline int GetKitVarsion() { return Host::Get().EngineVersion(); }
inline bool IsTablet() { return Host::Get().IsTablet(); }
inline bool SupportsDepth24() { return Host::Get().Depth24(); }
// Always false, so the game never takes its path for weak devices on account of this call.
inline bool IsWeakDrawDevice() { return false; }
// The base class Offers answers false, so without a provider there is no restriction.
inline bool IsTapjoyRestriction() { return Host::Get().GetOffers().Restricted(); }
// There is no iOS version to report. The number 0 lies below every real version, so a check for a
// minimum version fails.
inline float Get_iOSVersionF() { return 0; }
inline std::string Get_iOSVersionS() { return "Unknown"; }
inline Host::Battery GetBatteryInfo() { return Host::Get().GetBattery(); }
inline int64_t GetSerialNumberForUser() { return Host::Get().UserNumber(); }
// Android gives the number 0 to the first user of a device, and further users get higher ones.
inline bool IsOwner() { return GetSerialNumberForUser() == 0; }

// ---- Screen
inline bool IsFullscreen() { return Host::Get().IsFullscreen(); }
void Fullscreen(bool enable);
// Width and height are asked for separately, here and in the two functions for the application. If
// the window changes between two calls, the values can belong to different sizes.
inline int GetWidth() { return Host::Get().ScreenSize().width; }
inline int GetHeight() { return Host::Get().ScreenSize().height; }
inline int GetAppWidth() { return Host::Get().AppSize().width; }
inline int GetAppHeight() { return Host::Get().AppSize().height; }
inline void UpdateAppSize() {}  // not needed: the size is always read from the window
inline void ResetAppSize() {}
inline void ResetResolution() {}
float GetScaleRatio(int width, int height);
inline int GetSystemBarHeight() { return Host::Get().SystemBarHeight(); }
// The host may answer with a negative number. It becomes 0 here, so that layouts can subtract the
// height without a check.
inline int GetStatusBarHeight() { return std::max(0, Host::Get().StatusBarHeight()); }
inline int GetStatusBarPosition() { return Host::Get().StatusBarPosition(); }
// The values run from 0 to 3, matching the four places of the array that GetSafeArea is declared
// to return.
enum { SAFEAREA_LEFT, SAFEAREA_TOP, SAFEAREA_RIGHT, SAFEAREA_BOTTOM };
inline bool IsBezelless() { return false; }
// No value means that there is no area to keep clear. This agrees with IsBezelless and
// GetSensorHousing, so change the three together.
inline std::optional<std::array<int, 4>> GetSafeArea(bool = false) { return std::nullopt; }
inline Alignment GetSensorHousing() { return Alignment::None; }
inline void SetWindowTitle(const std::string&) {}
inline void Vibrator(const std::vector<int64_t>& pattern) { Host::Get().Vibrate(pattern); }

// ---- Clock
bool SetClockTime(int64_t time, int precision);
inline int64_t GetClockTime() { return Host::Get().Clock(); }

// ---- Data, files, pictures
void PutPreference(const std::string& key, std::span<const uint8_t> data);
std::optional<std::vector<uint8_t>> GetPreference(const std::string& key);
void RemovePreference(const std::string& key);
std::vector<std::string> GetPreferenceKeys();
inline bool FileExists(const std::string& path) { return Host::Get().FileExists(path); }
// With auto, the result has whatever type the host returns. The body must therefore stay in the
// header, where callers can see it.
inline auto ReadFile(const std::string& path) { return Host::Get().ReadFile(path); }
// The names "png" and "shot_{date}.png" get the date and time. Returns the place of the picture.
std::optional<std::string> SaveToSd(const std::string& file, std::span<const uint8_t> data);
std::optional<std::string> SaveToTmpCaptureDirectory(const std::string& file,
                                                     std::span<const uint8_t> data);
inline void DeleteTmpCaptureDirectory() { Host::Get().ClearCaptures(); }

// ---- Panels
int ShowDialog(int type, const std::string& title, const std::string& msg,
               const std::string& buttons);  // captions separated by commas
// Returns the edited text directly, so unlike StartFepPanel it needs no polling.
inline std::string ImeOnBlock(const std::string& text, int displayMode, int inputMode) {
    return Host::Get().EditText(text, displayMode, inputMode);
}
// Does in one call what StartFepPanel, IsFepPanelFinish and GetFepPanelResult do in three, and
// takes the same arguments.
Host::InputResult ShowFepPanel(const std::string& title, const std::string& text, int mode,
                               const std::string& positive, const std::string& negative,
                               int maxLength);
void StartFepPanel(const std::string& title, const std::string& text, int mode,
                   const std::string& positive, const std::string& negative, int maxLength);
// Ask this after StartFepPanel, once per frame for example, and call GetFepPanelResult when it is
// true.
inline bool IsFepPanelFinish() { return Host::Get().InputDone(); }
inline Host::InputResult GetFepPanelResult() { return Host::Get().TakeInput(); }
void StartLanguagePanel(const std::vector<std::string>& languages, int index,
                        const std::string& customPackLocation, int mode);
// Always true, because StartLanguagePanel has stored the choice before it returns. A game that
// polls goes on at once.
inline bool IsLanguagePanelFinish() { return true; }
Host::LanguageChoice GetLanguagePanelResult();

// ---- Notifications and permissions
void SendNotification(int64_t delay, const std::string& text, const std::string& option);
void CancelNotifications(bool notify, bool alarm);
// Reading empties the list, so keep the result if it is needed twice.
inline std::vector<std::string> GetNotificationData() { return Host::Get().TakeNotes(); }
inline void RemoveNotificationData() {}  // not needed: reading them has removed them
inline void SetNotificationFilter(int level) { Host::Get().SetNoteFilter(level); }
inline int GetNotificationFilter() { return Host::Get().NoteFilter(); }
inline void SetNotificationBackground(bool enable) { Host::Get().NoteBackground(enable); }
// Always true, so the game has no reason to call the two empty functions below, which would lead
// the player to the settings.
inline bool CheckNotification() { return true; }
inline void QuestionDialog_PushNotify() {}
inline void jumpNotificationSettings() {}
inline std::optional<std::string> GetGCMRegistrationId() { return Host::Get().PushId(); }
inline bool CheckPlayServices() { return Host::Get().PlayServices(); }
// Call this first, then RequestPermission if it is false. The request returns nothing, so the
// outcome has to be read here again.
bool HasPermission(const std::string& name);
bool CheckPermissionConfirmAfter(const std::string& name);
void RequestPermission(const std::string& name);
inline void LaunchSetting() { Host::Get().OpenSettings(); }

// ---- Other programs
inline bool IsInstalledApplication(const std::string& id) { return Host::Get().AppInstalled(id); }
inline auto InstalledApplicationList() { return Host::Get().InstalledApps(); }
bool LaunchApplication(const std::string& id, const std::string& args, bool notInstalledMarket);
inline auto GetLaunchArguments() { return Host::Get().LaunchText(); }
inline void ShowShareChooser(const std::string& text, const std::string& url,
                             const std::string& imagePath) {
    Host::Get().Share(text, url, imagePath);
}
inline auto LaunchBonusFlow(const std::string& data, int requestCode) {
    return Host::Get().InstallBonus(data, requestCode);
}
inline bool CloseMorvoClub() { return Host::Get().CloseClubApp(); }
// The text of the link that led to the installation, or the value of one of its keys.
std::optional<std::string> GetInstallReferrer();
std::optional<std::string> GetInstallReferrer(const std::string& key);
// The id is obtained in steps: start the query, watch its state with CheckAdvertisingId, then read
// it with GetAdvertisingId.
inline void StartAdvertisingId() { Host::Get().StartAdvertId(); }
inline int CheckAdvertisingId() { return Host::Get().AdvertIdState(); }
inline std::string GetAdvertisingId() { return Host::Get().AdvertId(); }

// ---- Pictures of texts; the colour is 0xAARRGGBB
std::optional<Pixels> MakeFontTexture(const std::string& text, uint32_t color, int size);
// The last argument has no effect. MakeFontTexture is the same call with an outline of 0, and both
// return nullopt for an empty text.
std::optional<Pixels> MakeFontTextureBold(const std::string& text, uint32_t color, int size,
                                          int outlineWidth, int ourlineQuality);
SizeF GetFontTextureSize(const std::string& text, int size);

}  // namespace morvo::MorvoPlugin

namespace morvo::AdSize {
// The numbers count from 0 and go to the host as plain int, so the order must stay as it is.
// GetAdHeight treats only SMART_BANNER, which is 4, differently.
enum {
    BANNER,
    FULL_BANNER,
    LEADERBOARD,
    MEDIUM_RECTANGLE,
    SMART_BANNER,
    WIDE_SKYSCRAPER,
};
}

namespace morvo::AdMobPlugin {

using Advert = Host::Advert;
// Empty, so it does not matter when or how often the game calls it.
inline void Init() {}
int GetAdHeight(int adSize);  // height in pixels for a strip, also before it has loaded
// The returned handle is what RemoveAdMobView, Start, IsStart and IsLoad expect. Creating and
// starting are separate calls, so the game decides when the banner begins.
inline Advert CreateAdMobView(int adSize, const std::string& adUnitId, int location) {
    return Host::Get().CreateBanner(adSize, adUnitId, location);
}
inline void RemoveAdMobView(Advert advert) { Host::Get().RemoveBanner(advert); }
inline void Start(Advert advert) { Host::Get().StartBanner(advert); }
inline bool IsStart(Advert advert) { return Host::Get().IsBannerStarted(advert); }
inline bool IsLoad(Advert advert) { return Host::Get().IsBannerLoaded(advert); }
// Full-screen advertisements have their own set of calls: load one here, follow it with
// GetInterstitialAdState and show it with ShowInterstitialAd, each time with this handle.
inline Advert LoadInterstitialAd(const std::string& id) {
    return Host::Get().LoadFullScreenAdvert(id);
}
inline int GetInterstitialAdState(Advert advert) {
    return Host::Get().FullScreenAdvertState(advert);
}
inline void ShowInterstitialAd(Advert advert) { Host::Get().ShowFullScreenAdvert(advert); }
inline void SetWeakOmit(bool) {}

}  // namespace morvo::AdMobPlugin
