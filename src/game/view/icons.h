#pragma once
#include "game/game.h"
#include "graphics/anchor.h"

namespace morvo {
class Graphics;
}
namespace game {
class BaseData;
struct CollectionData;
struct EquipData;
struct ItemData;
struct MapChipData;
struct ResearchData;
struct SkillData;
struct TrophyData;
struct ValuableData;

// The little picture of whatever can be owned, where its anchor stands; `scale` in percent.
void DrawItemIcon(morvo::Graphics& g, int x, int y, const ItemData& item, int anchor = kTopLeft,
                  int scale = 100);
void DrawEquipIcon(morvo::Graphics& g, int x, int y, const EquipData& equip, int anchor = kTopLeft,
                   int scale = 100);
void DrawSkillIcon(morvo::Graphics& g, int x, int y, const SkillData& skill, int anchor = kTopLeft,
                   int scale = 100);
void DrawValuable(morvo::Graphics& g, int x, int y, const ValuableData& valuable,
                  int anchor = kTopLeft, int scale = 100);
void DrawCollectionIcon(morvo::Graphics& g, int x, int y, const CollectionData& piece,
                        int anchor = kTopLeft, int scale = 100);
void DrawMapChipIcon(morvo::Graphics& g, int x, int y, const MapChipData& chip,
                     int anchor = kTopLeft, int scale = 100);

void DrawResearchIcon(morvo::Graphics& g, int x, int y, const ResearchData& research,
                      int anchor = kTopLeft, int scale = 100);
void DrawTrophyIcon(morvo::Graphics& g, int x, int y, const TrophyData& trophy,
                    int anchor = kTopLeft, int scale = 100);
void DrawAttributeIconTile(morvo::Graphics& g, int x, int y, int attribute, int anchor = kTopLeft,
                           int scale = 100);  // −1 has none
void DrawParameterIcon(morvo::Graphics& g, int x, int y, int paramId, bool dark = false,
                       int scale = 100);
void DrawTownIcon(morvo::Graphics& g, int townId, int x, int y, int anchor = kTopLeft);
// On what the player sees for the first time. Drawing it counts as having seen it.
void DrawNewMark(morvo::Graphics& g, int x, int y, BaseData& record, int frame);
// A rank in stars, over which a light sweeps.
void DrawMiniStars(morvo::Graphics& g, int x, int y, int num, int frame, int anchor = kTopLeft);

// Of a sheet of cells: column u, row v.
struct IconCell {
    int set, image, w, h, u, v;
};
void DrawIcon(morvo::Graphics& g, int x, int y, const IconCell& cell, int anchor = kTopLeft,
              int scale = 100);

}  // namespace game
