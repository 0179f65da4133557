#pragma once

#include <memory>
#include <string>

namespace httplib {
class Server;
}
namespace service {
class Service;

// Returns the part of an address for which limits are counted. A household can have any number of
// IPv6 addresses, but all with the same beginning.
std::string HouseholdOf(const std::string& address);

// Receives the requests of games.
class Listener {
  public:
    // Port 0: any free one. With `clock` tests can change the time of the service.
    Listener(Service& service, int port, bool clock);
    ~Listener();

    std::string address;
    void Run();  // until Stop is called
    bool IsRunning() const;
    void Stop();  // can be called from any thread or signal handler

  private:
    std::unique_ptr<httplib::Server> server_;
};

}  // namespace service
