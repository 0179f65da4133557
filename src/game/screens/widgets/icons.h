#pragma once
#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {
struct EquipData;
struct ItemData;
struct MapChipData;
struct SkillData;
struct ValuableData;

// The little picture of whatever can be owned, where its anchor stands; `scale` in percent.
void DrawItemIcon(morvo::Graphics& g, int x, int y, const ItemData& item, int anchor = 17,
                  int scale = 100);
void DrawEquipIcon(morvo::Graphics& g, int x, int y, const EquipData& equip, int anchor = 17,
                   int scale = 100);
void DrawSkillIcon(morvo::Graphics& g, int x, int y, const SkillData& skill, int anchor = 17,
                   int scale = 100);
void DrawValuable(morvo::Graphics& g, int x, int y, const ValuableData& valuable, int anchor = 17,
                  int scale = 100);
void DrawMapChipIcon(morvo::Graphics& g, int x, int y, const MapChipData& chip, int anchor = 17,
                     int scale = 100);

// Of a sheet of cells: column u, row v.
struct IconCell {
    int set, image, w, h, u, v;
};
void DrawIcon(morvo::Graphics& g, int x, int y, const IconCell& cell, int anchor = 17,
              int scale = 100);

}  // namespace game
