/*
 * Paints one row of the resident list, from the background up to the veil. DrawResidentListBox
 * draws the parts that every page has and hands the middle to the helper for row.page. The helpers
 * measure from the upper left corner of the row and read names, values and skills from the entity
 * at each call. Nothing is stored between two calls, so movement comes from row.frame alone. A
 * helper that pushes a font or a clip also pops it, since the following parts rely on the caller's
 * state.
 */
#include "game/screens/widgets/resident_row.h"

#include <algorithm>
#include <span>

#include "game/combat/monster_system.h"
#include "game/common/colors.h"
#include "game/data/data.h"
#include "game/data/house_data.h"
#include "game/data/job_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/skill_data.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/skill_component.h"
#include "game/screens/widgets/resident_boxes.h"
#include "game/screens/widgets/status.h"
#include "game/view/figures.h"
#include "game/view/library_drawing.h"
#include "game/view/number_image.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

using AppData::ColorLightBrown;
using AppData::ColorWhite;
using AppData::Rgb;
constexpr int kRight = Graphics::ANCHOR_RIGHT;
constexpr int32_t kGreen = Rgb(149, 238, 97);

// Lets a call leave out the anchor and the color. The text is a view: a temporary string in the
// same call lives long enough, but a Text kept in a variable needs a string that outlives it.
struct Text {
    std::string_view text;
    int x, y, anchor = kTopLeft;
    int32_t color = ColorWhite;
};
void Draw(Graphics& g, const Text& t) { g.DrawString(t.text, t.x, t.y, t.anchor, t.color); }

// DrawText takes no color as an argument, unlike DrawString above, so the color has to be set
// first.
void DrawFitting(Graphics& g, const Text& t, int width) {
    g.SetColor(t.color);
    g.DrawText(t.text, t.x, t.y, width, t.anchor);
}

void DrawValue(Graphics& g, int64_t value, int seb, int x, int y) {
    DrawNumImage(g, value, seb, x, y, {.anchor = kRight});
}

// A rate of 99 still gives the ordinary small digits, 100 the MAX ones. DrawCondition uses the
// result for the level, the slash and the maximum, so that the three match.
int LevelDigits(const Parameter& parameter) {
    return parameter.levelRate() < 100 ? RESCOM_SEB_NUM_S_02 : RESCOM_SEB_NUM_S_MAX;
}

// ---- Pages. x, y is the upper left corner of the row.

void DrawAverageLevel(Graphics& g, int x, int y, Entity& e) {
    std::string level = fmt::to_string(Param::AverageHumanParamLevels(&e));
    // The label keeps its place for short numbers and moves left for wide ones. A number 12 pixels
    // wide gives max(14, 18) = 18, so the label ends at x + 200; one of 20 pixels gives 22, and it
    // ends at x + 196.
    int room = std::max(int(g.StringWidth(level)) + 2, 18);
    Draw(g, {"Lv平均", x + 218 - room, y + 4, kRight, ColorLightBrown});
    Draw(g, {level, x + 218, y + 4, kRight});
}

// INHERITED and LIVES_AT_WORK also write into the second line, at y + 20. That works because
// DrawNameAndJob leaves out HP and attack for these two.
void DrawFigureOfMode(Graphics& g, int x, int y, Entity& e, const ResidentRow& row) {
    switch (row.figure) {
        case ResidentRow::AVERAGE_LEVEL:
            DrawAverageLevel(g, x, y, e);
            break;
        case ResidentRow::JOURNEYS:
            Draw(g, {"派遣", x + 138, y + 4, kTopLeft, ColorLightBrown});
            Draw(g, {Language::LT("<0>回", e.human().explorerCount), x + 218, y + 4, kRight});
            break;
        case ResidentRow::ENERGY:
            if (row.energy < 1) break;
            // On dark ground, a blue 2 looks like an 8.
            DrawBox(g, x + 180, y + 2, 41, 13, {AppData::Rgb(0xFD, 0xF7, 0xCB)});
            DrawStamina(g, fmt::to_string(row.energy), x + 218, y + 4, kRight);
            break;
        case ResidentRow::CANNOT_GO:
            Draw(g, {"出撃不可", x + 219, y + 4, kRight});
            break;
        case ResidentRow::INHERITED:
            Draw(g, {"受け継ぎ回数", x + 219, y + 4, kRight});
            Draw(g, {Language::LT("<0>回", Param::GetValue(&e, Param::InhertNum)), x + 219, y + 20,
                     kRight});
            break;
        case ResidentRow::LIVES_AT_WORK:
            Draw(g, {"すでに家があります", x + 219, y + 20, kRight});
    }
}

