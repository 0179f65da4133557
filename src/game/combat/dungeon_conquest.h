#pragma once
#include "game/combat/conquest.h"
#include "game/combat/game_object.h"
#include "game/common/save_fields.h"

namespace game {
struct DungeonData;

// A party in a cave. It walks from left to right, and its first member fights the nearest enemy.
class DungeonConquest final : public Conquest {
  public:
    using GameObject = conquest::GameObject;
    enum State : int {
        None,
        WaitingForMember,
        Advancing,
        EnemyAppearing,
        Battling,
        MemberAttacking,
        EnemyAttacking,
        MemberKnockedOut,
        EnemyKnockedOut,
        FormationToFront,
        GettingTreasure,
        Lose,
        Victory,
        Completed,
        FadeShift,  // to the next floor
        GettingExp,
        StateNum,
    };
    static constexpr int kEndlessId = -1;  // there is only one at a time

    int dataId = 0;
    int64_t dungeonId = -1;                // the entrance
    int travelDistance = 0;                // on this floor, in pixels
    int travelDepth = 0;                   // floors below the first
    List<GameObject> memberQueue;          // the first member fights
    List<GameObject> dungeonObjectQueue;   // monsters and chests ahead, the nearest first
    List<GameObject> effectList;           // effects above them
    List<int> gotTreasureDataIds;          // found, but not yet handed out
    int gainExp = 0, gainExpParamId = -1;  // for the first member
    bool isOver = false;                   // is removed in this update

    Type type() const override { return Dungeon; }
    morvo::Location place() const override;
    int EntryCost() const override;
    int CostOf(const Entity& member) const override;
    const DungeonData& data() const;
    Entity* dungeon() const;   // null: the entrance is gone
    int progressRate() const;  // percent of this floor
    bool isEndlessDungeon() const;
    bool isInside() const { return state >= Advancing; }

    void ChangeState(State next) { state = next, frame = 0; }
    void PlaceDungeonObjects();               // for a new floor
    static const DungeonData& PickEndless();  // any dungeon without an end
    static std::string_view ToString2(int state);
    std::string ToString() const;

    void Saved(auto& io) {
        SavedParty(io);
        io.Expect(state >= None && state < StateNum, "a party in a dungeon is in no known state");
        io(dataId, dungeonId, travelDistance, travelDepth, Optionals(memberQueue),
           Optionals(dungeonObjectQueue), effectList, gotTreasureDataIds, gainExp, gainExpParamId);
    }

  private:
    void Place(GameObject object, int distanceRate);  // percent of the floor
    bool IsTaken(int distanceRate) const;
    template <class Make>
    void Strew(int rate, int least, int most, Make make);
};

}  // namespace game
