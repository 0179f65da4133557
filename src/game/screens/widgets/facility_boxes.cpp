/*
 * Draws the facts about one facility as small boxes and lines of text: name and level, place,
 * durability, bonuses, effects on the surroundings and the items for the next level. The functions
 * read the components of the entity and the static data at each call and keep nothing between
 * frames, so the blinking and the moving text depend on the frame number from the caller. Fonts
 * are pushed and popped in pairs, but a colour set with SetColor stays set afterwards.
 */
#include "game/screens/widgets/facility_boxes.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "game/common/clock.h"
#include "game/common/colors.h"
#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/economy/holdings.h"
#include "game/economy/stamina_system.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/world.h"
#include "game/screens/widgets/chip_model.h"
#include "game/screens/widgets/walking_text.h"
#include "game/town/land_system.h"
#include "game/town/town_system.h"
#include "game/view/amount.h"
#include "game/view/icons.h"
#include "game/view/library_drawing.h"
#include "game/view/number_image.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

using AppData::Rgb;
constexpr int kRight = Graphics::ANCHOR_RIGHT;
constexpr std::array kPaleBlue{Rgb(192, 234, 248), Rgb(184, 255, 254)};

const MapChipData& ChipOf(const Entity& facility) { return facility.mapChip().GetData(); }

// Using a building teaches all abilities. HP, MP and energy grow as well, they are not restored.
const char* BonusName(int paramId) { return paramId == Param::PocketMoney ? "GET" : "EXP"; }

void DrawParameterBox(Graphics& g, int x, int y, int w, int h, const Entity& facility, int id) {
    DrawBox(g, x, y, w, h, {kPaleBlue[0], kPaleBlue[1]});
    // The id is used as an index without a check, so callers must pass only ids that Param::Names
    // contains.
    g.DrawString(Param::Names[id], x + 1, y + 2, kTopLeft, AppData::ColorBlue);
    g.DrawString(BonusName(id), x + 28, y + 2, kTopLeft, AppData::ColorBrown);
    int amount = facility.facility().GetBonusParamExp(id);
    // An amount below 1 means no bonus. The dark fill then goes over the finished texts and takes
    // the place of the number.
    if (amount < 1)
        Lib::FillAlpha(g, Lib::BLACK, x, y, w, h);
    else
        DrawNumImage(g, Language::LT("<0>~", amount), RESCOM_SEB_NUM_BLUE, x + w - 3, y + 2,
                     {.anchor = kRight});
}

void DrawAroundEffect(Graphics& g, int x, int y, const Entity& facility, int index) {
    const FacilityData& data = ChipOf(facility).facilityData();
    int category = data.GetAroundEffectCategory(index), type = data.GetAroundEffectType(index);
    bool named = type >= Param::HP && type <= Param::Love;
    // Category -1 marks an unused slot. Categories up to CategoryRecovery need the name of a
    // parameter and are skipped without one, while higher ones may go without.
    if (category == -1 || (category <= FacilityData::AroundEffect::CategoryRecovery && !named))
        return;
    // Type -1 must not reach Param::Names as an index, so it becomes an empty text.
    std::string effect = Language::LT(data.GetAroundEffectCategoryTextFormat(index),
                                      type == -1 ? "" : Param::Names[type]);
    int value = data.GetAroundEffectValue(index, facility.facility().limitLevel());
    DrawFacilitySpecBox(g, Language::LT("周囲効果") + " : " + effect,
                        Language::LT(data.GetAroundEffectCategoryValueFormat(index), value), x, y);
}

// The time until a pump has filled itself.
void DrawTimeUntilFull(Graphics& g, int x, int y, Entity& pump) {
    // With zero seconds left nothing is drawn, so the line disappears when the pump is full.
    if (int64_t left = StaminaSystem::SecondsUntilFull(pump))
        g.DrawStringBold(
            Language::LT("満タン") + " " + AppData::FormatDateTime(left, 2, true, false, true), x,
            y, AppData::ColorBlack);
}

}  // namespace

