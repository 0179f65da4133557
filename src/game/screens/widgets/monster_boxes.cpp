/*
 * Draws monsters, their homes, levels and eggs at places the caller chooses. The functions keep no
 * state: animation comes in as a frame number, and each clip, font or render mode that one pushes
 * is popped again before it returns. What is drawn later covers what was drawn before, so
 * backgrounds come first and figures and numbers last.
 */
#include "game/screens/widgets/monster_boxes.h"

#include "game/common/colors.h"
#include "game/data/data.h"
#include "game/data/egg_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/monster_data.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/entity.h"
#include "game/ecs/senses.h"
#include "game/screens/widgets/chip_model.h"
#include "game/view/figures.h"
#include "game/view/gauge_system.h"
#include "game/view/number_image.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/font.h"
#include "graphics/graphics.h"

namespace game {
void DrawMonsterStarRank(Graphics& g, int x, int y, int rank, int scale) {
    DrawSprite(g, Sprites(), RESCOM_SEB_STAR, x, y, {.frame = 0, .scale = scale});
    // The offset shrinks with the star, 10 pixels at scale 100 and 5 at 50, so that the number
    // keeps its place on it.
    int half = scale * 10 / 100;
    DrawNumImage(g, rank, RESCOM_SEB_NUM_BLUE, x + half + 1, y + half,
                 {.anchor = kMiddle, .scale = scale});
}

void DrawMonsterIn(Graphics& g, const Rect& window, const MonsterData& monster, int x, int y,
                   const MonsterView& view) {
    g.ClipRect(window.x, window.y, window.width, window.height, true);
    g.PushRenderMode(Graphics::OP_REPL, view.light, 0);
    DrawMonsterEx(g, monster, x, y, {.dir = view.dir, .frame = view.frame}, {.xl = 50});
    g.PopRenderMode();
    g.PopClip();
}

void DrawMonsterBox(Graphics& g, int x, int y, const Entity& monster, int frame) {
    using AppData::Rgb;
    constexpr int w = 90, h = 120;
    DrawBox(g, x, y, w, h, {Rgb(174, 239, 255), Rgb(79, 163, 184)});
    // One pixel smaller on each side than the box, so that a large building or monster cannot
    // cover the border.
    g.ClipRect(x + 1, y + 1, w - 2, h - 2, true);
    // A monster without a home, or whose home has no map chip, stands alone in the box.
    const Entity* home = Recall(monster, BKL::ALLY_MONSTER_ASSIGNED_FACILITY_ENTITY_ID);
    const MapChipData* chip = home && home->hasMapChip() ? &home->mapChip().GetData() : nullptr;
    // Before the door of its hut, or on its bed
    bool isHut = chip && chip->type == MapChipData::TYPE_BUILDING;
    // The building is drawn first, so that the monster stands in front of it. At a hut the
    // monster's y is 17 pixels below that of the chip; on any other chip it is 3 pixels above.
    if (chip)
        DrawScaledChipModel(g, *chip, x + 45, y + (isHut ? 97 : 107), 100,
                            isHut ? int(Direction::DOWN) : 0);
    DrawMonsterEx(g, monster.monster().data(), x + 45, y + (isHut ? 114 : 104), {.frame = frame},
                  {.xl = 50});
    g.PopClip();
}

void DrawMonsterLvAndExpGauge(Graphics& g, int x, int y, const Entity& monster, int anchor) {
    constexpr int kRoom = 55, kGap = 4;
    const MonsterComponent& m = monster.monster();
    std::string level = fmt::format("{}/{}", m.level, m.maxLevel);
    // Levels above 99 are too wide: in the middle of a box the gauge moves below them, and at its
    // right end their letters are smaller.
    bool isWide = m.maxLevel > 99, isCentered = anchor & Graphics::ANCHOR_CENTER;
    // Both branches push a font, so the single PopFont below fits either.
    isWide ? g.PushFont(10) : g.PushFont();
    int width = int(g.GetFont().StringWidth(level));
    // Taken from x before the anchor moves it: this is the place below the text, which only a
    // wide, centered level keeps.
    Pos gauge{x - (kRoom - kGap) / 2, y + 12};
    // Text and gauge are centered as one block. A level 30 pixels wide makes it 30 + 55, so x
    // moves left by 42; a wide one counts only its text, since the gauge is below.
    if (isCentered) x -= (width + (isWide ? 0 : kRoom)) / 2;
    if (anchor & Graphics::ANCHOR_RIGHT) x -= width + kRoom;
    g.DrawString(level, x, y);
    g.PopFont();
    // In the other cases the gauge follows the text on the same line, so this needs the x that the
    // anchor has already moved.
    if (!isWide || !isCentered) gauge = {x + width + kGap, y + 1};
    GaugeSystem::DrawGauge(g, gauge.x, gauge.y, RESGAUGE_IMG_EXP, m.expRate());
    DrawNumImage(g, m.exp, RESCOM_SEB_NUM_S_01, gauge.x + 25, gauge.y + 4, {.anchor = kMiddle});
}

void DrawEggMaterial(Graphics& g, int x, int y, const EggData& egg, const EggView& view) {
    constexpr int kNest = 250;
    if (view.grass) DrawScaledChipModel(g, Data::mapChipData.Get(kNest), x, y);
    // The offsets move only the egg; the grass stays at x, y.
    DrawSprite(g, Sprites(AppData::RSRES_MATERIAL), RESMATERIAL_SEB_MATERIAL_00, x + view.offsetX,
               y + view.offsetY, {.frame = view.frame, .picture = egg.img, .scale = view.scale});
}

}  // namespace game
