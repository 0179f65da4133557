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

// The client of the game's service. It knows the player's identity there and the requests that
// still have to be sent. Both are in the saves. Without an address it is offline: nothing is sent.
// A request then either returns an answer immediately, or fails as if the service could not be
// reached.
//
// Jobs in Lane::Service send the requests one after the other. The first one logs in.
class MorvoBase {
  public:
    enum { ACCESSCOUNT_COMMON, ACCESSCOUNT_USER };
    struct AccessCount {
        std::string name;
        int64_t value = 0;
    };
    // A request that is sent later. Its address is created again for each attempt.
    struct ConnectTask {
        std::string cgi;
        std::optional<Bytes> body;
        int64_t time = 0;
        int8_t count = 0;                   // number of attempts
        int8_t dayMax = -1, countMax = -1;  // limits for days and attempts; −1: none
    };

    MorvoBase();
    virtual ~MorvoBase();
    MorvoBase(const MorvoBase&) = delete;
    static MorvoBase& GetInstance();  // the game's client; before that, one that saves nothing

    // ---- The start (morvo_start.cpp)
    // How long a start waits: not at all; for a network but not for an answer; for both.
    enum NetLevel { NETLEVEL_LOW, NETLEVEL_MIDDLE, NETLEVEL_HIGH };
    // `record` is the result of Write in the last run. `address` is that of the service.
    void Init(int appliVersion, const std::string& address, std::span<const uint8_t> record,
              NetLevel level = NETLEVEL_LOW);
    void Start();                                            // logs in while the game continues
    void Reboot() { init_ = start_ = isStarting_ = false; }  // call it before another Init
    // The next Init ignores the record, so the service creates a new player.
    static void Reset();
    void Restart();  // … after all requests of this player were answered
    bool IsInit() const { return init_; }
    bool IsStart() const { return start_; }
    bool IsLogin() const { return Who()->isLoggedIn; }
    static bool CheckNetwork();  // whether the device has a network

    // Steps after the login. They run one after the other; each calls OnStart(name) on a worker
    // thread. Add them in OnInit.
    void AddStartProcess(const std::string& name, int taskCount = 1, int weight = 0) {
        starting_.Add(name, taskCount, weight);
    }
    void SetStartTask(int done);  // for the worker thread of the current step
    int GetStartProgress() const { return starting_.GetProgress(); }  // in percent
    void SetSystemStartProgress(int percent) { starting_.SetProgress(0, percent); }
    void SetOnStartProgress(int percent) { starting_.SetProgress(1, percent); }  // the game's part

    // Sends nothing from this device, even if there is an address. The lists of our other games
    // have their own switches.
    static void SetOfflineMode(bool on);
    static bool OfflineMode();
    static inline bool IsUpdateAppList = true, IsUpdateLineup = true;

    // ---- The player
    std::string GetUserId() const { return Who()->userId; }
    std::string GetFriendId() const { return Who()->friendId; }
    int GetUserIdInt() const;    // 0: none
    int GetFriendIdInt() const;  // 0: none
    bool CheckUserId() const { return !Who()->userId.empty(); }
    bool CheckFriendId() const { return !Who()->friendId.empty(); }
    int GetPackageId() const { return Who()->packageId; }
    int GetAppliVersion() const { return Who()->appliVersion; }
    int GetLatestVersion() const;
    bool IsVersionUpAvailable() const { return GetAppliVersion() < GetLatestVersion(); }
    int GetStartCount() const { return startCount_; }
    // Messages of the service to the game. They arrive with the login. Empty or 0: there is none.
    int GetArgumentsNum() const { return int(Who()->arguments.size()); }
    std::string GetArgument(int index) const;
    int GetArgumentInt(int index) const;  // "12" or "0x1F"
    // Whether a realm is open, not the title.
    bool IsGamePlaying() const { return isPlaying_; }
    void SetGameState(bool playing);

