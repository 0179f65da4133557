#pragma once

#include <string>
#include <vector>

namespace morvo {

// A provider that rewards players for offers and videos. This base class is used when there is
// none: it never connects and sends no events.
class Offers {
  public:
    struct Event {
        enum Type {
            CONNECTED,
            READY,      // the requested content for this placement can be shown
            EMPTY,      // … there is none
            FAILED,     // … the request failed; without a placement: Balance or Spend failed
            DISMISSED,  // the player has closed it
            BALANCE,    // rewards that the player has not used yet
            SPENT,
        };
        Type type;
        std::string placement = {};
        int balance = 0;
    };

    virtual ~Offers() = default;
    virtual void Connect(const std::string& key) { (void)key; }
    virtual bool Connected() { return false; }
    virtual void Request(const std::string& placement) { (void)placement; }
    virtual void Show(const std::string& placement) { (void)placement; }
    virtual void Balance() {}
    virtual void Spend(int num) { (void)num; }
    virtual bool Restricted() { return false; }  // the player does not allow tracking
    virtual std::vector<Event> TakeEvents() { return {}; }
};

}  // namespace morvo
