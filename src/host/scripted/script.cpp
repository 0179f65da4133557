/*
 * Turns the text of a script into lines that the scripted host can execute, and refuses a faulty
 * script before its first command runs. ReadScript loads the file, ParseScript splits it into
 * rows, and Check compares the command of a row with the table and fills in its numbers. The host
 * also passes single typed rows to ParseScript, so a row must be valid without its neighbours.
 */
#include "host/scripted/script.h"

#include <algorithm>
#include <fstream>
#include <iterator>
#include <sstream>

#include "base/text.h"
#include "host/input.h"
#include "host/options.h"

namespace morvo {

namespace {

struct Command {
    const char* name;
    const char* numbers;  // one word for each number; empty: none
    const char* words;    // allowed texts, separated by "|"; "*": any text; "?": any or no text
};
// A command that the program adds with AddCommand needs a row here too, or ParseScript refuses it.
constexpr Command commands[] = {
    {"wait", "N", ""},
    {"tap", "X Y", ""},
    {"press", "X Y", ""},
    {"release", "", ""},
    {"drag", "X1 Y1 X2 Y2 N", ""},
    {"wheel", "X Y N", ""},
    {"pinch", "X Y FROM TO N", ""},
    {"key", "", "*"},
    {"type", "", "*"},
    {"answer", "", "*"},
    {"resize", "", "*"},
    {"focus", "", "on|off"},
    {"minimize", "", "on|off"},
    {"picture", "", "*"},
    {"expect", "", "*"},
    {"await", "", "*"},
    {"workers", "", "on|off"},
    {"meet", "", "*"},
    {"town", "", "?"},
    {"open", "", "*"},
    {"until", "", "*"},
    {"reach", "", "*"},
    {"tool", "", "*"},
    {"event", "", "*"},
    {"close", "", ""},
    {"quit", "", ""},
};

// Returns an error text for a line, or an empty text.
std::string Check(ScriptLine& line) {
    auto command =
        std::ranges::find_if(commands, [&](const Command& c) { return line.command == c.name; });
    if (command == std::end(commands)) return "unknown command '" + line.command + "'";
    std::string words = command->words;
    // A quoted tap names a text. Its numbers stay empty, which is how Execute tells it from a tap
    // with X and Y.
    if (line.command == "tap" && line.text.starts_with('"')) words = "*";
    if (words == "?") return "";
    if (words == "*") {
        if (line.text.empty()) return "'" + line.command + "' needs more";
        if (line.command == "key") {
            // "Left 3" becomes the text "Left" and the number 3. Without a blank the number is 1.
            size_t blank = std::min(line.text.find(' '), line.text.size());
            line.numbers = {blank < line.text.size() ? ParseFloat(line.text.substr(blank + 1)) : 1};
            line.text.resize(blank);
            if (FindKey(line.text) == Key::None) return "unknown key '" + line.text + "'";
        }
        if (line.command == "resize") ParseSize(line.text);
        return "";
    }
    if (!words.empty()) {
        // The bars at both ends make only whole words match: "o" becomes "|o|", which is not in
        // "|on|off|".
        bool known = ("|" + words + "|").find("|" + line.text + "|") != std::string::npos;
        return known && !line.text.empty() ? "" : "'" + line.command + "' needs one of " + words;
    }
    std::istringstream in(line.text);
    for (std::string word; in >> word;) line.numbers.push_back(ParseFloat(word));
    std::string wanted = command->numbers;
    // There is one word more than there are blanks, so "X Y N" needs 3 numbers.
    auto count = wanted.empty() ? 0 : std::count(wanted.begin(), wanted.end(), ' ') + 1;
    if (std::ptrdiff_t(line.numbers.size()) == count) return "";
    return "'" + line.command + "' needs " + (wanted.empty() ? "nothing more" : wanted);
}

}  // namespace

Script ParseScript(const std::string& name, const std::string& text) {
    Script script{name, {}};
    std::istringstream in(text);
    int number = 0;
    for (std::string row; std::getline(in, row);) {
        // Empty rows and comments count too, so that an error names the right line of the file.
        number++;
        std::string_view rest = Trim(row);
        if (rest.empty() || rest[0] == '#') continue;
        ScriptLine line;
        line.number = number;
        size_t blank = std::min(rest.find(' '), rest.size());
        line.command = rest.substr(0, blank);
        line.text = Trim(rest.substr(blank));
        std::string fault;
        try {
            fault = Check(line);
        } catch (const std::runtime_error& error) {
            // A fault thrown while a number or size is read gets the name and line of the script
            // like the others.
            fault = error.what();
        }
        if (!fault.empty()) throw OptionError(fmt::format("{}:{}: {}", name, number, fault));
        script.lines.push_back(std::move(line));
    }
    return script;
}

Script ReadScript(const std::filesystem::path& file) {
    // The name "-" makes isTyped true, and the host then reads the lines from the standard input.
    if (file == "-") return {"-", {}};
    std::ifstream in(file);
    // On some systems a folder can be opened as a stream, and it would then look like an empty
    // script.
    if (!in || !std::filesystem::is_regular_file(file))
        throw OptionError("cannot read the script " + file.string());
    return ParseScript(file.string(), {std::istreambuf_iterator<char>(in), {}});
}

}  // namespace morvo
