#pragma once

#include <array>
#include <atomic>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/ref.h"
#include "io/secure_value.h"
#include "io/stream.h"
#include "service/app_list.h"
#include "service/connect_batching.h"
#include "service/game_data_record.h"
#include "service/http.h"
#include "service/request.h"
#include "service/start_process.h"
#include "service/tapjoy.h"

namespace morvo {

// The client of the game service. It knows who the player is there and which requests still wait,
// and keeps both in the saves. Without an address it is offline: nothing is sent, and a request
// either returns an answer at once or fails as if the service could not be reached.
//
// Requests are sent by jobs in Lane::Service, one after the other. The first of them logs in.
class MorvoBase {
  public:
    enum { ACCESSCOUNT_COMMON, ACCESSCOUNT_USER };
    struct AccessCount {
        std::string name;
        int64_t value = 0;
    };
    // A request that waits for a better moment. It is addressed anew at each attempt.
    struct ConnectTask {
        std::string cgi;
        std::optional<Bytes> body;
        int64_t time = 0;
        int8_t count = 0;                   // attempts so far
        int8_t dayMax = -1, countMax = -1;  // given up after so many; −1: never
    };

    MorvoBase();
    virtual ~MorvoBase();
    MorvoBase(const MorvoBase&) = delete;
    static MorvoBase& GetInstance();  // the game's; before it has one, a client that saves nothing

    // ---- The beginning (morvo_start.cpp)
    // How much a start insists on the service: it never waits; waits for a network, but not for an
    // answer; waits for both.
    enum NetLevel { NETLEVEL_LOW, NETLEVEL_MIDDLE, NETLEVEL_HIGH };
    // `record` is what Write returned in the last run, `address` that of the service.
    void Init(int appliVersion, const std::string& address, std::span<const uint8_t> record,
              NetLevel level = NETLEVEL_LOW);
    void Start();                                            // logs in, while the game goes on
    void Reboot() { init_ = start_ = isStarting_ = false; }  // before another Init
    // The next Init begins without the record, so that the service makes a new player.
    static void Reset();
    void Restart();  // … as soon as what this player has asked for is answered
    bool IsInit() const { return init_; }
    bool IsStart() const { return start_; }
    bool IsLogin() const { return Who()->isLoggedIn; }
    static bool CheckNetwork();  // the device has one

    // What a start does after the login, one after the other: each calls OnStart(name) on a worker.
    // To be added by OnInit.
    void AddStartProcess(const std::string& name, int taskCount = 1, int weight = 0) {
        starting_.Add(name, taskCount, weight);
    }
    void SetStartTask(int done);  // so many tasks of the one whose turn it is; for its worker
    int GetStartProgress() const { return starting_.GetProgress(); }  // in percent
    void SetSystemStartProgress(int percent) { starting_.SetProgress(0, percent); }
    void SetOnStartProgress(int percent) { starting_.SetProgress(1, percent); }  // the game's part

    // Nothing leaves the device, though there is an address. The lists of our other games have
    // switches of their own.
    static void SetOfflineMode(bool on);
    static bool OfflineMode();
    static inline bool IsUpdateAppList = true, IsUpdateLineup = true;

    // ---- The player
    std::string GetUserId() const { return Who()->userId; }
    std::string GetFriendId() const { return Who()->friendId; }
    int GetUserIdInt() const;    // 0: none yet
    int GetFriendIdInt() const;  // 0: none yet
    bool CheckUserId() const { return !Who()->userId.empty(); }
    bool CheckFriendId() const { return !Who()->friendId.empty(); }
    int GetPackageId() const { return Who()->packageId; }
    int GetAppliVersion() const { return Who()->appliVersion; }
    int GetLatestVersion() const;
    bool IsVersionUpAvailable() const { return GetAppliVersion() < GetLatestVersion(); }
    int GetStartCount() const { return startCount_; }
    // Words of the service to the game, which come with the login. Empty or 0: there is none.
    int GetArgumentsNum() const { return int(Who()->arguments.size()); }
    std::string GetArgument(int index) const;
    int GetArgumentInt(int index) const;  // "12" or "0x1F"
    // A realm is played, not the title.
    bool IsGamePlaying() const { return isPlaying_; }
    void SetGameState(bool playing);

