/*
 * Checks the game service from the outside: which requests it accepts, what it stores, and where
 * its limits are. Each test builds its own Players world, lets identities join, and sends requests
 * in their names; Code gives the error code, with 0 for success, and Get gives the answer. Some
 * tests also read the service's tables directly or move its clock forward instead of waiting. The
 * steps of a test build on each other, because tables, clock and saved answers carry over from one
 * request to the next.
 */
#include <doctest/doctest.h>

#include <thread>

#include "base/string_ex.h"
#include "base/string_util.h"
#include "base/url.h"
#include "io/stream_util.h"
#include "service/game_data_record.h"
#include "service/http.h"
#include "service/players.h"
#include "service/server/listener.h"

using namespace morvo;

namespace {

// The expected code for a wrong secret, for another player's data and for malformed values alike.
constexpr int kRefusedValue = ErrorCode::ERROR_PARAM_NG;

// Friend ids are kept as text in an Identity, but rows and tables use them as numbers.
int IdOf(const Identity& who) { return std::stoi(who.friendId); }

}  // namespace

TEST_CASE("a player cannot act as another player") {
    Players world;
    Identity maude = world.Join("Maude"), odo = world.Join("Odo");
    CHECK(maude.friendId != odo.friendId);
    CHECK(maude.secret.size() == 32);
    Identity thief = maude;
    // The three secrets are a valid one of another player, none at all, and a wrong one. Recognise
    // refuses an empty secret before it compares anything.
    for (const std::string& secret : {odo.secret, std::string(), std::string("x")}) {
        thief.secret = secret;
        CHECK(world.Code(thief, "login.php") == kRefusedValue);
        CHECK(world.Code(thief, "friend/friend_get.php") == kRefusedValue);
    }
    // This identity has no user id, so Recognise lets it pass, and Do refuses it because the
    // script is not for anybody.
    CHECK(world.Code(Identity{.host = "/"}, "friend/friend_get.php") ==
          ErrorCode::ERROR_PARAM_MISSING);
    // Despite its name, `mine` holds Maude's friend id. Odo sends it below with his own valid
    // secret, so only the friend id is wrong.
    std::string mine = MakeQuery("friendid", maude.friendId), now = "&time=0";
    CHECK(world.Code(odo, "arena_log.php?mode=list" + mine + now) == kRefusedValue);

    world.service.Set("maintenance", "Back at noon");
    // The 2 is the code for maintenance, and the text of the setting follows it unchanged.
    CHECK(world.Ask(maude, "login.php") == "NG\n2\nBack at noon");
    // An empty text ends the maintenance, because Do tests the value and not whether the setting
    // exists.
    world.service.Set("maintenance", "");
    CHECK(world.Code(maude, "login.php") == 0);
}

TEST_CASE("players write only their own rows, and thank a helper once") {
    Players world;
    Identity maude = world.Join("Maude"), odo = world.Join("Odo");
    CHECK(world.Set(maude, IdOf(maude), "v0=7,s1=O'Neil,is_alive=1") == 0);
    // The apostrophe would end a string in SQL, so this shows that it is stored as part of the
    // value.
    CHECK(world.Read(odo, maude, "s1") == "O'Neil");
    CHECK(world.Read(odo, maude, "t_user.name") == "Maude");
    CHECK(world.Set(odo, IdOf(maude), "v0=99") == kRefusedValue);
    // Other players may add to v3, but not any amount: +5 is refused here, while +1 is accepted
    // further down.
    CHECK(world.Set(odo, IdOf(maude), "v3=v3+5") == kRefusedValue);
    // Games read 32 bits.
    CHECK(world.Set(odo, IdOf(odo), "v0=99999999999") == kRefusedValue);
    CHECK(world.Code(odo, "friend/regist_friend.php&m=99999999999") == kRefusedValue);
    CHECK(world.Set(odo, IdOf(odo), "v0=2147483647") == 0);
    // 2147483647 is the largest value of 32 bits. Adding 1 is accepted, but the value stays there
    // instead of wrapping round to a negative one.
    CHECK(world.Set(odo, IdOf(odo), "v0=v0+1") == 0);
    CHECK(world.Read(odo, odo, "v0") == "2147483647");

    for (const char* n : {"&n=a", "&n=a", "&n=b"})  // several times within a minute
        CHECK(world.Set(odo, IdOf(maude), "v3=v3+1", n) == 0);
    // Three requests add 1 in total. The second "a" only gets the saved answer again, and "b" is
    // carried out but comes within the pause of 60 seconds. All of them report success.
    CHECK(world.Read(maude, maude, "v3") == "1");
    // MoveClock takes milliseconds, while kPause is in seconds.
    world.service.MoveClock(service::kPause * 1000);
    CHECK(world.Set(odo, IdOf(maude), "v3=v3+1", "&n=c") == 0);
    CHECK(world.Read(maude, maude, "v3") == "2");
    for (int device = 0; device < 2; device++)  // with copies of the same save
        CHECK(world.Set(maude, IdOf(maude), "v3=v3-2") == 0);
    // The first device takes 2 away from 2. The second would reach -2, but the value does not go
    // below 0.
    CHECK(world.Read(maude, maude, "v3") == "0");
}

