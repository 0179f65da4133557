#pragma once
#include <string>

#include "base/coordinate.h"
#include "game/common/time_units.h"
#include "game/ecs/entity.h"
#include "game/ecs/system.h"
#include "game/town/define.h"

namespace game {
class GameFriend;
class Subset;

// Characters of other players who are friends. They stay at an inn for a while, and live and fight
// like residents.
class OwnerPlayerSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
    static constexpr int kStay = Lib::SecToFrame(Define::FRIEND_STAY_TIME);

    void Init(World& world) override;
    void Update(int frameCount) override;
    void DrawDynamic(morvo::Graphics& g) override;

    Entity& AddFriendResident(GameFriend& friendly, morvo::Location at, Entity* town);
    // Chooses a friend who has a character and is not here yet. Null: there is none.
    Entity* AddRandomFriendResident(morvo::Location at, Entity* town);
    Entity* InviteFriend(Entity& bed);  // the same, and the friend gets this bed
    static bool IsStaying(World& world, int friendId);
    Entities SearchStayingFriendsInInn(const Entity& land) const;

    void Saved(auto& io) { io(frame_); }

  private:
    static void ReturnFriend(Entity& e);

    Subset* subset_ = nullptr;
    int frame_ = 0;
};

// The id of the player who owns the character.
const std::string& GetFrindId(const OwnerPlayerComponent& owner);
int GetFrindIdInt(const OwnerPlayerComponent& owner);

}  // namespace game
