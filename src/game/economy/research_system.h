#pragma once
#include "base/list.h"
#include "game/data/research.h"
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {

// Research of the realm. A subject is found when its conditions are met. A researcher takes it up,
// and the town delivers material. Then the researcher works in a laboratory until the time is over.
// That is real time, so it also passes while the game is closed.
class ResearchSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;  // also runs while the research screen is open

    // The states of a subject: found, prepared, running, completed. Some must rest before they can
    // be researched again. Research that is stopped early loses its material.
    static bool IsFindable(const Research& research);  // all its conditions are met
    void CheckAndFindResearches();
    void FindResearch(const Research& research);
    static bool IsFindTermTextReleased(const Research& research);
    void AttachResearcher(Research& research, const Entity& researcher);
    // The current town gives as much of one material as is missing, or as much as it has. False: it
    // gave nothing.
    static bool AddPoints(Research& research, int row);
    bool StartResearch(Research& research);  // false: the researcher has no laboratory
    void CompleteResearch(Research& research);
    void TellResults() { isAsked_ = true; }  // in the next update; the player touched a laboratory
    void RebirthComplate(Research& research);
    void CancelResearch(Research& research);

    List<Research>& researches() { return researches_; }
    const Research* SearchResearch(int dataId) const;  // null: there is none
    static void ApplyResearchResult(const Research& research);
    int GetResearchCount(int dataId) const;  // how often it was completed
    bool IsResearched(int dataId) const { return GetResearchCount(dataId) > 0; }
    int TotalResearchCount() const;
    int GetRunningResearchCount() const;
    Research* SearchFacilityResearch(const Entity& lab);
    Research* SearchHumanResearch(const Entity& researcher);
    bool IsRunningResearch(const Entity& lab);
    bool IsAttached(const Entity& researcher) { return SearchHumanResearch(researcher); }

    // The place where a researcher works: the post, or else a laboratory at home. Null: there is
    // none.
    static Entity* SearchLabOf(const Entity& researcher);
    static Entity* SearchAvailableLabAtHomeOf(const Entity& researcher);
    static bool CanResearch(const Entity& human);      // has the skill and a laboratory
    static bool StudiesAtHome(const Entity& scholar);  // as soon as there is a desk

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

    List<Research> researches_;  // one for each subject; addresses do not change
    bool looksForSubjects_ = false, isAsked_ = false;
};

}  // namespace game