TEST_CASE("values from outside never become part of a statement") {
    Players world;
    Identity maude = world.Join("Maude"), odo = world.Join("Odo");
    // The value 7 is read again at the end, to show that none of the statements reached Maude's
    // row.
    REQUIRE(world.Set(maude, IdOf(maude), "v0=7") == 0);
    const std::string drop = "1; DROP TABLE players --", quote = "' OR '1'='1";
    for (const std::string& text : {drop, quote}) {
        // The same text is refused for a column of numbers but accepted for a column of text,
        // where it must come back unchanged.
        CHECK(world.Set(odo, IdOf(odo), "v0=" + text) == kRefusedValue);
        CHECK(world.Set(odo, IdOf(odo), "s1=" + text) == 0);  // saved like any other text
        CHECK(world.Read(maude, odo, "s1") == text);
        // Here the text takes the place of a column name, which cannot be bound as a parameter in
        // SQL.
        GameDataRecord row(IdOf(odo), 0);
        row.Add(text, "1");
        CHECK(world.Code(odo, "gamedata.php?mode=set", Players::Body(row)) == kRefusedValue);
        // In each round one argument carries the text and the required ones among the others get
        // valid values. So a refusal comes from the argument under test and not from a missing
        // one.
        for (std::string_view pair : {"get", "where", "value", "low", "high", "count"}) {
            std::string cgi = "gamedata.php?mode=search";
            if (pair != "get") cgi += "&get=v0";
            if (pair != "value") cgi += "&value=v4";
            if (pair != "low") cgi += "&low=0";
            if (pair != "high") cgi += "&high=9";
            CAPTURE(pair);
            CHECK(world.Code(odo, cgi + MakeQuery(pair, text)) == kRefusedValue);
        }
    }
    CHECK(world.Read(odo, maude, "v0") == "7");
    // Lengths beyond the end of the body.
    for (const Bytes& body : {Bytes{0x7f, 0xff, 0xff, 0xff}, Bytes{0, 0, 0, 1, 0}, Bytes{}})
        CHECK(world.Code(odo, "gamedata.php?mode=set", body) == kRefusedValue);
}

