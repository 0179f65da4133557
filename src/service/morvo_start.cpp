/*
 * Takes the client from a saved record to a logged-in player and then through the game's own
 * steps. Init settles who the player is from the record and PlayerPrefs, and must run before
 * Start, which throws otherwise. Start logs in with a job in Lane::Service. GoOnStarting then
 * takes one step of starting_ after the other until none is left and start_ becomes true. To
 * change the identity, the code edits a copy and passes it to Become, so other threads see the old
 * or the new one as a whole.
 */
#include <limits>

#include "base/clock_time.h"
#include "base/config.h"
#include "base/job.h"
#include "base/log.h"
#include "base/string_util.h"
#include "base/text.h"
#include "host/host.h"
#include "host/player_prefs.h"
#include "service/analytics_sender.h"
#include "service/analytics_tracker.h"
#include "service/morvo_base.h"

// The start of MorvoBase: the player's identity, the login, and what the start waits for.
namespace morvo {
namespace {

// Stays set until Init has called Save for the new player, so a reset that is cut short is
// repeated by the next Init.
constexpr const char* PREF_RESET = "_app_reset";
constexpr const char* kLastAddress = "service of player";
std::string PlayerAt(const std::string& address) { return "player at " + address; }
// TakeIdentityOf reads the three fields back in this order. The address is used as the caller
// wrote it, before a final "/" is added.
void KeepPlayer(const std::string& address, const Identity& who) {
    PlayerPrefs::SetString(PlayerAt(address),
                           fmt::format("{},{},{}", who.userId, who.friendId, who.secret));
}

}  // namespace

void MorvoBase::Init(int appliVersion, const std::string& address, std::span<const uint8_t> record,
                     NetLevel level) {
    if (init_) return;
    bool isReset = PlayerPrefs::GetInt(PREF_RESET) == 1;
    if (isReset)
        PlayerPrefs::DeleteKey(PlayerAt(address));
    else
        Load(record);
    if (!address.empty()) TakeIdentityOf(address);
    address_ = address;
    level_ = level;
    // The version is set only now, because TakeIdentityOf can replace the whole identity.
    Identity who = *Who();
    who.appliVersion = appliVersion;
    Become(std::move(who));
    // Must come before OnInit, which adds its steps to starting_.
    starting_.Begin();
    OnInit();
    if (startCount_ == 0) AccessCounter(ACCESSCOUNT_COMMON, "first_boot", 1, false);
    AccessCounter(ACCESSCOUNT_COMMON, "boot", 1, false);
    if (startCount_ < std::numeric_limits<int32_t>::max()) startCount_++;
    init_ = true;
    if (!isReset) return;
    OnReset();
    Save();
    PlayerPrefs::DeleteKey(PREF_RESET);
    PlayerPrefs::Save();
}

// The player has a different identity at each address. It is stored for when the player returns to
// that address, and for the case that the game ends before it was saved.
void MorvoBase::TakeIdentityOf(const std::string& address) {
    Identity who = *Who();
    std::string last = PlayerPrefs::GetString(kLastAddress);
    // An empty id at the same address also leads here, which brings back a player that the record
    // does not contain yet. Example: the record holds player 12 of "a/" and the address is now
    // "b/". Then 12 is kept under "player at a/" and the entry for "b/" is read. Without an entry,
    // resize gives three empty texts, and the login asks for a new player.
    if (last != address || who.userId.empty()) {
        if (!last.empty() && !who.userId.empty()) KeepPlayer(last, who);
        List<std::string> ids = StringUtil::Split(PlayerPrefs::GetString(PlayerAt(address)), ",");
        ids.resize(3);
        who = {.userId = ids[0], .friendId = ids[1], .secret = ids[2]};
        PlayerPrefs::SetString(kLastAddress, address);
        PlayerPrefs::SaveIfPossible();
    }
    who.host = address.ends_with('/') ? address : address + "/";
    Become(std::move(who));
}

void MorvoBase::Reset() {
    PlayerPrefs::SetInt(PREF_RESET, 1);
    PlayerPrefs::Save();
}
void MorvoBase::Restart() {
    Reset();
    if (!init_) return;
    // The last player has made the waiting requests, so they are sent with that identity.
    auto send = [who = Who()](const ConnectTask& task) {
        Http::Connect(
            {.url = MakeUrl(*who, task.cgi, task.body), .body = task.body, .secret = who->secret});
    };
    if (IsLogin())
        for (const ConnectTask& task : connectTasks_)
            morvo::Start(Job<void>{.fetch = [send, task] { send(task); },
                                   .fail = [](const std::exception& error) { Log::Info(error); }},
                         Lane::Service);
    // The jobs above have their own copies. Without a login the requests are dropped.
    connectTasks_.clear();
    // This empty job waits in the same lane behind the requests, so BeginAnew runs after all of
    // them, even if some failed.
    morvo::Start(Job<void>{.fetch = [] {}, .apply = [this] { BeginAnew(); }}, Lane::Service);
}
void MorvoBase::BeginAnew() {
    connectTasks_.clear();
    for (auto& counters : counters_) counters.clear();
    // Read before Become({}) clears it.
    int version = GetAppliVersion();
    flag_ = 0;
    startCount_ = 0;
    Become({});
    // Init would return immediately while init_ is set. It does not load the empty record, because
    // Reset has set PREF_RESET.
    Reboot();
    Init(version, address_, {}, level_);
    Start();
}

void MorvoBase::SetOfflineMode(bool on) {
    isOffline_ = on;
    IsUpdateAppList = IsUpdateLineup = !on;
}
bool MorvoBase::OfflineMode() { return isOffline_ || !Config::INTERNET; }
bool MorvoBase::CheckNetwork() { return Host::Get().NetworkReachable(); }

// ---- A start

void MorvoBase::Start() {
    if (!init_) throw MorvoException("MorvoServiceが初期化されていません");
    if (start_ || std::exchange(isStarting_, true)) return;
    if (starting_.Now() && starting_.Now()->name != "login") return GoOnStarting();  // once more
    auto goOn = [this] {
        starting_.Next();
        GoOnStarting();
    };
    // Offline, the login step is skipped, and with it what ConnectLogin posts, such as OnStart().
    if (OfflineMode()) return goOn();
    auto begin = [this] {
        if (level_ > NETLEVEL_LOW && !WaitForNetwork()) return false;
        // An important login runs with Http::IsRetryEnable on, and its failure ends this start.
        // Otherwise a MorvoException is only logged and the steps go on without a login. With
        // NETLEVEL_MIDDLE it is important only if the network was lost again after WaitForNetwork.
        bool isImportant =
            level_ == NETLEVEL_HIGH || (level_ == NETLEVEL_MIDDLE && !CheckNetwork());
        bool before = Http::IsRetryEnable.exchange(isImportant);
        try {
            ConnectLogin();
        } catch (const MorvoException& error) {
            Http::IsRetryEnable = before;
            if (isImportant) throw;
            Log::Info("login", error);
        }
        Http::IsRetryEnable = before;
        return true;
    };
    morvo::Start(Job<bool>{.fetch = begin,
                           .apply = [this, goOn](bool has) { has ? goOn() : OnNoNetwork(); },
                           .fail =
                               [this](const std::exception& error) {
                                   Log::Info("login", error);
                                   isStarting_ = false;  // the next Start tries again
                               }},
                 Lane::Service);
}

bool MorvoBase::WaitForNetwork() const {
    constexpr int kPause = 500;
    // The first question comes at once. If the player tries again and there is still no network,
    // the pause keeps the question from reappearing immediately.
    for (int count = 0; !CheckNetwork(); count++) {
        if (count > 0) Jobs::Sleep(kPause);
        if (!Http::AskForRetry("ネットワークが検出されませんでした。\n"
                               "電波が無いか、通信が許可されていない可能性があります。"))
            return false;
    }
    return true;
}

// The steps of the game. If one fails, the next Start repeats it.
void MorvoBase::GoOnStarting() {
    const StartProcesses::StartProcess* process = starting_.Now();
    isStarting_ = process != nullptr;
    if (!process) {
        SetSystemStartProgress(100);
        SetOnStartProgress(100);
        start_ = true;
        AnalyticsSender::RetrySendInstallReferrerAsync();
        return AnalyticsTracker::DispatchPageView();
    }
    // The name is copied, because the job runs after this function has returned.
    auto fetch = [this, name = process->name] { OnStart(name); };
    auto apply = [this] {
        starting_.Next();
        GoOnStarting();
    };
    if (process->name == "start") return apply();  // OnStart without a name was already called
    morvo::Start(Job<void>{.fetch = fetch,
                           .apply = apply,
                           .fail =
                               [this](const std::exception& error) {
                                   Log::Info("start", error);
                                   // Next is not called, so starting_ stays at the failed step.
                                   isStarting_ = false;
                               }},
                 Lane::Service);
}

void MorvoBase::SetStartTask(int done) {
    // starting_ is changed on the UI thread, so a worker thread only posts the new value.
    Jobs::Post([this, done] { starting_.SetTask(done); });
}

// ---- Logging in

List<std::string> MorvoBase::CgiLogin(const std::string& userid, const std::string& country,
                                      const std::string& package, const std::string& r) {
    if (OfflineMode()) return {};
    std::string cgi = "login.php" + MakeQuery("userid", userid) + MakeQuery("c", country) +
                      MakeQuery("pkg", package) + MakeQuery("r", r);
    std::optional<Bytes> send;
    OnPreConnection(cgi, send);
    Bytes reply = HttpConnect(cgi, send, false).at(0);
    OnPostConnection(cgi, send, reply);
    return StringUtil::Split(AsText(reply), "\n");
}

// Jobs of one lane never run at the same time, so a new player is never registered twice.
void MorvoBase::ConnectLogin() {
    if (OfflineMode()) throw Http::ConnectionException(Http::HTTP_NG, "there is no service");
    Identity who = *Who();
    std::string locale = Host::Get().Locale();
    // "ja-JP" gives "JP". Without a hyphen, npos + 1 wraps around to 0 and the whole text is used.
    std::string country = locale.substr(std::min(locale.find('-') + 1, locale.size()));
    List<std::string> lines = CgiLogin(who.userId, country, Host::Get().PackageName(), "0");
    who.latestVersion = ParseInt(lines[0]);
    int64_t time = ParseLong(lines[1]);
    // Throws before Become, so a reply without valid ids leaves the current identity in place.
    if (ParseInt(lines[2]) <= 0 || ParseInt(lines[3]) <= 0)
        throw Http::ConnectionException(Http::HTTP_NG, "the service gave no id");
    bool isNew = who.userId.empty();
    who.userId = lines[2];
    who.friendId = lines[3];
    who.packageId = ParseInt(lines[4]);
    if (lines.size() > 5 && !lines[5].empty()) who.secret = lines[5];  // for new players only
    if (lines.size() > 6) {
        List<std::string> arguments = StringUtil::Split(lines[6], ",");
        who.arguments.assign(arguments.begin(), arguments.end());
    }
    who.isLoggedIn = true;
    if (isNew) {  // the next requests need this identity
        // If the game ended before the posted Save ran, the id would otherwise be lost and the
        // next login would register another player.
        KeepPlayer(PlayerPrefs::GetString(kLastAddress), who);
        PlayerPrefs::Save();
    }
    Become(std::move(who));
    ClockTime::SetTime(time);
    // Posted after Become, so OnStart and the calls after it already see the login.
    Jobs::Post([this] {
        accountType_ = 1;
        SetSystemStartProgress(50);
        Save();
        OnStart();
        Connected();
        RefreshAppList();
        AnalyticsTracker::DispatchPageView();
    });
}

std::string MorvoBase::GetArgument(int index) const {
    // Keeps this identity alive while its text is copied, even if a login replaces it meanwhile.
    Ref<const Identity> who = Who();
    return index < 0 || size_t(index) >= who->arguments.size() ? "" : who->arguments[size_t(index)];
}
int MorvoBase::GetArgumentInt(int index) const {
    std::string text = GetArgument(index);
    bool isHex = text.starts_with("0x");
    int value = 0;
    const char *begin = text.data() + (isHex ? 2 : 0), *end = text.data() + text.size();
    auto [read, error] = std::from_chars(begin, end, value, isHex ? 16 : 10);
    // The whole text must be a number: "0x1F" gives 31, but "12a", an empty text or a value too
    // large for int gives 0.
    return read == end && error == std::errc() ? value : 0;
}

}  // namespace morvo
