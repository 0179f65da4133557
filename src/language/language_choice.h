#pragma once

#include <string>

#include "base/list.h"

// For screens that offer a choice of languages, and for code with its own texts. The functions to
// change the language are in language.h.
namespace morvo {

class JarInflater;
struct JLocale;

namespace Language {

int Get(const JLocale& locale);  // the language for a machine with this locale
std::string GetFolder(int language);

void ReadTranslateTable(const JarInflater& archive);  // "text.txt" and "softkey.txt"
// `method` reads all texts of the game again. It is called by LoadTranslateTable and after each
// change of the language.
void RegistTranslateTable(void (*method)());

// The page on which the use of this language is counted: its code. For a pack that the player
// shares, also its author and its address.
List<std::string> GetPageView();

}  // namespace Language

}  // namespace morvo
