#pragma once
#include <filesystem>

namespace game {
class Sheets;

// These complain of everything in the tables that the game could not live with: a crash or an
// endless loop much later.
void CheckRecords(Sheets& sheets);
void CheckTowns(Sheets& sheets);
void CheckWorld(Sheets& sheets);
// Of every thing that nobody can ever have.
void CheckReach(Sheets& sheets);
// Of every text of the language that was read which its box cannot hold.
void CheckTextSizes(Sheets& sheets);
// Of every picture that `list`, the one of content/art, lacks.
void CheckPictures(Sheets& sheets, const std::filesystem::path& list);

}  // namespace game