    // ---- For workers: these wait for the answer, and throw if there is none.
    static std::vector<Bytes> Connect(const std::string& cgi, const std::optional<Bytes>& send,
                                      bool split, bool autoLogin = true);
    static Bytes Connect(const std::string& cgi, const std::optional<Bytes>& send = std::nullopt);
    static std::string ConnectText(const std::string& cgi);
    // For requests that must be carried out only once, even if the answer is lost and the player
    // tries again, perhaps tomorrow: until there is an answer, requests with the same `what` have
    // the same number, by which the service recognises them.
    static std::vector<Bytes> ConnectOnce(const std::string& what, const std::string& cgi,
                                          const std::optional<Bytes>& send, bool split);
    // Asks another server, which does not know the player. Its address ends with "/".
    static Bytes SConnect(const std::string& host, const std::string& cgi,
                          const std::optional<Bytes>& send = std::nullopt);
    // Posts a form with the fields keyword1, keyword2 … to the pages of accounts. Empty if there
    // was no answer.
    static std::string ConnectPost(const std::string& url, const std::vector<std::string>& keys);
    static int ConnectFriendId();  // the player's own; logs in if it is not known yet
    static std::string CgiTime();  // the service's, in ms
    static void ConnectTime();     // sets the game's clock by it
    static std::string CgiVersion();
    static void ConnectVersion();  // asks for the newest version
    // The lines of the answer to a login.
    List<std::string> CgiLogin(const std::string& userid, const std::string& country,
                               const std::string& package, const std::string& r);
    // How much the service writes into its log about a script: what is sent, received and asked
    // for, each from 0 to 9; −1: as usual.
    void SetLogLevel(const std::string& script, int send = -1, int receive = -1, int query = -1);
    // A text as numbers, "31,7,200", which the log may show; only with --dev. And back.
    static std::string Encode(std::string_view text);
    static std::string Decode(const std::vector<int>& numbers);

    // Writes and reads rows of players (game_data_requests.cpp). Returns them with the values of
    // the service; `exist` is false for one that it does not have. Without a service they are
    // returned as they are. `tbname` is the table; empty for that of the players.
    static std::vector<GameDataRecord> ConnectGameData(const std::vector<GameDataRecord>& rows,
                                                       const std::string& once = "",
                                                       const std::string& tbname = "");
    static GameDataRecord ConnectGameData(const GameDataRecord& row, const std::string& once = "",
                                          const std::string& tbname = "");
    // Rows that fit, with the columns of `get`.
    struct Search {
        std::string get = "friendid,number,v0", where, order;
        std::string column = {};  // whose value lies between low and high
        std::optional<int64_t> value = {};
        int64_t low = 0, high = 0;
        std::string count;
        int logic = 0;
        std::string tbname = {};
    };
    static std::vector<GameDataRecord> ConnectGameDataSearch(const Search& search);
    // The best rows that fit, and the row of one player. Each has its place in the column "_rank".
    struct Ranking {
        std::string friendId, get = "friendid,number,v0", where, column;
        int top = 0;        // so many of the best
        bool self = false;  // … and the row of `friendId`
        std::string order = "DESC", tbname = {};
    };
    static std::array<std::vector<GameDataRecord>, 2> ConnectGameDataRanking(
        const Ranking& ranking);
    // The numbers of the player's own rows.
    static std::vector<int> ConnectGameDataNumbers(const std::string& tbname = "");
    // The list of best scores of all time: its answers are texts. `r` and `all` are passed on as
    // they are; a service with a single list needs neither.
    static std::string ConnectRegistScore(int list, int64_t score, const std::string& r = "",
                                          const std::string& all = "");
    static std::string ConnectRanking(int list, int period, int page);
    // The service keeps no other scores than those of that list, so this returns at once.
    static std::string ConnectGetScore(int /*list*/) { return OfflineMode() ? "" : "OK\n0,0"; }

    // ---- A save moves to another device, by a code that is typed there (move_requests.cpp)
    enum MigrationState { MIGRATION_NONE = -1, MIGRATION_START, MIGRATION_COMPLETE };
    static std::string ConnectMigrationStart(const Bytes& data);  // the code; empty: offline
    static Bytes ConnectMigrationRead(const std::string& code);
    // `device` is a number that only this device has: the save goes to the first that asks.
    static int ConnectMigrationComplete(const std::string& code, const std::string& device);
    static int ConnectMigrationCancel(const std::string& code);
    static int ConnectMigrationState(const std::string& code);
    // When it was sent, in seconds, if it still waits and comes from that player; else −1.
    static int64_t ConnectMigrationCheck(const std::string& code, int userId);
    // The form in which saves travel: packed, where that is shorter. With `verify` it is tried
    // whether the same comes out again.
    static Bytes Compress(const Bytes& data, bool verify = false);
    static Bytes Expand(const Bytes& data);

    // ---- Between these two, requests of the last run are sent in one (ConnectBatching). For
    // workers.
    static void StartConnectBatching(const ConnectBatching::Patterns& extCgiList = {});
    static void EndConnectBatching() { instance_->batching_.End(); }

    // ---- Our other games
    // All, or only those in the player's language, or only those released for his kind of device.
    static std::vector<GameAppli> GetAppList(bool languageOnly, bool releaseOnly);
    static Bytes ConnectAppList(int date);  // a newer list, or nothing
    // Which of them to recommend: the list and its time, or nothing if there is none newer than
    // `time`.
    static std::vector<Bytes> ConnectLineupList(const std::string& time);
    static std::vector<Bytes> ConnectLineupImage(const std::string& files);
    static ITapjoy* GetTapjoy() { return Tapjoy::GetInstance(); }  // null until the game has one
    // For translators: texts, and how they read in the player's language, as lines "row,text".
    static std::vector<Bytes> ConnectLangPackLib();
    // A file of translations: whether the service lacks this version of it, and sending it.
    static bool ConnectLangPackCheck(const std::string& file, int version, int64_t hash);
    static void ConnectLangPackSet(const std::string& file, int version, int64_t hash,
                                   std::string_view data);

