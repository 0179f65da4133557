/*
 * Reacts to a failed write by freeing the pictures of a loaded set, trying the write again and
 * loading the set back. It goes through kSteps until a retry succeeds, and the return value tells
 * whether the record was written.
 */
#include "game/common/record_store_resume.h"

#include <fmt/format.h>

#include "base/log.h"
#include "base/system.h"
#include "game/common/records.h"
#include "game/common/resource_sets.h"
#include "graphics/resource_manager.h"

namespace game {
namespace {

constexpr AppData::ResourceSet kSteps[] = {AppData::RSRES_COM};

// Only pictures and sprites were freed; the lists of the set are still there.
void LoadAgain(AppData::ResourceSet id, ResourceManager& set) try {
    // The same object is filled again, so pointers to the set stay valid. An error while loading
    // is only logged and does not change the result of the write.
    set.LoadStart(RecordStore::ReadRecord(AppData::RS_RESOURCE, id));
    while (!set.Step(1000)) {
    }
} catch (const std::exception& error) {
    Log::Info("resources", error);
}

}  // namespace

bool RecordStoreResume::OnWriteRecordError(const std::function<void()>& retry,
                                           const std::exception& error) {
    Log::Info("record", error);
    bool isWritten = false;
    for (int step = 0; step < int(std::size(kSteps)) && !isWritten; step++) {
        ResourceManager* set = AppData::GetResourceManager(kSteps[step]);
        if (!set) continue;  // it is not loaded
        Log::Println(fmt::format("書き込み失敗:step-{}", step));
        // The memory has to be released before the retry.
        set->Dispose(true);
        JSystem::Gc();
        try {
            retry();
            isWritten = true;
        } catch (const std::exception& again) {
            Log::Info("record", again);
        }
        // Runs after a failed retry, too, because the game still needs the pictures.
        LoadAgain(kSteps[step], *set);
    }
    return isWritten;
}

}  // namespace game
