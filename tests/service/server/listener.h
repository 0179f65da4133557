#pragma once

#include <memory>
#include <string>

namespace httplib {
class Server;
}
namespace service {
class Service;

// Whose limits an address counts for: a household has as many of the long ones (IPv6) as it likes,
// all with the same beginning.
std::string HouseholdOf(const std::string& address);

// Receives the requests of games.
class Listener {
  public:
    // Port 0: any free one. With `clock` tests can change the time of the service.
    Listener(Service& service, int port, bool clock);
    ~Listener();

    std::string address;
    void Run();  // until somebody stops it
    bool IsRunning() const;
    void Stop();  // from any thread, or a signal handler

  private:
    std::unique_ptr<httplib::Server> server_;
};

}  // namespace service
