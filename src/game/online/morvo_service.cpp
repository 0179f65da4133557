#include "game/online/morvo_service.h"

#include <array>

#include "app/canvas.h"
#include "base/clock_time.h"
#include "base/config.h"
#include "base/string_util.h"
#include "base/url.h"
#include "game/common/system_save.h"
#include "game/economy/my_coin.h"
#include "game/online/install.h"
#include "game/online/lineup.h"
#include "game/online/migration.h"
#include "game/online/my_friend.h"
#include "game/progress/my_billing.h"
#include "game/progress/my_tapjoy.h"
#include "io/stream_util.h"

namespace game {
namespace {

enum {
    FLAG_INSTALL_BONUS_SYSTEM_SAVE_DATA = 1,
    FLAG_MIGRATION_SYSTEM_SAVE_DATA = 2,
    FLAG_INSTALL_BONUS_GAME_SAVE_DATA = 0x200000,
};

// The place in the layout of a manager that saves nothing here.
void WriteEmpty(OutputStream& out) { StreamUtil::WriteBytes(out, {}); }

}  // namespace

MorvoService& MorvoService::GetInstance() {
    static MorvoService service;
    return service;
}

void MorvoService::FetchTime() {
    if (GetInstance().IsLogin()) ClockTime::UpdateServerTime(ConnectTime);
}

void MorvoService::ConnectLangPackWeb(const std::string& file, const std::string& copyFile) {
    if (IsOffline()) return;
    auto close = [](const std::string& name) {
        return StringUtil::Replace(StringUtil::Replace(name, " ", ""), "\u3000", "");
    };
    Canvas::OpenBrowser(Config::PORTAL_SITE + "/com/cgi/langpack.php?file=" +
                        URLEncoder::Encode(close(file)) + MakeQuery("file2", close(copyFile)));
}

void MorvoService::Save() { AppData::SaveSystemLater(); }

void MorvoService::OnWrite(OutputStream& out) {
    StreamUtil::WriteBytes(out, MyFriend::GetInstance().Write());
    StreamUtil::WriteBytes(out, LineupManager::GetInstance().Write());
    On(FLAG_INSTALL_BONUS_SYSTEM_SAVE_DATA);
    StreamUtil::WriteBytes(out, InstallManager::GetInstance().Write());
    WriteEmpty(out);  // currency: it lies in the game's save
    On(FLAG_MIGRATION_SYSTEM_SAVE_DATA);
    StreamUtil::WriteBytes(out, Migration::GetInstance().Write());
    MyBilling::GetInstance().Write(out, false);
}

void MorvoService::OnLoad(InputStream& in) {
    MyFriend::GetInstance().Load(StreamUtil::ReadBytes(in));
    LineupManager::GetInstance().Load(StreamUtil::ReadBytes(in));
    if (Check(FLAG_INSTALL_BONUS_SYSTEM_SAVE_DATA))
        InstallManager::GetInstance().Load(StreamUtil::ReadBytes(in));
    if (in.Available() > 0) StreamUtil::ReadBytes(in);
    if (Check(FLAG_MIGRATION_SYSTEM_SAVE_DATA))
        Migration::GetInstance().Load(StreamUtil::ReadBytes(in));
    MyBilling::GetInstance().Load(in, false);
}

void MorvoService::OnWriteGame(OutputStream& out) {
    On(FLAG_INSTALL_BONUS_GAME_SAVE_DATA);
    WriteEmpty(out);  // friends
    WriteEmpty(out);  // install bonus
    StreamUtil::WriteBytes(out, MyCoin::GetInstance().WriteGame());
    MyBilling::GetInstance().Write(out, true);
}

void MorvoService::OnLoadGame(InputStream& in) {
    StreamUtil::ReadBytes(in);
    StreamUtil::ReadBytes(in);
    MyCoin::GetInstance().LoadGame(StreamUtil::ReadBytes(in));
    MyTapjoy::GetInstance().TakeBackUnsaved();
    MyBilling::GetInstance().Load(in, true);
}

void MorvoService::OnNewGame() {
    MyCoin::GetInstance().NewGame();
    MyTapjoy::GetInstance().TakeBackUnsaved();
    MyBilling::GetInstance().NewGame();
}

}  // namespace game
