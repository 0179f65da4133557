/*
 * Removes buildings in three ways and checks the cells, the bars and the messages that result:
 * through the button of a bar, as a player does, by destroying the chip directly, and by sending
 * the event for a building that goes down. The world, its info system and the stage work together:
 * the info system owns the bars, the world delivers the events, and the stage lets time pass and
 * answers questions. Each test first builds a town hall.
 */
#include <doctest/doctest.h>

#include "base/cell_util.h"
#include "game/economy/upgrade_system.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/event_type.h"
#include "game/fixture/first_town.h"
#include "game/fixture/stage.h"
#include "game/map/destruct_system.h"
#include "game/view/info_system.h"
#include "game/view/touch_kind.h"

using namespace game;

namespace {

// Removes a building with the button of its bar, like a player. Returns the number of the bar.
int Remove(Stage& stage, Entity* facility) {
    World& world = facility->world();
    auto& bars = world.system<InfoSystem>();
    auto bar = bars.CreateFacilityInfo(facility);
    // Read before the bar is moved into the list, because the pointer is empty afterwards.
    int id = bar->id;
    bars.AddPopupBar(std::move(bar));
    auto button = std::make_shared<morvo::TouchComponent>();
    button->id = ID_BUTTON;
    // The value carries both the kind of button and the number of the bar, so the receiver can
    // tell which building is meant.
    button->value = VALUE_POPUP_BAR_DESTRUCT_BUTTON | id;
    world.Send(EventType::ButtonTouch,
               morvo::TouchEvent{.type = morvo::TouchEvent::TYPE_CLICK, .component = button},
               static_cast<Entity*>(nullptr));
    // Gives the question time to appear before it is answered.
    stage.Wait();
    stage.Tap("Yes");
    return id;
}

}  // namespace

TEST_CASE("a building is removed after the answer yes, and its bar disappears at once") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    const Entity& hall = Build(world, "Town hall");
    auto& bars = world.system<InfoSystem>();
    struct {
        const char* name;
        bool hasSite;  // false: built without a building site
        int cells;     // number of cells that are removed
    } constexpr kCases[] = {{"Pasture", true, 4},
                            {"Timber store", true, 1},
                            {"Timber store", false, 1},
                            {"Gate in a fence", false, 2}};  // both halves
    for (const auto& c : kCases) {
        CAPTURE(c.name);
        CAPTURE(c.hasSite);
        const MapChipData& chip = ChipCalled(c.name);
        // All cases use the same place, ten cells away from the hall in both directions, so that
        // the hall is not in the way.
        int left = hall.cell().xi - 10, top = hall.cell().yi - 10;
        // The second building shows whether too much is removed: for a timber store the count may
        // fall by 1 only, and the neighbour has to stay.
        for (int i = 0; i < 2; i++) {  // two, side by side
            int xi = left + i * chip.unitWidth;
            auto cells = CellUtil::GetRange(xi, top, chip.unitWidth, chip.unitHeight, 0);
            ChipPlaceSystem::PlaceChip(world, {.xi = xi,
                                               .yi = top,
                                               .chip = &chip,
                                               .range = cells,
                                               .constructStart = c.hasSite,
                                               .force = true,
                                               .skipConstruction = true});
        }
        for (int i = 0; i < 30; i++) world.Update(0);
        // Closes what has opened during the updates, so that the later tap on "Yes" meets the
        // question about the removal.
        AppData::PopAllSubForms();
        stage.Wait();
        auto count = [&] {
            // Counts cells and not buildings: a pasture that disappears lowers the result by 4.
            return std::ranges::count_if(CellUtil::GetRange(left, top, 4, 4, 0), [&](Location at) {
                return MapSystem::GetMapChip(world, at.x, at.y, true)->mapChip().dataId == chip.id;
            });
        };
        auto before = count();
        int bar = Remove(stage, MapSystem::GetMapChip(world, left, top, true));
        CHECK(before - count() == c.cells);
        CHECK_FALSE(bars.SearchPopupBar(bar));
        // Clears the whole area, including the neighbour that was left, before the next case
        // builds there.
        for (Location at : CellUtil::GetRange(left, top, 4, 4, 0))
            DestructSystem::DestructChip(world, {.xi = at.x, .yi = at.y});
    }
}

TEST_CASE("a message says why a building cannot be removed") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    Build(world, "Town hall");
    Entity& store = Build(world, "Timber store");
    AppData::PopAllSubForms();
    stage.Wait();
    // The upgrade has to be running before the removal is tried, since it is the reason for the
    // refusal. Remove still presses the button and answers yes, but the store must stay.
    world.system<UpgradeSystem>().StartUpgrade(store);
    Remove(stage, &store);
    CHECK(IsAlive(&store));
    CHECK(stage.Shows("Not while one of its kind is improved"));
}

TEST_CASE("the bar of a field disappears when the field has burnt down") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    Build(world, "Town hall");
    Entity& field = Build(world, "Wheat field");
    auto& bars = world.system<InfoSystem>();
    bars.AddPopupBar(bars.CreateFacilityInfo(&field));
    // Lets the info system run for 20 updates before looking, so that a bar has time to go.
    // GetPopupBar(0) gives null when there is no bar.
    auto isThere = [&] {
        for (int i = 0; i < 20; i++) bars.Update(0);
        return bars.GetPopupBar(0) != nullptr;
    };
    CHECK(isThere());
    // The field is destroyed without the button of the bar, so the info system has to notice the
    // loss itself.
    DestructSystem::DestructChip(world,
                                 {.xi = field.cell().xi, .yi = field.cell().yi, .byAttack = true});
    CHECK_FALSE(isThere());
}

TEST_CASE("a message names a building that raiders burn down, but no piece of a wall") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    auto& bars = world.system<InfoSystem>();
    Build(world, "Town hall");
    for (const char* name : {"Well", "Palisade"}) {
        CAPTURE(name);
        bars.Init(world);
        Entity& building = Build(world, name);
        world.Send(EventType::ChipDown, &building, static_cast<Entity*>(nullptr));
        // This bar is never added to the list. It only serves as a pattern to search for one with
        // the same content.
        auto told = bars.CreatePopup(fmt::format("Burnt down: {}", name));
        // Compares two truth values: the well must have its message, and the palisade must have
        // none. The string_view makes this a comparison of text and not of pointers.
        CHECK((bars.SearchSamePopupBar(*told) != nullptr) == (name == std::string_view("Well")));
    }
}
