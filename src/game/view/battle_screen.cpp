/*
 * Draws the battle display around a strip in the middle of the view: prizes above it, item
 * commands at its lower edge, and on the strip what the state of the battle asks for.
 * DrawBattleScreen chooses by state between team bars, the ending, the bonus chance and the
 * opening flash. The animations are computed from the frame number alone and keep nothing between
 * calls, so frame has to start at 0 with each animated state.
 */
#include "game/view/battle_screen.h"

#include <algorithm>

#include "base/numbers.h"
#include "base/random.h"
#include "game/combat/battle_system.h"
#include "game/combat/define.h"
#include "game/combat/fighter_system.h"
#include "game/common/colors.h"
#include "game/data/data.h"
#include "game/data/item_data.h"
#include "game/data/param.h"
#include "game/data/treasure_data.h"
#include "game/economy/holdings.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/world.h"
#include "game/program/battle_form.h"
#include "game/view/figures.h"
#include "game/view/game_view.h"
#include "game/view/icons.h"
#include "game/view/number_image.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/touch_kind.h"
#include "game/view/windows.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "language/language.h"

namespace game {
namespace {

constexpr int kStrip = BattleForm::HEIGHT, kAxis = kStrip / 2;
// Indices into the sprite set that Battle() returns, so their values must match its order.
enum BattleSprite { TREASURE_BAR = 1, INFO_BAR, COMMAND_BUTTON, COMMAND_BAR, MAGICIAN = 6 };

int Width() { return GameView::GetInstance().GetGameWidth(); }
int Margin() { return (Width() - 240) / 2; }  // beside the 240 pixels in the middle
int Top() { return (GameView::GetInstance().GetGameHeight() - kStrip) / 2; }
ResourceManager& Battle() { return Sprites(AppData::RSRES_BATTLE); }

// The first number leaves out members who are dead, have less than 1 HP or are out. The second
// counts the whole list, so it does not shrink during the battle when someone falls.
std::string Standing(const Team& team) {
    const Entities& members = team.Member.Entities;
    auto standing = std::ranges::count_if(members, [](Entity* e) {
        return IsAlive(e) && Param::GetValue(e, Param::HP) >= 1 && !FighterSystem::IsOut(*e);
    });
    return Language::LT("<0> / <1>", int(standing), int(members.size()));
}

// Unlike Standing, this also counts living entities without HP. The average is rounded down:
// levels 3, 4 and 4 give 3. A team without living members gives 0.
int AverageLevel(const Team& team) {
    int sum = 0, count = 0;
    for (Entity* e : team.Member.Entities)
        if (IsAlive(e))
            sum += e->hasMonster() ? e->monster().level : Param::AverageHumanParamLevels(e),
                count++;
    return count ? sum / count : 0;
}

// The leader whose team a bar counts.
void DrawLeader(Graphics& g, const Team& team, int x, int top) {
    constexpr int kWidth = 24, kHeight = 20, kHeadBelowFeet = 30;
    const Entity* leader = team.Member.Leader;
    if (!IsAlive(leader)) return;
    // The clip shows rows 2 to 21 below top. Human feet are placed at 30, outside of it, so that
    // the head and upper body fill the picture.
    g.ClipRect(x, top + 2, kWidth, kHeight, true);
    int middle = x + kWidth / 2;
    if (leader->hasHuman()) {
        DrawHuman(g, *leader, middle, top + kHeadBelowFeet);
    } else if (leader->hasMonster()) {
        constexpr MonsterScales kScales{.m = 65, .l = 50, .xl = 25};
        const MonsterData& monster = leader->monster().data();
        // A monster 40 pixels high gets its feet at 43, which puts its head at 3, just inside the
        // clip. One of 12 pixels gets 24 instead of 15, so it stands at the lower edge.
        int feet = std::max(kHeight + 4, 3 + GetMonsterHeight(monster, kScales));  // or its head
        DrawMonsterEx(g, monster, middle, top + feet, {}, kScales);
    }
    g.PopClip();
}

// The rivals are at the top left with level and count, the player's team at the bottom right with
// its count only. The second half relies on the font and color set in the first.
void DrawTeamBars(Graphics& g, const Team& own, const Team& rivals) {
    constexpr int kBottomRight = Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_BOTTOM;
    int top = Top(), right = Width(), bottom = top + kStrip;
    DrawSprite(g, Battle(), INFO_BAR, 0, top, {.frame = 0});
    DrawLeader(g, rivals, 2, top);
    g.PushFont(8);
    g.SetColor(AppData::ColorWhite);
    g.DrawString(Language::LT("平均Lv"), 27, top + 5);
    g.DrawString(std::to_string(AverageLevel(rivals)), 97, top + 5, Graphics::ANCHOR_RIGHT);
    g.DrawString(Language::LT("ﾒﾝﾊﾞｰ"), 27, top + 14);
    g.DrawString(Standing(rivals), 97, top + 14, Graphics::ANCHOR_RIGHT);

    DrawSprite(g, Battle(), INFO_BAR, right, bottom, {.frame = 1, .anchor = kBottomRight});
    DrawLeader(g, own, right - 100, bottom - 24);
    g.DrawString(Language::LT("ﾒﾝﾊﾞｰ"), right - 70, bottom - 17);
    g.DrawString(Standing(own), right - 3, bottom - 17, Graphics::ANCHOR_RIGHT);
    g.PopFont();
}

void DrawCommands(Graphics& g, std::span<const int> items, bool canRetreat, int x, int y) {
    constexpr int kFirst = 22, kStep = 38, kRetreatX = 198;
    DrawBand(g, Battle(), COMMAND_BAR, x, y);
    // The band is drawn before the margin is added, so it starts at the edge of the view, while
    // the buttons stay within the middle 240 pixels.
    x += Margin();
    auto button = [&](int left, int top, int value, bool dark) {
        DrawTouchButton(g, Battle(), COMMAND_BUTTON, left, top,
                        {.kind = ID_BUTTON, .value = value, .sprite = {.frame = 0}, .dark = dark});
    };
    for (int i = 0; i < int(items.size()); i++) {
        int left = x + kFirst + kStep * i, top = y + 2;
        const ItemData& item = Data::itemData.Get(items[i]);
        int64_t stock = AppData::GetItemStock(nullptr, item);
        // The value joins the button flag with the slot, not with the item's id. The receiver has
        // to use the same order of items.
        button(left, top, VALUE_UI_BUTTON | i, stock < 1);
        // An item that has run out keeps its slot, dark and with its icon at half strength, so the
        // other buttons do not move.
        if (stock < 1) g.PushRenderMode(Graphics::OP_ADD, 128, 127);
        DrawItemIcon(g, left + 21, top + 18, item, kMiddle);
        if (stock < 1) g.PopRenderMode();
        DrawNumImage(g, Language::LT("x<0>", stock), RESCOM_SEB_NUM_M_02, left + 36, top + 37,
                     {.anchor = Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_BOTTOM});
        if (stock > 0) DrawSprite(g, Sprites(), RESCOM_SEB_PUSH, left + 15, top - 3);
    }
    if (!canRetreat) return;
    button(x + kRetreatX, y + 3, BattleSystem::RETREAT, false);
    g.PushFont(8);
    g.SetColor(AppData::ColorBrown);
    g.DrawString(Language::LT("撤退"), x + kRetreatX + 18, y + 20, kMiddle);
    g.PopFont();
}

// Shows at most 10 prizes. The last one starts at 16 + 9 * 23 = 223, still within the middle 240
// pixels. Of 13 prizes, the other 3 appear as "+3".
void DrawPrizes(Graphics& g, std::span<const BattlePrize> prizes, int y) {
    constexpr size_t kShown = 10;
    constexpr int kFirst = 16, kStep = 23;
    DrawBand(g, Battle(), TREASURE_BAR, 0, y);
    int x = Margin() + kFirst;
    for (size_t i = 0; i < std::min(prizes.size(), kShown); i++, x += kStep) {
        const BattlePrize& prize = prizes[i];
        // Only treasures have a picture of their own. Other prizes are drawn as the icon of a
        // parameter with the amount below.
        if (prize.type == PrizeType::Treasure) {
            DrawSprite(g, Sprites(AppData::RSRES_MATERIAL), RESMATERIAL_SEB_MATERIAL_00, x - 1,
                       y + 28, {.picture = Data::treasureData.Get(prize.dataId).img});
        } else {
            DrawParameterIcon(g, x - 7, y + 14, prize.paramId);
            DrawNumImage(g, prize.value, RESCOM_SEB_NUM_S_01, x, y + 27,
                         {.anchor = Graphics::ANCHOR_CENTER});
        }
    }
    if (prizes.size() <= kShown) return;
    g.PushFont(7);
    g.SetColor(AppData::ColorWhite);
    g.DrawString(Language::LT("+<0>", int(prizes.size() - kShown)), Margin() + 4, y + 6);
    g.PopFont();
}

// After a defeat the screen darkens and the sign falls in. After a victory the sign rises.
void DrawEnding(Graphics& g, bool won, int frame) {
    // The shade takes 30 frames, the sign starts to move after 40, and the hint to tap appears at
    // 80.
    constexpr int kWait = 40, kShown = 80;
    int shade = Graph::Easing(0, 255, 30, frame, 80), top = Top();
    int y = won ? Graph::Easing(268, kAxis, 40, frame - kWait, 80)
                : Graph::Easing(-72, kAxis, 30, frame - kWait, 80);
    // The clip hides the sign while it is still above or below the strip.
    g.PushClip(0, top, Width(), kStrip);
    // After a victory, white is added to the full picture. After a defeat, the picture loses what
    // black gains: a shade of 100 leaves it 155 of 255.
    g.PushRenderMode(Graphics::OP_ADD, shade, won ? 255 : 255 - shade);
    g.SetColor(won ? AppData::ColorWhite : AppData::ColorBlack);
    g.FillRect(0, top, Width(), kStrip);
    g.PopRenderMode();
    DrawSprite(g, Sprites(AppData::RSRES_COM2), won ? RESCOM2_SEB_WIN : RESCOM2_SEB_LOSE,
               float(Width()) / 2, top + y, {.anchor = kMiddle});
    g.PopClip();
    if (frame >= kShown)
        DrawSprite(g, Sprites(), RESCOM_SEB_PUSH, Width() - 22, top + kStrip - 20 + frame / 8 % 2);
    // The touch is registered from the first frame on, so a tap can arrive before the hint is
    // shown.
    GameView::AddTouch(ID_DLGCMD);
}

// Speed lines, a running magician, and the bonus that the player has won.
void DrawBonusChance(Graphics& g, int bonus, int frame) {
    constexpr int kLines = 70, kTrail = 10;
    int width = Width(), top = Top();
    // The path in three parts: in from the right to 40 within 5 frames, a slow drift towards 0
    // until frame 50, then out to the left within 10. The name of the bonus and the trail use it,
    // too.
    auto slide = [&](int f) {
        return f < 6    ? Graph::Easing(width, 40, 5, f, 80)
               : f < 51 ? Graph::Easing(40, 0, 50, f - 5, 0)
                        : Graph::Easing(0, -width, 10, f - 50, -100);
    };
    // The height of the band in percent: it opens as the magician enters and closes as he leaves.
    int band = frame < 6    ? Graph::Easing(0, 100, 5, frame, -100)
               : frame < 51 ? 100
                            : Graph::Easing(100, 0, 10, frame - 50, 80);
    // The lines are 40 pixels longer than the view. During the drift, left runs from 0 towards
    // -40, so their right end does not come into view. Afterwards they stay at 0 while the band
    // closes.
    float left = frame <= 50 ? float(slide(frame) - 40) : 0;
    for (int i = 0; i < kLines; i++) {
        int strength = int(FastMath::Sin(float(i) * 180 / kLines) * 96);
        if (strength == 0) continue;
        // With the band fully open, the lines lie from 35 pixels above the axis to 34 below it.
        auto y = float(band * (i - kLines / 2) / 100 + top + kAxis);
        g.PushRenderMode(Graphics::OP_ADD, strength, 255);
        g.DrawLine(left, y, left + float(width + 40), y, Random::Rand(1, 3),
                   Graphics::GetColorOfRGB(255, 64, 0));
        g.PopRenderMode();
    }
    // Draws him at his last 10 positions, the oldest first. With i = 1 he is where he was 9 frames
    // ago and faint, with i = 10 at the present place, at full strength and on top.
    for (int i = 1; i <= kTrail; i++) {
        int strength = Graph::Easing(10, 255, kTrail - 1, i - 1, -80);
        g.PushRenderMode(Graphics::OP_ADD, strength, 255 - strength);
        DrawSprite(g, Battle(), MAGICIAN, slide(i + frame - kTrail), top + kAxis,
                   {.anchor = kMiddle});
        g.PopRenderMode();
    }
    g.PushFont(20);
    g.SetColor(AppData::ColorWhite);
    // The bonus is used as an index without a check, so it must have an entry in the table of
    // names.
    g.DrawStringBold(Language::LT(Define::BOSS_BATTLE_BONUS_CHANCE_NAMES[bonus]), slide(frame) + 27,
                     top + kAxis, AppData::ColorGray, Graphics::ANCHOR_MIDDLE);
    g.PopFont();
}

}  // namespace

void DrawBattleScreen(Graphics& g, const BattleSystem& battle, int frame, const Team& own,
                      const Team& rivals, std::span<const int> items) {
    constexpr int kSlideFrames = 20, kPrizeBar = 35;
    BattleSystem::State state = battle.state();
    if (state == BattleSystem::STATE_BATTLING) DrawTeamBars(g, own, rivals);
    bool starts = state == BattleSystem::STATE_STARTING;
    // Only the commands slide in from the left at the start. The prizes are in place from the
    // first frame.
    int slide = starts ? Graph::Easing(-Width(), 0, kSlideFrames, frame, -100) : 0;
    DrawCommands(g, items, battle.CanRetreat(), slide, Top() + kStrip - 2);
    DrawPrizes(g, battle.prizes(), Top() - kPrizeBar);
    // The ending and the bonus chance come after the bars, so they cover them where they overlap.
    if (state == BattleSystem::STATE_ENDING)
        return DrawEnding(g, battle.result() == BattleSystem::Result::Victory, frame);
    if (state == BattleSystem::STATE_BONUS_CHANCE)
        return DrawBonusChance(g, battle.bonusChance(), frame);
    if (!starts) return;
    // The flash fades within 10 frames. At 0 the condition fails and no filter is drawn.
    if (int white = Graph::Easing(255, 0, 10, frame, 0))
        DrawScreenFilter(g, AppData::ColorWhite, white);
}

}  // namespace game
