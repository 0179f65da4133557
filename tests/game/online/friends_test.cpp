/*
 * Plays one player against a service that runs inside the test and checks friends, their
 * characters, gifts, thanks and support files from both sides. Requests come from static methods
 * such as MyFriend::CgiGetFriendList and go out through Neighbours::Ask, while online.others acts
 * for the other players and opens the service's tables, so that errors can be staged there. A
 * fetched friend list takes effect in the game when it is passed to MyFriend::RefreshFriendList,
 * and fetched characters when they go to GameFriendManager. Both are singletons that outlive a
 * test case, which is why cases empty them with Load({}), Read({}) or ForgetFriends.
 */
#include <doctest/doctest.h>

#include "game/ai/character_factories.h"
#include "game/combat/team.h"
#include "game/common/records.h"
#include "game/common/save_keys.h"
#include "game/data/param.h"
#include "game/economy/facility_buttons.h"
#include "game/economy/holdings.h"
#include "game/ecs/components/equip_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/fixture/friends.h"
#include "game/fixture/neighbours.h"
#include "game/fixture/stage.h"
#include "game/online/game_friend.h"
#include "game/online/game_network.h"
#include "game/online/my_friend.h"
#include "game/online/support.h"
#include "game/progress/pvp_battle_system.h"
#include "game/screens/online/hidden_screens.h"
#include "game/screens/online/open.h"
#include "game/screens/people/open.h"
#include "game/screens/screen_types.h"
#include "game/view/button_ids.h"
#include "io/property.h"
#include "io/record_store.h"
#include "io/stream_util.h"

using namespace game;

TEST_CASE("friends can be requested, found and counted") {
    Realm realm;
    Neighbours online;
    MyFriend& me = MyFriend::GetInstance();
    me.Load({});
    // Names on the player's side end with a \b. The service stores them without it, and a name
    // that is read back, such as Maude's below, has it again.
    me.SetFriendName("Ada\b");
    REQUIRE(online.Ask(MyFriend::CgiRegistFriend("Ada\b", 10)));
    Identity maude = online.others.Join("Maude");
    auto found = online.Ask(MyFriend::CgiSearchFriend(std::stoi(maude.friendId)));
    REQUIRE(found);
    CHECK(found->name == "Maude\b");
    // For a player with a name, an unknown number gives an empty result and no exception. Without
    // a name, the same request throws, as a later test case checks.
    CHECK(!online.Ask(MyFriend::CgiSearchFriend(1)));

    // The query names this player as the target, so Maude is the one who asks, and her request
    // appears in this player's applyList.
    std::string id = MakeQuery("friendid", MyFriend::GetFriendID());
    CHECK(online.others.Code(maude, "friend/friend_apply.php" + id) == 0);
    me.RefreshFriendList(online.Ask(MyFriend::CgiGetFriendList()));
    REQUIRE(me.applyList().size() == 1);
    CHECK(online.Ask(MyFriend::CgiApproveFriend(me.applyList()[0].friendId)));
    // The approval happens in the service, so the list is fetched again before the request can be
    // expected to have moved from applyList to the friends.
    me.RefreshFriendList(online.Ask(MyFriend::CgiGetFriendList()));
    CHECK(me.applyList().empty());
    CHECK(me.IsFriend(std::stoi(maude.friendId)));
    CHECK(me.GetPlayBonus() == 1);  // her 60 minutes count once
    me.RefreshFriendList(online.Ask(MyFriend::CgiGetFriendList()));
    CHECK(me.GetPlayBonus() == 1);
    // The number is her total and not an addition: 60 minutes before and 80 more make 140.
    online.others.Get(maude, "friend/regist_friend.php&m=140");  // she plays 80 minutes more
    // The first refresh brings the new minutes and the second brings the same total again. The
    // bonus must grow from 1 to 3 and then stay there, so minutes that are already counted must be
    // remembered.
    for (int i = 0; i < 2; i++) me.RefreshFriendList(online.Ask(MyFriend::CgiGetFriendList()));
    CHECK(me.GetPlayBonus() == 3);

    // The service tells her how long this player has played.
    me.Saved(MyFriend::FRISAVEI_MINUTE_MY) = 25;
    // The answer is not used here. The request itself carries the 25 minutes to the service, where
    // Maude's own request then finds them.
    online.Ask(MyFriend::CgiGetFriendList());
    // Maude has one friend, so the fourth field of her answer belongs to this player.
    CHECK(StringUtil::Split(online.others.Get(maude, "friend/friend_get.php"), "|").at(3) == "25");

    Bytes saved = me.Write();
    // Loading empty data first makes the player unregistered again, so the name and the bonus
    // checked below can come only from the saved bytes.
    me.Load({});
    CHECK(!me.CheckRegistFriend());
    me.Load(saved);
    CHECK(me.GetFriendName() == "Ada\b");
    CHECK(me.GetPlayBonus() == 3);
    CHECK(!me.IsReceived());
}

