/*
 * Generates, from the rows of GAME_COMPONENTS, the functions that handle a component by the number
 * of its type, and the Add and Change methods of Entity. The components come from ComponentPool
 * and go back there through the release function of their type. Retired objects wait in a list
 * until ReleaseRetired is called.
 */
#include "game/ecs/component_table.h"

#include "game/data/parameter.h"
#include "game/ecs/component_pool.h"
#include "game/ecs/components.h"
#include "game/ecs/components/former_layouts.h"
#include "game/ecs/save_stream.h"

namespace game {
namespace {

// The caller must pass a component of type T, since the casts from void* check nothing. The
// lambdas capture nothing, so they become plain function pointers.
template <class T>
constexpr ComponentTraits kTraitsOf{
    &ComponentPool<T>::Release,
    [](SaveWriter& out, void* component) { static_cast<T*>(component)->Saved(out); },
    [](SaveReader& in) {
        T* component = ComponentPool<T>::New();
        try {
            component->Saved(in);
        } catch (...) {
            // Saved can throw on bad data, as Command does if its length is out of range. The
            // place then goes back to the pool.
            ComponentPool<T>::Release(component);
            throw;
        }
        return static_cast<void*>(component);
    },
    [](void* component) {
        // Types without this method are skipped at compile time. CellComponent uses it to drop
        // null children.
        if constexpr (requires(T t) { t.OnDeserialized(); })
            static_cast<T*>(component)->OnDeserialized();
    }};

#define X(type, ...) kTraitsOf<type##Component>,
// The rows have the same order as the enum, so a ComponentType constant is the index.
constexpr ComponentTraits kTraits[] = {GAME_COMPONENTS(X)};
#undef X

struct Retired {
    void (*release)(void*);
    void* object;
};
std::vector<Retired>& RetiredList() {
    static auto& list = *new std::vector<Retired>;
    return list;
}

}  // namespace

// Add drops the component if CanAdd refuses it. Change replaces a component that is there and
// otherwise adds it. Both return the entity, so calls can be chained.
#define X(type, accessor, has, name)                                                             \
    Entity& Entity::Add##name(type##Component component) {                                       \
        if (CanAdd(ComponentType::type))                                                         \
            Add(ComponentType::type, ComponentPool<type##Component>::New(std::move(component))); \
        return *this;                                                                            \
    }                                                                                            \
    Entity& Entity::Change(type##Component component) {                                          \
        if (!Contains(ComponentType::type)) return Add##name(std::move(component));              \
        Change(ComponentType::type, ComponentPool<type##Component>::New(std::move(component)));  \
        return *this;                                                                            \
    }
GAME_COMPONENTS(X)
#undef X
Entity& Entity::AddVisible() { return AddVisible({}); }
Entity& Entity::AddSyncAnimation() { return AddSyncAnimation({}); }
Entity& Entity::AddInvisible() { return AddInvisible({}); }
Entity& Entity::AddAlly() { return AddAlly({}); }

const ComponentTraits& TraitsOf(int componentType) { return kTraits[componentType]; }

void Retire(void (*release)(void*), void* object) { RetiredList().push_back({release, object}); }

// A release function must not call Retire, because the list must not grow during this loop.
void ReleaseRetired() {
    for (const Retired& retired : RetiredList()) retired.release(retired.object);
    RetiredList().clear();
}

}  // namespace game
