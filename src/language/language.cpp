/*
 * Looks up texts by their Japanese original and caches the results. A request goes through Find,
 * TranslateText or LT to Remember, which calls Translate or Fill if the result is not in the cache
 * yet. Translate tries several spellings of a text with LookUp, which asks the tables from the
 * archives, then the language pack, then the built-in English texts, and at last the labels. All
 * of this shares one State, without a lock. A change of language, table or switch must end with
 * Changed, because cached results depend on them.
 */
#include "language/language.h"
#include "language/language_choice.h"

#include <algorithm>
#include <optional>
#include <unordered_map>

#include "base/compat_plugin.h"
#include "base/config.h"
#include "base/string_util.h"
#include "base/text.h"
#include "language/builtin_texts.h"
#include "language/translations.h"

namespace morvo {

namespace {

constexpr int kKeptUpdates = 20;  // translations that are not used for so long are removed

// The cache owns its keys. `arg` holds the arguments of a text in one string and is empty for a
// plain translation.
struct Key {
    std::string text, arg;
};
// Lets the cache be searched without copying strings. The conversion from Key is implicit, so that
// KeyHash and KeyEqual serve both types and give equal keys equal hashes.
struct KeyView {
    std::string_view text, arg;
    KeyView(std::string_view text, std::string_view arg) : text(text), arg(arg) {}
    KeyView(const Key& key) : text(key.text), arg(key.arg) {}
};
struct KeyHash {
    using is_transparent = void;
    size_t operator()(const KeyView& key) const {
        std::hash<std::string_view> hash;
        return hash(key.text) * 31 + hash(key.arg);
    }
};
struct KeyEqual {
    using is_transparent = void;
    bool operator()(const KeyView& a, const KeyView& b) const {
        return a.text == b.text && a.arg == b.arg;
    }
};
struct Result {
    std::string text;
    // The value of State::updates when the result was last requested.
    int lastUse = 0;
};

struct State {
    int language = Language::JAPANESE;
    bool translate = Config::TRANSLATE;
    Translations texts, labels;                // from archives; used in every language
    Translations builtinTexts, builtinLabels;  // English
    std::unordered_map<Key, Result, KeyHash, KeyEqual> cache;
    int updates = 0;
    std::string playerText;  // everything that the player has typed
};

// Line breaks become <br>, the form in which Translate looks up texts of several lines.
Translations::Rows ToRows(const BuiltinText* texts, size_t count) {
    Translations::Rows rows;
    for (size_t i = 0; i < count; i++) {
        std::string japanese = texts[i].japanese, english = texts[i].english;
        ReplaceAll(japanese, "\n", "<br>");
        ReplaceAll(english, "\n", "<br>");
        rows.push_back({japanese, english});
    }
    return rows;
}

State& Get() {
    // The state is not deleted, so it can still be used while static objects are destroyed at
    // exit.
    static State& state = *[] {
        auto* state = new State;
        state->builtinTexts = Translations(ToRows(builtinTexts, builtinTextCount), true);
        state->builtinLabels = Translations(ToRows(builtinSoftLabels, builtinSoftLabelCount), true);
        return state;
    }();
    return state;
}

// The archive's labels have priority over the pack's, and these over the built-in ones, which are
// English and therefore skipped in Japanese.
const std::string* FindLabel(std::string_view label) {
    const State& state = Get();
    const std::string* found = state.labels.Find(label);
    if (!found) found = Language::FindLabelInPack(label);
    if (!found && state.language != Language::JAPANESE) found = state.builtinLabels.Find(label);
    return found;
}

// For "<po=3>X" the key is "X", and the tag is put in front of the translation again. Labels come
// last, so a text that is in both kinds of tables gets its translation as a text.
std::optional<std::string> LookUp(std::string_view text) {
    const State& state = Get();
    std::string_view place;  // <po=…> is not part of the key
    if (text.starts_with("<po="))
        if (size_t end = text.find('>'); end != text.npos)
            place = text.substr(0, end + 1), text.remove_prefix(end + 1);
    const std::string* found = state.texts.Find(text);
    if (!found) found = Language::FindInPack(text);
    if (!found && state.language != Language::JAPANESE) found = state.builtinTexts.Find(text);
    if (!found) found = FindLabel(text);
    if (!found) return {};
    return std::string(place) + *found;
}

// Closing tags at the end can be missing in the tables.
std::optional<std::string> LookUpWithoutTail(std::string_view text) {
    std::string_view rest = text;
    while (true) {
        // "A</b></co>" is tried whole, then as "A</b>", then as "A". The removed tags are appended
        // to the translation that was found.
        if (auto found = LookUp(rest)) return *found + std::string(text.substr(rest.size()));
        size_t tag = rest.rfind("</");
        // The last "</" must start a tag that ends with the text. "A</b>c" is therefore not
        // shortened.
        if (tag == rest.npos || !rest.ends_with('>') || rest.find('>', tag) != rest.size() - 1)
            return {};
        rest = rest.substr(0, tag);
    }
}

// Makes the spelling of colors uniform for the search: "<co=FF00AA>" becomes "<co=ff00aa>". Other
// tags and the text between them stay as they are.
std::string LowerColorTags(std::string text) {
    for (size_t at = 0; (at = text.find("<co=", at)) != text.npos; at++)
        for (size_t i = at + 4; i < text.size() && text[i] != '>'; i++)
            if (text[i] >= 'A' && text[i] <= 'F') text[i] = char(text[i] + 32);
    return text;
}

std::string Translate(std::string_view source, bool tabCheck) {
    std::string text(source);
    // This also changes texts that are returned without a translation, even while translation is
    // switched off.
    ReplaceAll(text, "\\", "¥");
    if (text.find('\b') != text.npos) {  // marks texts that must not be translated
        std::erase(text, '\b');
        return text;
    }
    if (!Get().translate) return text;
    text = LowerColorTags(text);
    std::string joined = text;
    // "\r\n" must be replaced first, or else a "\r" would remain before the <br>.
    ReplaceAll(joined, "\r\n", "<br>");
    ReplaceAll(joined, "\n", "<br>");
    if (text.find('\t') == text.npos) {
        if (auto found = LookUpWithoutTail(text)) return *found;
        return LookUpWithoutTail(joined).value_or(text);
    }
    // A text with tabs is first tried as a whole, with its tabs written as ¥t. The translation
    // gets real tabs again.
    for (std::string key : {text, joined}) {
        ReplaceAll(key, "\t", "¥t");
        if (auto found = LookUpWithoutTail(key)) {
            ReplaceAll(*found, "¥t", "\t");
            return *found;
        }
    }
    if (!tabCheck) return text;
    std::string result;
    for (std::string_view rest = text;;) {
        size_t tab = rest.find('\t');
        // Without a further tab, `tab` is npos and the piece is the whole rest. Spaces around a
        // piece are dropped, but empty pieces keep their tabs: "A\t\tB" still has three cells.
        std::string_view piece = Trim(rest.substr(0, tab));
        result += piece.empty() ? "" : LookUpWithoutTail(piece).value_or(std::string(piece));
        if (tab == rest.npos) return result;
        result += '\t';
        rest.remove_prefix(tab + 1);
    }
}

std::string Fill(std::string_view text, List<std::string> args) {
    // Without tabCheck, a tab inside an argument does not divide it into parts that are translated
    // separately.
    for (std::string& arg : args) arg = Language::TranslateText(arg, false);
    return StringUtil::Replace(Language::TranslateText(text), args);
}

void Changed() {
    // The cache is emptied before the callback, so that a new layout gets the new texts. Views
    // returned by Find end here.
    Get().cache.clear();
    if (Language::onChange) Language::onChange();
}

template <class Make>
const std::string& Remember(std::string_view text, std::string_view arg, Make make) {
    State& state = Get();
    auto found = state.cache.find(KeyView(text, arg));
    if (found == state.cache.end()) {
        // `make` can itself add entries through TranslateText, which may invalidate iterators. So
        // `found` is set again from emplace and not used in between.
        std::string result = make();
        found = state.cache.emplace(Key{std::string(text), std::string(arg)}, Result{result}).first;
    }
    found->second.lastUse = state.updates;
    // The reference stays valid while the cache grows, because an unordered_map does not move its
    // elements. It ends when Update or Changed removes the entry.
    return found->second.text;
}

}  // namespace

// --- The current language

void Language::Update() {
    // Inside Language, a plain Get would be the number of the language.
    State& state = morvo::Get();
    // The cache is searched at every 20th update only. At update 40 an entry last used at 20 is
    // removed, but one last used at 21 stays until 60.
    if (++state.updates % kKeptUpdates) return;
    std::erase_if(state.cache, [&](const auto& entry) {
        return state.updates - entry.second.lastUse >= kKeptUpdates;
    });
}

int Language::Get() { return morvo::Get().language; }
int Language::Get(const JLocale& locale) {
    return locale == JLocale::JAPAN || locale == JLocale::JAPANESE ? JAPANESE : ENGLISH;
}
void Language::Set(int language) {
    morvo::Get().language = language;
    Changed();
}
bool Language::Japanese() { return Get() == JAPANESE; }
bool Language::English() { return Get() == ENGLISH; }
std::string Language::GetFolder() { return GetFolder(Get()); }
std::string Language::GetFolder(int language) {
    // The order is that of the enum, so `language` must be JAPANESE or ENGLISH.
    return List<std::string>{"Japanese.lproj", "English.lproj"}[language];
}

bool Language::IsJapaneseStyleTextLayout() {
    // The code is that of the loaded pack, if there is one. With a pack the language number is
    // ENGLISH and would not tell Chinese from English.
    std::string code = GetLanguageCode().substr(0, 2);
    return code == "ja" || code == "zh" || code == "th" || code == "ar";
}
bool Language::IsJapaneseStyleCalendar() {
    std::string code = GetLanguageCode().substr(0, 2);
    return code == "ja" || code == "zh" || code == "ko";
}
bool Language::IsUSA() { return GetLanguageCode() == "en-US" && GetTranslateEnable(); }

bool Language::GetTranslateEnable() { return morvo::Get().translate; }
void Language::SetTranslateEnable(bool on) {
    morvo::Get().translate = on;
    Changed();
}

// --- Finding translations

std::string_view Language::Find(std::string_view text) {
    if (text.empty()) return text;
    return Remember(text, {}, [&] { return Translate(text, true); });
}

std::string Language::TranslateText(std::string_view text, bool tabCheck) {
    if (text.empty()) return {};
    // The cache key does not contain tabCheck. A text with tabs can have another result without
    // it, so this case goes past the cache. For texts without tabs both results are equal.
    if (!tabCheck && text.find('\t') != text.npos) return Translate(text, false);
    return std::string(Find(text));
}

std::string Language::LT(std::string_view text, std::string_view arg) {
    if (arg.empty()) return TranslateText(text);
    return Remember(text, arg,
                    [&] { return Fill(text, StringUtil::Split(arg, "\t", false, false, false)); });
}
std::string Language::LT(std::string_view text, const List<std::string>& args) {
    std::string key;
    // The arguments are joined with '\0' because they can contain tabs. {"a\tb"} and {"a", "b"}
    // thus have different keys.
    for (const std::string& arg : args) key += arg + '\0';
    return Remember(text, key, [&] { return Fill(text, args); });
}
std::string Language::LT(std::string_view text, int64_t arg) {
    return LT(text, std::string_view(fmt::format("{}", arg)));
}
std::string Language::LT(std::string_view text, const std::exception& error) {
    return LT(text, std::string_view(error.what()));
}

std::string Language::TranslateSoftLabel(std::string_view label) {
    // Labels are searched as they are, without the cache and without the treatment of tags and
    // tabs in Translate.
    const std::string* found = GetTranslateEnable() ? FindLabel(label) : nullptr;
    return found ? *found : std::string(label);
}

// --- Texts in the wrong language

bool Language::IsForeign(std::string_view text) {
    if (Japanese()) return false;
    auto isJapanese = [](char32_t c) {
        // Hiragana and katakana, Chinese characters, and half-width katakana.
        return (c >= 0x3040 && c < 0x3100) || (c >= 0x3400 && c < 0xA000) ||
               (c >= 0xFF66 && c < 0xFFA0);
    };
    while (!text.empty()) {
        std::string_view letter = text;
        if (!isJapanese(NextCodePoint(text))) continue;
        // `letter` began at this character and `text` now begins after it, so cutting off the rest
        // leaves the bytes of one character.
        letter.remove_suffix(text.size());
        // Letters are compared one by one: a letter that the player has typed anywhere is accepted
        // in all texts.
        if (morvo::Get().playerText.find(letter) == std::string::npos) return true;
    }
    return false;
}
void Language::AddPlayerText(std::string_view typed) { morvo::Get().playerText += typed; }

// --- Tables

Language::Rows Language::ReadRows(std::string_view file, bool escapes) {
    Rows rows;
    while (!file.empty()) {
        size_t end = std::min(file.find('\n'), file.size());
        std::string line(file.substr(0, end));
        // The last line may lack its "\n". Then `end` is the size of the rest, and the limit keeps
        // the removal inside the view.
        file.remove_prefix(std::min(end + 1, file.size()));
        // Empty lines and lines without a tab have no translation. Each row therefore has at least
        // two cells.
        if (line.find('\t') == line.npos) continue;
        // The line has already been cut out, so the new line breaks stay inside its cells.
        if (escapes) ReplaceAll(line, "\\n", "\n");
        auto& row = rows.emplace_back();
        for (size_t at = 0;;) {
            size_t tab = line.find('\t', at);
            // For the last cell `tab` is npos, and substr stops at the end of the line.
            row.push_back(line.substr(at, tab - at));
            if (tab == line.npos) break;
            at = tab + 1;
        }
    }
    return rows;
}

// The table depends on the language at this moment. Set the language first and load the table
// afterwards.
Translations Language::MakeTextTable(const Rows& rows) { return Translations(rows, !Japanese()); }
void Language::SetTextTable(const Rows& rows) {
    morvo::Get().texts = MakeTextTable(rows);
    Changed();
}
void Language::SetSoftLabelTable(const Rows& rows) {
    morvo::Get().labels = Translations(rows, true);
    Changed();
}
void Language::ClearTextTable() { SetTextTable({}); }
void Language::ClearSoftLabelTable() { SetSoftLabelTable({}); }

}  // namespace morvo
