/*
 * Creates the buttons of a small menu as entities of the world and removes them again. Init has to
 * run first, since it registers the handler that closes the menu. The buttons are recognised by
 * the type within their touch value, so the system keeps no list of them.
 */
#include "game/view/sub_menu_system.h"

#include "app/touch.h"
#include "game/ecs/components/button_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/view/button_ids.h"
#include "game/view/effect_factories.h"
#include "game/view/sprites.h"
#include "game/view/touch_kind.h"

namespace game {

void SubMenuSystem::Init(World& world) {
    world.AddEventHandler<&SubMenuSystem::OnButtonTouch>(EventType::ButtonTouch, this);
}

void SubMenuSystem::ShowSubMenu(World& world, int x, int y, std::span<const int> subMenuIds,
                                Entity* parent) {
    // The id serves as an index into the names and is also packed into the value, so it must be
    // valid for Names and must not touch the bits of the type.
    for (int id : subMenuIds)
        world.CreateButton({.x = x,
                            .y = y,
                            .seb = RESGAME2_SEB_MENU_BUTTON,
                            .id = ID_BUTTON,
                            .value = VALUE_SUB_MENU_BUTTON | id,
                            .text = SubMenuIds::Names[id],
                            .textOffsetX = 16,
                            .textOffsetY = 6,
                            .parent = parent});
}

void SubMenuSystem::DestroyAllSubMenus() {
    for (Entity* button : world().GetSubSet(ComponentType::Button).ToList())
        if (TouchValueTypeOf(button->button().value) == VALUE_SUB_MENU_BUTTON) button->Destroy();
}

void SubMenuSystem::OnButtonTouch(const TouchEvent& e, Entity*) {
    // A tap on a menu button leaves the menu open here; whoever handles the choice has to close
    // it.
    if (e.component->id == ID_BUTTON &&
        TouchValueTypeOf(e.component->value) != VALUE_SUB_MENU_BUTTON)
        DestroyAllSubMenus();
}

}  // namespace game
