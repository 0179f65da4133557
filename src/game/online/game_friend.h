#pragma once
#include <cstdint>
#include <map>
#include <memory>
#include <string>

#include "base/list.h"
#include "game/common/connect_form.h"
#include "game/common/save_fields.h"
#include "game/data/parameter.h"
#include "game/ecs/spot.h"
#include "service/game_data_record.h"

namespace game {
class Entity;
struct CampaignData;

// A character that another player lends, as he has sent it.
class GameFriend {
  public:
    static constexpr int DATA_VERSION = 100;

    GameFriend() = default;
    ~GameFriend();
    GameFriend(const GameFriend&) = delete;

    int friendId = -1;
    std::string name;
    int rank = 0;  // of his best town
    int jobId = 0, gender = 0;
    int64_t timestamp = 0;  // when it came, in ms

    static Bytes UploadSerialize(Entity& human);
    void DownloadDeserialize(const Bytes& data);  // refuses what our tables do not know

    Entity& GetFriendCharaEntity();  // a draft, as long as this lives
    Entity& CreateHuman(Spot at, bool isDraft, int lifetime);

    void Saved(auto& io) {
        int version = DATA_VERSION;
        io(version, friendId, name, rank, jobId, gender);
        for (int& id : equipIds_) io(id);
        io(timestamp, paramSet_);
        SavedSkills(io);
    }

  private:
    void SavedSkills(auto& io) {
        io(Byte(skillMaxSlotNum_), skillDataIds_, skillInvocationLevels_);
        io.Count(equipLevels_);
        for (int& level : equipLevels_) io(level);
    }
    void Sent(auto& io) {
        int version = DATA_VERSION;
        io(version, jobId, gender);
        for (int& id : equipIds_) io(id);
        io(paramSet_);
        SavedSkills(io);
    }
    void Check() const;

    std::array<int, 5> equipIds_ = {};
    ParamSet paramSet_;
    int skillMaxSlotNum_ = 0;
    List<int> skillDataIds_, skillInvocationLevels_;
    List<int> equipLevels_;  // by slot, in his realm
    Entity* chara_ = nullptr;
};

Entity* FindHelper();  // whom the player lends to his friends; null: nobody who lives here now
int CalcFriendCost(const GameFriend& sent);  // energy; who has played longer, costs more

// How far another player has come in a campaign.
struct CampaignFriend {
    int dayNum = 0, friendId = 0, campaignId = -1;
    List<int> defeatCount;  // one for each line of the campaign's term

    void DownloadDeserialize(const Bytes& data);
    bool CheckCampain(const CampaignData& data) const;  // belongs to it, and is not too old

    void Saved(auto& io) {
        io(dayNum, friendId, campaignId);
        SavedCounts(io);
    }
    void SavedCounts(auto& io) {
        int count = int(defeatCount.size());
        io(Short(count));
        defeatCount.resize(size_t(std::max(count, 0)));
        for (int& number : defeatCount) io(number);
    }
};

// What friends have sent, and when each has helped last.
class GameFriendManager {
  public:
    static GameFriendManager& GetInstance();

    // Shared: a screen may still draw somebody who has been replaced meanwhile.
    std::shared_ptr<GameFriend> GetGameFriend(int friendId) const;  // null: none came
    const CampaignFriend* GetCampaignFriend(int friendId) const;
    bool ContainsGameFriend(int friendId) const { return gameFriends_.contains(friendId); }
    bool ContainsCampaignFriend(int friendId) const { return campaignFriends_.contains(friendId); }
    // Whom he has driven off, one number for each target; null: he takes no part.
    const CampaignFriend* GetPartIn(const CampaignData& campaign, int friendId) const;

    // ---- Questions to the service. Friends whose row is damaged for good are friends no longer.
    struct Rows {
        List<GameDataRecord> rows;
        bool hasRefused = false;  // then the list of friends is out of date
    };
    static Fetch<Rows> RefreshGameData(List<int> friendIds, std::string columns,
                                       bool refuseWhenFailed);
    static Fetch<Rows> CgiRefreshFriend(bool all);  // or only those who have sent nobody yet
    static Fetch<Rows> RefreshFriends(List<int> friendIds);
    static Fetch<Rows> CgiGeFriendDataList(List<int> friendIds);  // also of who is no friend
    static Fetch<Rows> CgiGetCampaignData(List<int> friendIds);
    // ---- What came
    static List<std::shared_ptr<GameFriend>> ReadFriends(const Rows& rows);
    void TakeFriends(const Rows& rows);
    void TakeCampaigns(const Rows& rows);
    void RemoveNotFriend();  // once the list of friends has come

    void SetFriendLastConquestTime(int friendId, int64_t timeMillis);
    bool IsFriendCoolingdownConquest(int friendId) const {
        return GetRemainingConquestCooldownTimeMillis(friendId) > 0;
    }
    int64_t GetRemainingConquestCooldownTimeMillis(int friendId) const;
    int64_t GetEstimatedConquestCooldownFinishTimeMillis(int friendId) const;  // −1: none

    Bytes Write() const;
    void Read(const Bytes& data);

  private:
    std::map<int, std::shared_ptr<GameFriend>> gameFriends_;
    std::map<int, CampaignFriend> campaignFriends_;
    std::map<int, int64_t> friendLastConquestTimes_;
};

}  // namespace game
