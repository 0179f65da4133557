#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace morvo {

// A played script: one command a line, `#` begins a comment.
struct ScriptLine {
    int number = 0;  // in the file
    std::string command;
    std::vector<float> numbers;
    std::string text;  // what follows the command, for commands that take no numbers
};

struct Script {
    std::string name;
    std::vector<ScriptLine> lines;
};

// Both throw an OptionError that names file and line.
Script ReadScript(const std::filesystem::path& file);
Script ParseScript(const std::string& name, const std::string& text);

}  // namespace morvo
