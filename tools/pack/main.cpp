// Packs what content/ draws and writes into the archives that the game opens.
//     pack DRAWN OUT    each folder of DRAWN becomes the archive OUT/NAME.dat
#include <cstdio>
#include <filesystem>
#include <fstream>

#include "io/content_key.h"

namespace fs = std::filesystem;
using Bytes = std::string;

namespace {

Bytes Read(const fs::path& path) {
    std::ifstream in(path, std::ios::binary);
    Bytes bytes{std::istreambuf_iterator<char>(in), {}};
    if (!in) throw std::runtime_error("cannot read " + path.string());
    return bytes;
}

void WriteIfChanged(const fs::path& path, const Bytes& bytes) {
    if (fs::exists(path) && Read(path) == bytes) return;
    std::ofstream(path, std::ios::binary) << bytes;
    if (!fs::exists(path) || fs::file_size(path) != bytes.size())
        throw std::runtime_error("cannot write " + path.string());
}

void Append(Bytes& out, size_t value) {
    for (int shift : {24, 16, 8, 0}) out += char(value >> shift & 0xff);
}

// Names, offsets, sizes and flags of the entries, then the entries, each behind its length.
Bytes Archive(const fs::path& folder) {
    std::vector<fs::path> files;
    for (const auto& entry : fs::recursive_directory_iterator(folder))
        if (entry.is_regular_file()) files.push_back(entry.path());
    std::sort(files.begin(), files.end());

    Bytes names, offsets, sizes, data;
    for (const auto& file : files) {
        Bytes name = fs::relative(file, folder).generic_string(), bytes = Read(file);
        Append(names, name.size());
        names += name;
        Append(offsets, data.size());
        Append(sizes, bytes.size());
        Append(data, bytes.size());
        data += bytes;
    }
    Bytes out;
    for (size_t n : {size_t{0}, data.size(), files.size()}) Append(out, n);
    return out + names + offsets + sizes + Bytes(files.size(), '\0') + data;
}

void Scramble(Bytes& bytes) {
    for (size_t i = 0; i < bytes.size(); i++) bytes[i] ^= morvo::ContentKey[i % 52];
}

}  // namespace

int main(int argc, char** argv) try {
    if (argc != 3) {
        std::fputs("usage: pack DRAWN OUT\n", stderr);
        return 2;
    }
    fs::path drawn = argv[1], out = argv[2];
    fs::create_directories(out);
    for (const auto& entry : fs::directory_iterator(drawn)) {
        if (!entry.is_directory()) continue;
        fs::path name = entry.path().filename();
        if (name == "sound") {  // sounds stay single files
            fs::create_directories(out / name);
            for (const auto& file : fs::directory_iterator(entry))
                if (file.path().extension() != ".json")
                    WriteIfChanged(out / name / file.path().filename(), Read(file));
            continue;
        }
        Bytes archive = Archive(entry.path());
        if (name == "rodazivo") {  // the framework's own pictures: plain, without extension
            WriteIfChanged(out / name, archive);
        } else {
            Scramble(archive);
            WriteIfChanged(out / (name.string() + ".dat"), archive);
        }
    }
} catch (const std::exception& e) {
    std::fprintf(stderr, "pack: %s\n", e.what());
    return 1;
}
