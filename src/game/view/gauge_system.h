#pragma once
#include "game/ecs/system.h"

namespace morvo {
class Image;
}
namespace game {
class Entity;
class Subset;

// Gauges above people: what fills up while they rest, work or learn. `World::CreateGauge` makes
// one. Screens draw theirs with the painters below.
class GaugeSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;
    void DrawDynamic(morvo::Graphics& g) override;

    static void updateDispInfo(Entity& entity);  // puts it where its parent is, and fills it

    // Pictures of the set gauge: the empty bar above, the filling below.
    static void DrawGauge(morvo::Graphics& g, int x, int y, int imgId, int percent);
    // From the middle to the right, or to the left below 0.
    static void DrawBothGauge(morvo::Graphics& g, int x, int y, int plusImgId, int minusImgId,
                              int percent);
    // From the layers of a sprite: frame, filling, and what lies under the filling.
    static void DrawHorizontalGauge(morvo::Graphics& g, int resId, int sebId, int x, int y,
                                    int rate, int frame);
    // The icon beside a gauge, and what was gained.
    static void DrawParamGaugeInfo(morvo::Graphics& g, int x, int y, int gaugeType, int paramId,
                                   int value);
    static void DrawEquipExpGaugeInfo(morvo::Graphics& g, int x, int y, int equipDataId);

    static int GetImageOffsetX(int imgId);  // where the filling begins

  private:
    Subset* subset_ = nullptr;
};

}  // namespace game
