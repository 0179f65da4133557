// A village lives by itself while its player does whatever he likes. Nothing may stay behind.
#include "base/log.h"
#include "game/ai/ai_system.h"
#include "game/ai/senses.h"
#include "game/ai/states.h"
#include "game/data/house_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/debug/fight_rows.h"
#include "game/debug/towns.h"
#include "game/ecs/components.h"
#include "game/fixture/realm.h"
#include "game/main/clock.h"
#include "game/map/destruct_system.h"
#include "game/town/town_system.h"

#include <doctest/doctest.h>

using namespace game;

namespace {

std::string NameOf(const Entity& e) {
    const AIComponent& ai = e.ai();
    return fmt::format("{} (state {}, phase {}, next {}, standing {}, {} commands)", e.human().name,
                       ai.state, ai.phase, ai.nextState, ai.priorityState, ai.scripts.size());
}

// Each rule answers what is wrong, or nothing.
std::string Check(World& world) {
    using Human = HumanComponent;
    for (Entity& e : world.GetSubSet(ComponentType::Gatherable)) {
        Entity* carrier = e.gatherable().carrier;
        if (!IsAlive(carrier)) continue;
        const AIComponent& ai = carrier->ai();
        bool wanted = ai.subject4 == &e || ai.subject3 == &e || ai.subject == &e ||
                      ai.state == Human::STATE_GATHER || ai.state == Human::STATE_FARMING;
        if (!wanted) return "a reservation is left over from " + NameOf(*carrier);
    }
    for (Entity& e : world.GetSubSet(ComponentType::Facility))
        for (Entity* staff : e.facility().EnumerateAssignedStaffs()) {
            int category = e.hasMapChip() ? e.mapChip().GetData().category : -1;
            int state = staff->ai().state;
            bool uses = category == MapChipData::CATEGORY_BED || staff->human().staffId == e.id() ||
                        state == Human::STATE_USE_FURNITURE || state == Human::STATE_RECOVERY ||
                        state == Human::STATE_USE_OUTDOOR_FACILITY ||
                        state == Human::STATE_BILLING || state == Human::STATE_STAND_BEHIND_REGI ||
                        state == Human::STATE_TREASURE_ANALYSING;
            if (!uses)
                return fmt::format("{} keeps a place in {}", NameOf(*staff),
                                   e.mapChip().GetData().name);
        }
    for (Entity& e : world.GetSubSet(ComponentType::Resident)) {
        const AIComponent& ai = e.ai();
        const Ai::State& state = Ai::StateOf(e);
        if (ai.scripts.empty() && ai.phase < 16 && state.waits >> ai.phase & 1)
            return "nobody tells him to go on: " + NameOf(e);
        if (ai.state == Human::STATE_BATTLE && Param::GetValue(ai.subject, Param::HP) <= 0)
            return "fights against nobody: " + NameOf(e);
        if (ai.scripts.size() > 400) return "too much to do for " + NameOf(e);
        bool sleeps = ai.state == Human::STATE_SLEEP;
        if (!sleeps && (Recall(e, BKL::ZZZ_ENTITY_ID) || Recall(e, BKL::TENT_ENTITY_ID)))
            return "awake in bed: " + NameOf(e);
        if (e.hasInvisible() && !sleeps && ai.state != Human::STATE_DOWN &&
            ai.state != Human::STATE_MINING && ai.state != Human::STATE_SURVEYING &&
            ai.state != Human::STATE_CONQUERING)
            return "nobody sees " + NameOf(e);
    }
    for (Entity& e : world.GetSubSet(ComponentType::Position)) {
        Entity* parent = e.position().parent;
        if (e.hasInvisible() && e.hasProduct() && IsAlive(parent) && parent->hasAI() &&
            parent->ai().state == Human::STATE_WANDER)
            return "carries something without knowing: " + NameOf(*parent);
    }
    return "";
}

}  // namespace

TEST_CASE("a village lives for some days") {
    Realm realm(7);
    REQUIRE(BuildTown(realm.world, "village"));
    int last = AppData::GetHour();
    for (int hours = 0; hours < 60;) {
        realm.Live(1);
        if (std::exchange(last, AppData::GetHour()) == last) continue;
        hours++;
        if (last == 19) SendRaid(realm.world, 8);
        INFO("hour ", last);
        std::string wrong = Check(realm.world);
        if (!wrong.empty()) {  // what is only half done now is over soon
            realm.Live(3);
            wrong = Check(realm.world);
        }
        REQUIRE(wrong == "");
    }
}
