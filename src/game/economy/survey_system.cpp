#include "game/economy/survey_system.h"

#include "game/ecs/save_stream.h"

namespace game {

void SurveySystem::Init(World&) {}

bool SurveySystem::NeedsUpdate(int) { return false; }

void SurveySystem::Update(int) {}

bool SurveySystem::NeedsDrawDynamic() { return false; }

void SurveySystem::DrawDynamic(morvo::Graphics&) {}

void SurveySystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

void SurveySystem::Saved(auto& io) {
    // The surveys under way: their number, then the records.
    int32_t surveys = 0;
    io(surveys);
}
void SurveySystem::Serialize(SaveWriter& out) { Saved(out); }
void SurveySystem::Deserialize(SaveReader& in) { Saved(in); }

}  // namespace game
