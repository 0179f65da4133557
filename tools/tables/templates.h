#pragma once
#include <string>
#include <utility>
#include <vector>

#include "io/stream.h"

namespace game {

using Entries = std::vector<std::pair<std::string, morvo::Bytes>>;  // of an archive

// What language packs need to know of the game: where each text stands, its English and its
// Japanese, and how the files are divided. `japanese` and `english` are the same tables; the
// English archive has the texts of the code besides.
Entries MakeTemplates(const Entries& japanese, const Entries& english);

}  // namespace game
