#pragma once
#include <memory>
#include <span>
#include <string>
#include <typeinfo>
#include <unordered_map>
#include <utility>
#include <vector>

#include "game/ecs/signal.h"
#include "game/ecs/system.h"

namespace game {
class SaveReader;
class SaveWriter;
struct SystemRow;

// The systems of a world in their order, and the passes over them.
class SystemManager {
  public:
    SystemManager() = default;

    // All are made and switched on before any of them can be found.
    void AddSystems(World& world, std::span<const SystemRow> rows);
    void RemoveAllSystems();
    int Count() const { return int(systems_.size()); }

    // By exact class; null where the world has none.
    template <class T>
    T* GetSystem() const {
        return static_cast<T*>(Find(typeid(T)));
    }
    template <class T>
    T& system() const {  // throws there
        return static_cast<T&>(Get(typeid(T)));
    }
    BaseSystem* GetSystem(int index) const;
    int IndexOf(const BaseSystem& system) const;  // −1: not one of ours
    static std::string GetSystemName(const BaseSystem& system);

    // Those that the world has; handlers hear of each, also if it was so before.
    template <class... T>
    void EnableSystem() {
        (Switch(Find(typeid(T)), true), ...);
    }
    template <class... T>
    void DisableSystem() {
        (Switch(Find(typeid(T)), false), ...);
    }
    Signal<BaseSystem*> OnSystemEnabled, OnSystemDisabled;

    void Init(World& world);
    // In these, an exception of one system does not stop the others (common/faults.h).
    void Update(int frameCount);
    void LateUpdate();
    void Draw(morvo::Graphics& g);
    void DynamicDraw(morvo::Graphics& g);

    // Once for each system that has failed at every update for three seconds.
    bool TakeStandstill() { return std::exchange(standstill_, false); }

    void PauseSystems(bool pauseStatus);
    bool isPause = false;

    void Serialize(SaveWriter& out);
    void Deserialize(SaveReader& in);  // into the systems that are there

  private:
    struct Updating {
        BaseSystem* system;
        int failedSince = 0;  // the frame of its first failure in a row, 0 for none
        bool told = false;
    };

    BaseSystem* Find(const std::type_info& type) const;
    BaseSystem& Get(const std::type_info& type) const;
    void Switch(BaseSystem* system, bool on);

    std::vector<std::unique_ptr<BaseSystem>> systems_;
    std::vector<const SystemRow*> rows_;  // of each
    std::unordered_map<const std::type_info*, BaseSystem*> byClass_;
    // The systems that override each of these passes.
    std::vector<Updating> updates_;
    std::vector<BaseSystem*> lateUpdates_, draws_, drawsDynamic_, pausables_;
    int frame_ = 0;
    bool standstill_ = false;
};

}  // namespace game
