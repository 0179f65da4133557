// The game sends a request and gets a damaged answer.
#include "base/config.h"
#include "base/text.h"
#include "base/url.h"
#include "fuzz/targets.h"
#include "game/ai/character_factories.h"
#include "game/combat/team.h"
#include "game/common/system_save.h"
#include "game/fixture/stage.h"
#include "game/online/account.h"
#include "game/online/game_network.h"
#include "game/online/install.h"
#include "game/online/lineup.h"
#include "game/online/migration.h"
#include "game/online/morvo_service.h"
#include "game/online/my_friend.h"
#include "game/online/support.h"
#include "game/progress/pvp_battle_system.h"
#include "game/screens/online/hidden_screens.h"
#include "game/screens/screen_ref.h"
#include "host/http.h"
#include "host/player_prefs.h"
#include "io/checksum.h"
#include "io/compressor.h"
#include "io/property.h"
#include "service/players.h"
#include "service/server/accounts.h"

using namespace morvo;

namespace {

// Gives the body of the reply to a request. It is empty until the Scene sets it, and calling it
// before that throws, so requests need TheScene() first.
std::function<std::string(const std::string& url, const std::string& body, const std::string& who)>
    answer;

}  // namespace

// These replace the functions that use the network.
bool morvo::IsPrivateLine(const std::string&) { return true; }
// The status is 200 for every request, so damage can only be in the body.
HttpReply morvo::Fetch(const std::string& url, const HttpOptions& options) {
    return {answer(url, options.body ? *options.body : "", options.authorization), 200, ""};
}
HttpReply morvo::PostForm(const std::string& url,
                          const std::vector<std::pair<std::string, std::string>>& fields, int,
                          const std::string& secret) {
    // Builds a form body as a browser would send it, apart from the & at the end, so that Answer
    // can split it with the same ReadPairs that it uses for the query of an address.
    std::string body;
    for (const auto& [name, value] : fields) body += name + "=" + URLEncoder::Encode(value) + "&";
    return {answer(url, body, secret), 200, ""};
}