TEST_CASE("a player keeps the name after a change to another service") {
    Realm realm;
    Neighbours online;
    MyFriend::GetInstance().Load({});
    MyFriend::GetInstance().SetFriendName("Ada\b");
    auto& tables = online.others.service.players;
    // A row with this name makes the service refuse requests and give the value as the reason.
    // Deleting the row opens the service again.
    tables.Ask("INSERT INTO settings VALUES ('maintenance', 'Painting')");
    CHECK_THROWS(online.Ask(MyFriend::CgiGetFriendList()));  // the service refuses the name
    tables.Ask("DELETE FROM settings WHERE name = 'maintenance'");
    // No registration is requested in this test case. The name set above must reach the service
    // along with the request for the list, and the refusal before must not have used up that
    // chance.
    online.Ask(MyFriend::CgiGetFriendList());
    CHECK(online.others.service.players.Find("SELECT name FROM players")->Text() == "Ada");
    MyFriend::GetInstance().Load({});
}

TEST_CASE("a player needs a name before meeting others") {
    Stage stage;
    Neighbours online;
    MyFriend::GetInstance().Load({});
    Entity& board = *Worlds::Instance().Main.CreateHuman({.job = 2, .at = Location(5, 5)});
    // The board leads to the other players, so without a name the button has to bring up the
    // introduction first.
    PressFacilityButton(ButtonIds::RankingBoard, board);
    stage.Wait();
    CHECK(stage.Shows("Before we begin"));
    stage.Leave();

    MyFriend::GetInstance().SetFriendName("Little Jill Fitt\b");  // too long for a name
    stage.Open(CreateNickname());
    stage.Tap("OK");
    CHECK(stage.Shows("Please make it shorter"));
    stage.Leave();

    MyFriend::GetInstance().SetFriendName("Ada\b");
    // The argument creates the screen that follows once the name is accepted. The nickname screen
    // is made while the name is still set, so it keeps Ada as its text after the next line empties
    // the stored name.
    stage.Open(CreateNickname(CreateBattleScoreHistory));
    MyFriend::GetInstance().SetFriendName("");  // as if the player had typed it
    Jobs::SetImmediate(true);
    auto& tables = online.others.service.players;
    tables.Ask("INSERT INTO settings VALUES ('maintenance', 'Painting')");
    stage.Tap("OK");
    stage.Press(KEY_SELECT);  // closes the message with the reason
    stage.Wait();
    // The refused attempt must leave the nickname screen open, so that the same text can be sent
    // again with the second tap.
    CHECK(stage.Shows("OK"));
    tables.Ask("DELETE FROM settings WHERE name = 'maintenance'");
    stage.Tap("OK");
    Jobs::SetImmediate(false);
    // Stops the test case if no screen is open, because the next line reads through the pointer.
    REQUIRE(stage.top());
    CHECK(stage.top()->type_ == TYPE_BATTLE_SCORE_HISTORY);
    stage.Leave();
    MyFriend::GetInstance().Load({});
}

