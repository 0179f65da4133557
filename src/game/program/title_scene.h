#pragma once
#include <algorithm>
#include <array>
#include <vector>

#include "game/game.h"

namespace morvo {
class Graphics;
class ResourceManager;
}  // namespace morvo

namespace game {

// The picture behind the title: the sky with clouds, the island, and moving birds, leaves and
// people.
class TitleScene {
  public:
    // `people`: the tables are loaded, so people can be drawn.
    void Populate(int width, int height, bool people);
    void Update(int width, int height, int loop, bool lively);
    void Draw(morvo::Graphics& g, morvo::ResourceManager& title, int width, int height) const;
    void PlayOpening() { opening_ = std::min(opening_ + 1, kOpeningEnd); }  // its next step
    void SkipOpening() { opening_ = kOpeningEnd; }

  private:
    static constexpr int kOpeningEnd = 89;
    enum Kind { BIRD, LEAF, HUMAN };
    struct DecorateObj {
        int id = 0, type = 0;
        int x = 0, y = 0, frame = 0, vx = 0, vy = 0;
    };
    using Objects = std::vector<DecorateObj>;

    void UpdateBirds();
    void UpdateLeaves();
    void UpdateHumans();
    void Spawn();
    DecorateObj Bird(bool onScreen) const;
    DecorateObj Leaf(bool onScreen) const;
    DecorateObj Human(bool onScreen) const;
    void DrawObjects(morvo::Graphics& g, morvo::ResourceManager& title, Kind kind,
                     const Objects& objects) const;

    int width_ = 240, height_ = 320;
    bool people_ = false;
    int opening_ = 0;
    std::array<std::array<int, 2>, 3> clouds_ = {{{40, -384}, {-96, -297}, {189, -274}}};
    Objects birds_, leaves_, humans_;
    int windX_ = 0, windFrame_ = 0;
};

}  // namespace game
