#include "game/view/touch_effect.h"

#include "base/clock.h"
#include "base/log.h"
#include "graphics/graphics.h"

namespace game {

TouchEffectManager& TouchEffectManager::GetInstance() {
    static TouchEffectManager manager;
    return manager;
}

void TouchEffectManager::Add(TouchEffect effect) {
    effect.begin = Clock::ElapsedMs();
    effects_.push_back(std::move(effect));
}

void TouchEffectManager::RemoveEffect(int index) {
    if (size_t(index) < effects_.size()) effects_.erase(effects_.begin() + index);
}

void TouchEffectManager::RemoveId(int id) {
    std::erase_if(effects_, [&](const TouchEffect& effect) { return effect.id == id; });
}

void TouchEffectManager::RemoveComponentId(const SurfaceBase* surface, int componentId) {
    std::erase_if(effects_, [&](const TouchEffect& effect) {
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
        int steps = int(now - effect.begin) / 50, strength = 160 - 18 * steps;
        if (strength < 16) continue;
        float size = 1 + 0.04f * float(steps);
        const SurfaceBase& surface = *effect.surface;
        g.BeginState();
        g.SetRenderRect(surface.GetX(), surface.GetY(), surface.GetWidth(), surface.GetHeight());
        float scale = g.GetScale();
        g.Scale(surface.GetScaleRatio());
        g.PushMatrix(Matrix::Scale(size, size, 0, 0));
        g.PushRenderMode(Graphics::OP_ADD, strength, 255 - strength);
        try {
            float grown = (size - 1) / 2;
            effect.draw(g, effect.x + effect.speedX * age / 1000 - effect.width * grown,
                        effect.y + effect.speedY * age / 1000 - effect.height * grown, size);
        } catch (const std::exception& e) {
            Log::Error("touch effect", e);
        }
        g.EndState();
        g.Scale(scale);
        g.ClearRenderRect();
    }
}

}  // namespace game