TEST_CASE("a character that is sent to a friend has the same values there") {
    Realm realm;
    Neighbours online;
    Entity& sent =
        *realm.world.CreateHuman({.job = 2, .at = Location(5, 5), .gender = 1, .level = 7});
    sent.equip().SetEquipData(EquipComponent::SLOT_WEAPON, 3, false);
    // A negative value shows that the sign survives the way through the upload and back.
    constexpr int kForever = -1;
    Param::SetValue(&sent, Param::Life, kForever, true);
    REQUIRE(online.Ask(GameNetwork::UpdateUserGameData(&sent)));

    // The player fetches the row that was just uploaded under the own number, so the character
    // passes through the service without a second player.
    int self = MorvoService::GetInstance().GetFriendIdInt();
    auto rows = online.Ask(GameFriendManager::RefreshGameData({self}, "t_user.name,v0,d0", true));
    auto friends = GameFriendManager::ReadFriends(rows);
    REQUIRE(friends.size() == 1);
    Entity& guest = friends[0]->GetFriendCharaEntity();
    CHECK(guest.human().jobId == 2);
    CHECK(guest.human().gender == 1);
    CHECK(guest.equip().dataIds == sent.equip().dataIds);
    CHECK(Param::GetValue(&guest, Param::Life) == kForever);
    // Level and stored maximum are compared as well as the job and the equipment, since equal ids
    // alone would not show that the character is equally strong.
    CHECK(guest.parameter()[Param::Attack].level() == sent.parameter()[Param::Attack].level());
    CHECK(guest.parameter()[Param::HP].storedMaxValue() ==
          sent.parameter()[Param::HP].storedMaxValue());

    GameFriendManager& manager = GameFriendManager::GetInstance();
    manager.TakeFriends(rows);
    Bytes saved = manager.Write();
    // Emptying the manager first proves that the friend found afterwards comes from the saved
    // bytes and not from TakeFriends.
    manager.Read({});
    CHECK(!manager.GetGameFriend(self));
    manager.Read(saved);
    REQUIRE(manager.GetGameFriend(self));
    CHECK(manager.GetGameFriend(self)->GetFriendCharaEntity().human().jobId == 2);
    manager.Read({});

    // Data from other players is checked before it is used.
    Identity odo = online.others.Join("Odo");
    // Empty data, a single character and 40 characters that are no character data. The service
    // stores all three without complaint, so ReadFriends has to leave out the row, and it must do
    // so without an exception.
    for (const char* data : {"", "x", "0123456789012345678901234567890123456789"}) {
        REQUIRE(online.others.Set(odo, std::stoi(odo.friendId), std::string("d0=") + data) == 0);
        auto row = online.Ask(
            GameFriendManager::RefreshGameData({std::stoi(odo.friendId)}, "v0,d0", false));
        CHECK(GameFriendManager::ReadFriends(row).empty());
    }
    // Starts from a complete upload, so the 5 * 4 = 20 bytes cut from the end and the changed last
    // byte are the only reasons for ReadFriends to leave the row out.
    Bytes bare = GameFriend::UploadSerialize(sent);
    bare.resize(bare.size() - 5 * sizeof(int32_t));  // the levels of the equipment …
    bare.back() = 0;                                 // … are missing
    GameDataRecord row(7, 0);
    row.Add("d0", bare);
    CHECK(GameFriendManager::ReadFriends({.rows = {row}}).empty());
}

