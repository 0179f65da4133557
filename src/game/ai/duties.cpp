/*
 * Decides from one ordered table, kDuties, whether a person can be called away and which state he
 * goes back to. A row joins a test of the person with the calls it blocks, the reason shown to the
 * player and, for real duties, the state that carries it out. WhyNot asks the current state first,
 * then the rows that block the call; TaskOf takes the first matching row that has a task, and
 * FollowDuty writes it into priorityState. Row order is therefore priority: moving a row can
 * change both the task and the reason.
 */
#include "game/ai/duties.h"

#include <algorithm>

#include "game/ai/state_table.h"
#include "game/ai/states.h"
#include "game/common/clock.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/economy/research_system.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"

namespace game {
namespace {

using namespace Ai;
using Human = HumanComponent;
using Chip = MapChipData;

template <int Flag>
bool Has(const Entity& e) {
    return e.human().Check(Flag);
}
template <int State>
bool IsTiedTo(const Entity& e) {
    return !StateTable::CanChange(e, State);
}

const Research* StudyOf(const Entity& e) {
    return e.world().system<ResearchSystem>().SearchHumanResearch(e);
}
bool IsStudying(const Entity& e) {
    const Research* study = StudyOf(e);
    return study && study->state == Research::Running;
}
// Matches a research entry in whatever state, so a running one fits both this row and the
// IsStudying row. The two rows block different calls, and this one gives no task.
bool WillStudy(const Entity& e) { return StudyOf(e); }

bool DrivesCart(const Entity& e) { return PostIn(e, Chip::CATEGORY_CART_PARK); }
// A recovering mine gives no task. The miner then matches WaitsForMine instead, which blocks
// kToLeave but not kToWorkshop.
bool Mines(const Entity& e) {
    const Entity* mine = PostIn(e, Chip::CATEGORY_MINE);
    return mine && !mine->facility().isRecovering();
}
bool WaitsForMine(const Entity& e) {
    const Entity* mine = PostIn(e, Chip::CATEGORY_MINE);
    return mine && mine->facility().isRecovering();
}
// The remembered id alone is not enough: the laboratory must also still list the person as
// assigned.
bool HasLaboratory(const Entity& e) {
    const Entity* lab = Recall(e, BKL::LAB_ENTITY_ID);
    return lab && lab->hasFacility() && lab->facility().IsAssigned(&e);
}
bool MindsTheTown(const Entity& e) { return !e.hasOwnerPlayer() && e.human().job().group == 0; }
bool HasNoHealth(const Entity& e) { return Param::GetValue(&e, Param::HP) < 1; }
// Somebody who has to fight on the way to bed is still marked as sleepy on the next day.
bool IsSleepy(const Entity& e) { return Has<Human::FLAG_SLEEPY>(e) && AppData::IsNight(); }
bool HasTask(const Entity& e) { return e.ai().priorityState != 0; }

// What the player reads
constexpr const char kHurt[] = "けがをしています", kStudies[] = "研究の担当です",
                     kMinds[] = "王様は、ボス戦にだけ、必ず来ます";
// Null makes WhyNot and WhatKeeps look up the name of a state instead of using a fixed text.
constexpr const char* kItsName = nullptr;  // of what the person does

// A row whose task stays 0 blocks calls, but TaskOf and WhatKeeps pass over it.
struct Duty {
    bool (*has)(const Entity& e);
    uint32_t keepsFrom;  // calls
    const char* why;
    int task = 0;  // the state in which the person carries it out
};

// A person with several duties does the first of them. The current state also keeps people from
// calls: see the table in states.cpp.
constexpr Duty kDuties[] = {
    {Has<Human::FLAG_CONQUEST>,
     kToBuild | kToFarm | kToRescue | kToFight | kToServe | kToBed | kToBath | kToOwnWork |
         kToWorkshop | kBackToPost | kToParty | kToHelpParty | kToSurvey | kToStudy | kToLeave,
     kItsName, Human::STATE_CONQUERING},
    {Has<Human::FLAG_SURVEY>,
     kToBuild | kToFarm | kToRescue | kToFight | kToServe | kToBed | kToBath | kToOwnWork |
         kToWorkshop | kBackToPost | kToLaboratory | kToParty | kToHelpParty | kToExplore |
         kToSurvey | kToStudy | kToLeave,
     kItsName, Human::STATE_SURVEYING},
    {IsStudying, kToOwnWork | kToWorkshop | kBackToPost | kToExplore, kStudies,
     Human::STATE_RESEARCHING},
    {Has<Human::FLAG_DISPATCH>,
     kToBuild | kToFarm | kToRescue | kToOwnWork | kToWorkshop | kBackToPost | kToSurvey, kItsName,
     Human::STATE_EXPLORE},
    {WillStudy, kToParty | kToSurvey | kToStudy, kStudies},
    {Has<Human::FLAG_LOOKOUT>,
     kToFarm | kToRescue | kToFight | kToBed | kToBath | kToHospital | kToWorkshop | kToExplore,
     kBusy, Human::STATE_LOOKOUT},
    {DrivesCart, kToWorkshop | kToExplore, kBusy, Human::STATE_TRANSPORT},
    {Mines, kToWorkshop, kBusy, Human::STATE_MINING},
    // ---- Other reasons why a person cannot come
    {IsSleepy, kToBuild | kToFarm, kBusy},
    {HasNoHealth, kToBuild | kToFarm | kToRescue | kToParty | kToHelpParty | kToSurvey, kHurt},
    {HasTask, kToBuild, kBusy},
    {MindsTheTown, kToParty, kMinds},
    {WaitsForMine, kToLeave, kBusy},
    {HasLaboratory, kToLeave | kToNewPost, kBusy},
    {IsTiedTo<Human::STATE_DELETE>, kToLeave, kItsName},
    {IsTiedTo<Human::STATE_LOOKOUT>, kToNewPost, kBusy},  // on whichever tower it is
};

// A duty, or for instance a rescue
const char* WhatKeeps(const Entity& e) {
    for (const Duty& duty : kDuties)
        if (duty.task && duty.has(e)) return duty.why ? duty.why : Human::STATE_NAMES[duty.task];
    const AIComponent& ai = e.ai();
    // No duty has a task here, so the reason is a state that does not allow STATE_DELETE, the
    // current one before the one to return to.
    for (int state : {ai.state, ai.priorityState})
        if (!StateTable::CanChange(state, Human::STATE_DELETE)) return Human::STATE_NAMES[state];
    return Human::STATE_NAMES[ai.nextState];
}

}  // namespace

const char* Ai::WhyNot(const Entity& e, Call call) {
    if (StateOf(e).keepsFrom & call) return e.ai().state == Human::STATE_DOWN ? kHurt : kBusy;
    // The mask is tested before the predicate, so a row that does not block this call costs no
    // search for research or posts.
    for (const Duty& duty : kDuties)
        if (duty.keepsFrom & call && duty.has(e)) return duty.why ? duty.why : WhatKeeps(e);
    return nullptr;
}

bool Ai::HasFree(const Entity& town, bool (*fits)(const Entity&)) {
    for (const Entity& e : town.world().GetSubSet(ComponentType::Resident))
        if (e.resident().town == &town && fits(e) && !TaskOf(e)) return true;
    return false;
}

int Ai::TaskOf(const Entity& e) {
    // The predicates read human(), so entities without that component must be turned away before
    // the table is walked.
    if (!e.hasHuman()) return 0;
    for (const Duty& duty : kDuties)
        if (duty.task && duty.has(e)) return duty.task;
    return 0;
}

void Ai::FollowDuty(Entity& e, int otherwise) {
    int task = TaskOf(e);
    // `otherwise` may be the task of a duty that has ended in the meantime.
    bool isOver = std::ranges::count(kDuties, otherwise, &Duty::task) > 0;
    // With no duty left and `otherwise` = STATE_MINING, isOver is true and 0 is stored, so an
    // ended duty does not come back. A state that is no row's task is stored as it is.
    e.ai().priorityState = task || isOver ? task : otherwise;
}

Entity* Ai::PostIn(const Entity& e, int category) {
    // Callers may use facility() on the result without a check, because a post without a facility
    // already counts as no post.
    Entity* post = e.world().GetEntity(e.human().staffId);
    return IsAlive(post) && post->hasMapChip() && post->hasFacility() &&
                   post->mapChip().GetData().category == category
               ? post
               : nullptr;
}

}  // namespace game
