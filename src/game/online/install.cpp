/*
 * Keeps the record of rewarded installations and brings in the daily bonus. OpenInstallList gets a
 * one-time code, opens the page with it, and posts FetchTodayBonus with the same code; the answer
 * passes through ConnectBonus and BonusItem::Read to ExecuteApplyBonus, which adds the coins and
 * reserves a save. Write and Load handle the whole state, WriteGame and LoadGame only the
 * installations. Load resets the object, so LoadGame has to follow it.
 */
#include "game/online/install.h"

#include <algorithm>

#include "app/canvas.h"
#include "base/calendar.h"
#include "base/clock_time.h"
#include "base/config.h"
#include "base/errors.h"
#include "base/job.h"
#include "base/log.h"
#include "base/string_util.h"
#include "game/common/app_data.h"
#include "game/economy/my_coin.h"
#include "game/online/account.h"
#include "game/online/morvo_service.h"
#include "game/program/game_save.h"
#include "game/program/save_recorder.h"
#include "game/screens/open.h"
#include "game/screens/sub_form.h"
#include "host/host.h"
#include "io/checksum.h"
#include "io/property.h"
#include "io/stream_util.h"
#include "language/language.h"
#include "service/morvo_club.h"

namespace game {
namespace {

using namespace StreamUtil;

constexpr int kLayout = 0;  // one bonus per day
constexpr int kMostBonus = 100;
constexpr const char* kBonusName = "ダイヤ";
constexpr int kRates[][2] = {{0, 3000}, {100, 2500}};  // their meaning is only known to the service

std::vector<InstallManager::GameAppliState> ReadApplis(InputStream& in) {
    // A negative count is read as 0. Each entry has 8 bytes, two 32-bit numbers.
    std::vector<InstallManager::GameAppliState> applis(in.CheckCount(std::max(ReadInt(in), 0), 8));
    for (auto& appli : applis) appli.gid = ReadInt(in), appli.flag = ReadInt(in);
    return applis;
}

Fetch<std::string> Ask(const std::string& script) {
    // The data is written when the request is created, so the worker does not read the manager
    // while it may change.
    return [cgi = "recv_app_data/" + script,
            data = InstallManager::GetInstance().WriteSendData(LoginForm::GetUsrObjId())] {
        Bytes reply = MorvoService::Connect(cgi, data);
        return std::string(reply.begin(), reply.end());
    };
}

std::string Whereabouts() {
    return MakeQuery("tmzone", Host::Get().TimeZone()) +
           MakeQuery("_lh", Language::GetLanguageCode());
}

}  // namespace

InstallManager& InstallManager::GetInstance() {
    static InstallManager instance;
    return instance;
}

InstallManager::BonusItem InstallManager::BonusItem::Read(const Bytes& record) {
    InputStream in(record);
    BonusItem item;
    item.gid = ReadInt(in);
    item.bonusValue = ReadInt(in);
    item.receivedTimeMillis = ReadLong(in);
    item.state = ReadInt(in);
    item.installDataGid = ReadInt(in);
    item.gameAppliStates = ReadApplis(in);
    return item;
}

// The next bonus is available on the next day, in the player's time zone.
bool InstallManager::EnableTodayBonus() const {
    // 0 means that no bonus was received yet, so one is available. A negative time blocks it.
    if (lastReceivedTimeMillis_ <= 0) return lastReceivedTimeMillis_ == 0;
    JCalendar next(lastReceivedTimeMillis_);
    // Midnight at the start of the next day: after a bonus at 23:50, the next one is available ten
    // minutes later. On the last day of a month the date runs past the end, and Set must carry it
    // over.
    next.Set(next.Get(JCalendar::YEAR), next.Get(JCalendar::MONTH), next.Get(JCalendar::DATE) + 1,
             0, 0);
    return next.GetTimeInMillis() <= ClockTime::GetTime();
}
// The pointer leads into installs_, so it is valid only until the list grows or is loaded again.
const InstallManager::InstallDataInfo* InstallManager::SearchInstallDataInfo(int gid) const {
    auto found = std::ranges::find(installs_, gid, &InstallDataInfo::gid);
    return found == installs_.end() ? nullptr : &*found;
}
bool InstallManager::EnableBonusItemData(const BonusItem& item) const {
    return !SearchInstallDataInfo(item.installDataGid);
}

void InstallManager::WriteInstalls(OutputStream& out) const {
    // The count has 16 bits here but 32 in WriteApplis. ReadInstalls and ReadApplis depend on that
    // difference.
    out.Put(int16_t(installs_.size()));
    for (const InstallDataInfo& install : installs_)
        WriteInt(out, install.gid), WriteLong(out, install.gottenTime);
}
void InstallManager::WriteApplis(OutputStream& out) const {
    WriteInt(out, int(applis_.size()));
    for (const GameAppliState& appli : applis_) WriteInt(out, appli.gid), WriteInt(out, appli.flag);
}

Bytes InstallManager::WriteSendData(const std::string& account) const {
    OutputStream out;
    WriteString(out, account);
    WriteInt(out, Config::PID);
    WriteString(out, Host::Get().PackageName());
    WriteByte(out, 0);
    WriteInt(out, int(std::size(kRates)));
    // kRates is sent as 2, then 2, 0, 3000 and 2, 100, 2500: the number of rows, and each row
    // after its own length.
    for (const auto& row : kRates) {
        WriteInt(out, int(std::size(row)));
        for (int value : row) WriteInt(out, value);
    }
    WriteString(out, kBonusName);
    WriteByte(out, EnableTodayBonus());
    WriteLong(out, lastReceivedTimeMillis_);
    for (int value : {kLayout, int(state_), kMostBonus}) WriteInt(out, value);
    WriteInstalls(out);
    WriteApplis(out);
    return std::move(out).ToByteArray();
}

// ---- Visiting the list

void InstallManager::OpenInstallList() {
    // Saves first, even if only the login page opens after it.
    SaveRecorder::SaveGameOrTell();
    if (!LoginForm::IsLogined()) return LoginForm::OpenLoginPage();
    LoginForm::OpenPage([ask = Ask("oneTimePassword.php" + MakeQuery("tmtyp", "1"))] {
        std::string code;
        try {
            code = ask();
        } catch (const MorvoException& error) {  // this list is no reason for a message
            Log::Info("install bonus", error);
        }
        // Also reached after an exception. Without a code the page is empty and no bonus is
        // requested.
        if (code.empty()) return LoginForm::Page{};
        Jobs::Post([code] { GetInstance().FetchTodayBonus(code); });
        return LoginForm::Page{LoginForm::MakePageUrl(Config::URL_INSTALL_LIST, {{"code", code}}) +
                               Whereabouts()};
    });
}
void InstallManager::OpenClubSite() {
    std::string url = MorvoClub::SITE_URL();
    if (url.empty() || !Canvas::OpenBrowser(url)) AppData::Push(MakeDialog("通信に失敗しました"));
}
// Runs while the page opens. The page also opens if this fails.
void InstallManager::FetchTodayBonus(const std::string& code) {
    if (!EnableTodayBonus()) return;
    Start(Job<std::optional<BonusItem>>{
              .fetch = ConnectBonus(code),
              .apply =
                  [this](const std::optional<BonusItem>& item) {
                      if (item) ExecuteApplyBonus(*item);
                  },
              .fail = [](const std::exception& error) { Log::Info("install bonus", error); }},
          Lane::Service);
}

// "0|message|…": a bonus exists if the record is there. The number before it does not matter.
Fetch<std::optional<InstallManager::BonusItem>> InstallManager::ConnectBonus(
    const std::string& code) {
    std::string script = "getBonus.php" + MakeQuery("code", code) + Whereabouts();
    return [ask = Ask(script)]() -> std::optional<BonusItem> {
        List<std::string> parts = StringUtil::Split(ask(), "|");
        // The third part is the record in Base64; with fewer parts there is no bonus. If decoding
        // throws, the job's fail function logs it.
        if (parts.size() < 3) return std::nullopt;
        return BonusItem::Read(Base64::Decode(parts[2]));
    };
}

void InstallManager::ExecuteApplyBonus(const BonusItem& item) {
    // A repeated answer stops here, before anything changes, because its installation is already
    // in installs_. So the coins are added once for each installation.
    if (!EnableBonusItemData(item) || item.bonusValue <= 0) return;
    installs_.push_back({item.installDataGid, item.receivedTimeMillis});
    // An older time must not move the last bonus back, or EnableTodayBonus could allow another one
    // on the same day.
    lastReceivedTimeMillis_ = std::max(lastReceivedTimeMillis_, item.receivedTimeMillis);
    // Starting from −1, a received 0 gives the sum −1 and the state becomes 0. Another 0 gives the
    // sum 0 and changes nothing, until −1 arrives.
    if (state_ + item.state == -1) state_ = item.state;  // these two values alternate
    applis_ = item.gameAppliStates;
    MyCoin::GetInstance().AddCoin(item.bonusValue, MyCoin::LOGTYPE_INSTALL);
    AppData::Push(
        MakeEvent("0&メッセージ&ダイヤを<0>もらいました&1", std::to_string(item.bonusValue)));
    AppData::ReserveAutoSave();
}

// ---- Saves

Bytes InstallManager::Write() const {
    OutputStream installs, applis;
    WriteByte(installs, hasReceivedToday_);
    WriteLong(installs, lastReceivedTimeMillis_);
    WriteInt(installs, state_);
    WriteInstalls(installs);
    WriteApplis(applis);
    Property save;
    save.ints = {0};
    save.strs = {std::string()};
    // Load finds the two records by their positions 2 and 3, so the empty entries before them have
    // to stay.
    save.bins = {std::nullopt, std::nullopt, installs.ToByteArray(), applis.ToByteArray()};
    return SecureProperty(save).ToByteArray();
}

std::vector<InstallManager::InstallDataInfo> InstallManager::ReadInstalls(InputStream& in) {
    // Each entry has 12 bytes, a 32-bit gid and a 64-bit time. A negative count is read as 0.
    std::vector<InstallDataInfo> installs(in.CheckCount(std::max<int>(in.Get<int16_t>(), 0), 12));
    for (InstallDataInfo& install : installs)
        install.gid = ReadInt(in), install.gottenTime = ReadLong(in);
    return installs;
}

Bytes InstallManager::WriteGame() const {
    OutputStream out;
    WriteInstalls(out);
    return std::move(out).ToByteArray();
}
void InstallManager::LoadGame(const Bytes& data) {
    if (data.empty()) return;  // the save is older than this feature
    InputStream in(data);
    // Replaces the list that Load has read, so the installations match the diamonds in the same
    // save.
    installs_ = ReadInstalls(in);
}

void InstallManager::Load(const Bytes& data) {
    *this = {};
    if (data.empty()) return;
    SecureProperty save;
    save.Load(data);
    // Too few entries leave the start values: no installations, state −1, and a bonus available
    // today.
    if (save.bins.size() < 4) return;
    if (std::optional<Bytes> installs = save.bins[2]; installs && !installs->empty()) {
        InputStream in(*installs);
        hasReceivedToday_ = ReadByte(in);
        lastReceivedTimeMillis_ = ReadLong(in);
        state_ = ReadInt(in);
        installs_ = ReadInstalls(in);
    }
    if (std::optional<Bytes> applis = save.bins[3]; applis && !applis->empty()) {
        InputStream in(*applis);
        applis_ = ReadApplis(in);
    }
}

}  // namespace game
