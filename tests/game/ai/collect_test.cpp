// People catch beetles, fish and animals and bring them to the collector's hall.
#include "game/ai/ai_system.h"
#include "game/ai/character_factories.h"
#include "game/common/save_keys.h"
#include "game/data/collection_data.h"
#include "game/data/monster_data.h"
#include "game/debug/towns.h"
#include "game/ecs/components.h"
#include "game/ecs/components/human_states.h"
#include "game/fixture/first_town.h"

using namespace game;

TEST_CASE("residents catch a beetle or an owl in the morning and bring it to the hall") {
    struct Trade {
        const char* spot;
        int house, category;
    };
    constexpr int kAnimals = -1;
    for (const Trade& trade :
         {Trade{"虫スポット", 15, CollectionData::CATEGORY_INSECT},
          Trade{"釣り堀", 16, CollectionData::CATEGORY_FISH}, Trade{"動物のエサ", 17, kAnimals}}) {
        CAPTURE(trade.house);
        FirstTown realm;
        World& world = realm.world;
        const Rect hall = realm.town().town().townhall->mapChipRect().ToRect();
        Entity& collector = *world.CreateHuman(
            {.job = 12, .at = Location{hall.x + 4, hall.y + 4}, .town = &realm.town()});
        collector.AddResident({.town = &realm.town()});
        BuildHouse(world, {.at = {hall.x - 6, hall.y - 1},
                           .plot = 116,
                           .house = trade.house,
                           .owner = collector});
        auto caught = [&] {
            int sum = 0;
            for (const CollectionData& piece : Data::collectionData)
                if (piece.category == trade.category) sum += piece.stock();
            for (const MonsterData& animal : Data::monsterData)
                if (trade.category == kAnimals) sum += animal.stock();
            return sum;
        };
        realm.Build(trade.spot);
        AppData::Saved(AppData::SAVEI_TIME) = 8 * 3600;
        realm.Live(500);
        CHECK(caught() == 0);  // there is no hall
        AppData::Saved(AppData::SAVEI_TIME) = 8 * 3600;
        realm.Build("収集館");
        for (int i = 0; i < 2000 && caught() == 0; i++) realm.Live(1);
        CHECK(caught() == 1);
        realm.Live(20);
        CHECK(collector.ai().state != HumanComponent::STATE_COLLECTING);
        CHECK_FALSE(IsAlive(collector.ai().subject4));
    }
}
