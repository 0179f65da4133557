#pragma once
#include <memory>
#include <span>
#include <string>
#include <typeinfo>
#include <utility>
#include <vector>

#include "game/ecs/signal.h"
#include "game/ecs/system.h"

namespace game {
class SaveReader;
class SaveWriter;
struct SystemRow;

// Each class of systems has a number, so that a world finds its system without a search.
int NewSystemNumber();
template <class T>
int SystemNumberOf() {
    static const int number = NewSystemNumber();
    return number;
}

// The systems of a world in their order. Runs their passes.
class SystemManager {
  public:
    SystemManager() = default;

    // All systems are created and enabled before any of them can be found.
    void AddSystems(World& world, std::span<const SystemRow> rows);
    void RemoveAllSystems();
    int Count() const { return int(systems_.size()); }

    // By the exact class; null if the world does not have it.
    template <class T>
    T* GetSystem() const {
        size_t number = size_t(SystemNumberOf<T>());
        return number < byNumber_.size() ? static_cast<T*>(byNumber_[number]) : nullptr;
    }
    template <class T>
    T& system() const {  // throws instead
        if (T* system = GetSystem<T>()) return *system;
        Missing(typeid(T));
    }
    BaseSystem* GetSystem(int index) const;
    int IndexOf(const BaseSystem& system) const;  // −1: not in this world
    static std::string GetSystemName(const BaseSystem& system);

    // Enables those of these systems that the world has. Each call sends the signal, even if
    // nothing changes.
    template <class... T>
    void EnableSystem() {
        (Switch(GetSystem<T>(), true), ...);
    }
    template <class... T>
    void DisableSystem() {
        (Switch(GetSystem<T>(), false), ...);
    }
    Signal<BaseSystem*> OnSystemEnabled, OnSystemDisabled;

    void Init(World& world);
    // If one system throws in these functions, the others still run (common/faults.h).
    void Update(int frameCount);
    void LateUpdate();
    void Draw(morvo::Graphics& g);
    void DynamicDraw(morvo::Graphics& g);

    // True once for each system that has failed in every update for three seconds.
    bool TakeStandstill() { return std::exchange(standstill_, false); }

    void PauseSystems(bool pauseStatus);
    bool isPause = false;

    void Serialize(SaveWriter& out);
    void Deserialize(SaveReader& in);  // the systems must exist already

  private:
    struct Updating {
        BaseSystem* system;
        int failedSince = 0;  // frame of the first of these failures; 0: none
        bool told = false;
    };

    [[noreturn]] static void Missing(const std::type_info& type);
    void Switch(BaseSystem* system, bool on);

    std::vector<std::unique_ptr<BaseSystem>> systems_;
    std::vector<const SystemRow*> rows_;  // one for each system
    std::vector<BaseSystem*> byNumber_;   // null: the world does not have it
    // The systems that take part in each pass.
    std::vector<Updating> updates_;
    std::vector<BaseSystem*> lateUpdates_, draws_, drawsDynamic_, pausables_;
    int frame_ = 0;
    bool standstill_ = false;
};

}  // namespace game
