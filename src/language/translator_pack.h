#pragma once

#include <map>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "io/stream.h"

namespace morvo {

// "Sword+2" is the name "Sword" and the number "+2".
struct NameElement {
    NameElement(int id, const std::string& source);
    std::string ToString() const { return Text + Footer; }

    int Id;
    std::string Text, Footer;
};

namespace Language {

// Texts and translations that the service has collected. There is a part for the texts and one for
// the translations; each line has a number and a text
using Library = std::vector<std::pair<std::string, std::string>>;
Library ReadLibrary(std::span<const Bytes> parts);

// All texts of the game as a language pack that a translator can fill in. During development it
// contains the texts of the current pack. With `separate`, texts that were already translated for
// another program of the language archive are in a separate copy.
struct TranslatorPack {
    std::string file, orgData, copyData;
};
TranslatorPack MakeLangPackTemplate(bool japanese, int version, bool separate = false,
                                    Library library = {});

// The texts of a pack by number, without changes: one for each cell
std::map<int, std::vector<std::string>> ReadLangPackRecords(std::string_view pack);

// Makes a pack shorter. If a text differs from an earlier one only in the number at the end, it
// uses the translation of that one. Texts that another program has translated are taken from there.
struct OptimizedPack {
    std::string fileFooter;  // "fr", of the file of the other program
    std::string originalText, copyText;
};
OptimizedPack OptimizeLanguagePack(std::string_view data, std::string_view templateSource,
                                   bool separate = true);

}  // namespace Language

}  // namespace morvo
