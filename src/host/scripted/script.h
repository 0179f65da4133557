#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace morvo {

// A played script: one command a line, `#` begins a comment. By name, so that moved buttons break
// nothing:
//
//     town                      a new realm, its talks closed
//     open NAME                 a screen (game/debug/screens_by_name.cpp)
//     tap "TEXT"                where this text stands, as soon as it can be touched there
//     until 9:30                the realm's clock shows it
//     reach TEXT                until it stands there; talks in between are read
//     tool "One resident"       a row of the developers' menu; with --dev
//     event 265                 of the tables, as if its time had come
//     answer yes|no|ok|cancel|CAPTION, type TEXT         to a panel of the host
//     expect shows "TEXT"       also form N, screen N: at the latest in ten seconds of the game
//     expect clean [TEXT]       nothing went wrong but errors with this text; ends every script
//     expect end                the game ends by itself
//     workers on                fetches no longer hold up the game: for services that are slow
//     await shows "TEXT"        like expect, but for ten seconds of our own time
//     meet NAME                 waits for another game at such a line; with --meet, each name once
//
// By hand (X and Y are game pixels, N is frames):
//
//     wait N                    tap X Y                  press X Y, release
//     drag X1 Y1 X2 Y2 N        wheel X Y STEPS          pinch X Y FROM TO N
//     key NAME [TIMES]          resize WxH               focus on|off, minimize on|off
//     picture FILE (looks.h)    close (the window)       quit (without saving)
//
// Host::AddExpectation and AddCommand add further lines.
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
