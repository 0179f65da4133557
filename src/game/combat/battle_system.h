#pragma once
#include <functional>
#include <memory>
#include <span>
#include <vector>

#include "app/touch.h"
#include "base/coordinate.h"
#include "game/combat/battle_helper.h"
#include "game/combat/team.h"
#include "game/ecs/system.h"

namespace game {
class BossConquest;

// What a beaten monster leaves: a chest, or experience for one parameter.
enum class PrizeType { Treasure, Exp };
struct BattlePrize {
    PrizeType type = PrizeType::Treasure;
    int dataId = 0;  // the number of the chest
    int paramId = 0;
    int value = 0;  // the amount of experience
};

// A battle of two teams, from the entrance to the way home. The fighters act by themselves
// (FighterSystem). The player can use some items, retreat, or pay for another try.
class BattleSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
    enum State {
        STATE_STARTING,
        STATE_BONUS_CHANCE,
        STATE_BATTLING,
        STATE_ENDING,
        STATE_GETTING_EXP
    };
    enum BonusChance { BONUS_CHANCE_NONE, BONUS_CHANCE_EXP, BONUS_CHANCE_TREASURE };
    enum class Result { None, Victory, Defeat, GiveUp };
    enum class Kind { Boss, Guerrilla, PvP };

    void Init(World& world) override;
    void Update(int frameCount) override;
    void Draw(morvo::Graphics& g) override;

    void Start(const TeamMember& own, const TeamMember& opponents,
               std::shared_ptr<BossConquest> conquest, Kind kind, std::function<void()> leave);

    State state() const { return state_; }
    bool IsBeforeFight() const { return state_ <= STATE_BONUS_CHANCE; }
    bool isPvP() const { return kind_ == Kind::PvP; }
    bool isGuerrilla() const { return kind_ == Kind::Guerrilla; }
    int bonusChance() const { return bonusChance_; }
    int GetTerrain() const;  // −1: ground that suits no weapon
    Result result() const { return result_; }
    static bool IsAnnihilated(const Team& team);
    static Entities GetAllMembers(std::span<const Team> teams);
    void BreakOff();
    bool CanRetreat() const { return kind_ == Kind::Boss; }
    static const int RETREAT;  // the number that its button sends

    void AddPrize(const BattlePrize& prize) { prizes_.push_back(prize); }
    void ClearPrizes() { prizes_.clear(); }
    void AddGuerrillaPrize();
    const std::vector<BattlePrize>& prizes() const { return prizes_; }

  private:
    void ChangeState(State state);
    void UpdateStarting();
    void UpdateBattling();
    void UpdateEnding();
    void BeginEnding();
    void ShareExp();
    void AskForRetry();
    void Finish();
    void BringHome();

    void OnAttack(const List<AttackResult<Entity>>& blows);
    void OnCure(const List<CureResult<Entity>>& cures);
    void OnTouchEvent(const morvo::TouchEvent& event);
    void UseItem(size_t button);

    Team& Own() { return teams_[0]; }

    Team teams_[2];
    std::shared_ptr<BossConquest> conquest_;  // null in the arena
    Kind kind_ = Kind::Boss;
    std::function<void()> leave_;  // closes the screen of the fight
    State state_ = STATE_STARTING;
    int frame_ = 0;
    int bonusChance_ = BONUS_CHANCE_NONE;
    Result result_ = Result::None;
    bool isFinished_ = false;
    int retryCount_ = 0;
    bool asksForRetry_ = false, wantsRetry_ = false;
    std::vector<BattlePrize> prizes_;
    std::vector<Vector3> places_;  // where the player's team stands after its entrance
    std::vector<int> items_;       // one button for each
};

}  // namespace game
