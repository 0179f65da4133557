#pragma once

#include <string>
#include <vector>

namespace morvo {

// A provider that pays players for offers and videos. This class stands for none: it never connects
// and has no events.
class Offers {
  public:
    struct Event {
        enum Type {
            CONNECTED,
            READY,      // what was requested for this placement can be shown
            EMPTY,      // … there is nothing for it
            FAILED,     // … the request failed; without a placement: Balance or Spend has
            DISMISSED,  // the player has closed it
            BALANCE,    // what the player has earned there and not spent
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
    virtual bool Restricted() { return false; }  // the player has forbidden to be tracked
    virtual std::vector<Event> TakeEvents() { return {}; }
};

}  // namespace morvo
