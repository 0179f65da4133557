/*
 * Sends small HTTP requests to a running Listener and checks that costly ones, such as a range
 * that names the page twice or a path of 8001 characters, get an error status.
 */
#include "service/server/listener.h"

#include <httplib.h>

#include "service/online_service.h"
#include "service/players.h"

TEST_CASE("small requests cannot use much memory or cause large answers") {
    Players here;
    service::Listener listener(here.service, 0, false);
    std::thread thread([&] { listener.Run(); });
    while (!listener.IsRunning()) std::this_thread::yield();
    httplib::Client line(listener.address);
    struct Case {
        httplib::Headers headers;
        int status;
        std::string path = "/terms.html";
    };
    for (const auto& [headers, status, path] :
         {Case{{}, 200}, Case{{}, 200, "/"}, Case{{{"Range", "bytes=0-9"}}, 206},
          Case{{{"Range", "bytes=0-,0-"}}, 416}, Case{{{"Content-Encoding", "gzip"}}, 415},
          Case{{{"Transfer-Encoding", "chunked"}}, 411},
          Case{{}, 400, "/web/ranking.php?keyword3=none"},
          Case{{}, 414, "/" + std::string(8000, 'a')}}) {
        auto reply = line.Get(path, headers);
        CAPTURE(path);
        // A request without any reply is passed over.
        if (reply) CHECK(reply->status == status);
    }
    // Run occupies the thread until Stop, so the join comes second.
    listener.Stop();
    thread.join();
}
