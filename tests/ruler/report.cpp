#include "report.h"

#include <algorithm>

#include <fmt/format.h>
#include "game/data/area_data.h"
#include "game/data/data.h"
#include "game/data/param.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/main/app_data.h"
#include "game/main/clock.h"
#include "game/main/save_keys.h"
#include "game/map/area_system.h"
#include "game/town/town_system.h"

namespace game {
// A month of the realm's year is one day for those who live there.
int Report::Day() { return AppData::GetYear() * 12 + AppData::GetMonth() + 1; }

bool Report::Has(const std::string& name) const {
    return std::ranges::any_of(milestones, [&](const Milestone& m) { return m.name == name; });
}

void Report::Note(const std::string& name, const std::string& remark) {
    if (!Has(name)) milestones.push_back({name, Day(), hours, remark});
}

void Report::Look(World& world, double seconds) {
    hours = seconds / 3600;
    looks++;
    const auto& towns = world.system<TownSystem>();
    if (towns.townsCount() > 0) Note("town hall");
    for (const Entity& land : world.GetSubSet(ComponentType::Land))
        if (land.land().isHouseSetupFinished()) Note("first home");
    int people = 0;
    for (const Entity* town : towns.towns()) people += TownSystem::CountResidents(world, town);
    if (people >= 3) Note("neighbour");
    if (AppData::Saved(AppData::SAVEI_CLOUD_REMOVED_NUM) > 0) Note("first cloud");
}

std::string Report::Text(World&) const {
    std::string text;
    for (const Milestone& m : milestones)
        text += fmt::format("{:20} day {:4}  {:6.2f} h  {}\n", m.name, m.day, m.hours, m.remark);
    auto list = [&](const char* title, const std::map<std::string, int>& counts) {
        text += title;
        for (const auto& [name, count] : counts) text += fmt::format(" {} {},", name, count);
        text += "\n";
    };
    list("short of:", shortOf);
    list("deeds:", deeds);
    list("refused:", refused);
    return text;
}

}  // namespace game
