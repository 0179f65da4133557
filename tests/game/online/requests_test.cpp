/*
 * Sends the game's requests to a local service and checks both the answers and what the game keeps
 * of them. Other players act through online.others, which changes the service behind the game's
 * back, while the stage shows which page or message the player gets. The order of steps inside a
 * test matters, because the service and PlayerPrefs remember what earlier steps did. Tests that
 * only build or decode addresses need no service.
 */
#include <doctest/doctest.h>

#include "base/config.h"
#include "base/url.h"
#include "game/ecs/save_version.h"
#include "game/fixture/bad_line.h"
#include "game/fixture/neighbours.h"
#include "game/fixture/stage.h"
#include "game/online/account.h"
#include "game/online/account_ranking.h"
#include "game/online/cgi.h"
#include "game/online/my_friend.h"
#include "host/player_prefs.h"
#include "io/checksum.h"
#include "service/app_list.h"
#include "service/connect_batching.h"
#include "service/http.h"

using namespace game;

TEST_CASE("the single requests of the last run are sent together, and each answer is used once") {
    Stage stage;
    Neighbours online;
    int self = MorvoService::ConnectFriendId();
    Identity maude = online.others.Join("Maude");
    int other = std::stoi(maude.friendId);
    // Counts the friend requests that wait for the player.
    auto asks = [&] { return online.Ask(MyFriend::CgiGetFriendList()).requests.size(); };
    auto rank = [&] {
        return MorvoService::ConnectGameData(GameDataRecord(other, 0, "v0")).GetInteger("v0");
    };
    auto apply = [&] {
        std::string id = MakeQuery("friendid", self);
        REQUIRE(online.others.Code(maude, "friend/friend_apply.php" + id) == 0);
        REQUIRE(online.others.Set(maude, other, "v0=7") == 0);
    };
    auto takeBack = [&] {
        online.others.service.players.Ask("DELETE FROM requests");
        REQUIRE(online.others.Set(maude, other, "v0=8") == 0);
    };

    // During this first run the requests are only noted. The next StartConnectBatching sends them
    // together.
    MorvoService::StartConnectBatching();
    CHECK(asks() == 0);
    rank();
    MorvoService::ConnectTime();  // not a request that is sent again in the next run
    MorvoService::EndConnectBatching();

    apply();
    MorvoService::StartConnectBatching();
    // The service changes after the answers were fetched. The first question of each kind still
    // gets the stored answer, 1 and 7, and the second one goes to the service and gets 0 and 8.
    takeBack();
    CHECK(asks() == 1);
    CHECK(asks() == 0);
    CHECK(rank() == 7);
    CHECK(rank() == 8);
    MorvoService::EndConnectBatching();

    // If all requests are refused together, each one is sent again alone.
    online.others.service.Set("maintenance", "Tea");
    // The refusal is thrown to the caller, and yet the single request below must work without a
    // new start.
    CHECK_THROWS(MorvoService::StartConnectBatching());
    online.others.service.Set("maintenance", "");
    CHECK(rank() == 8);

    // The requests are not sent to another service.
    online.Begin(online.address() + "/elsewhere");
    MorvoService::StartConnectBatching();
    MorvoService::EndConnectBatching();
    // No request was made between start and end, so just four zero bytes are stored.
    CHECK(PlayerPrefs::GetString("BATCH_CONNECTION") == Base64::Encode(Bytes(4)));
}

TEST_CASE("addresses can be decoded for people to read") {
    Identity who{.host = "https://brindle.example/", .appliVersion = 100, .userId = "7"};
    // Callers add parameters with & even for the first one. The finished address has ? in that
    // place.
    std::string url = ConnectBatching::DecodeUrl(MakeUrl(who, "login.php&c=JP"));
    CHECK(url.starts_with("https://brindle.example/android/gm25/cgi/login.php?c=JP&pid=25&"));
    CHECK(url.find("userid=7") != url.npos);
    // A short name gets the folder of this game in front, but a name that already contains a
    // folder keeps it.
    CHECK(MakeUrl(who, "ios/gm7/cgi/login.php")
              .starts_with("https://brindle.example/ios/gm7/cgi/login.php?"));
    // For reading, a repeated pair is shown once, and log, hl and _2 are left out.
    CHECK(ConnectBatching::DecodeUrl("a.php?a=1&a=1&log=5&hl=ja&_2=x") == "a.php?a=1");
}

