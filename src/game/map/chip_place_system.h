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
enum class CellMark;
struct HouseData;
struct MapChipData;

// The reason why something cannot stand on a cell.
enum class Refusal {
    None,
    NoChip,
    OutsidePlot,
    NoGround,
    OutsideRealm,  // or still under the mist
    BuildingSite,
    CannotEvolve,
    IsImproved,  // the building that it would go over
    Occupied,
    Water,
    NoWater,
    NoFloor,
    HouseUnfinished,
    NoDoorYet,
    NoSoil,
    NotCleared,  // something that the player can remove
    OutsideTown,
    AlreadyExpanded,
    InsideTown,
    TooNearTheEdge,
    TooNearTheMist,
    SameAlready,
    NoEntranceHere,
    BesideEntrance,
    NoPlot,
    OnPlot,
    NoBarrier,
    GapInBarrier,  // it replaces a piece of the fence
    NoWall,
    HouseTooSmall,  // for one more of this kind
    NoShop,
};

// Edit mode that places buildings and other map chips. view/chip_place_drawing.cpp draws it.
// Only the static functions of this class add things to the map.
class ChipPlaceSystem final : public BaseCursorSystem {
  public:
    using BaseCursorSystem::BaseCursorSystem;

    // ---- The mode: a ghost follows the cursor, and `place` buys the thing.
    void SetMapChipData(const MapChipData& chip);
    const MapChipData* GetMapChipData() const { return chip_; }
    void SetSpecifiedLand(Entity* land) { land_ = land; }  // only on this plot
    bool isConfirmMode() const { return confirms_; }
    bool HasFarEnd() const { return drags_ && end_ != start_; }
    bool CancelConfirm() { return std::exchange(confirms_, false); }  // false: there was none
    bool CheckPlace(int xi, int yi) const;                            // the ghost's chip
    // False: there are too many building sites, which the player is told beside the button.
    static bool HasFreeSite(World& world, morvo::Pos button);

    void OnEnabled() override;
    void OnDisabled() override;
    bool NeedsUpdate(int frameCount) override { return enabled() && chip_ && frameCount == 0; }
    void Update(int frameCount) override;
    bool NeedsDraw() override { return enabled() && chip_; }
    void Draw(morvo::Graphics& g) override;
    bool NeedsDrawDynamic() override { return enabled() && chip_; }
    void DrawDynamic(morvo::Graphics& g) override;
    morvo::Rect GetDragRect() const override;
    int GetRise() const override;
    bool IsDrawn() const override { return ghost_.hasRoom; }

    // ---- Used by the mode and by all other code that places things (place_chip.cpp)
    struct Placing {
        int xi = 0, yi = 0;
        int dir = 0;
        const MapChipData* chip = nullptr;
        std::vector<morvo::Location> range = {};  // the cells; empty: the chip's own ones
        bool constructStart = false;    // begins as a building site, if the chip needs one
        bool constructEnd = false;      // … and completes it, without checking the rules again
        bool animation = false;         // pops up
        bool force = false;             // ignores the rules
        bool skipConstruction = false;  // the site is finished with the next update
        bool rebuild = false;           // rebuilds a ruin
        bool hide = false;              // black, as if under the mist
        int overrideUnitWidth = -1, overrideUnitHeight = -1;
    };
    // False: it was refused, and nothing has changed.
    static bool PlaceChip(World& world, const Placing& placing);
    void OnDropoff(Entity* thing);  // a chip that somebody puts down is built there
    // The inner doors in the walls of a cell, to place them again after the walls have changed.
    static std::vector<Placing> DoorsOf(const Entity& floor);
    // A cell has only one carpet. The old one goes before a new one comes with new walls. Returns
    // the doors.
    static std::vector<Placing> RollUpCarpets(Entity& floor, bool addStock);
    static void SetupWarehouse(World& world, Entity& warehouse, int xi, int yi, int limitLevel);
    // Replaces the facility of a cell by its next stage.
    static bool EvolveChip(World& world, int xi, int yi, const MapChipData& chip);

    // ---- May it stand there? (place_rules.cpp) The ghost, the button and the action use the same
    // function. `plot` restricts the place to a piece of land. `carried` is a building that is
    // being moved: its old place does not count as occupied.
    static Refusal WhyNot(World& world, int xi, int yi, int dir, const MapChipData* chip,
                          morvo::Rect plot = {}, const Entity* carried = nullptr);
    static bool CheckPlace(World& world, int xi, int yi, int dir, const MapChipData* chip,
                           bool constructionEnd = false) {
        return chip && (constructionEnd || WhyNot(world, xi, yi, dir, chip) == Refusal::None);
    }
    static int GetCurrentConstructMax();  // building sites at one time

    // The land that a building on these cells claims for its town. Empty: it claims none.
    static morvo::Rect NewLand(const MapChipData& chip, const morvo::Rect& area);
    // Whether any of it is new, and not water
    static bool GivesNewLand(World& world, const MapChipData& chip, const morvo::Rect& area);
    // The walls that a carpet on these cells would remove
    static Entities WallsInTheWay(World& world, const MapChipData& carpet,
                                  const std::vector<morvo::Rect>& blocks,
                                  const Entity* carried = nullptr);

