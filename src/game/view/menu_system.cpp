/*
 * Puts the menu buttons around the town view, keeps their numbers and marks up to date, and opens
 * the screen that belongs to a touched button. ResetMenu makes one button entity for each row of a
 * fixed table, and the lists for entities, numbers and news marks share the row numbers of that
 * table. Update collects the numbers and flags at intervals, and Draw only paints these stored
 * results over the buttons. A touch arrives as an event, hides the whole menu and, if it came from
 * a menu button, leads through Open to CreateScreen. Init has to open the unlocked menus before
 * the buttons are made, since their look and touch value depend on that.
 */
#include "game/view/menu_system.h"

#include <algorithm>

#include "app/touch.h"
#include "base/config.h"
#include "base/deref.h"
#include "base/list_util.h"
#include "base/numbers.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/form_manager.h"
#include "game/common/resource_sets.h"
#include "game/data/data.h"
#include "game/data/item_data.h"
#include "game/data/param.h"
#include "game/data/research.h"
#include "game/economy/item_system.h"
#include "game/economy/research_system.h"
#include "game/economy/warehouse_system.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/program/game_save.h"
#include "game/progress/tutorial_system.h"
#include "game/screens/menus/open.h"
#include "game/screens/open.h"
#include "game/screens/people/open.h"
#include "game/screens/shops/open.h"
#include "game/screens/sub_form.h"
#include "game/screens/town/open.h"
#include "game/town/town_system.h"
#include "game/view/button_ids.h"
#include "game/view/button_system.h"
#include "game/view/effect_factories.h"
#include "game/view/game_view.h"
#include "game/view/info_system.h"
#include "game/view/news.h"
#include "game/view/number_image.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"

