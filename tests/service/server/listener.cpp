#include "service/server/listener.h"

#include <arpa/inet.h>
#include <httplib.h>
#include <malloc.h>
#include <sys/socket.h>

#include <algorithm>
#include <cstdio>

#include "base/errors.h"
#include "base/text.h"
#include "service/server/accounts.h"
#include "service/server/moving.h"

namespace service {
namespace {

using httplib::Request;
using httplib::Response;

Pairs PairsOf(const Request& request) { return {request.params.begin(), request.params.end()}; }

// Behind a proxy all requests come from this machine; a header has the address of the sender.
std::string AddressOf(const Request& request) {
    std::string told = request.get_header_value("X-Forwarded-For");
    bool isProxy = request.remote_addr == "127.0.0.1" || request.remote_addr == "::1";
    return HouseholdOf(isProxy && !told.empty() ? told.substr(told.find_last_of(", ") + 1)
                                                : request.remote_addr);
}

void Set(Response& reply, const std::string& answer) {
    reply.set_content(answer, "application/octet-stream");
}

}  // namespace

std::string HouseholdOf(const std::string& address) {
    in6_addr all{};
    if (inet_pton(AF_INET6, address.c_str(), &all) != 1 || IN6_IS_ADDR_V4MAPPED(&all))
        return address;
    std::fill(std::begin(all.s6_addr) + 8, std::end(all.s6_addr), 0);
    char text[INET6_ADDRSTRLEN];
    return inet_ntop(AF_INET6, &all, text, sizeof text);
}

Listener::Listener(Service& service, int port, bool clock)
    : server_(std::make_unique<httplib::Server>()) {
    // Otherwise each thread keeps the memory of its largest request.
    mallopt(M_MMAP_THRESHOLD, 256 * 1024);
    httplib::Server& server = *server_;
    // Every connection takes a thread until it is closed, even if it is idle.
    server.new_task_queue = [] { return new httplib::ThreadPool(64); };
    server.set_keep_alive_max_count(1);
    server.set_payload_max_length(5'200'000);
    server.set_tcp_nodelay(true);
    server.set_pre_routing_handler([](const Request& request, Response& reply) {
        constexpr size_t kLongestPath = 200;  // each letter takes half a kilobyte of stack
        if (request.path.size() > kLongestPath)
            reply.status = 414;
        else if (request.has_header("Transfer-Encoding"))
            reply.status = 411;  // the length is unknown before the body was read
        else if (request.has_header("Content-Encoding"))
            reply.status = 415;  // a small compressed body could fill the memory
        else if (request.ranges.size() > 1)
            reply.status = 416;  // could request the same part of an answer a thousand times
        using Handled = httplib::Server::HandlerResponse;
        return reply.status > 0 ? Handled::Handled : Handled::Unhandled;
    });
    server.set_exception_handler(
        [](const Request& request, Response& reply, const std::exception_ptr& thrown) {
            try {
                std::rethrow_exception(thrown);
            } catch (const morvo::MorvoException&) {  // damaged data
                reply.status = 400;
            } catch (const std::exception& error) {
                std::fprintf(stderr, "%s: %s\n", request.path.c_str(), error.what());
                reply.status = 500;
            }
        });
    auto answer = [&service](const Request& request, Response& reply) {
        Set(reply, service.Answer(request.path, PairsOf(request), request.body,
                                  request.get_header_value("Authorization"), AddressOf(request)));
    };
    server.Get(".*/gm[0-9]+/cgi/.*", answer);
    server.Post(".*/gm[0-9]+/cgi/.*", answer);
    auto support = [&service](const Request& request, Response& reply) {
        std::string_view body = request.body;
        if (body.size() >= 4) body.remove_suffix(4);  // the mark at the end of each body
        Set(reply, SupportFile(service, PairsOf(request), body, AddressOf(request)));
    };
    server.Get("/gm[0-9]+/save.php", support);
    server.Post("/gm[0-9]+/save.php", support);
    auto visit = [&service](const Request& request, Response& reply) {
        std::string language = request.has_param("_lh")  // of the game
                                   ? request.get_param_value("_lh")
                                   : request.get_header_value("Accept-Language");
        reply.set_header("Cache-Control", "no-store");
        reply.set_header("Referrer-Policy", "no-referrer");  // addresses contain keys
        reply.set_header("X-Frame-Options", "DENY");
        bool isHome = request.path.starts_with("/android/") ||
                      request.path.starts_with("/iphone/") ||
                      request.path.starts_with("/friend/") || request.path.starts_with("/club/");
        reply.set_content(AnswerVisit(service, {.path = isHome ? "/" : request.path,
                                                .fields = PairsOf(request),
                                                .secret = request.get_header_value("Authorization"),
                                                .address = AddressOf(request),
                                                .isPost = request.method == "POST",
                                                .isJapanese = language.starts_with("ja")}),
                          "text/html; charset=utf-8");
    };
    server.Get("/(com|ncmb|web|android|iphone|friend|club)/.*|/(terms|privacy).*|/", visit);
    server.Post("/(ncmb|web)/.*", visit);
    if (clock)
        server.Get("/clock", [&service](const Request& request, Response& reply) {
            service.MoveClock(morvo::ParseLong(request.get_param_value("add")) * 1000);
            Set(reply, std::to_string(service.NowMs()));
        });

    int socket = -1;
    server.set_socket_options([&socket](int made) {
        int yes = 1;  // otherwise the port is blocked for a minute after the last run
        setsockopt(made, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
        socket = made;
    });
    int bound = port ? port : server.bind_to_any_port("127.0.0.1");
    if (port && !server.bind_to_port("127.0.0.1", port))
        throw morvo::MorvoException(fmt::format("port {} is taken", port));
    // The library lets only five connections wait. Any others would have to try again after a
    // second.
    listen(socket, 1024);
    address = fmt::format("http://127.0.0.1:{}", bound);
}
Listener::~Listener() = default;

void Listener::Run() { server_->listen_after_bind(); }
bool Listener::IsRunning() const { return server_->is_running(); }
void Listener::Stop() { server_->stop(); }

}  // namespace service
