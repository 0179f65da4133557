/*
 * Puts one person into the realm for each behavior, saves and loads the realm, and compares the
 * image layers in front of and behind each person. The same shield change is applied before and
 * after loading.
 */
#include "game/view/animation_set.h"

#include <doctest/doctest.h>

#include "game/ai/ai_system.h"
#include "game/ai/character_factories.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/subset.h"
#include "game/fixture/realm.h"

using namespace game;

TEST_CASE("after loading, people who change what they hold look the same as without loading") {
    Realm realm;
    for (int behavior = 0; behavior < AnimationSet::BEHAVIOR_END; behavior++) {
        Entity& e = realm.world.CreateHuman({.job = 1, .at = Location{100, 100}})->AddResident({});
        // The name carries the behavior number through the save, so people can be matched
        // afterwards in whatever order they come.
        e.human().name = std::to_string(behavior);
        AnimationSet::ChangeAnimation(e, behavior, false);
    }
    auto look = [&] {
        std::map<std::string, std::pair<LayerList, LayerList>> all;
        for (Entity& e : realm.world.GetSubSet(ComponentType::Human)) {
            AISystem::ChangeLayer(e, HumanComponent::IMG_SHIELD, 1);
            all[e.human().name] = {e.human().frontImgIds, e.human().backImgIds};
        }
        return all;
    };
    // Saved before look() runs, because look() itself changes the shield layer and that change
    // must not be in the saved data.
    Bytes saved = realm.Save();
    auto before = look();
    realm.Load(saved);
    CHECK(before.size() >= AnimationSet::BEHAVIOR_END);
    auto after = look();
    for (const auto& [name, layers] : before) {
        CAPTURE(name);
        CHECK(std::ranges::equal(layers.first, after[name].first));
        CHECK(std::ranges::equal(layers.second, after[name].second));
    }
}