TEST_CASE("no request changes the data of another player") {
    Players world;
    Identity maude = world.Join("Maude"), odo = world.Join("Odo"), finn = world.Join("Finn");
    // These values give Maude entries in the tables that the snapshot below reads. The word
    // "champion" is looked for there later.
    world.Set(maude, IdOf(maude), "v0=7,is_alive=1,d0=champion");
    // Maude's code is valid, so Odo's requests with it further down fail or succeed by who sends
    // them, not because the code is unknown.
    std::string code = world.Get(maude, "migration.php?mode=start", Bytes{1, 2, 3});
    world.Get(maude, "savedata.php?mode=set", Bytes{4, 5, 6});
    // Odo sends the requests, so `self` is his id. `another` is Finn's, so that Odo's ordinary
    // requests concern Finn and leave Maude's data alone.
    std::string self = MakeQuery("friendid", odo.friendId),
                another = MakeQuery("friendid", finn.friendId);
    std::string match =
        "&key=0&info=cn&result=1&my_score=1&vs_score=0" + MakeQuery("vs_friendid", finn.friendId);
    // A question without a body differs from one with an empty body: only those that have one are
    // repeated with broken lengths below.
    const struct {
        std::string cgi;
        std::optional<Bytes> body = {};
        bool namesSelf = false;  // the request contains the player's own friend id
    } kQuestions[] = {
        {"login.php&c=JP&r=0"},
        {"counter.php&values=boot%2B1"},
        {"user_counter.php&values=boot%2B1"},
        {"gamedata.php&mode=get", Players::Body(GameDataRecord(IdOf(odo), 0, "v0"))},
        {"gamedata.php&mode=set", Players::Body(GameDataRecord(IdOf(odo), 0, "v0=1,s1=x"))},
        {"gamedata.php&mode=search&get=v0&where=v0%3D1&value=v4%2C1&low=0&high=9&count=3"},
        {"gamedata.php&mode=rank&get=v0&where=v0%3D1&column=v0&top=3&self=1&order=DESC" + self},
        {"gamedata.php&mode=num"},
        {"com/cgi/lineup.php&mode=list&time=x"},
        {"com/cgi/lineup.php&mode=img&files=x"},
        {"com/cgi/appli.php&mode=update&date=0"},
        {"arena_log.php&mode=add" + self + match, Bytes{1}, true},
        {"arena_log.php&mode=list&time=0" + self, {}, true},
        {"arena_log.php&mode=data&key=1&vs_friendid=7" + self, {}, true},
        {"arena_log.php&mode=clear" + self, {}, true},
        {"battle_score/set_battle_score_ranking.php&daynum=1" + self, Bytes(8), true},
        {"battle_score/get_battle_score_ranking.php&daynum=1" + self, {}, true},
        {"friend/regist_friend.php&name=Odo&m=5"},
        {"friend/friend_search.php" + another},
        {"friend/friend_apply.php&max=30" + another},
        {"friend/friend_approve.php&max=30" + another},
        {"friend/friend_refuse.php" + another},
        {"friend/friend_trial_list.php&max=5"},
        {"migration.php&mode=cancel&pw=" + code},
        {"migration.php&mode=check&back_userid=1&pw=" + code},
        {"savedata.php&mode=set", Bytes{7}},
        {"external_morvogame/morvogame_migration.php&mode=start&pw=" + code, Bytes{'x'}},
        {"regist_score.php&m=0&s=5"},
        {"ranking.php&m=0&r=0&p=0"},
        {"com/cgi/langpack.php&mode=set&file=a&hash=1", Bytes{1}},
        {"batch.php", Bytes{0, 0, 0, 0}},
    };

    // Joins all rows that concern Maude into one text, so a single comparison shows any change. It
    // runs again after each question.
    auto hers = [&] {
        std::string all;
        auto add = [&](service::Database& tables, const char* sql, const std::string& id) {
            for (const auto& row : tables.Ask(sql, std::stoi(id)))
                for (size_t i = 0; i < row.values.size(); i++) all += row.Text(i) + "|";
        };
        // Three of these tables are searched by the other side, as `other`, `asked` or `defender`,
        // because that is where another player's request would leave a trace for Maude.
        for (const char* sql :
             {"SELECT name, secret, minutes FROM players WHERE friendid = ?",
              "SELECT * FROM player_rows WHERE friendid = ?",
              "SELECT * FROM player_data WHERE friendid = ?",
              "SELECT * FROM friends WHERE other = ?", "SELECT * FROM requests WHERE asked = ?",
              "SELECT * FROM matches WHERE defender = ?"})
            add(world.service.players, sql, maude.friendId);
        // Moves belong to a user id and not to a friend id, unlike the tables above.
        add(world.service.players, "SELECT * FROM moves WHERE userid = ?", maude.userId);
        // Counts the tables and indexes, so a dropped one changes the snapshot. The condition is
        // true for any user id and is there because `add` binds one value to each statement.
        add(world.service.players, "SELECT count(*) FROM sqlite_master WHERE ? > 0", maude.userId);
        add(world.service.saves, "SELECT * FROM backups WHERE friendid = ?", maude.friendId);
        return all;
    };
    const std::string before = hers();
    // If the snapshot had no data of Maude, comparing it later would prove nothing, so the test
    // stops here in that case.
    REQUIRE(before.find("champion") != before.npos);

    // Maude's ids with Odo's secret: the secret exists, but belongs to another user id.
    Identity thief = maude;
    thief.secret = odo.secret;
    for (const auto& question : kQuestions) {
        CAPTURE(question.cgi);
        CHECK(world.Code(thief, question.cgi, question.body) == kRefusedValue);
        // Now Odo uses his own valid identity, and only the friendid in the request is Maude's.
        // This must be refused by the script, since Recognise accepts him.
        if (question.namesSelf) {
            std::string forged =
                StringUtil::Replace(question.cgi, self, MakeQuery("friendid", maude.friendId));
            CHECK(world.Code(odo, forged, question.body) == kRefusedValue);
        }
        // Each value is replaced by a part of a statement, one after the other.
        for (size_t at = question.cgi.find('='); at != std::string::npos;
             at = question.cgi.find('=', at + 1))
            for (const char* sql : {"1; DROP TABLE players --", "' OR '1'='1",
                                    "0 UNION SELECT secret FROM players"}) {
                // The last value has no "&" after it, so the search gives npos and min turns that
                // into the end of the text. In "login.php&c=JP&r=0", the first "=" is at 11 and
                // `end` is 14, so just "JP" is replaced.
                size_t end = std::min(question.cgi.find('&', at), question.cgi.size());
                std::string forged = question.cgi.substr(0, at + 1) + URLEncoder::Encode(sql) +
                                     question.cgi.substr(end);
                CAPTURE(forged);
                // A forged value may be accepted as ordinary text or refused. It must not cause a
                // database error, which would suggest that it had reached the SQL of a statement.
                CHECK(world.Code(odo, forged, question.body) != ErrorCode::ERROR_DB_QUERY);
            }
        // Lengths beyond the end of the body.
        if (question.body)
            for (const Bytes& body :
                 {Bytes{0x7f, 0xff, 0xff, 0xff}, Bytes{0, 0, 0, 1, 0x7f}, Bytes{}})
                CHECK(world.Code(odo, question.cgi, body) != ErrorCode::ERROR_DB_QUERY);
        CHECK(hers() == before);
    }
}

