#pragma once
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "game/data/traits.h"
#include "game/ecs/entity.h"
#include "game/view/base_cursor_system.h"

namespace game {
struct HouseData;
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
    TooNearTheMist,
    SameAlready,
    NoEntranceHere,
    NoPlot,
    NoBarrier,
    NoWall,
    EnoughOfIt,  // the house takes no more of its kind
};

// Edit mode: places buildings and other map chips; chip_place_drawing.cpp draws it. Its static
// operations are the one way in which anything enters the map.
class ChipPlaceSystem final : public BaseCursorSystem {
  public:
    using BaseCursorSystem::BaseCursorSystem;

    // ---- The mode: a ghost follows the cursor, `place` buys it.
    void SetMapChipData(const MapChipData& chip);
    const MapChipData* GetMapChipData() const { return chip_; }
    void SetSpecifiedLand(Entity* land) { land_ = land; }  // nowhere but on this plot
    bool isConfirmMode() const { return confirms_; }
    void FinishRange();  // lays what lies under the ghost, if its first corner was set
    bool CancelConfirm() { return std::exchange(confirms_, false); }  // false: nothing was asked
    bool CheckPlace(int xi, int yi) const;                            // the ghost's chip

    void OnEnabled() override;
    void OnDisabled() override;
    bool NeedsUpdate(int frameCount) override { return enabled() && chip_ && frameCount == 0; }
    void Update(int frameCount) override;
    bool NeedsDraw() override { return enabled() && chip_; }
    void Draw(morvo::Graphics& g) override;
    bool NeedsDrawDynamic() override { return enabled() && chip_; }
    void DrawDynamic(morvo::Graphics& g) override;
    morvo::Rect GetDragRect() const override;

    // ---- What the mode and everybody else place (place_chip.cpp)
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
        bool hide = false;                        // a shadow of itself
        int overrideUnitWidth = -1, overrideUnitHeight = -1;
    };
    // False, and nothing has changed, where it was refused.
    static bool PlaceChip(World& world, const Placing& placing);
    static void SetupWarehouse(World& world, Entity& warehouse, int xi, int yi, int limitLevel);
    // Turns the facility of a cell into what it grows up to be.
    static bool EvolveChip(World& world, int xi, int yi, const MapChipData& chip);

    // ---- Whether (place_rules.cpp). Ghost, button and act ask the same question. `plot` restricts
    // it to a piece of land; what is `carried` there does not stand in its own way.
    static Refusal WhyNot(World& world, int xi, int yi, int dir, const MapChipData* chip,
                          morvo::Rect plot = {}, const Entity* carried = nullptr);
    static bool CheckPlace(World& world, int xi, int yi, int dir, const MapChipData* chip,
                           bool constructionEnd = false) {
        return chip && (constructionEnd || WhyNot(world, xi, yi, dir, chip) == Refusal::None);
    }
    static int GetCurrentConstructMax();  // building sites at one time

    // ---- At what price: one unit of the stock, and its costs, for each block of cells.
    static int GetRequiredStock(int cells, const MapChipData& chip);
    static bool CheckStock(int cells, const MapChipData& chip);
    static bool SubFacilityStock(int cells, const MapChipData& chip);
    static std::vector<Cost> GetCosts(int cells, const MapChipData& chip);
    // The entrance of a plot costs what its house does. `executesEvent` tells what is short.
    static bool CheckCost(int cells, const MapChipData& chip, const HouseData* house,
                          bool executesEvent);
    // `place` runs when all is paid and answers whether it stands; if not, the price goes back.
    static void PayCost(int cells, const MapChipData& chip, std::function<bool()> place);

    // ---- What other edit modes draw, too
    // Where the panel goes so that its buttons stay in the view, above the assistant.
    static morvo::Pos InView(World& world, morvo::Pos panel);
    // `rotatable` without an answer: there is nothing that could turn.
    static void DrawButtons(morvo::Graphics& g, int x, int y, bool placable,
                            std::optional<bool> rotatable = {});
    static void DrawBuildInfo(morvo::Graphics& g, World& world, int x,
                              int y);  // sites, and the most
    static void DrawPopup(morvo::Graphics& g, World& world, int xi, int yi, const MapChipData& chip,
                          int frame, bool isRangeMode, std::string_view trouble = "");
    // Which price cannot be paid yet, and where more of that comes from; else nothing.
    static std::string ExplainShortage(int cells, const MapChipData& chip);
    // `draw` gets the point of the cell in the view, and what is there, or null.
    using DrawCell = std::function<void(morvo::Graphics&, int x, int y, Entity* under)>;
    static void DrawInCells(morvo::Graphics& g, World& world,
                            const std::vector<morvo::Location>& cells, const DrawCell& draw);
    // The chip itself, half there; each of its blocks by its own rectangle.
    static void DrawGhost(morvo::Graphics& g, World& world, const MapChipData& chip,
                          const morvo::Rect& block, int dir);
    static int NextDirection(const MapChipData& chip, int dir);  // after the turn button
    struct BallLine {
        morvo::Pos from, to;
        int frame = 0;                         // the look of its balls
        int ballsNum = 0, ballsNumRate = 100;  // 0: by its length
        int loopCounter = 0;
        bool fades = true;
    };
    static void DrawBallLine(morvo::Graphics& g, const BallLine& line);

  private:
    // What lies under the ghost, found out once an update: the picture, the panels and the button
    // go by it, and the act looks again.
    struct Mark {
        morvo::Location at;
        Refusal why;
    };
    struct Ghost {
        morvo::Rect area;
        std::vector<Mark> cells, ring;    // the second one around a town hall
        std::vector<morvo::Rect> blocks;  // all that could be built
        bool hasRoom = false;             // enough of them
        int CellCount() const;            // that are paid for
        Refusal WhyNot() const;           // what the first cell says, while there is no room
    };
    Ghost Look() const;
    bool Fits(const morvo::Location& cursor) override;
    void Follow(const morvo::Location& cursor);
    bool IsLaid() const;
    void TurnEntrance();
    std::string Trouble() const;
    bool IsWalledIn(morvo::Location at) const;  // nobody could walk up to an entrance there
    void Select();
    void SelectRange();
    bool TooManyWarehouses(int more) const;  // says so, too
    // Pays, then places each block.
    void Buy(const std::vector<morvo::Rect>& blocks);
    void End();  // back to the town

    // The other places that guests can be sent to from each signboard and entrance.
    struct Waypoint {
        Entity* place;
        bool reaches;
    };
    void OnPlaceMapChips(const Entities& chips);
    void UpdateWaypointFacilityStatesCache();

    morvo::Pos PanelPoint() const;  // on the screen, at the foot of the ghost
    void DrawStock(morvo::Graphics& g, int x, int y);
    void DrawHouseOwnerInfo(morvo::Graphics& g, int x, int y);
    void DrawCandidates(morvo::Graphics& g);
    void DrawWaypoints(morvo::Graphics& g);

    const MapChipData* chip_ = nullptr;
    Entity* land_ = nullptr;
    morvo::Location start_, end_;  // of a drag; what is placed alone is at the end
    int dir_ = 0, frame_ = 0;
    bool drags_ = false, confirms_ = false;
    Ghost ghost_;
    std::vector<Waypoint> waypoints_;
};

}  // namespace game
