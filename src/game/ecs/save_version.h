#pragma once

namespace game {

// Each change of what a saved realm holds has a name in this list, with its reason. New names go
// last and take the next number by themselves. Saved() compares them with the version of the save
// that is read; what is being written always has the last one:
//
//     void Saved(auto& io) {
//         io(oil);
//         if (io.version() >= kSaveWick) io(wick);
//     }
//
// tests/saves keeps small realms of former versions, which must load for ever.
enum SaveVersion {
    kSaveFirst = 164,
    kSaveAreasWithoutMarks,  // the map's rows of areas lost a byte that said nothing
    kSaveEmptyIsNotNone,     // an emptied chest and a finished way differ from none at all
    kSaveVersionEnd,
};

namespace AppData {
inline constexpr int LAST_SAVEDATA_VERSION = kSaveVersionEnd - 1;
}

}  // namespace game
