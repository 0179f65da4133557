#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "app/form_base.h"
#include "game/game.h"

namespace morvo {
class Graphics;
class Offscreen;
class ResourceManager;
class Seb;
class SoundBase;
class TextLayout;
}  // namespace morvo

namespace game {

// A few pages of 240 × 320 pixels with everything that can be drawn. They are there to look at, and
// as examples for programmers.
class Gallery : public FormBase {
  public:
    static constexpr int id = 9001, pages = 4;

    Gallery();
    ~Gallery();

    bool Update() override;  // a tap turns the page; after the last page it closes
    void Draw(Graphics& g) override;

  private:
    void ShowPage(int page);
    void DrawShapes(Graphics& g);
    void PlayNextSprites();  // shows the sprites of all resource sets, one after the other
    void DrawSprites(Graphics& g);
    void DrawTalk(Graphics& g);
    void DrawTown(Graphics& g);
    bool DrawPeople(Graphics& g);
    bool DrawLand(Graphics& g);

    std::unique_ptr<ResourceManager> title_, common_, framework_, ground_, buildings_;
    std::unique_ptr<ResourceManager> set_;
    size_t setId_ = 0, next_ = 0;  // sprites before `next_` were already shown
    std::vector<std::shared_ptr<Seb>> playing_;
    std::unique_ptr<TextLayout> talk_;
    std::shared_ptr<Offscreen> town_;
    std::shared_ptr<SoundBase> music_, click_;
    int page_ = 0, frame_ = 0;
    bool pressed_ = false;  // of the mouse
};

}  // namespace game
