// Works with the tables of content/tables.
//     tables check SHEETS                prints errors
//     tables show SHEETS TABLE [KEY]     prints records with their derived values
//     tables balance SHEETS              prints prices and the time until things pay
//     tables pack SHEETS OUT TEXTS       writes OUT/xls.dat, the English one with the files of
//                                        TEXTS, and the files that language packs need
#include <cstdio>
#include <fstream>
#include <set>

#include "checks.h"
#include "game/data/data.h"
#include "io/encrypter.h"
#include "io/jar_inflater.h"
#include "print.h"
#include "sheets.h"
#include "templates.h"

namespace fs = std::filesystem;
using namespace game;

namespace {

void WriteIfChanged(const fs::path& path, const morvo::Bytes& bytes) {
    std::string text(bytes.begin(), bytes.end());
    std::ifstream old(path, std::ios::binary);
    if (old && std::string(std::istreambuf_iterator<char>(old), {}) == text) return;
    fs::create_directories(path.parent_path());
    std::ofstream(path, std::ios::binary) << text;
    if (fs::file_size(path) != text.size())
        throw std::runtime_error("cannot write " + path.string());
}

Entries Pack(const fs::path& path, Entries entries) {
    for (const BaseTable* table : Data::Tables())
        entries.push_back({std::string(table->name) + ".txt", ToBytes(Write(*table))});
    morvo::Bytes archive = morvo::PackArchive(entries);
    morvo::Encrypter::Encode(archive);
    WriteIfChanged(path, archive);
    return entries;
}

Entries TextsOf(const fs::path& folder) {
    Entries entries;
    for (const auto& file : fs::directory_iterator(folder)) {
        std::ifstream in(file.path(), std::ios::binary);
        std::string text(std::istreambuf_iterator<char>(in), {});
        entries.push_back({file.path().filename().string(), ToBytes(text)});
    }
    std::sort(entries.begin(), entries.end());
    return entries;
}

// Reads the tables in one language and adds their errors to `faults`.
Sheets Read(const fs::path& folder, Sheets::Language language, std::set<Fault>& faults) {
    Sheets sheets(folder, language);
    if (language == Sheets::English) {  // rules and pictures are the same in both languages
        CheckRecords(sheets);
        CheckTowns(sheets);
        CheckWorld(sheets);
        CheckReach(sheets);
        CheckPictures(sheets, folder / "../art/pictures.tsv");
    }
    CheckTextSizes(sheets);
    faults.insert(sheets.faults().begin(), sheets.faults().end());
    return sheets;
}

int Run(std::string_view command, const fs::path& folder, int argc, char** argv) {
    std::set<Fault> faults;
    bool packs = command == "pack" && argc == 5;
    Read(folder, Sheets::Japanese, faults);
    fs::path out = packs ? argv[3] : "";
    Entries japanese = packs ? Pack(out / "xls.dat", {}) : Entries();
    Sheets sheets = Read(folder, Sheets::English, faults);
    if (packs) {
        Entries english = Pack(out / "English.lproj/xls.dat", TextsOf(argv[4]));
        for (const auto& [name, text] : MakeTemplates(japanese, english))
            WriteIfChanged(out / name, text);
    }
    if (packs || command == "check") {
        for (const Fault& fault : faults) std::printf("%s\n", fault.text.c_str());
        return faults.empty() ? 0 : 1;
    }
    Data::InitAllData();
    if (command == "balance") return PrintBalance(sheets), 0;
    if (command == "show" && argc >= 4)
        return PrintRecords(sheets, argv[3], argc > 4 ? argv[4] : "");
    return 2;
}

}  // namespace

int main(int argc, char** argv) try {
    int code = argc > 2 ? Run(argv[1], argv[2], argc, argv) : 2;
    if (code == 2) std::fputs("usage: tables check|show|balance|pack SHEETS …\n", stderr);
    return code;
} catch (const std::exception& e) {
    std::fprintf(stderr, "tables: %s\n", e.what());
    return 1;
}
