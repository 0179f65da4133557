#pragma once
#include <functional>
#include <utility>
#include <vector>

#include "base/coordinate.h"
#include "base/rect.h"
#include "game/ecs/system.h"

namespace morvo {
class Graphics;
}
namespace game {
class Entity;
struct MapChipData;

// Why something may not stand on a cell.
enum class Refusal {
    None,
    NoChip,
    OutsidePlot,
    NoGround,
    OutsideRealm,  // or still under the mist
    BuildingSite,
    CannotEvolve,
    Occupied,
    Water,
    NoWater,
    NoFloor,
    NoSoil,
    NoTerrain,
    OutsideTown,
    AlreadyExpanded,
    InsideTown,
    TooNearTheEdge,
    SameAlready,
    NoEntranceHere,
    NoPlot,
    NoBarrier,
    NoWall,
};

// Edit mode: places buildings and other map chips. Its static operations are the one way in which
// anything enters the map.
class ChipPlaceSystem final : public BasePauseSystem {
  public:
    using BasePauseSystem::BasePauseSystem;

    // ---- The mode: a ghost follows the cursor, `place` buys it.
    void SetMapChipData(const MapChipData& chip) { chip_ = &chip; }
    bool isConfirmMode() const { return confirms_; }
    bool CancelConfirm() { return std::exchange(confirms_, false); }  // false: nothing was asked

    void OnEnabled() override;
    void OnDisabled() override;
    bool NeedsUpdate(int frameCount) override { return enabled() && chip_ && frameCount == 0; }
    void Update(int frameCount) override;
    bool NeedsDraw() override { return enabled() && chip_; }
    void Draw(morvo::Graphics& g) override;
    bool NeedsDrawDynamic() override { return enabled() && chip_; }
    void DrawDynamic(morvo::Graphics& g) override;

    // ---- What the mode and everybody else place
    struct Placing {
        int xi = 0, yi = 0;
        int dir = 0;
        const MapChipData* chip = nullptr;
        std::vector<morvo::Location> range = {};  // where; empty: the chip's own cells
        bool constructStart = false;              // what has to be built begins as a building site
        bool constructEnd = false;                // … and ends so: no rule is asked any more
        bool animation = false;                   // pops up
        bool force = false;                       // whatever the rules say
        bool skipConstruction = false;            // a site that is done with the next update
        bool rebuild = false;                     // a ruin that somebody puts up again
        int overrideUnitWidth = -1, overrideUnitHeight = -1;
    };
    // False, and nothing has changed, where it was refused.
    static bool PlaceChip(World& world, const Placing& placing);
    static void SetupWarehouse(World& world, Entity& warehouse, int xi, int yi, int limitLevel);

    // Ghost, button and act ask the same question. `plot` restricts it to a piece of land.
    static Refusal WhyNot(World& world, int xi, int yi, int dir, const MapChipData* chip,
                          morvo::Rect plot = {});
    static bool CheckPlace(World& world, int xi, int yi, int dir, const MapChipData* chip) {
        return WhyNot(world, xi, yi, dir, chip) == Refusal::None;
    }
    static int GetCurrentConstructMax();  // building sites at one time

  private:
    void OnCameraTouch(const morvo::Vector2D<int>& point);
    void FollowCursor();
    void Turn();
    void Select();
    void SelectHall();
    void SelectRange();
    // Cells of the ghost, and of those the ones where it may stand.
    std::vector<morvo::Location> GetRange() const;
    std::vector<morvo::Location> GoodCells() const;
    bool CanPlace() const;  // here and now, all of it
    bool HallHasRoom() const;
    // Takes the price and one unit of the stock for each block, once everything stands.
    void Buy(int cells, std::function<bool()> place);
    void End();  // back to the town

    const MapChipData* chip_ = nullptr;
    morvo::Location start_, end_;  // of a drag; what is placed alone is at the end
    int dir_ = 0, frame_ = 0;
    bool drags_ = false, confirms_ = false;
};

}  // namespace game