    // ---- The price: for each block of cells one piece from the stock, and the costs.
    static int GetRequiredStock(int cells, const MapChipData& chip);
    static bool CheckStock(int cells, const MapChipData& chip);
    static bool SubFacilityStock(int cells, const MapChipData& chip);
    static std::vector<Cost> GetCosts(int cells, const MapChipData& chip);
    // The entrance of a plot costs as much as its house. With `executesEvent` the player is told
    // what is missing.
    static bool CheckCost(int cells, const MapChipData& chip, const HouseData* house,
                          bool executesEvent);
    // `place` runs after the payment and returns whether the thing was placed. If not, the player
    // gets the price back.
    static void PayCost(int cells, const MapChipData& chip, std::function<bool()> place);

    // ---- Its direction
    static int NextDirection(const MapChipData& chip, int dir);  // after one turn
    // The first direction from `dir` on in which nobody has to stand in a wall to use it.
    static int FacingFloor(World& world, const MapChipData& chip, morvo::Location at, int dir,
                           const Entity* carried = nullptr);  // leaves its place

    // ---- What the player is told about it (place_reasons.cpp)
    // Red would mean "not here". It can be built there, but something is to be said about it.
    static std::string AsWarning(std::string_view text);
    // Why it cannot stand there; else an empty text.
    static std::string Explain(World& world, Refusal why, morvo::Location at);
    // The houses for this furniture, if nobody would use it in the one that stands there.
    // `carried`: the piece itself, if it is only moved.
    static std::string ExplainHouse(World& world, morvo::Location at, const MapChipData& chip,
                                    const Entity* carried = nullptr);
    // A hut whose people go out by a gate, and there is none near it.
    static bool LacksGate(World& world, morvo::Location at, const MapChipData& chip);
    // The price that the player cannot pay yet, and where to get more; else an empty text.
    static std::string ExplainShortage(int cells, const MapChipData& chip);
    // The comment of the assistant: `trouble`, or else what the chip is for.
    static void DrawPopup(morvo::Graphics& g, World& world, int xi, int yi, const MapChipData& chip,
                          int frame, bool isRangeMode, std::string_view trouble = "");

  private:
    // The cells under the ghost. They are checked once in each update. The picture, the panels and
    // the button use the result; the action checks again.
    struct Mark {
        morvo::Location at;
        Refusal why;
    };
    struct Ghost {
        morvo::Rect area;
        std::vector<Mark> cells, ring;    // `ring`: around a town hall
        std::vector<morvo::Rect> blocks;  // all blocks that could be built
        bool hasRoom = false;             // there are enough blocks
        int CellCount() const;            // cells that have to be paid
        const Mark* Refused() const;      // the first cell with a reason, if there is no room
        Refusal WhyNot() const { return Refused() ? Refused()->why : Refusal::None; }
    };
    Ghost Look() const;
    bool CanConfirm() const override {
        return ghost_.hasRoom && !onlyPoints() && !ExceedsWarehouses();
    }
    bool Confirms(const morvo::Vector2D<int>& point) const override;
    void Follow(const morvo::Location& cursor);
    bool IsLaid() const;
    void TurnEntrance();
    void TurnToFit();
    bool CanTurn() const;  // by the player
    bool ShowsNewPiece() const;
    std::string Trouble() const;
    // Where guests can go from a signpost there; from a hut that needs a gate: the gates
    static Entities GoalsInReach(World& world, morvo::Location at, const MapChipData& chip);
    bool IsWalledIn(morvo::Location at) const;  // nobody could reach an entrance there
    bool HasRoomForHouses() const;              // the land that a new town gains
    void Select();
    void SelectRange();
    bool ExceedsWarehouses() const;
    bool TooManyWarehouses() const;  // tells the player, too
    // Pays, then places each block.
    void Buy(const std::vector<morvo::Rect>& blocks);
    void End();  // back to the normal view

    // Other places that guests can reach from each signpost and entrance.
    struct Waypoint {
        Entity* place;
        bool reaches;
    };
    void OnPlaceMapChips(const Entities& chips);
    void UpdateWaypointFacilityStatesCache();

    std::vector<morvo::Location> Candidates() const;                  // where an entrance can go
    std::vector<std::pair<morvo::Location, CellMark>> Marks() const;  // under the ghost

    const MapChipData* chip_ = nullptr;
    Entity* land_ = nullptr;
    morvo::Location start_, end_;            // of a drag; without a drag only `end_` counts
    std::optional<morvo::Location> bought_;  // the cursor at the last piece
    int dir_ = 0, frame_ = 0;
    bool isTurned_ = false;  // by the player, whose choice stays
    int askedAt_ = 0;        // the frame in which the question about a new town appeared
    bool drags_ = false, confirms_ = false;
    bool hasHouses_ = true;  // the new town has room for them
    Ghost ghost_;
    std::vector<Waypoint> waypoints_;
};

}  // namespace game
