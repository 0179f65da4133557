/*
 * Sends one resident on a survey and follows the survey flag, which is set after the start and the
 * way home, and cleared once the survey is completed.
 */
#include "game/economy/survey_system.h"

#include "game/data/survey_data.h"
#include "game/ecs/components/human_states.h"
#include "game/fixture/lived_in.h"

using namespace game;

TEST_CASE("a surveyor is away until there is a result") {
    LivedIn realm;
    auto& surveys = realm.world.system<SurveySystem>();
    Entity& e = *TownSystem::GetResidents(realm.world, &realm.town()).front();
    surveys.StartSurvey({&*Data::surveyData.begin()}, e, {140, 140});
    realm.GoHome();
    CHECK(e.human().Check(HumanComponent::FLAG_SURVEY));
    // Passes a copy, so the argument does not point into runningSurveys() while that survey is
    // being completed.
    surveys.CompleteSurvey(Survey(surveys.runningSurveys().at(0)));
    realm.stage.Leave();
    CHECK_FALSE(e.human().Check(HumanComponent::FLAG_SURVEY));
    CHECK(e.ai().state != HumanComponent::STATE_SURVEYING);
}
