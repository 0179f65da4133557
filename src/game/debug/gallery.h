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

// Everything that drawing can do, on a few pages of 240 x 320 pixels: for eyes, and for whoever
// looks for an example.
class Gallery : public FormBase {
  public:
    static constexpr int id = 9001, pages = 4;

    Gallery();
    ~Gallery();

    bool Update() override;  // a tap turns the page, the last one closes the gallery
    void Draw(Graphics& g) override;

  private:
    void ShowPage(int page);
    void DrawShapes(Graphics& g);
    void PlayNextSprites();  // those of all resource sets in turn
    void DrawSprites(Graphics& g);
    void DrawTalk(Graphics& g);
    void DrawTown(Graphics& g);
    bool DrawPeople(Graphics& g);
    bool DrawLand(Graphics& g);

    std::unique_ptr<ResourceManager> title_, common_, framework_, ground_, buildings_;
    std::unique_ptr<ResourceManager> set_;
    size_t setId_ = 0, next_ = 0;  // its sprites before `next_` have been shown
    std::vector<std::shared_ptr<Seb>> playing_;
    std::unique_ptr<TextLayout> talk_;
    std::shared_ptr<Offscreen> town_;
    std::shared_ptr<SoundBase> music_, click_;
    int page_ = 0, frame_ = 0;
    bool pressed_ = false;  // the mouse button
};

}  // namespace game
