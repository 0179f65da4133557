#pragma once
#include <vector>

#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {
class Subset;
struct JobData;
struct JobGroupData;
struct ParameterComponent;

// The realm as a whole: its ruler, and how many people, buildings and goods it has. Guests from
// other players count as residents, unless the caller excludes them.
class OstrelSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;

    ParameterComponent& parameter() const;  // shared by all towns
    int stamina() const;
    int facilitiesCount() const;

    static Entity* GetKing(World& world);  // null: there is no ruler yet
    static Subset& GetResidents(World& world, bool includeFriend);
    static int CountResidnets(World& world, bool includeFriend);
    static int GetMaxResidents(World& world);
    static int CountHouseowner(World& world);
    static int CountResidentHasSkill(World& world, int skillDataId);
    static int CountResidentLowParameter(World& world, int paramId,
                                         int lowRateThreshold);  // percent

    static bool IsRecruited(World& world, const JobData& job);
    static bool IsRecruited(World& world, const JobGroupData& jobGroup);
    static int CountRecruitedJobs(World& world);

    static int CountFacilities(World& world, int mapChipDataId);
    static std::vector<int> CountBuiltCells(World& world);          // finished, by kind
    static int CountBuiltMapChip(World& world, int mapChipDataId);  // finished
    static int CountBuiltMapChipAll(World& world);                  // … of any kind
    static int CountTreasureStock(World& world);
    static int CountItemStock(World& world);

  private:
    void OnDestructMapChips(const Entities& chips, bool byAttack);

    Entity* king_ = nullptr;
};

}  // namespace game
