/*
 * Draws signs above places on the map: level balloons over closed areas, one over the area under a
 * smoke, and buttons over chests that can be opened. The functions turn map positions into screen
 * positions and skip what is out of view. Both kinds of balloon end in DrawLevel.
 */
#include "game/view/area_boards.h"

#include <algorithm>

#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/data/area_data.h"
#include "game/ecs/components/area_component.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/world.h"
#include "game/map/area_system.h"
#include "game/program/game_form.h"
#include "game/view/button_ids.h"
#include "game/view/button_system.h"
#include "game/view/game_view.h"
#include "game/view/menu_system.h"
#include "game/view/projection.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "language/language.h"

namespace game {

static void DrawLevel(Graphics& g, const AreaData& area, int x, int y) {
    constexpr int kBalloon = 101;
    // Despite the name of this check, it has to return true for the balloon to be drawn.
    if (!AppData::IsInOffscreen(x, y - 30, 102, 30)) return;
    Sprites(AppData::RSRES_GAME).DrawSeb(g, x, y - 30, kBalloon);
    g.DrawString(fmt::format("Lv.{} {}", area.level, Language::LT("未開拓地")), x, y - 47, kMiddle,
                 AppData::ColorBrown);
}

void DrawAreaLevels(Graphics& g, World& world) {
    const auto& areas = world.system<AreaSystem>();
    for (int y = 0; y < areas.areaRowsNum(); y++)
        for (int x = 0; x < areas.areaColsNum(); x++) {
            const Entity* area = areas.GetArea(Index{x, y});
            // The check for life comes first, since the state can only be read from an existing
            // area.
            if (!IsAlive(area) || area->area().state != AreaData::STATE_CLOSED) continue;
            Spot center = areas.GetCenter({x, y});
            Pos at = AppData::ToScreenPos(world, center.x, center.y, center.z, true);
            DrawLevel(g, area->area().GetData(), at.x, at.y);
        }
}

void DrawAreaLevel(Graphics& g, const Entity& smoke, int bob) {
    if (!AppData::IsInOffscreen(&smoke)) return;
    const Entity* area =
        smoke.world().system<AreaSystem>().GetArea(smoke.cell().xi, smoke.cell().yi);
    Pos at = AppData::ToScreenPos(&smoke, true);
    constexpr int kHalf = 51, kHeight = 58;  // of the balloon
    constexpr int kArrow = 12, kPanel = 62;  // heights of the cursor and the panel above
    const GameForm& town = *AppData::Get().frmGame_;
    int right = town.GetGameWidth() - town.OnLand(MenuSystem::kColumn) - kHalf;
    // std::clamp needs ordered bounds. In a view too narrow for the balloon, right falls below 51,
    // and max then makes both bounds 51.
    at.x = std::clamp(at.x, kHalf, std::max(right, kHalf));
    // Below the touched place if the panel is above it
    int top = town.OnLand(kPanel) + kHeight;
    // If OnLand(62) gives 62, top is 120: a place at 100 puts the balloon at 170, and one at 20
    // puts it at 120, because 90 would still be too high.
    if (at.y < top) at.y = std::max(at.y + kHeight + kArrow, top);
    if (IsAlive(area)) DrawLevel(g, area->area().GetData(), at.x, at.y + bob);
}

void DrawChestButtons(Graphics& g, World& world, int counter) {
    constexpr int kOpen = 130, kSize = 38, kLower = 22;  // its picture points at the lid
    for (const Entity& e : world.GetSubSet(ComponentType::Treasure)) {
        if (!AreaSystem::CanOpen(e)) continue;
        Pos at = AppData::ToScreenPos(&e, true);
        if (!AppData::IsInOffscreen(at.x - 25, at.y - 40, 50, 46)) continue;
        // Bobs by one pixel, changing after 10 updates: counter 25 gives -40, counter 35 gives
        // -39.
        at.y += counter / 10 % 2 - 40;
        // The rectangle uses the y that was just moved, and the result shifts the button only
        // vertically.
        at.y += GameView::BesideOthers({at.x - kSize / 2, at.y - kSize + kLower, kSize, kSize});
        ButtonSystem::DrawGameButton(g, at.x, at.y, kOpen, 0, ButtonIds::Treasure, e);
    }
}

}  // namespace game
