/*
 * Plays short movements on entities by changing offset, scale, angle and alpha in their animation
 * component. In each update, Advance moves every component of the subset on by one frame, and Move
 * computes its state from the frame number alone. Entities whose movement has ended are collected
 * first and then destroyed, hidden or freed of the component in a second pass.
 */
#include "game/view/modify_animatin_system.h"

#include <algorithm>

#include "base/numbers.h"
#include "game/common/app_data.h"
#include "game/ecs/components/modify_animation_component.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/program/game_form.h"
#include "graphics/easing.h"
#include "graphics/graph.h"

namespace game {

namespace {

using Type = ModifyAnimationComponent::Type;

// The state of the movement in frame f of m.
void Move(ModifyAnimationComponent& a, int f, int m) {
    // Beyond `end` the angle stands still. As the ends used here are multiples of 180 degrees, the
    // value then rests at 0.
    auto wave = [](int degrees, int end, int height) {
        return float(height) * FastMath::Sin(std::min(degrees, end));
    };
    switch (a.type) {
        case Type::Pop: {
            // The hop fills the first half: with m = 20, y is -13 in frame 5 and back at 0 from
            // frame 10 on. The tilt makes one full swing in each half. At least 1 is needed, as m
            // = 1 would lead to a division by 0.
            int half = std::max(m / 2, 1);
            a.y = -wave(f * 180 / half, 180, 13);
            a.scaleY = Graph::Easing(0.25f, 1.0f, 7.0f, float(f), -80.0f);
            a.angle = ToInt(4 * FastMath::Sin((f - half) * 360 / half));
            break;
        }
        case Type::Swing:
            // 1800 degrees are five full swings, and the last frame ends upright again.
            a.angle = ToInt(wave(f * 1800 / m, 1800, 3));
            break;
        case Type::Fold:
            a.scaleX = Graph::Easing(1.0f, 0.0f, float(m), float(f), 100.0f);
            a.scaleY = Graph::Easing(1.0f, 1.5f, float(m), float(f), 100.0f);
            a.alpha = Graph::Easing(255, 0, m, f, 100);
            break;
        case Type::Blink:
            a.scaleX = float(f % 2);
            break;
        case Type::Shake:
            // The side changes with each frame while the distance shrinks: m = 10 gives -5, 4, -4,
            // 3 and so on, down to 0.
            a.x = float(f % 2 ? (m - f) / 2 : (f - m) / 2);
            break;
        case Type::FadeOut:
        case Type::FadeOutAndHide:
            a.alpha = Graph::Easing(255, 0, m, f, -100);
            break;
        case Type::FadeIn:
            a.alpha = Graph::Easing(0, 255, m, f, 100);
            break;
        case Type::ShowAndFadeIn:
            a.alpha = Graph::Easing(0, 255, m, f, -100);
            break;
        case Type::Jump: {
            // The first 80 percent are the flight, the rest is the squash on landing, by up to 0.3
            // of the height. The limits keep each parabola from acting outside its own part.
            int air = m * 80 / 100;
            a.y = std::clamp(Easing::Parabola(-20.0f, air, float(f)), -20.0f, 0.0f);
            a.scaleY = 1 - std::clamp(Easing::Parabola(0.3f, m - air, float(f - air)), 0.0f, 0.3f);
            break;
        }
        case Type::Rotate:
        case Type::None:
            break;
    }
}

}  // namespace

void ModifyAnimatinSystem::Init(World& world) {
    subset_ = &world.GetSubSet(ComponentType::ModifyAnimation);
}

bool ModifyAnimatinSystem::Advance(Entity& entity, ModifyAnimationComponent& a) {
    if (!a.loop && a.maxFrame == 0) return true;
    // A negative frame is a delay: -3 waits for three updates.
    if (a.frame < 0) return a.frame++, false;  // has not started yet
    // Shown only now, after the delay, so that the entity stays hidden while it waits.
    if (a.type == Type::ShowAndFadeIn && a.frame == 0 && entity.hasInvisible())
        entity.RemoveInvisible();
    Move(a, a.frame, std::max(a.maxFrame, 1));
    // Frame maxFrame is still played, so that the exact end state is reached: maxFrame = 10 takes
    // 11 updates. A loop starts again at 0 and never reports an end.
    if (a.frame++ < a.maxFrame) return false;
    if (a.loop) a.frame = 0;
    return !a.loop;
}

void ModifyAnimatinSystem::Update(int) {
    ended_.clear();
    subset_->Each([&](Entity& entity, ModifyAnimationComponent& movement) {
        // Destroying entities or removing components here would change the subset while it is
        // being walked through.
        if (Advance(entity, movement)) ended_.push_back(&entity);
    });
    for (Entity* entity : ended_) {
        if (!IsAlive(entity)) continue;  // destroyed together with another one
        const ModifyAnimationComponent& movement = entity->modifyAnimation();
        if (movement.destroy) {
            entity->Destroy();
            continue;
        }
        if (movement.type == Type::FadeOutAndHide && !entity->hasInvisible())
            entity->AddInvisible();
        // `movement` refers to the removed component and must not be used after this line.
        entity->RemoveModifyAnimation();
        if (const auto& town = AppData::Get().frmGame_) town->UpdateStaticRender();
    }
}

}  // namespace game