TEST_CASE("the ranking contains the best players and the player's own place") {
    Stage stage;
    Neighbours online;
    int self = MorvoService::ConnectFriendId();
    CHECK(MorvoService::ConnectGameDataNumbers().empty());
    for (int number : {0, 3})
        MorvoService::ConnectGameData(GameDataRecord(self, number, "v0=5,is_alive=1"));
    CHECK(MorvoService::ConnectGameDataNumbers() == std::vector{0, 3});
    // Row 0 with the value 5 stays and takes part in the ranking below.
    online.others.service.players.Ask("DELETE FROM player_rows WHERE number = 3");
    // In these strings a text value has a quote in front and none behind it.
    for (auto [name, value] : {std::pair("Odo", 9), {"Maude", 9}, {"Finn", 2}}) {
        Identity who = online.others.Join(name);
        REQUIRE(online.others.Set(who, std::stoi(who.friendId),
                                  fmt::format("v0={},s1='{},is_alive=1", value, name)) == 0);
    }
    auto read = [](const std::vector<GameDataRecord>& rows) {
        std::string text;
        for (const GameDataRecord& row : rows)
            text += fmt::format("{}:{} ", row.GetInteger("_rank"), row.GetInteger("v0"));
        return text;
    };
    MorvoBase::Ranking ranking{.friendId = std::to_string(self), .get = "v0, s1", .column = "v0"};
    ranking.top = 3;
    ranking.self = true;
    auto [best, own] = MorvoService::ConnectGameDataRanking(ranking);
    // Equal values share a place, and the next place is skipped: 9, 9, 5 become 1, 1, 3. The value
    // 2 would come fourth and is cut off by top = 3.
    CHECK(read(best) == "1:9 1:9 3:5 ");
    CHECK(read(own) == "3:5 ");
    // The filter leaves one row, the one with the value 2.
    ranking.where = "s1='Finn,is_alive=1";
    ranking.order = "ASC";
    CHECK(read(MorvoService::ConnectGameDataRanking(ranking)[0]) == "1:2 ");
    // Naming the table of game data must give the same answer as naming none.
    ranking.tbname = "t_gamedata";
    CHECK(read(MorvoService::ConnectGameDataRanking(ranking)[0]) == "1:2 ");
    // A column has to be a plain name. Anything longer is refused with an exception.
    ranking.column = "v0; DROP TABLE players";
    CHECK_THROWS(MorvoService::ConnectGameDataRanking(ranking));
}

TEST_CASE("only tables with game data can be requested by name") {
    Stage stage;
    Neighbours online;
    GameDataRecord row(MorvoService::ConnectFriendId(), 0, "v0=5,is_alive=1");
    auto answers = [&](const std::string& tbname) {
        // Values in braces are evaluated from left to right, and this order is needed: the first
        // request stores the row that the other two find.
        return std::array{
            MorvoService::ConnectGameData(row, "", tbname).exist,
            MorvoService::ConnectGameDataNumbers(tbname) == std::vector{0},
            MorvoService::ConnectGameDataSearch({.where = "v0=5", .tbname = tbname}).size() == 1};
    };
    for (const char* tbname : {"", "t_gamedata"})
        CHECK(answers(tbname) == std::array{true, true, true});
    // Four kinds of request take a table name, so the refusal is tried with each of them.
    CHECK_THROWS(MorvoService::ConnectGameData(row, "", "t_user"));
    CHECK_THROWS(MorvoService::ConnectGameDataNumbers("t_user"));
    CHECK_THROWS(MorvoService::ConnectGameDataSearch({.where = "v0=5", .tbname = "t_user"}));
    CHECK_THROWS(MorvoService::ConnectGameDataRanking({.column = "v0", .tbname = "t_user"}));
}

