#pragma once
#include <cstdint>

#include "game/game.h"

namespace morvo {
class Graphics;
}  // namespace morvo

namespace game {
class World;

// One kind of behaviour in a world. The order of a world's systems (program/systems.cpp) is the
// order of everything they do, their saved state included.
class BaseSystem {
  public:
    explicit BaseSystem(World& world) : world_(world) {}
    virtual ~BaseSystem() = default;
    BaseSystem(const BaseSystem&) = delete;

    World& world() const { return world_; }
    bool enabled() const { return enabled_; }
    void SetEnabled(bool enabled);  // runs a hook below if that is a change

    virtual void OnEnabled() {}  // for most systems while the world is set up, before any Init
    virtual void OnDisabled() {}
    virtual void OnPause() {}

    // A system takes part in what it overrides.
    virtual void Init(World&) {}                   // once, after all systems exist
    virtual void Update(int /*frameCount*/) {}     // the number of the step within this frame
    virtual void LateUpdate() {}                   // once a frame, before it is drawn
    virtual void Draw(morvo::Graphics&) {}         // on the screen
    virtual void DrawDynamic(morvo::Graphics&) {}  // in the world

    // Asked each time before, of disabled systems too.
    virtual bool NeedsUpdate(int /*frameCount*/) { return enabled_; }
    virtual bool NeedsLateUpdate() { return enabled_; }
    virtual bool NeedsDraw() { return enabled_; }
    virtual bool NeedsDrawDynamic() { return enabled_; }

    // What a system saves, it describes as a component does: void Saved(auto& io) { io(frame_); }
    void Saved(auto&) {}
    virtual void OnBeforeSerialize() {}
    virtual void OnDeserialized() {}  // all entities are there, later systems are not yet

  protected:
    World& world_;

  private:
    bool enabled_ = false;
};

// Updates with every n-th step.
class BaseIntervalSystem : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
    virtual int interval() const = 0;
    bool NeedsUpdate(int frameCount) override;
    void Saved(auto& io) { io(frame_); }

  protected:
    int frame_ = 0;
};

// An edit mode: the pausable systems of the world stand still while it is on.
class BasePauseSystem : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
    void OnEnabled() override;
    void OnDisabled() override;
};

}  // namespace game
