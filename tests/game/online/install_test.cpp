#include "game/online/install.h"

#include <doctest/doctest.h>

#include "game/economy/holdings.h"
#include "game/fixture/neighbours.h"
#include "game/fixture/stage.h"
#include "host/player_prefs.h"

using namespace game;

TEST_CASE("the list of other games brings a present a day, and each installation pays once") {
    Stage stage;
    Neighbours online;
    MorvoService::ConnectFriendId();
    PlayerPrefs::SetString("USR_OBJ_ID", "0123456789abcdef0123456789abcdef");
    InstallManager& manager = InstallManager::GetInstance();
    manager.Load({});
    int before = AppData::GetCoin();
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
    CHECK(visit(1, now - 2 * kDay) == 5);
    CHECK(visit(1, now - 2 * kDay) == 5);  // the same once more
    CHECK(visit(2, now) == 10);
    CHECK(visit(3, now) == 10);  // tomorrow
    manager.Load(manager.Write());
    CHECK(!manager.EnableTodayBonus());
    manager.Load({});
}
