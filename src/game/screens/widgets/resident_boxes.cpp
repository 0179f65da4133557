/*
 * Draws the facts about one person: parameters, equipment, life, job and portrait. The boxes set
 * font and color and leave each line to DrawResidentParam, whose option bits choose the parts to
 * show. Columns have fixed places, so that numbers stand below each other whatever their length.
 * The functions keep nothing between calls; blinking and bobbing follow from the frame they are
 * given.
 */
#include "game/screens/widgets/resident_boxes.h"

#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/data/data.h"
#include "game/data/equip_data.h"
#include "game/data/job_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/economy/gear.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/entity.h"
#include "game/screens/widgets/status.h"
#include "game/view/figures.h"
#include "game/view/game_view.h"
#include "game/view/gauge_system.h"
#include "game/view/icons.h"
#include "game/view/library_texts.h"
#include "game/view/number_image.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

using AppData::Rgb;
constexpr int kRight = Graphics::ANCHOR_RIGHT;
constexpr int32_t kCream = Rgb(252, 244, 200), kOlive = Rgb(82, 76, 21);
constexpr int kLow = 31;  // percent; lower values are red

void DrawRight(Graphics& g, int64_t number, int seb, int x, int y) {
    DrawNumImage(g, number, seb, x, y, {.anchor = kRight});
}

// The level ends at x + 48 and the slash follows at a fixed place, so the slashes of several lines
// are aligned. Only the right end of the maximum moves, from 66 to 73, when it has three digits.
void DrawLevel(Graphics& g, const Parameter& parameter, int x, int y) {
    if (parameter.level() < 100)  // long numbers need the space
        DrawSprite(g, Sprites(), RESCOM_SEB_NUM_S_01_LV, x + 25, y);
    DrawRight(g, parameter.level(), RESCOM_SEB_NUM_S_02, x + 48, y);
    DrawNumImage(g, "/", RESCOM_SEB_NUM_S_02, x + 49, y);
    DrawRight(g, parameter.maxLevel(), RESCOM_SEB_NUM_S_02,
              x + (parameter.maxLevel() < 100 ? 66 : 73), y);
}

void DrawExp(Graphics& g, const Parameter& parameter, int x, int y) {
    DrawParameterIcon(g, x + 23, y, parameter.id());
    DrawSprite(g, Sprites(AppData::RSRES_GAME), RESGAME_SEB_EXP_MINI, x + 36, y + 1);
    GaugeSystem::DrawGauge(g, x + 50, y + 1, RESGAUGE_IMG_EXP, parameter.expRate());
    // Drawn after the gauge, because the number lies on top of it.
    DrawRight(g, parameter.exp(), RESCOM_SEB_NUM_S_01, x + 75, y + 2);
}

}  // namespace

void DrawResidentParam(Graphics& g, Entity& resident, int id, int x, int y, int option) {
    const Parameter* parameter = Param::Get(&resident, id);
    // A person may lack a parameter; its line then stays empty, without even the name.
    if (!parameter) return;
    g.DrawString(Param::Names[id], x, y);
    // Money has no level, maximum or gauge here. Its amount appears if either the value or the
    // experience is asked for, so that it is visible on both kinds of page.
    if (id == Param::PocketMoney) {
        if (option & (PARAM_VALUE | PARAM_EXP))
            DrawNumImage(g, Lib::YEN(Param::GetValue(&resident, id)), RESCOM_SEB_NUM_BLUE, x + 63,
                         y, {.anchor = Graphics::ANCHOR_CENTER});
        return;
    }
    bool ofMaximum = option & PARAM_MAX_VALUE;
    int maximum = Param::GetMaxValue(&resident, id);
    // The maximum always ends at x + 139, so a fourth digit grows to the left and the slash and
    // the value make way by 4 pixels.
    int slash = maximum < 1000 ? x + 114 : x + 110;  // room for four digits
    // Compares the whole option, not the bit: only a level that stands alone moves 24 pixels to
    // the right.
    if (option & PARAM_LEVEL) DrawLevel(g, *parameter, option == PARAM_LEVEL ? x + 24 : x, y + 2);
    if (option & PARAM_VALUE) {
        // Red appears only together with the maximum. A rate of 30 is red, 31 is blue.
        bool low = ofMaximum && Param::GetRate(&resident, id) < kLow;
        DrawRight(g, Param::GetValue(&resident, id), low ? RESCOM_SEB_NUM_RED : RESCOM_SEB_NUM_BLUE,
                  ofMaximum ? slash - 2 : x + 100, y);
    }
    if (ofMaximum) {
        DrawNumImage(g, "/", RESCOM_SEB_NUM_BLUE, slash, y);
        DrawRight(g, maximum, RESCOM_SEB_NUM_S_02, x + 139, y + 2);
    }
    // Relies on the order of the ids: those up to Energy, as in the status box, get their
    // experience 15 pixels further right.
    if (option & PARAM_EXP) DrawExp(g, *parameter, id <= Param::Energy ? x + 15 : x, y);
}

