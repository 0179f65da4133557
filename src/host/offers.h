#pragma once

#include <string>
#include <vector>

namespace morvo {

// Somebody who pays players for offers and videos. This one stands for nobody: it never connects,
// and tells nothing.
class Offers {
  public:
    struct Event {
        enum Type {
            CONNECTED,
            READY,   // what was requested for this place can be shown
            EMPTY,   // … there is nothing for it
            FAILED,  // … nobody can tell; without a place: the last question about money failed
            DISMISSED,  // the player has closed it
            BALANCE,    // what he has earned there and not spent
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
    virtual bool Restricted() { return false; }  // the player lets no adverts follow him
    virtual std::vector<Event> TakeEvents() { return {}; }
};

}  // namespace morvo