TEST_CASE("translators find texts and the packs that they have sent") {
    Stage stage;
    Neighbours online;
    CHECK(MorvoService::ConnectLangPackLib().empty());
    for (auto [name, text] : {std::pair("texts", "0,港"), {"texts en-US", "0,Harbour"}})
        online.others.service.players.Ask("INSERT INTO house_files VALUES (?, '', ?)", name,
                                          service::Blob{std::string_view(text)});
    std::vector<Bytes> library = MorvoService::ConnectLangPackLib();
    REQUIRE(library.size() == 2);
    CHECK(std::string(library[1].begin(), library[1].end()) == "0,Harbour");

    MorvoService::Connect("com/cgi/langpack.php&mode=set&hash=1" + MakeQuery("file", "a&b"),
                          Bytes{1});
    // The address of the page begins with this setting, so it must point to the local service
    // before the page can be fetched.
    Config::PORTAL_SITE = online.address();
    // Spaces do not count in names, not even the wide one: the first name finds the pack sent as
    // a&b, and "c d" arrives as cd.
    for (auto [file, says] : {std::pair("a　& b", "has arrived"), {"other", "not arrived"}}) {
        MorvoService::ConnectLangPackWeb(file, "c d");
        CHECK(URLDecoder::Decode(stage.page()).find("&file2=cd&") != std::string::npos);
        Bytes page = Http::Connect({.url = stage.page(), .check = false}).at(0);
        CHECK(std::string(page.begin(), page.end()).find(says) != std::string::npos);
    }
    // The setting is global and would otherwise lead later tests to a service that is gone.
    Config::PORTAL_SITE.clear();
}

TEST_CASE("a newer list of our games is loaded at login and saved") {
    Stage stage;
    Neighbours online;
    OutputStream list;
    list.Put(int32_t(5));
    // After the first line, a row holds number, language, name and release. Game 7 is left out
    // below once for its language JA and once for its -1, while the empty language of game 9
    // passes the filter.
    StreamUtil::WriteString(list, "0,1,2,12\n7,JA,港,-1\n8,en,Harbour,20300401\n9,,Mill,5");
    online.others.service.players.Ask("INSERT INTO house_files VALUES ('applist.txt', '', ?)",
                                      service::Blob{std::string_view(list.ToString())});
    Jobs::SetImmediate(true);
    MorvoService::ConnectFriendId();
    // The list is loaded by jobs that the login starts, so they must run before the names are
    // read.
    for (int i = 0; i < 5; i++) Jobs::Update();
    Jobs::SetImmediate(false);

    auto names = [](bool languageOnly, bool releaseOnly) {
        std::string all;
        for (const GameAppli& appli : MorvoService::GetAppList(languageOnly, releaseOnly))
            all += appli.Name + " ";
        return all;
    };
    CHECK(names(false, false) == "港 Harbour Mill ");
    CHECK(names(true, false) == "Harbour Mill ");
    CHECK(names(false, true) == "Harbour Mill ");
    // A new object can know the list only from storage, which proves that it was saved.
    AppList kept;
    kept.Load();
    CHECK(kept.date == 5);
    CHECK(kept.applis.size() == 3);
    // The caller already has the list with date 5, so nothing is sent.
    CHECK(MorvoService::ConnectAppList(5).empty());
    // The date 9 and the length 4 are correct, but the second line of the text has just one field.
    CHECK_THROWS(AppList::Read(Bytes{0, 0, 0, 9, 0, 0, 0, 4, '5', '0', '\n', '1'}));
}