int DrawFacilityNameAndLevel(Graphics& g, int x, int y, const Entity& entity, int anchor) {
    const Entity* shown = &entity;
    // A gate shows its parent as long as that is alive, and otherwise itself. Everything below
    // reads from `shown`, so that name and level belong to the same entity.
    if (ChipOf(entity).category == MapChipData::CATEGORY_GATE && IsAlive(entity.facility().parent))
        shown = entity.facility().parent;
    const MapChipData& chip = ChipOf(*shown);
    const FacilityComponent& facility = shown->facility();
    // The limit appears only where it means something: level 3 of 10 reads "Lv.3/10", but a town
    // hall, a facility that cannot level up, one without a limit or an independent one reads just
    // "Lv.3".
    bool capped = !chip.IsTownHall() && !chip.facilityData().Check(FacilityData::FLAG_NO_LVUP) &&
                  facility.limitLevel() > 0 && !facility.isIndependence();
    std::string level = capped ? Language::LT("Lv.<0>/<1>", facility.level(), facility.limitLevel())
                               : Language::LT("Lv.<0>", facility.level());
    std::string text = Language::LT(chip.name) + " " + level;
    g.DrawString(text, x, y, anchor);
    // The width is measured in the font that the caller has set.
    return g.StringWidth(text);
}

void DrawFacilityHead(Graphics& g, const Entity& facility, int level, int highestLevel,
                      const Entity* town) {
    constexpr int kLeft = 13, kRightEnd = 223, kY = 31, kGap = 6;
    std::string name =
        fmt::format("{} Lv.{}/{}", Language::LT(ChipOf(facility).name), level, highestLevel);
    g.DrawString(name, kLeft, kY, kTopLeft, AppData::ColorBrown);
    // The town gets the room that the name leaves over: a name 90 wide gives left = 13 + 90 + 6 =
    // 109, and 223 - 109 = 114 pixels remain for the right-aligned town.
    int left = kLeft + g.StringWidth(name) + kGap;
    g.SetColor(AppData::ColorBrown);
    g.DrawText(IsAlive(town) ? town->town().name : Language::LT("未所属"), left, kY,
               kRightEnd - left, Graphics::ANCHOR_RIGHT);
}

void DrawFacilityTownName(Graphics& g, int x, int y, int width, const Entity& facility) {
    const CellComponent& cell = facility.cell();
    // The town is searched by the cell on which the building stands, not taken from its
    // belongTown.
    const Entity* town = facility.world().system<TownSystem>().SearchTown(cell.xi, cell.yi);
    if (town) g.DrawText(town->town().name, x - width, y, width, kRight);
}

void DrawFacilityHouseName(Graphics& g, int x, int y, int width, const Entity& facility) {
    const CellComponent& cell = facility.cell();
    const Entity* land = LandSystem::GetLandHits(facility.world(), cell.xi, cell.yi);
    const Entity* owner = land ? land->land().owner() : nullptr;
    // Any gap in the chain from cell to land to owner ends here without drawing: no land, no
    // living owner, or an owner that is not a human.
    if (!IsAlive(owner) || !owner->hasHuman()) return;
    std::string name = owner->human().name, house = Language::LT("<0>家", List<std::string>{name});
    // The longer form with the suffix is used only if it fits. With a width of 60, a house text of
    // 64 falls back to the bare name.
    g.DrawText(g.StringWidth(house) <= width ? house : name, x - width, y, width, kRight);
}

void DrawFacilityBox(Graphics& g, int x, int y, Entity& facility) {
    const MapChipData& chip = ChipOf(facility);
    DrawSprite(g, Sprites(), RESCOM_SEB_FACILITY_INFO_FRAME, x, y);
    // The model is inset by one pixel to stay inside the frame, and it comes before the texts,
    // which lie on top of it.
    DrawFittingChipModel(g, chip, {x + 1, y + 1, 102, 42});
    g.PushFont(8);
    g.SetColor(AppData::ColorWhite);
    int full = Param::GetMaxValue(&facility, Param::HP);
    // Store shelves and facilities whose maximum is 0 have no durability to show.
    if (!MapChipData::IsShelfForStore(chip.category) && full > 0)
        g.DrawStringBold(fmt::format("{} {}/{}", Language::LT("耐久度"),
                                     Param::GetValue(&facility, Param::HP), full),
                         x + 102, y + 48, AppData::ColorBlack, kRight | Graphics::ANCHOR_BOTTOM);
    if (chip.category == MapChipData::CATEGORY_STAMINA_PUMP)
        DrawTimeUntilFull(g, x + 2, y + 2, facility);
    g.PopFont();
}