    // ---- Counters of the service; they wait until it can be reached.
    void AccessCounter(int type, std::string_view name, int64_t up = 1, bool save = true);
    // Sends a request when the service can be reached. It is given up after `count` attempts or
    // `day` days.
    void ConnectAsync(std::string cgi, std::optional<Bytes> send = std::nullopt, int count = 2,
                      int day = 1);
    int GetAsyncConnectNum() const { return int(connectTasks_.size()); }
    static void ExecuteAsyncConnects() { instance_->ExecuteConnectTask(); }  // those that wait

    // ---- Notices on other players' devices; off as long as there is no provider for them.
    bool IsPushEnable() const { return isPushEnabled_; }
    void SetPushEnable(bool on) { isPushEnabled_ = on; }
    static void ConnectNotificationSend(const std::string& friendId, const std::string& text,
                                        const std::string& key);

    // Bits that the saves carry: the low half with the device, the high half with the game.
    bool Check(int32_t bits) const { return (flag_ & bits) != 0; }
    void On(int32_t bits) { flag_ = flag_ | bits; }
    void Off(int32_t bits) { flag_ = flag_ & ~bits; }

    // ---- Saves
    Bytes Write();
    void Load(std::span<const uint8_t> record);
    Bytes WriteGame();
    void LoadGame(std::span<const uint8_t> record);
    void NewGame();
    virtual void Save() {}     // what Write returns
    virtual void SaveAll() {}  // … and the realm
    // Asks for one of them at the end of this frame, or as soon as that is enabled again.
    void SetReserveSave(bool all) { reservedSave_ = std::max(reservedSave_, all ? 2 : 1); }
    void SetReserveSaveEnable(bool on) { isReserveEnabled_ = on; }
    void Update();  // once a frame

  protected:
    virtual void OnInit() {}
    virtual void OnStart() {}                      // after each login; UI thread
    virtual void OnStart(const std::string&) {}    // one of the game's own steps; on a worker
    virtual void OnNoNetwork() {}                  // the player would not wait for one
    virtual void OnReset() {}                      // another player begins here
    virtual void OnGameState(bool /*playing*/) {}  // a realm was entered or left
    // For the state of other parts of the game. OnWrite and OnWriteGame may set bits.
    virtual void OnWrite(OutputStream&) {}
    virtual void OnLoad(InputStream&) {}
    virtual void OnWriteGame(OutputStream&) {}
    virtual void OnLoadGame(InputStream&) {}
    virtual void OnNewGame() {}
    // These may change a request, and look at the login. On a worker.
    virtual std::string Proc_changeUrl(std::string url, const std::string& /*cgi*/) const {
        return url;
    }
    virtual void OnPreConnection(std::string& /*cgi*/, std::optional<Bytes>& /*send*/) {}
    virtual void OnPostConnection(const std::string& /*cgi*/, const std::optional<Bytes>& /*send*/,
                                  const Bytes& /*received*/) {}

  private:
    Ref<const Identity> Who() const { return who_.load(); }
    void Become(Identity who) { who_ = std::make_shared<const Identity>(std::move(who)); }
    void TakeIdentityOf(const std::string& address);
    bool WaitForNetwork() const;
    void BeginAnew();
    void ConnectLogin();
    void GoOnStarting();
    std::vector<Bytes> HttpConnect(const std::string& cgi, const std::optional<Bytes>& send,
                                   bool split);
    void Connected();
    void ConnectNotificationRegist();
    void RefreshAppList();
    void ConnectAccessCounter(int type);
    void ExecuteConnectTask();

    static constexpr int32_t kDeviceBits = 0xFFFF;
    static inline MorvoBase* instance_ = nullptr;
    static inline std::atomic<bool> isOffline_ = false;

    // Replaced as a whole, by the UI thread or the job that logs in
    std::atomic<Ref<const Identity>> who_;
    std::string address_;
    NetLevel level_ = NETLEVEL_LOW;
    StartProcesses starting_;
    int32_t startCount_ = 0;
    int8_t accountType_ = -1;  // −1: no login yet
    SecureInt flag_ = 0;
    std::vector<AccessCount> counters_[2];
    std::vector<ConnectTask> connectTasks_;
    bool isSendingTask_ = false;
    ConnectBatching batching_;
    AppList appList_;
    std::atomic<bool> isPushEnabled_ = false;
    std::string pushId_;  // of this device, as the service knows it
    bool init_ = false, start_ = false, isStarting_ = false, isPlaying_ = false;
    int reservedSave_ = 0;  // 1: Save, 2: SaveAll
    bool isReserveEnabled_ = true;
};

}  // namespace morvo