TEST_CASE("invalid numbers of one player do not hide other players") {
    Realm realm;
    // Commas separate the players and bars separate number, name, state and minutes. The first
    // player's minutes do not fit into an int and the second's are no number, yet both entries
    // must stay in the list.
    auto friends = Friend::ReadList("7|%4D|3|99999999999|9,8|%4F|1|much|,9|%41|3|60|9");
    REQUIRE(friends.size() == 3);  // the second request can still be refused
    CHECK(friends[1].state == Friend::STATE_APPLY);
    CHECK(friends[2].minute == 60);

    Entity& sent =
        *realm.world.CreateHuman({.job = 2, .at = Location(5, 5), .gender = 1, .level = 7});
    GameFriendManager::Rows rows;
    // Here a number that does not fit costs the whole row, unlike in the list above. Both rows
    // carry the friend number 7, so the rank of 3 is what tells that the second row is the one
    // that remained.
    for (const char* number : {"99999999999", "3"}) {
        GameDataRecord& row = rows.rows.emplace_back(7, 0);
        for (const char* name : {"v0", "v4"}) row.Add(name, number);
        row.Add("d0", GameFriend::UploadSerialize(sent));
        // ReadOpponents gets the same rows as ReadFriends, so each row holds a team in d2 besides
        // the character in d0.
        row.Add("d2", TeamMember(&sent, {&sent}).UploadSerialize());
    }
    REQUIRE(GameFriendManager::ReadFriends(rows).size() == 1);
    CHECK(GameFriendManager::ReadFriends(rows)[0]->rank == 3);
    auto opponents = realm.world.system<PvPBattleSystem>().ReadOpponents(rows);
    REQUIRE(opponents.size() == 1);
    CHECK(opponents[0].battleRank == 3);
}

TEST_CASE("the character for friends changes only after the service has accepted it") {
    Stage stage;
    Neighbours online;
    Entity& ida = *Worlds::Instance().Main.CreateHuman({.job = 2, .at = Location(5, 5)});
    ida.AddResident({});
    service::Database& tables = online.others.service.players;
    // The failing pass has to come first: it creates the trigger that the second pass drops, and
    // it runs while no helper is chosen yet, so a helper set too early would be noticed.
    for (bool takes : {false, true}) {
        tables.Ask(takes ? "DROP TRIGGER forgets"
                         : "CREATE TRIGGER forgets AFTER UPDATE ON player_rows BEGIN DELETE FROM "
                           "player_rows; END");
        stage.Open(CreateResidentProfile(&ida, {.ctrl = RESIDENT_CTRL_FRIEND_DECIDE}));
        Jobs::SetImmediate(true);
        stage.Tap("Confirm");
        Jobs::SetImmediate(false);
        CHECK((FindHelper(ida.world()) == &ida) == takes);
        stage.Leave();
    }
    // Clears the choice of Ida that the second pass has saved.
    AppData::Saved(AppData::SAVEL_HELPER_ENTITY_ID) = 0;
}

TEST_CASE("friends are not removed because of errors in the service") {
    Realm realm;
    Neighbours online;
    MyFriend& me = MyFriend::GetInstance();
    me.Load({});
    REQUIRE(online.Ask(MyFriend::CgiRegistFriend("Ada\b", 10)));
    // Joins a player, makes the friendship without request and approval, and returns the new
    // friend's number. Setting v0 gives the friend a row in the service, which the refresh below
    // needs for its answer.
    auto befriend = [&](const char* name) {
        Identity who = online.others.Join(name);
        std::string ask = "debug/debug_become_friend.php";
        ask += MakeQuery("targetFriendid", MyFriend::GetFriendID());
        REQUIRE(online.others.Code(who, ask) == 0);
        REQUIRE(online.others.Set(who, std::stoi(who.friendId), "v0=1") == 0);
        return who.friendId;
    };
    std::string odo = befriend("Odo"), maude = befriend("Maude");
    // Counts the friends from a newly fetched list, so the result shows what the service still
    // knows and not what this side remembers.
    auto friends = [&] {
        me.RefreshFriendList(online.Ask(MyFriend::CgiGetFriendList()));
        return me.friendList().size();
    };
    REQUIRE(friends() == 2);
    service::Database& tables = online.others.service.players;
    // Without its table the service cannot look up any row. It must report an error and must not
    // take the missing rows for friends who are gone, so both friendships are still there once the
    // name is restored.
    tables.Ask("ALTER TABLE player_rows RENAME TO lost");
    CHECK_THROWS(online.Ask(GameFriendManager::CgiRefreshFriend(true)));
    tables.Ask("ALTER TABLE lost RENAME TO player_rows");
    CHECK(friends() == 2);

    // The row of Odo is too large for the service, and it cannot end this friendship either. Maude
    // must still be in the answer.
    tables.Ask("INSERT INTO player_data VALUES (?, 0, 'd0', zeroblob(12000000))", std::stoi(odo));
    // Makes each removal of a friendship fail inside the database, so the service has to get past
    // that error and still answer with the rows it can send.
    tables.Ask("CREATE TRIGGER stays BEFORE DELETE ON friends BEGIN SELECT RAISE(ABORT, ''); END");
    auto rows = online.Ask(GameFriendManager::CgiRefreshFriend(true)).rows;
    REQUIRE(rows.size() == 1);
    CHECK(rows[0].friendId == std::stoi(maude));
    tables.Ask("DROP TRIGGER stays");
    // With the trigger gone, the friendship with Odo can end. The answer says so in hasRefused,
    // and the next list holds Maude alone.
    CHECK(online.Ask(GameFriendManager::CgiRefreshFriend(true)).hasRefused);
    CHECK(friends() == 1);
    me.Load({});
}

