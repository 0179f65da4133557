#pragma once
#include <cstdint>
#include <string_view>

#include "game/ecs/system.h"

namespace game {
class Entity;
class Subset;

namespace AppData {
bool IsDrawingHumanBalloon();  // false: the player has switched them off
}

// Speech balloons above people. `World::CreateFukidashi` makes a person say something.
class FukidashiSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;
    void DrawDynamic(morvo::Graphics& g) override;

    static void updateDispInfo(Entity& entity);  // moves it to its parent
    static void DrawFukidashi(morvo::Graphics& g, int x, int y, std::string_view text,
                              int32_t textColor, int fontSize);

  private:
    Subset* subset_ = nullptr;
};

}  // namespace game