TEST_CASE("a place in the ranking is stored until its page was shown; the button opens it") {
    using namespace RankingForm;
    // Draws nothing but the ranking button, at the place where the test taps.
    struct Board : SubForm {
        Board() : SubForm({.window = WINDOW_NONE}) {}
        void OnDraw(Graphics& g) override { DrawButton(g, 120, 120, 0, "0", PROC_TYPE_SET_VIEW); }
    };
    Stage stage;
    AppData::LoadResource(AppData::RSRES_FRAMEWORK);
    Neighbours online;
    Jobs::SetImmediate(true);
    Config::NUMB_SERVER = online.address() + "/ncmb/";
    online.others.service.players.Ask("INSERT INTO links VALUES ('key', ?, 'ada')",
                                      MorvoService::ConnectFriendId());
    PlayerPrefs::SetString("USR_OBJ_ID", "ada");
    // The points may contain the comma with which the player sees them.
    DoProcRanking(PROC_TYPE_SET, "0", "1,234");
    stage.Open(std::make_shared<Board>());
    // Setting a place does not open a page by itself. The player has to press the button.
    CHECK(stage.page() == "");
    stage.Tap(PointF{120, 160});
    CHECK(stage.page().starts_with("retSetRanking.php?"));
    OpenAllRankPage();
    stage.Tap(PointF{120, 160});  // there is no stored place any more
    CHECK(stage.page().starts_with("scoreRanking.php?"));
    // Unlike PROC_TYPE_SET, this one leads to a page at once, even when the place is refused, and
    // the error is shown as well.
    DoProcRanking(PROC_TYPE_SET_OPEN, "10", "5");  // this ranking does not exist
    stage.Wait();
    CHECK(stage.page().starts_with("ranking.php?"));
    CHECK(stage.Shows("E221"));
    Config::NUMB_SERVER = "";
    Jobs::SetImmediate(false);
}

TEST_CASE("neither a refusal nor an empty answer is taken for the id of an account") {
    Stage stage;
    Neighbours online;
    BadLine line(online.address());
    Jobs::SetImmediate(true);
    Config::NUMB_SERVER = line.address + "/ncmb/";
    // The first request over this line is answered with a notice of maintenance.
    line.Spoil(0, Fault::Maintenance);
    LoginForm::CheckOpenPage();
    stage.Wait();
    // Without this check the test would also pass if no request had been sent at all.
    CHECK(line.count > 0);
    CHECK(!LoginForm::IsLogined());

    PlayerPrefs::SetString("USR_OBJ_ID", "ada");
    Config::NUMB_SERVER = online.address() + "/elsewhere/";  // there is no such page
    LoginForm::CheckOpenPage();
    stage.Wait();
    // An id that was known before must survive an answer without one.
    CHECK(LoginForm::GetUsrObjId() == "ada");
    Config::NUMB_SERVER = "";
    Jobs::SetImmediate(false);
}

TEST_CASE("addresses of scripts contain no empty values") {
    std::string before = std::exchange(Config::PORTAL_SITE, "https://example.org");
    Config::Init();
    // Each address is paired with the query that must end it. An empty argument disappears
    // together with its key, so the second address ends with r alone.
    const std::pair<std::string, std::string> kAddresses[] = {
        {AppData::CgiRankingURL("1", "", "a b"), MakeQuery("m", 1) + MakeQuery("p", "a b")},
        {AppData::CgiRegistURL("", "x"), MakeQuery("r", "x")},
        {AppData::CgiRegistScoreURL("1", "2", "3"),
         MakeQuery("m", 1) + MakeQuery("s", 2) + MakeQuery("r", 3)},
    };
    for (const auto& [url, end] : kAddresses) {
        CAPTURE(url);
        CHECK(url.starts_with("https://example.org/gm25/"));
        CHECK(url.ends_with(fmt::format("&ver={}{}", AppData::LAST_SAVEDATA_VERSION, end)));
    }
    Config::PORTAL_SITE = before;
}
