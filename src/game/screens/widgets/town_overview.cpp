/*
 * Paints the whole window of a town hall anew at each call and keeps nothing in between. The
 * residents are sorted so that a king comes first, since both the group picture and the name plate
 * take the first person. Picture, plate and button come before the table, whose values are turned
 * into text in one array and then drawn row by row. Without a living town only the background
 * appears.
 */
#include "game/screens/widgets/town_overview.h"

#include <algorithm>

#include "game/common/clock.h"
#include "game/common/colors.h"
#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/rank_data.h"
#include "game/economy/stamina_system.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/world.h"
#include "game/town/town_system.h"
#include "game/view/figures.h"
#include "game/view/game_view.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

using AppData::Rgb;

// The first person stands in front. The others stand on both sides, and in more rows behind.
void DrawPeople(Graphics& g, const Entities& people, int frame) {
    constexpr int kRow = 12, kMost = 25;
    g.ClipRect(3, 29, 230, 66, true);
    // Counts down so that the rows behind are painted first and the front covers them. Even `i`
    // stand on the right, odd ones on the left, six on each side of a row. So i = 0 is at x 147, i
    // = 1 at 89, i = 2 at 162, and i = 12 begins the second row at 141, 6 higher. At most 26
    // people appear, with the first. The cast to int matters: with nobody, the size minus one must
    // be negative.
    for (int i = std::min(int(people.size()) - 1, kMost) - 1; i >= 0; i--) {
        int side = i % 2 ? -1 : 1, row = i / kRow, column = i / 2 % (kRow / 2);
        DrawHuman(g, *people[i + 1], 118 + 29 * side - 6 * row + 15 * side * column, 93 - 6 * row,
                  {.frame = frame});
    }
    if (!people.empty()) DrawHuman(g, *people[0], 118, 92, {.frame = frame});
    g.PopClip();
}

void DrawRuler(Graphics& g, const Entity& ruler) {
    DrawBox(g, 5, 31, 164, 20, {Rgb(230, 212, 147, 192), Rgb(255, 255, 255, 192)});
    DrawSprite(g, Sprites(), RESCOM_SEB_TOWN_FLAG, 23, 34);
    g.DrawString("王", 43, 41, Graphics::ANCHOR_MIDDLE, AppData::ColorBlack);
    const std::string& name = ruler.human().name;
    int left = 47 + g.StringWidth(Language::LT("王")), room = 166 - left;
    // The name is centred at 112 unless it would then run into the word on its left. If that word
    // is 30 wide, `left` is 77 and `room` 89: a name of 40 stays at 112, while one of 89 moves to
    // 77 + 44 = 121. Limiting the width to `room` keeps the middle from moving further for longer
    // names.
    int middle = std::max(112, left + std::min(g.StringWidth(name), room) / 2);
    g.SetColor(AppData::ColorBlack);
    g.DrawText(name, float(middle) - float(room) / 2, 41, float(room), kMiddle);
}

void DrawRename(Graphics& g, int button) {
    constexpr int x = 171, y = 31, w = 61, h = 17;
    bool pressed = GameView::GetInstance().CheckTouch(ID_BUTTON, VALUE_BUTTON | button);
    // A pressed button shrinks by one pixel on each side. The touch area below keeps its full
    // size.
    DrawBox(g, x + pressed, y + pressed, w - 2 * pressed, h - 2 * pressed,
            {Rgb(255, 230, 217), pressed ? Rgb(255, 127, 64) : Rgb(239, 97, 34)});
    g.PushFont(10);
    g.DrawString("名前変更", x + w / 2, y + h / 2 + 1, kMiddle, AppData::ColorWhite);
    g.PopFont();
    GameView::AddButton(g, button, x, y, w, h);
}

std::string Stores(const Entity& town) {
    std::string text;
    for (int id : {Param::Grass, Param::Wood, Param::Food, Param::Iron, Param::MagicStone})
        if (town.parameter().ContainsId(id)) text += fmt::format("<pic={}>", Param::PicKeys[id]);
    // One number follows all the pictures: the maximum for grass, or 0 if the town has no such
    // parameter.
    const Parameter* grass = town.parameter().Get(Param::Grass);
    return text + fmt::format(" {}", grass ? grass->storedMaxValue() : 0);
}

std::string TimeOfHarvest(Entity& hall) {
    int64_t seconds = StaminaSystem::SecondsUntilFull(hall);
    return seconds > 0 ? AppData::FormatDateTime(seconds, 2, true, false, true) : "--";
}

std::string Of(int value, int maximum) { return fmt::format("{}/{}", value, maximum); }

}  // namespace

void DrawTownOverview(Graphics& g, Entity& hall, int rename, int frame) {
    DrawBox(g, 2, 28, 232, 185, {Rgb(209, 152, 92), Rgb(252, 244, 200)});
    DrawSprite(g, Sprites(), RESCOM_SEB_BG_02, 2, 28);
    const Entity* town = hall.facility().belongTown;
    if (!IsAlive(town)) return;
    Entities people = TownSystem::GetResidents(hall.world(), town);
    // Stable, so the other residents keep their order. Without a king an ordinary resident is in
    // front, which is why the plate needs its own check below.
    std::ranges::stable_partition(
        people, [](const Entity* resident) { return resident->human().job().isKing(); });
    // The people come first because the plate and the button lie over the same area.
    DrawPeople(g, people, frame);
    if (!people.empty() && people[0]->human().job().isKing()) DrawRuler(g, *people[0]);
    DrawRename(g, rename);

    const RankData& rank = Data::rankData.Get(town->parameter().GetValue(Param::Rank));
    const Parameter* energy = hall.parameter().Get(Param::StaminaStock);
    const std::pair<const char*, std::string> rows[] = {
        {"耐久度", Of(Param::GetValue(&hall, Param::HP), Param::GetMaxValue(&hall, Param::HP))},
        {"仲間の数", Of(int(people.size()), rank.maxResidents)},
        {"範囲(ﾏｽ数)", fmt::to_string(TownSystem::GetTownAreaExpansionRadius(hall))},
        {"敗北回数", fmt::to_string(town->town().lossCount)},
        {"ﾀｳﾝﾎｰﾙ収納資源", Stores(*town)},
        {"ｴﾅｼﾞｰ収穫", energy ? Of(energy->storedValue(), energy->storedMaxValue()) : "--"},
        {"ｴﾅｼﾞｰ収穫時間", TimeOfHarvest(hall)},
    };
    // Seven rows of 16 end at 212, just inside the box, which ends at 213. Another row would not
    // fit.
    int y = 100;
    for (const auto& [label, value] : rows) {
        g.FillRect(3, y + 16, 230, 1, Rgb(230, 213, 139));
        g.DrawString(label, 12, y + 9, Graphics::ANCHOR_MIDDLE, AppData::ColorBlue);
        DrawBox(g, 123, y + 1, 110, 14, {Rgb(255, 247, 232)});
        g.SetColor(AppData::ColorBlack);
        g.DrawString2(value, 227, y + 9, Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_MIDDLE);
        y += 16;
    }
}

}  // namespace game
