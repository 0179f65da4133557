#include "game/ai/states.h"

#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/entity.h"

namespace game {

// By number of the state.
const Ai::State Ai::kResident[] = {
    {EnterThinking, UpdateThinking, ExitThinking},                    // THINKING
    {nullptr, UpdateWander, nullptr},                                 // WANDER
    {EnterGather, UpdateGather, ExitGather},                          // GATHER
    {nullptr, UpdateLift, ExitLift, kNoFarmer | kNoBuilder},          // LIFT
    {EnterGoHome, UpdateGoHome, ExitGoHome, kNoFarmer | kNoBuilder},  // GO_HOME
    {EnterCraft, UpdateCraft, ExitCraft, kNoFarmer | kNoBuilder, 1 << 5 | 1 << 7 | 1 << 9,
     0},                                                                         // CRAFTING
    {EnterSleeping, UpdateSleeping, ExitSleeping, kNoFarmer | kNoBuilder},       // SLEEP
    {nullptr, UpdateExplore, ExitExplore, kNoRescuer | kNoFarmer | kNoBuilder},  // EXPLORE
    {EnterGoTown, UpdateGoTown, ExitGoTown},                                     // GO_TOWN
    {nullptr, UpdateBattle, ExitBattle, kStaysUp | kNoRescuer | kNoFarmer | kNoBuilder | kNoFighter,
     1 << 1, 0},  // BATTLE
    {EnterDown, UpdateDown, ExitDown,
     kStaysUp | kNoRescuer | kNoFarmer | kNoBuilder | kNoFighter},                   // DOWN
    {nullptr, UpdateConstruct, ExitConstruct, kNoRescuer | kNoFarmer | kNoBuilder},  // CONSTRUCT
    {nullptr, UpdateRescue, ExitRescue,
     kStaysUp | kNoRescuer | kNoFarmer | kNoBuilder | kNoFighter},  // RESCUE
    {EnterLookout, UpdateLookout, ExitLookout,
     kNoRescuer | kNoFarmer | kNoBuilder | kNoFighter},  // LOOKOUT
    {EnterTransport, UpdateTransport, ExitTransport,
     kStaysUp | kNoRescuer | kNoFarmer | kNoBuilder},  // TRANSPORT
    {nullptr, nullptr, nullptr},                       // GO_GATE
    {nullptr, nullptr, nullptr},                       // VISIT_TOWN
    {nullptr, nullptr, nullptr},                       // RETURN_EXIT
    {nullptr, UpdateSupplyMaterial, ExitSupplyMaterial,
     kNoRescuer | kNoBuilder},                        // SUPPLY_MATERIAL
    {nullptr, UpdateDestroying, nullptr, kNoFarmer},  // DESTROYING
    {nullptr, UpdateCaptureAnimal, ExitCaptureAnimal,
     kNoRescuer | kNoFarmer | kNoBuilder},                                 // CATPTURE_ANIMAL
    {nullptr, UpdateMining, ExitMining, kNoRescuer | kNoFarmer},           // MINING
    {EnterUseFurniture, UpdateUseFurniture, ExitUseFurniture, kNoFarmer},  // USE_FURNITURE
    {EnterRecovery, UpdateRecovery, ExitRecovery,
     kStaysUp | kNoRescuer | kNoFarmer | kNoBuilder | kNoFighter, 1 << 5, 2},  // RECOVERY
    {EnterFarming, UpdateFarming, ExitFarming, kNoFarmer | kNoBuilder},        // FARMING
    {EnterTreasureAnalysing, UpdateTreasureAnalysing, ExitTreasureAnalysing,
     kNoFarmer},                                                         // TREASURE_ANALYSING
    {EnterStandBehindRegi, UpdateStandBehindRegi, ExitStandBehindRegi},  // STAND_BEHIND_REGI
    {EnterBilling, UpdateBilling, ExitBilling,
     kStaysUp | kNoRescuer | kNoBuilder | kNoFighter},  // BILLING
    {EnterBreeding, UpdateBreeding, ExitBreeding},      // BREEDING
    {EnterResearching, UpdateResearching, nullptr,
     kNoRescuer | kNoFarmer | kNoFighter},                                         // RESEARCHING
    {EnterConquering, UpdateConquering, ExitConquering, kNoBuilder | kNoFighter},  // CONQUERING
    {EnterWelcoming, UpdateWelcoming, ExitWelcoming},                              // WELCOMING
    {EnterWastelandRestoring, UpdateWastelandRestoring, ExitWastelandRestoring, 0, 1 << 5,
     2},                                                                   // WASTELAND_RESTORING
    {EnterScouting, UpdateScouting, ExitScouting, 0, 1 << 5 | 1 << 6, 2},  // SCOUTING
    {EnterRepairing, UpdateRepairing, ExitRepairing},                      // REPAIRING
    {EnterUseOutdoorFacility, UpdateUseOutdoorFacility,
     ExitUseOutdoorFacility},                             // USE_OUTDOOR_FACILITY
    {nullptr, nullptr, nullptr},                          // DELETE
    {EnterShopping, UpdateShopping, ExitShopping},        // SHOPPING
    {nullptr, UpdateSurveying, ExitSurveying},            // SURVEYING
    {EnterCollecting, UpdateCollecting, ExitCollecting},  // COLLECTING
    {EnterRaiding, UpdateRaiding, ExitRaiding, kNoRescuer | kNoFarmer | kNoBuilder},  // RAIDING
};
static_assert(std::size(Ai::kResident) == HumanComponent::STATE_END);

const Ai::State Ai::kVisitor[] = {
    {nullptr, UpdateVisitorThinking, nullptr},                                 // THINKING
    {nullptr, UpdateVisitorWandering, nullptr},                                // WANDER
    {nullptr, nullptr, nullptr},                                               // GATHER
    {nullptr, nullptr, nullptr},                                               // LIFT
    {EnterVisitorGoHome, UpdateVisitorGoHome, ExitVisitorGoHome},              // GO_HOME
    {nullptr, nullptr, nullptr},                                               // CRAFTING
    {EnterSleeping, UpdateSleeping, ExitSleeping},                             // SLEEP
    {nullptr, nullptr, nullptr},                                               // EXPLORE
    {nullptr, nullptr, nullptr},                                               // GO_TOWN
    {nullptr, nullptr, nullptr},                                               // BATTLE
    {nullptr, UpdateVisitorDown, nullptr},                                     // DOWN
    {nullptr, nullptr, nullptr},                                               // CONSTRUCT
    {nullptr, nullptr, nullptr},                                               // RESCUE
    {nullptr, nullptr, nullptr},                                               // LOOKOUT
    {nullptr, nullptr, nullptr},                                               // TRANSPORT
    {nullptr, UpdateVisitorGoGate, nullptr},                                   // GO_GATE
    {nullptr, UpdateVisitorVisitTown, ExitVisitorVisitTown},                   // VISIT_TOWN
    {EnterVisitorReturnExit, UpdateVisitorReturnExit, ExitVisitorReturnExit},  // RETURN_EXIT
    {nullptr, nullptr, nullptr},                                               // SUPPLY_MATERIAL
    {nullptr, nullptr, nullptr},                                               // DESTROYING
    {nullptr, nullptr, nullptr},                                               // CATPTURE_ANIMAL
    {nullptr, nullptr, nullptr},                                               // MINING
    {nullptr, nullptr, nullptr},                                               // USE_FURNITURE
    {nullptr, nullptr, nullptr},                                               // RECOVERY
    {nullptr, nullptr, nullptr},                                               // FARMING
    {nullptr, nullptr, nullptr},                                               // TREASURE_ANALYSING
    {nullptr, nullptr, nullptr},                                               // STAND_BEHIND_REGI
    {nullptr, nullptr, nullptr},                                               // BILLING
    {nullptr, nullptr, nullptr},                                               // BREEDING
    {nullptr, nullptr, nullptr},                                               // RESEARCHING
    {nullptr, nullptr, nullptr},                                               // CONQUERING
    {nullptr, nullptr, nullptr},                                               // WELCOMING
    {nullptr, nullptr, nullptr},  // WASTELAND_RESTORING
    {nullptr, nullptr, nullptr},  // SCOUTING
    {nullptr, nullptr, nullptr},  // REPAIRING
    {nullptr, nullptr, nullptr},  // USE_OUTDOOR_FACILITY
    {nullptr, nullptr, nullptr},  // DELETE
    {nullptr, nullptr, nullptr},  // SHOPPING
    {nullptr, nullptr, nullptr},  // SURVEYING
    {nullptr, nullptr, nullptr},  // COLLECTING
    {nullptr, nullptr, nullptr},  // RAIDING
};

const Ai::State Ai::kMonster[] = {
    {nullptr, UpdateMonsterNone, nullptr},    {nullptr, UpdateMonsterSleep, ExitMonsterSleep},
    {nullptr, UpdateMonsterPatrol, nullptr},  {nullptr, UpdateMonsterBattle, ExitMonsterBattle},
    {nullptr, UpdateMonsterAttack, nullptr},  {EnterMonsterIdle, UpdateMonsterIdle, nullptr},
    {nullptr, UpdateMonsterCarried, nullptr}, {nullptr, UpdateMonsterRecovery, ExitMonsterRecovery},
};

// The order is a rule of the game.
bool (*const Ai::kJobs[])(Entity&) = {
    DecideRaid,
    DecideGathering,
    DecideRepairing,
    DecideTreasureAnalysing,
    DecideFarming,
    DecideCapturingAnimal,
    DecideBreeding,
    DecideCollecting,
    DecideShopping,
    DecideWastelandRestoring,
    DecideScouting,
    DecideUseFurniture,
    DecideUseOutdoorFacility,
};

const Ai::State& Ai::StateOf(const Entity& e) {
    static constexpr State kNothing{nullptr, nullptr, nullptr};
    size_t state = size_t(e.ai().state);
    if (e.hasMonster()) return state < std::size(kMonster) ? kMonster[state] : kNothing;
    if (state >= std::size(kResident)) return kNothing;
    return e.hasResident() ? kResident[state] : e.hasVisitor() ? kVisitor[state] : kNothing;
}

}  // namespace game
