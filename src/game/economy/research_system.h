#pragma once
#include "base/list.h"
#include "game/data/research.h"
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {

// What the realm studies. A subject is found when its terms hold. Somebody with spectacles takes it
// up, the town brings material, and then he sits in his laboratory until the real clock says that
// it is done, also while nobody plays.
class ResearchSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;  // the research screen keeps it going, too

    // A subject's way: found, prepared by somebody, begun, completed; some rest before they can be
    // studied again. Whatever ends early loses the material.
    static bool IsFindable(const Research& research);  // all its terms hold
    void CheckAndFindResearches();
    void FindResearch(const Research& research);
    static bool IsFindTermTextReleased(const Research& research);
    void AttachResearcher(Research& research, const Entity& researcher);
    // The current town brings as much of one material as is missing, or as it has. False: nothing.
    static bool AddPoints(Research& research, int row);
    bool StartResearch(Research& research);  // false: there is no laboratory for him
    void CompleteResearch(Research& research);
    void RebirthComplate(Research& research);
    void CancelResearch(Research& research);

    List<Research>& researches() { return researches_; }
    const Research* SearchResearch(int dataId) const;  // null: there is no such subject
    static void ApplyResearchResult(const Research& research);
    int GetResearchCount(int dataId) const;  // how often it was completed
    bool IsResearched(int dataId) const { return GetResearchCount(dataId) > 0; }
    int TotalResearchCount() const;
    int GetRunningResearchCount() const;
    Research* SearchFacilityResearch(const Entity& lab);
    Research* SearchHumanResearch(const Entity& researcher);
    bool IsRunningResearch(const Entity& lab);
    bool IsAttached(const Entity& researcher) { return SearchHumanResearch(researcher); }

    // Where he would work: at his post, else at home. Null: nowhere.
    static Entity* SearchLabOf(const Entity& researcher);
    static Entity* SearchAvailableLabAtHomeOf(const Entity& researcher);
    static bool CanResearch(const Entity& human);  // has the skill and a place

    // In diamonds
    static int CalcCostToCompleteImmediately(const Research& research);
    static int CalcCostToRebirthImmediately(const Research& research);

    void Saved(auto& io) {
        io.Count(researches_);
        for (Research& research : researches_) {
            bool present = true;
            io(research.dataId, present, research);
        }
    }

  private:
    void OnChangeHour(int, int) { looksForSubjects_ = true; }
    void OnDestructMapChips(const Entities& chips, bool byAttack);
    void OnHumanDied(Entity* human);

    List<Research> researches_;  // one for each subject; their places stay
    bool looksForSubjects_ = false;
};

}  // namespace game
