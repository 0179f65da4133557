/*
 * Follows the recommendations for other games from the text list to the save, and checks the bytes
 * meant for a companion app. A list is filtered by known games, language and weight while it is
 * read. In the larger test, list and banners go from the service through a refresh request into
 * LineupManager::Take, and Start then picks what is shown.
 */
#include "game/online/lineup.h"

#include <doctest/doctest.h>

#include <set>

#include "base/config.h"
#include "base/errors.h"
#include "base/text.h"
#include "game/common/system_save.h"
#include "game/fixture/neighbours.h"
#include "game/fixture/stage.h"
#include "game/online/my_divo.h"
#include "host/png.h"
#include "io/compressor.h"
#include "language/language.h"
#include "service/app_list.h"

using namespace game;

namespace {

// Games 7 and 8 are released.
Bytes KnownGames() {
    OutputStream list;
    list.Put(int32_t(1));
    StreamUtil::WriteString(list, "0,12\n7,5\n8,5");
    return std::move(list).ToByteArray();
}

}  // namespace

TEST_CASE("recommended games need a text in the player's language and a weight for this game") {
    Realm realm;
    AppList().Take(KnownGames());
    std::string here = std::to_string(Config::PID);
    // A text ends with pairs of game number and weight, where 0 is the default and a pair for this
    // game goes first. So 0,50 with a 0 for this game drops the entry, 0,0 with 20 keeps it, and
    // -1 leaves the default 50 in force.
    struct {
        std::string list, japanese, english;  // the numbers of the games found
    } cases[] = {
        {"7\tよい@pkg7@b@1@0,50", "7 ", "7 "},
        {"7\tよい@pkg7@b@1@0,50\tGood@pkg7@b@1@0,50\n8\tよい@pkg8@@0@0,5", "7 8 ", "7 "},
        {"7\tよい@pkg7@b@1@0,-5", "", ""},
        {"7\tよい@pkg7@b@1@0,50&" + here + ",0", "", ""},
        {"7\tよい@pkg7@b@1@0,0&" + here + ",20", "7 ", "7 "},
        {"7\tよい@pkg7@b@1@0,50&" + here + ",-1", "7 ", "7 "},
        {here + "\tよい@pkg7@b@1@0,50", "", ""},
        {"7\t@pkg7@b@1@0,50", "", ""},
        {"9\tよい@pkg9@b@1@0,50", "", ""},  // not released yet
    };
    auto found = [](const std::string& list) {
        std::string ids;
        for (const LineupData& lineup : LineupManager::ReadList(list))
            ids += std::to_string(lineup.gameId_) + " ";
        return ids;
    };
    for (const auto& c : cases) {
        CAPTURE(c.list);
        // ReadList chooses the text while it parses, so the same list must be read again after a
        // change of language.
        Language::Set(Language::JAPANESE);
        CHECK(found(c.list) == c.japanese);
        Language::Set(Language::ENGLISH);
        CHECK(found(c.list) == c.english);
    }
    // The rows above merely lose a game, but a damaged line makes the whole list fail.
    CHECK_THROWS(found("-1\tよい@pkg7@b@1@0,50"));
    CHECK_THROWS(found("32767\tよい@pkg7@b@1@0,50"));  // a save cannot store this number
    CHECK_THROWS(found("7\tよい@pkg7"));
    CHECK_THROWS(found("7\tよい@pkg7@../../rs/b@1@0,50"));
}

TEST_CASE("a newer list is loaded with its banners, and the games are shown in turn") {
    Stage stage;
    AppList().Take(KnownGames());
    Neighbours online;
    auto put = [&](const char* name, const Bytes& data, const char* time = "") {
        online.others.service.players.Ask("INSERT INTO house_files VALUES (?, ?, ?)", name, time,
                                          service::Blob{AsText(data)});
    };
    std::string list = "7\tよい@pkg7@b@1@0,50\n8\tよい@pkg8@@1@0,50";
    put("lineup.bin", Compressor::Compress(Bytes(list.begin(), list.end())), "monday");
    // The file name joins the game's number and the third field of its text: 7 and b give
    // gm7b.png, 8 and an empty field give gm8.png.
    Bytes banner = EncodePng({1, 1, {0xFF00FF00}});
    put("gm7b.png", banner);

    LineupManager::Take(online.Ask(LineupManager::CgiRefresh()));
    LineupManager early;
    early.Start();
    REQUIRE(early.GetShowableLineups().size() == 1);
    CHECK(early.GetShowableLineups()[0].gameId_ == 7);  // the other one has no banner yet
    put("gm8.png", banner);
    // The list is unchanged, but a banner was still missing, so this refresh has something to
    // bring. The one after it finds nothing.
    LineupManager::Take(online.Ask(LineupManager::CgiRefresh()));
    CHECK(online.Ask(LineupManager::CgiRefresh()).empty());  // there is no newer list
    LineupManager manager;
    // A set is used because either game may come first.
    std::set<int> seen;
    for (int i = 0; i < 2; i++) {
        manager.Start();
        REQUIRE(manager.GetShowableLineups().size() == 1);
        seen.insert(manager.GetShowableLineups()[0].gameId_);
    }
    CHECK(seen == std::set{7, 8});
    manager.Start(3);  // there are two
    CHECK(manager.GetShowableLineups().size() == 1);
    // The length 9 is followed by one count for each game number from 0 to 8. Games 7 and 8 were
    // counted once, and Start(3) added nothing.
    CHECK(manager.Write() == Bytes{0, 9, 0, 0, 0, 0, 0, 0, 0, 1, 1});
}

TEST_CASE("the save stores how often each game was recommended") {
    LineupManager manager;
    Bytes counts = {0, 5, 0, 0, 0, 0, 1};
    manager.Load(counts);
    CHECK(manager.Write() == counts);
    manager.Load({});
    CHECK(manager.Write() == Bytes{0, 0});
    // The length promises five counts, but only one byte follows.
    CHECK_THROWS_AS(manager.Load({0, 5, 1}), EOFException);
}

TEST_CASE("the data for the companion app") {
    Realm realm;
    AppData::SetHighScore(1234);
    auto pid = uint8_t(Config::PID);
    // Numbers are written with the highest byte first: four bytes for the game, eight for the
    // friend's number 5. The ranking adds more fields, and its last two bytes 0x04D2 are the high
    // score 1234.
    Bytes chat = {0, 0, 0, pid, 0, 0, 0, 0, 0, 0, 0, 5}, ranking = chat;
    CHECK(MyDivo::WriteSendData(MyDivo::TYPE_CHAT, 5) == chat);
    for (uint8_t byte : {0, 0, 0, 1, 0, 0, 0, 2, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 4, 0xD2})
        ranking.push_back(byte);
    CHECK(MyDivo::WriteSendData(MyDivo::TYPE_RANKING, 5) == ranking);
}
