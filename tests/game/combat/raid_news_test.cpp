/*
 * Checks how many popup bars a raid leaves when the town hall is damaged. A round sets the hall to
 * 1 HP, resets the bars, sends the attack, updates the raid system once and counts. One bar is
 * expected at first, and two once all residents are lookouts.
 */
#include "game/combat/enemy_base_system.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/ecs/components.h"
#include "game/ecs/event_type.h"
#include "game/fixture/lived_in.h"
#include "game/view/info_system.h"

using namespace game;

TEST_CASE("after a raid the player hears which damaged hall nobody has time to repair") {
    LivedIn village;
    auto& bars = village.world.system<InfoSystem>();
    village.world.EnableSystem<EnemyBaseSystem>();
    auto messages = [&] {
        Param::SetValue(village.town().town().townhall, Param::HP, 1);
        // Resetting before the attack keeps bars of the first round out of the second count.
        bars.Init(village.world);
        village.world.Send(EventType::TownAttack, &village.town());
        village.world.system<EnemyBaseSystem>().Update(0);
        int count = 0;
        while (bars.GetPopupBar(count)) count++;
        return count;
    };
    CHECK(messages() == 1);
    for (Entity& e : village.world.GetSubSet(ComponentType::Resident))
        e.human().FlagOn(HumanComponent::FLAG_LOOKOUT);  // they watch at night and sleep by day
    CHECK(messages() == 2);
}