TEST_CASE("a player who asks somebody with the same wish hears that they are friends now") {
    Stage stage;
    Neighbours online;
    MyFriend& me = MyFriend::GetInstance();
    me.SetFriendName("Ada\b");
    REQUIRE(online.Ask(MyFriend::CgiRegistFriend("Ada\b", 10)));
    Identity maude = online.others.Join("Maude");
    std::string self = MakeQuery("friendid", MyFriend::GetFriendID());
    // Maude asks first, so the tap below meets her waiting request and must make both players
    // friends at once, with no approval in between.
    REQUIRE(online.others.Code(maude, "friend/friend_apply.php" + self) == 0);
    stage.Open(CreateFriendApply({.friendId = std::stoi(maude.friendId), .name = "Maude\b"}));
    Jobs::SetImmediate(true);
    stage.Tap("Ask");
    Jobs::SetImmediate(false);
    CHECK(stage.Shows("your friend now!"));
    stage.Leave();
    me.Load({});
}

// Returns the number of another player, who has sent a character and is a friend now.
static int FindFriend(Neighbours& online, const std::string& name) {
    // The player is registered first, because the friendship further down is made with this
    // player's number.
    REQUIRE(online.Ask(MyFriend::CgiRegistFriend("Ada\b", 10)));
    Identity other = online.others.Join(name);
    int id = std::stoi(other.friendId);
    GameDataRecord row(id, 0);
    row.Add("d0", GameFriend::UploadSerialize(
                      *Worlds::Instance().Main.CreateHuman({.job = 2, .at = Location(5, 5)})));
    REQUIRE(online.others.Code(other, "gamedata.php?mode=set", Players::Body(row)) == 0);
    REQUIRE(online.others.Code(other, "debug/debug_become_friend.php" +
                                          MakeQuery("targetFriendid", MyFriend::GetFriendID())) ==
            0);
    // Fills only the list in MyFriend. The characters are not passed to GameFriendManager here, so
    // screens opened afterwards have to fetch them.
    MyFriend::GetInstance().RefreshFriendList(
        online.Ask(MyFriend::CgiGetFriendList()));  // as at every start
    return id;
}

TEST_CASE("a new friend can be invited to the inn before the player has looked at the list") {
    Stage stage;
    Neighbours online;
    int id = FindFriend(online, "Maude");
    Jobs::SetImmediate(true);
    stage.Open(CreateFriendInvite(nullptr));
    Jobs::SetImmediate(false);
    // Opening the screen must have fetched the friend's character, since nothing before it did.
    CHECK(GameFriendManager::GetInstance().ContainsGameFriend(id));
    stage.Leave();
    ForgetFriends();
}

