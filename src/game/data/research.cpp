/*
 * Answers questions about one research subject: who works on it, how long it takes, what is left
 * and whether its points are paid. Only ids and end times are stored, so the table row, town,
 * researcher and remaining times are looked up or computed anew at each call.
 */
#include "game/data/research.h"

#include <algorithm>

#include <fmt/format.h>

#include "game/common/clock.h"
#include "game/data/data.h"
#include "game/data/research_data.h"
#include "game/data/skill_data.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"

namespace game {
namespace {

// A time already past gives 0, not a negative rest. Research::isOver relies on this, as it tests
// for exactly 0.
int64_t TimeUntil(int64_t time) { return std::max<int64_t>(0, time - AppData::GetTimeMillis()); }

}  // namespace

ResearchData* Research::data() const { return &Data::researchData.Get(dataId); }

// townId is the number in the town component, not an entity id, hence the search. The result is
// null if no town matches.
Entity* Research::town() const {
    for (Entity& town : Worlds::Instance().Main.GetSubSet(ComponentType::Town))
        if (town.town().id == townId) return &town;
    return nullptr;
}

Entity* Research::researcher() const {
    return researcherId == NON_RESEARCHER_ID ? nullptr
                                             : Worlds::Instance().Main.GetEntity(researcherId);
}

int64_t Research::durationMs() const {
    const Entity* scholar = researcher();
    const SkillData* skill =
        IsAlive(scholar) ? FindSkill(*scholar, SkillData::TYPE_RESEARCH) : nullptr;
    int64_t duration = data()->GetTimeMillis();
    // A skill value of 30 turns 60000 ms into 60000 - 18000 = 42000. A very high value still
    // leaves one second.
    return skill ? std::max<int64_t>(duration - duration * skill->value / 100, 1000) : duration;
}
int64_t Research::remainingTimeMs() const { return TimeUntil(finishTimeMs); }
int64_t Research::rebirthTimeMs() const { return TimeUntil(rebirthFinishTimeMs); }

bool Research::checkResearchCount() const {
    return data()->infiniteResearch() || researchCount < data()->researchMax;
}

bool Research::ArePointsFull() const {
    const ResearchData& subject = *data();
    // Rows without a cost type are skipped. Without points the loop does not run and the result is
    // true.
    for (int i = 0; points && i < int(points->size()); i++)
        if (subject.GetCostType(i) != -1 && (*points)[i] < subject.GetCost(i)) return false;
    return true;
}

std::string Research::ToString() const {
    // Indexed by state, so the order must follow the State enum.
    static constexpr const char* kStates[] = {"None", "PreparingPoints", "Startable", "Running",
                                              "Rebirth"};
    return fmt::format(
        "state : {} | dataId : {} | townId : {} | researcherId : {} | finishTimeMs : {} | points : "
        "{} | data : {} | remainingTimeMs : {} | rebirthFinishTimeMs : {} | researchCount : {} | "
        "checkResearchCount : {} | data.isFound : {} | ",
        kStates[state], dataId, townId, researcherId, finishTimeMs,
        fmt::join(points.value_or(Ints()), ","), data()->name, remainingTimeMs(),
        rebirthFinishTimeMs, researchCount, checkResearchCount(), data()->isFound());
}

}  // namespace game
