/*
 * Draws small pictures that are cut out of larger sheets. For most kinds of records an IconOf
 * overload turns the record into an IconCell, and DrawIcon cuts that cell out, scales it and
 * places it by its anchor. Parameters, towns, the new mark and the stars are drawn as frames of
 * sprites instead and never pass through DrawIcon. Nothing is kept between calls, but DrawNewMark
 * changes the record that it gets.
 */
#include "game/view/icons.h"

#include "game/data/base_data.h"
#include "game/data/collection_data.h"
#include "game/data/equip_data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/research_data.h"
#include "game/data/skill_data.h"
#include "game/data/trophy_data.h"
#include "game/data/valuable_data.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/easing.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"

namespace game {
namespace {

// IconCell keeps its set as an int, and DrawIcon turns it back into an AppData::ResourceSet.
constexpr int kCom = AppData::RSRES_COM, kCom2 = AppData::RSRES_COM2;

// The sheet for this kind of equipment; −1: it has no icon.
int SheetOf(const EquipData& equip) {
    // The type decides first. The category counts only for types without a case of their own, so a
    // weapon with one of the four types above would get that type's sheet.
    switch (equip.type) {
        case EquipData::TYPE_ACCESSORY:
            return 171;
        case EquipData::TYPE_BODY:
            return 172;
        case EquipData::TYPE_HEAD:
            return 173;
        case EquipData::TYPE_SHIELD:
            return 175;
        default:
            return equip.category == EquipData::CATEGORY_WEAPON ? 177 : -1;
    }
}

}  // namespace

// The cell must name a real image, because −1 is not caught here. Column and row are multiplied by
// the unscaled cell size: u = 3, v = 2 with 16 × 16 cells starts at 48, 32 in the sheet.
void DrawIcon(Graphics& g, int x, int y, const IconCell& cell, int anchor, int scale) {
    const auto& [set, image, w, h, u, v] = cell;
    // Multiplying before dividing keeps the percentage in whole numbers: 25 × 50 / 100 is 12,
    // while 50 / 100 alone would be 0.
    int width = w * scale / 100, height = h * scale / 100;
    // The anchor needs the scaled size, or an icon that is not at 100 percent would sit beside its
    // place.
    auto [left, top] = Graphics::GetAnchorPosition(x, y, width, height, anchor);
    g.DrawScaledImage(Sprites(AppData::ResourceSet(set)).GetImage(image), left, top, width, height,
                      u * w, v * h, w, h);
}

// Global items have cells of 32 pixels and the others of 16, so at the same scale they come out
// twice as large.
IconCell IconOf(const ItemData& item) {
    return item.category == ItemData::CATEGORY_GLOBAL_ITEM
               ? IconCell{kCom2, 184, 32, 32, item.iconU, item.iconV}
               : IconCell{kCom, 174, 16, 16, item.iconU, item.iconV};
}
IconCell IconOf(const EquipData& equip) {
    // One missing coordinate is enough to have no icon. The cell still carries the raw
    // coordinates, so callers must test the image and not u or v.
    bool hasIcon = equip.iconU != -1 && equip.iconV != -1;
    return {kCom, hasIcon ? SheetOf(equip) : -1, 16, 16, equip.iconU, equip.iconV};
}
IconCell IconOf(const SkillData& skill) { return {kCom, 176, 16, 16, skill.iconU, skill.iconV}; }
IconCell IconOf(const ValuableData& valuable) {
    return {kCom, 255, 40, 40, valuable.iconU, valuable.iconV};
}
IconCell IconOf(const MapChipData& chip) { return {kCom, 291, 16, 16, chip.iconU, chip.iconV}; }
IconCell IconOf(const ResearchData& research) {
    return {kCom, 236, 46, 44, research.iconU, research.iconV};
}
IconCell IconOf(const TrophyData& trophy) {
    return {kCom, RESCOM_IMG_ICON_TROPHY, 25, 25, trophy.iconU, trophy.iconV};
}

void DrawItemIcon(Graphics& g, int x, int y, const ItemData& item, int anchor, int scale) {
    DrawIcon(g, x, y, IconOf(item), anchor, scale);
}
void DrawEquipIcon(Graphics& g, int x, int y, const EquipData& equip, int anchor, int scale) {
    // Equipment is the one kind whose IconOf can give image −1, so the test stands here and not in
    // DrawIcon.
    if (IconCell icon = IconOf(equip); icon.image != -1) DrawIcon(g, x, y, icon, anchor, scale);
}
void DrawSkillIcon(Graphics& g, int x, int y, const SkillData& skill, int anchor, int scale) {
    DrawIcon(g, x, y, IconOf(skill), anchor, scale);
}
void DrawValuable(Graphics& g, int x, int y, const ValuableData& valuable, int anchor, int scale) {
    DrawIcon(g, x, y, IconOf(valuable), anchor, scale);
}
void DrawMapChipIcon(Graphics& g, int x, int y, const MapChipData& chip, int anchor, int scale) {
    DrawIcon(g, x, y, IconOf(chip), anchor, scale);
}
void DrawResearchIcon(Graphics& g, int x, int y, const ResearchData& research, int anchor,
                      int scale) {
    DrawIcon(g, x, y, IconOf(research), anchor, scale);
}
void DrawTrophyIcon(Graphics& g, int x, int y, const TrophyData& trophy, int anchor, int scale) {
    DrawIcon(g, x, y, IconOf(trophy), anchor, scale);
}

// The sprite gives the sheet and the size of its cells.
void DrawCollectionIcon(Graphics& g, int x, int y, const CollectionData& piece, int anchor,
                        int scale) {
    // Column and row come from the piece, not from the sprite, so several pieces can share one
    // sprite. Without a sprite nothing is drawn.
    if (auto cell = Deref(Sprites().seb[piece.seb].get()).GetSprite(0, 0))
        DrawIcon(g, x, y, {kCom, cell->texId, cell->w, cell->h, piece.iconU, piece.iconV}, anchor,
                 scale);
}

// The attribute is the column and the row is fixed at 1: attribute 3 is cut out at 42, 14.
void DrawAttributeIconTile(Graphics& g, int x, int y, int attribute, int anchor, int scale) {
    if (attribute != -1) DrawIcon(g, x, y, {kCom, 266, 14, 14, attribute, 1}, anchor, scale);
}

void DrawParameterIcon(Graphics& g, int x, int y, int paramId, bool dark, int scale) {
    // Each parameter is a frame with two looks: layer 0 is the dark one, layer 1 the normal one.
    DrawSprite(g, Sprites(AppData::RSRES_GAME), RESGAME_SEB_PARAMETERS, x, y,
               {.frame = paramId, .layer = !dark, .scale = scale});
}

void DrawTownIcon(Graphics& g, int townId, int x, int y, int anchor) {
    constexpr int kTowns = 232;
    // The number of frames is the limit for town ids, so −1 and ids without a picture draw
    // nothing.
    if (townId >= 0 && townId < Sprites().seb[kTowns]->GetMaxFrame())
        Sprites().DrawSebAnchor(g, x, y, kTowns, townId, anchor);
}

void DrawNewMark(Graphics& g, int x, int y, BaseData& record, int frame) {
    if (!record.isNew()) return;
    // This happens even if x, y lies outside the visible area, so call it only for records that
    // are really shown.
    record.MarkSeen();
    DrawSprite(g, Sprites(), RESCOM_SEB_NEW, x, y, {.frame = frame, .scale = 50});
}

void DrawMiniStars(Graphics& g, int x, int y, int num, int frame, int anchor) {
    constexpr int kStar = 217, kStep = 8, kHeight = 9, kLight = 3;
    if (num <= 0) return;
    // Each star takes 8 pixels, so three stars are anchored as a box of 24 × 9.
    auto [left, top] = Graphics::GetAnchorPosition(x, y, num * kStep, kHeight, anchor);
    auto drawRow = [&, left = left, top = top] {
        for (int i = 0; i < num; i++)
            DrawSprite(g, Sprites(), kStar, left + i * kStep, top, {.frame = 0});
    };
    // The row is drawn twice: first plainly, then once more with added light inside a narrow
    // strip.
    drawRow();
    // The movement repeats every 80 frames; frame 85 looks like frame 5.
    int light = int(Easing::CubicInOut(0, 43, 40, frame % 80));
    // At light 0 the strip ends where the first star begins, and at 43 it starts at left + 40,
    // just behind a fifth star. So it is out of sight at both ends for up to five stars.
    g.PushImageClip(left + light - kLight, top, kLight, kHeight);
    g.PushRenderMode(Graphics::OP_ADD, 255, 255);
    drawRow();
    // Both settings must be undone, or they would apply to whatever is drawn next.
    g.PopRenderMode();
    g.PopImageClip();
}

}  // namespace game