void DrawResidentStatusBox(Graphics& g, Entity& resident, int x, int y, int option) {
    DrawBox(g, x, y, 147, 48, {kCream, kOlive});
    g.PushFont(10);
    g.SetColor(AppData::ColorWhite);
    // The row comes from the distance to HP, so these three ids must follow each other. They stand
    // at 5, 19 and 33 pixels.
    for (int id : {Param::HP, Param::MP, Param::Energy})
        DrawResidentParam(g, resident, id, x + 4, y + 5 + 14 * (id - Param::HP), option);
    g.PopFont();
}

void DrawResidentParamBox(Graphics& g, Entity& resident, int x, int y, int option) {
    // Five places for each of two columns. The −1 keeps the last place on the left empty, so that
    // Intelligence, at index 5, begins the right column.
    constexpr int kIds[] = {
        Param::Attack,       Param::Defense,   Param::Agility,   Param::Luck,     -1,
        Param::Intelligence, Param::Dexterity, Param::Gathering, Param::Movement, Param::Love};
    DrawBox(g, x, y, 211, 64, {kOlive});
    g.PushFont(10);
    g.SetColor(AppData::ColorLightBrown);
    for (int i = 0; i < int(std::size(kIds)); i++)
        if (kIds[i] != -1)
            DrawResidentParam(g, resident, kIds[i], x + 3 + 104 * (i / 5), y + 2 + 12 * (i % 5),
                              option);
    g.PopFont();
}

void DrawResidentExplainBox(Graphics& g, const Entity& resident, int x, int y) {
    DrawBox(g, x, y, 211, 31, {kCream});
    g.PushFont(10);
    TextLayout::Draw(g, Language::LT(resident.human().job().explain), x + 2, y, 207, 31,
                     AppData::ColorBlack, 2, kMiddle);
    g.PopFont();
}

void DrawResidentBox(Graphics& g, Entity& resident, int x, int y, const ResidentBox& box) {
    DrawSprite(g, Sprites(), RESCOM_SEB_PROFILE_BG, x, y);
    DrawHuman(g, resident, x + 31, y + 44, {.frame = box.frame});
    // −1 is the default for a person without a life span.
    bool mortal = Param::GetValue(&resident, Param::Life, -1) != -1;
    // The badge and the life balloon take turns for a mortal friend: of 40 frames, 0 to 20 show
    // the badge and 21 to 39 the balloon. Without a life span the badge stays.
    if (box.regist && (!mortal || box.frame % 40 <= 20)) {
        DrawSprite(g, Sprites(), RESCOM_SEB_NET_RESIST, x + 2, y + 2);
        g.PushFont(10);
        g.DrawString("登録中", x + 22, y + 4, kTopLeft, Rgb(251, 230, 179));
        g.PopFont();
    } else if (mortal) {
        DrawLife(g, resident, x + 32, y - 3, box.frame);
    }
    if (box.dispNew) DrawNewMark(g, x + 1, y + 12, resident.human().job(), box.frame);
}

void DrawResidentLine(Graphics& g, const Entity& resident, const Entity* town) {
    constexpr int kFrom = 30, kTo = 221, kGap = 4, kY = 32;
    // The town may be null, as for candidates. Icons count from 0, one less than the town's id.
    if (IsAlive(town)) DrawTownIcon(g, town->town().id - 1, 12, 30);
    std::string job = Language::LT(resident.human().job().name);
    g.SetColor(AppData::ColorBlack);
    g.DrawString(job, kTo, kY, kRight);
    // The job is drawn in full at the right, and the name gets what is left: a job of 60 pixels
    // leaves 221 − 30 − 4 − 60 = 127.
    g.DrawText(resident.human().name, kFrom, kY, kTo - kFrom - kGap - g.StringWidth(job), kTopLeft);
}
void DrawResidentLine(Graphics& g, const Entity& resident) {
    DrawResidentLine(g, resident, resident.hasResident() ? resident.resident().town : nullptr);
}

void DrawResidentInCorner(Graphics& g, const Entity& resident, int frame) {
    g.ClipRect(8, 194, 28, 36, true);  // a tall hat ends at the box above
    DrawHuman(g, resident, 22, 227, {.frame = frame});
    g.PopClip();
}

void DrawLife(Graphics& g, Entity& resident, int x, int y, int frame) {
    // Moves y itself, so that the balloon and its texts bob together.
    y += Bob(frame);
    DrawSprite(g, Sprites(), RESCOM_SEB_LIFE_FUKIDASHI, x, y, {.anchor = Graphics::ANCHOR_CENTER});
    int life = Param::GetValue(&resident, Param::Life, -1);
    g.PushFont(9);
    g.DrawString("寿命", x - 20, y + 6, Graphics::ANCHOR_MIDDLE, AppData::ColorBrown);
    g.DrawString(life == -1 ? "∞" : fmt::to_string(life), x + 20, y + 6,
                 kRight | Graphics::ANCHOR_MIDDLE, AppData::ColorBrown);
    g.PopFont();
}

