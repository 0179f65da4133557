#include <unistd.h>

#include <cstdio>
#include <exception>

#include "base/config.h"
#include "host/desktop/desktop_host.h"
#include "host/gpu.h"
#include "host/host_page.h"
#include "host/program.h"
#include "host/scripted/scripted_host.h"

using namespace morvo;

namespace {

class HostPage : public Program {
    void Repaint() override { Host::Get().GetGpu()->Clear(0xFFADA846); }
    void Update() override {
        if (frame_++ == 0) return;  // below the page there is a picture
        ShowHostPage();
        Host::Get().Quit();
    }
    int frame_ = 0;
};

int Run(Host& host) {
    HostPage page;
    return host.Run(page);
}

// Nobody can see a window here, but the game can show that it works.
int PlayUnseen(const Options& options, const std::string& reason) {
    std::string picture =
        (std::filesystem::temp_directory_path() / fmt::format("brindle-court-{}.png", getpid()))
            .string();
    std::printf("%s: playing a few seconds without a window\n", reason.c_str());
    ScriptedHost host(options, ParseScript("", "wait 100\npicture " + picture));
    int result = Run(host);
    if (result == 0) std::printf("the last picture is %s\n", picture.c_str());
    return result;
}

int Play(const Options& options) {
    if (!std::filesystem::is_directory(options.content))
        throw OptionError("the game's archives are not in '" + options.content.string() +
                          "' (--content DIR names their folder)");
    if (!options.play.empty()) {
        ScriptedHost host(options, ReadScript(options.play));
        return Run(host);
    }
    try {
        DesktopHost host(options);
        return Run(host);
    } catch (const NoDisplay& reason) {
        return PlayUnseen(options, reason.what());
    }
}

}  // namespace

int main(int count, char** arguments) {
    try {
        Options options = ParseOptions({arguments + 1, arguments + count});
        if (options.help) return std::fputs(Options::usage, stdout), 0;
        Config::DEBUG = Config::DEBUG_CMD = Config::PRINT = options.dev;
        return Play(options);
    } catch (const OptionError& error) {
        std::fprintf(stderr, "brindle-court: %s\n", error.what());
        return 2;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "brindle-court: %s\n", error.what());
        return 1;
    }
}
