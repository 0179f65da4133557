#pragma once
#include <functional>

#include "game/ecs/filter.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/view/projection.h"

namespace morvo {
class Graphics;
}
namespace game {

// For developers: draws data about cells and small things over them. `scale` is the size of the
// markers in percent.
void DrawMapChipRectInfo(morvo::Graphics& g, World& world, int scale);
void DrawGatherableInfo(morvo::Graphics& g, World& world, int scale);
void DrawTerritoryInfo(morvo::Graphics& g, World& world, int scale);  // also areas of towns
void DrawTownAreaInfo(morvo::Graphics& g, World& world, int scale);
void DrawMapModifyInfo(morvo::Graphics& g, World& world, int scale);
void DrawMapChipColorInfo(morvo::Graphics& g, World& world, int scale);
void DrawCellInfo(morvo::Graphics& g, World& world, int scale);
void DrawAreaInfo(morvo::Graphics& g, World& world, int scale);
void DrawQueueInfo(morvo::Graphics& g, World& world, int scale);
void DrawTriggerInfo(morvo::Graphics& g, World& world, int scale);
void DrawTownNatureInfo(morvo::Graphics& g, World& world, int scale);

// Whether a cell with this middle point is visible.
inline bool IsCellSeen(Pos p) { return AppData::IsInOffscreen(p.x - 24, p.y - 12, 48, 24); }
Pos CellOnView(World& world, Location cell);
Location CellAtCursor(World& world);  // usually in the middle of the view
void ForEachSeenCell(World& world, const std::function<void(int xi, int yi, Pos)>& draw);
void ForEachSeenEntity(World& world, const ComponentFilter& filter, auto draw) {
    for (Entity& entity : world.GetSubSet(filter))
        if (Pos p = AppData::ToScreenPos(&entity, true); IsCellSeen(p)) draw(entity, p);
}

// A diamond around a point: filled, or only its outline.
void DrawIsometricBox(morvo::Graphics& g, float x, float y, float w, float h);
void DrawIsometricRect(morvo::Graphics& g, float x, float y, float w, float h);

}  // namespace game
