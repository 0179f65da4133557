/*
 * Holds the behaviour of characters as tables that are built at compile time. For the people of
 * the realm kPeople is the one source: Column cuts it into names, allowed successors and steps,
 * each indexed by the number of the state. Visitors and monsters have tables of steps only. At run
 * time StateOf picks the table by the kind of entity and the entry by its current state, CanChange
 * tests one bit of the successors, and BeginJob asks the job functions in turn.
 */
#include "game/ai/states.h"

#include <algorithm>
#include <array>
#include <stdexcept>

#include "game/ai/duties.h"
#include "game/ai/state_table.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/entity.h"

namespace game {
namespace {

using namespace Ai;
using H = HumanComponent;
using M = MonsterComponent;

// ---- What may follow a state

using States = uint64_t;  // one bit each

// The cast comes before the shift because a plain 1 is an int and has no bits for states from 32
// on. Numbers must stay below 64; in the constants below a larger one does not compile.
constexpr States Only(std::initializer_list<int> states) {
    States all = 0;
    for (int state : states) all |= States(1) << state;
    return all;
}
// Both ends belong to the range: From(2, 4) is 32 - 4 = 28, which is bits 2, 3 and 4. Shifting a 2
// keeps even last = 63 valid, where the top bit falls out and the subtraction wraps to all bits
// from first up.
constexpr States From(int first, int last) { return (States(2) << last) - (States(1) << first); }

constexpr States kAny = ~States(0);
constexpr States kThought = Only({H::STATE_THINKING});
constexpr States kWorkEnds = Only({H::STATE_THINKING, H::STATE_DELETE});
constexpr States kOrders = Only(
    {H::STATE_THINKING, H::STATE_EXPLORE, H::STATE_LOOKOUT, H::STATE_TRANSPORT, H::STATE_MINING});
// The range goes by the numbers of the states, so a state numbered between these two joins it
// without a change here.
constexpr States kErrandEnds = kOrders | From(H::STATE_RESEARCHING, H::STATE_RAIDING);

// ---- The people of the realm. A new state is a row at the end.

struct Row {
    int state;
    const char* name;
    States next;  // what may follow
    State steps;
};
constexpr Row kPeople[] = {
    {H::STATE_THINKING, "思考中", kAny, {EnterThinking, UpdateThinking, ExitThinking}},
    {H::STATE_WANDER, "うろつき中", kAny, {nullptr, UpdateWander, nullptr}},
    {H::STATE_GATHER,
     "採集中",
     kErrandEnds | Only({H::STATE_WANDER, H::STATE_GATHER}),
     {EnterGather, UpdateGather, ExitGather}},
    {H::STATE_LIFT,
     "運搬中",
     kErrandEnds & ~Only({H::STATE_WELCOMING}),
     {nullptr, UpdateLift, ExitLift, kToFarm | kToBuild}},
    {H::STATE_GO_HOME,
     "帰宅中",
     kErrandEnds,
     {EnterGoHome, UpdateGoHome, ExitGoHome, kToFarm | kToBuild}},
    {H::STATE_CRAFTING,
     "工作中",
     kWorkEnds,
     {EnterCraft, UpdateCraft, ExitCraft, kToFarm | kToBuild}},
    {H::STATE_SLEEP,
     "睡眠中",
     kErrandEnds,
     {EnterSleeping, UpdateSleeping, ExitSleeping, kToFarm | kToBuild}},
    {H::STATE_EXPLORE,
     "探索中",
     kThought | From(H::STATE_CONQUERING, H::STATE_SHOPPING),
     {nullptr, UpdateExplore, ExitExplore, kToRescue | kToFarm | kToBuild}},
    {H::STATE_GO_TOWN, "帰還中", kErrandEnds, {EnterGoTown, UpdateGoTown, ExitGoTown}},
    {H::STATE_BATTLE,
     "戦闘中",
     kWorkEnds,
     {nullptr, UpdateBattle, ExitBattle,
      kToBed | kToRescue | kToFarm | kToBuild | kToFight | kToWorkshop | kBackToPost}},
    {H::STATE_DOWN,
     "ダウン中",
     kThought,
     {EnterDown, UpdateDown, ExitDown,
      kToBed | kToRescue | kToFarm | kToBuild | kToFight | kToServe | kToWorkshop | kBackToPost |
          kToNewPost | kToParty | kToHelpParty | kToLeave | kToSurvey | kToStudy}},
    {H::STATE_CONSTRUCT,
     "建築中",
     kWorkEnds,
     {nullptr, UpdateConstruct, ExitConstruct, kToRescue | kToFarm | kToBuild}},
    {H::STATE_RESCUE,
     "救助中",
     kThought,
     {nullptr, UpdateRescue, ExitRescue,
      kToBed | kToRescue | kToFarm | kToBuild | kToFight | kToServe | kToWorkshop | kBackToPost}},
    {H::STATE_LOOKOUT,
     "見張中",
     kThought,
     {EnterLookout, UpdateLookout, ExitLookout, kToRescue | kToFarm | kToBuild | kToFight}},
    {H::STATE_TRANSPORT,
     "輸送中",
     kThought,
     {EnterTransport, UpdateTransport, ExitTransport,
      kToBed | kToRescue | kToFarm | kToBuild | kToFight}},
    {H::STATE_GO_GATE, "ゲートへ移動中", kWorkEnds, {}},
    {H::STATE_VISIT_TOWN, "街を訪問中", kWorkEnds, {}},
    {H::STATE_RETURN_EXIT, "帰国中", kWorkEnds, {}},
    {H::STATE_SUPPLY_MATERIAL,
     "資源補充中",
     kWorkEnds,
     {nullptr, UpdateSupplyMaterial, ExitSupplyMaterial, kToRescue | kToBuild}},
    {H::STATE_DESTROYING, "破壊中", kWorkEnds, {nullptr, UpdateDestroying, nullptr, kToFarm}},
    {H::STATE_CATPTURE_ANIMAL,
     "動物捕獲中",
     kWorkEnds,
     {nullptr, UpdateCaptureAnimal, ExitCaptureAnimal, kToRescue | kToFarm | kToBuild}},
    {H::STATE_MINING, "採掘中", kThought, {nullptr, UpdateMining, ExitMining, kToRescue | kToFarm}},
    {H::STATE_USE_FURNITURE,
     "家具利用中",
     kWorkEnds,
     {EnterUseFurniture, UpdateUseFurniture, ExitUseFurniture, kToFarm}},
    {H::STATE_RECOVERY,
     "回復中",
     kWorkEnds,
     {EnterRecovery, UpdateRecovery, ExitRecovery,
      kToBed | kToRescue | kToFarm | kToBuild | kToFight | kToServe}},
    {H::STATE_FARMING,
     "農業中",
     kWorkEnds,
     {EnterFarming, UpdateFarming, ExitFarming, kToFarm | kToBuild}},
    {H::STATE_TREASURE_ANALYSING,
     "宝箱解析中",
     kWorkEnds,
     {EnterTreasureAnalysing, UpdateTreasureAnalysing, ExitTreasureAnalysing, kToFarm}},
    {H::STATE_STAND_BEHIND_REGI,
     "レジ待機中",
     kThought,
     {EnterStandBehindRegi, UpdateStandBehindRegi, ExitStandBehindRegi}},
    {H::STATE_BILLING,
     "会計中",
     kThought,
     {EnterBilling, UpdateBilling, ExitBilling, kToBed | kToRescue | kToBuild | kToFight}},
    {H::STATE_BREEDING, "動物育成中", kWorkEnds, {EnterBreeding, UpdateBreeding, ExitBreeding}},
    {H::STATE_RESEARCHING,
     "研究中",
     kThought,
     {EnterResearching, UpdateResearching, nullptr, kToRescue | kToFarm | kToFight}},
    {H::STATE_CONQUERING,
     "討伐中",
     kThought,
     {EnterConquering, UpdateConquering, ExitConquering, kToBuild | kToFight}},
    {H::STATE_WELCOMING,
     "歓迎中",
     kThought | Only({H::STATE_WELCOMING}) | From(H::STATE_DELETE, H::STATE_RAIDING),
     {EnterWelcoming, UpdateWelcoming, ExitWelcoming}},
    {H::STATE_WASTELAND_RESTORING,
     "荒地修復中",
     kAny,
     {EnterWastelandRestoring, UpdateWastelandRestoring, ExitWastelandRestoring}},
    {H::STATE_SCOUTING, "偵察中", kAny, {EnterScouting, UpdateScouting, ExitScouting}},
    {H::STATE_REPAIRING, "修理中", kAny, {EnterRepairing, UpdateRepairing, ExitRepairing}},
    {H::STATE_USE_OUTDOOR_FACILITY,
     "屋外施設利用中",
     kAny,
     {EnterUseOutdoorFacility, UpdateUseOutdoorFacility, ExitUseOutdoorFacility}},
    {H::STATE_DELETE, "住民消去", kAny, {}},
    {H::STATE_SHOPPING, "買い物中", kAny, {EnterShopping, UpdateShopping, ExitShopping}},
    {H::STATE_SURVEYING, "調査中", kThought, {nullptr, UpdateSurveying, ExitSurveying}},
    {H::STATE_COLLECTING, "収集中", kThought, {EnterCollecting, UpdateCollecting, ExitCollecting}},
    {H::STATE_RAIDING,
     "遊撃中",
     kThought,
     {EnterRaiding, UpdateRaiding, ExitRaiding, kToRescue | kToFarm | kToBuild}},
};

// One column of the table, by number of the state.
template <class T>
constexpr auto Column(T Row::*column) {
    std::array<T, H::STATE_END> all{};
    // Kept beside the values because an empty value, such as {} for the steps, is a legal row and
    // cannot mark a gap.
    std::array<bool, H::STATE_END> has{};
    for (const Row& row : kPeople) {
        // The exchange marks the state and hands back the old mark: false for its first row, true
        // for a second one. The tables are constexpr, so a throw here stops the build and cannot
        // happen in the game.
        if (std::exchange(has[row.state], true)) throw std::logic_error("a state has two rows");
        all[row.state] = row.*column;
    }
    // Without this test a forgotten state would get a null name and an empty mask, and nothing
    // could follow it.
    if (std::ranges::count(has, false)) throw std::logic_error("a state has no row in kPeople");
    return all;
}
constexpr auto kNames = Column(&Row::name);
constexpr auto kNext = Column(&Row::next);
constexpr auto kResident = Column(&Row::steps);

// ---- Visitors and monsters. A state without a row does nothing.

template <size_t Size>
constexpr auto ByState(std::initializer_list<std::pair<int, State>> rows) {
    // Unlike in Column, states may be missing here: they keep null steps. If a state is given
    // twice, the last row counts.
    std::array<State, Size> all{};
    for (auto [state, steps] : rows) all[state] = steps;
    return all;
}

// Visitors share the state numbers of residents but have steps of their own, except for sleeping.
// No row sets keepsFrom, so it is 0 throughout.
constexpr auto kVisitor = ByState<H::STATE_END>({
    {H::STATE_THINKING, {nullptr, UpdateVisitorThinking, nullptr}},
    {H::STATE_WANDER, {nullptr, UpdateVisitorWandering, nullptr}},
    {H::STATE_GO_HOME, {EnterVisitorGoHome, UpdateVisitorGoHome, ExitVisitorGoHome}},
    {H::STATE_SLEEP, {EnterSleeping, UpdateSleeping, ExitSleeping}},
    {H::STATE_DOWN, {nullptr, UpdateVisitorDown, nullptr}},
    {H::STATE_GO_GATE, {nullptr, UpdateVisitorGoGate, nullptr}},
    {H::STATE_VISIT_TOWN, {nullptr, UpdateVisitorVisitTown, ExitVisitorVisitTown}},
    {H::STATE_RETURN_EXIT,
     {EnterVisitorReturnExit, UpdateVisitorReturnExit, ExitVisitorReturnExit}},
});

// Monsters number their states by themselves, so an index into this table must come from M and not
// from H.
constexpr auto kMonster = ByState<std::size(M::STATE_NAMES)>({
    {M::STATE_NONE, {nullptr, UpdateMonsterNone, nullptr}},
    {M::STATE_SLEEP, {nullptr, UpdateMonsterSleep, ExitMonsterSleep}},
    {M::STATE_PATROL, {nullptr, UpdateMonsterPatrol, nullptr}},
    {M::STATE_BATTLE, {nullptr, UpdateMonsterBattle, ExitMonsterBattle}},
    {M::STATE_ATTACK, {nullptr, UpdateMonsterAttack, nullptr}},
    {M::STATE_IDLE, {EnterMonsterIdle, UpdateMonsterIdle, nullptr}},
    {M::STATE_CARRIED, {nullptr, UpdateMonsterCarried, nullptr}},
    {M::STATE_RECOVERY, {nullptr, UpdateMonsterRecovery, ExitMonsterRecovery}},
});

// ---- How people without a task find work

// The first function that returns true has begun its job. The order is a rule of the game.
constexpr bool (*kJobs[])(Entity&) = {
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

}  // namespace

// This is only a view into kNames, which lasts as long as the program. Because of constinit it is
// ready before other static objects are initialised by running code.
constinit const std::span<const char* const> HumanComponent::STATE_NAMES = kNames;

const State& Ai::StateOf(const Entity& e) {
    static constexpr State kNothing{};
    // The cast turns a negative state into a huge number, so one comparison rejects both ends: -1
    // becomes the largest size_t and yields kNothing. The return type must be spelled out, as
    // plain auto would return a copy and StateOf would hand out a reference to a dead object.
    auto in = [state = size_t(e.ai().state)](const auto& table) -> const State& {
        return state < table.size() ? table[state] : kNothing;
    };
    // The order decides for an entity with several of these components: monster goes before
    // resident, and resident before visitor.
    return e.hasMonster()    ? in(kMonster)
           : e.hasResident() ? in(kResident)
           : e.hasVisitor()  ? in(kVisitor)
                             : kNothing;
}

bool Ai::BeginJob(Entity& e) {
    // any_of stops at the first true. It has to, since that function has already begun its job and
    // the next one could begin a second on top of it.
    return std::ranges::any_of(kJobs, [&](auto begins) { return begins(e); });
}

// A number outside the table throws instead of giving false, so that a wrong number is not
// mistaken for a forbidden change.
bool StateTable::CanChange(int srcState, int dstState) {
    if (srcState < 0 || srcState >= H::STATE_END || dstState < 0 || dstState >= H::STATE_END)
        throw std::out_of_range("no such state of a character");
    // The shift binds tighter than the &, so the bit of dstState moves to place 0 and the others
    // are cut off. The mask of STATE_LOOKOUT has only the bit of STATE_THINKING, so thinking gives
    // 1 and STATE_EXPLORE gives 0.
    return kNext[srcState] >> dstState & 1;
}

bool StateTable::CanChange(const Entity& e, int state) {
    const AIComponent& ai = e.ai();
    // A 0, which UpdateThinking reads as no state set, is looked up like any other number; Column
    // makes sure that it has a row. A thinking person whose next state is STATE_MINING cannot be
    // sent to wander, because mining lets only thinking follow.
    return CanChange(ai.state, state) && CanChange(ai.priorityState, state) &&
           CanChange(ai.nextState, state);
}

}  // namespace game
