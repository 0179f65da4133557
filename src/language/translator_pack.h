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

// Texts and their translations, as the service collects them: a part for each of the two, with a
// number and a text on each line
using Library = std::vector<std::pair<std::string, std::string>>;
Library ReadLibrary(std::span<const Bytes> parts);

// All texts of the game as a language pack for a translator to fill in. While developing, those of
// the pack in use take their places. With `separate`, texts that another program of the language
// archive has translated already stand in a copy of their own.
struct TranslatorPack {
    std::string file, orgData, copyData;
};
TranslatorPack MakeLangPackTemplate(bool japanese, int version, bool separate = false,
                                    Library library = {});

// The texts of a pack as they stand there, by their numbers: one for each cell
std::map<int, std::vector<std::string>> ReadLangPackRecords(std::string_view pack);

// Makes a pack shorter: a text that differs from an earlier one only in the number at its end takes
// the translation of that one, and what another program has translated is taken from there.
struct OptimizedPack {
    std::string fileFooter;  // "fr", of the other program's file
    std::string originalText, copyText;
};
OptimizedPack OptimizeLanguagePack(std::string_view data, std::string_view templateSource,
                                   bool separate = true);

}  // namespace Language

}  // namespace morvo
