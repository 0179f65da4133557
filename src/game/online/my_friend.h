#pragma once
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "base/list.h"
#include "game/common/connect_form.h"
#include "game/game.h"
#include "io/property.h"

namespace morvo {
class Graphics;
}
namespace game {
class Entity;
class SubForm;

// Another player, with data from the service.
struct Friend {
    enum State : int { STATE_APPLY = 1, STATE_APPLY_WAIT, STATE_FRIEND };  // has asked; was asked

    int friendId = 0;
    std::string name;  // has a mark at the end, so that it is not translated
    int state = STATE_APPLY;
    int minute = 0;   // playing time
    int updated = 0;  // seconds since 1970

    // Reads a text like "107|Maude|3|125|1900000000". Empty if it contains no player.
    static std::optional<Friend> Read(std::string_view record);
    static List<Friend> ReadList(std::string_view records);

    void Serialize(OutputStream& out) const;
    void Deserialize(InputStream& in);
};

int FriendIdOf(const Entity& guest);  // owner of the character; 0: none

// The player as others see him: the name, the list of friends, and friend requests.
class MyFriend {
  public:
    static constexpr int FRIEND_MAX = 30;
    static constexpr int PLAY_BONUS_INTERVAL_MINUTE = 40, PLAY_BONUS_MAX = 20,
                         PLAY_NEW_FRIEND_BONUS = 7;
    enum SaveInt {
        FRISAVEI_FLAG,
        FRISAVEI_MINUTE_MY,
        FRISAVEI_MINUTE_PREVIOUS,
        FRISAVEI_MINUTE_DIFF,  // playing time of friends since the last bonus
        FRISAVEI_MINUTE_TOTAL,
        FRISAVEI_SAVE_VERSION,
        FRISAVEI_END,
    };
    static constexpr int FRISAVE_FLAG_ABOUT_FRIEND = 1;  // the explanation was shown

    static MyFriend& GetInstance();
    MyFriend();

    bool CheckRegistFriend() const { return !GetFriendName().empty(); }
    std::string GetFriendName() const { return save_.strs[0]; }  // empty: not chosen yet
    void SetFriendName(const std::string& name) { save_.strs[0] = name; }
    static std::string GetFriendID();
    // Whether the service and lists of names will accept this name.
    static bool IsEffectiveRegistName(std::string_view name, int max = -1);  // max: letters
    SecureInt& Saved(SaveInt slot) { return save_.ints[slot]; }
    void UpdatePlayTime();
    int GetPlayBonus();                // in diamonds, for the playing time of friends
    static void PlayBonus(int value);  // pays this amount
    bool TakeNewFriend(int friendId);  // false: not a new friend, or no friend any more
    // Offers that the player wants to see later. They are not shown again in this session.
    bool alreadyCheckPlayTimeBonus_ = false, alreadyCheckNewFriendBonus_ = false;
    void InitializeData() { alreadyCheckPlayTimeBonus_ = alreadyCheckNewFriendBonus_ = false; }
    void NewGame() { InitializeData(); }
    void LoadGame() { InitializeData(); }

    const List<Friend>& friendList() const { return friends_; }
    const List<Friend>& applyList() const { return requests_; }
    const List<Friend>& newFriendList() const { return newFriends_; }  // not rewarded yet
    bool IsReceived() const { return isReceived_; }          // the list was loaded since the start
    bool IsFriendDataUpdated() const { return isUpdated_; }  // it contains somebody new
    bool IsFriend(const Entity* guest) const;                // the character belongs to a friend
    bool IsFriend(int friendId) const { return GetFriendData(friendId); }
    const Friend* GetFriendData(int friendId) const;

    // ---- Requests to the service. `true` only means that the request was processed. A player
    // without a name cannot meet others at random. Requests about a single player throw.
    struct Lists {
        List<Friend> friends, requests;
        int toldMinutes = -1;  // playing time that the service knows now
    };
    static Fetch<Lists> CgiGetFriendList();
    static Fetch<std::optional<Friend>> CgiSearchFriend(int friendId);
    static Fetch<std::optional<Friend>> CgiRandomFriend();
    static Fetch<List<Friend>> CgiTrialFriendList(int max);
    static Fetch<bool> CgiRegistFriend(std::string name, int minute = -1);
    static Fetch<bool> CgiApplyFriend(int friendId);
    static Fetch<bool> CgiApproveFriend(int friendId);
    static Fetch<bool> CgiRefuseFriend(int friendId);
    // Loads a random player; false: nobody was found.
    static Fetch<bool> UpdateRandomFriend();
    bool ExistRandomFriend() const { return randomFriend_.has_value(); }
    const std::optional<Friend>& GetRandomFriend() const { return randomFriend_; }

    // Uses the result of CgiGetFriendList. After a failed request nothing changes.
    void RefreshFriendList(Lists lists);

    Bytes Write();
    void Load(const Bytes& data);

    // ---- Messages to others
    static std::string GetFriendPage();  // website of the game; empty without a service
    // Starts an email; the player chooses the receiver. False: this device cannot write emails.
    static bool ActionSendMail(const std::string& subject, const std::string& text);
    static bool SendInvitation();  // contains the player's number
    static bool TellOfRequest();   // about a friend request

    // The first screen for friends: it asks for a name, shows the list, or sends a request to
    // `other`.
    static std::shared_ptr<SubForm> GetCurrentForm(const Friend* other = nullptr);
    // Fills a rectangle with a vertical gradient between two colours, as in one of those screens.
    // The gradient starts at `sx`, `sy`.
    static void DrawGradation(morvo::Graphics& g, int dx, int dy, int sx, int sy, int w, int h,
                              int sr, int sg, int sb, int dr, int dg, int db);

  private:
    // Everybody who has ever been a friend, with the minutes that were already counted.
    struct FriendPlayTimeData {
        int friendId = 0, minute = 0, state = 0;

        void Serialize(OutputStream& out) const;
        void Deserialize(InputStream& in);
    };
    int Count(const Friend& other);

    SecureProperty save_;
    List<Friend> friends_, requests_, newFriends_;
    List<FriendPlayTimeData> history_;
    std::optional<Friend> randomFriend_;
    bool isReceived_ = false, isUpdated_ = false;
    int toldMinutes_ = -1;  // the service knows this number
};
using FriendData = MyFriend;

}  // namespace game
