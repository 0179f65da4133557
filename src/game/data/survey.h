#pragma once
#include <cstdint>
#include <span>

#include "base/list.h"
#include "game/game.h"

namespace morvo {
class InputStream;
class OutputStream;
}  // namespace morvo

namespace game {
class Entity;
struct SurveyData;

struct SurveyLocation {
    int x = 0, y = 0;
    bool operator==(const SurveyLocation&) const = default;
};

// A resident who is out to look for something. Its success was decided when it set out.
struct Survey {
    List<int> DataIds;
    int64_t SurveyorEntityId = 0;
    int64_t FinishTimeMillis = 0;
    SurveyLocation Location;

    Survey() = default;
    Survey(std::span<SurveyData* const> datas, const Entity& surveyor, int64_t finishTimeMillis,
           SurveyLocation location);

    Entity* Surveyor() const;
    int64_t RemainingTimeMillis() const;
    int64_t RemainingTimeSeconds() const { return RemainingTimeMillis() / 1000; }

    void Serialize(OutputStream& out) const;
    void Deserialize(InputStream& in);
};

struct SurveyResult {
    struct Detail {
        int DataId = 0, SuccessRate = 0;
        bool Succeeded = false, CanEarnReward = false;
        explicit Detail(const SurveyData& surveyData);
        bool IsRegrettablyFailure() const;
    };
    List<Detail> Details;
    int64_t SurveyorEntityId = 0;
    SurveyLocation Location;

    SurveyResult(std::span<SurveyData* const> surveyDatas, const Entity& surveyor,
                 SurveyLocation location);
    Entity* Surveyor() const;
};

}  // namespace game
