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
class World;
struct CampaignData;

// A character that another player lends to friends.
class GameFriend {
  public:
    static constexpr int DATA_VERSION = 100;

    GameFriend() = default;
    ~GameFriend();
    GameFriend(const GameFriend&) = delete;

    int friendId = -1;
    std::string name;
    int rank = 0;  // of the player's best town
    int jobId = 0, gender = 0;
    int64_t timestamp = 0;  // arrival time in ms

    static Bytes UploadSerialize(Entity& human);
    void DownloadDeserialize(const Bytes& data);  // throws if our tables lack something in it

    Entity& GetFriendCharaEntity();  // a draft that exists as long as this object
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
    List<int> equipLevels_;  // index: slot
    Entity* chara_ = nullptr;
};

Entity* FindHelper(const World& world);  // the character for friends; null: none, or not a resident
int CalcFriendCost(const GameFriend& sent);  // energy; experienced players cost more

// The progress of another player in a campaign.
struct CampaignFriend {
    int dayNum = 0, friendId = 0, campaignId = -1;
    List<int> defeatCount;  // one for each line of the campaign's conditions

    void DownloadDeserialize(const Bytes& data);
    bool CheckCampain(const CampaignData& data) const;  // belongs to it and is not too old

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

// Characters that friends have sent, and the last time when each has helped.
class GameFriendManager {
  public:
    static GameFriendManager& GetInstance();

    // Shared, because a screen may still draw a character that was replaced.
    std::shared_ptr<GameFriend> GetGameFriend(int friendId) const;  // null: none
    const CampaignFriend* GetCampaignFriend(int friendId) const;
    bool ContainsGameFriend(int friendId) const { return gameFriends_.contains(friendId); }
    bool ContainsCampaignFriend(int friendId) const { return campaignFriends_.contains(friendId); }
    // The number for each target of the campaign. Null: this friend takes no part.
    const CampaignFriend* GetPartIn(const CampaignData& campaign, int friendId) const;

    // ---- Requests to the service. If the record of a friend is permanently damaged, the
    // friendship ends.
    struct Rows {
        List<GameDataRecord> rows;
        bool hasRefused = false;  // then the list of friends must be loaded again
    };
    static Fetch<Rows> RefreshGameData(List<int> friendIds, std::string columns,
                                       bool refuseWhenFailed);
    static Fetch<Rows> CgiRefreshFriend(bool all);  // false: only friends without a character yet
    static Fetch<Rows> RefreshFriends(List<int> friendIds);
    static Fetch<Rows> CgiGeFriendDataList(List<int> friendIds);  // not only friends
    static Fetch<Rows> CgiGetCampaignData(List<int> friendIds);
    // ---- Answers
    static List<std::shared_ptr<GameFriend>> ReadFriends(const Rows& rows);
    void TakeFriends(const Rows& rows);
    bool IsReceived() const { return isReceived_; }  // characters were loaded since the start
    void TakeCampaigns(const Rows& rows);
    void RemoveNotFriend();  // call it after the list of friends has arrived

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
    bool isReceived_ = false;
};

}  // namespace game
