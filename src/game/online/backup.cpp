/*
 * Packs two saves into one block of bytes for a backup. PackForBackup checks the state of the game
 * when it is called and hands out Pack, which reads only the stored files and can therefore run
 * later on another thread.
 */
#include "game/online/backup.h"

#include "base/config.h"
#include "game/common/app_data.h"
#include "game/common/form_ids.h"
#include "game/common/form_manager.h"
#include "game/common/records.h"
#include "game/common/system_save.h"
#include "io/record_store.h"
#include "io/storage.h"
#include "io/stream_util.h"

namespace game {
namespace {

// The files are always complete, so they can be read at any time.
Bytes Pack() {
    OutputStream records;
    for (int record : {AppData::RSSYS_SYSSAVE, AppData::RSSYS_SAVE1}) {
        auto file = Storage::Read(Storage::MEDIA_RECORDSTORE,
                                  RecordStore::GetFileName(AppData::RS_SYSTEM, record));
        // A missing file is written as a null entry, so the block holds two entries in a fixed
        // order.
        StreamUtil::WriteNullableBytes(
            records, file ? std::optional(RecordStore::Unpack(std::move(*file))) : std::nullopt);
    }
    return std::move(records).ToByteArray();
}

}  // namespace

std::function<Bytes()> PackForBackup() {
    bool isPlaying = AppData::Get().save_ && AppData::SaveDataExists() &&
                     AppData::IsTopForm(AppData::FORMID_GAME);
    return isPlaying && !Config::DEBUG ? Pack : std::function<Bytes()>();
}

}  // namespace game
