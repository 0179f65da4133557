#include "game/economy/survey_system.h"

namespace game {

void SurveySystem::Init(World&) {}

bool SurveySystem::NeedsUpdate(int) { return false; }

void SurveySystem::Update(int) {}

bool SurveySystem::NeedsDrawDynamic() { return false; }

void SurveySystem::DrawDynamic(morvo::Graphics&) {}

void SurveySystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

}  // namespace game
