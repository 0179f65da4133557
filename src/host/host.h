#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "base/point.h"
#include "host/input.h"

namespace morvo {

class SoundOutput;
class Gpu;
class Offers;
class Preferences;
class Program;

// Everything that the machine does for the game. This base class is a machine that can do nothing.
// DesktopHost has a window; ScriptedHost runs a play script without a window.
//
// Functions marked UI must be called on the thread that calls Program. All others can be called on
// any thread.
class Host {
  public:
    // The host that was created last. Before the first one, a host that can do nothing.
    static Host& Get();

    Host();
    virtual ~Host();
    Host(const Host&) = delete;

    // ---- Running
    virtual int Run(Program&) { return 0; }  // until the program ends; returns the exit code
    virtual void Quit(int exitCode = 0) { (void)exitCode; }
    virtual void SetFrameRate(int) {}
    virtual void Start(int language, bool log) { (void)language, (void)log; }
    virtual void Finish() {}

    // ---- More lines for play scripts (scripted/script.h). Other hosts ignore them.
    virtual bool PlaysScript() { return false; }
    // Gets the rest of the line. Returns an error text, or an empty text.
    using Fault = std::function<std::string(const std::string& text)>;
    enum Patience { NOW, SOON };  // SOON: it may become true within some seconds
    virtual void AddExpectation(const std::string& name, Fault fault, Patience patience = NOW);
    // Starts the command. Returns a function that is called in each frame and tells whether the
    // command has ended.
    using Command = std::function<std::function<bool()>(const std::string& text)>;
    virtual void AddCommand(const std::string& name, Command begin);
    // Returns the place on the screen where a text can be touched now. No value: it cannot be
    // touched.
    using TextFinder = std::function<std::optional<PointF>(const std::string& text)>;
    virtual void SetTextFinder(TextFinder find);

    // ---- Device
    virtual int SdkLevel() { return 26; }
    virtual std::string OsRelease() { return "7.0"; }
    virtual int EngineVersion() { return 564; }
    virtual bool IsTablet() { return false; }
    virtual bool Depth24() { return true; }
    virtual int64_t UserNumber() { return 0; }
    virtual std::string Model() { return ""; }
    virtual std::string PackageName() { return ""; }
    virtual std::string Locale() { return "en-US"; }  // language and region
    virtual std::string TimeZone() { return "UTC"; }  // name; empty: unknown
    virtual float Density() { return 1; }             // pixels for one pixel of a 160 dpi screen
    virtual int64_t WallMs() { return 0; }     // since 1970; jumps if somebody changes the clock
    virtual int64_t ElapsedMs() { return 0; }  // also counts while the machine sleeps; never jumps
    virtual bool SetClock(int64_t ms, int precision) { return (void)ms, (void)precision, false; }
    virtual int64_t Clock() { return WallMs(); }
    virtual std::optional<std::string> LaunchText() { return std::nullopt; }
    virtual std::string ServiceAddress() { return ""; }  // empty: the game is offline
    virtual bool NetworkReachable() { return true; }
    struct Battery {
        int state = 0, level = 0;  // state 2: charging; level in percent
    };
    virtual Battery GetBattery() { return {0, 0}; }
    virtual int64_t Memory() { return 0; }
    virtual std::string RandomBytes(int count);  // from the system's secure source

    // ---- Screen, drawing, sound, input (UI)
    virtual Size ScreenSize() { return {}; }  // pixels that are available for drawing now
    virtual Size AppSize() { return ScreenSize(); }
    // Draws with fewer pixels than the window has, starting with the next frame.
    virtual void SetResolution(int percent) { (void)percent; }
    virtual int Resolution() { return 100; }
    // The scale in percent at which a picture of width × height fits. `space` pixels of the height
    // are not available.
    virtual float ScaleRatio(int width, int height, int space = 0);
    virtual bool IsFullscreen() { return true; }
    virtual void SetFullscreen(bool) {}
    virtual int StatusBarHeight() { return 0; }
    virtual int StatusBarPosition() { return 0; }
    virtual int SystemBarHeight() { return 0; }
    virtual void Vibrate(const std::vector<int64_t>&) {}
    // The number of screen pixels for a game pixel. Play scripts use game pixels.
    virtual void SetGameScale(float) {}
    virtual Gpu* GetGpu() { return nullptr; }
    virtual SoundOutput* GetSound() { return nullptr; }
    virtual const std::vector<Touch>& Touches();
    // Pictures can be painted between two updates. StepPart tells how much of the time between the
    // updates has passed, from 0 to 1. HandAhead tells how far the first finger or the pressed
    // mouse has moved since the last update.
    virtual float StepPart() { return 1; }
    virtual PointF HandAhead() { return {}; }
    virtual Mouse GetMouse() { return {}; }
    virtual bool IsKeyHeld(Key) { return false; }

