#pragma once

namespace game {

// Each change of the saved data has a name in this list, with its reason. Add new names at the end;
// they get the next number automatically. Saved() compares these names with the version of the save
// that is being read. While writing, the version is always the newest:
//
//     void Saved(auto& io) {
//         io(oil);
//         if (io.version() >= kSaveWick) io(wick);
//     }
//
// tests/saves contains small realms of old versions. They must always load.
enum SaveVersion {
    kSaveFirst = 164,
    kSaveAreasWithoutMarks,  // the rows of areas in the map lost a byte without a meaning
    kSaveEmptyIsNotNone,     // an empty chest or path differs from none
    kSaveArenaPrize,         // a victory in the arena that is shown again has the same prize
    kSaveVersionEnd,
};

namespace AppData {
inline constexpr int LAST_SAVEDATA_VERSION = kSaveVersionEnd - 1;
}

}  // namespace game
