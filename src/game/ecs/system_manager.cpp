#include "game/ecs/system_manager.h"

#include <cxxabi.h>

#include <algorithm>
#include <stdexcept>

#include "game/main/app_data.h"

namespace game {

void SystemManager::Add(std::unique_ptr<BaseSystem> system) {
    const BaseSystem& added = *system;
    if (!byClass_.emplace(&typeid(added), system.get()).second)
        throw std::logic_error(GetSystemName(added) + " is there already");
    auto join = [&]<class Phase>(std::vector<Phase*>& list) {
        if (auto* phase = dynamic_cast<Phase*>(system.get())) list.push_back(phase);
    };
    join(initSystems_);
    join(updateSystems_);
    join(lateUpdateSystems_);
    join(drawSystems_);
    join(dynamicDrawSystems_);
    join(pausableSystems_);
    systems_.push_back(std::move(system));
}

void SystemManager::RemoveAllSystems() {
    for (const auto& system : systems_) system->SetEnabled(false);
    byClass_.clear();
    initSystems_.clear();
    updateSystems_.clear();
    lateUpdateSystems_.clear();
    drawSystems_.clear();
    dynamicDrawSystems_.clear();
    pausableSystems_.clear();
    systems_.clear();
}

BaseSystem* SystemManager::Find(const std::type_info& type) const {
    auto found = byClass_.find(&type);
    return found == byClass_.end() ? nullptr : found->second;
}

BaseSystem* SystemManager::GetSystem(int index) const {
    return index >= 0 && index < Count() ? systems_[index].get() : nullptr;
}

int SystemManager::IndexOf(const BaseSystem& system) const {
    auto found = std::ranges::find(systems_, &system, &std::unique_ptr<BaseSystem>::get);
    return found == systems_.end() ? -1 : int(found - systems_.begin());
}

std::string SystemManager::GetSystemName(const BaseSystem& system) {
    char* text = abi::__cxa_demangle(typeid(system).name(), nullptr, nullptr, nullptr);
    std::string name = text ? text : typeid(system).name();
    std::free(text);
    return name.substr(name.rfind(':') + 1);
}

void SystemManager::Init(World& world) {
    for (IInitSystem* system : initSystems_) system->Init(world);
    isPause = false;
}

void SystemManager::Update(int frameCount) {
    for (size_t i = 0; i < updateSystems_.size(); i++)
        if (updateSystems_[i]->NeedsUpdate(frameCount)) updateSystems_[i]->Update(frameCount);
}

void SystemManager::LateUpdate() {
    for (size_t i = 0; i < lateUpdateSystems_.size(); i++)
        if (lateUpdateSystems_[i]->NeedsLateUpdate()) lateUpdateSystems_[i]->LateUpdate();
}

void SystemManager::Draw(morvo::Graphics& g) {
    if (!AppData::IsTopForm(AppData::FORMID_GAME) && !AppData::IsTopForm(AppData::FORMID_BATTLE) &&
        !AppData::IsTopForm(AppData::FORMID_EXPEDITION_BATTLE))
        return;
    for (IDrawSystem* system : drawSystems_)
        if (system->NeedsDraw()) system->Draw(g);
}

void SystemManager::DynamicDraw(morvo::Graphics& g) {
    for (IDynamicDrawSystem* system : dynamicDrawSystems_)
        if (system->NeedsDrawDynamic()) system->DrawDynamic(g);
}

void SystemManager::PauseSystems(bool pauseStatus) {
    isPause = pauseStatus;
    for (IPausable* system : pausableSystems_) system->Pause(pauseStatus);
    if (pauseStatus)
        for (const auto& system : systems_) system->OnPause();
}

}  // namespace game
