// Packs the pictures, sounds and other files of content/ into the files that the game opens.
//     pack OUT FOLDER…    folders become archives; single files and sounds are copied
#include <cstdio>
#include <filesystem>
#include <fstream>

#include "base/text.h"
#include "check.h"
#include "io/encrypter.h"
#include "io/jar_inflater.h"

namespace fs = std::filesystem;
using morvo::Bytes;

namespace {

Bytes Read(const fs::path& path) {
    std::ifstream in(path, std::ios::binary);
    Bytes bytes{std::istreambuf_iterator<char>(in), {}};
    // The iterators read the buffer directly and set no end flag on the stream, so this catches a
    // file that did not open, while an empty file gives empty bytes.
    if (!in) throw std::runtime_error("cannot read " + path.string());
    return bytes;
}

// Returns true only after writing. Equal contents leave the file and its time untouched, and
// PackFolder takes false as leave to skip the check.
bool WriteIfChanged(const fs::path& path, const Bytes& bytes) {
    if (fs::exists(path) && Read(path) == bytes) return false;
    fs::create_directories(path.parent_path());
    std::ofstream out(path, std::ios::binary);
    out << morvo::AsText(bytes);
    if (!out.flush()) throw std::runtime_error("cannot write " + path.string());
    return true;
}

std::vector<fs::path> Entries(const fs::path& folder) {
    std::vector<fs::path> paths;
    for (const auto& entry : fs::directory_iterator(folder)) paths.push_back(entry.path());
    // The order of a directory_iterator is unspecified. Sorting makes the same folder give the
    // same archive, which the comparison in WriteIfChanged needs.
    std::sort(paths.begin(), paths.end());
    return paths;
}

std::vector<std::string> PackFolder(const fs::path& folder, const fs::path& out) {
    std::vector<std::pair<std::string, Bytes>> files;
    for (const fs::path& file : Entries(folder))
        files.push_back({file.filename().string(), Read(file)});
    // Two copies, because Encode changes its argument in place: the stored one goes to disk, and
    // the plain one is what Check can open.
    Bytes archive = morvo::PackArchive(files), stored = archive;
    std::string name = folder.filename().string();
    bool plain = name == "rodazivo";  // pictures of the framework
    if (!plain) morvo::Encrypter::Encode(stored);
    // An unchanged archive returns no faults without being checked again.
    if (!WriteIfChanged(out / (plain ? name : name + ".dat"), stored)) return {};
    return Check(name, archive);
}

}  // namespace

int main(int argc, char** argv) try {
    if (argc < 3) {
        std::fputs("usage: pack OUT FOLDER…\n", stderr);
        return 2;
    }
    fs::path out = argv[1];
    bool sound = true;
    // The arguments are parents: each folder inside them becomes one archive, named after it.
    for (int i = 2; i < argc; i++)
        for (const fs::path& path : Entries(argv[i])) {
            if (!fs::is_directory(path)) {
                // Single files with other extensions are left out.
                if (path.extension() == ".txt") WriteIfChanged(out / path.filename(), Read(path));
            } else if (path.filename() == "sound") {
                for (const fs::path& file : Entries(path))
                    if (file.extension() != ".json")
                        WriteIfChanged(out / "sound" / file.filename(), Read(file));
            } else {
                for (const std::string& fault : PackFolder(path, out)) {
                    std::fprintf(stderr, "%s\n", fault.c_str());
                    // If the archive stayed, the next run would find equal bytes and skip Check.
                    // With several faults the later calls find no file, which fs::remove does not
                    // treat as an error.
                    fs::remove(out / (path.filename().string() + ".dat"));  // to report it again
                    sound = false;
                }
            }
        }
    return sound ? 0 : 1;
} catch (const std::exception& e) {
    std::fprintf(stderr, "pack: %s\n", e.what());
    return 1;
}