void DrawNameAndJob(Graphics& g, int x, int y, Entity& e, const ResidentRow& row) {
    bool showsJourney = row.explores || row.away;  // with a picture behind the name
    // The name must end before whatever stands on its right. 28 + 94 ends at x + 122, before the
    // journey picture that DrawResidentListBox puts at x + 126; 28 + 108 ends at x + 136, before
    // the label of JOURNEYS at x + 138.
    int room = showsJourney                           ? 94
               : row.figure == ResidentRow::JOURNEYS  ? 108
               : row.figure == ResidentRow::INHERITED ? 118
                                                      : 134;
    DrawFitting(g, {e.human().name, x + 28, y + 4}, room);
    DrawFigureOfMode(g, x, y, e, row);
    g.PushFont(8);
    // This depends on the order of the enum: the four figures before INHERITED leave the second
    // line free for fighting values. A new Figure has to be inserted on the proper side.
    bool fights = row.figure < ResidentRow::INHERITED;
    DrawFitting(g, {e.human().job().name, x + 28, y + 23}, fights ? 82 : 190);
    if (fights) {
        std::string hp =
            fmt::format("{}/{}", Param::GetValue(&e, Param::HP), Param::GetMaxValue(&e, Param::HP));
        Draw(g, {hp, x + 168, y + 23, kRight});
        // The label follows the width of the number, which must be measured while font 8 is still
        // pushed. If the number is 40 pixels wide, the label ends at x + 127.
        Draw(g, {"HP", x + 167 - int(g.StringWidth(hp)), y + 23, kRight, ColorLightBrown});
        Draw(g, {"攻", x + 172, y + 23, kTopLeft, ColorLightBrown});
        Draw(g, {fmt::to_string(Param::GetValue(&e, Param::Attack)), x + 218, y + 23, kRight});
    }
    g.PopFont();
}

void DrawLifeAndEquipment(Graphics& g, int x, int y, Entity& e) {
    // The value −1 stands for a life without end and is drawn as ∞ instead of a number.
    int life = Param::GetValue(&e, Param::Life, -1);
    Draw(g, {"寿命", x + 28, y + 18, Graphics::ANCHOR_MIDDLE, ColorLightBrown});
    Draw(g, {life == -1 ? "∞" : fmt::to_string(life), x + 54, y + 18, Graphics::ANCHOR_MIDDLE});
    Draw(g, {"装備", x + 89, y + 18, Graphics::ANCHOR_MIDDLE, ColorLightBrown});
    DrawEquipSlotMini(g, x + 115, y + 8, e);
}

void DrawCondition(Graphics& g, int x, int y, Entity& e) {
    constexpr int kLow = 30;
    for (int id : {Param::HP, Param::MP, Param::Energy}) {
        const Parameter* parameter = Param::Get(&e, id);
        // The line comes from the distance of the id to HP, so MP and Energy are expected right
        // behind HP in the numbering. The tops are then y + 2, y + 13 and y + 24.
        int top = y + 2 + 11 * (id - Param::HP);
        // A parameter that the person lacks leaves its line empty; the others do not move up.
        if (!parameter) continue;
        int small = LevelDigits(*parameter);
        Draw(g, {Param::Names[id], x + 72, top});
        DrawSprite(g, Sprites(), RESCOM_SEB_NUM_S_01_LV, x + 96, top + 2);
        DrawValue(g, parameter->level(), small, x + 120, top + 2);
        DrawNumImage(g, "/", small, x + 121, top + 2);
        DrawValue(g, parameter->maxLevel(), small, x + 146, top + 2);
        // Only the current value changes its color: a rate of 30 is red, 31 is blue. The slash and
        // the maximum stay blue.
        DrawValue(g, Param::GetValue(&e, id),
                  Param::GetRate(&e, id) <= kLow ? RESCOM_SEB_NUM_RED : RESCOM_SEB_NUM_BLUE,
                  x + 179, top);
        DrawNumImage(g, "/", RESCOM_SEB_NUM_BLUE, x + 181, top);
        DrawValue(g, Param::GetMaxValue(&e, id), RESCOM_SEB_NUM_BLUE, x + 219, top);
    }
}

