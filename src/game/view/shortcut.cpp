/*
 * Draws key buttons and keeps their rectangles in one shared list. RegisterTouches turns these
 * into touch regions, and searchShortcut leads from a region back to its button. A lookup finds a
 * button only after RegisterTouches has run for it.
 */
#include "game/view/shortcut.h"

#include "game/view/game_view.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"

namespace game {
namespace {

// Pictures are shown at half their size.
struct Texture {
    int seb, frame, width, height;
};
// Indexed by Type, so the rows must keep the order of that enum.
constexpr Texture kTextures[] = {{2, 0, 90, 90}, {2, 1, 132, 90}, {2, 2, 90, 90}, {20, 0, 92, 38}};

}  // namespace

std::vector<Shortcut> Shortcut::shortcuts_;

void Shortcut::AddShortcut(Graphics& g, Type type, int x, int y, int key, const Look& look) {
    const Texture& texture = kTextures[type];
    Shortcut shortcut;
    shortcut.key = key;
    shortcut.seb_ = texture.seb;
    shortcut.frame_ = look.frame == -1 ? texture.frame : look.frame;
    shortcut.margin_ = look.margin;
    Sprites(AppData::RSRES_GAME).DrawSebScaleLine(g, x, y, texture.seb, shortcut.frame_, -1, 50);
    shortcut.x_ = x * look.scale / 100;
    shortcut.y_ = y * look.scale / 100;
    // The halving comes first, in whole numbers: a width of 132 at a scale of 150 gives 66, then
    // 99.
    shortcut.width_ = texture.width / 2 * look.scale / 100;
    shortcut.height_ = texture.height / 2 * look.scale / 100;
    shortcuts_.push_back(shortcut);
}

void Shortcut::RegisterTouches(Graphics& g) {
    for (Shortcut& s : shortcuts_) {
        // The values of the option are the sprite, which grows when it is pressed.
        TouchOption option = TouchOption::Create({AppData::RSRES_GAME, s.seb_, s.frame_, -1});
        option.Margin(s.margin_.left, s.margin_.right, s.margin_.top, s.margin_.bottom);
        option.keys = {s.key};
        s.region_ = GameView::AddTouch(g, ID_BUTTON, s.x_, s.y_, s.width_, s.height_, 0, option);
    }
}

void Shortcut::removeAllShortcuts() { shortcuts_.clear(); }

const Shortcut* Shortcut::searchShortcut(const TouchComponent* region) {
    // A button that is not registered yet has a null region too, so without this test a null
    // argument would match it.
    for (const Shortcut& shortcut : shortcuts_)
        if (region && shortcut.region_ == region) return &shortcut;
    return nullptr;
}

}  // namespace game