namespace game {
namespace {

using Slot = PvPBattleSystem::PvPCache;

// Ada is the player. She and Odo are registered at a working service.
struct Scene {
    // The order matters: first the service gets its players and files, then answer is set, and
    // Login comes last because its requests already go through answer.
    Scene() {
        Jobs::SetImmediate(true);
        Config::INTERNET = true;
        others.service.Set("news", "feast.png#The herring is in#Feast#https://brindle.example");
        odo = others.Join("Odo");
        Entity* fighter = Worlds::Instance().Main.CreateHuman({.job = 3, .at = Location(5, 5)});
        GameDataRecord row(OdoId(), 0, "is_alive=1,reg_friend=1,v4=1,v2=1,s0=Odo");
        row.Add("s1", "win,2|lose,1");
        row.Add("d1", Bytes{0, 0, 0, 1, 0, 0, 0, 1, 0, 1, 0, 0, 0, 7});  // a campaign
        row.Add("d0", GameFriend::UploadSerialize(*fighter));
        row.Add("d2", TeamMember(fighter, {fighter}).UploadSerialize());
        others.Code(odo, "gamedata.php?mode=set", Players::Body(row));
        PlayerPrefs::SetString("USR_OBJ_ID", kAccount);
        AppData::SetHighScore(100);
        Config::PORTAL_SITE = "http://localhost";
        Config::Init();
        tables.Ask("INSERT INTO house_files VALUES ('feast.png', '', ?)",
                   service::Blob{"no picture"});
        OutputStream games;
        games.Put(int32_t(1));
        StreamUtil::WriteString(games, "0,1,12\n7,en,5");
        tables.Ask("INSERT INTO house_files VALUES ('applist.txt', '', ?)",
                   service::Blob{std::string_view(games.ToString())});
        std::string list = "7\tGood@pkg7@b@1@0,50";
        Bytes packed = Compressor::Compress(Bytes(list.begin(), list.end()));
        tables.Ask("INSERT INTO house_files VALUES ('lineup.bin', 'monday', ?)",
                   service::Blob{AsText(packed)});
        // This keeps a pointer to the scene, so the scene must not move or end while requests are
        // possible. The static object in TheScene sees to that.
        answer = [this](auto... question) { return Answer(question...); };
        Login();
    }
    // A new player at a new address. The service has something of every kind for this player.
    void Login() {
        static int count = 0;
        MorvoService::GetInstance().Reboot();
        MorvoService::GetInstance().Init(100, fmt::format("http://localhost/{}", count++), {});
        int ada = MorvoService::ConnectFriendId();
        std::string self = MakeQuery("friendid", ada);
        // The account and the code are the same for each new player. Rows of the player before
        // would otherwise still be there when they are inserted again below.
        for (const char* table : {"matches", "answers", "links", "moves", "account_moves"})
            tables.Ask(fmt::format("DELETE FROM {}", table));
        // The call only makes the request, and the second pair of parentheses runs it. It comes
        // before the next line, which lets Odo raise a number in Ada's row.
        GameNetwork::UpdateUserGameData(nullptr)();
        others.Set(odo, ada, "v3=v3+1");
        others.Code(odo, "debug/debug_become_friend.php" + MakeQuery("targetFriendid", ada));
        // Maude only applies, so there is an open application besides the finished friendship with
        // Odo.
        others.Code(others.Join("Maude"), "friend/friend_apply.php" + self);
        others.Code(odo,
                    "arena_log.php&mode=add&key=0&result=1&my_score=5&vs_score=0" +
                        MakeQuery("vs_friendid", ada) +
                        MakeQuery("info", "cn|Odo,3\njb|2,1,5,7\nrs|4,1"),
                    Bytes{1});
        // The score belongs to the day before, which is the day that the question about the
        // ranking asks for.
        tables.Ask("INSERT INTO scores VALUES (?, ?, 70)", AppData::GetDayNumber() - 1, ada);
        tables.Ask("INSERT INTO links VALUES (?, ?, ?)", LoginForm::GetKey(), ada, kAccount);
        tables.Ask("INSERT INTO moves SELECT ?, userid, 0, ?, '' FROM players WHERE friendid = ?",
                   kCode, others.service.NowMs() / 1000, ada);
        tables.Ask("INSERT INTO account_moves VALUES (?, ?)", kAccount, kCode);
    }
    // Codes can be used only once.
    void PutFilesBack() {
        OutputStream saves;
        for (int i = 0; i < 2; i++) StreamUtil::WriteBytes(saves, Property().ToByteArray());
        int64_t now = others.service.NowMs() / 1000;
        // Opens the codes again that an earlier input has used up. The files are in another
        // database, so they are replaced separately.
        tables.Ask("UPDATE moves SET state = 0");
        auto& files = others.service.saves;
        files.Ask("REPLACE INTO moved VALUES (?, ?, ?)", kCode, now,
                  service::Blob{saves.ToString()});
        files.Ask("REPLACE INTO files VALUES (?, ?, ?)", kCode, now,
                  service::Blob{std::string("save0\x02\xFF", 7) + saves.ToString()});
    }
    int OdoId() const { return ParseInt(odo.friendId); }

