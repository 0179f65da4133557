#pragma once

#include <string>

#include "base/list.h"

// What those need who let the player choose a language, or keep texts of their own. language.h has
// the choice itself.
namespace morvo {

class JarInflater;
struct JLocale;

namespace Language {

int Get(const JLocale& locale);  // the language of a machine from there
std::string GetFolder(int language);

void ReadTranslateTable(const JarInflater& archive);  // "text.txt" and "softkey.txt"
// Who has more texts in the archive registers a way to read them all. LoadTranslateTable takes it,
// and so does each change of the language.
void RegistTranslateTable(void (*method)());

// The page under which the use of this language is counted: its code. For a pack that the player
// shares also who wrote it and where it lies.
List<std::string> GetPageView();

}  // namespace Language

}  // namespace morvo
