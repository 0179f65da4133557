#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "game/common/connect_form.h"

namespace game {

// What notices of the device have brought to the game. The words wait in the preferences until a
// realm is there to take them. On a desktop none come.
class NotifyManager {
  public:
    enum class FilterLevel { None, Important, Middle, All };

    virtual ~NotifyManager() = default;

    void UpdateValues();  // asks the device for new ones
    int GetValuesNum() const;
    std::optional<std::string> GetValue(int index) const;  // 0 is the oldest
    void RemoveValues(const std::vector<int>& indices);
    void ClearValues() { SaveValues({}); }

    // A notice on this device in `delay` ms, or at once on a friend's. `option` tells the host
    // more, in words like "@level 2".
    static void SendString(int id, int64_t delay, const std::string& text,
                           const std::string& option = "");
    static void SendText(int id, int64_t delay, const std::string& text,
                         const std::string& option = "");
    static Fetch<bool> SendPushString(int id, std::string friendId, std::string text,
                                      std::string option = "");
    static Fetch<bool> SendPushText(int id, std::string friendId, std::string text,
                                    std::string option = "");

    static bool IsPushEnable();
    static void SetPushEnable(bool on);
    static FilterLevel GetFilterLevel();
    static void SetFilterLevel(FilterLevel level);

    void DoNotify();  // the player leaves his realm: notices for the time until he is back
    void DoCancel();  // … and is back

  protected:
    virtual void OnNotify() {}  // plans them
    virtual void OnReceiveValue() {}

  private:
    static std::vector<std::string> Values();
    static void SaveValues(const std::vector<std::string>& values);
};

// The game's own. It plans no notices, and the town takes what others have brought.
class MyNotify final : public NotifyManager {
  public:
    static MyNotify& GetInstance();

  private:
    MyNotify();
};

}  // namespace game
