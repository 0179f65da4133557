#pragma once
#include "game/combat/conquest.h"
#include "game/combat/game_object.h"
#include "game/common/save_fields.h"

namespace game {
struct DungeonData;

// A party in a cave. It walks from left to right; the first of it fights whatever is nearest.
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
    static constexpr int kEndlessId = -1;  // there is one such run at a time

    int dataId = 0;
    int64_t dungeonId = -1;                // the entrance
    int travelDistance = 0;                // on this floor, in pixels
    int travelDepth = 0;                   // floors below the first
    List<GameObject> memberQueue;          // the first one fights
    List<GameObject> dungeonObjectQueue;   // what lies ahead, the nearest first
    List<GameObject> effectList;           // what floats over them
    List<int> gotTreasureDataIds;          // not yet handed out
    int gainExp = 0, gainExpParamId = -1;  // that flows to the first one
    bool isOver = false;                   // leaves the register with this update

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
    void PlaceDungeonObjects();               // a new floor
    static const DungeonData& PickEndless();  // any that has no bottom
    static std::string_view ToString2(int state);
    std::string ToString() const;

    void Saved(auto& io) {
        SavedParty(io);
        io.Expect(state >= None && state < StateNum, "a party in a dungeon is in no known state");
        io(dataId, dungeonId, travelDistance, travelDepth, Optionals(memberQueue),
           Optionals(dungeonObjectQueue), effectList, gotTreasureDataIds, gainExp, gainExpParamId);
    }

  private:
    void Place(GameObject object, int distanceRate);  // percent of the way
    bool IsTaken(int distanceRate) const;
    template <class Make>
    void Strew(int rate, int least, int most, Make make);
};

}  // namespace game
