/*
 * Checks the time, text and options that NotifyManager gives to the host. The host's clock stands
 * still at 5000 ms, and it keeps just the last notice.
 */
#include "game/online/notify_manager.h"

#include <doctest/doctest.h>

#include <fmt/format.h>

#include "host/host.h"

using namespace game;

namespace {

struct Desk : Host {
    int64_t WallMs() override { return 5000; }
    void Notify(int64_t time, const std::string& text, const std::string& option) override {
        last = fmt::format("{} {}: {}", time, text, option);
    }
    std::string last;
};

}  // namespace

TEST_CASE("the data of notices for the device") {
    Desk desk;
    // The delay is added to the host's time: 5000 + 60000 = 65000.
    NotifyManager::SendString(7, 60'000, "Tea");
    CHECK(desk.last == "65000 Tea: @id 7 @level 0 ");
    NotifyManager::SendString(7, 0, "Tea", "@level 2");
    CHECK(desk.last == "5000 Tea: @id 7 @level 2");
    NotifyManager::SendText(7, 0, "Tea");
    CHECK(desk.last == "5000 Tea: @id 0 @level 0 @id 7 @multiline on ");
}
