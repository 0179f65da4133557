#pragma once
#include <vector>

#include "base/coordinate.h"
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {
class Subset;
struct CollideEventArgs;
struct JobData;
struct TakeDamageEventArgs;

// A fight seen from the side, for developers. Two bosses stand at the ends of a strip. Fighters
// come from both sides and shoot at the nearest enemy. The player sends fighters of each job. The
// fight never ends.
class ExpeditionBattleSystem final : public BaseSystem {
  public:
    static constexpr int JOB_LIST_HEIGHT = 49;
    struct Job {
        const JobData* Data;
        int Num = 100;  // how many can still be sent
        int Gauge = 0;  // the player can send one when it is at 100
        bool IsReady() const { return Num > 0 && Gauge >= 100; }
    };
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;

    const std::vector<Job>& Jobs() const { return jobs_; }
    void OnPushJobButton(int index);
    void DrawJobListElement(morvo::Graphics& g, int index, int x, int y) const;
    Entity* CreateHuman(int row, int jobId, int gender, bool isAlly);

  private:
    void Shoot(Entity& shooter, Vector3 from, int skill, float speed);
    void FindCollisions();
    void OnCollide(const CollideEventArgs& args);
    void OnTakeDamage(const TakeDamageEventArgs& args);
    void OnProjectileImpact(Entity* projectile);

    int loopCounter_ = 0;
    std::vector<Job> jobs_;
    Entity* bosses_[2] = {};  // the boss of the enemy, then ours
    Subset* fighters_ = nullptr;
    Subset* shots_ = nullptr;
};

}  // namespace game
