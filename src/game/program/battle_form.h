#pragma once
#include <memory>

#include "game/combat/battle_system.h"
#include "game/common/my_form_base.h"

namespace morvo {
class Offscreen;
}
namespace game {

// Shows a battle of two teams in a strip across the view. The battle has a world of its own with
// copies of the fighters. Meanwhile the realm stands still.
class BattleForm final : public MyFormBase {
  public:
    static constexpr int HEIGHT = 196;

    // The party with its friends, monsters and guests against the boss and his followers.
    static Ref<BattleForm> CreateBossBattle(std::shared_ptr<BossConquest> conquest, bool guerrilla);
    // All members must be in `world`, which CreateWorld has created.
    static Ref<BattleForm> CreatePvPBattle(std::shared_ptr<World> world, TeamMember own,
                                           TeamMember opponents);
    static std::shared_ptr<World> CreateWorld();
    // Creates copies of the members and of the monsters in their houses.
    static Entities StandIns(World& world, const Entities& members);

    BattleForm(std::shared_ptr<World> world, BattleSystem::Kind kind);

    bool Init() override;
    bool Update() override;
    void Draw(morvo::Graphics& g) override;
    bool Moves() override;
    bool ProcessBackKey() override;
    bool Finish() override;
    std::string TypeName() const override { return "BattleForm"; }
    bool OnTouchEvent(const morvo::TouchEvent& e) override;

    int GetGameHeight() const override { return HEIGHT; }

  private:
    void LookAtField();
    bool Render(morvo::Graphics& g, morvo::Offscreen& offscreen);
    int Background() const;
    void DrawGround(morvo::Graphics& g) const;

    std::shared_ptr<World> world_;
    BattleSystem::Kind kind_;
    std::shared_ptr<BossConquest> conquest_;  // null in the arena
    TeamMember members_[2];                   // own, opponents
    Ref<morvo::Offscreen> offscreen_;
    int updates_ = 0;
    bool anyoneMoves_ = false;
};

}  // namespace game
