/*
 * Draws the panel of the current town and claims the touches on it. Draw places it at the right
 * edge of the view, while DrawPanel only draws and can be called for any position. The values are
 * read from the town's parameters on each call, and nothing is kept between calls. The numbers go
 * through DrawStatus, which sets them against fixed right edges so that they do not shift as
 * digits are added.
 */
#include "game/view/status_render_system.h"

#include <algorithm>
#include <climits>

#include "base/clock.h"
#include "base/config.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/colors.h"
#include "game/data/data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/economy/costs.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/world.h"
#include "game/screens/widgets/walking_text.h"
#include "game/town/town_system.h"
#include "game/view/game_pad.h"
#include "game/view/game_view.h"
#include "game/view/meters.h"
#include "game/view/number_image.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"

namespace game {
using namespace AppData;
namespace {

constexpr int kPanel = 70;                                     // in the set game_2
constexpr int kFull = 65, kRankGauge = 84, kSeasonDial = 131;  // in the set game
constexpr int kSmall = 0, kLarge = 2;                          // digits of the set num
constexpr int kFrame = 50;                                     // ms
constexpr int kRight = Graphics::ANCHOR_RIGHT, kBottom = Graphics::ANCHOR_BOTTOM;

// Here x is the right edge of the number, which grows to the left.
int DrawDigits(Graphics& g, std::string_view text, int digits, int x, int y, int padding) {
    return DrawNumImage(g, Sprites(RSRES_NUM), text, digits, x, y,
                        {.anchor = kRight, .scale = 25, .padding = padding});
}

void DrawMax(Graphics& g, int x, int y, int anchor = kTopLeft) {
    DrawSprite(g, Sprites(), RESCOM_SEB_MAX_X4, x, y, {.frame = 0, .scale = 25, .anchor = anchor});
}

// A day, and with it a month, begins in the early morning.
int SeasonOfDay() { return (GetMonth() + (GetHour() < HOUR_EARLY_MORNING ? 3 : 0)) % SEASON_END; }

}  // namespace

void StatusRenderSystem::Draw(Graphics& g) {
    if (!world_.system<TownSystem>().currentTown()) return;  // nothing is there to touch
    int left = GameView::GetInstance().GetGameWidth() - STATUS_BAR_WIDTH;
    DrawPanel(g, left, 0);
    // The area covers the whole panel with the highest priority, so that a tap on it does not go
    // to something in the world beneath.
    GameView::AddTouch(g, ID_OVER, left, 0, STATUS_BAR_WIDTH, STATUS_BAR_HEIGHT, 0,
                       TouchOption::Create(TouchOption::FLAG_MAX_PRIORITY));
}

void StatusRenderSystem::DrawPanel(Graphics& g, int x, int y) {
    Entity* town = world().system<TownSystem>().currentTown();
    if (!IsAlive(town)) return;
    DrawSprite(g, Sprites(RSRES_GAME2), kPanel, x, y,
               {.frame = (town->town().id + 1) % 2, .scale = 50});
    if (const Parameter* rank = Param::Get(town, Param::Rank)) {
        ResourceManager& game = Sprites(RSRES_GAME);
        bool full = rank->expRate() >= 100;
        // The gauge is drawn in full and cut by the clip, which is 44 pixels wide at 100 percent
        // and 22 at 50. The rate is limited to 100, or the bar would run past its end. The clip
        // has to be removed before the digits, which lie outside it.
        g.PushClip(x + 18, y + 2, 44.0f * float(std::min(rank->expRate(), 100)) / 100, 8);
        DrawSprite(g, game, full ? kFull : kRankGauge, x + 18, y + 2, {.frame = 0, .scale = 50});
        g.PopClip();
        DrawDigits(g, std::to_string(rank->value()), kLarge, x + 62, y + 2, -2);
        if (TownSystem::IsMaxTownRank(town)) DrawMax(g, x + 51, y + 7, kRight | kBottom);
    }
    g.PushFont(8);
    DrawWalkingText(g, town->town().name,
                    {.x = x + 4,
                     .y = y + 17,
                     .width = 57,
                     .frame = int(Clock::ElapsedMs() / kFrame % INT_MAX),
                     .color = DEF_COLOR_BLACK,
                     .fromLeft = true});
    g.PopFont();
    // A maximum of 0 selects the single number. The shift of -13 puts its right edge at x + 112.
    DrawStatus(g, GetCoin(), 0, x + 80, y + 2, -13);

    int place = 0;
    for (const Parameter& parameter : *town->parameter().paramSet) {
        if (parameter.id() == Param::Coin || parameter.id() == Param::Rank) continue;
        // Counts before use, so that the stores start at place 1; place 0, on the left of the
        // first row, belongs to the name. Place 1 is at x + 80, y + 13 and place 2 at x + 18, y +
        // 25. Coin and rank are skipped before the count and leave no gap.
        place++;
        int left = x + 18 + place % 2 * 62, top = y + 13 + place / 2 * 12;
        int value = town->parameter().GetValue(parameter.id());
        int max = town->parameter().GetMaxValue(parameter.id());
        DrawStatus(g, value, max, left, top);
        // A store without a maximum has no gauge, and this also keeps the division below from a
        // zero.
        if (max == 0) continue;
        // Multiplied in 64 bits, since a value above 21,474,836 times 100 would not fit into 32.
        int percent = int(int64_t(value) * 100 / max);
        DrawGauge(g, left + 1, top + 9, 44, 2, percent, Rgb(28, 255, 138), Rgb(39, 46, 66), false);
        if (percent >= 100) DrawMax(g, left + 32, top + 7);
    }
    if (IsTopFormGame())
        Sprites(RSRES_GAME).DrawSeb(g, x, y + STATUS_BAR_HEIGHT, kSeasonDial, SeasonOfDay());
    if (Config::DEBUG && !GamePad::GetInstance().hide_)
        DrawNumImage(g, fmt::format("{}:{:02}", GetHour(), GetMinute()), RESCOM_SEB_NUM_S_02, x + 2,
                     0, {.anchor = kRight});
}

void StatusRenderSystem::DrawStatus(Graphics& g, int value, int max, int x, int y, int offsetX) {
    // With a maximum the value ends at 23, the slash at 29 and the smaller maximum at 45 pixels
    // from x. Alone, the value ends at 45 and has the whole width.
    x += offsetX;
    if (max == 0) return void(DrawDigits(g, std::to_string(value), kLarge, x + 45, y, -2));
    DrawDigits(g, std::to_string(value), kLarge, x + 23, y, -2);
    DrawDigits(g, "/", kSmall, x + 29, y + 2, -2);
    DrawDigits(g, std::to_string(max), kSmall, x + 45, y + 2, -1);
}

}  // namespace game
