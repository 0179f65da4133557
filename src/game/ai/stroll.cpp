#include <utility>

#include "base/log.h"
#include "base/random.h"
#include "game/ai/ai_system.h"
#include "game/ai/plan.h"
#include "game/ai/states.h"
#include "game/data/balloon_flags.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/town/town_system.h"
#include "game/view/animation_set.h"

// People without work walk through the town.
namespace game {
namespace {

enum Stroll : int32_t { kChoose, kWalking, kBack };

}  // namespace

// Searches the cells around the person, row by row.
std::optional<Location> FindSpotToStroll(const Entity& e) {
    World& world = e.world();
    const auto& towns = world.system<TownSystem>();
    // Developers can place people before there is a town. They may go anywhere.
    bool isFree = towns.townsCount() == 0;
    Location here = At(e);
    int radius = 1 + Random::Rand(5);
    std::array<Location, 61> spots;  // as many cells lie within 5 steps
    int count = 0;
    for (int y = -radius; y <= radius; y++)
        for (int x = std::abs(y) - radius; x <= radius - std::abs(y); x++)
            if (Location cell{here.x + x, here.y + y};
                InvitesToStroll(world, cell) && (isFree || towns.IsTownTerritory(cell.x, cell.y)))
                spots[count++] = cell;
    if (count == 0) return std::nullopt;
    return spots[Random::Rand(count)];
}

void Ai::UpdateWander(Entity& e) {
    AIComponent& ai = e.ai();
    switch (ai.phase) {
        case kChoose: {
            if (!ai.scripts.empty()) return;  // a second plan each time would never end
            auto spot = FindSpotToStroll(e);
            if (!spot) {
                Log::Info("[うろつき中] 範囲内に行けるマスがない");
                return AISystem::ChangeState(e, HumanComponent::STATE_GO_TOWN, 0);
            }
            Plan plan(e);
            plan.Animate(AnimationSet::BEHAVIOR_EQUIP_WALK)
                .Walk(*spot)
                .Animate(AnimationSet::BEHAVIOR_EQUIP_WAIT);
            if (Random::Hits(20)) plan.Say(BalloonFlags::Wandering);
            plan.Wait(25 + Random::Rand(5)).Phase(kBack);
            ai.phase = kWalking;
            return;
        }
        case kBack:
            return AISystem::ChangeState(e, HumanComponent::STATE_THINKING, 0);
        default:  // the walk was interrupted
            if (ai.scripts.empty()) ai.phase = kChoose;
    }
}

}  // namespace game
