#pragma once
#include <cstdint>

#include "base/coordinate.h"
#include "base/list.h"
#include "game/ecs/entity.h"

namespace game {
struct AreaData;

// A party that goes out to beat an enemy: its members, its town, and how far it has come.
class Conquest {
  public:
    enum Type : int { None, Dungeon, Boss };
    virtual ~Conquest() = default;
    virtual Type type() const = 0;
    virtual morvo::Location place() const = 0;  // where the party meets
    // Costs in energy: of the whole party, and of one member.
    virtual int EntryCost() const { return 0; }
    virtual int CostOf(const Entity& member) const = 0;

    int id = 0, state = 0, townId = 0, level = 0;
    int frame = 0;  // updates in this state
    int maxMembersNum = 0;
    List<int64_t> memberIds;
    List<int> friendIds;

    int membersNum() const { return int(memberIds.size()); }
    Entities EnumerateMembers() const;  // as in memberIds; null for members who no longer exist
    Entities Members() const;           // those who are alive
    Entities Friends() const;           // characters that other players have lent
    Entity* town() const;

    void SendOut();  // the members set out as soon as they can
    int CountArrivedMember() const;
    bool CheckAllMemberArrived() const { return CountArrivedMember() >= membersNum(); }
    void LeaveLatecomers();                            // members who have not arrived go home
    void ReportAgain();                                // members who have arrived report again
    static bool HasArrived(const Entity& member);      // and waits for the others
    static void CancelMemberConquest(Entity& member);  // the party no longer needs this member
    static void SendBack(Entity& member);              // … who then goes on with the day
    static void Leave(Entity& member);                 // the others go on without this member
    void SendFriendsBack() const;                      // they have not helped, so they need no rest

  protected:
    void SavedParty(auto& io) {
        io(id, state, townId, level, frame, maxMembersNum);
        SavedIds(io, memberIds);
        SavedIds(io, friendIds);
        io(state);
    }
    static void SavedIds(auto& io, auto& ids) {
        bool present = true;
        io(present);
        if (!present) return ids.clear();
        io.Count(ids);
        for (auto& one : ids) io(one);
    }
};

// A party against a boss, who waits in the middle of an area.
class BossConquest final : public Conquest {
  public:
    enum State : int { Hidden, Found, WaitingForMember, Battling, Victory, Lose };

    int areaDataId = -1;    // −1: the guest of a special cave
    int spBossDataId = -1;  // … the number of that guest
    int64_t bossId = -1;
    List<int> followerDataIds;

    Type type() const override { return Boss; }
    morvo::Location place() const override;  // in front of the boss
    int CostOf(const Entity& member) const override;
    Entity* boss() const;  // null: the boss is gone
    const AreaData* area() const;

    void Saved(auto& io) {
        SavedParty(io);
        io(areaDataId, bossId, spBossDataId);
        SavedIds(io, followerDataIds);
    }
};

// Throws somebody or something to a cell nearby, or so many pixels farther. Returns how many
// updates the flight takes.
int ThrowOut(Entity& e, int farther = 0);

}  // namespace game