    // ---- For worker threads. These functions wait for the answer and throw if there is none.
    static std::vector<Bytes> Connect(const std::string& cgi, const std::optional<Bytes>& send,
                                      bool split, bool autoLogin = true);
    static Bytes Connect(const std::string& cgi, const std::optional<Bytes>& send = std::nullopt);
    static std::string ConnectText(const std::string& cgi);
    // For requests that must not be processed twice, even if the answer is lost and the player
    // tries again later. Until there is an answer, requests with the same `what` have the same
    // number, so the service can recognise them.
    static std::vector<Bytes> ConnectOnce(const std::string& what, const std::string& cgi,
                                          const std::optional<Bytes>& send, bool split);
    // Sends a request to another server, which does not know the player. Its address ends with "/".
    static Bytes SConnect(const std::string& host, const std::string& cgi,
                          const std::optional<Bytes>& send = std::nullopt);
    // Sends a form with the fields keyword1, keyword2 … to the pages for accounts. Empty: it was
    // refused. Throws a ConnectionException if there is no answer.
    static std::string ConnectPost(const std::string& url, const std::vector<std::string>& keys);
    static int ConnectFriendId();  // the player's own; logs in if necessary
    static std::string CgiTime();  // time of the service in ms
    static void ConnectTime();     // sets the game's clock to it
    static std::string CgiVersion();
    static void ConnectVersion();  // asks for the newest version
    // The lines of the answer to a login.
    List<std::string> CgiLogin(const std::string& userid, const std::string& country,
                               const std::string& package, const std::string& r);
    // How much the service logs about a script: what is sent, received and queried, each from 0 to
    // 9. −1: the default.
    void SetLogLevel(const std::string& script, int send = -1, int receive = -1, int query = -1);
    // Converts a text into numbers, "31,7,200", which can be written to the log, and back. Only
    // with --dev.
    static std::string Encode(std::string_view text);
    static std::string Decode(const std::vector<int>& numbers);

    // Writes and reads the rows of players (game_data_requests.cpp). Returns the rows with the
    // values of the service. `exist` is false for rows that the service does not have. Without a
    // service the rows are returned unchanged. `tbname` is the table; empty: the table of players.
    static std::vector<GameDataRecord> ConnectGameData(const std::vector<GameDataRecord>& rows,
                                                       const std::string& once = "",
                                                       const std::string& tbname = "");
    static GameDataRecord ConnectGameData(const GameDataRecord& row, const std::string& once = "",
                                          const std::string& tbname = "");
    // Finds rows that fit, with the columns of `get`.
    struct Search {
        std::string get = "friendid,number,v0", where, order;
        std::string column = {};  // its value must be between low and high
        std::optional<int64_t> value = {};
        int64_t low = 0, high = 0;
        std::string count;
        int logic = 0;
        std::string tbname = {};
    };
    static std::vector<GameDataRecord> ConnectGameDataSearch(const Search& search);
    // The best rows that fit, and the row of one player. The column "_rank" contains the place of
    // each row.
    struct Ranking {
        std::string friendId, get = "friendid,number,v0", where, column;
        int top = 0;        // number of best rows
        bool self = false;  // … and also the row of `friendId`
        std::string order = "DESC", tbname = {};
    };
    static std::array<std::vector<GameDataRecord>, 2> ConnectGameDataRanking(
        const Ranking& ranking);
    // The numbers of the player's own rows.
    static std::vector<int> ConnectGameDataNumbers(const std::string& tbname = "");
    // The ranking of the best scores of all time. The answers are texts. `r` and `all` are passed
    // to the service, which needs neither if it has only one ranking.
    static std::string ConnectRegistScore(int list, int64_t score, const std::string& r = "",
                                          const std::string& all = "");
    static std::string ConnectRanking(int list, int period, int page);
    // The service stores only the scores of that ranking, so this returns immediately.
    static std::string ConnectGetScore(int /*list*/) { return OfflineMode() ? "" : "OK\n0,0"; }

    // ---- Moving a save to another device with a code that the player types there
    // (move_requests.cpp)
    enum MigrationState { MIGRATION_NONE = -1, MIGRATION_START, MIGRATION_COMPLETE };
    static std::string ConnectMigrationStart(const Bytes& data);  // the code; empty: offline
    static Bytes ConnectMigrationRead(const std::string& code);
    // `device` is a number that only this device has. The first device that asks gets the save.
    static int ConnectMigrationComplete(const std::string& code, const std::string& device);
    static int ConnectMigrationCancel(const std::string& code);
    static int ConnectMigrationState(const std::string& code);
    // The sending time in seconds, if the save is still there and belongs to that player; else −1.
    static int64_t ConnectMigrationCheck(const std::string& code, int userId);
    // Converts saves for the transfer. They are packed if that makes them shorter. With `verify` it
    // checks whether unpacking gives the same data.
    static Bytes Compress(const Bytes& data, bool verify = false);
    static Bytes Expand(const Bytes& data);

    // ---- Between these two calls, the requests of the last run are sent together
    // (ConnectBatching). For worker threads.
    static void StartConnectBatching(const ConnectBatching::Patterns& extCgiList = {});
    static void EndConnectBatching() { instance_->batching_.End(); }