namespace game {
namespace {

// A locked button sends its menu number plus 100, for example 101 instead of 1 for MENU_GROW.
// IndexOf finds no row for 101, so Open returns without a screen.
constexpr int kLocked = 100;  // added to the touch value
constexpr int kFromRight = 34;

// The positions of the buttons. A negative x counts from the right edge.
constexpr struct {
    // The first five rows must stay the right column from top to bottom, since MakeRoom moves rows
    // 0 to 4 by index.
    int menu, x, y;
    bool isLocked;  // at the beginning; it does nothing then
} kMenus[MenuSystem::kCount] = {
    {MenuSystem::MENU_GROW, -kFromRight, 64, true},
    {MenuSystem::MENU_SHOP, -kFromRight, 102, false},
    {MenuSystem::MENU_RESEARCH, -kFromRight, 140, true},
    {MenuSystem::MENU_DISPATCH, -kFromRight, 178, true},
    {MenuSystem::MENU_BUILD, -kFromRight, 216, true},
    {MenuSystem::MENU_MENU, 36, 1, false},
    {MenuSystem::MENU_LIST, 1, 1, true},
};

// Without a game window a width of 240 is assumed, so x = -34 becomes 206. OnScreenOrientate calls
// this again because the result depends on the width at that moment.
int XOf(int row) {
    int x = kMenus[row].x;
    if (x >= 0) return x;
    return (AppData::Get().frmGame_ ? GameView::GetInstance().GetGameWidth() : 240) + x;
}

// Rows of the small menu that CountNews has no rule for add 0.
int CountNewPossessions() {
    int count = 0;
    for (int row : SubMenuIds::ListMenuList) count += CountNews(row);
    return count;
}

// A town without any capacity for items does not count as full, so the warning only appears where
// there is a warehouse to fill.
bool AreStoresFull(World& world) {
    const Entity* town = world.system<TownSystem>().currentTown();
    const auto& stores = world.system<WarehouseSystem>();
    return IsAlive(town) && stores.TotalCapacityOfWarehouse(town, Param::Item) > 0 &&
           stores.IsItemWarehousesFull(town);
}

}  // namespace

int MenuSystem::IndexOf(int menu) {
    return morvo::IndexOf(kMenus, menu, [](const auto& row) { return row.menu; });
}

void MenuSystem::Init(World& world) {
    // In DEV_MODE the locked rows are opened, too. This must happen before ResetMenu, which reads
    // IsMenuOpen for the picture and the touch value.
    for (const auto& row : kMenus)
        if (!row.isLocked || Config::DEV_MODE) AppData::OpenMenu(row.menu);
    ResetMenu(world);
    world.AddEventHandler<&MenuSystem::OnButtonTouch>(EventType::ButtonTouch, this);
    world.AddEventHandler<&MenuSystem::OnScreenOrientate>(EventType::ScreenOrientate, this);
}

// Replaces all buttons, because picture and touch value are fixed when a button is created. The
// new ones are added in table order, so that menuList[i] belongs to kMenus[i]. If the menu is
// hidden at the moment, they start invisible, as Show would not touch them again until the state
// changes.
void MenuSystem::ResetMenu(World& world) {
    for (Entity* button : menuList)
        if (IsAlive(button)) button->Destroy();
    menuList.clear();
    for (int i = 0; i < kCount; i++) {
        const auto& row = kMenus[i];
        bool open = AppData::IsMenuOpen(row.menu);
        Entity& button =
            world.CreateButton({.x = XOf(i),
                                .y = row.y,
                                .seb = RESGAME2_SEB_MAIN_MENU_X4,
                                .frame = open ? row.menu : 0,
                                .id = ID_BUTTON,
                                .value = VALUE_MENU_BUTTON | (open ? row.menu : row.menu + kLocked),
                                .scale = 25});
        button.On(Entity::FLAG_NOT_SERIALIZE);
        if (!drawEnable) button.AddInvisible();
        menuList.push_back(&button);
    }
}

// Takes a menu number, whereas GetMenuPos takes a row. The result is null for an unknown menu and
// for one that is still locked, although the locked one has a button entity.
Entity* MenuSystem::GetMenu(int menu) const {
    int index = IndexOf(menu);
    return index >= 0 && AppData::IsMenuOpen(menu) ? menuList[index] : nullptr;
}

Pos MenuSystem::GetMenuPos(int index) const {
    const PositionComponent& at = Deref(menuList[index]).position();
    return {ToInt(at.x), ToInt(at.y)};
}

void MenuSystem::Show(bool on) {
    // Stores the new state and compares the old one in one step. Without a change nothing is done,
    // so a button is not made invisible twice.
    if (std::exchange(drawEnable, on) == on) return;
    for (Entity* button : menuList)
        if (IsAlive(button)) on ? button->RemoveInvisible() : button->AddInvisible();
}

int MenuSystem::GetRight(int y) {
    constexpr int kFoot = 265, kWidth = 34;
    return GameView::GetInstance().GetGameWidth() - (y > kFoot ? 0 : kWidth);
}

// The corner buttons are 40 high, so the right edge is taken at foot - 40. With a width of 240 and
// foot = 320, GetRight(280) is 240 and the limits are 40 and 200: around x = 120 a half width of
// 80 still fits, 81 does not.
bool MenuSystem::ReachesFootCorner(int x, int half, int foot) {
    return x - half < kFootCorner || x + half > GetRight(foot - kFootCorner) - kFootCorner;
}

void MenuSystem::OnScreenOrientate(int) {
    // Only x depends on the width. The y of the right column is set by MakeRoom.
    for (int i = 0; i < kCount; i++)
        if (IsAlive(menuList[i])) menuList[i]->position().x = float(XOf(i));
}

// If bars rise at the bottom of a small window, the column on the right moves together.
void MenuSystem::MakeRoom() {
    constexpr int kColumn = 5, kStep = 38, kSize = 34;
    if (!AppData::Get().frmGame_) return;  // without a window
    int foot = world().system<InfoSystem>().GetTopY(), top = kMenus[0].y;
    // The distance shrinks from 38 to 34 at the least, the size of a button, so that they never
    // overlap. With top = 64, foot = 254 gives 38, foot = 239 gives 35, and foot = 200 would give
    // 27 but stays at 34.
    int step = std::clamp((foot - top) / kColumn, kSize, kStep);
    for (int i = 0; i < kColumn; i++)
        if (IsAlive(menuList[i])) menuList[i]->position().y = float(top + i * step);
}

// The numbers on the buttons are updated once per second.
void MenuSystem::Update(int) {
    MakeRoom();
    // The counting walks through whole tables and all residents, so it runs only in each 20th
    // call. Until the first of these the numbers are 0.
    if (++loopCounter_ % 20) return;
    for (int i = 0; i < kCount; i++)
        if (AppData::IsMenuOpen(kMenus[i].menu)) announceArray_[i] = CountAnnounce(kMenus[i].menu);
    storesFull_ = AreStoresFull(world());
    // These two marks follow the data and go out when nothing new is left. The marks of the other
    // rows are cleared by Open.
    if (AppData::IsMenuOpen(MENU_BUILD))
        menuNew_[IndexOf(MENU_BUILD)] = announceArray_[IndexOf(MENU_BUILD)] > 0;
    if (AppData::IsMenuOpen(MENU_RESEARCH)) menuNew_[IndexOf(MENU_RESEARCH)] = HasNewSubjects();
}

int MenuSystem::CountAnnounce(int menu) const {
    const Entity* town = world().system<TownSystem>().currentTown();
    int count = 0;
    switch (menu) {
        case MENU_GROW:
            if (!IsAlive(town)) return 0;
            // Adds up the pieces in stock, not the kinds: 3 of one item and 2 of another give 5.
            for (const ItemData& item : Data::itemData)
                if (item.isFound() && item.category == ItemData::CATEGORY_ITEM &&
                    item.bonusCategory == ItemData::BONUS_CATEGORY_EXP_GET)
                    count += world().system<ItemSystem>().GetItemStock(town, item);
            return count;
        case MENU_RESEARCH:
            return int(std::ranges::count(world().system<ResearchSystem>().researches(),
                                          Research::Running, &Research::state));
        case MENU_DISPATCH:
            // Each resident adds 1 if all three conditions hold: living in the current town, not
            // owned by a player, and dispatched.
            for (Entity& resident : world().GetSubSet(ComponentType::Resident))
                count += resident.resident().town == town && !resident.hasOwnerPlayer() &&
                         resident.human().Check(HumanComponent::FLAG_DISPATCH);
            return count;
        case MENU_BUILD:
            return CountNewBuildings();
        case MENU_LIST:
            return CountNewPossessions();
        default:
            return 0;
    }
}

bool MenuSystem::NeedsDraw() { return enabled() && drawEnable; }

void MenuSystem::Draw(Graphics& g) {
    // The warning badge hops by one pixel: bob changes between 0 and 1 every 10 steps of the
    // counter.
    auto call = [&, bob = loopCounter_ / 10 % 2](int x, int y) {
        DrawSprite(g, Sprites(), RESCOM_SEB_BADGE_MINI, x, y - bob,
                   {.frame = 0, .anchor = kMiddle});
        g.PushFont(10);
        g.DrawString("!", x + 1, y - bob, kMiddle, AppData::ColorWhite);
        g.PopFont();
    };
    for (int i = 0; i < kCount; i++) {
        if (!AppData::IsMenuOpen(kMenus[i].menu)) continue;
        auto [x, y] = GetMenuPos(i);
        // Numbers with three or more digits are wider and start 4 pixels further left.
        if (int number = announceArray_[i]; number > 0 && AppData::IsPriorityDrawing())
            DrawNumberCircleMini(g, x + (number > 99 ? 22 : 26), y + 28, number);
        if (kMenus[i].menu == MENU_GROW && storesFull_ &&
            !world().system<TutorialSystem>().PointsAtMenu(MENU_GROW))
            call(x + 7, y + 28);  // left of the number; there the guide's arrow stands, too
        if (menuNew_[i])
            DrawSprite(g, Sprites(), RESCOM_SEB_NEW, x + 8, y,
                       {.frame = loopCounter_, .scale = 50});
    }
}

// Any button hides the menu until the town screen is active again.
void MenuSystem::OnButtonTouch(const TouchEvent& e, Entity*) {
    int value = ButtonSystem::GetClicked(e);
    // While the menu is hidden, touches are ignored here, so a second tap cannot open another
    // screen on top of the first.
    if (!enabled() || !drawEnable || value == -1) return;
    DrawMenuOff();
    if (TouchValueTypeOf(value) == VALUE_MENU_BUTTON) Open(TouchNumberOf(value));
}

void MenuSystem::Open(int menu) {
    int row = IndexOf(menu);
    if (row < 0) return;
    // CreateScreen may return null, then nothing is pushed. The mark for news is cleared all the
    // same.
    if (SubFormRef screen = CreateScreen(menu)) FormManager::GetInstance().Push(screen);
    if (menu != MENU_RESEARCH && menu != MENU_BUILD) menuNew_[row] = false;
}

SubFormRef MenuSystem::CreateScreen(int menu) const {
    switch (menu) {
        case MENU_GROW: {
            // Residents of all towns are offered, not just those of the current one. If there is
            // nobody to train, no screen opens.
            auto residents = std::make_shared<std::vector<Entity*>>();
            for (Entity& resident : world().GetSubSet(ComponentType::Resident))
                if (!resident.hasOwnerPlayer()) residents->push_back(&resident);
            if (residents->empty()) return nullptr;
            return CreateResidentGrow(nullptr, residents, true);
        }
        case MENU_SHOP:
            return CreateShopSelect();
        case MENU_RESEARCH:
            return CreateResearchSelect(0);
        case MENU_DISPATCH:
            return CreateResidentList({.mode = 3});
        case MENU_BUILD:
            return CreateBuild();
        case MENU_MENU:
            return CreateMenu();
        default: {
            // What is left is MENU_LIST, since Open has already rejected unknown numbers. The
            // small menu is placed relative to its button.
            auto [x, y] = GetMenuPos(IndexOf(MENU_LIST));
            return CreateSubMenu(
                {.x = x + 20,
                 .y = y + 30,
                 .ids = {std::begin(SubMenuIds::ListMenuList), std::end(SubMenuIds::ListMenuList)},
                 .blur = true});
        }
    }
}

}  // namespace game
