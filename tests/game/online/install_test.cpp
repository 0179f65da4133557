/*
 * Pays out the daily present for other installed games and reads the device's answer to a request
 * for one. The first test puts a bonus file into the service's table, opens the list of games,
 * lets the jobs run and compares the coins. Its visits share one manager, so each builds on what
 * the earlier ones left there. The second test needs no service: a small host returns prepared
 * strings, and the callback reports what became of them.
 */
#include "game/online/install.h"

#include <doctest/doctest.h>

#include "game/economy/holdings.h"
#include "game/fixture/neighbours.h"
#include "game/fixture/stage.h"
#include "game/online/ib_helper.h"
#include "host/player_prefs.h"
#include "io/intent_util.h"

using namespace game;

TEST_CASE("the list of other games gives one present a day, and each installation is paid once") {
    Stage stage;
    Neighbours online;
    MorvoService::ConnectFriendId();
    PlayerPrefs::SetString("USR_OBJ_ID", "0123456789abcdef0123456789abcdef");
    InstallManager& manager = InstallManager::GetInstance();
    manager.Load({});
    int before = AppData::GetCoin();
    // Returns the coins gained since the start of the test, not since the last visit. The totals
    // 5, 5, 10, 10 therefore mean that the second and fourth visits paid nothing.
    auto visit = [&](int installation, int64_t received) {
        OutputStream bonus;
        for (int value : {7, 5}) bonus.Put(int32_t(value));
        bonus.Put(received);
        for (int value : {1, installation, 1, 7, 1}) bonus.Put(int32_t(value));
        online.others.service.players.Ask("REPLACE INTO house_files VALUES ('bonus', '', ?)",
                                          service::Blob{std::string_view(bonus.ToString())});
        Jobs::SetImmediate(true);
        InstallManager::OpenInstallList();
        for (int i = 0; i < 5; i++) Jobs::Update();
        Jobs::SetImmediate(false);
        stage.Leave();
        return AppData::GetCoin() - before;
    };
    int64_t now = ClockTime::GetTime();
    constexpr int64_t kDay = 86'400'000;
    // This present is dated two days back, which leaves today's present free for installation 2.
    CHECK(visit(1, now - 2 * kDay) == 5);
    CHECK(visit(1, now - 2 * kDay) == 5);  // the same day again
    CHECK(visit(2, now) == 10);
    CHECK(visit(3, now) == 10);  // the next present comes tomorrow
    // The game ends between writing its two files. The file of the realm stores which installations
    // were paid.
    Bytes device = manager.Write(), realm = manager.WriteGame();
    CHECK(manager.SearchInstallDataInfo(2));
    // Here only the realm's file was written, so it alone must know that installation 2 was paid.
    manager.Load({});
    manager.LoadGame(realm);
    CHECK(manager.SearchInstallDataInfo(2));
    // Now only the device's file is there. It must know the paid installations and also that
    // today's present is used up.
    manager.Load(device);
    manager.LoadGame({});  // from a version that did not write this data
    CHECK(manager.SearchInstallDataInfo(1));
    CHECK(!manager.SearchInstallDataInfo(3));
    CHECK(!manager.EnableTodayBonus());
    manager.Load({});
}

TEST_CASE("the answer of a device with a present is read") {
    struct Phone : Host {
        std::vector<std::optional<std::string>> InstallBonus(const std::string&, int) override {
            return answer;
        }
        std::vector<std::optional<std::string>> answer;
    } phone;
    Bytes bonus(28);
    // Byte 7 is the lowest byte of the second 32-bit number, which is read as bonusValue.
    bonus[7] = 5;
    struct Case {
        std::vector<std::optional<std::string>> answer;
        int response, value;
    };
    for (const Case& c : std::initializer_list<Case>{
             {{"0", "ok", IntentUtil::PackSendData(bonus)}, 0, 5},
             {{"-2", "", std::nullopt}, IbHelper::IBHELPER_ACTIVITY_NOT_FOUND_EXCEPTION, 0},
             {{"0", "ok", "damaged"}, IbHelper::IBHELPER_BAD_RESPONSE, 0},
         }) {
        phone.answer = c.answer;
        int calls = 0;
        IbHelper::LaunchBonusFlow("", 1, [&](const IbResult& result, const auto& item) {
            CHECK(result.response_ == c.response);
            // A missing item counts as 0, so refused and damaged answers fit the same table.
            CHECK((item ? item->bonusValue : 0) == c.value);
            calls++;
        });
        // Nothing waits here, so the callback has to run exactly once before LaunchBonusFlow
        // returns.
        CHECK(calls == 1);
    }
}
