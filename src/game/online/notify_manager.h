#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "game/common/connect_form.h"

namespace game {

// Values that the player has received through notifications of the device. They are stored in the
// preferences until a realm is loaded. Desktops have none.
class NotifyManager {
  public:
    enum class FilterLevel { None, Important, Middle, All };

    virtual ~NotifyManager() = default;

    void UpdateValues();  // asks the device for new values
    int GetValuesNum() const;
    std::optional<std::string> GetValue(int index) const;  // 0: the oldest
    void RemoveValues(const std::vector<int>& indices);
    void ClearValues() { SaveValues({}); }

    // Shows a notification on this device after `delay` ms, or at once on that of a friend.
    // `option` contains more words for the host, for instance "@level 2".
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

    void DoNotify();  // the player leaves; plans notifications
    void DoCancel();  // the player is back

  protected:
    virtual void OnNotify() {}  // plans notifications
    virtual void OnReceiveValue() {}

  private:
    static std::vector<std::string> Values();
    static void SaveValues(const std::vector<std::string>& values);
};

// The notifications of this game. It plans none; the town uses the values of received ones.
class MyNotify final : public NotifyManager {
  public:
    static MyNotify& GetInstance();

  private:
    MyNotify();
};

}  // namespace game
