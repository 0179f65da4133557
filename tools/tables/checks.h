#pragma once
#include <filesystem>

namespace game {
class Sheets;

// These checks report errors in the tables that would later cause a crash or an endless loop in the
// game.
void CheckRecords(Sheets& sheets);
void CheckTowns(Sheets& sheets);
void CheckWorld(Sheets& sheets);
// Reports things that no player can ever get.
void CheckReach(Sheets& sheets);
// Reports texts that are too long for their boxes, in the language that was read.
void CheckTextSizes(Sheets& sheets);
// Reports pictures that the tables use but `list`, the list of content/art, does not contain.
void CheckPictures(Sheets& sheets, const std::filesystem::path& list);

}  // namespace game
