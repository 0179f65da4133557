/*
 * Tries out functions of the host one at a time and shows what came of each. ShowHostPage offers
 * the captions of a table through Choose, runs the function at the chosen index and shows its
 * returned text as the message of the next round. Each function gets the host as its argument and
 * puts its outcome into words, failures included.
 */
#include "host/host_page.h"

#include <algorithm>

#include "host/gpu.h"
#include "host/host.h"
#include "host/png.h"
#include "host/preferences.h"
#include "host/sound_output.h"

namespace morvo {

namespace {

std::string AnswerDialog(Host& host) {
    int answer =
        host.Dialog(Host::DIALOG_YESNOCANCEL, "A question", "Shall the herring be sold today?");
    // Every answer other than YES and NO counts as cancelled.
    return answer == Host::YES ? "yes" : answer == Host::NO ? "no" : "cancelled";
}

std::string TypeName(Host& host) {
    Host::InputResult name =
        host.AskInput({.title = "A name, English or Japanese", .text = "Brindle"});
    return name.confirmed ? "the name is " + name.text : "no name";
}

std::string EditPage(Host& host) {
    std::string text;
    for (int i = 1; i <= 40; i++) text += fmt::format("Line {} of a long report.\n", i);
    // The text has 9 lines of 25 bytes and 31 lines of 26, so 1031 bytes come back if nothing was
    // edited or the player cancelled.
    return fmt::format("{} bytes of text", host.EditText(text, 0, Host::INPUT_JAPANESE).size());
}

std::string PlaySound(Host& host) {
    // The clip is kept between calls, so it is loaded once. After a failed load it is still 0, and
    // the next call tries again.
    static SoundOutput::Clip clip = 0;
    SoundOutput* sound = host.GetSound();
    if (!clip) clip = sound->Load((host.ContentDir() / "sound" / "fanfare").string());
    if (!clip) return "the sound is missing";
    sound->Play(0, clip, false, 0.8f);
    return "a fanfare";
}

std::string SavePicture(Host& host) {
    Size size = host.ScreenSize();
    Pixels pixels{size.width, size.height, std::vector<uint32_t>(size_t(size.width * size.height))};
    // Target 0 is the window. The buffer holds one uint32_t for each pixel, so its size must match
    // the area that is read.
    host.GetGpu()->ReadPixels(0, 0, 0, size.width, size.height, pixels.data.data());
    auto path = host.StorePicture("host-page.png", EncodePng(pixels), false);
    return path ? "saved as " + *path : "it could not be saved";
}

std::string ShowToast(Host& host) {
    host.Toast("The wind turns west.");
    return "a note";
}

std::string OpenLink(Host& host) {
    return host.OpenUrl("https://www.debian.org/") ? "a page is open" : "no page was opened";
}

std::string Remember(Host& host) {
    Preferences& preferences = *host.GetPreferences();
    int visits = preferences.GetInt("host page visits") + 1;
    preferences.SetInt("host page visits", visits);
    // The new number is saved at once, so a later start of the program can show whether it lasted.
    preferences.Save();
    return fmt::format("asked {} times so far", visits);
}

std::string Describe(Host& host) {
    Size size = host.ScreenSize();
    return fmt::format("{}x{}, {}, {}, {}", size.width, size.height, host.Model(), host.Locale(),
                       host.TimeZone());
}

// Choose returns an index into the captions, which are copied from this table in the same order. A
// new entry here is enough for a new button.
constexpr struct {
    const char* caption;
    std::string (*run)(Host&);
} operations[] = {
    {"Answer a question", AnswerDialog}, {"Type a name", TypeName},
    {"Edit a page", EditPage},           {"Hear a sound", PlaySound},
    {"Save a picture", SavePicture},     {"Show a note", ShowToast},
    {"Open a link", OpenLink},           {"Remember a number", Remember},
};

}  // namespace

void ShowHostPage() {
    Host& host = Host::Get();
    // The expectation below reads this variable without a capture. Being static, it stays valid if
    // the host calls the function after the page is closed.
    static std::string result;
    result = Describe(host);
    host.AddExpectation("result", [](const std::string& text) {
        // The empty text means that the expectation is met. It is enough if the result contains
        // the given text.
        return result.find(text) != result.npos ? "" : "the result is '" + result + "'";
    });
    std::vector<std::string> captions;
    for (const auto& operation : operations) captions.push_back(operation.caption);
    for (;;) {
        int chosen = host.Choose("What the machine can do", result, captions);
        // A host that cannot show panels also returns −1, so the page ends at once there.
        if (chosen < 0) return;
        result = operations[chosen].run(host);
    }
}

}  // namespace morvo
