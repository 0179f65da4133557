#pragma once
#include <memory>
#include <string>
#include <typeinfo>
#include <unordered_map>
#include <vector>

#include "game/ecs/system.h"

namespace game {

// The systems of a world in their order, and the passes over them.
class SystemManager {
  public:
    SystemManager() = default;

    void Add(std::unique_ptr<BaseSystem> system);
    void RemoveAllSystems();
    int Count() const { return int(systems_.size()); }

    // By exact class; null where the world has none.
    template <class T>
    T* GetSystem() const {
        return static_cast<T*>(Find(typeid(T)));
    }
    BaseSystem* GetSystem(int index) const;
    int IndexOf(const BaseSystem& system) const;  // −1: not one of ours
    static std::string GetSystemName(const BaseSystem& system);

    void Init(World& world);
    void Update(int frameCount);
    void LateUpdate();
    void Draw(morvo::Graphics& g);
    void DynamicDraw(morvo::Graphics& g);

    void PauseSystems(bool pauseStatus);
    bool isPause = false;

    void Serialize(SaveWriter& out);
    void Deserialize(SaveReader& in);  // into the systems that are there

  private:
    BaseSystem* Find(const std::type_info& type) const;

    std::vector<std::unique_ptr<BaseSystem>> systems_;
    std::unordered_map<const std::type_info*, BaseSystem*> byClass_;
    std::vector<IInitSystem*> initSystems_;
    std::vector<IUpdateSystem*> updateSystems_;
    std::vector<ILateUpdateSystem*> lateUpdateSystems_;
    std::vector<IDrawSystem*> drawSystems_;
    std::vector<IDynamicDrawSystem*> dynamicDrawSystems_;
    std::vector<IPausable*> pausableSystems_;
};

}  // namespace game
