// Coins that guests leave in houses without a shop.
#include "game/ai/ai_system.h"
#include "game/ai/character_factories.h"
#include "game/common/clock.h"
#include "game/data/data_types.h"
#include "game/data/house_data.h"
#include "game/data/item_data.h"
#include "game/debug/towns.h"
#include "game/ecs/cell_system.h"
#include "game/ecs/components.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/senses.h"
#include "game/fixture/first_town.h"
#include "game/town/land_system.h"
#include "game/view/info_system.h"

using namespace game;

TEST_CASE("guests leave silver in halls with exhibits, and copper in the house of the ruler") {
    struct Case {
        const char* house;
        int exhibit;  // −1: none
        int guest;    // only guests of this kind have silver
        // A function instead of an item, so the coin is looked up when it is compared and not when
        // the table is made.
        const ItemData* (*coin)();
    };
    constexpr int kTourist = 33, kGrand = 34;
    // The cast fixes the return type of the lambda. It converts to the function pointer in Case
    // only if both return exactly the same type.
    constexpr auto silver = [] { return (const ItemData*)ItemData::SilverCoinItem(); };
    constexpr auto copper = [] { return (const ItemData*)ItemData::CopperCoinItem(); };
    for (const Case& c :
         {Case{"虫の館", 0, kGrand, silver}, Case{"魚の館", 8, kGrand, silver},
          Case{"絵の館", 16, kGrand, silver}, Case{"王の屋敷", -1, kTourist, copper}}) {
        CAPTURE(c.house);
        FirstTown realm(0, 5);
        World& world = realm.world;
        world.DisableSystem<InfoSystem>();  // its bars need a screen
        BuildTown(world, "academy");
        while (AppData::GetHour() != 10) realm.Live(1);
        Entity* house = nullptr;
        Entities doors;
        // One pass collects the doors of all lands for the route of the guest and finds the house
        // by its name.
        for (Entity& land : world.GetSubSet(ComponentType::Land)) {
            for (Entity* door : LandSystem::GetMapChips(land, {MapChipData::CATEGORY_ENTRANCE}))
                doors.push_back(door);
            if (land.land().houseData().name == c.house) house = &land;
        }
        REQUIRE(house);
        if (c.exhibit >= 0) {
            Entity* shelf =
                LandSystem::GetMapChips(*house, {MapChipData::CATEGORY_EXHIBITION_SHELF}).at(0);
            // A hall with exhibits gets one piece on its first shelf. The house of the ruler has
            // −1 and skips this.
            CellSystem::AddChild(
                shelf, &world.CreateProduct(At(*shelf), DataTypes::Collection, c.exhibit, 1));
        }
        Entity* door = LandSystem::GetMapChips(*house, {MapChipData::CATEGORY_ENTRANCE}).at(0);
        // The guest starts in the doorway of the wanted house, so the long way through the town
        // cannot use up the time.
        Entity& guest = *world.CreateHuman({.job = c.guest, .at = At(*door)});
        guest.AddVisitor({.signboardRoute = doors});
        AISystem::ChangeState(guest, HumanComponent::STATE_VISIT_TOWN, 2);
        // Any product in the world counts, wherever the coin was put down.
        auto paid = [&] {
            for (Entity& thing : world.GetSubSet(ComponentType::Product))
                if (thing.product().itemData() == c.coin()) return true;
            return false;
        };
        // The loop ends with the first coin, or after 3000 steps without one.
        for (int i = 0; i < 3000 && !paid(); i++) realm.Live(1);
        CHECK(paid());
    }
}
