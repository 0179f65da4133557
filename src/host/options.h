#pragma once

#include <filesystem>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

#include "base/point.h"

namespace morvo {

// The options of the command line.
struct Options {
    std::filesystem::path content, data, play;  // play: runs this script instead of a window
    std::filesystem::path meet;  // folder where the scripts of two games wait for each other
    std::string language;        // "en", "ja", or the language of the machine
    std::string service;         // address or "none"; empty: same as last time
    std::optional<uint64_t> seed;
    std::optional<int64_t> timeMs;
    Size size;
    bool dev = false, help = false;
    std::vector<std::string> all;  // all arguments

    static constexpr const char* usage =
        "brindle-court [options]\n"
        "  --size WxH       size of the window, for example 720x960\n"
        "  --lang en|ja     language; otherwise that of the desktop\n"
        "  --data DIR       folder for saved games, settings and the pictures of scripts\n"
        "  --service URL    meet other players there, from now on; 'none' plays alone again\n"
        "  --dev            developer menu and log\n"
        "  --seed N         the same number gives the same chance\n"
        "  --play FILE      play a script without a window, as fast as possible; '-' reads it as "
        "you type\n"
        "  --meet DIR       where the scripts of two games wait for each other\n"
        "  --time T         when the script begins, for example 2030-04-01T09:00\n"
        "  --content DIR    folder of the game's archives; otherwise 'data' beside the program\n"
        "  --help           this text\n"
        "Alt+Enter fills the screen.\n";
};

// An error text in one line for the player. The program ends with the exit code 2.
class OptionError : public std::runtime_error {
    using std::runtime_error::runtime_error;
};
Options ParseOptions(const std::vector<std::string>& arguments);
Size ParseSize(const std::string& text);  // "720x960"

}  // namespace morvo
