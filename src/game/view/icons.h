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

// The icon of anything that the player can own. `anchor` tells how x, y is meant; `scale` is in
// percent.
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
                           int scale = 100);  // −1 has no icon
void DrawParameterIcon(morvo::Graphics& g, int x, int y, int paramId, bool dark = false,
                       int scale = 100);
void DrawTownIcon(morvo::Graphics& g, int townId, int x, int y, int anchor = kTopLeft);
// Marks things that the player has not seen yet. Drawing the mark makes the thing count as seen.
void DrawNewMark(morvo::Graphics& g, int x, int y, BaseData& record, int frame);
// A rank as stars, with a moving light.
void DrawMiniStars(morvo::Graphics& g, int x, int y, int num, int frame, int anchor = kTopLeft);

// An icon in a sheet: column u, row v.
struct IconCell {
    int set, image, w, h, u, v;
};
void DrawIcon(morvo::Graphics& g, int x, int y, const IconCell& cell, int anchor = kTopLeft,
              int scale = 100);
IconCell IconOf(const ItemData& item);
IconCell IconOf(const EquipData& equip);  // without an icon its image is −1
IconCell IconOf(const SkillData& skill);
IconCell IconOf(const ValuableData& valuable);
IconCell IconOf(const MapChipData& chip);
IconCell IconOf(const ResearchData& research);
IconCell IconOf(const TrophyData& trophy);

}  // namespace game
