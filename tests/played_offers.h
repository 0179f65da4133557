#pragma once

#include <string>
#include <utility>
#include <vector>

#include "host/offers.h"

// A provider of offers for tests. It answers each request in the next update. An offer that is
// shown counts as watched immediately, and the player is paid.
struct PlayedOffers : morvo::Offers {
    static constexpr int kPay = 25;

    void Connect(const std::string&) override { isConnected = true, Tell({Event::CONNECTED}); }
    bool Connected() override { return isConnected; }
    void Request(const std::string& placement) override {
        if (!isSilent) Tell({hasContent ? Event::READY : Event::EMPTY, placement});
    }
    void Show(const std::string& placement) override {
        shown += placement + " ";
        balance += kPay;
        Tell({Event::DISMISSED, placement});
    }
    void Balance() override { Tell({Event::BALANCE, "", balance}); }
    void Spend(int num) override {
        if (!isReached) return;
        balance -= num;
        Tell({Event::SPENT});
    }
    std::vector<Event> TakeEvents() override { return std::exchange(events_, {}); }
    void EndGame() { events_.clear(), isConnected = false; }  // the remaining events are lost

    bool isConnected = false, hasContent = true;
    bool isSilent = false;  // requests are not answered
    bool isReached = true;  // false: Spend does not arrive
    int balance = 0;
    std::string shown;

  private:
    void Tell(Event event) { events_.push_back(std::move(event)); }
    std::vector<Event> events_;
};
