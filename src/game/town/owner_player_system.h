#pragma once
#include <string>

#include "base/coordinate.h"
#include "game/ecs/entity.h"
#include "game/ecs/system.h"
#include "game/town/define.h"

namespace game {
class GameFriend;
class Subset;

// Characters of friends who stay at an inn for a while. They live and fight like everybody here.
class OwnerPlayerSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
    static constexpr int kStay = Define::FRIEND_STAY_TIME * 20;  // updates

    void Init(World& world) override;
    void Update(int frameCount) override;
    void DrawDynamic(morvo::Graphics& g) override;

    Entity& AddFriendResident(GameFriend& friendly, morvo::Location at, Entity* town);
    // One who has a character and is not here yet; null: there is none.
    Entity* AddRandomFriendResident(morvo::Location at, Entity* town);
    Entity* InviteFriend(Entity& bed);  // the same, and he moves into this bed
    Entities SearchStayingFriendsInInn(const Entity& land) const;

    void Saved(auto& io) { io(frame_); }

  private:
    static void ReturnFriend(Entity& e);

    Subset* subset_ = nullptr;
    int frame_ = 0;
};

// The number of the player whose character it is.
const std::string& GetFrindId(const OwnerPlayerComponent& owner);
int GetFrindIdInt(const OwnerPlayerComponent& owner);

}  // namespace game
