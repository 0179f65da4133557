#define CPPHTTPLIB_LISTEN_BACKLOG 1024
#include <httplib.h>

#include <csignal>
#include <cstdio>
#include <filesystem>

#include "base/errors.h"
#include "base/text.h"
#include "service/server/moving.h"

using namespace service;

namespace {

constexpr const char* kUsage =
    "run [--port N] [--data FOLDER] [--clock]   answers games on this machine\n"
    "run … give-back FRIENDID      makes a file of the player's last backup and prints its code\n"
    "run … maintenance \"TEXT\"|off  tells everybody to come back later\n"
    "run … version N               the newest version of the game\n"
    "--clock lets tests move the time: GET /clock?add=SECONDS\n";

struct Options {
    int port = 8027;
    std::string folder = "build/service";
    bool clock = false;
    std::vector<std::string> command;
};
Options ReadOptions(int count, char** arguments) {
    Options options;
    for (int i = 1; i < count; i++) {
        std::string name = arguments[i];
        if (name == "--clock") {
            options.clock = true;
        } else if ((name == "--port" || name == "--data") && i + 1 < count) {
            std::string value = arguments[++i];
            if (name == "--port")
                options.port = morvo::ParseInt(value);
            else
                options.folder = value;
        } else if (name.starts_with("--")) {
            throw morvo::MorvoException("unknown option '" + name + "'\n" + kUsage);
        } else {
            options.command.push_back(name);
        }
    }
    return options;
}

int Do(Service& service, const std::vector<std::string>& command) {
    if (command.size() != 2) throw morvo::MorvoException(kUsage);
    const std::string &name = command[0], &value = command[1];
    if (name == "give-back") {
        std::string code = GiveBack(service, morvo::ParseLong(value));
        std::printf("%s\n", code.empty() ? "there is no backup of this player" : code.c_str());
        return code.empty();
    }
    if (name != "maintenance" && name != "version") throw morvo::MorvoException(kUsage);
    service.Set(name, value == "off" ? "" : value);
    return 0;
}

Pairs PairsOf(const httplib::Request& request) {
    return {request.params.begin(), request.params.end()};
}

httplib::Server* running = nullptr;

int Serve(Service& service, const Options& options) {
    httplib::Server server;
    // Every connection has a thread of its own until it is closed: some may stand idle.
    server.new_task_queue = [] { return new httplib::ThreadPool(64); };
    server.set_keep_alive_max_count(1);
    server.set_payload_max_length(5'200'000);
    server.set_tcp_nodelay(true);
    server.set_pre_routing_handler([](const httplib::Request& request, httplib::Response& reply) {
        if (!request.has_header("Transfer-Encoding"))
            return httplib::Server::HandlerResponse::Unhandled;
        reply.status = 411;  // their length is not known before they are read
        return httplib::Server::HandlerResponse::Handled;
    });
    auto answer = [&](const httplib::Request& request, httplib::Response& reply) {
        reply.set_content(service.Answer(request.path, PairsOf(request), request.body,
                                         request.get_header_value("Authorization")),
                          "application/octet-stream");
    };
    server.Get(".*/cgi/.*", answer);
    server.Post(".*/cgi/.*", answer);
    auto support = [&](const httplib::Request& request, httplib::Response& reply) {
        std::string_view body = request.body;
        if (body.size() >= 4) body.remove_suffix(4);  // the mark behind every body
        reply.set_content(SupportFile(service, PairsOf(request), body), "application/octet-stream");
    };
    server.Get("/gm[0-9]+/save.php", support);
    server.Post("/gm[0-9]+/save.php", support);
    if (options.clock)
        server.Get("/clock", [&](const httplib::Request& request, httplib::Response& reply) {
            service.MoveClock(morvo::ParseLong(request.get_param_value("add")) * 1000);
            reply.set_content(std::to_string(service.NowMs()), "text/plain");
        });

    if (!server.bind_to_port("127.0.0.1", options.port))
        throw morvo::MorvoException("port " + std::to_string(options.port) + " is taken");
    running = &server;
    for (int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { running->stop(); });
    std::printf("http://127.0.0.1:%d\n", options.port);
    std::fflush(stdout);
    server.listen_after_bind();
    return 0;
}

}  // namespace

int main(int count, char** arguments) {
    try {
        Options options = ReadOptions(count, arguments);
        std::filesystem::create_directories(options.folder);
        std::filesystem::permissions(options.folder, std::filesystem::perms::owner_all);
        Service service(options.folder);
        return options.command.empty() ? Serve(service, options) : Do(service, options.command);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 2;
    }
}
