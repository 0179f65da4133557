#pragma once
#include <filesystem>

namespace game {
class Sheets;

// Complains of everything in the tables that the game could not live with.
void Check(Sheets& sheets);
// And of every thing that nobody can ever have.
void CheckReach(Sheets& sheets);
// And of every text of the language that was read which its box cannot hold.
void CheckTextSizes(Sheets& sheets);
// And of every picture that `list`, the one of content/art, lacks.
void CheckPictures(Sheets& sheets, const std::filesystem::path& list);

}  // namespace game