TEST_CASE("without the service, a player is not told that there are no friends and no strangers") {
    Stage stage;
    Neighbours online;
    MyFriend::GetInstance().Load({});
    online.others.service.players.Ask("INSERT INTO settings VALUES ('maintenance', 'Painting')");
    Jobs::SetImmediate(true);
    auto called = std::make_shared<std::vector<int>>();
    for (const SubFormRef& screen : {CreateTrialShopList(3, 0), CreateFriendInvite(nullptr),
                                     CreateFriendCallSelect(called, nullptr)}) {
        // Empties the stage before the next screen, so the reason that is checked belongs to the
        // screen just opened.
        stage.Leave();
        stage.Open(screen);
        CHECK(stage.Shows("Painting"));
        stage.Press(KEY_SELECT);
    }
    // Once the message is closed, no screen may remain that would show an empty list as if there
    // were nobody.
    CHECK_FALSE(stage.top());
    Jobs::SetImmediate(false);
}

TEST_CASE("thanks count once, also if their answer was lost") {
    Stage stage;  // has the data that stores the count
    Neighbours online;
    // Creates this player's row in the service, without a character. Odo's thanks are counted in
    // its v3.
    REQUIRE(online.Ask(GameNetwork::UpdateUserGameData(nullptr)));
    Identity odo = online.others.Join("Odo");
    int self = MorvoService::GetInstance().GetFriendIdInt();
    auto thank = [&](const char* n) {
        CHECK(online.others.Set(odo, self, "v3=v3+1", n) == 0);
        // Lets the pause pass on the service's clock after each thanks, so the repeated n=1 is
        // ignored for its number and not for coming too soon.
        online.others.service.MoveClock(service::kPause * 1000);
    };
    // The number n identifies one thanks. Sending 1, 1 and 2 stands for a retry after a lost
    // answer, and the count must be 2.
    for (const char* n : {"&n=1", "&n=1", "&n=2"}) thank(n);
    CHECK(online.Ask(GameNetwork::CollectHelperCount()) == 2);
    CHECK(online.Ask(GameNetwork::CollectHelperCount()) == 2);  // the realm was not saved
    // CollectHelperCount leaves the saved total alone, so its caller has to add the result. Until
    // then the same 2 are reported again; afterwards they count as received, and n=3 gives just 1.
    AppData::Saved(AppData::SAVEI_TOTAL_HELPER_COUNT) += 2;
    CHECK(online.Ask(GameNetwork::CollectHelperCount()) == 0);
    thank("&n=3");
    CHECK(online.Ask(GameNetwork::CollectHelperCount()) == 1);
    AppData::Saved(AppData::SAVEI_TOTAL_HELPER_COUNT) += 1;
    CHECK(online.Ask(GameNetwork::CollectHelperCount()) == 0);
}

TEST_CASE("friends bring diamonds, and each gift is received once") {
    Stage stage;
    Neighbours online;
    MyFriend& me = MyFriend::GetInstance();
    me.Load({});
    online.Ask(MyFriend::CgiRegistFriend("Ada\b", 10));
    for (const char* name : {"Maude", "Odo"})  // each of them has played for an hour
        REQUIRE(online.others.Code(online.others.Join(name),
                                   "debug/debug_become_friend.php" +
                                       MakeQuery("targetFriendid", MyFriend::GetFriendID())) == 0);
    me.RefreshFriendList(online.Ask(MyFriend::CgiGetFriendList()));
    int before = AppData::GetCoin();
    // Returns the gain since the start and not that of one offer, so a repeated offer that gives
    // nothing leaves the result unchanged.
    auto take = [&](const SubFormRef& offer) {
        stage.Open(offer);
        stage.Tap("Take them");
        stage.Leave();  // closes all remaining messages
        return AppData::GetCoin() - before;
    };
    // Two friends with 60 minutes each bring 3, although one such friend brought 1 in the first
    // test case, so the bonus is not simply one for each friend.
    CHECK(take(CreatePlayBonus()) == 3);
    CHECK(take(CreatePlayBonus()) == 3);
    // Each of the two new friends brings 7, so the gain rises from 3 to 3 + 14 = 17 and stays at
    // 17 when the offer is taken again.
    CHECK(take(CreateNewFriendBonus()) == 3 + 2 * 7);
    CHECK(take(CreateNewFriendBonus()) == 3 + 2 * 7);
    stage.Open(CreateNewFriendBonus());
    stage.Tap("Another day");
    CHECK(!stage.Shows("Another day"));
    me.Load({});
}

