#pragma once
#include <cstdint>

#include "game/game.h"

namespace morvo {
class Graphics;
}  // namespace morvo

namespace game {
class SaveReader;
class SaveWriter;
class World;

// What a system takes part in. Each asks the system first; nobody else looks at `enabled`.
struct IInitSystem {
    virtual void Init(World& world) = 0;  // once, after all systems exist
};
struct IUpdateSystem {
    virtual bool NeedsUpdate(int frameCount) = 0;  // the number of the step within this frame
    virtual void Update(int frameCount) = 0;
};
struct ILateUpdateSystem {
    virtual bool NeedsLateUpdate() = 0;
    virtual void LateUpdate() = 0;  // once a frame, before it is drawn
};
struct IDrawSystem {
    virtual bool NeedsDraw() = 0;
    virtual void Draw(morvo::Graphics& g) = 0;  // on the screen, while the world's form is on top
};
struct IDynamicDrawSystem {
    virtual bool NeedsDrawDynamic() = 0;
    virtual void DrawDynamic(morvo::Graphics& g) = 0;  // in the world
};
struct IPausable {
    virtual void Pause(bool pauseStatus) = 0;
};

// One kind of behaviour in a world. The order of a world's systems (systems.cpp) is the order of
// everything they do, their saved state included.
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

    // A system that saves something describes it as a component does, and passes that on:
    //     void Saved(auto& io) { io(frame_, enemyBases_); }
    //     void Serialize(SaveWriter& out) override { Saved(out); }
    //     void Deserialize(SaveReader& in) override { Saved(in); }
    virtual void OnBeforeSerialize() {}
    virtual void Serialize(SaveWriter&) {}
    virtual void Deserialize(SaveReader&) {}
    virtual void OnDeserialized() {}  // all entities are there, later systems are not yet

  protected:
    World& world_;

  private:
    bool enabled_ = false;
};

// Updates with every n-th step.
class BaseIntervalSystem : public BaseSystem, public IUpdateSystem {
  public:
    using BaseSystem::BaseSystem;
    virtual int interval() const = 0;
    bool NeedsUpdate(int frameCount) override;
    void Serialize(SaveWriter& out) override;
    void Deserialize(SaveReader& in) override;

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
