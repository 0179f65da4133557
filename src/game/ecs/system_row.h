#pragma once
#include <memory>
#include <type_traits>

#include "game/ecs/save_stream.h"
#include "game/ecs/system_manager.h"

namespace game {

// An entry in the list of a world's systems. The functions that a system overrides decide in which
// passes it takes part.
struct SystemRow {
    std::unique_ptr<BaseSystem> (*make)(World&);
    int (*number)();
    void (*write)(BaseSystem&, SaveWriter&);
    void (*read)(BaseSystem&, SaveReader&);
    bool updates, lateUpdates, draws, drawsDynamic;
    bool enabled = true;    // at the start
    bool pausable = false;  // off while an edit mode is on
    int layer = 0;          // draws over all other systems of the world (1), or below them (-1)
};

// Adds a system after all existing ones.
void AddSystem(World& world, const SystemRow& row);  // the row must exist as long as the world

template <auto Method, auto Empty>
constexpr bool kOverrides = !std::is_same_v<decltype(Method), decltype(Empty)>;

template <class T>
constexpr SystemRow On{
    .make = [](World& world) -> std::unique_ptr<BaseSystem> { return std::make_unique<T>(world); },
    .number = &SystemNumberOf<T>,
    .write = [](BaseSystem& system, SaveWriter& out) { static_cast<T&>(system).Saved(out); },
    .read = [](BaseSystem& system, SaveReader& in) { static_cast<T&>(system).Saved(in); },
    .updates = kOverrides<&T::Update, &BaseSystem::Update>,
    .lateUpdates = kOverrides<&T::LateUpdate, &BaseSystem::LateUpdate>,
    .draws = kOverrides<&T::Draw, &BaseSystem::Draw>,
    .drawsDynamic = kOverrides<&T::DrawDynamic, &BaseSystem::DrawDynamic>,
};
template <class T>
constexpr SystemRow Off = [] {
    SystemRow row = On<T>;
    row.enabled = false;
    return row;
}();
template <class T>
constexpr SystemRow Pausable = [] {
    SystemRow row = On<T>;
    row.pausable = true;
    return row;
}();
template <class T>
constexpr SystemRow PausableOnTop = [] {
    SystemRow row = Pausable<T>;
    row.layer = 1;
    return row;
}();
template <class T>
constexpr SystemRow OnGround = [] {
    SystemRow row = On<T>;
    row.layer = -1;
    return row;
}();

}  // namespace game
