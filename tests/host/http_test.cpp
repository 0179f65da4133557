#include "host/http.h"

#include <doctest/doctest.h>
#include <httplib.h>

#include <thread>

using namespace morvo;

TEST_CASE("requests") {
    setenv("no_proxy", "*", 1);
    httplib::Server server;
    server.Get("/hello",
               [](const auto&, auto& reply) { reply.set_content("herring", "text/plain"); });
    server.Post("/form", [](const httplib::Request& request, auto& reply) {
        reply.set_content(request.get_param_value("a") + "|" + request.get_param_value("keyword2"),
                          "text/plain");
    });
    server.Get("/busy", [](const auto&, auto& reply) { reply.status = 503; });
    int port = server.bind_to_any_port("127.0.0.1");
    std::string base = "http://127.0.0.1:" + std::to_string(port);
    std::thread thread([&] { server.listen_after_bind(); });
    bool isOffline = !httplib::Client("127.0.0.1", port).Get("/hello");  // not even with itself
    if (isOffline) {
        MESSAGE("this machine cannot talk to itself: requests are not tried");
        server.stop();
        thread.join();
        return;
    }

    HttpReply hello = Http(base + "/hello");
    CHECK(hello.status == 200);
    CHECK(hello.body == "herring");
    CHECK(hello.error == "");
    CHECK(PostForm(base + "/form", {{"a", "1&b=2 +%"}, {"keyword2", "にしん"}}).body ==
          "1&b=2 +%|にしん");
    HttpReply busy = Http(base + "/busy");
    CHECK(busy.status == 503);
    CHECK(busy.error == "503");
    std::atomic<bool> cancel = true;
    CHECK(Http(base + "/hello", nullptr, 1000, &cancel).status == 0);

    server.stop();
    thread.join();
    HttpReply nobody = Http("http://127.0.0.1:1");
    CHECK(nobody.status == 0);
    CHECK(nobody.error != "");
    CHECK(Http("file:///etc/hostname").status == 0);
}