// Fills the columns from top to bottom.
void DrawAbilities(Graphics& g, int x, int y, Entity& e, std::span<const int> ids, int rows,
                   int step, int32_t color) {
    for (int i = 0; i < int(ids.size()); i++) {
        const Parameter* parameter = Param::Get(&e, ids[i]);
        // The integer division picks the column and the remainder the line. With 5 ids in 3 rows,
        // index 4 gives 4 / 3 = 1 and 4 % 3 = 1: the second column, second line. An id without a
        // parameter keeps its place empty.
        int left = x + i / rows * 99, top = y + i % rows * step;
        if (!parameter) continue;
        Draw(g, {Param::Names[parameter->id()], left + 27, top, 17, color});
        DrawSprite(g, Sprites(), RESCOM_SEB_NUM_S_01_LV, left + 51, top + 2);
        DrawValue(g, parameter->level(), LevelDigits(*parameter), left + 77, top + 2);
        DrawValue(g, Param::GetValue(&e, parameter->id()), RESCOM_SEB_NUM_BLUE, left + 119, top);
    }
}

void DrawSkills(Graphics& g, int x, int y, const Entity& e) {
    if (g.StringWidth(Language::LT("技")) < 16)  // a longer word does not fit
        Draw(g, {"技", x + 30, y + 18, kMiddle, ColorLightBrown});
    const SkillComponent* skills = e.findSkill();
    if (!skills) return;
    constexpr int kLines = 3, kLeft = 38, kRoom = ResidentRow::kWidth - 4 - kLeft;
    // Rounds up to full columns of three lines. 4 slots give (4 + 2) / 3 = 2 columns of 180 / 2 =
    // 90 pixels, 7 slots give 3 columns of 60. Without slots the maximum with 1 still yields one
    // column, so that kRoom is not divided by zero.
    int columns = (std::max(skills->maxSlotNum, 1) + kLines - 1) / kLines, step = kRoom / columns;
    g.PushFont(8);
    for (int slot = 0; slot < skills->maxSlotNum; slot++) {
        const SkillData* skill = Data::skillData.Find(skills->dataIds[slot]);
        int left = x + kLeft + step * (slot / kLines), top = y + 3 + 11 * (slot % kLines);
        // With 4 slots, slot 0 has slot 3 beside it and gets 90 − 2 = 88 pixels, while slots 1 and
        // 2 have no neighbor and may use all 180.
        bool last = slot + kLines >= skills->maxSlotNum;  // nothing stands on its right
        int width = last ? x + kLeft + kRoom - left : step - 2;
        // The clip also cuts what is higher than the line of 11 pixels. It must be popped in each
        // round, or the next slot would be drawn inside this one's clip.
        g.ClipRect(left, top, width, 11, true);
        // A slot whose id finds no skill shows the text for an empty slot.
        DrawFitting(g, {skill ? std::string_view(skill->name) : "空ｽﾛｯﾄ", left, top}, width);
        g.PopClip();
    }
    g.PopFont();
}