    // ---- Our other games
    // All of them, or only those in the player's language, or only those released for this type of
    // device.
    static std::vector<GameAppli> GetAppList(bool languageOnly, bool releaseOnly);
    static Bytes ConnectAppList(int date);  // a newer list, or nothing
    // The games to recommend: the list and its time. Empty if there is none newer than `time`.
    static std::vector<Bytes> ConnectLineupList(const std::string& time);
    static std::vector<Bytes> ConnectLineupImage(const std::string& files);
    static ITapjoy* GetTapjoy() { return Tapjoy::GetInstance(); }  // null until the game has one
    // For translators: texts and their translations in the player's language, as lines "row,text".
    static std::vector<Bytes> ConnectLangPackLib();
    // For a file of translations: Check tells whether the service needs this version, and Set sends
    // it.
    static bool ConnectLangPackCheck(const std::string& file, int version, int64_t hash);
    static void ConnectLangPackSet(const std::string& file, int version, int64_t hash,
                                   std::string_view data);

    // ---- Counters of the service. They are stored until the service can be reached.
    void AccessCounter(int type, std::string_view name, int64_t up = 1, bool save = true);
    // Sends a request as soon as the service can be reached. It is removed after `count` attempts
    // or `day` days.
    void ConnectAsync(std::string cgi, std::optional<Bytes> send = std::nullopt, int count = 2,
                      int day = 1);
    int GetAsyncConnectNum() const { return int(connectTasks_.size()); }
    static void ExecuteAsyncConnects() { instance_->ExecuteConnectTask(); }  // those that wait

    // ---- Notifications on the devices of other players. They are off while there is no provider
    // for them.
    bool IsPushEnable() const { return isPushEnabled_; }
    void SetPushEnable(bool on) { isPushEnabled_ = on; }
    static void ConnectNotificationSend(const std::string& friendId, const std::string& text,
                                        const std::string& key);

    // Saved flags. The lower half is saved for the device, the upper half for the realm.
    bool Check(int32_t bits) const { return (flag_ & bits) != 0; }
    void On(int32_t bits) { flag_ = flag_ | bits; }
    void Off(int32_t bits) { flag_ = flag_ & ~bits; }

    // ---- Saves
    Bytes Write();
    void Load(std::span<const uint8_t> record);
    Bytes WriteGame();
    void LoadGame(std::span<const uint8_t> record);
    void NewGame();
    virtual void Save() {}     // saves the result of Write
    virtual void SaveAll() {}  // … and the realm
    // Requests one of these saves for the end of this frame, or for the time when it is enabled
    // again.
    void SetReserveSave(bool all) { reservedSave_ = std::max(reservedSave_, all ? 2 : 1); }
    void SetReserveSaveEnable(bool on) { isReserveEnabled_ = on; }
    void Update();  // once per frame

  protected:
    virtual void OnInit() {}
    virtual void OnStart() {}                      // after each login; on the UI thread
    virtual void OnStart(const std::string&) {}    // a step of the game; on a worker thread
    virtual void OnNoNetwork() {}                  // the player did not want to wait
    virtual void OnReset() {}                      // there is a new player now
    virtual void OnGameState(bool /*playing*/) {}  // a realm was opened or closed
    // Save and load the data of other parts of the game. OnWrite and OnWriteGame can set flags.
    virtual void OnWrite(OutputStream&) {}
    virtual void OnLoad(InputStream&) {}
    virtual void OnWriteGame(OutputStream&) {}
    virtual void OnLoadGame(InputStream&) {}
    virtual void OnNewGame() {}
    // These can change a request and read the login. Called on a worker thread.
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

    // Replaced as a whole, by the UI thread or by the job that logs in
    std::atomic<Ref<const Identity>> who_;
    std::string address_;
    NetLevel level_ = NETLEVEL_LOW;
    StartProcesses starting_;
    int32_t startCount_ = 0;
    int8_t accountType_ = -1;  // −1: not logged in yet
    SecureInt flag_ = 0;
    std::vector<AccessCount> counters_[2];
    std::vector<ConnectTask> connectTasks_;
    bool isSendingTask_ = false;
    ConnectBatching batching_;
    AppList appList_;
    std::atomic<bool> isPushEnabled_ = false;
    std::string pushId_;  // the service knows this one for the device
    bool init_ = false, start_ = false, isStarting_ = false, isPlaying_ = false;
    int reservedSave_ = 0;  // 1: Save, 2: SaveAll
    bool isReserveEnabled_ = true;
};

}  // namespace morvo
