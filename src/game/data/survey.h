/*
 * Describes a survey under way and the outcome shown for it afterwards. Survey is written to the
 * save and holds only ids, a finish time and a place, while SurveyResult is built from it and
 * carries copied values for each record.
 */
#pragma once
#include <cstdint>
#include <span>

#include "game/data/saved_array.h"

namespace game {
class Entity;
struct SurveyData;

struct SurveyLocation {
    int x = 0, y = 0;
    bool operator==(const SurveyLocation&) const = default;
};

// A resident who searches for something. The result was decided at the start.
struct Survey {
    Ints DataIds;
    int64_t SurveyorEntityId = 0;
    int64_t FinishTimeMillis = 0;
    SurveyLocation Location;

    Survey() = default;
    Survey(std::span<SurveyData* const> datas, const Entity& surveyor, int64_t finishTimeMillis,
           SurveyLocation location);

    Entity* Surveyor() const;
    int64_t RemainingTimeMillis() const;
    // Rounds down, so 0 can still mean up to 999 milliseconds left.
    int64_t RemainingTimeSeconds() const { return RemainingTimeMillis() / 1000; }

    // Reading and writing share this order, so changing it changes the save format.
    void Saved(auto& io) {
        SavedArray(io, DataIds);
        io(SurveyorEntityId, FinishTimeMillis, Location.x, Location.y);
    }
};

struct SurveyResult {
    // A copy of the outcome, which later changes to the SurveyData record do not affect.
    struct Detail {
        int DataId = 0, SuccessRate = 0;
        bool Succeeded = false, CanEarnReward = false;
        explicit Detail(const SurveyData& surveyData);
        bool IsRegrettablyFailure() const;
    };
    List<Detail> Details;
    int64_t SurveyorEntityId = 0;
    SurveyLocation Location;

    explicit SurveyResult(const Survey& survey);
    Entity* Surveyor() const;
};

}  // namespace game