TEST_CASE("the list of requests shows a new request in place of an answered one") {
    Stage stage;
    Neighbours online;
    Jobs::SetImmediate(true);
    MyFriend& me = MyFriend::GetInstance();
    me.RefreshFriendList({.requests = {{.friendId = 7, .name = "Odo\b"}}});
    stage.Open(CreateFriendRequests());
    CHECK(stage.Shows("Odo"));
    // The new list is as long as the old one, so the open screen would miss the change if it
    // compared only the number of requests.
    me.RefreshFriendList({.requests = {{.friendId = 8, .name = "Maude\b"}}});
    stage.Wait();
    CHECK(stage.Shows("Maude"));
    CHECK(!stage.Shows("Odo"));
    me.Load({});
    Jobs::SetImmediate(false);
}

TEST_CASE("the name of another player stays as it is, also if it is a Japanese word of the game") {
    Stage stage;
    Neighbours online;
    Jobs::SetImmediate(true);
    const std::string name = "鉄";  // the game's texts translate it as iron
    // This name is set directly on the player's side and so brings its own \b. The second half
    // sends the plain name through the service and checks it on another screen.
    MyFriend::GetInstance().RefreshFriendList({.requests = {{.friendId = 7, .name = name + "\b"}}});
    stage.Open(CreateFriendRequests());
    CHECK(stage.Shows(name));
    stage.Leave();

    FindFriend(online, name);
    auto called = std::make_shared<std::vector<int>>();
    stage.Open(CreateFriendCallSelect(called, nullptr));
    CHECK(stage.Shows(name));
    stage.Leave();
    ForgetFriends();
    Jobs::SetImmediate(false);
}

TEST_CASE("a repaired realm is accepted as a plain save and in the format of support") {
    Stage stage;
    Bytes realm = Property().ToByteArray();
    OutputStream packed;
    // Seven bytes of header come before the realm in the format of support. The plain save starts
    // without them, so Support::Take has to tell the two apart.
    for (char byte : {'s', 'a', 'v', 'e', '0', '\2', '\0'}) packed.Write(byte);
    StreamUtil::WriteBytes(packed, realm);
    for (const Bytes& file : {realm, packed.ToByteArray()}) {
        // Overwrites the saved realm with a single byte before each pass. Otherwise the second
        // pass would find the result of the first and succeed even if Take stored nothing.
        RecordStore::WriteRecord(AppData::RS_SYSTEM, AppData::RSSYS_SAVE1, Bytes{1});
        Support::Take(file, true);
        CHECK(RecordStore::ReadRecord(AppData::RS_SYSTEM, AppData::RSSYS_SAVE1) == realm);
    }
}

TEST_CASE("a file can be sent to support, and a file from support is received once") {
    Stage stage;
    Neighbours online;
    // The address takes effect through Config::Init, so it must be set before the connection is
    // made. Both settings are undone at the end, because they would otherwise reach later test
    // cases.
    Config::PORTAL_SITE = online.address();
    Config::Init();
    MorvoService::ConnectFriendId();
    // One byte more than 1 MiB, 1,048,577 in all, so the save does not fit into one part and the
    // service must hold two rows for it. The parentheses matter: braces would make a list of two
    // bytes.
    Bytes save((1 << 20) + 1, 7);
    MorvoException error("a door is stuck");
    CHECK(online.Ask(Support::SpOut(save, "Ada", "It creaks", &error)));
    service::Database& saves = online.others.service.saves;
    CHECK(saves.Find("SELECT count(*) FROM reports WHERE file = 'save'")->Int() == 2);
    CHECK(saves.Find("SELECT data FROM reports WHERE file = 'info'")->Text().find("stuck") !=
          std::string::npos);

    saves.Ask("INSERT INTO files VALUES ('key 1', ?, ?)", online.others.service.NowMs() / 1000,
              service::Blob{"mended"});
    CHECK(online.Ask(Support::SpIn("key 1")) == Bytes{'m', 'e', 'n', 'd', 'e', 'd'});
    // The first request has used up the file, so the same key now gives empty data and no
    // exception.
    CHECK(online.Ask(Support::SpIn("key 1")).empty());
    Config::PORTAL_SITE.clear();
    Config::Init();
}

