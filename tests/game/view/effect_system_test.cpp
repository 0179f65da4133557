/*
 * Creates effects in a world, lets time pass and checks when they disappear. One test also draws
 * each type after every update, the other ties an effect to an owner and destroys the owner.
 */
#include "game/view/effect_system.h"

#include <doctest/doctest.h>

#include "game/ai/character_factories.h"
#include "game/debug/view_rows.h"
#include "game/ecs/components/effect_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/subset.h"
#include "game/fixture/stage.h"
#include "game/view/effect_factories.h"

using namespace game;

TEST_CASE("an effect of each type is drawn, and removed after its time") {
    Stage stage;
    AppData::LoadResource(AppData::RSRES_NUM);
    World& world = Worlds::Instance().Main;
    Graphics g;
    Entity& somebody = *world.CreateHuman({.job = 1, .at = Location{140, 140}});
    std::vector<NewEffect> effects = EveryEffect(Location{140, 140}, &somebody);
    // TYPE_AROUND_EFFECT is the highest type and types count from 0, so the list needs one entry
    // more than its value. The loop checks that each index equals the type.
    REQUIRE(effects.size() == EffectComponent::TYPE_AROUND_EFFECT + 1);
    for (int type = 0; type < int(effects.size()); type++) {
        CAPTURE(type);
        CHECK(effects[type].type == type);
        Entity& effect = world.CreateEffect(effects[type]);
        int lived = 0;
        // Each pass is one update and one picture, so `lived` counts updates. The limit of 200
        // ends the loop for an effect that never goes away.
        for (; IsAlive(&effect) && lived < 200; lived++) {
            world.Update(0);
            g.BeginPaint(240, 320);
            CHECK_NOTHROW(world.system<EffectSystem>().DrawDynamic(g));
            g.EndPaint();
        }
        CHECK(lived == effects[type].maxFrame);
    }
}

TEST_CASE("an effect is removed together with its owner") {
    Realm realm;
    Entity& parent = realm.world.CreateEntity();
    // The effect loops and so does not end by itself; it can only disappear through its parent.
    Entity& effect = realm.world.CreateEffect(NewEffect{.at = {0, 0, 0},
                                                        .type = EffectComponent::TYPE_TIME,
                                                        .value1 = 2400,
                                                        .loop = true,
                                                        .parent = &parent});
    realm.Run(50);
    CHECK(IsAlive(&effect));
    parent.Destroy();
    realm.Run(1);
    CHECK(!IsAlive(&effect));
}
