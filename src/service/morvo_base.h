#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "io/secure_value.h"
#include "io/stream.h"

namespace morvo {

// The client of the game service: who the player is there, what waits to be sent, and what the game
// keeps with it in its saves. Without an address it is offline: login counts as done, nothing
// leaves the device and every question has its answer at once.
class MorvoBase {
  public:
    struct AccessCount {
        std::string name;
        int64_t value = 0;
    };
    // A request that waits for a better moment.
    struct ConnectTask {
        std::string url;
        bool hasBody = false;
        Bytes body;
        int64_t time = 0;
        int8_t count = 0;                   // attempts so far
        int8_t dayMax = -1, countMax = -1;  // given up after so many; −1: never
    };

    MorvoBase() = default;
    virtual ~MorvoBase() = default;
    MorvoBase(const MorvoBase&) = delete;

    // `record` is what Write returned in the last run.
    void Init(int appliVersion, std::span<const uint8_t> record);
    void Start();
    bool IsInit() const { return init_; }
    bool IsStart() const { return start_; }
    bool IsLogin() const { return login_; }
    static bool IsOffline();

    std::string GetUserId() const { return userId_; }
    std::string GetFriendId() const { return friendId_; }
    bool CheckUserId() const { return !userId_.IsEmpty(); }
    int GetAppliVersion() const { return appliVersion_; }
    int GetLatestVersion() const { return latestVersion_ ? latestVersion_ : appliVersion_; }
    bool IsVersionUpAvailable() const { return appliVersion_ < GetLatestVersion(); }

    // Bits that the saves carry: the low half with the device, the high half with the game.
    bool Check(int32_t bits) const { return (flag_ & bits) != 0; }
    void On(int32_t bits) { flag_ = flag_ | bits; }
    void Off(int32_t bits) { flag_ = flag_ & ~bits; }

    Bytes Write();
    void Load(std::span<const uint8_t> record);
    Bytes WriteGame();
    void LoadGame(std::span<const uint8_t> record);
    void NewGame();

  protected:
    // The managers that keep their state here. Writing may set device or game bits.
    virtual void OnStart() {}
    virtual void OnWrite(OutputStream&) {}
    virtual void OnLoad(InputStream&) {}
    virtual void OnWriteGame(OutputStream&) {}
    virtual void OnLoadGame(InputStream&) {}
    virtual void OnNewGame() {}

  private:
    static constexpr int32_t kDeviceBits = 0xFFFF;

    SecureString userId_, friendId_;
    int appliVersion_ = 0, latestVersion_ = 0;
    int32_t startCount_ = 0;
    int8_t accountType_ = -1;  // −1: no login yet
    SecureInt flag_ = 0;
    int64_t reserved_[2] = {};
    std::vector<AccessCount> accessCounter_, userCounter_;
    std::vector<ConnectTask> connectTasks_;
    bool init_ = false, start_ = false, login_ = false;
};

}  // namespace morvo
