/*
 * Moves the system save and one realm from an old device to a new one by means of a code. The old
 * device uploads both records and keeps its state and the code in the Migration object, which is
 * part of the system save. The new device writes spare files, notes code and number in the
 * preferences, and then asks the service to confirm. Only a confirmed move sets the key on which
 * TakeReceivedSaves acts at the next start. KeepForNextStart uses the same last step without
 * asking the service.
 */
#include "game/online/migration.h"

#include "app/application.h"
#include "base/errors.h"
#include "game/common/app_data.h"
#include "game/common/records.h"
#include "game/common/save_files.h"
#include "game/common/system_save.h"
#include "game/online/account.h"
#include "game/online/game_network.h"
#include "game/online/morvo_service.h"
#include "game/screens/open.h"
#include "game/screens/sub_form.h"
#include "host/host.h"
#include "host/player_prefs.h"
#include "io/property.h"
#include "io/record_store.h"
#include "io/storage.h"
#include "io/stream_util.h"
#include "service/http.h"

namespace game {
namespace {

// Data that the new device stores from the beginning of the download until the next start.
constexpr const char* kCode = "move code";
constexpr const char* kNumber = "move number";  // identifies this device among others
// This key alone decides whether the next start replaces the saves. It must not be set before both
// spares are written.
constexpr const char* kIsPlayer = "move done";
constexpr const char* kThanks = "move thanks";
// The order is part of the format: ConnectMigrationStart sends the records in this order, and
// WriteSpares takes the first for the system and the second for the realm.
constexpr int kMoved[] = {AppData::RSSYS_SYSSAVE, AppData::RSSYS_SAVE1};

std::string FileOf(int record) { return RecordStore::GetFileName(AppData::RS_SYSTEM, record); }
std::string SpareOf(int record) { return "moved." + FileOf(record); }

// Without these keys IsReceiving is false and the next start leaves the saves as they are.
void Forget() {
    for (const char* key : {kCode, kNumber, kIsPlayer, kThanks}) PlayerPrefs::DeleteKey(key);
    PlayerPrefs::Save();
}
void DropSpares() {
    for (int record : kMoved)
        if (Storage::Exists(Storage::MEDIA_RECORDSTORE, SpareOf(record)))
            Storage::Delete(Storage::MEDIA_RECORDSTORE, SpareOf(record));
}

void WriteSpares(const Bytes& system, const Bytes& realm) {
    for (const Bytes* save : {&system, &realm}) {
        if (save->empty()) throw IllegalFileException("a save is missing");
        Property().Load(*save);  // throws if it is damaged, before anything has changed
    }
    // The spares are packed here already, because TakeReceivedSaves merely renames them.
    Storage::Write(Storage::MEDIA_RECORDSTORE, SpareOf(kMoved[0]), RecordStore::Pack(system));
    Storage::Write(Storage::MEDIA_RECORDSTORE, SpareOf(kMoved[1]), RecordStore::Pack(realm));
}
void UseSparesNextTime() {
    PlayerPrefs::SetInt(kIsPlayer, 1);
    PlayerPrefs::Save();
}

// Any answer but MIGRATION_COMPLETE ends the attempt, and this device keeps its own saves. If the
// request throws, neither branch runs: spares and keys remain, and the same question can be asked
// again.
int AskToBecomePlayer() {
    int state = MorvoService::ConnectMigrationComplete(PlayerPrefs::GetString(kCode),
                                                       PlayerPrefs::GetString(kNumber));
    if (state == Migration::MIGRATION_COMPLETE) {
        LoginForm::ResetUsrObjId();  // the link belonged to the last player
        UseSparesNextTime();
    } else {
        DropSpares();
        Forget();
    }
    return state;
}

}  // namespace

Migration& Migration::GetInstance() {
    static Migration instance;
    return instance;
}

// ---- The old device

Fetch<std::string> Migration::ConnectMigrationStart() {
    // The records are read from the store below, so the present state has to be written there
    // first.
    AppData::SaveSystem();
    OutputStream saves;
    for (int record : kMoved)
        StreamUtil::WriteBytes(saves, RecordStore::ReadRecord(AppData::RS_SYSTEM, record));
    StreamUtil::WriteString(saves, PlayerPrefs::GetString(GameNetwork::kThanksTaken));
    return [body = saves.ToByteArray()] {
        // The second pair of parentheses runs this request at once, within the same job and before
        // the saves are sent.
        GameNetwork::ConfirmThanks()();
        return MorvoService::ConnectMigrationStart(body);
    };
}
// The account may only know the code when this device is locked. Otherwise another device could
// take the save while the player goes on here.
void Migration::Start(const std::string& code) {
    // The code is set before the state because SetState saves the system, and Write puts both into
    // it.
    code_ = code;
    SetState(MIGRATION_START);
    morvo::Start(Job<void>{.fetch = [code] { MorvoAccountConnect::SendMorvoAccountMigData(code); }},
                 Lane::Service);
}
// The job gets a copy of the code, so a later change of code_ does not affect a request that is
// under way.
Fetch<int> Migration::ConnectMigrationCancel() const {
    return [code = code_] { return MorvoService::ConnectMigrationCancel(code); };
}
Fetch<int> Migration::ConnectMigrationState() const {
    return [code = code_] { return MorvoService::ConnectMigrationState(code); };
}
void Migration::SetState(int state) {
    // The new state is stored and compared with the last one in a single step. Asking repeatedly
    // thus causes no saving while the answer stays the same.
    if (state == std::exchange(state_, state)) return;
    AppData::SaveSystem();
}

// ---- The new device

Fetch<int> Migration::Receive(const std::string& code) {
    // The number is made when the job is built, not when it runs. It is stored together with the
    // code, so that a repeated question comes from the same device.
    return [code, number = NewNumber()] {
        // The last request may have been confirmed without an answer.
        if (PlayerPrefs::HasKey(kCode) && AskToBecomePlayer() == MIGRATION_COMPLETE)
            return int(MIGRATION_COMPLETE);
        Bytes reply = MorvoService::ConnectMigrationRead(code);
        InputStream saves(reply);
        Bytes system = StreamUtil::ReadBytes(saves);
        WriteSpares(system, StreamUtil::ReadBytes(saves));
        if (saves.Available() > 0)  // older versions do not send them
            PlayerPrefs::SetString(kThanks, StreamUtil::ReadString(saves));
        // The code is noted after both spares exist and before the service is asked. If the answer
        // gets lost, IsReceiving is true and ReceiveAgain finds all that it needs.
        PlayerPrefs::SetString(kCode, code);
        PlayerPrefs::SetString(kNumber, number);
        PlayerPrefs::Save();
        return AskToBecomePlayer();
    };
}
bool Migration::IsReceiving() {
    return PlayerPrefs::HasKey(kCode) && !PlayerPrefs::HasKey(kIsPlayer);
}
Fetch<int> Migration::ReceiveAgain() { return AskToBecomePlayer; }
void Migration::AskForRestart() {
    AppData::Push(MakeDialog("データの移行が完了しました。\nアプリを再起動して下さい", "了解",
                             [](int) { IApplication::GetCurrentApp().Terminate(); }));
}

// ---- Saves

Bytes Migration::Write() const {
    Property save;
    save.ints = {AppData::APPLI_VERSION, state_, 0};
    save.strs = {code_};
    return save.ToByteArray();
}
void Migration::Load(const Bytes& data) {
    Property save;
    // These defaults remain if there is no data: no migration and an empty code. The places must
    // match those in Write, with the state second among the numbers.
    save.ints = {AppData::APPLI_VERSION, MIGRATION_NONE, 0};
    save.strs = {std::string()};
    if (!data.empty()) save.Load(data);
    state_ = save.ints[1];
    code_ = save.strs[0];
}

// ---- The next start

void KeepForNextStart(const Bytes& system, const Bytes& realm) {
    WriteSpares(system, realm);
    UseSparesNextTime();
}

void TakeReceivedSaves() {
    if (!PlayerPrefs::HasKey(kIsPlayer)) return;
    bool isFirst = true;  // an interrupted start has already moved some files
    // If one spare is missing, an earlier start was interrupted after it had moved that file.
    // Setting files aside again could then take away the save that has just arrived.
    for (int record : kMoved)
        isFirst &= Storage::Exists(Storage::MEDIA_RECORDSTORE, SpareOf(record));
    if (isFirst) AppData::SetAsideNewerThan(AppData::SaveFile::End);
    // After an interruption just the remaining spare is renamed. If the system save was moved
    // before, this pass moves the realm.
    for (int record : kMoved)
        if (Storage::Exists(Storage::MEDIA_RECORDSTORE, SpareOf(record)))
            RecordStore::Rename(SpareOf(record), FileOf(record));
    if (PlayerPrefs::HasKey(kThanks))
        PlayerPrefs::SetString(GameNetwork::kThanksTaken, PlayerPrefs::GetString(kThanks));
    // The keys go last. If the game ends before this, kIsPlayer is still there and the next start
    // finishes the work.
    Forget();
}

}  // namespace game
