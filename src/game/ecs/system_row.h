#pragma once
#include <memory>
#include <type_traits>

#include "game/ecs/save_stream.h"
#include "game/ecs/system.h"

namespace game {

// A kind of system in the list of a world. What it takes part in follows from what it overrides.
struct SystemRow {
    std::unique_ptr<BaseSystem> (*make)(World&);
    void (*write)(BaseSystem&, SaveWriter&);
    void (*read)(BaseSystem&, SaveReader&);
    bool updates, lateUpdates, draws, drawsDynamic;
    bool enabled = true;    // from the start
    bool pausable = false;  // off while an edit mode is on
    bool onTop = false;     // draws over what all others draw into the world
};

// Behind those that the world has.
void AddSystem(World& world, const SystemRow& row);  // the row has to last as long

template <auto Method, auto Empty>
constexpr bool kOverrides = !std::is_same_v<decltype(Method), decltype(Empty)>;

template <class T>
constexpr SystemRow On{
    .make = [](World& world) -> std::unique_ptr<BaseSystem> { return std::make_unique<T>(world); },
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
    row.onTop = true;
    return row;
}();

}  // namespace game
