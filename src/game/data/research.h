#pragma once
#include <cstdint>
#include <optional>
#include <string>

#include "game/data/saved_array.h"

namespace game {
class Entity;
struct ResearchData;

// The state of one research subject in the realm.
struct Research {
    enum State : int { None, PreparingPoints, Startable, Running, Rebirth };
    static constexpr int NON_TOWN_ID = -1, NON_RESEARCHER_ID = -1;

    State state = None;
    int dataId = 0;
    int townId = NON_TOWN_ID;
    int64_t researcherId = NON_RESEARCHER_ID;
    int64_t finishTimeMs = 0;
    std::optional<Ints> points;       // already paid, by the rows of the cost table
    int64_t rebirthFinishTimeMs = 0;  // until then it cannot be researched again
    int researchCount = 0;

    ResearchData* data() const;
    Entity* town() const;
    Entity* researcher() const;
    int64_t durationMs() const;  // with the chosen researcher
    int64_t remainingTimeMs() const;
    int64_t remainingTimeSeconds() const { return remainingTimeMs() / 1000; }
    bool isOver() const { return state == Running && remainingTimeMs() == 0; }
    int64_t rebirthTimeMs() const;
    int64_t rebirthTimeSeconds() const { return rebirthTimeMs() / 1000; }
    bool checkResearchCount() const;  // it can be researched again
    bool ArePointsFull() const;

    void Saved(auto& io) {
        io(state, dataId, townId, researcherId, finishTimeMs);
        SavedArray(io, points);
        io(rebirthFinishTimeMs, researchCount);
    }
    std::string ToString() const;
};

}  // namespace game
