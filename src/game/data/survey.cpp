/*
 * Connects a running survey with the table records it is about and with the entity that carries it
 * out. A Survey keeps ids instead of pointers, and a SurveyResult later looks the records up and
 * copies their latest outcome. It must therefore be built while the records still hold that
 * outcome, before ResetResult clears it.
 */
#include "game/data/survey.h"

#include <algorithm>

#include "game/common/clock.h"
#include "game/data/data.h"
#include "game/data/define.h"
#include "game/data/survey_data.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"

namespace game {

Survey::Survey(std::span<SurveyData* const> datas, const Entity& surveyor, int64_t finishTimeMillis,
               SurveyLocation location)
    : SurveyorEntityId(surveyor.id()), FinishTimeMillis(finishTimeMillis), Location(location) {
    for (const SurveyData* data : datas) DataIds.push_back(data->id);
}

Entity* Survey::Surveyor() const { return Worlds::Instance().Main.GetEntity(SurveyorEntityId); }

int64_t Survey::RemainingTimeMillis() const {
    return std::max<int64_t>(0, FinishTimeMillis - AppData::GetTimeMillis());
}

// CanEarnReward is initialized from the member Succeeded, so Succeeded must stay declared before
// it.
SurveyResult::Detail::Detail(const SurveyData& data)
    : DataId(data.id),
      SuccessRate(data.successRateLately()),
      Succeeded(data.succeededLately()),
      CanEarnReward(Succeeded) {}

bool SurveyResult::Detail::IsRegrettablyFailure() const {
    return !Succeeded &&
           SuccessRate >= Define::SURVEY_REGRETTABLY_FAILURE_THRESHOLD_OF_SUCCESS_RATE;
}

SurveyResult::SurveyResult(const Survey& survey)
    : SurveyorEntityId(survey.SurveyorEntityId), Location(survey.Location) {
    // An id without a record is skipped, so Details can be shorter than DataIds.
    for (int id : survey.DataIds)
        if (const SurveyData* data = Data::surveyData.Find(id)) Details.push_back(Detail(*data));
}

Entity* SurveyResult::Surveyor() const {
    return Worlds::Instance().Main.GetEntity(SurveyorEntityId);
}

}  // namespace game