// The home of the person, whether it is a shop or workshop, and a monster that lives there, too.
void DrawHouseMarks(Graphics& g, int x, int y, const Entity& e) {
    const ResidentComponent& resident = e.resident();
    // This has to stay before the house and the land are dereferenced below.
    if (!resident.isLivingHouse()) return;
    const HouseData& house = *resident.houseData();
    bool owner = resident.land->land().owner() == &e;
    // Somebody who lives in a store without owning its land gets the plain mark 0. Only the owner
    // gets 2 for a store or 3 for a house of the survey category.
    int mark = !owner                                         ? 0
               : house.type == HouseData::TYPE_STORE          ? 2
               : house.category == HouseData::CATEGORY_SURVEY ? 3
                                                              : 0;
    DrawSprite(g, Sprites(), RESCOM_SEB_HOUSE_MARKS, x, y, {.frame = mark});
    if (MonsterSystem::IsThereAllyMonsterInHouse(e))
        DrawSprite(g, Sprites(), RESCOM_SEB_HOUSE_MARKS, x + 13, y, {.frame = 1});
}

}  // namespace

void DrawResidentListBox(Graphics& g, int x, int y, Entity& e, const ResidentRow& row) {
    constexpr int kFight[] = {Param::Attack, Param::Defense, Param::Agility, Param::Luck};
    constexpr int kWork[] = {Param::Intelligence, Param::Dexterity, Param::Gathering,
                             Param::Movement, Param::Love};
    constexpr int w = ResidentRow::kWidth, h = ResidentRow::kHeight;
    // The first color is the border, the second the ground. Being chosen wins over being away,
    // here and for the small mark below.
    DrawBox(g, x, y, w, h,
            {Rgb(30, 30, 23), row.chosen ? Rgb(158, 120, 14)
                              : row.away ? Rgb(116, 81, 46)
                                         : Rgb(63, 63, 50)});
    // Keeps large figures inside the left part of the row. The clip ends before the marks are
    // drawn, so these may reach over its edge.
    g.ClipRect(x + 2, y + 2, 25, 32, true);
    DrawHuman(g, e, x + 13, y + 32, {.frame = row.frame});
    g.PopClip();
    // The marks get the same frame as the figure through Bob, so they move along with it.
    DrawHouseMarks(g, x, y + 23 + Bob(row.frame), e);
    if (e.hasOwnerPlayer())
        DrawSprite(g, Sprites(), RESCOM_SEB_FRIEND_MARK, x + 14, y + 11 + Bob(row.frame),
                   {.scale = 50});

    // The first page starts in the caller's font and pushes its own for the second line; the other
    // pages share font 10.
    if (row.page == ResidentRow::NAME_JOB) {
        DrawNameAndJob(g, x, y, e, row);
    } else {
        g.PushFont(10);
        if (row.page == ResidentRow::LIFE_EQUIP) DrawLifeAndEquipment(g, x, y, e);
        if (row.page == ResidentRow::PARAMETER_1) DrawCondition(g, x, y, e);
        if (row.page == ResidentRow::PARAMETER_2)
            DrawAbilities(g, x, y + 7, e, kFight, 2, 12, ColorLightBrown);
        if (row.page == ResidentRow::PARAMETER_3)
            DrawAbilities(g, x, y + 2, e, kWork, 3, 11, kGreen);
        if (row.page == ResidentRow::SKILL) DrawSkills(g, x, y, e);
        g.PopFont();
    }

    if (row.chosen || row.away)
        DrawSprite(g, Sprites(), RESCOM_SEB_CHECK_CROSS_MINI, x + 2, y + 2,
                   {.frame = row.chosen ? 0 : 1});
    // In a list of explorers the picture appears on the first page only, in other lists on each
    // page. The flag, 0 or 1, directly selects the frame.
    if (row.explores || (row.away && row.page == ResidentRow::NAME_JOB))
        DrawSprite(g, Sprites(), RESCOM_SEB_EXPLORER_STATES, x + 126, y + 4,
                   {.frame = e.human().Check(HumanComponent::FLAG_EXPLORE_SUSPENDED)});
    // Comes last, so that it darkens the figure, the text and all marks alike.
    if (row.veiled) Lib::FillAlpha(g, Graphics::BLACK, x, y, w, h);
}

}  // namespace game
