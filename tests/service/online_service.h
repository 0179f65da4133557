#pragma once
#include <doctest/doctest.h>
#include <httplib.h>

#include <thread>

// A service with answers from the test. On some machines local connections are impossible, and then
// the test is skipped.
class OnlineService {
  public:
    httplib::Server server;

    bool Listen() {
        int port = server.bind_to_any_port("127.0.0.1");
        address = "http://127.0.0.1:" + std::to_string(port);
        thread_ = std::thread([this] { server.listen_after_bind(); });
        if (httplib::Client("127.0.0.1", port).Get("/")) return true;
        MESSAGE("this machine cannot talk to itself: requests are not tried");
        return false;
    }
    ~OnlineService() {
        server.stop();
        if (thread_.joinable()) thread_.join();
    }

    std::string address;

  private:
    std::thread thread_;
};
