/*
 * Ties the behaviour of characters to plain functions that take nothing but the entity. StateOf
 * gives the set of functions for the state an entity is in, and BeginJob moves a person without a
 * task into a new one. Since a step has no memory of its own, its progress lies in the components
 * of the entity, for example in phase and work1 of the AI component. A step ends its state by
 * asking AISystem for a change, not by a return value.
 */
#pragma once
#include <cstdint>

#include "game/game.h"

// All states of characters. A state has up to three steps: enter, update and exit. The table with
// all of them is in states.cpp; the comments below name the file of each step.
namespace game {
class Entity;
// Named here only for references, so this header does not pull in the definitions of entities and
// commands.
struct Command;

namespace Ai {

using Step = void (*)(Entity&);

// The tables fill these members by position, so their order must not change. A null step means
// that the state has nothing to do at that point, and whoever runs the steps must test for it.
struct State {
    Step enter, update, exit;
    // A set of bits joined with |. The default lets a row leave it out, and then no call is held
    // back.
    uint32_t keepsFrom = 0;  // calls that do not interrupt it (duties.h)
};
// The reference points into a constant table and stays valid, but it describes the state at the
// time of the call. After a change of state, ask again.
const State& StateOf(const Entity& e);  // the current one

bool BeginJob(Entity& e);  // for people without a task; false: there is nothing to do

// think.cpp
void EnterThinking(Entity&), UpdateThinking(Entity&), ExitThinking(Entity&);
// stroll.cpp
void UpdateWander(Entity&);
// furniture.cpp
void EnterUseFurniture(Entity&), UpdateUseFurniture(Entity&), ExitUseFurniture(Entity&),
    EnterUseOutdoorFacility(Entity&), UpdateUseOutdoorFacility(Entity&),
    ExitUseOutdoorFacility(Entity&);
// The Decide functions are the entries of kJobs. One may return true only when the job has begun,
// because the search ends there; after false the next one is asked about the same person. These
// two stand last, so they get their turn when no other job was found.
bool DecideUseFurniture(Entity&), DecideUseOutdoorFacility(Entity&);
// gather.cpp
void EnterGather(Entity&), UpdateGather(Entity&), ExitGather(Entity&);
bool DecideGathering(Entity&);
bool ScrGather(Entity&, Command&);
// lift.cpp
void UpdateLift(Entity&), ExitLift(Entity&);
bool ScrLift(Entity&, Command&);
// transport.cpp
void EnterTransport(Entity&), UpdateTransport(Entity&), ExitTransport(Entity&);
// build_site.cpp
void UpdateConstruct(Entity&), ExitConstruct(Entity&);
// craft.cpp
void EnterCraft(Entity&), UpdateCraft(Entity&), ExitCraft(Entity&), UpdateSupplyMaterial(Entity&),
    ExitSupplyMaterial(Entity&);
// explore.cpp
void UpdateExplore(Entity&), ExitExplore(Entity&), EnterGoTown(Entity&), UpdateGoTown(Entity&),
    ExitGoTown(Entity&), EnterConquering(Entity&), UpdateConquering(Entity&),
    ExitConquering(Entity&);
// scout.cpp
void EnterWastelandRestoring(Entity&), UpdateWastelandRestoring(Entity&),
    ExitWastelandRestoring(Entity&), EnterScouting(Entity&), UpdateScouting(Entity&),
    ExitScouting(Entity&);
bool DecideWastelandRestoring(Entity&), DecideScouting(Entity&);
// treasure.cpp
void EnterTreasureAnalysing(Entity&), UpdateTreasureAnalysing(Entity&),
    ExitTreasureAnalysing(Entity&);
bool DecideTreasureAnalysing(Entity&);
// trades.cpp
void EnterRepairing(Entity&), UpdateRepairing(Entity&), ExitRepairing(Entity&),
    EnterFarming(Entity&), UpdateFarming(Entity&), ExitFarming(Entity&), UpdateMining(Entity&),
    ExitMining(Entity&), EnterResearching(Entity&), UpdateResearching(Entity&),
    UpdateSurveying(Entity&), ExitSurveying(Entity&);
bool DecideRepairing(Entity&), DecideFarming(Entity&);
// Not a step: it may be called whatever the researcher is doing, and does nothing if they have
// another priority or another study by now.
void OnResearchCompleted(Entity* researcher);
// ranch.cpp
void UpdateCaptureAnimal(Entity&), ExitCaptureAnimal(Entity&), EnterBreeding(Entity&),
    UpdateBreeding(Entity&), ExitBreeding(Entity&);
bool DecideCapturingAnimal(Entity&), DecideBreeding(Entity&);
// collect.cpp
void EnterCollecting(Entity&), UpdateCollecting(Entity&), ExitCollecting(Entity&);
bool DecideCollecting(Entity&);
// sleep.cpp
void EnterGoHome(Entity&), UpdateGoHome(Entity&), ExitGoHome(Entity&), EnterSleeping(Entity&),
    UpdateSleeping(Entity&), ExitSleeping(Entity&);
// shopping.cpp
void EnterStandBehindRegi(Entity&), UpdateStandBehindRegi(Entity&), ExitStandBehindRegi(Entity&),
    EnterBilling(Entity&), UpdateBilling(Entity&), ExitBilling(Entity&), EnterWelcoming(Entity&),
    UpdateWelcoming(Entity&), ExitWelcoming(Entity&), EnterShopping(Entity&),
    UpdateShopping(Entity&), ExitShopping(Entity&);
bool DecideShopping(Entity&);
// fight.cpp
void UpdateBattle(Entity&), ExitBattle(Entity&);
// recover.cpp
void EnterDown(Entity&), UpdateDown(Entity&), ExitDown(Entity&), UpdateRescue(Entity&),
    ExitRescue(Entity&), EnterRecovery(Entity&), UpdateRecovery(Entity&), ExitRecovery(Entity&);
// lookout.cpp
void EnterLookout(Entity&), UpdateLookout(Entity&), ExitLookout(Entity&), UpdateDestroying(Entity&);
// raiding.cpp
void EnterRaiding(Entity&), UpdateRaiding(Entity&), ExitRaiding(Entity&);
// Asked before all other jobs, so a raid that can begin wins over any of them.
bool DecideRaid(Entity&);
// visitor.cpp
void UpdateVisitorThinking(Entity&), EnterVisitorGoHome(Entity&), UpdateVisitorGoHome(Entity&),
    ExitVisitorGoHome(Entity&), EnterVisitorReturnExit(Entity&), UpdateVisitorReturnExit(Entity&),
    ExitVisitorReturnExit(Entity&), UpdateVisitorWandering(Entity&), UpdateVisitorDown(Entity&),
    UpdateVisitorGoGate(Entity&);
// visit_town.cpp
void UpdateVisitorVisitTown(Entity&), ExitVisitorVisitTown(Entity&);
// monster.cpp
void EnterMonsterIdle(Entity&), UpdateMonsterNone(Entity&), UpdateMonsterSleep(Entity&),
    UpdateMonsterPatrol(Entity&), UpdateMonsterIdle(Entity&), UpdateMonsterCarried(Entity&),
    ExitMonsterSleep(Entity&);
// monster_fight.cpp
void UpdateMonsterBattle(Entity&), UpdateMonsterAttack(Entity&), UpdateMonsterRecovery(Entity&),
    ExitMonsterBattle(Entity&), ExitMonsterRecovery(Entity&);
}  // namespace Ai
}  // namespace game
