/*
 * Draws the head with the current town and turns taps on its arrows, or the arrow keys, into a
 * change of town. Both inputs go through Turn(), which changes the selection in the town system
 * and then calls Town(). Update() also compares the current town with `shown_`, so a change made
 * elsewhere leads to the same call.
 */
#include "game/screens/widgets/town_header.h"

#include <utility>

#include "app/canvas.h"
#include "game/common/colors.h"
#include "game/data/param.h"
#include "game/economy/costs.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/entity.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/screens/widgets/buttons.h"
#include "game/town/town_system.h"
#include "game/view/game_view.h"
#include "game/view/number_image.h"
#include "game/view/sprite_drawing.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"

namespace game {
namespace {

enum Button { PREVIOUS, NEXT };
constexpr int kPoints[] = {Param::Grass, Param::Wood, Param::Food, Param::Iron, Param::MagicStone};

TownSystem& Towns() { return Deref(Worlds::Instance().Main.findSystem<TownSystem>()); }

}  // namespace

bool SwitchTown(int keys) {
    if (!(keys & (KEY_LEFT | KEY_RIGHT))) return false;
    // With both keys at once, right wins. The number of towns is not checked here; Turn() does
    // that first.
    keys& KEY_RIGHT ? Towns().SelectNextTown() : Towns().SelectPrevTown();
    return true;
}

void TownHeader::Draw(Graphics& g) {
    using AppData::Rgb;
    constexpr int x = 24, y = 6, w = 192, h = 38;
    DrawBox(g, x, y, w, h, {Rgb(0x4F, 0x30, 0x40), Rgb(0xCF, 0x9D, 0x60), Rgb(0xF3, 0xED, 0xDA)});
    Entity* town = Towns().currentTown();
    g.DrawString(town ? town->town().name : "まだ街はありません", x + 8, y + 6, kTopLeft,
                 AppData::ColorBrown);
    DrawNumImageWithHeader(g, RESCOM_SEB_COIN_MINI, 0, AppData::GetCoin(), RESCOM_SEB_NUM_BLUE,
                           x + w - 8, y + 5, Graphics::ANCHOR_RIGHT);
    for (int i = 0; i < int(std::size(kPoints)); i++) {
        int left = x + 8 + i * 36;
        DrawSprite(g, Sprites(), RESCOM_SEB_POINTS, left, y + 21, {.frame = kPoints[i]});
        DrawNumImage(g, AppData::GetPoint(kPoints[i]), RESCOM_SEB_NUM_S_01, left + 14, y + 25);
    }
    if (!arrows_.shown || Towns().townsCount() < 2) return;
    DrawArrow(g, 14, y + h / 2, false, PREVIOUS, frame_, valueType_);
    DrawArrow(g, 240 - 14, y + h / 2, true, NEXT, frame_, valueType_);
}

bool TownHeader::OnTouch(const TouchEvent& e) {
    const TouchComponent& region = *e.component;
    if (TouchValueTypeOf(region.value) != valueType_) return false;
    // Only the first contact turns the page, but later events of the same region are consumed too.
    if (e.type == TouchEvent::TYPE_DOWN)
        Turn(TouchNumberOf(region.value) == NEXT ? KEY_RIGHT : KEY_LEFT);
    return true;
}

void TownHeader::Update() {
    frame_++;
    const Entity* now = Towns().currentTown();
    // The first update only records the town, because `before` is still null. Losing the last town
    // does count as a change, so Town() can run without a current town.
    if (const Entity* before = std::exchange(shown_, now); before && before != now) Town();
    if (!arrows_.byKeys) return;
    const Canvas& canvas = Canvas::GetInstance();
    if (canvas.CheckKeyRepeat(KEY_RIGHT))
        Turn(KEY_RIGHT);
    else if (canvas.CheckKeyRepeat(KEY_LEFT))
        Turn(KEY_LEFT);
}

void TownHeader::Turn(int keys) {
    if (Towns().townsCount() < 2 || !SwitchTown(keys)) return;
    // Recorded before Town() runs; otherwise the next Update() would report the same change again.
    shown_ = Towns().currentTown();
    Town();
}

}  // namespace game
