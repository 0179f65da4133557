#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace morvo {

// A played script: one command a line, `#` begins a comment. X and Y are game pixels, N is frames
// unless told otherwise.
//
//     wait N                    tap X Y                  press X Y, release
//     drag X1 Y1 X2 Y2 N        wheel X Y STEPS          pinch X Y FROM TO N
//     key NAME                  type TEXT                answer yes|no|ok|cancel|CAPTION
//     resize WxH                focus on|off             picture FILE
//     expect WHAT [TEXT]        quit
//
// `expect clean` holds as long as nothing went wrong, `expect opened ADDRESS` after a link; what
// else can be expected is told by whoever calls Host::AddExpectation.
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
