/*
 * Connects the general client of the service to this game by filling in its hooks. OnWrite and
 * OnLoad handle the system save, OnWriteGame and OnLoadGame the realm. Both saves are plain
 * sequences of parts without names, so each pair must keep the same order, including the empty
 * places. The data itself belongs to the managers of friends, gifts, currency and migration; this
 * class just passes it on.
 */
#include "game/online/morvo_service.h"

#include <array>

#include "app/application.h"
#include "app/canvas.h"
#include "base/clock_time.h"
#include "base/config.h"
#include "base/string_util.h"
#include "base/url.h"
#include "game/common/app_data.h"
#include "game/common/system_save.h"
#include "game/economy/my_coin.h"
#include "game/online/backup.h"
#include "game/online/game_friend.h"
#include "game/online/install.h"
#include "game/online/lineup.h"
#include "game/online/migration.h"
#include "game/online/my_friend.h"
#include "game/online/notify_manager.h"
#include "game/program/save_recorder.h"
#include "game/progress/my_billing.h"
#include "game/progress/my_tapjoy.h"
#include "io/stream_util.h"
#include "language/language.h"
#include "service/backup.h"

namespace game {
namespace {

enum {
    // OnLoad tests the same bits that OnWrite sets. With a changed value it would skip a part that
    // is in an existing save and misread what follows.
    FLAG_INSTALL_BONUS_SYSTEM_SAVE_DATA = 1,
    FLAG_MIGRATION_SYSTEM_SAVE_DATA = 2,
    FLAG_INSTALL_BONUS_GAME_SAVE_DATA = 0x200000,
};

// An empty place in the layout, for a part that saves nothing here.
void WriteEmpty(OutputStream& out) { StreamUtil::WriteBytes(out, {}); }

}  // namespace

MorvoService& MorvoService::GetInstance() {
    static MorvoService service;
    return service;
}

void MorvoService::FetchTime() {
    // The time is requested only while the player is logged in.
    if (GetInstance().IsLogin()) ClockTime::UpdateServerTime(ConnectTime);
}

bool MorvoService::IsVersionUpAvailable(bool fetch) {
    if (fetch) ConnectVersion();
    // The base class is named on purpose: without it this would call the static method again,
    // without end.
    return GetInstance().MorvoBase::IsVersionUpAvailable();
}

void MorvoService::ConnectLangPackWeb(const std::string& file, const std::string& copyFile) {
    if (OfflineMode()) return;
    // Removes ordinary spaces and the wide Japanese ones, so "My pack 2" is looked up as
    // "Mypack2".
    auto close = [](const std::string& name) {
        return StringUtil::Replace(StringUtil::Replace(name, " ", ""), "\u3000", "");
    };
    Canvas::OpenBrowser(Config::PORTAL_SITE + "/com/cgi/langpack.php?file=" +
                        URLEncoder::Encode(close(file)) + MakeQuery("file2", close(copyFile)));
}

void MorvoService::Save() { AppData::SaveSystemLater(); }
void MorvoService::SaveAll() {
    // The realm is saved only if a game is open; the system save follows in either case.
    if (AppData::Get().frmGame_) SaveRecorder::SaveGameOrTell();
    Save();
}

void MorvoService::OnInit() {
    // In milliseconds: 2 * 24 * 60 * 60 * 1000. Other languages use the default of
    // SetBackupMethod.
    constexpr int64_t kTwoDays = 172'800'000;
    if (Language::Japanese())
        Backup::SetBackupMethod(PackForBackup, kTwoDays);
    else
        Backup::SetBackupMethod(PackForBackup);
}
// The list of friends belonged to the last player.
void MorvoService::OnReset() {
    // Empty data makes MyFriend start afresh, including its history of playing times.
    MyFriend::GetInstance().Load({});
    GameFriendManager::GetInstance().Read({});
}
void MorvoService::OnNoNetwork() { IApplication::GetCurrentApp().Terminate(); }
void MorvoService::OnGameState(bool playing) {
    MyNotify& notify = MyNotify::GetInstance();
    // Notifications are withdrawn while somebody plays and set up again when the game is left.
    playing ? notify.DoCancel() : notify.DoNotify();
}

void MorvoService::OnWrite(OutputStream& out) {
    StreamUtil::WriteBytes(out, MyFriend::GetInstance().Write());
    StreamUtil::WriteBytes(out, LineupManager::GetInstance().Write());
    On(FLAG_INSTALL_BONUS_SYSTEM_SAVE_DATA);
    StreamUtil::WriteBytes(out, InstallManager::GetInstance().Write());
    // OnLoad reads a part at this place, so it must be written even though it is empty.
    WriteEmpty(out);  // currency: saved with the realm
    On(FLAG_MIGRATION_SYSTEM_SAVE_DATA);
    StreamUtil::WriteBytes(out, Migration::GetInstance().Write());
    // Unlike the parts above, this one is not wrapped in a block with its own length. It comes
    // last, where nothing after it depends on how much is read.
    MyBilling::GetInstance().Write(out, false);
}

void MorvoService::OnLoad(InputStream& in) {
    MyFriend::GetInstance().Load(StreamUtil::ReadBytes(in));
    LineupManager::GetInstance().Load(StreamUtil::ReadBytes(in));
    // Without the flag the save has no such part. Reading it anyway would take the block of the
    // next one.
    if (Check(FLAG_INSTALL_BONUS_SYSTEM_SAVE_DATA))
        InstallManager::GetInstance().Load(StreamUtil::ReadBytes(in));
    // The content is dropped; reading it moves the stream on to the migration. A save may also end
    // here.
    if (in.Available() > 0) StreamUtil::ReadBytes(in);
    if (Check(FLAG_MIGRATION_SYSTEM_SAVE_DATA))
        Migration::GetInstance().Load(StreamUtil::ReadBytes(in));
    MyBilling::GetInstance().Load(in, false);
}

void MorvoService::OnWriteGame(OutputStream& out) {
    On(FLAG_INSTALL_BONUS_GAME_SAVE_DATA);
    WriteEmpty(out);  // friends
    StreamUtil::WriteBytes(out, InstallManager::GetInstance().WriteGame());
    StreamUtil::WriteBytes(out, MyCoin::GetInstance().WriteGame());
    MyBilling::GetInstance().Write(out, true);
}

void MorvoService::OnLoadGame(InputStream& in) {
    // Steps over the empty place for friends, so that the next block is the one for gifts.
    StreamUtil::ReadBytes(in);
    InstallManager::GetInstance().LoadGame(StreamUtil::ReadBytes(in));
    MyCoin::GetInstance().LoadGame(StreamUtil::ReadBytes(in));
    MyTapjoy::GetInstance().TakeBackUnsaved();
    MyBilling::GetInstance().Load(in, true);
    MyFriend::GetInstance().LoadGame();
}

// Follows the order of OnLoadGame: coins, unsaved rewards, billing, friends. A step added to one
// of them probably belongs in the other.
void MorvoService::OnNewGame() {
    MyCoin::GetInstance().NewGame();
    MyTapjoy::GetInstance().TakeBackUnsaved();
    MyBilling::GetInstance().NewGame();
    MyFriend::GetInstance().NewGame();
}

}  // namespace game
