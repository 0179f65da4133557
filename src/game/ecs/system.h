#pragma once
#include <cstdint>

#include "game/game.h"

namespace morvo {
class Graphics;
}  // namespace morvo

namespace game {
class World;

// The base of all systems. A system is one part of a world's behaviour. The order of the systems
// (program/systems.cpp) is the order in which they update, draw and save.
class BaseSystem {
  public:
    explicit BaseSystem(World& world) : world_(world) {}
    virtual ~BaseSystem() = default;
    BaseSystem(const BaseSystem&) = delete;

    World& world() const { return world_; }
    bool enabled() const { return enabled_; }
    void SetEnabled(bool enabled);  // calls a hook below if the state changes

    virtual void OnEnabled() {}  // also during the setup of the world, before Init
    virtual void OnDisabled() {}
    virtual void OnPause() {}

    // A system takes part in a pass if it overrides the function for it.
    virtual void Init(World&) {}                   // once, after all systems exist
    virtual void Update(int /*frameCount*/) {}     // number of the update within this frame
    virtual void LateUpdate() {}                   // once per frame, before drawing
    virtual void Draw(morvo::Graphics&) {}         // on the screen
    virtual void DrawDynamic(morvo::Graphics&) {}  // in the world

    // These are called before each pass, also for disabled systems.
    virtual bool NeedsUpdate(int /*frameCount*/) { return enabled_; }
    virtual bool NeedsLateUpdate() { return enabled_; }
    virtual bool NeedsDraw() { return enabled_; }
    virtual bool NeedsDrawDynamic() { return enabled_; }

    // The saved fields of a system, described as in a component:
    //     void Saved(auto& io) { io(frame_); }
    void Saved(auto&) {}
    virtual void OnBeforeSerialize() {}
    virtual void OnDeserialized() {}  // all entities are loaded, but not the systems after this one

  protected:
    World& world_;

  private:
    bool enabled_ = false;
};

// A system that only updates in every n-th update of the world.
class BaseIntervalSystem : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
    virtual int interval() const = 0;
    bool NeedsUpdate(int frameCount) override;
    void Saved(auto& io) { io(frame_); }

  protected:
    int frame_ = 0;
};

// The base of edit modes. While one is on, the pausable systems of the world stand still.
class BasePauseSystem : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
    void OnEnabled() override;
    void OnDisabled() override;
};

}  // namespace game
