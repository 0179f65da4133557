/*
 * Draws the pieces that the arena result screens have in common: the stage, the title band, a line
 * with name and rank, and the fighters. The functions keep no state, and their fixed positions
 * assume that the caller has already centred a 236 by 216 area.
 */
#include "game/screens/online/arena_parts.h"

#include "game/ecs/components/monster_component.h"
#include "game/ecs/entity.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "language/language.h"

namespace game {

using AppData::Rgb;

void DrawFighter(Graphics& g, const Entity& e, int x, int y, const Pose& pose) {
    // Callers pass whole teams, so members that fail this test are skipped here and simply leave a
    // gap.
    if (!IsAlive(&e)) return;
    // A monster takes the direction, frame and scale from the pose, but not its body position. The
    // scale applies to size s alone; the larger sizes keep their fixed values, so a pose with
    // scale 200 leaves them unchanged.
    if (e.hasHuman())
        DrawHuman(g, e, x, y, pose);
    else if (const MonsterComponent* monster = e.findMonster())
        DrawMonsterEx(g, monster->data(), x, y, {.dir = pose.dir, .frame = pose.frame},
                      {.s = pose.scale, .m = 75, .l = 50, .xl = 40});
}

void DrawArenaPicture(Graphics& g, int x, int y) {
    g.DrawImage(Sprites(AppData::RSRES_BUILDING).GetImage(RESBUILDING_IMG_ARENA), x, y);
}

void DrawArenaLine(Graphics& g, int x, int y, std::string_view name, int rank) {
    constexpr int kWidth = 220, kHeight = 22;
    DrawBox(g, x, y, kWidth, kHeight, {Rgb(63, 36, 24), Rgb(106, 59, 40)});
    g.SetColor(AppData::ColorWhite);
    g.DrawString(name, x + 10, y + kHeight / 2, Graphics::ANCHOR_LEFT | Graphics::ANCHOR_MIDDLE);
    g.DrawString(Language::LT("ﾊﾞﾄﾙﾗﾝｸ <0>", rank), x + kWidth - 10, y + kHeight / 2,
                 Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_MIDDLE);
}

void DrawArenaStage(Graphics& g, bool dark) {
    constexpr int kSquare = 2;
    DrawBox(g, -3, 43, 242, 130, {Rgb(183, 120, 54), Rgb(133, 85, 34), Rgb(133, 85, 34)});
    // The mode must be popped again after the picture, or everything drawn later would be darkened
    // too. The frame around the stage is drawn before it and keeps its colours.
    if (dark) g.PushRenderMode(Graphics::OP_REPL, 64, 64);
    g.DrawImage(Sprites(AppData::RSRES_EVENT).GetImage(kSquare), 2, 49);
    if (dark) g.PopRenderMode();
}
void DrawArenaBand(Graphics& g) {
    constexpr int kBand = 152;
    g.DrawImage(Sprites().GetImage(kBand), 14, 45);
}

}  // namespace game
