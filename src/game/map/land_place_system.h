#pragma once
#include <string>
#include <vector>

#include "game/ecs/entity.h"
#include "game/view/base_cursor_system.h"

namespace morvo {
class Graphics;
}
namespace game {
struct MapChipData;

// Edit mode that places a plot of land, or moves one with all that stands on it. Its static
// functions also connect residents and their plots.
class LandPlaceSystem final : public BaseCursorSystem {
  public:
    using BaseCursorSystem::BaseCursorSystem;

    // ---- The mode: the plot follows the cursor (land_place_mode.cpp).
    enum Mode { MODE_NEW_LAND, MODE_REPLACE };
    void SetMapChipData(const MapChipData& chip) { mapChipData_ = &chip; }
    void SetLandSize(int width, int height) { width_ = width, height_ = height; }
    void SetMode(Mode mode) { mode_ = mode; }
    void SetSrcLand(Entity* land) { srcLand_ = land; }  // the plot to move

    void OnEnabled() override;
    void OnDisabled() override;
    bool NeedsUpdate(int frameCount) override { return enabled() && frameCount == 0; }
    void Update(int frameCount) override;
    void Draw(morvo::Graphics& g) override;
    void DrawDynamic(morvo::Graphics& g) override;
    morvo::Rect GetDragRect() const override;

    // ---- Used by the mode and by all other code
    bool CheckPlace(int xi, int yi) const;    // only free ground of a town is allowed
    bool IsBareGround(int xi, int yi) const;  // a house could stand there if a town owned it
    bool CheckPlace(const std::vector<morvo::Location>& cells) const;
    // A new, vacant plot. The chip decides its size.
    Entity& Place(const MapChipData& chip, int xi, int yi, bool subsStock);
    // The chip for plots of this size, or null.
    static MapChipData* GetPlotChip(int size);
    // Moves the plot there, with its house, furniture and people.
    static void MoveLand(Entity& land, int xi, int yi);

    // The house begins as a building site: a ring of fence around the floor.
    static void StartLandConstruction(World& world, Entity& land);
    static void AttachOwner(World& world, Entity* land, Entity* owner);
    static void DetachOwner(Entity* land);
    static void AddLodger(Entity* land, Entity* lodger);
    static void RemoveLodger(Entity* land, Entity* lodger);
    // If the new owner already had another plot, the former owner gets that one.
    static void SwapResidents(World& world, Entity* land, Entity* newOwner);

    void Saved(auto& io) { io(createdLandsNum_); }

  private:
    bool CanConfirm() const override { return CanPlace(); }
    bool Confirms(const morvo::Vector2D<int>& point) const override;
    Entity* TownOfPlot() const;
    std::vector<morvo::Location> Cells() const;
    bool CanPlace() const;
    bool ShowsNewPlot() const;
    std::string Explain(const MapChipData& chip) const;
    void Select();

    int createdLandsNum_ = 0;
    Mode mode_ = MODE_NEW_LAND;
    int width_ = 0, height_ = 0, frame_ = 1;
    Entity* srcLand_ = nullptr;
    const Entity* newPlot_ = nullptr;  // put down since the mode has begun
    const MapChipData* mapChipData_ = nullptr;
};

}  // namespace game
