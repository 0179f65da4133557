/*
 * Ages and draws the short effects over a fight. Update counts each frame up and drops an effect
 * at maxFrame; Draw adds the effect's own place to the given origin and then shows jumping digits,
 * a moving word or a scaled sprite, depending on effectType.
 */
#include "game/combat/effect_manager.h"

#include <string>

#include "game/view/number_image.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/easing.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"

namespace game {
namespace {

using conquest::EffectComponent;
using conquest::EffectType;
constexpr int kFootMiddle = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_BOTTOM;

// The digits jump up one after another, then all fade.
void DrawDamage(Graphics& g, int x, int y, const EffectComponent& effect) {
    std::string digits = std::to_string(effect.value);
    int width = GetNumImageWidth(Sprites(), "0", effect.sebId, effect.scale);
    // Each digit takes the width of "0", so three digits of 8 pixels start 12 to the left of x.
    x -= width * int(digits.size()) / 2;
    // Fades from frame 25 to 30.
    int alpha = Graph::Easing(255, 0, 5, effect.frame - 25, -100);
    g.PushRenderMode(Graphics::OP_ADD, alpha, 255 - alpha);
    // Each digit starts two frames after the one before it.
    for (int i = 0; i < int(digits.size()); i++)
        DrawNumImage(g, digits.substr(size_t(i), 1), effect.sebId, x + i * width,
                     y + int(Easing::ElasticOut(0, -20, 5, effect.frame - 2 * i)),
                     {.scale = effect.scale});
    g.PopRenderMode();
}

}  // namespace

void EffectManager::Update() {
    std::erase_if(effects_, [](conquest::GameObject& object) {
        return ++object.effect->frame >= object.effect->maxFrame;
    });
}

void EffectManager::Draw(Graphics& g, int x, int y) const {
    for (const conquest::GameObject& object : effects_)
        Draw(g, x + object.x, y + object.y, *object.effect);
}

void EffectManager::Draw(Graphics& g, int x, int y, const EffectComponent& effect) {
    int frame = effect.frame;
    if (effect.effectType == EffectType::DamageValue) return DrawDamage(g, x, y, effect);
    if (effect.effectType == EffectType::AttackStr) {
        // Word 0 sinks by 10 pixels, words 1 to 4 rise by 10 into place, and later ones stand
        // still.
        float down = effect.value == 0  ? Easing::ElasticOut(0, 10, 15, frame)
                     : effect.value < 5 ? Easing::ElasticOut(10, 0, 15, frame)
                                        : 0;
        return DrawSprite(g, Sprites(AppData::RSRES_GAME), effect.sebId, x, y + int(down),
                          {.frame = effect.value, .layer = effect.layer, .anchor = kFootMiddle});
    }
    ResourceManager& set = Sprites(AppData::RSRES_EFFECT);
    int width = GetSpriteRect(set, effect.sebId).width;
    // Keeps a scaled sprite centred: a width of 40 at 150 percent gives a shift of -10.
    int shift = (width - effect.scale * width / 100) / 2;
    DrawSprite(
        g, set, effect.sebId, x + shift, y + shift,
        {.frame = frame, .layer = effect.layer, .picture = effect.imgId, .scale = effect.scale});
}

}  // namespace game
