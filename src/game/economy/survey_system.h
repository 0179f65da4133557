#pragma once
#include <memory>
#include <vector>

#include "base/list.h"
#include "base/rect.h"
#include "game/data/survey.h"
#include "game/ecs/system.h"

namespace morvo {
struct TouchEvent;
}
namespace game {
class Entity;
struct SurveyData;

// Surveys of the land. A resident with a survey room at home goes out to search for several things
// at once. This takes real time. Then the player taps the button over the place to end the survey.
class SurveySystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;
    bool NeedsLateUpdate() override { return NeedsUpdate(0); }
    void LateUpdate() override;
    bool NeedsDrawDynamic() override { return NeedsUpdate(0); }
    void DrawDynamic(morvo::Graphics& g) override;

    void StartSurvey(const std::vector<SurveyData*>& surveys, Entity& surveyor,
                     SurveyLocation location);
    void CompleteSurvey(const Survey& survey);  // the caller removes it from the list

    const Survey* SearchSurvey(int xi, int yi) const;  // the first one there, or null
    const Survey* SearchSurvey(const Entity* surveyor) const;
    const Survey* GetRunningSurvey(int index) const;  // null: there are not so many
    int runningSurveysCount() const { return int(runningSurveys_.size()); }
    List<Survey>& runningSurveys() { return runningSurveys_; }
    bool AnySurveyCompleted() const;
    int TopOver(const morvo::Rect& cells) const;  // of the signs there; INT_MAX: there are none
    static int CalcCostToCompleteImmediately(const Survey& survey);  // in diamonds
    static bool IsLivingInAvailableSurveyRoom(const Entity& resident);

    void Saved(auto& io) {
        io.Count(runningSurveys_);
        for (Survey& survey : runningSurveys_) {
            bool present = true;
            io(present, survey);
        }
    }

  private:
    void OnButtonTouch(const morvo::TouchEvent& event, Entity* button);
    void AskToShorten(const Survey& survey);

    List<Survey> runningSurveys_;  // oldest first
    int loopCounter_ = 0;
};

}  // namespace game
