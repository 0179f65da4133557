/*
 * Decides who may own a house, whether it is open now, and which costs a new game lists for it.
 */
#include "game/data/house_data.h"

#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/currency.h"
#include "game/data/job_data.h"

namespace game {

bool HouseData::CheckJob(const JobData& job) const {
    // -1 accepts any value; group and category must match exactly, while jobRank is a minimum.
    return (jobGroup == -1 || jobGroup == job.group) &&
           (jobCategory == -1 || jobCategory == job.category) &&
           (jobRank == -1 || job.rank >= jobRank);
}

bool HouseData::isClosed() const {
    int hour = AppData::GetHour();
    // With hours 9 to 17, hour 16 is open and hour 17 is closed.
    return hour < openingHour || hour >= closingHour;
}

void HouseData::NewGame() {
    if (!Check(FLAG_HIDE)) Find(true);
    // Start from an empty list, or a second new game would list each cost twice.
    costs_.clear();
    // The index in costs is the point type, so {0, 50} gives one cost of 50 for type 1.
    for (size_t type = 0; type < costs.size(); type++)
        if (costs[type] != 0) costs_.push_back({costs[type], AppData::CURRENCY_POINT, int(type)});
}

}  // namespace game
