#pragma once
#include "game/ecs/entity.h"
#include "game/ecs/system.h"
#include "game/town/define.h"

namespace game {
class Subset;

// Characters of friends who stay at an inn for a while. They live and fight like everybody here.
class OwnerPlayerSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
    static constexpr int kStay = Define::FRIEND_STAY_TIME * 20;  // updates

    void Init(World& world) override;
    void Update(int frameCount) override;
    void DrawDynamic(morvo::Graphics& g) override;

    // A friend with a character who is not here yet moves into this bed; null: there is none.
    Entity* InviteFriend(Entity& bed);
    Entities SearchStayingFriendsInInn(const Entity& land) const;

    void Saved(auto& io) { io(frame_); }

  private:
    static void ReturnFriend(Entity& e);

    Subset* subset_ = nullptr;
    int frame_ = 0;
};

}  // namespace game
