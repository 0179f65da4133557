/*
 * Builds the systems of a world from rows, finds them by number or position, and runs their
 * passes. AddSystems sorts each system into the lists of the passes that its row names, and a pass
 * then walks only its own list. Each step of a pass goes through Try, so a failure stays with one
 * system. The lists hold bare pointers into `systems_`, which owns the systems, so they must be
 * emptied together with it.
 */
#include "game/ecs/system_manager.h"

#include <stdexcept>

#include "base/class_name.h"
#include "base/list_util.h"
#include "base/profiler.h"
#include "game/common/faults.h"
#include "game/ecs/system_row.h"
#include "game/ecs/world.h"
#include "graphics/graphics.h"

namespace game {
namespace {

// If a system throws, the error is reported and the others still run.
bool Try(const BaseSystem& system, const char* pass, auto step) {
    auto sample = Profiler::BeginSample([&] { return SystemManager::GetSystemName(system); });
    // Only a std::exception is caught here; anything else that is thrown reaches the caller.
    try {
        step();
        return true;
    } catch (const std::exception& error) {
        Faults::Report(SystemManager::GetSystemName(system) + "." + pass, error);
        return false;
    }
}

// Restores the state of the drawing context, so that a system cannot change it for the next one.
struct Drawing {
    Graphics& g;
    explicit Drawing(Graphics& g) : g(g) { g.BeginState(); }
    // Also runs when the system throws while drawing, because the object lives inside the step
    // that Try calls.
    ~Drawing() { g.EndState(); }
};

}  // namespace

// Numbers are shared by all worlds and follow the order of first use, so they can differ between
// runs and do not belong in a save.
int NewSystemNumber() {
    static int count = 0;
    return count++;
}

void SystemManager::AddSystems(World& world, std::span<const SystemRow> rows) {
    // Nothing is registered until the whole batch exists, so a constructor or OnEnabled hook that
    // throws leaves the lists as they were.
    std::vector<std::unique_ptr<BaseSystem>> made;
    for (const SystemRow& row : rows) {
        made.push_back(row.make(world));
        made.back()->SetEnabled(row.enabled);
    }
    for (size_t i = 0; i < rows.size(); i++) {
        const SystemRow& row = rows[i];
        BaseSystem* system = made[i].get();
        size_t number = size_t(row.number());
        if (byNumber_.size() <= number) byNumber_.resize(number + 1);
        if (std::exchange(byNumber_[number], system))
            throw std::logic_error(GetSystemName(*system) + " is there already");
        systems_.push_back(std::move(made[i]));
        // Only the address is kept, so the row must outlive its use here.
        rows_.push_back(&row);
        if (row.updates) updates_.push_back({system});
        if (row.lateUpdates) lateUpdates_.push_back(system);
        if (row.draws) draws_.push_back(system);
        if (row.pausable) pausables_.push_back(system);
    }
    // Built anew from all systems, since a later batch may contain a lower layer. Systems A, B, C,
    // D with layers 0, 1, -1, 0 are drawn as C, A, D, B. A row with another layer is not drawn.
    drawsDynamic_.clear();
    for (int layer : {-1, 0, 1})
        for (size_t i = 0; i < rows_.size(); i++)
            if (rows_[i]->drawsDynamic && rows_[i]->layer == layer)
                drawsDynamic_.push_back(systems_[i].get());
}

void AddSystem(World& world, const SystemRow& row) {
    world.systemManager().AddSystems(world, {&row, 1});
}

void SystemManager::RemoveAllSystems() {
    // All systems can still be found while the hooks run.
    for (const auto& system : systems_)
        Try(*system, "OnDisabled", [&] { Switch(system.get(), false); });
    // The pointers go before the systems, so a destructor that asks for another system by class
    // gets null.
    byNumber_.clear();
    rows_.clear();
    updates_.clear();
    for (auto* pass : {&lateUpdates_, &draws_, &drawsDynamic_, &pausables_}) pass->clear();
    systems_.clear();
}

void SystemManager::Missing(const std::type_info& type) {
    throw std::logic_error("This world has no " + ClassName(type));
}

void SystemManager::Switch(BaseSystem* system, bool on) {
    // EnableSystem and DisableSystem pass null for a class that the world does not have.
    if (!system) return;
    system->SetEnabled(on);
    (on ? OnSystemEnabled : OnSystemDisabled)(system);
}

BaseSystem* SystemManager::GetSystem(int index) const {
    return index >= 0 && index < Count() ? systems_[index].get() : nullptr;
}

int SystemManager::IndexOf(const BaseSystem& system) const {
    return morvo::IndexOf(systems_, &system, &std::unique_ptr<BaseSystem>::get);
}

std::string SystemManager::GetSystemName(const BaseSystem& system) {
    // The reference makes typeid give the actual class, not BaseSystem.
    return ClassName(typeid(system));
}

void SystemManager::Init(World& world) {
    // There is no Try here: an exception ends the setup and reaches the caller.
    for (const auto& system : systems_) system->Init(world);
    isPause = false;
}

void SystemManager::Update(int frameCount) {
    constexpr int kStandstill = 60;  // frames
    // Several updates can share a frame, so only the first one counts.
    if (frameCount == 0) frame_++;
    for (Updating& row : updates_) {
        bool sound = Try(*row.system, "Update", [&] {
            if (!row.system->NeedsUpdate(frameCount)) return;
            row.system->Update(frameCount);
            // Not reached when no update was due, so a skipped update does not wipe out an earlier
            // failure.
            row.failedSince = 0;
        });
        if (sound) continue;
        if (row.failedSince == 0) row.failedSince = frame_;
        // A system that fails from frame 100 on is told at frame 160. `told` is set only then and
        // is not reset, so each system raises this at most once.
        if (frame_ - row.failedSince >= kStandstill && !std::exchange(row.told, true))
            standstill_ = true;
    }
}

void SystemManager::LateUpdate() {
    for (BaseSystem* system : lateUpdates_)
        Try(*system, "LateUpdate", [&] {
            if (system->NeedsLateUpdate()) system->LateUpdate();
        });
}

void SystemManager::Draw(Graphics& g) {
    for (BaseSystem* system : draws_)
        Try(*system, "Draw", [&] {
            Drawing drawing(g);
            if (system->NeedsDraw()) system->Draw(g);
        });
}

void SystemManager::DynamicDraw(Graphics& g) {
    for (BaseSystem* system : drawsDynamic_)
        Try(*system, "DrawDynamic", [&] {
            Drawing drawing(g);
            if (system->NeedsDrawDynamic()) system->DrawDynamic(g);
        });
}

void SystemManager::PauseSystems(bool pauseStatus) {
    isPause = pauseStatus;
    // SetEnabled is called directly, so the hooks run but the signals of Switch are not sent.
    for (BaseSystem* system : pausables_)
        Try(*system, "Pause", [&] { system->SetEnabled(!pauseStatus); });
    // OnPause goes to all systems, not just the pausable ones, and only after those have been
    // disabled.
    if (pauseStatus)
        for (const auto& system : systems_) Try(*system, "OnPause", [&] { system->OnPause(); });
}

}  // namespace game
