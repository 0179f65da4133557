#pragma once

#include <string>

#include "base/list.h"

// For screens in which the player chooses a language, and for code with texts of its own. The
// choice itself is in language.h.
namespace morvo {

class JarInflater;
struct JLocale;

namespace Language {

int Get(const JLocale& locale);  // the language of a machine from there
std::string GetFolder(int language);

void ReadTranslateTable(const JarInflater& archive);  // "text.txt" and "softkey.txt"
// `method` reads all texts of the game anew. LoadTranslateTable calls it, and so does each change
// of the language.
void RegistTranslateTable(void (*method)());

// The page under which the use of this language is counted: its code. For a pack that the player
// shares also who wrote it and where it lies.
List<std::string> GetPageView();

}  // namespace Language

}  // namespace morvo
