#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "base/rect.h"
#include "host/host.h"
#include "host/options.h"

namespace morvo {

class GlGpu;
class Mixer;
class Panel;
class PanelPainter;

// The common part of DesktopHost and ScriptedHost. They differ in the source of events, the target
// of pictures, and the clock.
class ScreenHost : public Host {
  public:
    explicit ScreenHost(const Options& options);
    ~ScreenHost() override;

    int Run(Program& program) override;
    void Quit(int exitCode) override;

    std::string Model() override;
    std::string PackageName() override { return "org.brindlecourt.game"; }
    std::string Locale() override { return options_.language == "ja" ? "ja-JP" : "en-US"; }
    std::optional<std::string> LaunchText() override;
    std::string ServiceAddress() override;

    Size ScreenSize() override { return size_; }
    void SetResolution(int percent) override { resolution_ = percent; }
    int Resolution() override { return resolution_; }
    void SetGameScale(float pixels) override { gameScale_ = pixels; }
    Gpu* GetGpu() override;
    SoundOutput* GetSound() override;
    const std::vector<Touch>& Touches() override { return input_.Touches(); }
    PointF HandAhead() override;
    Mouse GetMouse() override { return input_.GetMouse(); }
    bool IsKeyHeld(Key key) override { return input_.IsHeld(key); }

    int Dialog(int type, const std::string& title, const std::string& text,
               const std::vector<std::string>& captions) override;
    void OpenInput(const InputRequest& request) override;
    bool InputDone() override;
    InputResult TakeInput() override;
    InputResult AskInput(const InputRequest& request) override;
    std::string EditText(const std::string& text, int display, int mode) override;
    int Choose(const std::string& title, const std::string& text,
               const std::vector<std::string>& captions) override;
    void Toast(const std::string& text) override;

    std::filesystem::path DataDir() override { return dataDir_; }
    std::filesystem::path ContentDir() override { return options_.content; }
    Preferences* GetPreferences() override { return preferences_.get(); }
    std::optional<std::string> StorePicture(const std::string& name, std::span<const uint8_t> png,
                                            bool temporary) override;
    void ClearCaptures() override;
    void PutBytes(const std::string& key, std::span<const uint8_t> bytes) override;
    std::optional<std::vector<uint8_t>> GetBytes(const std::string& key) override;
    bool HasBytes(const std::string& key) override;
    void RemoveBytes(const std::string& key) override;
    std::vector<std::string> ByteKeys() override;

    bool OpenUrl(const std::string& address) override;
    bool OpenMail(const std::string& subject, const std::string& text) override;
    void Share(const std::string& text, const std::string& url,
               const std::string& picture) override;

  protected:
    // Adds the events since the last frame.
    virtual void Poll(std::vector<Event>& events) = 0;
    virtual void Show(uint32_t picture) = 0;  // a texture with the size of the screen
    // Waits for the next update. Meanwhile a window shows more pictures if something moves.
    virtual void WaitForFrame(Program* program) = 0;
    // Opens an address in another program. True: a program was started for it.
    virtual bool Open(const std::string& address) = 0;
    virtual void SetTextInput(bool on, const Rect& caretArea) { (void)on, (void)caretArea; }
    virtual void SetClipboard(const std::string&) {}
    virtual std::string Clipboard() { return ""; }
    virtual std::filesystem::path PictureDir() { return dataDir_ / "pictures"; }

    void StartScreen(Size size);  // call it after the graphics context was created
    void SetWindowSize(Size size);
    virtual void Paint(Program& program);
    bool PaintBetween(Program& program);         // false: there is nothing new to show
    void SetDataDir(std::filesystem::path dir);  // creates the folder if it does not exist

    const Options options_;
    std::unique_ptr<GlGpu> gpu_;
    std::unique_ptr<Mixer> mixer_;
    std::unique_ptr<Panel> panel_;  // the one on top
    float gameScale_ = 1;           // screen pixels for one game pixel
    float enlarged_ = 1;            // window pixels for one screen pixel
    uint32_t shown_ = 0;            // the last picture, with panels over it
    float frameSeconds_ = 0.05f;
    int exitCode_ = 0;
    bool ended_ = false;
    bool isPaused_ = false;  // minimized, or the player looks at a page that the game has opened

  private:
    void SetScreenSize(Size size);
    void NextFrame(Program* program);
    void Dispatch(const Event& event, Program* program);
    void Pause(Program& program, bool on);
    void HandlePanel(Event event);
    bool IsEnding() const { return ended_ || isClosing_; }
    void ShowFrame();
    std::unique_ptr<Panel> Ask(std::unique_ptr<Panel> panel);  // waits for the answer
    bool IsJapanese() { return Locale().starts_with("ja"); }
    std::filesystem::path BytesFile(const std::string& key) const;

    Size windowSize_, size_;
    int resolution_ = 100;  // percent
    std::filesystem::path dataDir_;
    std::unique_ptr<Preferences> preferences_;
    std::unique_ptr<PanelPainter> painter_;
    uint32_t overlay_ = 0;
    InputState input_;
    std::vector<Event> untold_;  // for the program, when it continues
    bool panelIsInput_ = false;
    bool isAway_ = false;     // the player is looking at a web page or an email
    bool isClosing_ = false;  // the window was closed, but the program does not know it yet
    InputResult inputResult_;
    std::string toast_;
    int64_t toastEnd_ = 0;
};

}  // namespace morvo
