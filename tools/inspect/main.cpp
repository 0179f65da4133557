// Prints the contents of archives and records.
#include <cstdio>
#include <filesystem>
#include <string>
#include <vector>

#include <fmt/format.h>

#include "base/errors.h"
#include "base/safe_file.h"
#include "base/string_util.h"
#include "base/text.h"
#include "io/encrypter.h"
#include "io/jar_inflater.h"
#include "io/property.h"
#include "io/record_store.h"

using namespace morvo;
namespace fs = std::filesystem;

namespace {

constexpr const char* kUsage =
    "inspect list ARCHIVE            names and sizes of its entries\n"
    "inspect unpack ARCHIVE FOLDER   writes each entry as a file\n"
    "inspect show RECORD             the tree of a save\n"
    "inspect check FILE…             whether records and archives are sound\n";

// A missing file becomes an exception here, so callers get the bytes without testing; Check turns
// it into a line of output and main into exit code 1.
Bytes Read(const fs::path& path) {
    auto bytes = ReadWholeFile(path);
    if (!bytes) throw MorvoException(fmt::format("there is no file '{}'", path.string()));
    return *bytes;
}

// The extension alone decides about decoding: a ".dat" file is decoded in place before the
// inflater gets it, and a file with another extension is taken as it is.
JarInflater OpenArchive(const fs::path& path) {
    Bytes bytes = Read(path);
    if (path.extension() == ".dat") Encrypter::Decode(bytes);
    return JarInflater(std::move(bytes));
}

void ListEntries(const fs::path& archive) {
    JarInflater jar = OpenArchive(archive);
    for (const std::string& name : jar.GetFiles())
        fmt::print("{:>9}  {}\n", jar.GetSize(name), name);
}

// Entry names come from the archive itself, so each target is built with PathInside instead of
// being joined to the folder directly.
void Unpack(const fs::path& archive, const fs::path& folder) {
    JarInflater jar = OpenArchive(archive);
    for (const std::string& name : jar.GetFiles())
        WriteFileSafely(PathInside(folder, name), *jar.GetData(name));
    fmt::print("{} files in {}\n", jar.GetFiles().size(), folder.string());
}

// Cuts before it replaces newlines, so the limit counts the characters of the original text. The
// byte sizes then tell whether something was cut: 61 letters give 60 and an ellipsis within the
// quotes, 60 letters give no ellipsis.
std::string Quote(const std::string& text) {
    constexpr int longest = 60;
    std::string shown(FirstCodePoints(text, longest));
    return "\"" + StringUtil::Replace(shown, "\n", "\\n") +
           (shown.size() < text.size() ? "…\"" : "\"");
}

// Many byte arrays contain another property tree.
bool LoadTree(std::span<const uint8_t> bytes, Property& tree) {
    // An exception is an ordinary answer here: it means that the bytes are no tree. The tree may
    // then be partly filled, so callers use it only after true.
    try {
        InputStream in(bytes);
        tree.Load(in);
        // Bytes of another kind can parse by chance, so the tree has to use up all input and have
        // its list of subtrees given.
        return in.Available() == 0 && tree.pros.IsGiven();
    } catch (const MorvoException&) {
        return false;
    }
}

// Calls itself for subtrees and for byte arrays that LoadTree accepts, with four more spaces of
// indent at each level. The number in brackets is the index within the list of that type, not
// within the whole tree.
void Show(const Property& tree, const std::string& indent) {
    auto line = [&](int type, size_t i, const std::string& value) {
        fmt::print("{}{}[{}] {}\n", indent, Property::GetTypeTag(type), i, value);
    };
    for (size_t i = 0; i < tree.ints.size(); i++)
        line(Property::TYPE_INT, i, fmt::to_string(tree.ints[i]));
    for (size_t i = 0; i < tree.lngs.size(); i++)
        line(Property::TYPE_LNG, i, fmt::to_string(tree.lngs[i]));
    for (size_t i = 0; i < tree.strs.size(); i++) line(Property::TYPE_STR, i, Quote(tree.strs[i]));
    for (size_t i = 0; i < tree.bins.size(); i++) {
        const auto& bytes = tree.bins[i];
        line(Property::TYPE_BIN, i, bytes ? fmt::format("{} bytes", bytes->size()) : "none");
        // A new Property for each array keeps the remains of a failed load out of the next one.
        Property inner;
        if (bytes && LoadTree(*bytes, inner)) Show(inner, indent + "    ");
    }
    for (size_t i = 0; i < tree.pros.size(); i++) {
        line(Property::TYPE_PRO, i, "");
        Show(tree.pros[i], indent + "    ");
    }
}

void ShowRecord(const fs::path& record) {
    // Unpack stands outside LoadTree, so a damaged record ends in main as an error, while an
    // intact record without a tree prints its size and counts as success.
    Bytes data = RecordStore::Unpack(Read(record));
    Property tree;
    if (LoadTree(data, tree))
        Show(tree, "");
    else
        fmt::print("{} bytes that are no tree\n", data.size());
}

// Catches the error of one path, so that the paths after it are still checked.
bool Check(const fs::path& path) {
    try {
        Bytes bytes = Read(path);
        std::string name = path.filename().string();  // records end with a number: previous.0001
        // Searches for a character other than a digit after the last dot. In "previous.0001" the
        // search starts at 9 and finds none, so it is a record; in "map.dat" it finds the "d".
        // Without a dot, npos + 1 is 0 and the whole name is searched.
        if (name.find_first_not_of("0123456789", name.rfind('.') + 1) == std::string::npos) {
            size_t size = RecordStore::Unpack(std::move(bytes)).size();
            fmt::print("{}: a sound record of {} bytes\n", path.string(), size);
        } else {
            JarInflater jar = OpenArchive(path);
            // The data is dropped: entries are read for the exceptions alone.
            for (const std::string& entry : jar.GetFiles()) jar.GetData(entry);
            fmt::print("{}: a sound archive of {} entries\n", path.string(), jar.GetFiles().size());
        }
        return true;
    } catch (const MorvoException& error) {
        fmt::print("{}: {}\n", path.string(), error.what());
        return false;
    }
}

}  // namespace

int main(int argc, char** argv) try {
    std::vector<std::string> args(argv + 1, argv + argc);
    std::string command = args.empty() ? "" : args[0];
    if (command == "list" && args.size() == 2) {
        ListEntries(args[1]);
    } else if (command == "unpack" && args.size() == 3) {
        Unpack(args[1], args[2]);
    } else if (command == "show" && args.size() == 2) {
        ShowRecord(args[1]);
    } else if (command == "check" && args.size() >= 2) {
        bool sound = true;
        // Unlike &&, the operator &= still calls Check after a failure, so each file gets its
        // line.
        for (size_t i = 1; i < args.size(); i++) sound &= Check(args[i]);
        return sound ? 0 : 1;
    } else {
        std::fputs(kUsage, stderr);
        return 2;
    }
} catch (const std::exception& error) {
    fmt::print(stderr, "inspect: {}\n", error.what());
    return 1;
}