    // ---- Panels (UI) that are shown over the game. Any error counts as "cancel" or "no".
    enum Button { OK = 1, CANCEL = 2, YES = 4, NO = 8 };
    enum { DIALOG_INFO, DIALOG_WARNING, DIALOG_ERROR, DIALOG_YESNO, DIALOG_YESNOCANCEL };
    // Waits for the answer. Three captions mean YES, NO and CANCEL, in this order.
    virtual int Dialog(int type, const std::string& title, const std::string& text,
                       const std::vector<std::string>& captions = {});
    // Waits for the choice of one of several captions. Returns its index, or −1.
    virtual int Choose(const std::string& title, const std::string& text,
                       const std::vector<std::string>& captions);
    struct InputResult {
        bool confirmed = false;
        std::string text;
    };
    enum { INPUT_DIGITS, INPUT_LETTERS, INPUT_JAPANESE };
    struct InputRequest {
        std::string title, text;
        int mode = INPUT_JAPANESE;  // a hint for the keyboard; all characters are allowed
        std::string yes, no;        // captions
        int maxLength = 0;          // shown to the player; the caller must check it
    };
    // A single line over the running game: open it, check in each frame whether it is done, then
    // read the result.
    virtual void OpenInput(const InputRequest&) {}
    virtual bool InputDone() { return true; }
    virtual InputResult TakeInput() { return {}; }
    virtual InputResult AskInput(const InputRequest&) { return {}; }  // waits
    // Several lines. Waits for the player. Returns the old text if the player cancels.
    virtual std::string EditText(const std::string& text, int display, int mode);
    struct LanguageChoice {
        std::optional<std::string> code;
        std::string argument;
    };
    LanguageChoice PickLanguage(const std::vector<std::string>& names);
    virtual void Toast(const std::string&) {}  // visible for some seconds

    // ---- Files
    virtual std::filesystem::path DataDir() { return {}; }     // saves and preferences
    virtual std::filesystem::path ContentDir() { return {}; }  // files included in the game
    virtual Preferences* GetPreferences() { return nullptr; }
    // Returns the place of the stored picture.
    virtual std::optional<std::string> StorePicture(const std::string& name,
                                                    std::span<const uint8_t> png, bool temporary);
    virtual void ClearCaptures() {}
    virtual void PutBytes(const std::string& key, std::span<const uint8_t> bytes);
    virtual std::optional<std::vector<uint8_t>> GetBytes(const std::string& key);
    virtual bool HasBytes(const std::string&) { return false; }
    virtual void RemoveBytes(const std::string&) {}
    virtual std::vector<std::string> ByteKeys() { return {}; }
    bool FileExists(const std::string& path);
    std::optional<std::vector<uint8_t>> ReadFile(const std::string& path);

    // ---- Leaving the game (UI)
    virtual bool OpenUrl(const std::string&) { return false; }  // web pages and store pages
    virtual bool OpenMail(const std::string& subject, const std::string& text);
    virtual void Share(const std::string& text, const std::string& url, const std::string& picture);
    virtual std::optional<std::string> Referrer() { return std::nullopt; }
    virtual bool CloseClubApp() { return false; }
    virtual bool AppInstalled(const std::string&) { return false; }
    virtual bool StartApp(const std::string& id, const std::string& args);
    virtual std::optional<std::string> InstalledApps() { return std::nullopt; }
    virtual bool Companion(const std::string& data, int type);
    virtual std::vector<std::optional<std::string>> InstallBonus(const std::string& data, int code);
    virtual void StartAdvertId() {}
    virtual int AdvertIdState() { return 0; }
    virtual std::string AdvertId() { return ""; }

    // ---- Notifications
    virtual void Notify(int64_t time, const std::string& text, const std::string& option);
    virtual void CancelNotes(bool shown, bool planned) { (void)shown, (void)planned; }
    virtual void NoteBackground(bool) {}
    void SetNoteFilter(int level) { noteFilter_ = level; }
    int NoteFilter() const { return noteFilter_; }
    // Some of these texts give the player something valuable. Never accept them from arguments,
    // files or other programs.
    virtual std::vector<std::string> TakeNotes() { return {}; }
    virtual std::optional<std::string> PushId() { return std::nullopt; }
    virtual bool PushConfigured() { return false; }  // notifications from other players can arrive
    virtual void SetPushEnabled(bool) {}
    virtual bool PlayServices() { return false; }
    virtual bool HasPermission(const std::string&) { return true; }
    virtual bool AsksAgain(const std::string&) { return false; }
    virtual void RequestPermission(const std::string&) {}
    virtual void OpenSettings() {}

    // ---- Advertisements: there is no provider
    virtual Offers& GetOffers();  // … also no provider of paid offers and videos
    virtual bool HasAdverts() { return false; }
    using Advert = int;  // 0: none
    virtual Advert CreateBanner(int size, const std::string& unit, int location);
    virtual void RemoveBanner(Advert) {}
    virtual void StartBanner(Advert) {}
    virtual bool IsBannerStarted(Advert) { return false; }
    virtual bool IsBannerLoaded(Advert) { return false; }
    virtual int BannerHeight() { return 0; }  // in window pixels; 0 until it has loaded
    virtual Advert LoadFullScreenAdvert(const std::string&) { return 0; }
    virtual int FullScreenAdvertState(Advert) { return -1; }
    virtual void ShowFullScreenAdvert(Advert) {}

  private:
    int noteFilter_ = 0;
};

}  // namespace morvo
