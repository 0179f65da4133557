/*
 * Starts the service or runs a single command on its data. The arguments become Options, then main
 * prepares the folder and opens the Service in it. Without a command Serve answers games until a
 * signal stops it; otherwise Do carries out the command and the program ends. Errors are thrown
 * from everywhere and end in main, which prints them and returns 2.
 */
#include <algorithm>
#include <csignal>
#include <cstdio>
#include <filesystem>

#include "base/errors.h"
#include "base/text.h"
#include "service/server/listener.h"
#include "service/server/moving.h"

using namespace service;

namespace {

constexpr const char* kUsage =
    "run [--port N] [--data FOLDER] [--clock]   answers games on this machine\n"
    "run … give-back FRIENDID      makes a file of the player's last backup and prints its code\n"
    "run … maintenance \"TEXT\"|off  tells everybody to come back later\n"
    "run … version N               the newest version of the game\n"
    "run … download URL|off        where the game can be downloaded\n"
    "run … contact MAIL|off        where players can ask for help\n"
    "--clock is for tests: they may move the time (GET /clock?add=SECONDS) and befriend anybody\n";

// Port 0 is allowed and lets the listener take any free one.
int ReadPort(const std::string& text) {
    int port = morvo::ParseInt(text);
    if (port < 0 || port > 0xFFFF) throw morvo::MorvoException("there is no port " + text);
    return port;
}

struct Options {
    int port = 8027;
    std::string folder = "build/service";
    bool clock = false;
    std::vector<std::string> command;
};
// Options may stand before or after the command, as all other words are collected in their order.
Options ReadOptions(int count, char** arguments) {
    Options options;
    for (int i = 1; i < count; i++) {
        std::string name = arguments[i];
        if (name == "--clock") {
            options.clock = true;
        } else if ((name == "--port" || name == "--data") && i + 1 < count) {
            std::string value = arguments[++i];
            if (name == "--port")
                options.port = ReadPort(value);
            else
                options.folder = value;
        } else if (name.starts_with("--")) {
            // A --port or --data at the very end, without its value, also gets here.
            throw morvo::MorvoException("unknown option '" + name + "'\n" + kUsage);
        } else {
            options.command.push_back(name);
        }
    }
    return options;
}

int Do(Service& service, const std::vector<std::string>& command) {
    if (command.size() != 2) throw morvo::MorvoException(kUsage);
    const std::string &name = command[0], &value = command[1];
    if (name == "give-back") {
        std::string code = GiveBack(service, morvo::ParseLong(value));
        std::printf("%s\n", code.empty() ? "there is no backup of this player" : code.c_str());
        // The exit code is 1 if there was no backup, so scripts can tell this from the 2 of an
        // error.
        return code.empty();
    }
    constexpr std::string_view kSettings[] = {"maintenance", "version", "download", "contact"};
    // Without this check a mistyped name would be passed to Set as a setting.
    if (std::ranges::find(kSettings, name) == std::end(kSettings))
        throw morvo::MorvoException(kUsage);
    std::string text = value == "off" ? "" : value;
    if (name == "version") {
        // Both 1.01 and 101 are therefore stored as 101.
        std::erase(text, '.');  // the title shows 101 as 1.01
        morvo::ParseInt(text);  // throws if it is no number: no game could log in
    }
    if (name == "download" && !text.empty() && !text.starts_with("http"))
        throw morvo::MorvoException("the address of the download begins with https://");
    service.Set(name, text);
    return 0;
}

// A signal handler is a plain function and its lambda can capture nothing, so it finds the
// listener here. The pointer must be set before the handlers are installed.
Listener* running = nullptr;

int Serve(Service& service, const Options& options) {
    Listener listener(service, options.port, options.clock);
    running = &listener;
    for (int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { running->Stop(); });
    std::printf("%s\n", listener.address.c_str());
    // The port is already bound, and Run does not return until the end. Without the flush a
    // program that reads this output through a pipe would wait for the address.
    std::fflush(stdout);
    listener.Run();
    return 0;
}

}  // namespace

int main(int count, char** arguments) {
    std::signal(SIGXFSZ, SIG_IGN);  // a full disk causes an error and must not end the service
    try {
        Options options = ReadOptions(count, arguments);
        std::filesystem::create_directories(options.folder);
        // This replaces the permissions of the folder, so other users are shut out before the
        // Service puts anything into it.
        std::filesystem::permissions(options.folder, std::filesystem::perms::owner_all);
        Service service(options.folder);
        // Must be set before Serve, which starts to answer requests.
        service.isForTests = options.clock;
        return options.command.empty() ? Serve(service, options) : Do(service, options.command);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 2;
    }
}