// An empty slot shows the shadow of a fitting piece, because there is no space for its name.
static void DrawSlotShadow(Graphics& g, int x, int y, int slot) {
    constexpr int kAlpha = 150;
    // Takes the first piece in table order that fits the slot and is neither a tool nor the empty
    // record. If there is none, the slot stays plain.
    for (const EquipData& piece : Data::equipData) {
        if (piece.Check(EquipData::FLAG_EMPTY) || piece.type == EquipData::TYPE_TOOL ||
            !FitsSlot(piece, slot))
            continue;
        // The two weights add up to 255, so the icon shines through at about 59 percent without
        // making the box brighter as a whole.
        g.PushRenderMode(Graphics::OP_ADD, kAlpha, 255 - kAlpha);
        DrawEquipIcon(g, x, y, piece, kMiddle);
        g.PopRenderMode();
        return;
    }
}

void DrawEquipSlotMini(Graphics& g, int x, int y, const Entity& resident) {
    const EquipComponent* worn = resident.findEquip();
    if (!worn) return;
    for (int slot : EQUIP_SLOTS) {
        // An empty slot also refers to a record, one with the empty flag, so the lookup needs no
        // special case.
        const EquipData& equip = Data::equipData.Get(worn->dataIds[slot]);
        bool empty = equip.Check(EquipData::FLAG_EMPTY);
        DrawBox(g, x, y, 20, 20, {empty ? kOlive : Rgb(255, 255, 0)});
        if (empty)
            DrawSlotShadow(g, x + 10, y + 10, slot);
        else
            DrawEquipIcon(g, x + 10, y + 10, equip, kMiddle);
        // Boxes are 20 pixels wide, which leaves one pixel between them.
        x += 21;
    }
}

void DrawUnderCaption(Graphics& g, std::string_view text) {
    int width = GameView::GetInstance().GetGameWidth(), y = GameView::GetInstance().GetGameHeight();
    int x = (width - 132) / 2;
    // The place is computed from the size of the view, so the caller's origin must not shift it.
    g.PushOrigin(0, 0, false);
    DrawBox(g, x, y - 42, 130, 34, {Rgb(43, 33, 57), Rgb(77, 59, 92)});
    g.PushFont(10);
    TextLayout::Draw(g, Language::LT(text), x + 2, y - 40, 126, 30, AppData::ColorYellow, 4,
                     kMiddle);
    g.PopFont();
    g.PopOrigin();
}

void DrawRequestButton(Graphics& g, std::string_view text, int x, int y) {
    DrawSprite(g, Sprites(), RESCOM_SEB_REQUEST_BUTTON, x, y, {.frame = 0});
    g.PushFont(10);
    g.SetColor(AppData::ColorWhite);
    g.DrawStringBold(Language::LT(text), x + 28, y + 8, AppData::ColorBlack, kMiddle);
    g.PopFont();
}

void DrawFindingJob(Graphics& g, const JobData& job, int x, int y, int frame, bool isNew) {
    constexpr int kGap = 9;
    int strength = Graph::Easing(0, 255, 5, frame, 80);
    // Holds until the last line, so frame, figure and texts all fade in together while the
    // background gives way by the same amount.
    g.PushRenderMode(Graphics::OP_ADD, strength, 255 - strength);
    DrawSprite(g, Sprites(), RESCOM_SEB_FRAME_02, x, y);
    DrawHuman(g, job, JobData::Man, x + 120, y + 31, {.frame = frame});
    std::string name = Language::LT(job.name), found = Language::LT("発見!");
    // Measured in the font in which both are drawn, before the smaller one is pushed. Widths of 60
    // and 30 make 99 in all, so the name starts 49 pixels left of the middle and the second text
    // 69 after it.
    int width = g.StringWidth(name), all = width + kGap + g.StringWidth(found);
    int left = x + 120 - all / 2;
    g.SetColor(AppData::ColorWhite);
    g.DrawStringBold(name, left, y + 33, Graphics::BLACK);
    g.DrawString(found, left + width + kGap, y + 33, kTopLeft, AppData::ColorWhite);
    g.PushFont(10);
    g.DrawString(isNew ? "次回から募集できます。" : "もう一人募集できます。", x + 120, y + 48,
                 Graphics::ANCHOR_CENTER);
    g.PopFont();
    if (isNew) DrawFukidashiMini(g, "新しい職業", x + 120, y + 7 + Bob(frame));
    g.PopRenderMode();
}

}  // namespace game
