#pragma once
#include <functional>
#include <string>
#include <vector>

#include "game/ecs/entity.h"
#include "game/view/base_cursor_system.h"

namespace game {
struct Cost;
struct MapChipData;

// Edit mode that removes map chips. Only the static functions of this class remove things from the
// map.
class DestructSystem final : public BaseCursorSystem {
  public:
    using BaseCursorSystem::BaseCursorSystem;

    // ---- The mode: marks the things under the cursor and removes them after `select`.
    void OnEnabled() override;
    void OnDisabled() override;
    bool NeedsUpdate(int frameCount) override { return enabled() && frameCount == 0; }
    void Update(int frameCount) override;
    void Draw(morvo::Graphics& g) override;
    void DrawDynamic(morvo::Graphics& g) override;
    morvo::Rect GetDragRect() const override { return chip_ ? area_ : morvo::Rect{}; }
    bool isRangeMode() const { return drags_; }
    // The player wants to build there. If only tall grass is in the way, the mode outlines the
    // place until it has gone.
    void SeekRoom(const morvo::Rect& site, const std::function<bool(morvo::Location)>& isFree);
    bool HasFarEnd() const { return drags_ && end_ != start_; }

    // ---- Used by the mode and by all other code that removes things (destruct_chip.cpp)
    // The reason why something cannot be removed.
    enum class Objection { None, Nothing, Forbidden, Upgrading, Research, Staff, HoldsTown };
    static Objection WhyNot(World& world, int xi, int yi, const MapChipData* chip,
                            bool isRangeMode = false);
    static bool IsTallGrass(World& world, morvo::Location at);  // … and it can go
    // Whether plots or buildings of a town stand on land that only this building brings.
    static bool HoldsTown(const Entity& building);
    static std::string Explain(World& world, int xi, int yi, Objection why);
    // Returns true if it can be removed; with `toast` the player is told why not.
    static bool CheckDestruct(World& world, int xi, int yi, const MapChipData* chip,
                              bool isRangeMode, bool toast);

    // The topmost thing on a cell: a building, else a carpet, else the ground.
    static Entity* GetTopChip(World& world, int xi, int yi);

    struct Removal {
        int xi = 0, yi = 0;                  // this cell decides what goes back into the stock
        std::vector<morvo::Location> range;  // empty: this cell alone
        bool smoke = false, playSe = false;
        bool rangeMode = false;  // all removed chips go back into the stock, not just one
        bool addStock = false;
        bool building = true;  // removes the building, else the ground
        bool carpets = false;  // … but a carpet before the floor
        bool byAttack = false;
    };
    static bool DestructChip(World& world, const Removal& removal);
    static bool DestructChip(Entity& chip, bool addStock, bool smoke, bool playSe);
    static void RemoveDoor(World& world, morvo::Location at);  // an inner one, in a wall there
    static void RemoveOrDestroyChildren(Entity& parent);       // all things that stand on it

    // ---- What the player points at, and would lose
    // What the player sees at a point: the building in front, else the topmost thing on the cell.
    static Entity* ThingAt(World& world, const morvo::Vector2D<int>& point);
    // The thing at the cursor. It stays the same while the cursor does, also when the player has
    // scrolled so far that nothing is drawn there.
    class Choice {
      public:
        Entity* Look(World& world);
        void Forget() { thing_ = nullptr; }

      private:
        Pos at_;
        Entity* thing_ = nullptr;
    };
    // Somebody who would sleep in a tent without this bed; empty: nobody.
    static std::string SleeperIn(const Entity* bed);
    // The name of what would be lost for good with this building: a piece in a glass case, or a
    // monster for which the farm has no room.
    static std::string LostWith(const Entity& building);
    // … or with what stands on these cells, also goods without room in the other yards.
    static std::string LostOn(World& world, const std::vector<morvo::Location>& cells);
    static std::string QuestionFor(const Entity& thing, const std::string& lost);

  protected:
    bool CanConfirm() const override { return allowed_; }
    bool IsSelected(const morvo::Vector2D<int>& point) const override;
    bool Confirms(const morvo::Vector2D<int>& point) const override;

  private:
    void LookUnderCursor();
    void Select();
    void AskForRefund();
    void AskAboutCoins(int coins);
    void AskAboutLoss(const std::string& lost);
    void Destruct(bool addStock);
    bool IsOrder() const;                // nobody has built any of it yet
    std::vector<Cost> GetPrice() const;  // of what is called off

    Choice choice_;
    const MapChipData* chip_ = nullptr;   // of the choice
    morvo::Rect area_;                    // the area of that chip, or of the drag
    std::vector<morvo::Location> cells_;  // the cells that would be cleared
    std::vector<morvo::Location> gates_;  // in a palisade that is removed
    std::vector<morvo::Location> sites_;  // those of cells_ where nobody has built it yet
    Entity* houseSite_ = nullptr;         // the plot of a house that nobody has built yet
    bool allowed_ = false;
    std::string whyNot_;
    morvo::Location start_, end_;  // of a drag
    int dir_ = 0, frame_ = 0;
    morvo::Location removed_;  // at last. A double tap does not remove what was below …
    int rests_ = 0;            // … for these updates
    bool drags_ = false;
    morvo::Rect site_;  // see SeekRoom
};

}  // namespace game
