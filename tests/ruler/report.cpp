/*
 * Gathers counts and milestones while a realm is played and turns them into one text with verdicts
 * on the pace. Look sets the clock now_ that Note, Talked and the stages read, so what happens
 * between two looks carries the time of the earlier one. Glance samples people into today_, and
 * EndDay folds the samples into totals when Look sees a new day. Earned compares the holdings with
 * those of its previous call. Text writes the milestones first and in fixed columns, because
 * Recall reads these lines back to continue an earlier run.
 */
#include "report.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdio>
#include <sstream>

#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/save_keys.h"
#include "game/data/area_data.h"
#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/material_data.h"
#include "game/data/param.h"
#include "game/economy/holdings.h"
#include "game/economy/research_system.h"
#include "game/economy/trade.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/material_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/stock_component.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/map/area_system.h"
#include "game/screens/screen_types.h"
#include "game/town/town_system.h"
#include "language/language.h"
#include "ruler.h"

namespace game {
namespace {

// Areas that give a town hall with its lamp, and the last area, with the planned time until they
// are won.
struct Lamp {
    int area;
    const char* name;
    double hours;
};
// The names are keys: Judge, Lamps and the stages find a milestone by equal text. The list is not
// sorted by area number; "the end" is area 90 but has the latest planned time.
constexpr Lamp kLamps[] = {{10, "lamp 2", 1.2}, {22, "lamp 3", 3},  {33, "lamp 4", 6},
                           {46, "lamp 5", 10},  {60, "lamp 6", 15}, {78, "lamp 7", 24},
                           {95, "lamp 8", 33},  {90, "the end", 35}};
constexpr int kLampMayBeOff = 50, kEndMayBeOff = 33;  // percent
// Recall looks for the day from this column on, so a longer name would push the day aside and end
// the reading there.
constexpr size_t kNameWidth = 14;                     // of a milestone, in the text

using Human = HumanComponent;
constexpr int kAsleep[] = {Human::STATE_SLEEP, Human::STATE_GO_HOME, Human::STATE_DOWN,
                           Human::STATE_RECOVERY};
// These count as awake and idle. A state that is in neither list counts as awake and busy.
constexpr int kIdle[] = {Human::STATE_THINKING, Human::STATE_WANDER, Human::STATE_USE_FURNITURE,
                         Human::STATE_USE_OUTDOOR_FACILITY};

// The deviation counts in both directions, so much too early fails as well. For lamp 2, planned at
// 1.2 h, a time of 1.5 h is 25 % off and passes, while 2 h is 67 % off and gets FAILED. Milestones
// outside the table get no verdict.
std::string Judge(const Report::Milestone& milestone) {
    auto lamp = std::ranges::find(kLamps, milestone.name, &Lamp::name);
    if (lamp == std::end(kLamps)) return "";
    double off = (milestone.hours / lamp->hours - 1) * 100;
    int mayBeOff = milestone.name == "the end" ? kEndMayBeOff : kLampMayBeOff;
    return fmt::format("({} h wanted{})", lamp->hours, std::abs(off) > mayBeOff ? ", FAILED" : "");
}

}  // namespace

// A month of the realm's year is one day for those who live there.
int Report::Day() { return AppData::GetYear() * 12 + AppData::GetMonth() + 1; }

bool Report::Has(const std::string& name) const {
    return std::ranges::count(milestones_, name, &Milestone::name) > 0;
}

// The first call for a name fixes its day and hour. Later calls change nothing, so Look can repeat
// its notes at each look.
void Report::Note(const std::string& name, const std::string& remark) {
    if (!Has(name)) milestones_.push_back({name, Day(), double(now_) / 3600, remark});
}

// The order is that in which they were noted, not that of the table, so back() is the newest. The
// list grows at its end, which lets Ruler::Sit remember just how many it has handled.
std::vector<std::string> Report::Lamps() const {
    std::vector<std::string> lamps;
    for (const Milestone& m : milestones_)
        if (std::ranges::find(kLamps, m.name, &Lamp::name) != std::end(kLamps))
            lamps.push_back(m.name);
    return lamps;
}

void Report::Talked() {
    constexpr int kHour = 3600;
    // The comparison serves as index: 0 up to one hour, 1 after it. A gap belongs to the part in
    // which it ends, so talks at 50 and 70 minutes give 20 minutes for the later part.
    int64_t& longest = silence_[now_ > kHour];
    if (now_ - lastTalk_ > longest) longest = now_ - lastTalk_, silenceEnd_ = now_;
    lastTalk_ = now_;
}

void Report::Interrupted(int screenType) {
    if (Day() == 1) return;  // the guide leads the player then
    constexpr std::pair<int, const char*> kNames[] = {
        {TYPE_TALK, "talks"},
        {TYPE_GET_EVENT, "presents"},
        {TYPE_FACILITY_LEVELUP, "level-ups"},
        {TYPE_RESEARCH_FIND, "ideas for studies"},
        {TYPE_RESEARCH_NOTICE, "studies"},
        {TYPE_DELIVERY_NOTICE, "post"},
    };
    // Fights and flights are counted apart and do not raise the number of stops an hour. stages_
    // starts with one element, so back() is valid.
    if (screenType == TYPE_BOSS_BATTLE_START) return void(stages_.back().fights++);
    if (screenType == TYPE_CAMERA_MOVE) return void(stages_.back().flights++);
    auto named = std::ranges::find(kNames, screenType, &std::pair<int, const char*>::first);
    stages_.back()
        .stops[named != std::end(kNames) ? named->second : fmt::format("screen {}", screenType)]++;
}

void Report::Look(Ruler& ruler, int64_t seconds) {
    World& world = ruler.world;
    now_ = seconds;
    looks++;
    if (!ruler.town()) return;
    Note("town hall");
    for (const Entity& land : world.GetSubSet(ComponentType::Land))
        if (land.land().isHouseSetupFinished()) Note("first home");
    if (ruler.people().size() >= 3) Note("neighbour");
    if (world.system<ResearchSystem>().TotalResearchCount() > 0) Note("first study");
    if (AppData::Saved(AppData::SAVEI_CLOUD_REMOVED_NUM) > 0) Note("first cloud");
    if (world.system<AreaSystem>().CountExploredArea() > 0) Note("first boss");
    int rank = AppData::Saved(AppData::SAVEI_BEST_TOWN_RANK);
    for (int step : {5, 10, 20, 30, 50, 99})
        if (rank >= step) Note(fmt::format("rank {}", step));
    for (const Lamp& lamp : kLamps)
        if (world.system<AreaSystem>().GetAreaState(Data::areaData.Get(lamp.area)) ==
            AreaData::STATE_EXPLORED)
            Note(lamp.name);
    if (auto lamps = Lamps(); !lamps.empty() && lamps.back() != stages_.back().lamp)
        stages_.push_back({.lamp = lamps.back(), .since = now_});
    LookForHomeless(ruler);
    // exchange stores the new day and returns the old one, so this runs once for a change, even if
    // several days have passed since the last look. Ruler::Build sets builds; reading and clearing
    // it here tells whether anything was built since the previous change.
    if (std::exchange(day_, Day()) != Day()) {
        days_++;
        poor_ += !std::exchange(ruler.builds, false);
        EndDay();
    }
}

// Counts materials that are lost because the stores are full, and people without work. Full stores
// alone are not a problem, because the ruler may be saving for something.
void Report::Glance(Ruler& ruler) {
    for (const Entity* e : ruler.people()) {
        int state = e->ai().state;
        doing_[Language::LT(HumanComponent::STATE_NAMES[state])]++;
        if (!std::ranges::count(kAsleep, state)) {
            today_[e->id()].awake++;
            today_[e->id()].idle += std::ranges::count(kIdle, state) > 0;
        }
        const Entity* thing = e->ai().subject4;
        if (!IsAlive(thing) || !thing->hasMaterial() || thing->position().parent != e) continue;
        int type = thing->material().GetData().type, number = thing->stock().num;
        const Entity* town = e->resident().town;
        int room = AppData::GetMaxPoint(type, town) - AppData::GetPoint(type, town);
        // With 8 pieces and room for 3, 5 are lost; with enough room it is 0, and a store above
        // its limit cannot make it more than 8. A load is counted again at each glance while it is
        // carried, so the share of lost_ in carried_ matters, not the sums.
        int lost = std::clamp(number - room, 0, number);
        carried_ += number;
        lost_ += lost;
        if (lost > 0) lostOf_[Param::PicKeys[type]] += lost;
    }
}

void Report::EndDay() {
    constexpr int kShort = 5;  // the person was defeated or has just arrived
    for (const auto& [_, hours] : std::exchange(today_, {})) {
        if (hours.awake < kShort) continue;
        workdays_++;
        // More than half is needed: 5 idle samples of 10 do not count, 6 do.
        idleDays_ += hours.idle * 2 > hours.awake;
    }
}

// Books each rise since the last call under the given source. A fall is not booked but lowers the
// base, so spending 30 and earning 50 between two calls shows as 20. Calls before and after an
// action keep the sources apart. On the first call held_ is empty, and the whole stock counts as
// income.
void Report::Earned(Ruler& ruler, const std::string& by) {
    std::map<std::string, int> now{{"diamonds", AppData::GetCoin()}};
    for (const Entity* town : ruler.world.system<TownSystem>().towns()) {
        now["copper"] += AppData::GetHeld(town, *ItemData::CopperCoinItem());
        for (int type = Param::Grass; type <= Param::MagicStone; type++)
            now[Param::PicKeys[type]] += AppData::GetPoint(type, town);
    }
    for (const auto& [good, number] : now)
        if (number > held_[good]) income_[good][by] += number - held_[good];
    held_ = std::move(now);
}

// Reads until the first line that does not have the form of a milestone, which is where the shares
// begin. Remarks are not taken over, and hours come back rounded to two decimals, that is to 36
// seconds.
void Report::Recall(const std::string& text) {
    std::istringstream lines(text);
    for (std::string line; std::getline(lines, line);) {
        Milestone milestone;
        if (line.size() < kNameWidth || std::sscanf(line.c_str() + kNameWidth, " day %d %lf h",
                                                    &milestone.day, &milestone.hours) != 2)
            break;
        // Cuts the padding: "lamp 2" fills 14 columns, its last character is at index 5, and 6
        // characters remain.
        milestone.name = line.substr(0, line.find_last_not_of(' ', kNameWidth - 1) + 1);
        // max keeps the clock from going back if the lines are not in order. lastTalk_ moves
        // along, so the time before the break is not taken for silence.
        now_ = lastTalk_ = std::max(now_, int64_t(milestone.hours * 3600));
        milestones_.push_back(milestone);
    }
    if (auto lamps = Lamps(); !lamps.empty()) stages_ = {{.lamp = lamps.back(), .since = now_}};
}

// More than one person and more than a seventh of all must lack a bed: 2 of 13 count, 2 of 14 do
// not.
void Report::LookForHomeless(Ruler& ruler) {
    Entities people = ruler.people();
    auto homeless = std::ranges::count_if(
        people, [](const Entity* e) { return !e->resident().isLivingHouse(); });
    // One person without a bed does not matter, nor does a small part of the people.
    homeless_ += homeless > 1 && homeless * 7 > int(people.size());
}

std::string Report::Text(Ruler& ruler) const {
    std::string text;
    for (const Milestone& m : milestones_)
        text += fmt::format("{:{}} day {:4} {:7.2f} h  {} {}\n", m.name, kNameWidth, m.day, m.hours,
                            m.remark, Judge(m));
    // The percentage is rounded down before the test, so 15.9 % is not yet too often. max avoids a
    // division by zero before the first sample.
    auto share = [&](const char* what, int count, int of) {
        int percent = count * 100 / std::max(of, 1);
        text += fmt::format("{:37} {:3} %{}\n", what, percent, percent > 15 ? "  TOO OFTEN" : "");
    };
    share("days on which nothing was begun", poor_, days_);
    share("harvest for which there was no room", lost_, carried_);
    share("people without work for half a day", idleDays_, workdays_);
    share("more than a few without a bed", homeless_, looks);
    text += fmt::format(
        "longest without a new talk: {} min in the first hour, {} min later, until {:.1f} h\n",
        silence_[0] / 60, silence_[1] / 60, double(silenceEnd_) / 3600);
    // Negative counts make the ascending sort put the largest first; equal counts follow by name.
    auto list = [&](const char* title, const std::map<std::string, int>& counts) {
        std::vector<std::pair<int, std::string>> most;
        for (const auto& [name, count] : counts) most.push_back({-count, name});
        std::ranges::sort(most);
        text += title;
        for (const auto& [count, name] : most) text += fmt::format(" {} {},", name, -count);
        text += "\n";
    };
    constexpr double kOften = 15;  // one every four minutes
    for (size_t i = 0; i < stages_.size(); i++) {
        const Stage& stage = stages_[i];
        // A stage ends where the next begins, and the last one at the present time. At least 0.1 h
        // is taken, so that a stage that has just begun does not divide by zero.
        int64_t end = i + 1 < stages_.size() ? stages_[i + 1].since : now_;
        double hours = std::max(double(end - stage.since) / 3600, 0.1);
        int stops = 0;
        for (const auto& [_, count] : stage.stops) stops += count;
        list(fmt::format("stops from {} on: {:.1f} an hour{} in {:.1f} h, besides {} fights and {} "
                         "flights of the view,",
                         stage.lamp, stops / hours, stops > kOften * hours ? " (TOO OFTEN)" : "",
                         hours, stage.fights, stage.flights)
                 .c_str(),
             stage.stops);
    }
    list("no room for:", lostOf_);
    list("short of:", shortOf);
    text += "tries and levels:";
    for (const auto& [name, count] : tries) {
        auto who = levels.find(name);
        text += fmt::format(" {} {}{},", name, count,
                            who == levels.end() ? "" : " at Lv " + who->second);
    }
    text += "\n";
    list("what people did:", doing_);
    list("deeds:", deeds);
    list("refused:", refused);
    list("improved:", improved);
    for (const auto& [good, sources] : income_) list(("income of " + good + ":").c_str(), sources);
    text += "never built:";
    for (const MapChipData& chip : Data::mapChipData)
        if (chip.isFound() && chip.Check(MapChipData::FLAG_PLACABLE) && chip.stock() != 0 &&
            chip.tab != MapChipData::TAB_4 && !built.contains(chip.id))
            text += " " + Language::LT(chip.name) + ",";
    text += "\npiles up:";  // more than a town needs for a long time
    constexpr int kHeap = 30, kCoins = 600;
    for (const ItemData& item : Data::itemData) {
        int most = 0;
        // The fullest town decides, not the sum: 20 pieces of a material in each of two towns are
        // no heap.
        for (const Entity* town : ruler.world.system<TownSystem>().towns())
            most = std::max(most, AppData::GetHeld(town, item));
        if (most >= (item.IsCoinItem() ? kCoins : kHeap))
            text += fmt::format(" {} {},", most, Language::LT(item.name));
    }
    return text + fmt::format(" {} diamonds\n", AppData::GetCoin());
}

}  // namespace game
