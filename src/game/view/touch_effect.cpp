/*
 * Keeps the running glows in a list and works out how each one looks from the time since Add, so
 * drawing changes nothing in the list. Frame drops the glows whose time is up, and the Remove
 * methods take out others early. Draw reads the surface through the stored pointer, so a surface
 * must outlive its glows or have them dropped with RemoveSurface first.
 */
#include "game/view/touch_effect.h"

#include "base/clock.h"
#include "base/log.h"
#include "graphics/graphics.h"

namespace game {
namespace {

constexpr int kStepMs = 50;

struct Look {
    int strength, fade;  // at the start, and lost with each step
    float growth;        // pixels with each step
};
// The strength must not fall below 0 up to step 8, the last one drawn: 128 - 15 * 8 = 8, 180 - 20
// * 8 = 20 and 160 - 18 * 8 = 16.
constexpr Look LookOf(TouchEffect::Id id) {
    if (id == TouchEffect::ID_HUMAN) return {128, 15, 0};
    if (id == TouchEffect::ID_TAB) return {180, 20, 3};
    return {160, 18, 2.5f};
}

}  // namespace

TouchEffectManager& TouchEffectManager::GetInstance() {
    static TouchEffectManager manager;
    return manager;
}

void TouchEffectManager::Add(TouchEffect effect) {
    effect.begin = Clock::ElapsedMs();
    effects_.push_back(std::move(effect));
}

void TouchEffectManager::RemoveEffect(int index) {
    // A negative index turns into a huge size_t and is ignored, like one past the end.
    if (size_t(index) < effects_.size()) effects_.erase(effects_.begin() + index);
}

void TouchEffectManager::RemoveId(int id) {
    std::erase_if(effects_, [&](const TouchEffect& effect) { return effect.id == id; });
}

void TouchEffectManager::RemoveComponentId(const SurfaceBase* surface, int componentId) {
    std::erase_if(effects_, [&](const TouchEffect& effect) {
        // The upper 32 bits of a key are the id of the component.
        return effect.surface == surface && effect.key >> 32 == componentId;
    });
}

void TouchEffectManager::RemoveComponentKey(const SurfaceBase* surface, int64_t key) {
    std::erase_if(effects_, [&](const TouchEffect& effect) {
        return effect.surface == surface && effect.key == key;
    });
}

void TouchEffectManager::RemoveSurface(const SurfaceBase* surface) {
    std::erase_if(effects_, [&](const TouchEffect& effect) { return effect.surface == surface; });
}

void TouchEffectManager::Frame() {
    int64_t now = Clock::ElapsedMs();
    std::erase_if(effects_, [&](const TouchEffect& effect) {
        return now - effect.begin >= TouchEffect::kLifeMs;
    });
}

void TouchEffectManager::Draw(Graphics& g) {
    int64_t now = Clock::ElapsedMs();
    for (const TouchEffect& effect : effects_) {
        auto age = float(now - effect.begin);
        int steps = int(now - effect.begin) / kStepMs;
        // Frame may not have run yet: at 460 ms the step is 9, and the strength of ID_HUMAN would
        // be -7.
        if (steps > TouchEffect::kLifeMs / kStepMs) continue;
        Look look = LookOf(effect.id);
        int strength = look.strength - look.fade * steps;
        float grown = look.growth * float(steps);
        const SurfaceBase& surface = *effect.surface;
        g.BeginState();
        g.SetRenderRect(surface.GetX(), surface.GetY(), surface.GetWidth(), surface.GetHeight());
        float scale = g.GetScale();
        g.Scale(surface.GetScaleRatio());
        // Without a size the scale would divide by zero. At step 4 a button 50 wide has grown by
        // 10, which gives a scale of 1.2.
        if (effect.width > 0 && effect.height > 0)
            g.PushMatrix(Matrix::Scale(1 + grown / effect.width, 1 + grown / effect.height, 0, 0));
        g.PushRenderMode(Graphics::OP_ADD, strength, 255 - strength);
        // An exception from the callback must not skip the calls below that restore the state, nor
        // the remaining glows.
        try {
            effect.draw(g, effect.x + effect.speedX * age / 1000 - grown / 2,
                        effect.y + effect.speedY * age / 1000 - grown / 2, steps);
        } catch (const std::exception& e) {
            Log::Error("touch effect", e);
        }
        g.EndState();
        g.Scale(scale);
        g.ClearRenderRect();
    }
}

}  // namespace game
