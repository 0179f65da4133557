#include "service/morvo_base.h"

#include <algorithm>

#include "base/clock_time.h"
#include "base/compat_plugin.h"
#include "base/config.h"
#include "base/job.h"
#include "base/log.h"
#include "base/string_util.h"
#include "base/text.h"
#include "host/host.h"
#include "host/http.h"
#include "host/player_prefs.h"
#include "io/checksum.h"
#include "io/encrypter.h"
#include "io/stream_util.h"
#include "language/language.h"
#include "service/backup.h"

namespace morvo {
namespace {

using namespace StreamUtil;

constexpr int kRecordVersion = 1;
constexpr int kMostCounters = 127;  // their number is stored in one byte

void WriteCounters(OutputStream& out, const std::vector<MorvoBase::AccessCount>& counters) {
    size_t count = std::min<size_t>(counters.size(), kMostCounters);
    WriteByte(out, int(count));
    for (size_t i = 0; i < count; i++) {
        WriteString(out, counters[i].name);
        WriteLong(out, counters[i].value);
    }
}
std::vector<MorvoBase::AccessCount> ReadCounters(InputStream& in) {
    std::vector<MorvoBase::AccessCount> counters(size_t(std::max<int>(ReadByte(in), 0)));
    for (auto& counter : counters) {
        counter.name = ReadString(in);
        counter.value = ReadLong(in);
    }
    return counters;
}

void WriteTask(OutputStream& out, const MorvoBase::ConnectTask& task) {
    WriteString(out, task.cgi);
    WriteBoolean(out, task.body.has_value());
    if (task.body) WriteBytes(out, *task.body);
    WriteLong(out, task.time);
    WriteByte(out, task.count);
    WriteByte(out, task.dayMax);
    WriteByte(out, task.countMax);
}
MorvoBase::ConnectTask ReadTask(InputStream& in) {
    MorvoBase::ConnectTask task;
    task.cgi = ReadString(in);
    if (ReadBoolean(in)) task.body = ReadBytes(in);
    task.time = ReadLong(in);
    task.count = ReadByte(in);
    task.dayMax = ReadByte(in);
    task.countMax = ReadByte(in);
    return task;
}

// In the record of the device the secret is stored as two numbers.
std::string ReadSecret(int64_t high, int64_t low) {
    return high || low ? fmt::format("{:016x}{:016x}", uint64_t(high), uint64_t(low)) : "";
}
int64_t HalfOfSecret(const std::string& secret, size_t at) {
    uint64_t half = 0;
    if (secret.size() == 32) std::from_chars(&secret[at], &secret[at] + 16, half, 16);
    return int64_t(half);
}

}  // namespace

MorvoBase::MorvoBase() {
    instance_ = this;
    Become({});
}
MorvoBase::~MorvoBase() = default;
MorvoBase& MorvoBase::GetInstance() {
    if (!instance_) static MorvoBase nobody;  // the constructor sets instance_
    return *instance_;
}

namespace {
int ToNumber(const std::string& id) { return id.empty() ? 0 : ParseInt(id); }
}  // namespace
int MorvoBase::GetUserIdInt() const { return ToNumber(GetUserId()); }
int MorvoBase::GetFriendIdInt() const { return ToNumber(GetFriendId()); }
int MorvoBase::GetLatestVersion() const {
    Ref<const Identity> who = Who();
    return who->latestVersion ? who->latestVersion : who->appliVersion;
}

// ---- Requests

std::vector<Bytes> MorvoBase::HttpConnect(const std::string& cgi, const std::optional<Bytes>& send,
                                          bool split) {
    Ref<const Identity> who = Who();
    std::string url = Proc_changeUrl(MakeUrl(*who, cgi, send), cgi);
    if (auto kept = batching_.RegistConnectBatching(url, send, split)) return *kept;
    return Http::Connect({.url = url, .body = send, .secret = who->secret, .split = split});
}
void MorvoBase::StartConnectBatching(const ConnectBatching::Patterns& extCgiList) {
    if (OfflineMode()) return;
    instance_->batching_.Start(instance_->Who()->host, extCgiList, [](const Bytes& body) {
        return instance_->HttpConnect("batch.php", body, true);
    });
}

std::vector<Bytes> MorvoBase::Connect(const std::string& cgi, const std::optional<Bytes>& send,
                                      bool split, bool autoLogin) {
    MorvoBase& service = *instance_;
    if (autoLogin && !OfflineMode() && !service.IsLogin()) service.ConnectLogin();
    std::vector<Bytes> reply = service.HttpConnect(cgi, send, split);
    if (autoLogin) Jobs::Post([&service] { service.Connected(); });
    return reply;
}
Bytes MorvoBase::Connect(const std::string& cgi, const std::optional<Bytes>& send) {
    return Connect(cgi, send, false).at(0);
}
std::vector<Bytes> MorvoBase::ConnectOnce(const std::string& what, const std::string& cgi,
                                          const std::optional<Bytes>& send, bool split) {
    std::string key = "once " + what;
    std::string number = PlayerPrefs::GetString(key);
    if (number.empty()) {
        number = NewNumber();
        PlayerPrefs::SetString(key, number);
        PlayerPrefs::Save();
    }
    auto forget = [&] {
        PlayerPrefs::DeleteKey(key);
        PlayerPrefs::Save();
    };
    try {
        std::vector<Bytes> reply = Connect(cgi + MakeQuery("n", number), send, split);
        forget();
        return reply;
    } catch (const Http::ConnectionException& error) {
        // The request was refused and cannot succeed later. The next one gets a new number.
        if (!IsTrouble(error.code())) forget();
        throw;
    }
}

std::string MorvoBase::ConnectPost(const std::string& url, const std::vector<std::string>& keys) {
    constexpr int kPatience = 10'000;
    if (OfflineMode()) return "";
    ConnectFriendId();  // logs in, because the request needs the secret
    std::vector<std::pair<std::string, std::string>> fields;
    for (const std::string& key : keys)
        fields.emplace_back(fmt::format("keyword{}", fields.size() + 1), key);
    HttpReply reply = PostForm(url, fields, kPatience, instance_->Who()->secret);
    if (!reply.status) throw Http::ConnectionException(Http::HTTP_NG, reply.error);
    return reply.error.empty() ? reply.body : "";
}

int MorvoBase::ConnectFriendId() {
    if (!instance_->IsLogin()) instance_->ConnectLogin();
    return instance_->GetFriendIdInt();
}

std::string MorvoBase::ConnectText(const std::string& cgi) {
    return std::string(AsText(Connect(cgi)));
}

Bytes MorvoBase::SConnect(const std::string& host, const std::string& cgi,
                          const std::optional<Bytes>& send) {
    constexpr int kVersion = 100;
    Identity nobody{.host = host.starts_with("http") ? host : "https://" + host,
                    .appliVersion = kVersion};
    return Http::Connect({.url = MakeUrl(nobody, cgi, send), .body = send}).at(0);
}

std::string MorvoBase::CgiTime() {
    return OfflineMode() ? std::to_string(Host::Get().WallMs()) : ConnectText("time.php");
}
void MorvoBase::ConnectTime() { ClockTime::SetTime(ParseLong(CgiTime())); }
std::string MorvoBase::CgiVersion() { return OfflineMode() ? "100" : ConnectText("version.php"); }
void MorvoBase::ConnectVersion() {
    int version = ParseInt(CgiVersion());
    Identity who = *instance_->Who();
    who.latestVersion = version;
    instance_->Become(std::move(who));
}

void MorvoBase::SetLogLevel(const std::string& script, int send, int receive, int query) {
    auto digit = [](int value, int usual) { return value == -1 ? usual : value; };
    Identity who = *Who();
    who.logLevels[script] = 100 * digit(send, 2) + 10 * digit(receive, 2) + digit(query, 3);
    Become(std::move(who));
}

constexpr uint8_t kLogKey[] = {0x3a, 0xc5, 0x17, 0x9e};
std::string MorvoBase::Encode(std::string_view text) {
    if (!Config::DEBUG) return "";
    Bytes bytes = ToBytes(Base64::Encode(AsBytes(text)));
    Encrypter::Encode(bytes, kLogKey);
    return fmt::format("{}", fmt::join(bytes, ","));
}
std::string MorvoBase::Decode(const std::vector<int>& numbers) {
    Bytes bytes(numbers.begin(), numbers.end());
    Encrypter::Decode(bytes, kLogKey);
    return std::string(AsText(Base64::Decode(AsText(bytes))));
}

// ---- Our other games

std::vector<GameAppli> MorvoBase::GetAppList(bool languageOnly, bool releaseOnly) {
    AppList& list = instance_->appList_;
    if (list.applis.empty()) list.Load();
    std::vector<GameAppli> found = list.applis;
    std::erase_if(found, [&](const GameAppli& appli) {
        bool isForeign = !appli.Language.empty() && Language::Get() <= Language::ENGLISH &&
                         appli.Language != (Language::Japanese() ? "ja" : "en");
        bool isPhone = Config::APPLI_TYPE == Config::APPLITYPE_IPHONE;
        return (languageOnly && isForeign) ||
               (releaseOnly && (isPhone ? appli.IOSDate : appli.AndDate) == -1);
    });
    return found;
}
Bytes MorvoBase::ConnectAppList(int date) {
    if (!IsUpdateAppList) return {};
    return Connect("com/cgi/appli.php" + MakeQuery("mode", "update") + MakeQuery("date", date));
}
// Loads a newer list of our games. An error is only logged.
void MorvoBase::RefreshAppList() {
    if (appList_.date == 0) appList_.Load();
    morvo::Start(Job<Bytes>{.fetch = [date = appList_.date] { return ConnectAppList(date); },
                            .apply =
                                [this](const Bytes& list) {
                                    if (!list.empty()) appList_.Take(list);
                                },
                            .fail = [](const std::exception& error) { Log::Info(error); }},
                 Lane::Service);
}
std::vector<Bytes> MorvoBase::ConnectLineupList(const std::string& time) {
    if (OfflineMode() || !IsUpdateLineup) return {};
    return Connect("com/cgi/lineup.php" + MakeQuery("mode", "list") + MakeQuery("time", time),
                   std::nullopt, true, false);
}
std::vector<Bytes> MorvoBase::ConnectLineupImage(const std::string& files) {
    return Connect("com/cgi/lineup.php" + MakeQuery("mode", "img") + MakeQuery("files", files),
                   std::nullopt, true, false);
}

std::vector<Bytes> MorvoBase::ConnectLangPackLib() {
    return Connect("com/cgi/langpack.php" + MakeQuery("mode", "lib") +
                       MakeQuery("lang", JLocale::GetDefault().ToString()),
                   std::nullopt, true);
}
namespace {
std::string AskAboutPack(const char* mode, const std::string& file, int version, int64_t hash) {
    return "com/cgi/langpack.php" + MakeQuery("mode", mode) + MakeQuery("file", file) +
           MakeQuery("ver", version) + MakeQuery("hash", hash);
}
}  // namespace
bool MorvoBase::ConnectLangPackCheck(const std::string& file, int version, int64_t hash) {
    return ParseInt(ConnectText(AskAboutPack("check", file, version, hash))) == 1;
}
void MorvoBase::ConnectLangPackSet(const std::string& file, int version, int64_t hash,
                                   std::string_view data) {
    Connect(AskAboutPack("set", file, version, hash), ToBytes(data));
}

// ---- Requests that are sent when the service can be reached

void MorvoBase::Connected() {
    ConnectNotificationRegist();
    size_t before = connectTasks_.size();
    ConnectAccessCounter(ACCESSCOUNT_COMMON);
    ConnectAccessCounter(ACCESSCOUNT_USER);
    if (connectTasks_.size() > before) {
        // Their numbers must be written to the disk before the service gets them. Otherwise, if the
        // game ends in between, they would count twice. So this waits until all records are
        // written.
        Save();
        morvo::Start(Job<void>{.fetch = [] {}}, Lane::Records).Wait();
    }
    ExecuteConnectTask();
}

void MorvoBase::ConnectNotificationRegist() {
    std::string id = Host::Get().PushId().value_or("");
    if (!isPushEnabled_ || !IsLogin() || id.empty() || std::exchange(pushId_, id) == id) return;
    std::string cgi = "notification.php" + MakeQuery("friendid", GetFriendId()) +
                      MakeQuery("mode", "regist") + MakeQuery("gcmid", id);
    morvo::Start(Job<void>{.fetch = [this, cgi] { HttpConnect(cgi, {}, false); },
                           .fail =
                               [this](const std::exception& error) {
                                   pushId_.clear();  // it is sent again after the next request
                                   Log::Info("push id", error);
                               }},
                 Lane::Service);
}
void MorvoBase::ConnectNotificationSend(const std::string& friendId, const std::string& text,
                                        const std::string& key) {
    if (OfflineMode() || !instance_->IsPushEnable()) return;
    Connect("notification.php" + MakeQuery("friendid", ConnectFriendId()) +
                MakeQuery("mode", "send") + MakeQuery("to_friendid", friendId) +
                MakeQuery("key", key),
            Bytes(text.begin(), text.end()));
}

void MorvoBase::AccessCounter(int type, std::string_view name, int64_t up, bool save) {
    auto& counters = counters_[type];
    auto found = std::ranges::find(counters, name, &AccessCount::name);
    if (found == counters.end()) found = counters.insert(found, {std::string(name)});
    found->value += up;
    if (save) Save();
}

// Moves the counts into a request with its own number. So they count only once, even if the request
// is repeated.
void MorvoBase::ConnectAccessCounter(int type) {
    constexpr int kAttempts = 100, kDays = 30;  // so long the service knows the number
    auto& counters = counters_[type];
    if (counters.empty() || !IsLogin()) return;
    std::string values;
    for (const AccessCount& counter : counters)
        values += fmt::format("{}{}{:+}", values.empty() ? "" : ",", counter.name, counter.value);
    std::string cgi = type == ACCESSCOUNT_COMMON ? "counter.php" + MakeQuery("values", values) +
                                                       MakeQuery("pkg", Host::Get().PackageName())
                                                 : "user_counter.php" + MakeQuery("values", values);
    ConnectAsync(cgi + MakeQuery("n", NewNumber()), std::nullopt, kAttempts, kDays);
    counters.clear();
}

void MorvoBase::ConnectAsync(std::string cgi, std::optional<Bytes> send, int count, int day) {
    connectTasks_.push_back({.cgi = std::move(cgi),
                             .body = std::move(send),
                             .time = ClockTime::GetTime(),
                             .dayMax = int8_t(std::min(day, 100)),
                             .countMax = int8_t(std::min(count, 100))});
}

// Sends the waiting requests one after the other. After an error the rest waits for the next call.
void MorvoBase::ExecuteConnectTask() {
    if (connectTasks_.empty() || isSendingTask_ || !IsLogin()) return;
    isSendingTask_ = true;
    ConnectTask task = connectTasks_.front();
    auto takeOut = [this, cgi = task.cgi] {
        isSendingTask_ = false;
        auto sent = std::ranges::find(connectTasks_, cgi, &ConnectTask::cgi);
        if (sent == connectTasks_.end()) return false;  // the player has changed in the meantime
        connectTasks_.erase(sent);
        return true;
    };
    auto fail = [this, takeOut, task](const std::exception& error) mutable {
        Log::Info("request that waited", error);
        if (!takeOut()) return;
        auto* refusal = dynamic_cast<const Http::ConnectionException*>(&error);
        if (!refusal || refusal->code() != ErrorCode::ERROR_MAINTENANCE) task.count++;
        int64_t days = (ClockTime::GetTime() - task.time) / 86'400'000;
        if ((task.dayMax < 0 || days < task.dayMax) &&
            (task.countMax < 0 || task.count < task.countMax))
            connectTasks_.push_back(std::move(task));
        Save();
    };
    morvo::Start(Job<void>{.fetch = [this, task] { HttpConnect(task.cgi, task.body, false); },
                           .apply =
                               [this, takeOut] {
                                   if (takeOut()) Save();
                                   ExecuteConnectTask();
                               },
                           .fail = fail},
                 Lane::Service);
}

// ---- Saves

Bytes MorvoBase::Write() {
    if (!init_) return {};
    OutputStream managers;  // written first, because it can set flags of the device
    OnWrite(managers);

    Ref<const Identity> who = Who();
    OutputStream out;
    WriteByte(out, kRecordVersion);
    WriteString(out, who->userId);
    WriteString(out, who->friendId);
    WriteByte(out, accountType_);
    WriteInt(out, startCount_);
    WriteLong(out, HalfOfSecret(who->secret, 0));
    WriteInt(out, flag_ & kDeviceBits);
    WriteLong(out, HalfOfSecret(who->secret, 16));
    for (const auto& counters : counters_) WriteCounters(out, counters);
    WriteInt(out, int(connectTasks_.size()));
    for (const ConnectTask& task : connectTasks_) WriteTask(out, task);
    out.Write(managers.ToByteArray());
    return std::move(out).ToByteArray();
}

void MorvoBase::Load(std::span<const uint8_t> record) {
    if (record.empty()) return;
    Identity who = *Who();
    InputStream in(record);
    int version = ReadByte(in);
    std::string before = std::exchange(who.userId, ReadString(in));
    who.isLoggedIn &= who.userId == before;
    who.friendId = ReadString(in);
    accountType_ = ReadByte(in);
    startCount_ = ReadInt(in);
    int64_t secret = ReadLong(in);
    flag_ = ReadInt(in);
    if (version >= 1) who.secret = ReadSecret(secret, ReadLong(in));
    for (auto& counters : counters_) counters = ReadCounters(in);
    connectTasks_.clear();
    size_t tasks = in.CheckCount(std::max(ReadInt(in), 0));
    for (size_t i = 0; i < tasks; i++) connectTasks_.push_back(ReadTask(in));
    Become(std::move(who));
    OnLoad(in);
}

Bytes MorvoBase::WriteGame() {
    OutputStream managers;
    OnWriteGame(managers);
    OutputStream out;
    WriteInt(out, flag_ & ~kDeviceBits);
    out.Write(managers.ToByteArray());
    return std::move(out).ToByteArray();
}

void MorvoBase::LoadGame(std::span<const uint8_t> record) {
    if (!record.empty()) {
        InputStream in(record);
        flag_ = ReadInt(in) | (flag_ & kDeviceBits);
        OnLoadGame(in);
    }
    if (ITapjoy* tapjoy = GetTapjoy()) tapjoy->CallBalance();
    SetGameState(true);
}

void MorvoBase::NewGame() {
    flag_ = flag_ & kDeviceBits;
    OnNewGame();
    if (ITapjoy* tapjoy = GetTapjoy()) tapjoy->CallBalance();
    SetGameState(true);
}

void MorvoBase::SetGameState(bool playing) {
    if (std::exchange(isPlaying_, playing) != playing) OnGameState(playing);
}

void MorvoBase::Update() {
    Backup::Update();
    if (reservedSave_ == 0 || !isReserveEnabled_) return;
    std::exchange(reservedSave_, 0) == 2 ? SaveAll() : Save();
}

}  // namespace morvo
