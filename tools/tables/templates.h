#pragma once
#include <string>
#include <utility>
#include <vector>

#include "io/stream.h"

namespace game {

using Entries = std::vector<std::pair<std::string, morvo::Bytes>>;  // of an archive

// The data of the game that language packs need: the place of each text, its English and Japanese
// versions, and the structure of the files. `japanese` and `english` contain the same tables; the
// English archive also contains the texts of the code.
Entries MakeTemplates(const Entries& japanese, const Entries& english);

}  // namespace game
