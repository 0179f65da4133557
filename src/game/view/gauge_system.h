#pragma once
#include "game/ecs/system.h"

namespace game {
class Entity;
class Subset;

// Gauges above people that rest, work or learn. `World::CreateGauge` makes one. Screens use the
// drawing functions below.
class GaugeSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;
    void DrawDynamic(morvo::Graphics& g) override;

    static void updateDispInfo(Entity& entity);  // moves it to its parent and updates the filling

    // Uses pictures of the set gauge: the empty bar in the upper part, the filling in the lower
    // part.
    static void DrawGauge(morvo::Graphics& g, int x, int y, int imgId, int percent);
    // Values above 0 fill it from the middle to the right, values below 0 to the left.
    static void DrawBothGauge(morvo::Graphics& g, int x, int y, int plusImgId, int minusImgId,
                              int percent);
    // Uses the layers of a sprite: the frame, the filling, and the background of the filling.
    static void DrawHorizontalGauge(morvo::Graphics& g, int resId, int sebId, int x, int y,
                                    int rate, int frame);
    // The icon beside a gauge and the amount that was gained.
    static void DrawParamGaugeInfo(morvo::Graphics& g, int x, int y, int gaugeType, int paramId,
                                   int value);
    static void DrawEquipExpGaugeInfo(morvo::Graphics& g, int x, int y, int equipDataId);

    static int GetImageOffsetX(int imgId);  // the start of the filling

  private:
    Subset* subset_ = nullptr;
};

}  // namespace game
