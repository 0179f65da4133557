/*
 * Manages the files from which a game can continue, and the numbered copies of files that were set
 * aside. The order of SaveFile, from new to old, drives the code: FindSaveBefore walks towards
 * older files, and SetAsideNewerThan moves the newer ones away. KeepSoundSave compares the count
 * of faults with the one it saw last, and uses game time to decide how long the copy from before a
 * fault stays.
 */
#include "game/common/save_files.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <optional>

#include "base/errors.h"
#include "base/log.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/faults.h"
#include "game/common/records.h"
#include "game/common/save_keys.h"
#include "io/record_store.h"
#include "io/storage.h"

namespace game::AppData {
namespace {

constexpr const char* kAside = "aside-";
constexpr int kMostAside = 9;

// The count of faults at the last call of KeepSoundSave or ForgetFaults.
int faults = 0;
std::optional<int64_t> lastFault;  // game time in seconds

std::string NameOf(SaveFile file) {
    // Indexed by SaveFile, so the order must match the enum, and End is not allowed.
    constexpr const char* kPrefixes[] = {"", "previous.", "before-fault."};
    return kPrefixes[int(file)] + RecordStore::GetFileName(RS_SYSTEM, RSSYS_SAVE1);
}

bool Exists(SaveFile file) { return Storage::Exists(Storage::MEDIA_RECORDSTORE, NameOf(file)); }

// The number in "aside-12.0001"; 0 for all other files.
int NumberOf(const std::string& name) {
    return name.starts_with(kAside) ? std::atoi(name.c_str() + std::strlen(kAside)) : 0;
}

void SetAside(SaveFile file) {
    std::vector<std::string> names = Storage::GetFiles(Storage::MEDIA_RECORDSTORE);
    // The new copy gets the highest number plus one. If 12 is the highest, the new one is 13 and
    // all up to 13 − 9 = 4 are deleted, so 5 to 13 remain. Ordinary files have the number 0, and
    // the test number > 0 keeps them from being deleted.
    int last = 0;
    for (const std::string& name : names) last = std::max(last, NumberOf(name));
    std::string name = NameOf(file);
    RecordStore::Rename(name, fmt::format("{}{}.{}", kAside, last + 1, name));
    for (const std::string& old : names)
        if (int number = NumberOf(old); number > 0 && number <= last + 1 - kMostAside)
            Storage::Delete(Storage::MEDIA_RECORDSTORE, old);
}

}  // namespace

bool SaveExists() {
    return Exists(SaveFile::Current) || Exists(SaveFile::Previous) || Exists(SaveFile::BeforeFault);
}

morvo::Bytes ReadSave(SaveFile file) {
    if (file == SaveFile::Current) return RecordStore::ReadRecord(RS_SYSTEM, RSSYS_SAVE1);
    if (file == SaveFile::Previous) return RecordStore::ReadPreviousRecord(RS_SYSTEM, RSSYS_SAVE1);
    // This copy is read as a plain file, so it has to be unpacked here, as KeepSoundSave packed
    // it.
    auto bytes = Storage::Read(Storage::MEDIA_RECORDSTORE, NameOf(file));
    return bytes ? RecordStore::Unpack(std::move(*bytes)) : morvo::Bytes();
}

SaveFile FindSaveBefore(SaveFile file) {
    // The try is inside the loop, so a damaged file is logged and the next older one gets its
    // turn.
    for (int i = int(file) + 1; i < int(SaveFile::End); i++) try {
            if (!ReadSave(SaveFile(i)).empty()) return SaveFile(i);
        } catch (const MorvoException& error) {
            Log::Info("save", error);
        }
    return SaveFile::End;
}

void SetAsideNewerThan(SaveFile file) {
    // For End this covers all three files, for Current none. A failure with one file does not stop
    // the others.
    for (int i = 0; i < int(file); i++) try {
            if (Exists(SaveFile(i))) SetAside(SaveFile(i));
        } catch (const MorvoException& error) {  // saving will fail, too, and then tells the player
            Log::Info("save", error);
        }
}

void KeepSoundSave() try {
    // Each month counts as one day of seconds here: year 2, month 3 gives 27 days plus the saved
    // time.
    int64_t now = int64_t(GetYear() * 12 + GetMonth()) * kDaySeconds + Saved(SAVEI_TIME);
    std::string name = NameOf(SaveFile::BeforeFault);
    bool isKept = Exists(SaveFile::BeforeFault);
    // The exchange stores the new count and returns the old one, so the branch runs only if faults
    // were added since the last call.
    if (std::exchange(faults, Faults::Count()) != Faults::Count()) {
        lastFault = now;
        // An existing copy is older than the first fault, while the current save may already
        // contain damage. So only the waiting time starts again.
        if (isKept) return;
        // The current file has not been overwritten yet, so it still holds the save from before
        // the fault.
        if (morvo::Bytes sound = ReadSave(SaveFile::Current); !sound.empty())
            Storage::Write(Storage::MEDIA_RECORDSTORE, name, RecordStore::Pack(sound));
    } else if (isKept) {
        if (!lastFault) lastFault = now;  // it was caught before the program started
        if (now - *lastFault >= kDaySeconds) Storage::Delete(Storage::MEDIA_RECORDSTORE, name);
    }
} catch (const MorvoException& error) {  // the save itself is more important
    Log::Info("save before a fault", error);
}

void ForgetFaults() {
    // Taking over the count makes the next KeepSoundSave see no new fault. If a copy exists, its
    // day starts at that call.
    faults = Faults::Count();
    lastFault = {};
}

}  // namespace game::AppData
