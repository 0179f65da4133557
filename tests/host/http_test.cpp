/*
 * Runs a small web server in a second thread and checks what Fetch and PostForm return for good
 * replies, error codes, redirects, a request that is cut short and a closed port. The second test
 * needs no server, because its addresses are refused. The server has to be stopped and its thread
 * joined on each way out, since destroying a running std::thread ends the program.
 */
#include "host/http.h"

#include <doctest/doctest.h>
#include <httplib.h>

#include <thread>

#include "base/job.h"

using namespace morvo;

TEST_CASE("requests return status and data") {
    setenv("http_proxy", "http://127.0.0.1:1", 1);  // the proxy is not used for local addresses
    httplib::Server server;
    server.Get("/hello",
               [](const auto&, auto& reply) { reply.set_content("herring", "text/plain"); });
    server.Post("/form", [](const httplib::Request& request, auto& reply) {
        reply.set_content(request.get_param_value("a") + "|" + request.get_param_value("keyword2"),
                          "text/plain");
    });
    server.Get("/busy", [](const auto&, auto& reply) { reply.status = 503; });
    // Status 307 asks the client to send the same form again to the new address. PostForm must
    // report it and not follow it.
    server.Post("/elsewhere", [](const auto&, auto& reply) { reply.set_redirect("/form", 307); });
    // Keeps the handler of /silent waiting until the test lets it go.
    std::atomic<bool> answers = false;
    server.Get("/silent", [&](const auto&, auto&) {
        while (!answers) std::this_thread::yield();
    });
    int port = server.bind_to_any_port("127.0.0.1");
    std::string base = "http://127.0.0.1:" + std::to_string(port);
    std::thread thread([&] { server.listen_after_bind(); });
    // On some machines local connections are impossible.
    bool isOffline = !httplib::Client("127.0.0.1", port).Get("/hello");
    if (isOffline) {
        MESSAGE("this machine cannot talk to itself: requests are not tried");
        server.stop();
        thread.join();
        return;
    }

    HttpReply hello = Fetch(base + "/hello");
    CHECK(hello.status == 200);
    CHECK(hello.body == "herring");
    CHECK(hello.error == "");
    // The characters &, =, + and % have a meaning in a form, so they come back unchanged only if
    // PostForm encodes them.
    CHECK(PostForm(base + "/form", {{"a", "1&b=2 +%"}, {"keyword2", "にしん"}}).body ==
          "1&b=2 +%|にしん");
    HttpReply busy = Fetch(base + "/busy");
    CHECK(busy.status == 503);
    CHECK(busy.error == "503");
    HttpReply redirected = PostForm(base + "/elsewhere", {{"a", "secret"}});
    CHECK(redirected.status == 307);
    CHECK(redirected.error == "307");

    // The user closes the window while a server does not answer.
    HttpReply silent;
    std::atomic<bool> asks = false;
    Start(Job<void>{
        .fetch = [&] { asks = true, silent = Fetch(base + "/silent", {.timeoutMs = 20000}); }});
    while (!asks) std::this_thread::yield();
    // The job has begun by now. Finish must break off its request, since the error expected below
    // is that of an abort and not of the 20 second timeout.
    Jobs::Finish();
    CHECK(silent.error == "Operation was aborted by an application callback");
    // Without this the handler would spin on, and the join below would wait for it forever.
    answers = true;

    server.stop();
    thread.join();
    // No server is expected on port 1; without a reply the status is 0 and only error tells why.
    HttpReply nobody = Fetch("http://127.0.0.1:1");
    CHECK(nobody.status == 0);
    CHECK(nobody.error != "");
}

TEST_CASE("unencrypted requests never leave this machine") {
    // The text before an @ is a user name, and 127.0.0.1.invalid merely begins like a local
    // address, so neither may pass as local.
    for (const char* url : {"file:///etc/hostname", "http://brindle.invalid/", "ftp://localhost/",
                            "http://127.0.0.1@brindle.invalid/", "http://127.0.0.1.invalid/", ""})
        CHECK(Fetch(url).error == "only https leaves this machine");
}