    // Counts the requests of a question and treats the one with the number in spoiled differently.
    // When seeds are recorded, the service answers it and the answer is stored in reply. Otherwise
    // reply is returned in its place. With spoiled = 1, the first request gets a sound answer and
    // the second one the damaged one, so the game can get as far as the code that reads it.
    std::string Answer(const std::string& url, const std::string& body, const std::string& who) {
        bool isSpoiled = number++ == spoiled;
        // The service is not asked at all in this case, so the request leaves no trace in its
        // tables.
        if (isSpoiled && !isRecorded) return reply;
        // Without a question mark, find gives npos. The two limits turn that into the whole
        // address as path and an empty query, where substr would throw for a start beyond the end.
        size_t mark = std::min(url.find('?'), url.size());
        std::string path = url.substr(0, mark);
        service::Pairs pairs = service::ReadPairs(url.substr(std::min(mark + 1, url.size())));
        std::string sound;
        // The address tells which part of the service is meant. One that fits neither of the first
        // two has to contain /ncmb/, because its path is cut from there.
        if (path.find("/cgi/") != path.npos)
            sound = others.service.Answer(path, pairs, body, who);
        else if (path.ends_with("save.php"))
            sound = service::SupportFile(others.service, pairs, body);
        else
            sound = service::AnswerVisit(others.service, {.path = path.substr(path.find("/ncmb/")),
                                                          .fields = service::ReadPairs(body),
                                                          .secret = who,
                                                          .isPost = true});
        if (isSpoiled) reply = sound;
        return sound;
    }