TEST_CASE("only a player with a name can meet strangers") {
    Realm realm;
    Neighbours online;
    MyFriend& me = MyFriend::GetInstance();
    me.Load({});
    // Without a name, looking for strangers quietly finds nobody, while requests that concern a
    // certain player throw.
    CHECK(online.Ask(GameNetwork::TrialFriendList(5)).empty());
    CHECK(!online.Ask(MyFriend::UpdateRandomFriend()));
    CHECK(!me.ExistRandomFriend());
    CHECK_THROWS_AS(online.Ask(MyFriend::CgiSearchFriend(1)), MorvoException);
    // The three methods share one signature, which lets the list hold them as function pointers.
    // Each request is built and sent within the check.
    for (auto ask :
         {MyFriend::CgiApplyFriend, MyFriend::CgiApproveFriend, MyFriend::CgiRefuseFriend})
        CHECK_THROWS_WITH(online.Ask(ask(1)), "the player has no name among others");

    Identity maude = online.others.Join("Maude");
    int id = std::stoi(maude.friendId);
    REQUIRE(online.others.Set(maude, id, "reg_friend=1") == 0);  // her character can help others
    REQUIRE(online.Ask(MyFriend::CgiRegistFriend("Ada\b", 10)));
    me.SetFriendName("Ada\b");
    CHECK(online.Ask(GameNetwork::TrialFriendList(5)).size() == 1);
    REQUIRE(online.Ask(MyFriend::UpdateRandomFriend()));
    // Maude is the only other player in the service, so the random choice has one possible result.
    CHECK(me.GetRandomFriend()->friendId == id);
    me.Load({});
}

TEST_CASE("the count of thanks can start again from zero") {
    Stage stage;
    Neighbours online;
    REQUIRE(online.Ask(GameNetwork::UpdateUserGameData(nullptr)));
    Identity odo = online.others.Join("Odo");
    int self = MorvoService::GetInstance().GetFriendIdInt();
    CHECK(online.others.Set(odo, self, "v3=v3+1", "&n=1") == 0);
    CHECK(online.Ask(GameNetwork::GetHelperCount()) == 1);
    // The reset happens in the service. The saved total of received thanks is not touched here,
    // unlike when thanks are collected.
    CHECK(online.Ask(GameNetwork::ResetHelperCount()));
    CHECK(online.Ask(GameNetwork::GetHelperCount()) == 0);
}

TEST_CASE("the longer a friend has played, the longer the pause after each help") {
    Realm realm;
    MyFriend& me = MyFriend::GetInstance();
    me.Load({});
    constexpr int kHour = 60;
    // The minutes played come from the list in MyFriend, so it must be filled before
    // GameFriendManager is asked for a pause.
    me.RefreshFriendList(
        {.friends = {{.friendId = 7, .minute = 0}, {.friendId = 8, .minute = 72 * kHour}}});
    GameFriendManager& friends = GameFriendManager::GetInstance();
    int64_t now = AppData::GetTimeMillis();
    // A friend with 0 minutes still needs 2 hours, and one with 72 * 60 = 4320 minutes needs 36.
    // The second pause is 36 * 60 * 60,000 = 129,600,000 milliseconds, which fits into an int
    // before it is added to the 64-bit time.
    for (auto [id, hours] : {std::pair(7, 2), std::pair(8, 36)}) {
        friends.SetFriendLastConquestTime(id, now);
        CHECK(friends.GetEstimatedConquestCooldownFinishTimeMillis(id) ==
              now + hours * kHour * 60'000);
    }
    friends.Read({});
    me.Load({});
}
