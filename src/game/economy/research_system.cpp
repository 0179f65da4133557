/*
 * Takes research subjects from being found to giving their result. A study goes from None to
 * PreparingPoints in AttachResearcher, to Startable in AddPoints and to Running in StartResearch;
 * CompleteResearch leads back to None, directly or by way of Rebirth, and CancelResearch cuts the
 * path short. Update watches the clocks, cancels studies that have lost their researcher or
 * laboratory, and holds news back until it may be shown. A study knows its researcher by id, but
 * its laboratory only through what the researcher remembers under LAB_ENTITY_ID.
 */
#include "game/economy/research_system.h"

#include <algorithm>
#include <numeric>

#include "base/list_util.h"
#include "game/ai/ai_system.h"
#include "game/ai/duties.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/save_keys.h"
#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/house_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/research_data.h"
#include "game/data/script.h"
#include "game/data/skill_data.h"
#include "game/economy/define.h"
#include "game/economy/holdings.h"
#include "game/economy/valuable_system.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/speed_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/progress/delayed_events.h"
#include "game/progress/event_scripts.h"
#include "game/progress/terms.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/town/open.h"
#include "game/town/town_system.h"
#include "game/view/info_system.h"
#include "game/view/quiet.h"
#include "language/language.h"

namespace game {
namespace {

using Human = HumanComponent;

bool IsResearchable(const Entity* place) {
    return IsAlive(place) && place->hasFacility() &&
           place->facility().GetData().Check(FacilityData::FLAG_RESEARCHABLE);
}

void Release(Research& research) {
    research.state = Research::None;
    research.townId = Research::NON_TOWN_ID;
    research.researcherId = Research::NON_RESEARCHER_ID;
    research.finishTimeMs = 0;
}

// People of known trades come without a window.
void TellWhoComes(World& world, const ResearchData& study) {
    int people = 0;
    // Adds up the lines that bring people with a known job: two lines with 2 and 1 people give one
    // popup for 3. The size is tested first because line[2] is read.
    for (const Ints& line : study.effectScript)
        if (line.size() > 2 && line[0] == Script::Job && Data::jobData.Get(line[1]).isFound())
            people += line[2];
    if (people > 0) InfoSystem::AddPopup(world, Language::LT("戸口に<0>人来ています", people));
}

int CostFor(int64_t remainingMs, const int (&rate)[2]) {
    const auto& [minutes, coins] = rate;
    // Counts whole steps, but at least one. At a rate of 3 coins for 10 minutes, 25 minutes cost 2
    // × 3 = 6 and 5 minutes cost 3. The discount is applied after this minimum.
    return AppData::DiscountCoinCost(std::max(int(remainingMs / 60'000) / minutes * coins, coins));
}

}  // namespace

void ResearchSystem::Init(World& world) {
    // Brings the list in line with the data: entries without data go, because other methods use
    // data() without a test, and subjects that are not yet listed get an entry below.
    std::erase_if(researches_, [](const Research& research) {
        return !Data::researchData.Find(research.dataId);
    });
    for (const ResearchData& data : Data::researchData)
        if (!Contains(researches_, data.id, &Research::dataId))
            researches_.push_back({.dataId = data.id});
    for (Research& research : researches_) {
        // AddPoints indexes the points by cost row without a test, so both places must exist.
        if (!research.points) research.points.emplace();
        research.points->resize(2);
    }
    world.AddEventHandler<&ResearchSystem::OnChangeHour>(EventType::ChangeHour, this);
    world.AddEventHandler<&ResearchSystem::OnDestructMapChips>(EventType::DestructMapChips, this);
    world.AddEventHandler<&ResearchSystem::OnHumanDied>(EventType::HumanDied, this);
}

void ResearchSystem::Update(int) {
    // A request through isAsked_ holds for one update: the exchange stands first, so it is cleared
    // whatever the other conditions say.
    bool mayShow = std::exchange(isAsked_, false) || (Quiet::IsMoment() && !AppData::IsInScene()) ||
                   AppData::IsTopSubForm(TYPE_RESEARCH_SELECT);
    for (Research& research : researches_) {
        if (research.state == Research::None) continue;
        if (research.state == Research::Rebirth) {
            if (research.rebirthTimeMs() == 0) RebirthComplate(research);
            continue;
        }
        Entity* researcher = research.researcher();
        // Tested before the researcher: a study whose time is up still gives its result if the
        // researcher has died since.
        if (research.isOver()) {
            // While the news waits, nothing here changes the state, so the event in the other
            // branch is sent again on each update and its handlers must bear that.
            if (mayShow)
                CompleteResearch(research);
            else  // the researcher is free, only the news waits
                world_.Send(EventType::ResearchCompleted, researcher);
        } else if (!IsAlive(researcher) ||
                   (research.state == Research::Running && !CanResearch(*researcher))) {
            // While points are being collected, a missing laboratory is no reason to cancel; once
            // the study is running, it is.
            CancelResearch(research);
        }
    }
    if (looksForSubjects_ && mayShow) {
        looksForSubjects_ = false;
        CheckAndFindResearches();
    }
}

// ---- Finding subjects

bool ResearchSystem::IsFindTermTextReleased(const Research& research) {
    return AppData::Saved(AppData::SAVEI_BEST_TOWN_RANK) >=
           research.data()->findTermTextReleaseTownRank;
}

bool ResearchSystem::IsFindable(const Research& research) {
    return research.data()->isUnfound() && IsFindTermTextReleased(research) &&
           AppData::CheckTerm(research.data()->findTermScript, true);
}

void ResearchSystem::CheckAndFindResearches() {
    AppData::TermPass pass;
    for (const Research& research : researches_)
        if (IsFindable(research)) FindResearch(research);
}

void ResearchSystem::FindResearch(const Research& research) {
    AppData::Push(CreateResearchFind(research));
    research.data()->Find(true);
}

// ---- Running research

void ResearchSystem::AttachResearcher(Research& research, const Entity& researcher) {
    // The old researcher and state are overwritten without a look, so the study must be free. The
    // researcher needs a resident component but not a town.
    const Entity* town = researcher.resident().town;
    research.researcherId = researcher.id();
    research.townId = IsAlive(town) ? town->town().id : Research::NON_TOWN_ID;
    research.state = Research::PreparingPoints;
}

bool ResearchSystem::AddPoints(Research& research, int row) {
    const ResearchData& data = *research.data();
    int type = data.GetCostType(row);
    int& points = (*research.points)[row];
    // Moves what the player has, up to what is still lacking: at a cost of 50 with 30 paid, a
    // stock of 100 gives 20 and a stock of 5 gives 5. The inner max keeps the upper limit from
    // falling below 0, which std::clamp does not allow.
    int moved = std::clamp(AppData::GetPoint(type), 0, std::max(data.GetCost(row) - points, 0));
    AppData::SubPoint(type, moved);
    points += moved;
    // Tested even if nothing was moved. The return value tells whether points were paid, not
    // whether the study can start.
    if (research.ArePointsFull()) research.state = Research::Startable;
    return moved > 0;
}

bool ResearchSystem::StartResearch(Research& research) {
    Entity* researcher = research.researcher();
    if (research.state == Research::Running || !IsAlive(researcher)) return false;
    const Entity* lab = SearchLabOf(*researcher);
    if (!lab) return false;
    // SearchFacilityResearch finds the study through this memory. Without it, the destruction of
    // the laboratory would not lead to the study.
    Remember(*researcher, BKL::LAB_ENTITY_ID, *lab);
    // Members of a party come to their desk afterwards: the others are waiting for them.
    if (!researcher->human().Check(Human::FLAG_CONQUEST))
        researcher->ai().priorityState = researcher->ai().nextState = Human::STATE_RESEARCHING;
    research.points = Ints(2);
    research.finishTimeMs = AppData::GetTimeMillis() + research.durationMs();
    research.state = Research::Running;
    return true;
}

// The state changes before the result is given, so no research can give its result twice.
void ResearchSystem::CompleteResearch(Research& research) {
    if (research.state != Research::Running) return;
    ResearchData& data = *research.data();
    AppData::Push(CreateResearchNotice(research));
    // Looked up before Release clears the id, because the event below still needs the researcher.
    Entity* researcher = research.researcher();
    Release(research);
    research.researchCount++;
    if (data.rebirthTimeSeconds > 0) {
        // Must come after Release, which sets the state to None and would end the rebirth at once.
        research.rebirthFinishTimeMs = AppData::GetTimeMillis() + data.rebirthTimeMs();
        research.state = Research::Rebirth;
    }
    data.LevelUp();
    world_.Send(EventType::ResearchCompleted, researcher);
    TellWhoComes(world_, data);
    ApplyResearchResult(research);
}

void ResearchSystem::ApplyResearchResult(const Research& research) {
    for (const Ints& line : research.data()->effectScript) AppData::ExecuteScript(line);
}

void ResearchSystem::RebirthComplate(Research& research) {
    if (research.state != Research::Rebirth) return;
    research.state = Research::None;
    research.finishTimeMs = research.rebirthFinishTimeMs = 0;
}

void ResearchSystem::CancelResearch(Research& research) {
    // A study whose time is up is not cancelled: its result only waits to be shown.
    if (research.state == Research::None || research.isOver()) return;
    Entity* researcher = research.researcher();
    // Points that were already paid are dropped, not returned to the player.
    research.points = Ints(2);
    Release(research);
    if (!IsAlive(researcher)) return;
    Ai::FollowDuty(*researcher);
    AIComponent& ai = researcher->ai();
    ai.nextState = 0;
    // Somebody who is not at the desk goes on with what he is doing. At the desk, the speed and
    // the remaining commands are cleared before the change to wandering, so that nothing of the
    // cancelled work is carried along.
    if (ai.state != Human::STATE_RESEARCHING) return;
    if (SpeedComponent* speed = researcher->findSpeed()) speed->vx = speed->vz = 0;
    ai.RemoveAllCommands();
    AISystem::ChangeState(*researcher, Human::STATE_WANDER, 0);
}

// ---- Researchers and laboratories

const Research* ResearchSystem::SearchResearch(int dataId) const {
    return Search(researches_, dataId, &Research::dataId);
}

int ResearchSystem::GetResearchCount(int dataId) const {
    const Research* research = SearchResearch(dataId);
    return research ? research->researchCount : 0;
}

int ResearchSystem::GetRunningResearchCount() const {
    // Goes by the state alone, so it includes studies whose time is up but whose news still waits;
    // IsRunningResearch leaves those out.
    return int(std::ranges::count(researches_, Research::Running, &Research::state));
}
int ResearchSystem::TotalResearchCount() const {
    return std::accumulate(researches_.begin(), researches_.end(), 0,
                           [](int sum, const Research& r) { return sum + r.researchCount; });
}

Research* ResearchSystem::SearchFacilityResearch(const Entity& lab) {
    for (Research& research : researches_) {
        const Entity* researcher = research.researcher();
        // A match does not yet mean that work is going on: a researcher who is still collecting
        // points may remember the laboratory from earlier. IsRunningResearch therefore tests the
        // state too.
        if (IsAlive(researcher) && Recall(*researcher, BKL::LAB_ENTITY_ID) == &lab)
            return &research;
    }
    return nullptr;
}

Research* ResearchSystem::SearchHumanResearch(const Entity& researcher) {
    return Search(researches_, [&](const Research& research) {
        // Once the time is up, the researcher counts as free, even before the news is shown.
        return research.researcherId == researcher.id() && !research.isOver();
    });
}

bool ResearchSystem::IsRunningResearch(const Entity& lab) {
    const Research* research = SearchFacilityResearch(lab);
    return research && research->state == Research::Running && research->remainingTimeMs() > 0;
}

Entity* ResearchSystem::SearchLabOf(const Entity& researcher) {
    Entity* lab = Recall(researcher, BKL::LAB_ENTITY_ID);
    // A remembered laboratory building has priority. A remembered place of another category is not
    // used directly; the search at home looks again and also tests the lock.
    if (IsResearchable(lab) && lab->mapChip().GetData().category == MapChipData::CATEGORY_LAB)
        return lab;
    return SearchAvailableLabAtHomeOf(researcher);
}

Entity* ResearchSystem::SearchAvailableLabAtHomeOf(const Entity& researcher) {
    const ResidentComponent& resident = researcher.resident();
    if (!resident.isLivingHouse()) return nullptr;
    // The first researchable piece of furniture decides: if it is locked, no other piece is tried.
    Entity* lab = Search(resident.land->land().furnitures, IsResearchable);
    return lab && !lab->facility().isUseCountLocked() ? lab : nullptr;
}

bool ResearchSystem::StudiesAtHome(const Entity& scholar) {
    const HouseData* house = scholar.resident().houseData();
    return house && house->category == HouseData::CATEGORY_RESEARCH;
}

bool ResearchSystem::CanResearch(const Entity& human) {
    // The component tests must stay in front, because SearchLabOf reads the resident component
    // without asking.
    return human.hasHuman() && human.hasResident() && HasSkill(human, SkillData::TYPE_RESEARCH) &&
           SearchLabOf(human);
}

void ResearchSystem::OnDestructMapChips(const Entities& chips, bool) {
    for (const Entity* chip : chips) {
        // A facility that is merely being moved keeps its study.
        if (FacilityComponent::Moves(*chip)) continue;
        if (Research* research = SearchFacilityResearch(*chip)) CancelResearch(*research);
    }
}

// Update would also cancel the study of a dead researcher, but without the popup and without
// detaching staff from the laboratory. The laboratory is recalled before CancelResearch touches
// the researcher.
void ResearchSystem::OnHumanDied(Entity* human) {
    Research* research = SearchHumanResearch(*human);
    if (!research) return;
    Entity* lab = Recall(*human, BKL::LAB_ENTITY_ID);
    CancelResearch(*research);
    InfoSystem::AddPopup(
        world_, Language::LT("研究「<0>」は中止です", Language::LT(research->data()->name)));
    if (lab) TownSystem::DetachStaff(*lab, 0);
}

// ---- Skipping the remaining time

int ResearchSystem::CalcCostToCompleteImmediately(const Research& research) {
    return CostFor(research.remainingTimeMs(), Define::RESEARCH_SKIP_COST_RATE);
}

int ResearchSystem::CalcCostToRebirthImmediately(const Research& research) {
    return CostFor(research.rebirthTimeMs(), Define::REBIRTH_SKIP_COST_RATE);
}

}  // namespace game
