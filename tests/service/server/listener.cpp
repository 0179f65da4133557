#include "service/server/listener.h"

#define CPPHTTPLIB_LISTEN_BACKLOG 1024
#include <httplib.h>

#include "base/errors.h"
#include "base/text.h"
#include "service/server/moving.h"

namespace service {
namespace {

using httplib::Request;
using httplib::Response;

Pairs PairsOf(const Request& request) { return {request.params.begin(), request.params.end()}; }

void Set(Response& reply, const std::string& answer) {
    reply.set_content(answer, "application/octet-stream");
}

}  // namespace

Listener::Listener(Service& service, int port, bool clock)
    : server_(std::make_unique<httplib::Server>()) {
    httplib::Server& server = *server_;
    // Every connection has a thread of its own until it is closed, and some stand idle.
    server.new_task_queue = [] { return new httplib::ThreadPool(64); };
    server.set_keep_alive_max_count(1);
    server.set_payload_max_length(5'200'000);
    server.set_tcp_nodelay(true);
    server.set_pre_routing_handler([](const Request& request, Response& reply) {
        using Handled = httplib::Server::HandlerResponse;
        if (!request.has_header("Transfer-Encoding")) return Handled::Unhandled;
        reply.status = 411;  // their length is not known before they are read
        return Handled::Handled;
    });
    auto answer = [&service](const Request& request, Response& reply) {
        Set(reply, service.Answer(request.path, PairsOf(request), request.body,
                                  request.get_header_value("Authorization")));
    };
    server.Get(".*/cgi/.*", answer);
    server.Post(".*/cgi/.*", answer);
    auto support = [&service](const Request& request, Response& reply) {
        std::string_view body = request.body;
        if (body.size() >= 4) body.remove_suffix(4);  // the mark behind every body
        Set(reply, SupportFile(service, PairsOf(request), body));
    };
    server.Get("/gm[0-9]+/save.php", support);
    server.Post("/gm[0-9]+/save.php", support);
    if (clock)
        server.Get("/clock", [&service](const Request& request, Response& reply) {
            service.MoveClock(morvo::ParseLong(request.get_param_value("add")) * 1000);
            Set(reply, std::to_string(service.NowMs()));
        });

    int bound = port ? port : server.bind_to_any_port("127.0.0.1");
    if (port && !server.bind_to_port("127.0.0.1", port))
        throw morvo::MorvoException(fmt::format("port {} is taken", port));
    address = fmt::format("http://127.0.0.1:{}", bound);
}
Listener::~Listener() = default;

void Listener::Run() { server_->listen_after_bind(); }
void Listener::Stop() { server_->stop(); }

}  // namespace service