TEST_CASE("a request waits while a command changes the data, and then gets its answer") {
    Players world;
    Identity maude = world.Join("Maude");
    // A second Service on the same folder opens the same files, as a separate program would.
    service::Service command(world.folder.Path().string());
    int code = -1;
    // The thread is declared outside the block because it can finish only after the transaction in
    // there has ended.
    std::thread asking;
    {
        // While this transaction is open, the request in the thread has to wait for its own
        // transaction in Do.
        service::Database::Transaction transaction(command.players);
        command.players.Ask("REPLACE INTO settings VALUES ('version', '101')");
        asking = std::thread([&] { code = world.Code(maude, "login.php?c=JP"); });
        // Gives the thread time to reach the tables. If it were slower, the request would simply
        // not have to wait, and the test would still pass.
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
        transaction.Keep();
    }
    // `code` is written by the thread, so it may be read only after join. Its first value of -1
    // shows if no answer came.
    asking.join();
    CHECK(code == 0);
}

TEST_CASE("requests and stored data have limits") {
    Players world;
    Identity maude = world.Join("Maude"), odo = world.Join("Odo");
    // The 1000 characters make repeated answers easy to notice by their size below.
    REQUIRE(world.Set(maude, IdOf(maude), "v0=7,d0=" + std::string(1000, 'x')) == 0);

    // A short request must not get a very long answer.
    OutputStream often;
    // The last number, 2000, is the count of the names that the loop writes after it.
    for (int value : {1, 0, IdOf(maude), 0, 2000}) often.Put(int32_t(value));
    for (int i = 0; i < 2000; i++) {
        StreamUtil::WriteString(often, "d0");
        StreamUtil::WriteBytes(often, {});
    }
    // Sending d0 for all 2000 entries would take 2,000,000 characters. Less than 2000 means that
    // the value is in the answer once at most.
    CHECK(world.Get(odo, "gamedata.php?mode=get", often.ToByteArray()).size() < 2000);
    CHECK(world.Code(odo, "gamedata.php?mode=search&get=d0,d0&count=1") == kRefusedValue);
    // The loop makes this eleven conditions, which is more than a search may have.
    std::string where = "v0>1";
    for (int i = 0; i < 10; i++) where += ",v0>1";
    CHECK(world.Code(odo, "gamedata.php?mode=search&get=v0" + MakeQuery("where", where)) ==
          kRefusedValue);

    // A player can move only one save at a time, and reports of one player leave room for others.
    for (int i = 0; i < 3; i++) world.Get(odo, "migration.php?mode=start", Bytes{1});
    // Odo has started three moves, but only one save is left, so a new start replaces the one
    // before.
    CHECK(world.service.saves.Find("SELECT count(*) FROM moved")->Int() == 1);
    auto report = [&](int part, const char* address, size_t size = 5'000'000,
                      const std::string& uid = "1") {
        // SupportFile is called directly and not through Answer, so its results have neither
        // "OK\n" before the data nor a third line after "NG".
        return service::SupportFile(
            world.service, {{"file", "save"}, {"index", std::to_string(part)}, {"uid", uid}},
            std::string(size, 'x'), address);
    };
    // Six parts of 5,000,000 bytes make 30,000,000 and are accepted. The seventh would make
    // 35,000,000 and is refused, but fits under another address.
    for (int part = 0; part < 6; part++) CHECK(report(part, "1.2.3.4") == "OK");
    CHECK(report(6, "1.2.3.4") == "NG\n1");
    CHECK(report(6, "1.2.3.5") == "OK");
    CHECK(report(0, "1.2.3.6", 0) == "OK");  // empty reports use space, too
    CHECK(world.service.saves.Find("SELECT bytes FROM senders WHERE address = '1.2.3.6'")->Int());
    // A uid of 1000 characters gets a different error from the one for used-up space.
    CHECK(report(0, "1.2.3.6", 0, std::string(1000, 'x')) == "NG\n6");

    // The numbers of new players are unique, and a batch of requests cannot create players.
    Identity nobody{.host = "/"};
    // Both requests have the same "n", yet the answers differ: without a user id, DoOnce neither
    // looks for a saved answer nor keeps one.
    CHECK(world.Get(nobody, "login.php?n=abc") != world.Get(nobody, "login.php?n=abc"));
    auto players = [&] {
        return world.service.players.Find("SELECT count(*) FROM players")->Int();
    };
    int64_t before = players();
    // A batch is a count followed by an address and a body for each request. Here all the requests
    // are the same and their bodies are empty.
    auto batch = [&](int count, const std::string& url) {
        OutputStream all;
        all.Put(int32_t(count));
        for (int i = 0; i < count; i++) {
            StreamUtil::WriteString(all, url);
            StreamUtil::WriteBytes(all, {});
        }
        return world.Get(odo, "batch.php", all.ToByteArray());
    };
    // The address has no user id, but the batch is sent with Odo's secret, and Recognise refuses
    // that combination.
    batch(1, MakeUrl(nobody, "login.php"));
    CHECK(players() == before);

    // A batch with slow requests ends early. Otherwise all other players would have to wait for the
    // tables.
    auto rank = [&](int count) {
        return batch(count, MakeUrl(odo, "gamedata.php?mode=rank&column=v0&order=ASC&get=v0&top=1",
                                    Bytes{}));
    };
    // With few rows, all 50 requests are answered, so the whole is exactly 50 times as long as
    // one.
    CHECK(rank(50).size() == 50 * rank(1).size());
    // Adds 20,000 rows at once with a recursive query, so that each ranking takes noticeably
    // longer.
    world.service.players.Ask(
        "WITH RECURSIVE some(id) AS (VALUES (1) UNION ALL SELECT id + 1 FROM some WHERE id < "
        "20000) INSERT INTO player_rows (friendid, number) SELECT id, 9 FROM some");
    // The batch now stops after a few requests. The size is compared with a single answer because
    // the length of that may have changed, too.
    CHECK(rank(50).size() < 5 * rank(1).size());

    // If one player has used all names of counters, others can still count.
    std::string names;
    // Builds "a0+1,a1+1" and so on up to a599, which is 100 names more than the table takes.
    for (int i = 0; i < 600; i++) names += fmt::format("{}a{}+1", i ? "," : "", i);
    world.Get(maude, "counter.php" + MakeQuery("values", "boot+1"));
    world.Get(odo, "counter.php" + MakeQuery("values", names));
    world.Get(maude, "counter.php" + MakeQuery("values", "late+1,boot+1"));
    auto counters =
        world.service.players.Find("SELECT count(*), max(value) FROM counters WHERE userid = 0");
    // The counters of user id 0 end at 500. The maximum of 2 is "boot", counted once before and
    // once after Odo's 600 names, so a known counter goes on when the names are used up.
    CHECK(counters->Int(0) == 500);
    CHECK(counters->Int(1) == 2);

    // A player who moves saves and sends thanks many times uses only a little space.
    for (int i = 0; i < 110; i++) {
        std::string code = world.Get(odo, "migration.php?mode=start", Bytes{1});
        world.Get(odo, "migration.php?mode=complete&n=1" + MakeQuery("pw", code));
    }
    // Odo has started 113 moves by now, three above and 110 in this loop, but only 100 rows
    // remain.
    CHECK(world.service.players.Find("SELECT count(*) FROM moves")->Int() == 100);
    REQUIRE(world.Set(odo, IdOf(odo), "v0=1") == 0);
    REQUIRE(world.Set(maude, IdOf(odo), "v3=v3+1") == 0);
    // 61 seconds are just beyond the pause, so the second thanks is a new one. It still shares the
    // row of the first, because the key is the giver with the receiver.
    world.service.MoveClock(61'000);
    REQUIRE(world.Set(maude, IdOf(odo), "v3=v3+1") == 0);
    CHECK(world.service.players.Find("SELECT count(*) FROM thanks")->Int() == 1);

    // All IPv6 addresses of a household have the same beginning.
    for (auto [address, household] : {std::pair("2001:db8:1:2:3:4:5:6", "2001:db8:1:2::"),
                                      {"2001:db8:1:2::9", "2001:db8:1:2::"},
                                      {"::ffff:1.2.3.4", "::ffff:1.2.3.4"},
                                      {"1.2.3.4", "1.2.3.4"}})
        CHECK(service::HouseholdOf(address) == household);

    // Players cannot read what others have sent to translators.
    world.Get(maude, "com/cgi/langpack.php?mode=set&file=a&hash=1", Bytes{1});
    // The name asks for Maude's file by her friend id. Odo gets an error instead of the byte that
    // she sent.
    CHECK(world.Code(odo, "com/cgi/getImgData.php" + MakeQuery("img", maude.friendId + "/a")) ==
          ErrorCode::ERROR_NG);
}

TEST_CASE("opponents have a similar rank and if possible the same country; new players first") {
    Players world;
    Identity me = world.Join("Maude");
    struct Player {
        const char *name, *country;
        int rank;
        bool hasTeam;
    };
    std::vector<Identity> players;
    // The first player fits the search below in all respects. The others differ: no team, a
    // different rank that still fits, a rank outside 1 to 5, and another country.
    for (const Player& player : std::initializer_list<Player>{{"old", "JP", 3, true},
                                                              {"none", "JP", 3, false},
                                                              {"new", "JP", 4, true},
                                                              {"strong", "JP", 9, true},
                                                              {"far", "DE", 3, true}}) {
        // The reference is used only until the end of the round, since the next emplace_back may
        // move the elements.
        Identity& who = players.emplace_back(world.Join(player.name, player.country));
        REQUIRE(world.Set(who, IdOf(who),
                          fmt::format("v4={},is_alive=1,reg_friend=1{}", player.rank,
                                      player.hasTeam ? ",d2=team" : "")) == 0);
        // A minute between the players gives them different times, so that "new" is really newer
        // than "old".
        world.service.MoveClock(60'000);
    }
    auto search = [&](int count) {
        std::string answer = world.Get(
            me, "gamedata.php?mode=search&get=t_user.name" +
                    MakeQuery("where", "pid=25, is_alive=1, reg_friend=1, d2=1, country=JP") +
                    "&value=v4,3&low=1&high=5" + MakeQuery("count", count));
        // The stream reads from these bytes, so they must outlive the loop.
        Bytes bytes(answer.begin(), answer.end());
        std::string names;
        for (InputStream in(bytes); in.Available() > 0;) {
            // Each entry has 12 bytes before the name, which do not matter here.
            in.Skip(12);
            names += StreamUtil::ReadString(in) + " ";
        }
        return names;
    };
    // Both have a fitting rank and country, and the newer one comes first.
    CHECK(search(2) == "new old ");
    // When more are wanted, the search goes beyond the limits: first to another rank in the same
    // country, then to another country. "none" is absent even so, because a team is always
    // required.
    CHECK(search(9) == "new old strong far ");
}

TEST_CASE("friends can be found, requested and removed") {
    Players world;
    Identity maude = world.Join("Maude"), odo = world.Join("Odo");
    // The request is built from a verb, so "apply" calls friend/friend_apply.php. `who` sends it
    // and `whom` is the player it names.
    auto ask = [&](const Identity& who, const char* what, const Identity& whom) {
        return world.Code(who, fmt::format("friend/friend_{}.php", what) +
                                   MakeQuery("friendid", whom.friendId) + "&max=30");
    };
    // Names with characters that are used in lists or are invisible.
    for (const char* name : {"a|b", "a\u200B", "\u202Eab", "\u3000", "a\u0085"}) {
        CAPTURE(name);
        CHECK(world.Code(maude, "friend/regist_friend.php" + MakeQuery("name", name)) ==
              kRefusedValue);
    }
    // A request to oneself gets the same answer as an id that nobody has.
    CHECK(ask(maude, "apply", maude) == ErrorCode::ERROR_FRIEND_SEARCH_NOT_FOUND);
    CHECK(ask(odo, "approve", maude) == ErrorCode::ERROR_FRIEND_FAILE_APPROBE);
    CHECK(ask(maude, "apply", odo) == 0);
    CHECK(ask(maude, "apply", odo) == ErrorCode::ERROR_FRIEND_ALREADY_APPLY);
    // The list contains open requests, too. Names in it are encoded so that a "|" cannot split
    // them; "%4D%61" is the beginning of "Maude".
    CHECK(world.Get(odo, "friend/friend_get.php").starts_with(maude.friendId + "|%4D%61"));
    CHECK(ask(odo, "approve", maude) == 0);
    // The request is gone after the first approval, but the two are friends, so the second
    // approval also succeeds.
    CHECK(ask(odo, "approve", maude) == 0);  // the answer was lost
    CHECK(ask(odo, "apply", maude) == ErrorCode::ERROR_FRIEND_ALREADY_FRIEND);
    CHECK(StringUtil::Split(world.Get(maude, "friend/friend_get.php"), "|").at(2) == "3");
    // Refusing someone who is already a friend ends the friendship, and it disappears from the
    // other player's list as well.
    CHECK(ask(maude, "refuse", odo) == 0);
    CHECK(world.Get(odo, "friend/friend_get.php") == "");

    // Two players who ask each other are friends. Nobody can have more than thirty.
    CHECK(ask(maude, "apply", odo) == 0);
    // Each guest asks Maude first, so her own request makes them friends at once. This works 30
    // times, and the 31st finds her list full.
    for (int i = 0; i < 31; i++) {
        Identity other = world.Join("Guest");
        int full = i < 30 ? 0 : ErrorCode::ERROR_FRIEND_FULL;
        ask(other, "apply", maude);
        CHECK(ask(maude, "apply", other) == full);
    }
    // Odo has no friends at this point, but Maude's list is full, and an approval needs room on
    // both sides.
    CHECK(ask(odo, "approve", maude) == ErrorCode::ERROR_FRIEND_FULL);

    // Thirty requests can be open. Those without an answer make room after a month.
    for (int i = 0; i < 30; i++) CHECK(ask(odo, "apply", world.Join("Guest")) == 0);
    Identity last = world.Join("Guest");
    CHECK(ask(odo, "apply", last) == ErrorCode::ERROR_FRIEND_APPLY_FULL);
    // Time is moved by 31 days, so all thirty requests are older than a month and no longer count.
    world.service.MoveClock(31 * service::kDay * 1000);
    CHECK(ask(odo, "apply", last) == 0);
}

TEST_CASE("the defender gets each match once") {
    Players world;
    Identity maude = world.Join("Maude"), odo = world.Join("Odo"), finn = world.Join("Finn");
    // Sends a match against Maude with an "n" chosen by the test, so that a lost answer and a
    // second match can be told apart.
    auto add = [&](const Identity& who, int64_t score, const std::string& n) {
        return world.Code(who,
                          "arena_log.php?mode=add" + MakeQuery("friendid", who.friendId) +
                              MakeQuery("vs_friendid", maude.friendId) + "&key=-99&result=1" +
                              MakeQuery("info", "cn|Maude,3\nrs|1,0") +
                              MakeQuery("my_score", score) + "&vs_score=-5" + MakeQuery("n", n),
                          Bytes{1, 2, 3});
    };
    // One score is too high and the other is the lowest 64-bit number. Both use "n" 0, which does
    // not disturb the later requests, because a refused request leaves no saved answer.
    for (int64_t score : {int64_t(1'000'000), INT64_MIN})
        CHECK(add(odo, score, "0") == kRefusedValue);
    CHECK(add(odo, 12, "1") == 0);
    // The same "n" gets the saved answer, so this adds no second match to the list below.
    CHECK(add(odo, 12, "1") == 0);                    // the answer was lost
    // A new "n" makes this a new match, but the same two players have to wait for 60 seconds.
    CHECK(add(odo, 12, "2") == ErrorCode::ERROR_NG);  // within a minute
    // Finn may use "1" as well, because answers are kept by user id and "n" together. The pause
    // does not concern him either, since it applies to a pair of players.
    CHECK(add(finn, 9, "1") == 0);
    auto list = [&](int64_t since) {
        std::string answer =
            world.Get(maude, "arena_log.php?mode=list" + MakeQuery("friendid", maude.friendId) +
                                 MakeQuery("time", since));
        Bytes bytes(answer.begin(), answer.end());
        // The six numbers of a match in the order of the answer. The test uses the first as the
        // other player's id and the last as a time.
        std::vector<std::array<int, 6>> matches;
        for (InputStream in(bytes); in.Available() > 0;) {
            in.Skip(4);
            auto& match = matches.emplace_back();
            for (int& value : match) value = in.Get<int32_t>();
            // The name in the log is the one known to the service.
            std::string name = match[0] == IdOf(odo) ? "Odo" : "Finn";
            CHECK(StreamUtil::ReadString(in) == "cn|" + name + ",3\nrs|1,0");
        }
        return matches;
    };
    auto matches = list(0);
    // Three accepted answers, but two matches: the repeated request of Odo was not carried out
    // again.
    REQUIRE(matches.size() == 2);
    CHECK(matches[0][0] == IdOf(odo));
    CHECK(matches[0][2] == 0);   // he won, so she lost
    CHECK(matches[0][3] == -5);  // her points come first
    CHECK(matches[0][4] == 12);
    // The last number of a match can be sent back as `time` to get only what came after it. After
    // Odo's match that is just Finn's.
    CHECK(list(matches[0][5]).size() == 1);
}

TEST_CASE("the score of the day gives a place in the ranking") {
    Players world;
    // Counts whole days from a fixed start. A time 100,000 seconds after it is in day 1, because
    // 100,000 / 86,400 is rounded down.
    int64_t day = (world.service.NowMs() / 1000 - 1'522'508'400) / service::kDay;
    auto ask = [&](const Identity& who, const char* what, int64_t score = -1) {
        std::optional<Bytes> body;
        OutputStream out;
        out.Put(score);
        // The default score of -1 stands for a request without a body, which is what "get" sends.
        if (score >= 0) body = std::move(out).ToByteArray();
        return world.Get(who,
                         fmt::format("battle_score/{}_battle_score_ranking.php", what) +
                             MakeQuery("friendid", who.friendId) + MakeQuery("daynum", day),
                         body);
    };
    Identity maude = world.Join("Maude"), odo = world.Join("Odo"), finn = world.Join("Finn");
    // Three scores of one day, with the best in the middle: the ranking below shows 80, so neither
    // the last nor the sum counts.
    for (int64_t score : {50, 80, 60}) CHECK(ask(maude, "set", score) == "1");
    ask(odo, "set", 80);
    ask(finn, "set", 10);
    // The ranking of a day stays empty until that day is over.
    CHECK(ask(maude, "get") == "");
    // `day` keeps its old value, so the requests below ask about the day before.
    world.service.MoveClock(service::kDay * 1000);
    CHECK(ask(maude, "get") == "1|80|3");
    CHECK(ask(odo, "get") == "1|80|3");
    // The answer is place, score and number of players. Maude and Odo share place 1 with 80
    // points, so Finn is third and not second.
    CHECK(ask(finn, "get") == "3|10|3");
    CHECK(ask(finn, "set", 99) == "");  // the day of this score is over
}

TEST_CASE("a save can be moved to one other device") {
    Players world;
    Identity old = world.Join("Maude"), first = world.Join("first"), second = world.Join("second");
    // `mode` is put into the address as it is, so a call can add an "n" to it, as in
    // "complete&n=a".
    auto ask = [&](const Identity& who, const std::string& mode, const std::string& code) {
        return world.Get(who, "migration.php?mode=" + mode + MakeQuery("pw", code));
    };
    Bytes save{1, 2, 3};
    std::string code = world.Get(old, "migration.php?mode=start", save);
    CHECK(code.size() == 12);
    CHECK(ask(first, "state", code) == "0");
    // Reading does not use up the code: another device can read the same save until one of them
    // completes the move.
    CHECK(ask(first, "read", code) == "\x01\x02\x03");
    CHECK(ask(second, "read", morvo::StringEx::ToUpperCase(code)) == "\x01\x02\x03");  // as typed
    CHECK(ask(first, "complete&n=a", code) == "1");
    CHECK(ask(first, "complete&n=a", code) == "1");  // the answer was lost
    // The first device has completed the move, so the second gets -1 and must not go on with this
    // save.
    CHECK(ask(second, "complete&n=b", code) == "-1");
    CHECK(ask(old, "cancel", code) == "1");  // too late: the old device stays closed
    CHECK(world.Code(second, "migration.php?mode=read&pw=" + code) == ErrorCode::ERROR_READ_FILE);

    code = world.Get(old, "migration.php?mode=start", save);
    // Only the player who started a move can cancel it, even if another one knows the code.
    CHECK(world.Code(first, "migration.php?mode=cancel&pw=" + code) == kRefusedValue);
    CHECK(ask(old, "cancel", code) == "-1");
    // A cancelled move cannot be completed, so the save does not end up on two devices.
    CHECK(ask(first, "complete&n=c", code) == "-1");

    code = world.Get(old, "migration.php?mode=start", save);
    // One second more than a week, so the code has just expired.
    world.service.MoveClock((service::kWeek + 1) * 1000);
    CHECK(ask(first, "complete&n=d", code) == "-1");
    CHECK(ask(old, "state", "nothing") == "-1");
}

TEST_CASE("support can give back a backup") {
    Players world;
    Identity maude = world.Join("Maude");
    // Without a backup there is no code to give out, and the result is empty.
    CHECK(service::GiveBack(world.service, IdOf(maude)) == "");
    world.Get(maude, "savedata.php?mode=set", Bytes{0, 0, 0, 1, 7, 0, 0, 0, 1, 8});
    std::string code = service::GiveBack(world.service, IdOf(maude));
    auto ask = [&](service::Pairs pairs) { return service::SupportFile(world.service, pairs, ""); };
    // The file has 17 bytes: the 7 that the next check reads, and the 10 of the save that was sent
    // above.
    CHECK(ask({{"load", code + ".bin"}, {"size", "1"}}) == "17");
    CHECK(ask({{"load", code + ".bin"}, {"pos", "0"}, {"len", "7"}}) ==
          std::string("save0\x02\xFF", 7));
    // No file has this name, which gives the same error as one that was deleted.
    CHECK(ask({{"load", "save.bin"}, {"size", "1"}}) == "NG\n-200");
    ask({{"delete", code + ".bin"}});
    CHECK(ask({{"load", code + ".bin"}, {"size", "1"}}) == "NG\n-200");
}
