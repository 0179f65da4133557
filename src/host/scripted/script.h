#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace morvo {

// A script that plays the game, with one command on each line. `#` begins a comment. Most commands
// contain the names of things, so that scripts still work after a button was moved:
//
//     town                      starts a new realm without its first talks
//     open NAME                 opens a screen (game/debug/screens_by_name.cpp)
//     tap "TEXT"                touches the place of this text, as soon as this is possible
//     until 9:30                waits for this time of the realm
//     reach TEXT                waits until this text is shown; closes talks before it
//     tool "One resident"       uses a row of the developers' menu; needs --dev
//     event 265                 runs an event of the tables, as if it were due
//     answer yes|no|ok|cancel|CAPTION, type TEXT         answers a panel of the host
//     expect shows "TEXT"       waits for up to ten seconds of the game; also form N, screen N
//     expect clean [TEXT]       only errors with this text have occurred; ends every script
//     expect end                the game ends by itself
//     workers on                the game continues during requests, for slow services
//     await shows "TEXT"        like expect, but waits for up to ten seconds of real time
//     meet NAME                 waits until another game is at such a line; once for each NAME;
//                               needs --meet
//
// Commands with places in game pixels (X, Y) and a number of frames (N):
//
//     wait N                    tap X Y                  press X Y, release
//     drag X1 Y1 X2 Y2 N        wheel X Y STEPS          pinch X Y FROM TO N
//     key NAME [TIMES]          resize WxH               focus on|off, minimize on|off
//     picture FILE (looks.h)    close (the window)       quit (without saving)
//
// Host::AddExpectation and AddCommand add other commands.
struct ScriptLine {
    int number = 0;  // in the file
    std::string command;
    std::vector<float> numbers;
    std::string text;  // the rest of the line, for commands without numbers
};

struct Script {
    std::string name;
    std::vector<ScriptLine> lines;
    bool isTyped() const { return name == "-"; }  // typed line by line while the game waits
};

// Both throw an OptionError with the file and the line.
Script ReadScript(const std::filesystem::path& file);
Script ParseScript(const std::string& name, const std::string& text);

}  // namespace morvo
