#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <exception>

#include "base/config.h"
#include "game/program/main.h"
#include "host/desktop/desktop_host.h"
#include "host/pages.h"
#include "host/scripted/scripted_host.h"

using namespace morvo;

namespace {

int Run(Host& host) {
    game::Main program;
    return host.Run(program);
}

// On a machine without a window system, the game plays for a few seconds and saves a picture as a
// proof that it works.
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

int Play(Options options) {
    if (options.content.empty())
        options.content = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "data";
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
    Pages::KeepFreed();
    // A full disk, or a log that nobody reads any more, causes an error and must not end the game.
    for (int signal : {SIGXFSZ, SIGPIPE}) std::signal(signal, SIG_IGN);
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
