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

// Another player, as the service tells of him.
struct Friend {
    enum State : int { STATE_APPLY = 1, STATE_APPLY_WAIT, STATE_FRIEND };  // he asks; he is asked

    int friendId = 0;
    std::string name;  // ends with the mark that keeps it from being translated
    int state = STATE_APPLY;
    int minute = 0;   // that he has played
    int updated = 0;  // seconds since 1970

    // "107|Maude|3|125|1900000000"; nothing if it names nobody.
    static std::optional<Friend> Read(std::string_view record);
    static List<Friend> ReadList(std::string_view records);

    void Serialize(OutputStream& out) const;
    void Deserialize(InputStream& in);
};

int FriendIdOf(const Entity& guest);  // whose character it is; 0: nobody's

// The player's place among others: his name there, his friends, and who would like to be one.
class MyFriend {
  public:
    static constexpr int FRIEND_MAX = 30;
    static constexpr int PLAY_BONUS_INTERVAL_MINUTE = 40, PLAY_BONUS_MAX = 20,
                         PLAY_NEW_FRIEND_BONUS = 7;
    enum SaveInt {
        FRISAVEI_FLAG,
        FRISAVEI_MINUTE_MY,
        FRISAVEI_MINUTE_PREVIOUS,
        FRISAVEI_MINUTE_DIFF,  // that friends have played since the last bonus
        FRISAVEI_MINUTE_TOTAL,
        FRISAVEI_SAVE_VERSION,
        FRISAVEI_END,
    };
    static constexpr int FRISAVE_FLAG_ABOUT_FRIEND = 1;  // the explanation was shown

    static MyFriend& GetInstance();
    MyFriend();

    bool CheckRegistFriend() const { return !GetFriendName().empty(); }
    std::string GetFriendName() const { return save_.strs[0]; }  // empty: he has none yet
    void SetFriendName(const std::string& name) { save_.strs[0] = name; }
    static std::string GetFriendID();
    // Nothing in it that the service, or a list of names, would refuse.
    static bool IsEffectiveRegistName(std::string_view name, int max = -1);  // letters
    SecureInt& Saved(SaveInt slot) { return save_.ints[slot]; }
    void UpdatePlayTime();
    int GetPlayBonus();                // for what friends have played, in diamonds
    static void PlayBonus(int value);  // pays so many
    bool TakeNewFriend(int friendId);  // false: he is none, or not any more
    // Offers that he has put off while he plays this realm.
    bool alreadyCheckPlayTimeBonus_ = false, alreadyCheckNewFriendBonus_ = false;
    void InitializeData() { alreadyCheckPlayTimeBonus_ = alreadyCheckNewFriendBonus_ = false; }
    void NewGame() { InitializeData(); }
    void LoadGame() { InitializeData(); }

    const List<Friend>& friendList() const { return friends_; }
    const List<Friend>& applyList() const { return requests_; }
    const List<Friend>& newFriendList() const { return newFriends_; }  // not paid for yet
    bool IsReceived() const { return isReceived_; }  // in this run: only then it says who is none
    bool IsFriendDataUpdated() const { return isUpdated_; }  // with somebody never seen before
    bool IsFriend(const Entity* guest) const;                // a character that a friend has sent
    bool IsFriend(int friendId) const { return GetFriendData(friendId); }
    const Friend* GetFriendData(int friendId) const;

    // ---- Questions to the service. `true` says no more than that it was done. A player without a
    // name meets nobody by chance, and a question about one player throws.
    struct Lists {
        List<Friend> friends, requests;
        int toldMinutes = -1;  // that the service has heard of meanwhile
    };
    static Fetch<Lists> CgiGetFriendList();
    static Fetch<std::optional<Friend>> CgiSearchFriend(int friendId);
    static Fetch<std::optional<Friend>> CgiRandomFriend();
    static Fetch<List<Friend>> CgiTrialFriendList(int max);
    static Fetch<bool> CgiRegistFriend(std::string name, int minute = -1);
    static Fetch<bool> CgiApplyFriend(int friendId);
    static Fetch<bool> CgiApproveFriend(int friendId);
    static Fetch<bool> CgiRefuseFriend(int friendId);
    // Remembers somebody by chance; false if nobody was found.
    static Fetch<bool> UpdateRandomFriend();
    bool ExistRandomFriend() const { return randomFriend_.has_value(); }
    const std::optional<Friend>& GetRandomFriend() const { return randomFriend_; }

    // What CgiGetFriendList brought; a failed question changes nothing.
    void RefreshFriendList(Lists lists);

    Bytes Write();
    void Load(const Bytes& data);

    // ---- Telling others
    static std::string GetFriendPage();  // where they find the game; empty without a service
    // Begins a mail to whomever the player chooses; false: this device writes none.
    static bool ActionSendMail(const std::string& subject, const std::string& text);
    static bool SendInvitation();  // with his number
    static bool TellOfRequest();   // … that he has asked for friendship

    // The screen with which friendship begins: for a name, the list, or a request to `other`.
    static std::shared_ptr<SubForm> GetCurrentForm(const Friend* other = nullptr);
    // Fills a rectangle with a colour that turns into another from top to bottom, as one of those
    // screens does. Its picture begins at `sx`, `sy`.
    static void DrawGradation(morvo::Graphics& g, int dx, int dy, int sx, int sy, int w, int h,
                              int sr, int sg, int sb, int dr, int dg, int db);

  private:
    // Everybody who was ever a friend, with the minutes that have counted already.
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
    int toldMinutes_ = -1;  // that the service knows of
};
using FriendData = MyFriend;

}  // namespace game