void DrawFacilitySpecBox(Graphics& g, std::string_view name, std::string_view value, int x, int y,
                         int w, int h) {
    constexpr int kGap = 5;
    DrawBox(g, x, y, w, h, {kPaleBlue[0], kPaleBlue[1]});
    g.SetColor(AppData::ColorBrown);
    // Name, gap and value are centred as one block. Widths of 60 and 35 give half = (60 + 35 + 5)
    // / 2 = 50; in a box of 209 the name starts at x + 54 and the value ends at x + 154, with 5
    // pixels between them.
    int half = (g.StringWidth(name) + g.StringWidth(value) + kGap) / 2;
    float middle = float(y + h / 2);
    g.DrawString(name, x + w / 2 - half, middle, Graphics::ANCHOR_LEFT | Graphics::ANCHOR_MIDDLE);
    g.DrawString(value, x + w / 2 + half, middle, kRight | Graphics::ANCHOR_MIDDLE);
}

void DrawFacilityParamterList(Graphics& g, int x, int y, const Entity& facility,
                              std::span<const int> paramIds) {
    constexpr int kRow = 14;
    // The 4 extra pixels are a margin of 2 above and below the rows, so three parameters make a
    // box 46 high.
    DrawBox(g, x, y, 104, kRow * int(paramIds.size()) + 4,
            {Rgb(218, 218, 218), Rgb(246, 246, 246)});
    g.PushFont(10);
    y += 2;
    for (int id : paramIds) {
        DrawParameterBox(g, x + 2, y, 100, kRow, facility, id);
        y += kRow;
    }
    g.PopFont();
}

void DrawFacilityAroundEffectList(Graphics& g, int x, int y, const Entity& facility) {
    constexpr int kRows = 3, kRow = 18;
    g.PushFont(10);
    // An unused slot leaves its row blank, and the following ones do not move up.
    for (int i = 0; i < kRows; i++) DrawAroundEffect(g, x, y + kRow * i, facility, i);
    g.PopFont();
}

void DrawFacilityLevelupItemBox(Graphics& g, int x, int y, int itemId, int num,
                                const Entity& facility, int frame) {
    const ItemData& item = Data::itemData.Get(itemId);
    const Entity* town = facility.facility().belongTown;
    // Coins are counted in the town's deposit and other items in its stock, both for the town to
    // which the facility belongs.
    int held =
        item.IsCoinItem() ? AppData::GetCoinDeposit(town, item) : AppData::GetItemStock(town, item);
    DrawBox(g, x, y, 32, 32, {Rgb(38, 50, 82), Rgb(64, 71, 100)});
    if (held >= num) {  // the item blinks
        // The phase moves 5 degrees per frame, so a cycle takes 72 frames. Frame 18 is at 90
        // degrees with an alpha of about 128. The negative half is cut to 0 below, which leaves
        // the box plain for 36 frames.
        double wave = std::sin(5 * frame * std::numbers::pi / 180) * 128;
        Lib::FillAlpha(g, AppData::ColorWhite, x, y, 32, 32, std::max(int(wave), 0));
    }
    DrawItemIcon(g, x + 12, y + 11, item, kMiddle);
    DrawItemStockAndNum(g, held, num, x + 30, y + 31, kRight | Graphics::ANCHOR_BOTTOM);
    // Picture 0 of the mark stands for enough items and picture 1 for too few, by the same test as
    // the blinking.
    DrawSprite(g, Sprites(), RESCOM_SEB_CHECK_CROSS_MINI, x + 23, y - 2,
               {.frame = held >= num ? 0 : 1});
    constexpr int kLine = 10;
    g.PushFont(8);
    std::string name = Language::LT(item.name);
    int second = g.StringWidth(name) > 33 ? kLine : 0;  // a long name needs two lines
    // A name wider than 33 makes the box 20 high instead of 10, and the text moves down by half
    // the difference, 5 pixels, to stay in its middle.
    DrawBox(g, x, y + 32, 32, kLine + second, {Lib::BLACK});
    DrawWalkingText(g, name, {x, y + 37 + second / 2, 32, frame, AppData::ColorWhite, second});
    g.PopFont();
}

}  // namespace game
