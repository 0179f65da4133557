#pragma once
#include <vector>

#include "game/ecs/entity.h"
#include "game/view/base_cursor_system.h"

namespace game {
struct MapChipData;

// Edit mode: removes map chips. Its static operations are the one way in which what stands on the
// map leaves it.
class DestructSystem final : public BaseCursorSystem {
  public:
    using BaseCursorSystem::BaseCursorSystem;

    // ---- The mode: marks what lies under the cursor, takes it away after `select`.
    void OnEnabled() override;
    void OnDisabled() override;
    bool NeedsUpdate(int frameCount) override { return enabled() && frameCount == 0; }
    void Update(int frameCount) override;
    void Draw(morvo::Graphics& g) override;
    void DrawDynamic(morvo::Graphics& g) override;
    morvo::Rect GetDragRect() const override { return chip_ ? area_ : morvo::Rect{}; }
    bool isRangeMode() const { return drags_; }

    // ---- What the mode and everybody else remove (destruct_chip.cpp)
    // Why something has to stay.
    enum class Objection { None, Nothing, Forbidden, Upgrading, Research, Staff, HoldsTown };
    static Objection WhyNot(World& world, int xi, int yi, const MapChipData* chip,
                            bool isRangeMode = false);
    // The same as yes or no; `toast` tells the player why not.
    static bool CheckDestruct(World& world, int xi, int yi, const MapChipData* chip,
                              bool isRangeMode, bool toast);

    // The topmost thing on a cell: a building, else a carpet, else the ground.
    static Entity* GetTopChip(World& world, int xi, int yi);

    struct Removal {
        int xi = 0, yi = 0;                  // its chip decides what comes back into the stock
        std::vector<morvo::Location> range;  // empty: this cell alone
        bool smoke = false, playSe = false;
        bool rangeMode = false;  // each removed chip comes back, not just one
        bool addStock = false;
        bool building = true;  // what is built there, else the ground itself
        bool carpets = false;  // … but what lies on a floor before the floor
        bool byAttack = false;
    };
    static bool DestructChip(World& world, const Removal& removal);
    static bool DestructChip(Entity& chip, bool addStock, bool smoke, bool playSe);
    static void RemoveOrDestroyChildren(Entity& parent);  // all that stands on it

  private:
    void LookUnderCursor();
    void Select();
    void AskForRefund();
    void AskAboutCoins(int coins);
    void AskAboutLevel();
    void Destruct(bool addStock);

    const MapChipData* chip_ = nullptr;   // under the cursor
    morvo::Rect area_;                    // that it covers, or the drag does
    std::vector<morvo::Location> cells_;  // that would be cleared
    bool allowed_ = false;
    morvo::Location start_, end_;  // of a drag
    int dir_ = 0, frame_ = 0;
    bool drags_ = false;
};

}  // namespace game
