#include "base/normalization.h"

#include <algorithm>
#include <unordered_map>

#include "base/text.h"

namespace morvo {
namespace {

#include "base/normalization_table.inc"

struct Tables {
    std::unordered_map<char32_t, std::u32string> equal, similar;  // the parts of a character
    std::unordered_map<std::u32string, char32_t> joined;
    std::unordered_map<char32_t, int> classes;  // accents of different classes can change places

    Tables() {
        Read(kJoined, [&](char32_t character, const std::u32string& parts) {
            equal[character] = parts;
            joined[parts] = character;
        });
        Read(kSeparate,
             [&](char32_t character, const std::u32string& parts) { equal[character] = parts; });
        Read(kSimilar,
             [&](char32_t character, const std::u32string& parts) { similar[character] = parts; });
        Read(kClasses, [&](char32_t number, const std::u32string& accents) {
            for (char32_t accent : accents) classes[accent] = int(number) - 0x100;
        });
    }
    static void Read(const char* table, auto add) {
        std::u32string all = ToCodePoints(table);
        for (size_t at = 0, end; (end = all.find('\t', at)) != all.npos; at = end + 1)
            add(all[at], all.substr(at + 1, end - at - 1));
    }
    int ClassOf(char32_t c) const {
        auto found = classes.find(c);
        return found == classes.end() ? 0 : found->second;
    }
};

// Korean syllables have two or three parts and are calculated.
constexpr char32_t kSyllables = 0xAC00, kFirst = 0x1100, kSecond = 0x1161, kThird = 0x11A7;
constexpr char32_t kFirsts = 19, kSeconds = 21, kThirds = 28;

void Separate(const Tables& tables, char32_t c, bool similar, std::u32string& into) {
    if (char32_t i = c - kSyllables; i < kFirsts * kSeconds * kThirds) {
        into += kFirst + i / (kSeconds * kThirds);
        into += kSecond + i / kThirds % kSeconds;
        if (i % kThirds) into += kThird + i % kThirds;
        return;
    }
    for (const auto* table : {&tables.equal, &tables.similar}) {
        auto parts = table->find(c);
        if (parts == table->end() || (table == &tables.similar && !similar)) continue;
        for (char32_t part : parts->second) Separate(tables, part, similar, into);
        return;
    }
    into += c;
}

char32_t Join(const Tables& tables, char32_t a, char32_t b) {  // 0: they stay separate
    if (a - kFirst < kFirsts && b - kSecond < kSeconds)
        return kSyllables + ((a - kFirst) * kSeconds + b - kSecond) * kThirds;
    if (char32_t i = a - kSyllables; i < kFirsts * kSeconds * kThirds && i % kThirds == 0)
        if (b > kThird && b < kThird + kThirds) return a + b - kThird;
    auto found = tables.joined.find({a, b});
    return found == tables.joined.end() ? 0 : found->second;
}

}  // namespace

std::string Normalize(std::string_view text, NormalizationForm form) {
    static const Tables tables;
    bool similar = form == NormalizationForm::KC || form == NormalizationForm::KD;
    std::u32string all;
    for (char32_t c : ToCodePoints(text)) Separate(tables, c, similar, all);
    auto isAccent = [&](char32_t c) { return tables.ClassOf(c) > 0; };
    for (auto at = all.begin(); at != all.end();) {
        auto begin = std::find_if(at, all.end(), isAccent);
        at = std::find_if_not(begin, all.end(), isAccent);
        std::stable_sort(begin, at, [&](char32_t a, char32_t b) {
            return tables.ClassOf(a) < tables.ClassOf(b);
        });
    }
    if (form == NormalizationForm::D || form == NormalizationForm::KD) return FromCodePoints(all);

    std::u32string result;
    size_t letter = all.npos;  // the last character that is no accent
    int before = 0;            // the class of the last accent that was not joined with it
    for (char32_t c : all) {
        int own = tables.ClassOf(c);
        bool reaches = letter != all.npos && (letter + 1 == result.size() || before < own);
        if (char32_t joined = reaches ? Join(tables, result[letter], c) : 0) {
            result[letter] = joined;
            continue;
        }
        if (own == 0) letter = result.size();
        before = own;
        result += c;
    }
    return FromCodePoints(result);
}

}  // namespace morvo
