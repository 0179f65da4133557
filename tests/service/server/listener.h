#pragma once

#include <memory>
#include <string>

namespace httplib {
class Server;
}
namespace service {
class Service;

// Answers games on this machine.
class Listener {
  public:
    // Port 0: any that is free. With `clock` others may move the service's time.
    Listener(Service& service, int port, bool clock);
    ~Listener();

    std::string address;
    void Run();  // until somebody stops it
    bool IsRunning() const;
    void Stop();  // from anywhere, a signal too

  private:
    std::unique_ptr<httplib::Server> server_;
};

}  // namespace service
