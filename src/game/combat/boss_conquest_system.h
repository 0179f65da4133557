#pragma once
#include <map>
#include <memory>
#include <vector>

#include "game/combat/conquest.h"
#include "game/combat/conquest_buttons.h"
#include "game/ecs/system.h"

namespace morvo {
struct TouchEvent;
}
namespace game {
struct SpecialBossData;
struct TownArea;

// Bosses and the parties that fight them: which bosses have been found, which parties are on their
// way, and the results. There is one record for each boss of the island until he is beaten.
class BossConquestSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;
    void LateUpdate() override;
    void DrawDynamic(morvo::Graphics& g) override;

    void AddConquest(Entity& boss);
    void StartConquest(BossConquest& conquest);  // its party has been chosen
    void StartBossBattle(BossConquest& conquest);
    void CancelConquest(BossConquest& conquest);
    void CompleteConquest(BossConquest& conquest);
    void OnHumanDied(Entity* human);  // the others go on
    static void ResetConquest(BossConquest& conquest) {
        ChangeState(&conquest, BossConquest::Found);
    }
    static void ChangeState(BossConquest* conquest, BossConquest::State state) {
        if (conquest) conquest->state = state;
    }

    const std::vector<std::shared_ptr<BossConquest>>& conquests() const { return conquests_; }
    std::shared_ptr<BossConquest> SearchConquest(int id) const;
    BossConquest* SearchConquest(const Entity& boss) const;
    BossConquest* SearchConquest(const AreaData& area) const;
    bool IsFound(const Entity& boss) const;
    void Forget(const Entity& boss);  // the mist covers it again
    int CountChallengeAbleConquest() const;
    bool ExistsStartedConquest() const;
    static int GetMaxMembersNum();

    static List<int> ChoiceFollowerIdsRandomly(const AreaData& area);
    static List<int> GetFollowerIdsGuerrilla(const SpecialBossData& boss);

    void Saved(auto& io) {
        io(createdBossConquestsNum_);
        io.Count(conquests_);
        for (auto& conquest : conquests_) {
            if (!conquest) conquest = std::make_shared<BossConquest>();
            int id = conquest->id;
            bool present = true;
            io(id, present);
            if (present) conquest->Saved(io);
        }
    }

  private:
    void OnButtonTouch(const morvo::TouchEvent& event, Entity* entity);
    void OnBossFound(Entity* boss);
    void OnAddTownArea(const TownArea& area);
    void OnArrivedAtConquestPlace(Entity* member);
    void OnBossConquestVictory(BossConquest* conquest);
    void OnBossConquestDefeat(BossConquest* conquest);

    int createdBossConquestsNum_ = 0;  // gives each record its number
    std::vector<std::shared_ptr<BossConquest>> conquests_;
    ConquestButtons buttons_;
};

}  // namespace game
