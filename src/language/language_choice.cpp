/*
 * Chooses the language of the program and loads language packs. Init installs the hooks, lists the
 * packs of "language.dat", and takes the player's kept choice or the pack for the machine's
 * locale. SetLanguagePack reads a pack with ReadPack and activates it with Use, which restores the
 * former one if the texts cannot be read. The list, the current file and its pack are in one
 * Choice, which the lookups of the language code consult. The language must be set before the
 * tables are read, because they are built for the current language.
 */
#include <algorithm>
#include <functional>
#include <ranges>

#include "base/compat_plugin.h"
#include "base/config.h"
#include "base/errors.h"
#include "base/hooks.h"
#include "base/log.h"
#include "base/string_util.h"
#include "base/text.h"
#include "base/url.h"
#include "host/host.h"
#include "host/preferences.h"
#include "io/asset_reader.h"
#include "io/jar_inflater.h"
#include "io/storage.h"
#include "language/language.h"
#include "language/language_choice.h"
#include "language/language_config.h"
#include "language/language_pack.h"
#include "language/translations.h"

namespace morvo {

namespace {

// The asterisk separates these names from files: IsCustom and SetLanguagePack test for it.
constexpr const char *kBuiltinJapanese = "*Japanese", *kBuiltinEnglish = "*English";
constexpr const char *kKeptChoice = "_language_pack", *kKeptLocale = "_language_pack_locale",
                     *kKeptPlace = "_language_pack_location", *kShares = "_language_pack_send";
// A saved pack of the player is read from this copy at the next start, not from the place it came
// from.
constexpr const char* kCustomFile = "_custom_lang_pack.csv";

// `pack` is null while a built-in language is used. `file` is the name with which SetLanguagePack
// last succeeded.
struct Choice {
    LanguageConfig config;
    std::vector<Language::PackFile> packs;
    std::string file;
    std::unique_ptr<LanguagePack> pack;
};
Choice& Current() {
    static Choice& choice = *new Choice;
    return choice;
}

// Each thread starts with true, so a change in one thread does not affect files read by others.
thread_local bool useResourceLanguage = true;
void (*readAllTexts)() = nullptr;  // set by the game

// Reads the available languages, preferred ones first.
void ReadLanguages() {
    Choice& choice = Current();
    // These come first, so that there is a choice even if the archive is missing or reading it
    // fails.
    choice.packs = {{"日本語", kBuiltinJapanese, "ja-JP"}, {"English", kBuiltinEnglish, "en-US"}};
    auto data = AssetReader::GetData("language.dat");
    choice.config.enable = data.has_value();
    if (!data) return;
    JarInflater archive(std::move(*data));
    if (auto config = archive.GetData("config.inf")) choice.config.Load(AsText(*config));
    size_t builtin = choice.packs.size();
    for (const std::string& name : archive.GetFiles()) {
        if (!name.ends_with(".csv") || name.find('/') != name.npos) continue;
        auto info = Language::GetLanguagePackInfo(AsText(*archive.GetData(name)));
        Language::PackFile pack{info.Title.value_or(name), name, info.Code.value_or("")};
        // The search starts behind the built-in languages, so a file of the archive is not joined
        // to one of them. The start is kept as an index because push_back can invalidate
        // iterators.
        auto known = std::find_if(choice.packs.begin() + long(builtin), choice.packs.end(),
                                  [&](const auto& other) {
                                      return other.title == pack.title && other.code == pack.code;
                                  });
        // Files with the same title and code form one pack. "a.csv" and "a(cpy).csv" become
        // "a.csv,a(cpy).csv" in whichever order the archive has them, because the main file must
        // stand before the comma.
        if (known == choice.packs.end())
            choice.packs.push_back(pack);
        else if (name.find("(cpy)") != name.npos)  // a second file that completes the first one
            known->file += "," + name;
        else
            known->file = name + "," + known->file;
    }
    auto settings = [&](const auto& pack) { return choice.config.GetLanguageSettings(pack.code); };
    std::erase_if(choice.packs,
                  [&](const auto& pack) { return settings(pack).flag & LanguageConfig::Disable; });
    // Packs with the same code have the same priority, and a stable sort keeps their order.
    // FindFor searches backwards and so finds a pack of the archive before the built-in one.
    std::ranges::stable_sort(choice.packs, [&](const auto& a, const auto& b) {
        return settings(a).priority > settings(b).priority;
    });
}

// The pack for the language and country of the machine, or else for its language. If there are
// several, the last one
std::string FindFor(std::string_view locale) {
    if (locale == "zh-SG") locale = "zh-CN";  // both use the same characters
    if (locale == "zh-HK" || locale == "zh-MO") locale = "zh-TW";
    // "pt-BR" gives "pt". A code without a hyphen is used whole.
    auto language = [](std::string_view code) { return code.substr(0, code.find('-')); };
    for (const auto& pack : std::views::reverse(Current().packs))
        if (pack.code == locale) return pack.file;
    for (const auto& pack : std::views::reverse(Current().packs))
        if (language(pack.code) == language(locale)) return pack.file;
    return kBuiltinEnglish;
}

// Whether the player has added this file. Such a file is not in the archive.
bool IsCustom(std::string_view file) {
    // "a.csv" and "a.csv,b.csv" belong to the archive. "dir/a.csv" and "a.txt" are the player's
    // own, because ReadLanguages accepts neither a slash nor another ending.
    return !file.empty() && !file.starts_with('*') &&
           (!file.ends_with(".csv") || file.find('/') != file.npos);
}

// Whether the language that the player has chosen is still available
bool IsOffered(const std::string& file) {
    const Choice& choice = Current();
    auto can = [&](const auto& pack, LanguageConfig::Flag flag) {
        return choice.config.GetLanguageSettings(pack.code).flag & flag;
    };
    // The player's own file is in no list and counts as listed. Even so, at least one pack must
    // still permit switching.
    bool switchable = false, listed = IsCustom(file);
    for (const auto& pack : choice.packs) {
        switchable |= can(pack, LanguageConfig::Switch) != 0;
        listed |= pack.file == file;
    }
    return !file.empty() && switchable && listed;
}

std::string ReadText(const char* name) {
    auto data = AssetReader::GetData(name);
    // A missing template makes the whole pack fail before anything has been changed.
    if (!data) throw MorvoException(fmt::format("{} is missing", name));
    return StringUtil::GetString(AsText(*data));
}

}  // namespace

void Language::Init() {
    Hooks::translate = [](std::string_view text) { return TranslateText(text, false); };
    Hooks::japanese = Japanese;
    // The folders are determined at each call, so they follow a change of the pack. The folder of
    // the language comes after those of the pack.
    AssetReader::languageHooks.folders = [] {
        auto folders =
            GetUseResourceLanguage() ? GetLanguagePackFolders() : std::vector<std::string>();
        folders.push_back(GetFolder());
        return folders;
    };
    AssetReader::languageHooks.convert = ConvertLanguagePack;
    try {
        ReadLanguages();
    } catch (const std::exception& error) {
        Log::Error("language.dat", error);
        Host::Get().Dialog(Host::DIALOG_ERROR, "error", error.what());
    }
    // The player's choice is valid until the language of the machine changes.
    std::string locale = Host::Get().Locale(), usual = FindFor(locale), file = usual;
    Preferences* kept = Host::Get().GetPreferences();
    if (kept) {
        std::string chosen = kept->GetString(kKeptChoice);
        if (kept->GetString(kKeptLocale) == locale && IsOffered(chosen))
            file = chosen;
        else
            kept->DeleteKey(kKeptChoice);
        // Stored in both cases, so that a later choice is compared with the present locale.
        kept->SetString(kKeptLocale, locale);
    }
    // Nothing is saved here: a language selected by locale does not become the player's choice.
    if (SetLanguagePack(file)) return;
    if (kept) try {  // otherwise the player would be told at every start
            kept->DeleteKey(kKeptChoice);
            kept->Save();
        } catch (const std::exception& error) {
            Log::Error("preferences", error);
        }
    // The usual pack is tried only if it is not the one that has just failed. English is the last
    // resort because it needs no pack file.
    if (file == usual || !SetLanguagePack(usual)) SetLanguagePack(kBuiltinEnglish);
}

namespace {

std::unique_ptr<LanguagePack> MakePack(const Bytes& data, const std::optional<Bytes>& more) {
    return std::make_unique<LanguagePack>(AsText(data), ReadText("language_pack_template_en.txt"),
                                          ReadText("language_pack_template_ja.txt"),
                                          ReadText("language_pack_format.txt"),
                                          more ? AsText(*more) : std::string_view());
}

// Reads the pack from `data`, or else from the file. Null: there is no such file
std::unique_ptr<LanguagePack> ReadPack(const std::string& file, std::optional<Bytes>& data) {
    // `data` is also a result: the caller can store the bytes that were read here. `more` is the
    // second file of a pack in the archive.
    std::optional<Bytes> more;
    if (!data && IsCustom(file)) {
        data = Storage::Read(Storage::MEDIA_DATAFOLDER, kCustomFile);
    } else if (!data) {
        JarInflater archive(AssetReader::GetData("language.dat").value_or(Bytes()));
        // For "a.csv,b.csv" the comma is at 5, which gives "a.csv" and "b.csv". Without a comma
        // the whole name is one file and `more` stays empty.
        size_t comma = std::min(file.find(','), file.size());
        data = archive.GetData(file.substr(0, comma));
        if (comma < file.size()) more = archive.GetData(file.substr(comma + 1));
    }
    if (!data) return nullptr;
    auto pack = MakePack(*data, more);
    // The name from our list replaces the title in the file, but a pack of the player keeps its
    // own title.
    if (auto title = Language::GetTitle(pack->code); title && !IsCustom(file)) pack->title = *title;
    return pack;
}

void ReadAllTexts() {
    // A method set by the game replaces the reading of "xls.dat" and must fill the tables itself.
    if (readAllTexts) return readAllTexts();
    auto data = AssetReader::GetData("xls.dat");
    // Without the file an empty archive is read, which empties both tables.
    Language::ReadTranslateTable(JarInflater(data ? std::move(*data) : PackArchive({})));
}

void Speak(int language) {
    Language::Set(language);
    Config::Init();  // addresses of web pages contain the language
}

// Changes to another pack. Throws if a text cannot be read with it, because it may change the
// number of a table's cells, or if `keep` fails. Then nothing has changed.
void Use(std::unique_ptr<LanguagePack> pack, const std::function<void()>& keep = {}) {
    int before = Language::Get();
    // From here the parameter holds the former pack. It is deleted on success and swapped back on
    // failure.
    std::swap(pack, Current().pack);
    // Packs are used on top of English, so texts that a pack lacks can still be found in the
    // built-in English table. The pack must already be in place, because files are converted with
    // it while they are read.
    Speak(Language::ENGLISH);
    try {
        ReadAllTexts();
        // Called last, so a pack is stored only after all texts could be read with it.
        if (keep) keep();
    } catch (...) {
        std::swap(pack, Current().pack);
        Speak(before);
        // The tables may already have texts of the new pack and are read again with the old one.
        // LoadTranslateTable logs ordinary exceptions, so the first error reaches the caller.
        Language::LoadTranslateTable();
        throw;
    }
}

// Asks whether the player wants to share his own pack
void AskToShare(Preferences& kept) {
    // Without a server there is no question, and an earlier answer stays as it is.
    if (Config::ANALYTICS_SERVER.empty()) return;
    int answer = Host::Get().Dialog(
        Host::DIALOG_YESNO, "Message",
        "Data downloaded.\nUpload language pack and creator's name to Brelvin for sharing?\n"
        "No personal data will be sent.");
    kept.SetInt(kShares, answer == Host::YES);
}

}  // namespace

void Language::LoadLanguagePack(const std::optional<Bytes>& data,
                                const std::optional<Bytes>& partialData) {
    // Errors of the pack go to the caller, unlike in SetLanguagePack. Without data the pack is
    // dropped and the language number stays.
    if (data) return Use(MakePack(*data, partialData));
    Current().pack = nullptr;
    Speak(Get());
    LoadTranslateTable();
}

bool Language::SetLanguagePack(const std::string& file, std::optional<Bytes> data, bool save) {
    bool custom = IsCustom(file);
    // An empty name without data drops the pack but keeps the language. With data, an empty name
    // is read as a pack.
    if (file.starts_with('*') || (file.empty() && !data)) {
        Current().pack = nullptr;
        Speak(file.empty() ? Get() : file == kBuiltinJapanese ? JAPANESE : ENGLISH);
        LoadTranslateTable();
    } else {
        try {
            auto pack = ReadPack(file, data);
            // A missing file is no error with a message. Init then tries another language.
            if (!pack) return false;
            Use(std::move(pack), [&] {
                // ReadPack has filled `data`, if the caller gave none. If writing fails, Use
                // restores the former pack.
                if (save && custom) Storage::Write(Storage::MEDIA_DATAFOLDER, kCustomFile, *data);
            });
        } catch (const std::exception& error) {
            Log::Error("language pack " + file, error);
            // Only the player's own files cause a message. Errors in packs of the archive are just
            // logged.
            if (custom) Host::Get().Dialog(Host::DIALOG_INFO, "Error", error.what());
            return false;
        }
    }
    // Set only after success, so it still names the former pack after a failure.
    Current().file = file;
    if (!save) return true;
    if (Preferences* kept = Host::Get().GetPreferences()) {
        // The question comes only for a new place, so this must be compared before the place is
        // overwritten below.
        if (custom && kept->GetString(kKeptPlace) != file) AskToShare(*kept);
        if (custom) kept->SetString(kKeptPlace, file);
        kept->SetString(kKeptChoice, file);
        kept->SaveIfPossible();
    }
    return true;
}

const std::vector<Language::PackFile>& Language::GetSystemLanguagePackFiles() {
    return Current().packs;
}
std::string Language::GetLanguagePackFile() { return Current().file; }
std::optional<std::string> Language::GetCustomLanguagePackLocation() {
    Preferences* kept = Host::Get().GetPreferences();
    if (!kept || !kept->HasKey(kKeptPlace)) return {};
    return kept->GetString(kKeptPlace);
}

std::optional<std::string> Language::GetTitle(std::string_view code) {
    // The first matching start of a code counts, so "zh-cn" and "zh-sg" must stand before "zh".
    // "zh-TW" matches neither of them and gets the third Chinese entry. English is compared whole:
    // "en-GB" has no title here.
    constexpr struct {
        const char *code, *title;
    } titles[] = {{"ja", "日本語"},
                  {"zh-cn", "中文(简体)"},
                  {"zh-sg", "中文(简体)"},
                  {"zh", "中文(繁體)"},
                  {"ko", "한국어"}};
    std::string lower = Lower(code);
    if (lower == "en" || lower == "en-us") return "English";
    for (const auto& known : titles)
        if (lower.starts_with(known.code)) return known.title;
    return {};
}

std::string Language::GetLanguageCode() {
    // While a pack is loaded the language number is ENGLISH, so the real language is known only
    // from the pack.
    if (Current().pack) return Current().pack->code;
    return Japanese() ? "ja-JP" : "en-US";
}
const LanguagePack* Language::GetLoadedPack() { return Current().pack.get(); }

List<std::string> Language::GetPageView() {
    const Choice& choice = Current();
    // A built-in language gives its name with the asterisk, and a pack gives its code. Author and
    // place are added only for the player's own pack, and only if he has agreed to share it.
    if (!choice.pack) return {choice.file};
    Preferences* kept = Host::Get().GetPreferences();
    if (!IsCustom(choice.file) || !kept || !kept->GetInt(kShares)) return {choice.pack->code};
    return {choice.pack->code, choice.pack->author, URLEncoder::Encode(choice.file)};
}

int Language::GetFontScale() { return Current().pack ? Current().pack->scale : 100; }
const std::string* Language::FindInPack(std::string_view text) {
    // Null without a pack, so that LookUp goes on to the built-in texts.
    return Current().pack ? Current().pack->programTexts.Find(text) : nullptr;
}
const std::string* Language::FindLabelInPack(std::string_view label) {
    return Current().pack ? Current().pack->programLabels.Find(label) : nullptr;
}

Bytes Language::ConvertLanguagePack(std::string_view file, Bytes data) {
    // Without a pack the data passes through unchanged.
    return Current().pack ? Current().pack->Convert(file, std::move(data)) : data;
}
std::vector<std::string> Language::GetLanguagePackFolders() {
    return Current().pack ? Current().pack->folders : std::vector<std::string>();
}
bool Language::GetUseResourceLanguage() { return useResourceLanguage; }
void Language::SetUseResourceLanguage(bool on) { useResourceLanguage = on; }

LanguageConfig::Settings Language::GetSettings() {
    // The settings belong to the language code, so packs with the same code share them.
    return Current().config.GetLanguageSettings(GetLanguageCode());
}
bool Language::IsLanguageSwitch() { return GetSettings().Check(LanguageConfig::Switch); }
bool Language::IsLanguageCreate() { return GetSettings().Check(LanguageConfig::Create); }

void Language::ReadTranslateTable(const JarInflater& archive) {
    auto read = [&](const char* file, bool breaks) {
        // A missing file gives no rows. Its table is then emptied and does not keep the texts of
        // another language.
        if (!archive.Exist(file)) return Rows();
        return ReadRows(AsText(archive.GetData(file).value()), breaks);
    };
    SetSoftLabelTable(read("softkey.txt", false));
    // Only "text.txt" has line breaks written as "\\n". Labels are taken as they are.
    SetTextTable(read("text.txt", true));
}

// If the archive is missing or damaged, only the texts of the program itself are available.
void Language::LoadTranslateTable() {
    // Emptied first, so that a failed reading does not leave texts of the former language.
    SetTextTable({});
    SetSoftLabelTable({});
    try {
        ReadAllTexts();
    } catch (const std::exception& error) {
        Log::Error("xls.dat", error);
    }
}
// Register the method before the tables are loaded. It is used from the next reading on, and null
// restores the reading of "xls.dat".
void Language::RegistTranslateTable(void (*method)()) { readAllTexts = method; }

}  // namespace morvo