    static constexpr const char *kAccount = "0123456789abcdef0123456789abcdef", *kCode = "code";
    Stage stage;
    Players others;
    // A reference into others, which therefore has to be declared above it.
    service::Database& tables = others.service.players;
    Identity odo;
    // No request has the number -1, so this means that every answer is sound.
    int number = 0, spoiled = -1;
    std::string reply;
    bool isRecorded = false;
};
// The scene is built at the first call and then kept for all inputs, as building it takes many
// requests. What one input changes in the game or the service is still there for the next, so a
// failure may need the inputs before it.
Scene& TheScene() {
    static Scene scene;
    return scene;
}

void Open(const SubFormRef& screen) {
    TheScene().stage.Open(screen);
    TheScene().stage.Leave();
}
// Each entry sends one or more requests and passes the replies on to the code that uses them. The
// first byte of an input is an index into this list, so a new entry anywhere but at the end gives
// another meaning to inputs that were kept in files.
constexpr void (*kQuestions[])() = {
    [] { TheScene().Login(); },
    [] { MorvoService::ConnectTime(); },
    [] { MorvoService::ConnectVersion(); },
    [] { MyFriend::GetInstance().RefreshFriendList(MyFriend::CgiGetFriendList()()); },
    [] { MyFriend::CgiTrialFriendList(5)(); },
    [] {
        auto& friends = GameFriendManager::GetInstance();
        auto rows = GameFriendManager::RefreshGameData({TheScene().OdoId()}, "t_user.name,v0,d0,d1",
                                                       true)();
        friends.TakeFriends(rows);
        friends.TakeCampaigns(rows);
    },
    [] {
        Worlds::Instance().Main.system<PvPBattleSystem>().ReadOpponents(
            GameNetwork::GetSearchPvPDataList(3)());
    },
    [] {
        auto& arena = Worlds::Instance().Main.system<PvPBattleSystem>();
        arena.TakeDefences(GameNetwork::ConnectArenaLogList(0)());
        // The log is emptied, so that the entries of many inputs do not pile up.
        arena.DebugClearPvPLog();
        TheScene().stage.Leave();
    },
    [] { GameNetwork::RecvBattleScoreRanking(AppData::GetDayNumber() - 1)(); },
    [] { GameNetwork::CollectHelperCount()(); },
    [] { LoginForm::Post("getUsrObjId.php", {LoginForm::GetKey()}); },
    [] { MorvoAccountConnect::GetMorvoAccountMigData()(); },
    [] {
        // There is no bonus if the reply holds none, and then nothing can be applied.
        auto bonus = InstallManager::ConnectBonus("code")();
        if (bonus) InstallManager::GetInstance().ExecuteApplyBonus(*bonus);
        TheScene().stage.Leave();
    },
    [] {
        TheScene().PutFilesBack();
        // The request writes the file into this object. The file is checked only if the request
        // reports success.
        auto transfer = std::make_shared<Support::Transfer>();
        if (Support::Receive(transfer, Scene::kCode)()) Support::Check(transfer->file);
    },
    [] {
        TheScene().PutFilesBack();
        Migration::GetInstance().Receive(Scene::kCode)();
    },
    [] { Open(CreateMatch()); },
    [] { Open(CreateRank()); },
    [] { Open(CreateNews()); },
    [] {
        MorvoService::ConnectGameDataRanking({.friendId = TheScene().odo.friendId,
                                              .get = "v0,s0",
                                              .column = "v4",
                                              .top = 3,
                                              .self = true});
    },
    [] { MorvoService::ConnectGameDataNumbers(); },
    [] { AppList::Read(MorvoService::ConnectAppList(0)); },
    [] { LineupManager::CgiRefresh()(); },
    [] {
        // The name is set only while the request is made and is emptied again before it is sent.
        MyFriend& me = MyFriend::GetInstance();
        me.SetFriendName("Ada\b");
        auto ask = MyFriend::CgiRandomFriend();
        me.SetFriendName("");
        for (int i = 0; i < 2; i++) {  // the second run sends the requests of the first together
            MorvoService::StartConnectBatching();
            ask();
            MorvoService::EndConnectBatching();
        }
    },
};

// The index of the question with ConnectBonus, counted from 0. It has to be changed together with
// the order of kQuestions.
constexpr int kBonus = 12;  // this service never gives one

// The first byte selects the request. The second byte selects the answer that is replaced by the
// rest of the input.
void Ask(size_t question, int spoiled) {
    Scene& scene = TheScene();
    // Counting starts again for each question, so spoiled is relative to its first request.
    scene.number = 0, scene.spoiled = spoiled;
    // This catches more than the runner, which ignores only runtime errors. A logic error in a
    // question is therefore not reported by this target, but a crash still is.
    try {
        kQuestions[question]();
    } catch (const std::exception&) {  // a job would catch it, too
    }
    // Requests outside of a question, for instance those of a later Login, get sound answers
    // again.
    scene.spoiled = -1;
}

}  // namespace

// Any two bytes select something, as they are reduced to the valid range: with 23 questions, 25
// means the one with index 2. If the question sends fewer requests than the second byte asks for,
// the rest of the input is not used.
void RunReply(std::span<const uint8_t> input) {
    if (input.size() < 2) return;
    TheScene().reply.assign(input.begin() + 2, input.end());
    Ask(input[0] % std::size(kQuestions), input[1] % 4);
}
// Makes the seeds from real answers: each question is asked up to four times, and each time
// another of its replies is recorded. A seed has the same form as an input, so the reply to the
// second request of question 3 is stored behind the bytes 3 and 1.
std::vector<Bytes> ReplySeeds() {
    Scene& scene = TheScene();
    std::vector<Bytes> seeds;
    scene.isRecorded = true;
    for (size_t question = 0; question < std::size(kQuestions); question++)
        for (int spoiled = 0; spoiled < 4; spoiled++) {
            // Without this, the reply recorded before would be taken for a new one when the
            // question sends no further request.
            scene.reply.clear();
            Ask(question, spoiled);
            if (scene.reply.empty()) break;
            // The reference is valid only until seeds grows again, so the reply is added at once.
            Bytes& seed = seeds.emplace_back(Bytes{uint8_t(question), uint8_t(spoiled)});
            seed.insert(seed.end(), scene.reply.begin(), scene.reply.end());
        }
    // While this is set, Answer does not use the damaged reply, so it must be off before the first
    // input is run.
    scene.isRecorded = false;

    OutputStream bonus;
    for (int value : {7, 5, 0, 1000, 1, 9, 1, 7, 1}) bonus.Put(int32_t(value));
    // Written by hand, since recording cannot produce it: a line with the status, then a number, a
    // title and the packed values, separated by bars.
    std::string record = "OK\n0|A gift|" + Base64::Encode(bonus.ToByteArray());
    Bytes& seed = seeds.emplace_back(Bytes{kBonus, 0});
    seed.insert(seed.end(), record.begin(), record.end());
    return seeds;
}

}  // namespace game
