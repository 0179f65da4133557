/*
 * Packs the realm and writes it to the record store, either immediately or with a job while the
 * game continues. A save that is requested at a bad moment is only noted in `reserved`, and
 * RunReserved tries it again at the end of a frame. Failures end in a dialog, with the text from
 * FailureText.
 */
#include "game/program/save_recorder.h"

#include <new>

#include "base/errors.h"
#include "base/log.h"
#include "base/string_util.h"
#include "game/common/app_data.h"
#include "game/common/faults.h"
#include "game/common/form_manager.h"
#include "game/common/records.h"
#include "game/common/system_save.h"
#include "game/online/morvo_service.h"
#include "game/program/game_save.h"
#include "game/screens/debt.h"
#include "game/screens/open.h"
#include "game/screens/sub_form.h"
#include "game/view/library_misc.h"
#include "io/record_store.h"
#include "language/language.h"

namespace game::SaveRecorder {
namespace {

// This is a counter and not a flag, because steps can be nested. The world counts as at rest only
// when the outermost WorldStep is gone.
int worldSteps = 0;
bool reserved = false;

void TellFailure(const std::exception& error) {
    FormManager::GetInstance().Push(MakeDialog(FailureText(error)));
}

// If memory runs out, unused images are dropped and the world is packed once more. A second
// failure goes on to the caller.
morvo::Bytes Pack() try { return AppData::PackGame(); } catch (const std::bad_alloc&) {
    Log::Println("------ oom save ------");
    Lib::AllUnuseImage();
    return AppData::PackGame();
}

void AfterSave() {
    AppData::GameSaved();
    if (Config::INTERNET) MorvoService::ExecuteAsyncConnects();  // requests that are waiting
}

}  // namespace

std::string FailureText(const std::exception& error) {
    if (dynamic_cast<const MorvoException*>(&error))
        Log::Info("save", error);
    else
        Faults::Report("save", error);
    auto* refused = dynamic_cast<const NotPermitException*>(&error);
    std::string text = refused ? refused->DisplayMessage()
                               : Language::LT(
                                     "セーブに失敗しました。<br>空き容量を確認してください。<br>"
                                     "前回のセーブは残っています。");
    return StringUtil::Replace(text, "<br>", "\n");  // dialogs of the host have no tags
}

WorldStep::WorldStep() { worldSteps++; }
WorldStep::~WorldStep() { worldSteps--; }

bool SaveGame() {
    // This is assigned on each call, so a save that goes ahead also settles an older request.
    reserved = worldSteps > 0 || Debt::DelaysSave();
    if (reserved) return false;
    AppData::KeepSoundSave();
    RecordStore::WriteRecord(AppData::RS_SYSTEM, AppData::RSSYS_SAVE1, Pack());
    AfterSave();
    AppData::SaveSystem();
    return true;
}

bool SaveGameOrTell() try { return SaveGame(); } catch (const std::exception& error) {
    TellFailure(error);
    return false;
}

void AutoSaveGame() try {
    AppData::KeepSoundSave();
    RecordStore::WriteRecordLater(AppData::RS_SYSTEM, AppData::RSSYS_SAVE1, Pack(), TellFailure);
    AfterSave();
    AppData::SaveSystemLater();
} catch (const std::exception& error) {
    TellFailure(error);
}

void RunReserved() {
    if (!reserved || Debt::DelaysSave()) return;
    // Cleared even without a realm, so an old request cannot save a realm that starts later.
    // SaveGame sets it again if it still has to wait.
    reserved = false;
    if (AppData::Get().save_) SaveGameOrTell();  // without a realm there is nothing to save
}

}  // namespace game::SaveRecorder
