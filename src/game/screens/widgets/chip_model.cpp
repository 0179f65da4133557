/*
 * Draws buildings, roads and furniture from their map chip data, pieced together from sprites.
 * DrawScaledChipModel sets up scale and origin, then picks one of three layouts by the facility's
 * combination: parts stacked upwards, parts spread over a square of cells, or a single chip with
 * its walls. DrawFittingChipModel measures the sprite, picks a scale of one over a whole number
 * and hands over to DrawScaledChipModel inside a clip. The layouts share DrawChip and work in
 * local coordinates, so they know nothing of the scale.
 */
#include "game/screens/widgets/chip_model.h"

#include <algorithm>

#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/material_data.h"
#include "game/data/wall_data.h"
#include "game/data/warehouse_data.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"
#include "graphics/matrix.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"

namespace game {
namespace {

void DrawChip(Graphics& g, const MapChipData& chip, int x, int y, int dir) {
    // Caves do not turn: their mouths are on this side.
    if (chip.type == MapChipData::TYPE_BUILDING && chip.rotation == MapChipData::ROTATION_NONE)
        dir = Direction::RIGHT;
    DrawSprite(g, Sprites(AppData::ResourceSet(chip.res)), chip.seb, x, y,
               {.frame = chip.frame, .layer = dir, .picture = chip.img});
}

void DrawWall(Graphics& g, const WallData& wall, int x, int y, int seb, int frame, int layer) {
    ResourceManager& walls = Sprites(AppData::RSRES_WALL);
    // The cast turns a negative seb into a huge number, so this one comparison rejects both ends
    // of the range.
    if (size_t(seb) < walls.seb.size())  // some walls have no posts of their own
        DrawSprite(g, walls, seb, x, y, {.frame = frame, .layer = layer, .picture = wall.img});
}

// Draws the parts of a building on top of each other.
void DrawStack(Graphics& g, const MapChipData& model, int x, int y, int dir) {
    // Each part is raised by the heights of those below it: on a model of height 20, a part of
    // height 10 is drawn at y - 20 and the next one at y - 30.
    DrawChip(g, model, x, y, dir);
    int height = model.height;
    for (int id : model.facilityData().chips) {
        const MapChipData& chip = Data::mapChipData.Get(id);
        DrawChip(g, chip, x, y - height, dir);
        height += chip.height;
    }
}

// Draws a square of cells. The model is in the cell at the back.
void DrawBlock(Graphics& g, const MapChipData& model, int x, int y, int dir) {
    const MapComponent& map = Worlds::Instance().Main.map();
    const Ints& chips = model.facilityData().chips;
    // The model counts as a cell too: three further chips give (3 + 1) / 2 = 2, a square of 2 × 2.
    int side = int(chips.size() + 1) / 2;
    for (int i = 0; i < side * side && i <= int(chips.size()); i++) {
        // One step across goes right and down, one step along goes left and down, each by half as
        // much as sideways. Later cells lie lower and cover those behind them, so the order of the
        // chips matters.
        int across = i % side * 2 * map.stepX, along = i / side * 2 * map.stepZ;
        const MapChipData& chip = i == 0 ? model : Data::mapChipData.Get(chips[i - 1]);
        DrawChip(g, chip, x + across - along, y + (across + along) / 2, dir);
    }
}

void DrawSingle(Graphics& g, const MapChipData& model, int x, int y, int dir, bool drawsDetail) {
    const WallData& wall = model.wallData();
    bool walled = drawsDetail && &wall != &WallData::nullData();
    int top = y - model.height;
    // Both wall layers come before the chip, which then covers them. A barrier is drawn after the
    // chip instead and stands in front of it.
    if (walled && wall.type == WallData::TYPE_WALL)
        for (int layer : {0, 3}) DrawWall(g, wall, x, top, wall.seb, 0, layer);
    DrawChip(g, model, x, y, dir);
    // This part does not depend on drawsDetail. DrawWall skips it if the wall set has no sprite at
    // that index.
    if (model.type == MapChipData::TYPE_BARRIER_ENTRANCE)
        DrawWall(g, wall, x, top, wall.seb + Direction::DOWN, 0, 0);
    if (walled && wall.type == WallData::TYPE_BARRIER)
        DrawWall(g, wall, x, top + 6, wall.seb, 6, 0);
}

void DrawStore(Graphics& g, const MapChipData& model, int x, int y) {
    const WarehouseData* store = Data::warehouseData.Find(model.facilityData().dataId);
    const MapChipData* pile = MapChipData::FirstDataTypeOf(MapChipData::TYPE_MATERIAL);
    if (!store || !pile) return;
    for (const MaterialData& material : Data::materialData) {
        // The first material of the right type stands for the whole contents, and the return below
        // ends the search.
        if (material.type != store->materialType) continue;
        DrawSprite(g, Sprites(AppData::RSRES_MATERIAL), pile->seb, x, y + model.height,
                   {.frame = 0, .picture = material.GetWarehouseImgId()});
        return;
    }
}

}  // namespace

void DrawScaledChipModel(Graphics& g, const MapChipData& model, int x, int y, int scale, int dir,
                         bool drawsDetail) {
    float factor = float(scale) / 100;
    // Both calls must be undone in reverse order at the end, or later drawing would be scaled and
    // shifted as well.
    g.PushMatrix(Matrix::Scale(factor, factor, 0, 0));
    g.BeginLocalCoordination(x, y);
    int combination = model.facilityData().combinatoin;
    if (combination == FacilityData::COMBINATION_STACK)
        DrawStack(g, model, 0, 0, dir);
    else if (combination == FacilityData::COMBINATION_NEIGHBOR)
        DrawBlock(g, model, 0, 0, dir);
    else
        DrawSingle(g, model, 0, 0, dir, drawsDetail);
    if (drawsDetail && model.category == MapChipData::CATEGORY_WAREHOUSE) DrawStore(g, model, 0, 0);
    g.EndLocalCoordination();
    g.PopMatrix();
}

int ScaleForWindow(const MapChipData& model) {
    constexpr int kHigh = 150;
    ResourceManager& set = Sprites(AppData::ResourceSet(model.res));
    // A sprite of exactly 150 keeps the full scale, and one of 151 is halved.
    return GetSpriteRect(set, model.seb).height > kHigh ? 50 : 100;
}

void DrawFittingChipModel(Graphics& g, const MapChipData& model, const Rect& area) {
    auto sprite =
        Sprites(AppData::ResourceSet(model.res)).seb[model.seb]->GetSprite(model.frame, 0);
    if (!sprite) return;
    // Pictures have some empty space at the top, and walls are higher than their picture. A window
    // has several pixels for each pixel of the picture, so scales of a half and a third stay sharp.
    constexpr int kAir = 8, kWall = 30;
    // Furniture is smaller than its cell, and some of it has a pot or a pipe on top.
    int frontCorner = model.type == MapChipData::TYPE_FURNITURE ? 8 : 12;
    // A sprite of 60 counts as 52 without a wall and as 82 with one.
    int height = sprite->h - kAir + (&model.wallData() == &WallData::nullData() ? 0 : kWall);
    // For an area of 102 × 42, a sprite 48 wide with a height of 52 needs part 2, as 42 < 52 <=
    // 84, and is drawn at 50 percent. The area must have a positive width and height, or the loop
    // finds no end.
    int part = 1;
    while (sprite->w > area.width * part || height > area.height * part) part++;
    // Only the model's own sprite was measured, so the clip cuts off whatever else sticks out.
    g.ClipRect(area.x, area.y, area.width, area.height, true);
    // The distance to the front corner shrinks with the picture: at part 3 it is 12 / 3 = 4, at a
    // scale of 33.
    DrawScaledChipModel(g, model, area.x + area.width / 2,
                        area.y + area.height - frontCorner / part, 100 / part,
                        model.FrontDirection());
    g.PopClip();
}

}  // namespace game
